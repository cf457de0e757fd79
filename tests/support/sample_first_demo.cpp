#include "tests/support/sample_first_demo.h"

#include <set>

#include "core/scene_registry.h"
#include "resources/chunk_archive.h"
#include "tests/support/sample_first_game.h"

using namespace Kestravel;
using Common::Language;

namespace {

constexpr int kCastle = 4;
constexpr uint16 kHeckersRoom = 4010;

bool isInDemo(uint16 scene, bool spanish) {
  static const std::set<uint16> kLeftOut = {4020, 4110, 9110};
  if (spanish && FirstSample::kMontageRooms.contains(scene)) return true;
  return (scene / 1000 == kCastle || (scene >= 9000 && scene <= 9120)) && !kLeftOut.contains(scene);
}

}  // namespace

void reduceToFirstDemo(SampleGame &game, const ADGameDescription &demo) {
  const bool spanish = demo.language == Language::kSpanish;
  for (uint16 scene = 1000; scene <= 9180; scene += 10) {
    if (!isInDemo(scene, spanish)) game.remove(sceneArchiveName(scene));
  }
  if (demo.language != Language::kItalian) game.setChunk(sceneArchiveName(kHeckersRoom), 0, {});

  for (int chapter = 1; chapter <= 8; ++chapter) {
    if (chapter == kCastle) continue;
    game.remove(Common::format("RESOURCE.M%02d", chapter));
    game.remove(Common::format("RESOURCE.S%02d", chapter));
  }
  game.link("RESOURCE.S0D", "RESOURCE.S09");
  game.remove("kestravel.dat");
  if (!spanish || demo.platform != Common::Platform::kDOS) game.remove("RESOURCE.004");
}
