// The cooler that stands on the shack's hatch: its ice melts, runs out, and it is pushed aside. Later the helmet is
// stirred on it.
#pragma once

#include "velmora/chapter3/shack_interior.h"

namespace Kestravel::Velmora {

class ShackCooler : public ShackInterior {
public:
  using ShackInterior::ShackInterior;

protected:
  void lookAtLid();
  void moveLid();
  void lookAtCooler();
  void unplugCooler();
  void drainCooler();
  void pushCooler();
  void bringHelmetToCooler();

  void advanceCustomGameplayLoop(uint32) override;

private:
  uint8 lineAboutCooler() const;
  void waitForThaw();
  void pushInVain();
  void pushCoolerAside();
  void stirHelmet();
};

}  // namespace Kestravel::Velmora
