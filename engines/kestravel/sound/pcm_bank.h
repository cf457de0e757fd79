// Banks of raw samples: a table of offsets, in which each item ends where the next begins.
#pragma once

#include <memory>

#include "host/audio/mixer.h"
#include "host/common/stream.h"

namespace Kestravel {

struct PcmLayout {
  int rate;
  Audio::PcmFormat format;

  constexpr uint32 bytesPerSample() const { return format == Audio::kSigned16LE ? 2 : 1; }
  constexpr uint32 wholeSamples(uint32 bytes) const { return bytes - bytes % bytesPerSample(); }
  constexpr uint32 millisOf(uint64 bytes) const { return uint32(bytes * 1000 / (rate * bytesPerSample())); }
};

struct BankLayout {
  uint32 entries;  // one more than there are items
  PcmLayout pcm;
  const char *itemName = "sample";  // for messages
};

inline constexpr BankLayout kMusicBank = {100, {11025, Audio::kSigned16LE}, "cue"};
inline constexpr BankLayout kSoundBank = {1000, {11025, Audio::kUnsigned8}};
inline constexpr BankLayout kSpeechBank = {4000, {22050, Audio::kUnsigned8}};
inline constexpr BankLayout kItalianSpeechBank = {4000, {11025, Audio::kSigned16LE}};
inline constexpr PcmLayout kResidentEffectPcm = {11025, Audio::kSigned16LE};

Common::Path musicBankName(unsigned chapter);
Common::Path soundBankName(unsigned chapter);

struct BankItem {
  std::unique_ptr<Common::SeekableReadStream> data;
  uint32 offset = 0, size = 0;

  explicit operator bool() const { return data != nullptr; }
};

struct BankSound {
  std::unique_ptr<Audio::AudioStream> stream;
  uint32 offset = 0, size = 0;

  explicit operator bool() const { return stream != nullptr; }
};

// The bytes of an item, and the same ready for the mixer. Both warn when they fail.
BankItem openBankItem(const Common::Path &path, const BankLayout &bank, uint32 id);
BankSound openBankSound(const Common::Path &path, const BankLayout &bank, uint32 id, bool loop = false);

}  // namespace Kestravel
