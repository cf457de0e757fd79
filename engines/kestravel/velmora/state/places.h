// Every room of the second game, and behind each its variants. A variant says where from, or what for.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::Place {

// clang-format off
enum Id : uint16 {
  // The hospital
  kWard = 2020, kWardFromBathroom = 2021, kWardFromStoreroom = 2022, kWardForVisit = 2023,
  // Each number is written out, since a saved game stores the room as its number: a new name must
  // not move the others.
  kStoreroom = 2060,
  kBathroom = 2080,

  // The museum
  kCabinetRoom = 4030,
  kDivorsRoom = 4050,
  // The variant for the chapter's start is 4010, far from the others. A test for 4060 to 4065
  // misses it.
  kHall = 4060, kHallForChapterStart = 4010, kHallFromDivor = 4061, kHallFromLab = 4062, kHallFromKeypad = 4063,
      kHallFromZavur = 4064, kHallUnused = 4065,
  kZavur = 4070, kZavurForGiving = 4071, kZavurForShowing = 4072,
  kMuseumSideRoom = 4090,
  kLab = 4100, kLabUnused = 4101,
  kKeypad = 4140, kKeypadForFirstTry = 4141, kKeypadForTyping = 4142,

  // The desert
  kDesertMap = 5010,
  kOutsideShack = 5020, kOutsideShackFromHatch = 5021, kOutsideShackForRescue = 5022,
  // VelmoraSaveState::valid() takes the shack's rooms as a range that ends at kShackUnused. A
  // further variant numbered 5033 would escape the shack's limits on position and camera unless
  // that end moved with it.
  kShack = 5030, kShackFromHatch = 5031, kShackUnused = 5032,
  kGreasingSite = 5050,
  kZivesPlace = 5060, kZivesPlaceFromDoor = 5061, kZivesPlaceForTasksDone = 5062,
  kDesertSite = 5070,
  kAnts = 5080, kAntsFromBeyond = 5081,
  kHangar = 5100, kHangarFromDance = 5101,
  kBeyondAnts = 5110,
  kRescuePlan = 5130,
  kBusArrival = 5140,
  kVuvozsRoom = 5160,
  kDoorRoom = 5170, kDoorRoomFromVuvoz = 5171,

  // The town
  kCloseUp = 6030, kCloseUpForTalk = 6031, kCloseUpUnused = 6014, kCloseUpForTalkUnused = 6015,
  kTownsEnd = 6080, kTownsEndFromCloseUp = 6081, kTownsEndFromDidir = 6082,
  kDidirsPlace = 6090,
  kDidirsStreet = 6130, kDidirsStreetFromDidir = 6131,
  kSaloonStreet = 6180, kSaloonStreetFromSaloon = 6181,
  kUpperStreet = 6190, kUpperStreetFromBasement = 6191,
  kBackDoorRoom = 6200, kBackDoorRoomFromJail = 6201,
  kJail = 6210,
  kMainStreet = 6220, kMainStreetFromSaloon = 6221, kMainStreetFromHotel = 6222, kMainStreetFromBackDoor = 6223,
      kMainStreetFromAbove = 6224, kMainStreetFromBoiler = 6225,
  // Shares its ten with the main street: 6220 to 6225 are the street, 6226 to 6228 this room.
  // Rounding down to the ten would give 6220 for both.
  kWorkshopFront = 6226, kWorkshopFrontFromMiddleWay = 6227, kWorkshopFrontFromNearWay = 6228,  // plain: the far way
  kSaloon = 6240, kSaloonFromWorkshop = 6241,
  kBasement = 6250, kBasementFromDial = 6251, kBasementFromListening = 6252,
  kBoilerStreet = 6260, kBoilerStreetFromBelow = 6261, kBoilerStreetForBlast = 6262, kBoilerStreetFromMap = 6265,
  // Lies inside the numbers of the boiler street, which has 6260 to 6262 and then 6265. A range
  // over the street's variants would take in this room as well.
  kBoilerRoom = 6263, kBoilerRoomFromBlast = 6264,
  kWayToJoshua = 6270,
  kBehindKeyboard = 6280,
  kJoshuasPlace = 6290, kJoshuasPlaceFromTown = 6291,
  // The ways count up from near to far here, 6301 to 6303, but from far to near at the workshop's
  // front, 6226 to 6228. An offset from one room therefore does not fit the other.
  kWorkshop = 6300, kWorkshopFromNearWay = 6301, kWorkshopFromMiddleWay = 6302, kWorkshopFromFarWay = 6303,
  kTownMap = 6350,
  kHotel = 6370,
  kDial = 6390, kDialForListening = 6391,

