// The workshop's catapult. It is fired empty first; when Kevin has gone, the loader gives it something to throw.
#pragma once

#include "velmora/chapter4/kevin.h"
#include "velmora/chapter4/workshop.h"

namespace Kestravel::Velmora {

class CatapultRoom : public Workshop {
public:
  using Workshop::Workshop;

protected:
  static VelmoraRoom describeWithCatapult(uint16 number, const Ways &ways, const Verbs &tool, const Verbs &worker);

  bool showingImpact() const;
  void drawCatapult(DrawTarget surface, bool front) const;
  void drawLoad(DrawTarget surface) const;
  void applyCustomHotspotState(RoomMap &map) override;
  void customizeHotspot(HotspotView &spot, uint8 item) const override;
  bool roomAnimationInForeground() const override;

  Kevin _kevin;

private:
  void remarkOnCatapult(uint16 cue) { say(cue, _catapult ? 1 : 0); }
  void lookAtLoad() { say(5, town.catapultLoadPlaced ? 2 : random(1)); }
  void tryLoad() { say(6, town.catapultLoadPlaced); }
  void fire();
  void showImpact();
  void hearKevinOnShot();
  void useLoader();
  void hearKevinObject();
  void loadCatapult();
  bool behindCatapult() const { return actor().y <= 405; }

  uint8 &_catapult = town.catapultState;
};

}  // namespace Kestravel::Velmora
