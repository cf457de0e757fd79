// What the museum's rooms share: the stages of its story, its films, and how the demo answers.
#pragma once

#include "velmora/scene/room_map.h"

namespace Kestravel::Velmora {

enum DivorState : uint8 { kDivorAtHerPlace, kDivorAtLaser, kDivorJustLeft, kDivorGone };
enum ZavurState : uint8 { kZavurUnknown, kZavurInFirstTalk, kZavurKnown };
enum ZavurAway : uint8 { kZavurAtHisPlace, kZavurInLab, kZavurWithOffer };
enum ZavurCall : uint8 { kCalledInTalk = 1, kCalledByLure = 2 };
enum OfferState : uint8 { kOfferGiven = 1, kGiftTaken = 2 };
enum KeypadState : uint8 { kKeypadUntouched, kKeypadVarnished, kKeypadUsedByZavur, kKeypadReadable, kKeypadAccepted };

inline constexpr uint16 kFindSound = 37;  // of the find from the cabinet

enum MuseumFilm : uint8 {
  kFirstArrivalFilm,
  kSecondArrivalFilm,
  kDivorsWalkFilm,
  kAlteredLaserFilm,
  kTamperingFilm,
  kDivorLeavesFilm,
  kLureFilm,
  kScannerFilm,
  kClosingFilm,
  kWalkInFilm,
};

struct DemoAnswer {
  uint8 id, item = 0;
  Answer look = {}, use = {};
};

// Where the full game runs a script, the demo gives the answer of these rows, or none.
void answerAsInDemo(HotspotView &spot, uint8 item, std::initializer_list<DemoAnswer> rows);

}  // namespace Kestravel::Velmora
