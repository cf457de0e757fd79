/*
 * Measures the mixer, the copying and stretching of surfaces, and the decoding of films, each in
 * copies of the bytes that it puts out. Sounds, pictures and films are made before the loop, so
 * that only the one call is timed.
 */
#include "host/audio/mixer.h"
#include "host/video/film_decoder.h"
#include "tests/benchmarks/baseline.h"
#include "tests/support/host_formats.h"
#include "tests/support/sample_art.h"

namespace {

Graphics::ManagedSurface roomPicture(int number = 0) {
  Graphics::ManagedSurface picture(1024, 600, Graphics::PixelFormat::createFormatRGB565());
  SampleArt::Canvas canvas(picture);
  canvas.ground(400);
  // The 25 pictures of the film put the figure at 100 to 820, inside the width of 1024.
  canvas.body({100 + 30 * number, 580}, 455, 90);
  return picture;
}

void mixerOneSecond(benchmark::State &state) {
  Audio::Mixer mixer;
  for (int channel = 0; channel < state.range(); ++channel) {
    // These are 11025 samples of 16 bits. Both bytes of a sample hold the channel's number: in
    // channel 1 each is 0x0101, or 257.
    Common::SeekableReadStream pcm(Bytes(22050, byte(channel)));
    mixer.playStream(Audio::Mixer::kEffects, Audio::makeRawStream(pcm, 11025, Audio::kSigned16LE, true));
  }
  Common::Array<int16> stereo(2 * Audio::Mixer::kRate);
  measureAgainstMemcpy(state, stereo.size() * sizeof(int16), [&] { mixer.mix(stereo.data(), Audio::Mixer::kRate); });
}
BENCHMARK(mixerOneSecond)->Arg(1)->Arg(8);

void surfaceCopy(benchmark::State &state) {
  const Graphics::ManagedSurface source = roomPicture();
  // The target is 8 pixels wider, so the picture fits at x = 3, and the copy has to go row by row.
  Graphics::ManagedSurface target(source.w + 8, source.h, source.format);
  measureAgainstMemcpy(state, source.bytes.size(), [&] { target.copyFrom(source, 3, 0, source.bounds()); });
}
BENCHMARK(surfaceCopy);

void surfaceStretch(benchmark::State &state) {
  const Graphics::ManagedSurface source = roomPicture();
  Graphics::ManagedSurface target = source;
  // A view into the source, 512 by 300, which is doubled in both directions.
  const Graphics::Surface half = source.getSubArea({0, 0, source.w / 2, source.h / 2});
  measureAgainstMemcpy(state, target.bytes.size(),
                       [&] { target.stretchFrom(half, target.bounds(), uint8(state.range())); });
}
BENCHMARK(surfaceStretch)->Arg(255)->Arg(128);

void filmFrame(benchmark::State &state) {
  Frames frames;
  for (int number = 0; number < 25; ++number) frames.push_back(roomPicture(number));
  Video::FilmDecoder decoder;
  if (!decoder.load(film(frames, 25))) return state.SkipWithError("The film does not load");
  uint32 frame = 0;
  // After frame 24 comes frame 0 again. This step back makes the decoder start anew at a key
  // packet, and its cost is part of the mean.
  measureAgainstMemcpy(state, frames[0].bytes.size(), [&] { decoder.decodeToFrame(frame++ % frames.size()); });
}
BENCHMARK(filmFrame);

}  // namespace
