// The pieces of which SampleGame::first is put together.
#pragma once

#include <set>

#include "scene/scene_config.h"
#include "tests/support/sample_game.h"

namespace FirstSample {

// So many zeros are an empty block list, strip set, delta clip, palette and run list all at once.
constexpr size_t kFillerSize = 756;

// The Spanish demo's ending shows these rooms from outside the castle.
inline const std::set<uint16> kMontageRooms = {1080, 2010, 2060, 2080, 3090, 3100, 5030, 6070, 7010};

void provideResidentArchive(SampleGame &game, SampleGame::Look look);
void provideTexts(SampleGame &game, SampleGame::Look look);
void provideSoundBanks(SampleGame &game, SampleGame::Look look);
void provideSceneArchives(SampleGame &game, SampleGame::Look look);

void visitScene(uint16 scene, const std::function<void(Kestravel::PlayableScene &)> &visit);  // unless it is a cutscene
std::optional<Kestravel::PlayableSceneConfig> playableConfig(uint16 scene);                   // none for a cutscene
SampleGame::Chunks figureBank(SampleGame::Look look, int firstEntry);
Bytes talkingPerson(int frameCount, Common::Point feet);  // a strip sprite; the mouth moves from frame to frame

inline Graphics::ManagedSurface blank(int width, int height) {
  return {width, height, Graphics::PixelFormat::createFormatCLUT8()};
}

}  // namespace FirstSample
