// The museum's rooms, off the path of the walk-through, and as the demo has them.
#include "velmora/chapter2/museum.h"

#include "tests/support/room_cases.h"
#include "velmora/chapter2/lab_gauges.h"
#include "velmora/inventory/museum_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// Table rows take this through .edition, and the last test here runs it beside kFull, so answers
// and sounds that differ in the demo are checked in the same rooms.
constexpr VelmoraGameType kDemo = VelmoraGameType::kMuseumDemo;

// Rows of 4060 use this as .given when the floor is all they need. Rows that need more set
// upperFloor in their own lambda, often in one chain with other flags. A further field set here
// would reach every row that names onGallery.
void onGallery(Story &story) { story.upperFloor = 1; }
// Leaves upperFloor alone, unlike onGallery, and puts actorY 213 beyond cameraY, 813 against 600.
// Two rows of 4060 start from here, both giving something to box 14: the coffee row names it
// directly, and the bowl row calls it first and then adds bowlState.
void beforeZavur(Story &story) { story.actorY = 813, story.cameraY = 600; }

// clang-format off
const RoomCase kCases[] = {
    {.room = 4030, .name = "SomethingIsHiddenInThisRoom", .entering = true,
     .sets = [](Story &s) { s.museum.cabinetRoomEntered = 1; }, .says = "Line 0/0"},
    {.room = 4030, .name = "OneOfTheBooksCouldBeTaken", .steps = "l2",
     .sets = [](Story &s) { s.roomState.booksState = kExamined; }, .says = "Line 1/0"},
    {.room = 4030, .name = "ThereIsALockBehindTheBooks", .given = [](Story &s) { s.roomState.booksState = kExamined; },
     .steps = "u2", .sets = [](Story &s) { s.roomState.booksState = kTaken; }, .gains = {kAnthropologyBook},
     .says = "Line 2/0, Line 2/1, Line 2/2"},
    {.room = 4030, .name = "TheKeyToThisLockMustBeFound", .given = [](Story &s) { s.roomState.booksState = kTaken; },
     .steps = "l3", .says = "Line 3/0"},
    {.room = 4030, .name = "TheLockNeedsAKey", .given = [](Story &s) { s.roomState.booksState = kTaken; },
     .steps = "u3", .says = "Line 4/0"},
    {.room = 4030, .name = "OnlyAKeyFitsTheLock", .given = [](Story &s) { s.roomState.booksState = kTaken; },
     .items = {kVarnish}, .steps = "9>3", .says = "Line 19/0"},
    {.room = 4030, .name = "TheKeyOpensTheCabinet", .given = [](Story &s) { s.roomState.booksState = kTaken; },
     .items = {kKey}, .steps = "17>3",
     .sets = [](Story &s) { s.roomState.cabinetOpen = s.museum.cabinetOpenedOnce = 1; },
     .says = "Line 20/0, Line 20/1"},
    {.room = 4030, .name = "DivorMayKnowWhatThisPieceIs",
     .given = [](Story &s) { s.roomState.cabinetOpen = 1, s.roomState.findState = kExamined; }, .steps = "u6",
     .sets = [](Story &s) { s.roomState.findState = kTaken; }, .gains = {kCabinetFind},
     .says = "Line 10/0, Line 10/1"},
    {.room = 4030, .name = "TheCabinetMustBeLockedBeforeHeGoes",
     .given = [](Story &s) { s.roomState.cabinetOpen = 1; }, .steps = "u1", .says = "Line 21/0"},
    {.room = 4050, .name = "TheSwapIsMade", .items = {kLeftInSwap}, .steps = "7>2",
     .sets = [](Story &s) { s.museum.swapState = s.museum.swapSpotSeen = 1; }, .gains = {kTakenInSwap},
     .loses = {kLeftInSwap}, .says = "Line 2/0, Line 22/0, Line 22/1"},
    {.room = 4050, .name = "ThereIsVarnishInTheBriefcase", .given = [](Story &s) { s.museum.briefcaseSeen = 1; },
     .steps = "u12", .sets = [](Story &s) { s.roomState.varnishTaken = 1; }, .gains = {kVarnish},
     .says = "Line 19/0, Line 19/1"},
    {.room = 4050, .name = "TheBriefcaseIsEmpty", .given = [](Story &s) { s.roomState.varnishTaken = 1; },
     .steps = "u12", .says = "Line 19/2"},
    {.room = 4050, .name = "TheBriefcaseMayHoldSomething", .steps = "l12",
     .sets = [](Story &s) { s.museum.briefcaseSeen = 1; }, .says = "Line 18/0"},
    {.room = 4050, .name = "ThisCouldTellWhichKeysWereUsed", .steps = "l14",
     .sets = [](Story &s) { s.museum.keypadAidSeen = 1; }, .says = "Line 31/0"},
    {.room = 4050, .name = "TheFindWaitsForTheComputer", .items = {kCabinetFind}, .steps = "5>3", .says = "Remark 1"},
    {.room = 4050, .name = "ThePieceCouldSpeakToTheLabComputer",
     .given = [](Story &s) { s.museum.computerConsulted = 1; }, .items = {kCabinetFind}, .steps = "5>3",
     .sets = [](Story &s) { s.museumItems.findShownToDivor = 1; }, .says = "Line 24/0, 1: Line 24/1"},
    {.room = 4050, .name = "DivorHasSeenThePiece",
     .given = [](Story &s) { s.museum.computerConsulted = s.museumItems.findShownToDivor = 1; },
     .items = {kCabinetFind}, .steps = "5>3", .says = "Line 24/2"},
    {.room = 4050, .name = "DivorWillWorkAtTheLaserLater", .steps = "l10", .says = "Line 14/0"},
    {.room = 4050, .name = "AVarnishedPieceWouldAlterTheLaser", .given = [](Story &s) { s.museum.divorWalkSeen = 1; },
     .steps = "l10", .says = "Line 14/1"},
    {.room = 4050, .name = "TheLaserNeedsAVarnishedPiece", .steps = "u10", .says = "Line 15/0"},
    {.room = 4050, .name = "TheAlteredLaserKeepsDivorBusy", .given = [](Story &s) { s.museum.divorWalkSeen = 1; },
     .items = {kVarnishedProduct}, .steps = "12>10",
     .sets = [](Story &s) { s.museum.divorState = kDivorAtLaser, s.museum.laserAltered = 1; },
     .loses = {kVarnishedProduct}, .says = "Line 30/0, Line 30/1, Line 30/2, 1: Line 33/1"},
    {.room = 4050, .name = "TheBowlIsFilledForZavur",
     .given = [](Story &s) { s.museum.divorState = kDivorAtLaser, s.museum.bowlShownEarly = 1; },
     .items = {kMayanBowl}, .steps = "14>4", .sets = [](Story &s) { s.museumItems.bowlState = kBowlFilled; },
     .says = "Line 28/0, Line 28/1"},
    {.room = 4050, .name = "DivorGoesAwayWithHerGift", .given = [](Story &s) { s.museum.divorState = kDivorAtLaser; },
     .items = {kGiftForDivor}, .steps = "15>3",
     .sets = [](Story &s) { s.museum.divorState = kDivorJustLeft, s.museum.swapState = 2, s.upperFloor = 1; },
     .loses = {kGiftForDivor}, .says = "Line 26/0, Line 26/1, 1: Line 26/2", .leavesTo = 4061},
    {.room = 4050, .name = "WhatDivorLeftBelongsInTheLab",
     .given = [](Story &s) { s.museum.divorState = kDivorJustLeft; }, .entering = true,
     .sets = [](Story &s) { s.museum.divorState = kDivorGone, s.museumItems.divorGone = 1; }, .gains = {kLeftInSwap},
     .says = "Line 32/0, Line 32/1, Line 32/2, Line 32/3"},
    {.room = 4050, .name = "TheDemoHasItsOwnAnswers", .edition = kDemo, .items = {kLeftInSwap},
     .steps = "u3, u8, 7>10, 7>2, l12, u12, u12, u1",
     .sets = [](Story &s) { s.roomState.varnishTaken = s.museum.briefcaseSeen = s.upperFloor = 1; }, .gains = {kVarnish},
     .says = "Line 22/2, Line 18/0, Line 19/0, Line 19/1, Line 19/2", .leavesTo = 4060},
    {.room = 4061, .name = "DivorLeftSomethingInHerRoom",
     .given = [](Story &s) { s.upperFloor = 1, s.museum.divorState = kDivorJustLeft; }, .entering = true,
     .says = "Line 40/0", .leavesTo = 4050},
    {.room = 4060, .name = "TheLabOpensToACode", .given = onGallery, .steps = "u7", .says = "Line 13/0"},
    {.room = 4060, .name = "ZavurKnowsTheCode", .given = onGallery, .steps = "l8", .says = "Line 10/0"},
    {.room = 4064, .name = "ZavurUsesTheKeypadOfTheLab", .given = [](Story &s) { s.museum.zavurAway = kZavurInLab; },
     .entering = true,
     .says = "Line 38/1, Line 38/2"},
    {.room = 4060, .name = "FirstSeeWhoUsesTheKeypad", .given = onGallery, .items = {kVarnish}, .steps = "9>8",
     .says = "Line 26/0"},
    {.room = 4060, .name = "VarnishKeepsTheMarksOfFingers",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = 1; }, .items = {kVarnish}, .steps = "9>8",
     .sets = [](Story &s) { s.museum.keypadState = kKeypadVarnished; }, .says = "Line 26/1", .leavesTo = 4141},
    {.room = 4063, .name = "NowZavurMustBeLuredToTheKeypad",
     .given = [](Story &s) { s.upperFloor = 1, s.museum.keypadState = kKeypadVarnished; }, .entering = true,
     .says = "Line 26/2"},
    {.room = 4060, .name = "TheKeypadNeedsNoMoreVarnish",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = s.museum.keypadState = 1; }, .items = {kVarnish},
     .steps = "9>8", .says = "Line 26/3"},
    {.room = 4060, .name = "TheKeypadMustBeVarnishedFirst",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = 1; }, .items = {kKeypadAid}, .steps = "10>8",
     .says = "Line 27/0"},
    {.room = 4060, .name = "ZavurHasNotTouchedTheVarnishYet",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = s.museum.keypadState = 1; },
     .items = {kKeypadAid}, .steps = "10>8", .says = "Line 27/1"},
    {.room = 4060, .name = "TheMarksOfZavursFingersCanBeSeen",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = 1, s.museum.keypadState = kKeypadUsedByZavur; },
     .items = {kKeypadAid}, .steps = "10>8", .sets = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .says = "Line 27/2", .leavesTo = 4142},
    {.room = 4060, .name = "ZavurCouldBeLuredFromHere", .given = onGallery, .steps = "l10", .says = "Line 14/0"},
    {.room = 4060, .name = "HisOwnGiftWouldLureZavur", .given = onGallery, .steps = "u10", .says = "Line 15/0"},
    {.room = 4060, .name = "ZavurTouchesTheVarnishedKeypad",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = s.museum.keypadState = 1; },
     .items = {kLureForZavur}, .steps = "u10",
     .sets = [](Story &s) {
       s.museum.lureFilmSeen = s.museum.zavurAway = 1;
       s.museum.zavurCalledAway = kCalledByLure, s.museum.keypadState = kKeypadUsedByZavur;
     },
     .says = "Line 15/1, Line 15/4, Line 15/5"},
    {.room = 4060, .name = "ZavurIsInTheLabNow",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurAway = 1; }, .items = {kVarnish}, .steps = "9>8",
     .says = "Line 28/0"},
    {.room = 4060, .name = "TheKeypadMustBeVarnishedBeforeTheNextLure",
     .given = [](Story &s) { s.upperFloor = s.museum.lureFilmSeen = 1; }, .items = {kLureForZavur}, .steps = "u10",
     .says = "Line 15/3"},
    {.room = 4060, .name = "ZavurHasBeenLuredOftenEnough",
     .given = [](Story &s) { s.upperFloor = 1, s.museum.keypadState = kKeypadReadable; }, .items = {kLureForZavur},
     .steps = "u10", .says = "Line 15/6"},
    {.room = 4060, .name = "ALureBeforeTheVarnishLeavesTheKeypadClean",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = 1; }, .items = {kLureForZavur, kVarnish},
     .steps = "u10, 9>8, u10",
     .sets = [](Story &s) { s.museum.lureFilmSeen = s.museum.zavurAway = 1, s.museum.zavurCalledAway = kCalledByLure; },
     .says = "Line 15/1, Line 15/4, Line 15/5, Line 28/0, Line 15/7"},
    {.room = 4060, .name = "ZavurMustAgreeToThisGift", .given = onGallery, .steps = "l2",
     .sets = [](Story &s) { s.museum.giftSpotSeen = 1; }, .says = "Line 11/1, Line 11/0"},
    {.room = 4060, .name = "ZavurWantsSomethingForThisGift", .given = onGallery, .steps = "u2",
     .sets = [](Story &s) { s.museum.giftSpotSeen = 1; }, .says = "Line 12/0"},
    {.room = 4060, .name = "DivorWillLikeThisGift",
     .given = [](Story &s) { s.upperFloor = s.museum.giftSpotSeen = 1, s.museum.offerState = kOfferGiven; },
     .steps = "u2", .sets = [](Story &s) { s.museum.offerState = kGiftTaken; }, .gains = {kGiftForDivor},
     .says = "Line 12/1, Line 12/2"},
    {.room = 4060, .name = "HereIsHotCoffee", .given = onGallery, .steps = "l5",
     .sets = [](Story &s) { s.museum.coffeeSpotSeen = 1; }, .says = "Line 6/0, Line 6/1"},
    {.room = 4060, .name = "TheCoffeeIsForTheMayanBowl",
     .given = [](Story &s) { s.upperFloor = s.museum.coffeeSpotSeen = s.museum.coffeeWanted = 1; }, .steps = "u5",
     .sets = [](Story &s) { s.roomState.coffeeTaken = 1; }, .gains = {kCoffee}, .says = "Line 7/2, Remark 114"},
    {.room = 4060, .name = "NoCoffeeWithoutALook", .given = onGallery, .steps = "u5", .says = "Line 7/0"},
    {.room = 4060, .name = "NobodyHasAskedForCoffeeYet",
     .given = [](Story &s) { s.upperFloor = s.museum.coffeeSpotSeen = 1; }, .steps = "u5", .says = "Line 7/1"},
    {.room = 4060, .name = "TheCoffeeBelongsInTheMayanBowl", .given = beforeZavur, .items = {kCoffee}, .steps = "19>14", .says = "Line 36/0"},
    {.room = 4060, .name = "ZavurWantsTheCoffeeRatherThanTheBowl",
     .given = [](Story &s) { beforeZavur(s), s.museumItems.bowlState = kBowlWithCoffee; }, .items = {kMayanBowl}, .steps = "14>14",
     .says = "Line 32/2"},
    {.room = 4064, .name = "ZavurNowAgreesToTheGiftForDivor",
     .given = [](Story &s) { s.museum.zavurAway = kZavurWithOffer; }, .entering = true,
     .sets = [](Story &s) { s.upperFloor = 1, s.museum.zavurAway = kZavurAtHisPlace; },
     .says = "Line 36/3, Line 36/4, Line 36/5"},
    {.room = 4070, .name = "AQuestionChangesTheWayBack", .given = [](Story &s) { s.museum.zavurState = kZavurKnown; },
     .entering = true, .steps = "c6, c13, c14, c22, c11, c23, c24, c12", .leavesTo = 4064},
    {.room = 4070, .name = "ThePartIsATopic",
     .given = [](Story &s) { s.museum.zavurState = kZavurKnown, s.museumItems.findShownToDivor = 1; },
     .items = {kChamberPart}, .entering = true, .steps = "c7, c18, c25, c19, c12",
     .sets = [](Story &s) { s.museum.zavurTopicRaised = 1; }, .leavesTo = 4064},
    {.room = 4072, .name = "ZavurWantsTheBowlFilled", .items = {kMayanBowl}, .entering = true,
     .sets = [](Story &s) { s.museum.bowlShownEarly = 1; }, .says = "Line 32/0, 1: Line 33/0", .leavesTo = 4064},
    {.room = 4072, .name = "ZavurWouldRatherHaveCoffeeInTheBowl",
     .given = [](Story &s) { s.museumItems.bowlState = kBowlFilled; }, .items = {kMayanBowl}, .entering = true,
     .sets = [](Story &s) { s.museum.coffeeWanted = 1; },
     .says = "Line 32/0, 1: Line 33/1, Line 32/1, 1: Line 33/2", .leavesTo = 4064},
    {.room = 4071, .name = "ZavurAcceptsTheCoffee", .items = {kCoffee}, .entering = true,
     .sets = [](Story &s) { s.museum.offerState = kOfferGiven, s.museum.zavurAway = kZavurWithOffer; },
     .loses = {kCoffee}, .says = "Line 32/0, 1: Line 33/3, 1: Line 33/4, 1: Line 33/7, Line 36/2", .leavesTo = 4064},
    {.room = 4090, .name = "TheExhibitsInThisRoomAreOld", .entering = true,
     .sets = [](Story &s) { s.museum.sideRoomEntered = 1; }, .says = "Line 0/0"},
    {.room = 4090, .name = "ABowlIsOfNoUseYet", .steps = "u4", .says = "Line 6/0"},
    {.room = 4090, .name = "ThisBowlMayPleaseZavur",
     .given = [](Story &s) { s.museum.divorState = kDivorAtLaser, s.museum.giftSpotSeen = 1; }, .steps = "l4",
     .sets = [](Story &s) { s.museum.bowlTaken = 1; }, .gains = {kMayanBowl}, .says = "Line 6/1, Line 6/2"},
    {.room = 4090, .name = "OneBowlIsEnough", .given = [](Story &s) { s.museum.bowlTaken = 1; }, .steps = "l4, u4",
     .says = "Line 5/2, Line 6/3"},
    {.room = 4100, .name = "SomethingInTheLabCanBeHeated", .entering = true,
     .sets = [](Story &s) { s.museum.labVisited = 1; }, .says = "Line 0/0"},
    {.room = 4100, .name = "TheApparatusIsAThermalChamber", .steps = "l3",
     .sets = [](Story &s) { s.museum.chamberSeen = 1; }, .says = "Line 4/0"},
    {.room = 4100, .name = "DodovWaitsInTheLab", .given = [](Story &s) { s.museumItems.divorGone = 1; },
     .entering = true, .says = "Line 28/1, Line 28/0, 1: Line 92/0, 1: Line 92/1", .endsChapter = true},
    {.room = 4100, .name = "AComputerRunsTheThermalChamber", .steps = "u3",
     .sets = [](Story &s) { s.museum.chamberUsed = 1; }, .says = "Line 5/0"},
    {.room = 4100, .name = "TheComputerListensToAnotherVoice",
     .given = [](Story &s) { s.museum.chamberSeen = s.museum.chamberUsed = 1; }, .steps = "u4, c",
     .sets = [](Story &s) { s.museum.computerConsulted = s.museum.computerTalkEnded = 1; },
     .says = "1: Line 90/0, Line 80/0, 1: Line 90/1, Line 7/0"},
    {.room = 4100, .name = "ThisKeyMustFitALockInTheMuseum", .given = [](Story &s) { s.museum.keySeen = 1; },
     .steps = "u8", .sets = [](Story &s) { s.museum.keyTaken = 1; }, .gains = {kKey},
     .says = "Line 13/0, Line 13/1, Line 13/2"},
    {.room = 4100, .name = "DivorShouldHearThePieceFirst", .given = [](Story &s) { s.museum.computerConsulted = 1; },
     .items = {kCabinetFind}, .steps = "5>3", .says = "Line 20/0"},
    {.room = 4100, .name = "ThePieceNeedsAnotherPieceToBeUnderstood",
     .given = [](Story &s) { s.museum.computerConsulted = s.museumItems.findShownToDivor = 1; },
     .items = {kCabinetFind}, .steps = "5>3", .sets = [](Story &s) { s.museumItems.chamberStage = kPartGiven; },
     .gains = {kChamberPart},
     .says = "Line 20/3, 1: Line 90/0, 2: Line 91/0, 1: Line 90/1, Line 20/4, Line 20/5, Line 20/6"},
    {.room = 4100, .name = "TheTwoPiecesMustBeJoinedFirst",
     .given = [](Story &s) {
       s.museum.computerConsulted = s.museumItems.findShownToDivor = 1, s.museumItems.chamberStage = kPartGiven;
     },
     .items = {kCabinetFind}, .steps = "5>3", .says = "Line 20/1"},
    {.room = 4100, .name = "TheThermalChamberOpensForHalfAMinute",
     .given = [](Story &s) {
       // One value away from the row above: kPartJoined in place of kPartGiven turns the refusal
       // into a run. chamberUsed is not set here, so the 1 expected below has to come from the run
       // itself.
       s.museum.computerConsulted = s.museumItems.findShownToDivor = 1, s.museumItems.chamberStage = kPartJoined;
     },
     .items = {kCabinetFind}, .steps = "5>3",
     .sets = [](Story &s) {
       // 29'900 is 100 short of the half minute in the row's name, counted in thousandths of a
       // second. The timer counts down, and some play follows the start before the state is
       // compared, so a change to how long that play lasts can shift this number.
       s.museum.chamberRunning = s.museum.chamberUsed = 1, s.museum.chamberTimer = 29'900;
       // The stage moves on from kPartJoined, but the row has no .gains: running the chamber does
       // not hand over kChamberProduct. That takes u5 while chamberRunning is 1, as in the next
       // row.
       s.museumItems.chamberStage = kChamberRun;
     },
     .says = "Line 20/7, 1: Line 90/0, 2: Line 91/1, 1: Line 90/2, Line 20/8"},
    {.room = 4100, .name = "ThisPieceCouldUseSomeVarnish",
     .given = [](Story &s) { s.museum.chamberSeen = s.museum.chamberRunning = 1, s.museum.chamberTimer = 30'000; },
     .steps = "u5",
     .sets = [](Story &s) {
       // The flag and the gained kChamberProduct come from the same u5, so the item and the record
       // of its taking change together.
       s.museum.productTaken = 1;
       // Both return to 0 from the 30'000 and 1 of .given, so no countdown is left over once the
       // product is out. LeavingStopsTheChamber expects the same pair of zeros after u1.
       s.museum.chamberTimer = s.museum.chamberRunning = 0;
     },
     .gains = {kChamberProduct}, .says = "Line 9/1, Line 9/2"},
    {.room = 4100, .name = "TheToolMustHoldAPieceFirst", .items = {kTankTool}, .steps = "18>7", .says = "Line 23/0"},
    {.room = 4100, .name = "ThePartIsDippedInTheTank", .items = {kChamberPart, kTankTool}, .steps = "18>7, 6+18, 18>7",
     .sets = [](Story &s) { s.museumItems.partTreated = 1; },
     .says = "Line 23/0, Remark 116, Line 23/1, Line 23/2, Line 23/3"},
    {.room = 4100, .name = "LeavingStopsTheChamber",
     .given = [](Story &s) { s.upperFloor = s.museum.chamberRunning = 1, s.museum.chamberTimer = 30'000; }, .steps = "u1",
     .sets = [](Story &s) { s.museum.chamberTimer = s.museum.chamberRunning = 0; }, .leavesTo = 4062},
    {.room = 4142, .name = "TheCodeIsNineFourOneSix", .given = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .entering = true, .says = "Line 3/0, Line 3/1"},
    {.room = 4140, .name = "TheCodeOpensTheLab", .given = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .steps = "u9, u4, u1, u6, u12", .sets = [](Story &s) { s.museum.keypadState = kKeypadAccepted; },
     .says = "Line 3/3", .leavesTo = 4063},
    {.room = 4141, .name = "TheVarnishIsOnTheKeypad",
     .given = [](Story &s) { s.museum.keypadState = kKeypadVarnished; }, .entering = true, .says = "Line 2/0",
     .leavesTo = 4063},
    {.room = 4140, .name = "TheCodeMustBeFoundOutFirst",
     .given = [](Story &s) { s.museum.keypadState = kKeypadVarnished; }, .entering = true, .says = "Line 1/0",
     .leavesTo = 4063},
    {.room = 4140, .name = "AWrongCodeIsRefused", .given = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .steps = "u9, u4, u1, u11, u12", .says = ""},
    {.room = 4140, .name = "TheCodeIsRefusedBeforeItCanBeKnown", .steps = "u9, u4, u1, u6, u12", .says = ""},
    {.room = 4140, .name = "AFifthDigitIsLeftOut", .given = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .steps = "u2, u10, u9, u4, u16, u1, u6, u7, u12", .sets = [](Story &s) { s.museum.keypadState = kKeypadAccepted; },
     .says = "Line 4/0, Line 3/3", .leavesTo = 4063},
    {.room = 4140, .name = "ANumberLeftInTheDemoStaysInBounds", .edition = kDemo,
     .given = [](Story &s) { s.museum.keypadNumber = 9999; }, .steps = "u1",
     .sets = [](Story &s) { s.museum.keypadNumber = 9991, s.roomState.digitsTyped = 1; }},
};
// clang-format on
PLAY_ROOM_CASES(Museum, kCases);

using Museum = RoomTest;

TEST_F(Museum, RestoredContentGivesDivorOneMoreAnswerIn4050) {
  for (const bool restored : {false, true}) {
    // The value goes in as text and is written in both passes before the arrival, so the second
    // pass does not rest on the setting the first one left on the shared bench.
    bench.system.config().setForThisRun("restored_content", restored ? "true" : "false");
    arrive(4050);
    follow("c5, c11");
    // Comparing with restored checks both directions in one line: placeOfAnswer has to come back
    // empty in the first pass and hold a place in the second. The second pass alone would also
    // succeed if answer 14 were offered whatever the setting.
    EXPECT_EQ(placeOfAnswer(bench.scene(), 14).has_value(), restored);
  }
}

// Two stays in 4050 on one bench, the first without the walk and the second with it. The order
// matters, because divorWalkSeen would still be set from an earlier walk and the first check could
// no longer hold.
TEST_F(Museum, DivorWalksToHerLaserOnlyWhileThePlayerIsNearTheDoorOf4050) {
  bench.state.museum.divorMet = 1;
  arrive(4050);
  // This look is the step that the second stay leaves out. With it, 60'000 of play bring no walk;
  // without it, 21'000 are enough.
  look(7);
  // Nearly three times the 21'000 that suffice below, so the missing walk cannot be put down to
  // too short a wait.
  bench.play(60'000);
  // One EXPECT_FALSE over an or demands that both sides are false. The busy() half also catches a
  // scene that has begun but has not yet set divorWalkSeen.
  EXPECT_FALSE(bench.scene().busy() || bench.records().museum.divorWalkSeen);

  // Entering anew undoes the effect of the look, while divorMet, set at the top, still holds for
  // this stay.
  arrive(4050);
  bench.play(21'000);
  // The 21'000 may end in the middle of the walk, so the scene is brought to rest before the
  // record is read.
  bench.settle();
  EXPECT_TRUE(bench.records().museum.divorWalkSeen);
}

// Checks two things at one moment: a line of hers is on the screen, and the game can still be
// saved. A scene that took control from the player would fail the second check, as the refused
// code in 4140 does until it is over.
TEST_F(Museum, DivorMuttersAtHerLaserIn4050WithoutHoldingThePlayerUp) {
  bench.state.museum.divorMet = 1;
  bench.state.museum.divorState = kDivorAtLaser;
  arrive(4050);
  bench.act(10, VelmoraVerb::kLook);  // brings her into view
  bench.settle();
  // Stops at the first frame with a subtitle, since playing on could let the line vanish before it
  // is checked. The limit of 10'000 frames of 80, or 800'000 in all, ends the loop if she stays
  // silent; the subtitle is then empty and the next check fails instead of the test hanging.
  for (int frames = 0; frames < 10'000 && bench.scene().subtitle().empty(); ++frames) bench.frame(80);
  EXPECT_TRUE(bench.scene().subtitle().starts_with(U"Line 33/"));
  // No frame is played between the two checks, so this is asked while her line is still showing.
  EXPECT_TRUE(bench.scene().canSave());
}

// Brackets the end of the countdown from both sides: still quiet shortly before it, closed some
// time after it. The chamber is set running by hand, so the talk with the computer that normally
// starts it is not needed.
TEST_F(Museum, TheChamberOf4100ClosesWhenItsTimeIsUp) {
  bench.state.museum.chamberRunning = 1;
  // The flag and the timer are set as a pair, as the row that starts the chamber expects them, and
  // before the room is resumed, so it finds a countdown already under way.
  bench.state.museum.chamberTimer = 30'000;
  bench.resume(4100);
  // 29'000 of the 30'000 pass, which leaves 1'000 on the timer. A scene at this point would mean
  // that the chamber had closed too early.
  bench.play(29'000);
  EXPECT_FALSE(bench.scene().busy());
  // Brings the total to 34'000, which is 4'000 past the end. The margin leaves room for what plays
  // when the time is up before the flag is read.
  bench.play(5'000);
  EXPECT_FALSE(bench.records().museum.chamberRunning);
}

// Tests the two ends of the movement and not the way between them, because tick draws on a random
// source and the frames passed on the way need not be the same in each run.
TEST(LabGauge, RisesToItsLastFrameAndFallsBack) {
  Common::RandomSource random("test");
  // The gauge is copied, not taken by reference, because the elements of an initializer list are
  // const and tick changes the gauge. Both gauges draw from the one random source.
  for (LabGauge gauge : {LabGauge::first(), LabGauge::second()}) {
    for (int ticks = 0; ticks < 600; ++ticks) gauge.tick(true, random);
    // Frames count from 0, so a clip of 10 would end at frame 9. Equality after 600 ticks also
    // demands that the gauge holds its last frame, since one that wrapped round or ran past it
    // could stand elsewhere by now.
    EXPECT_EQ(gauge.frame(), gauge.clip().frames - 1u);
    // Carries on from the top reached above, so these ticks test a fall over the whole clip and
    // not a gauge that was low from the start.
    for (int ticks = 0; ticks < 600; ++ticks) gauge.tick(false, random);
    // A gauge that is off need not rest at exactly 0: frames 0, 1 and 2 all pass.
    EXPECT_LE(gauge.frame(), 2u);
  }
}

// Plays the same refusal in both editions and pins down what differs, the tune and the sound, and
// what does not: saving is barred during the refusal and allowed again after it.
TEST(MuseumDemo, KeepsOneTuneAndRefusesACodeWithoutASoundIn4140) {
  for (const VelmoraGameType edition : {VelmoraGameType::kFull, kDemo}) {
    // A new player for each pass, because the edition is fixed when it is built; nothing typed or
    // played in the full game reaches the demo.
    RoomPlayer player(edition);
    RoomBench &bench = player.bench;
    player.arrive(4140);
    EXPECT_EQ(bench.audio.musicCue(), edition == kDemo ? 11 : 12);
    // Box 12 ends every code typed in the rows of 4140. Here it is pressed with no digit before
    // it, so there is no right code to accept. A bare click is used because the next two checks
    // must see the refusal while it is still going on, before any time is played. The dereference
    // relies on box 12 being present in both editions.
    bench.scene().click(*bench.pointOn(12), VelmoraVerb::kUse, 0);
    // Channel 0 has to sound in the full game and stay silent in the demo; the comparison covers
    // both, so a sound in the demo fails as surely as a missing one in the full game.
    EXPECT_EQ(bench.audio.effectPlaying(0), edition != kDemo);
    EXPECT_FALSE(bench.scene().canSave());
    // The same 600 must be enough with and without the sound, so the demo cannot be left waiting
    // for an effect that does not play.
    bench.play(600);
    EXPECT_TRUE(bench.scene().canSave());
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