  // The Hopi village
  kAboveVillage = 7010,
  kVillage = 7020, kVillageFromSideRoom = 7021, kVillageFromPassage = 7022,
  kPassage = 7030, kPassageFromCrypt = 7031,
  kCrypt = 7040,
  kVillageSideRoom = 7050,

  // The finale: the town again
  kFinaleDidirsPlace = 8090, kFinaleDidirsPlaceFromHouse = 8091, kFinaleDidirsPlaceForArrival = 8092,
      kFinaleDidirsPlaceFromHotel = 8093, kFinaleDidirsPlaceFromWalkIn = 8094,
  kDoritasHouse = 8100, kDoritasHouseFromGina = 8101, kDoritasHouseForSecondTest = 8102,
      kDoritasHouseForThirdTest = 8103,
  // A finale room that repeats one of the town has the town's number plus 2000: 6130 becomes 8130.
  // That holds for the plain rooms, but not for each variant: 8132 has no 6132 beside it.
  kFinaleDidirsStreet = 8130, kFinaleDidirsStreetFromDidir = 8131, kFinaleDidirsStreetForWalkIn = 8132,
  kFinaleSaloonStreet = 8180, kFinaleSaloonStreetFromSaloon = 8181, kFinaleSaloonStreetFromRutger = 8182,
  kFinaleUpperStreet = 8190, kFinaleUpperStreetFromBasement = 8191,
  kFinaleBackDoorRoom = 8200, kFinaleBackDoorRoomFromJail = 8201,
  kFinaleJail = 8210,
  kFinaleMainStreet = 8220, kFinaleMainStreetFromSaloon = 8221, kFinaleMainStreetFromHotel = 8222,
      kFinaleMainStreetFromBackDoor = 8223, kFinaleMainStreetFromAbove = 8224, kFinaleMainStreetFromBoiler = 8225,
      // The street's numbers are split, as 8226 to 8228 belong to the workshop's front.
      kFinaleMainStreetForCar = 8229,
  kFinaleWorkshopFront = 8226, kFinaleWorkshopFrontFromMiddleWay = 8227, kFinaleWorkshopFrontFromNearWay = 8228,
  // New in the finale: there is no 6230 in the town to go with it.
  kRutgersRoom = 8230, kRutgersRoomForPipe = 8231, kRutgersRoomForSeeds = 8232,
  kFinaleSaloon = 8240, kFinaleSaloonFromWorkshop = 8241, kFinaleSaloonFromRutger = 8242, kFinaleSaloonForVisit = 8243,
  kFinaleBoilerStreet = 8260, kFinaleBoilerStreetFromBelow = 8261, kFinaleBoilerStreetForBlast = 8262,
      kFinaleBoilerStreetFromMap = 8265,
  // Set between two variants of the boiler street, 8262 and 8265, just as in the town.
  kFinaleBoilerRoom = 8263, kFinaleBoilerRoomFromBlast = 8264,
  kFinaleJoshuasPlace = 8290,
  kFinaleWorkshop = 8300, kFinaleWorkshopFromNearWay = 8301, kFinaleWorkshopFromMiddleWay = 8302,
      kFinaleWorkshopFromFarWay = 8303,
  kFinaleMap = 8350,
  // The upstairs has no ten of its own: 8370 and 8371 are the hotel, 8372 to 8375 its upstairs.
  kFinaleHotel = 8370, kFinaleHotelFromOffice = 8371, kFinaleHotelUpstairsFromOffice = 8372,
      kFinaleHotelUpstairsFromDidir = 8373, kFinaleHotelUpstairsForCar = 8374, kFinaleHotelUpstairsFromCar = 8375,
  kOffice = 8380, kOfficeFromUpstairs = 8381, kOfficeForRecorder = 8382, kOfficeForPhoneCall = 8383,
      kOfficeForFindings = 8384, kOfficeFromCar = 8385,
  kOutsideTrailer = 8400, kOutsideTrailerFromTrailer = 8401, kOutsideTrailerForEncounter = 8402,
      kOutsideTrailerForOverhearing = 8403,
  kTrailer = 8410,
  kGinasRoom = 8420, kGinasRoomFromSeance = 8421, kGinasRoomForNightmare = 8422,
  // The last three leave the 8000s, so a test by thousands does not count them among the finale's
  // rooms.
  kCredits = 9010,
  kEnding = 9020,
  kEpilogue = 9030,
};
// clang-format on

}  // namespace Kestravel::Velmora::Place
