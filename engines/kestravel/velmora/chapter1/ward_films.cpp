/*
 * Holds the hospital's films as tables of rows that are worked through in order: load a file,
 * start music or effects, play a range of frames, speak. A row serves both cuts unless it says
 * otherwise; play(222, 254).cut2(223, 255) gives the second cut frames of its own, and firstOnly()
 * or secondOnly() keeps a row to one cut. speak() is a step by itself, while lines() lets speech
 * run over the pictures that follow until waitLines() holds the film for it. The films are visible
 * elsewhere because the header declares them extern.
 */
#include "velmora/chapter1/ward_films.h"

namespace Kestravel::Velmora::WardFilm {
namespace {

using namespace film;

enum Cue : uint16 { kOnTheWay = 70, kFleeing = 80, kVisiting = 81, kBreakingOut = 82, kPrologue = 83, kEscaped = 84 };

// Shared by the three stretches of kEscape that need it, since each stopEffect() ends the loop and
// it has to be started anew.
constexpr FilmRow kHum = loopEffect(30, 3, 1);

// The second cut has the two portraits the other way round, each before a still of its own.
constexpr FilmRow speakFleeing(uint8 line, uint8 portrait, bool closed = false) {
  // Portrait 1 becomes still 0 with portrait 3 in the second cut, and portrait 3 becomes still 1
  // with portrait 1. Any value other than 1 is treated like 3, so pass just these two.
  return speak(kFleeing, line, portrait, closed).stillFile2(portrait == 1 ? 0 : 1).portrait2(portrait == 1 ? 3 : 1);
}

}  // namespace

// clang-format off
const Film kOpening{.letter = 'B', .rows = {
    load(9), music(11), play(0, 28),
    speak(kPrologue, 0, 1).still2(29), speak(kPrologue, 1, 3).still2(42), speak(kPrologue, 2, 1).still2(43),
    speak(kPrologue, 3, 3).still2(44), speak(kPrologue, 4, 1).still2(45), speak(kPrologue, 5, 5).still2(53),
    lines(kPrologue, 6), play(65, 105, Run::kTwitch).cut2(66),
    music(29), play(106, 214).cut2(106, 215), loopEffect(25, 102, 1), speak(kPrologue, 7, 7).still2(216),
    play(222, 254).cut2(223, 255), loopMusic(25),
    speak(kPrologue, 8, 9).still2(255), speak(kPrologue, 9, 11).still2(257), speak(kPrologue, 10, 9).still2(258),
    speak(kPrologue, 11, 11).still2(259), stopEffect(),
    play(1608, 1632).cut2(0, 23, 2), lines(kPrologue, 12), play(1633, 1687, Run::kTwitch).cut2(0, 54, 3),
    speak(kPrologue, 13, 5).still2(260), music(26),
    speak(kPrologue, 14, 5, kMouthClosed).still2(260), speak(kPrologue, 15, 5).still2(260),
    lines(kPrologue, 16), play(1632, 1687, Run::kTwitch).cut2(0, 54, 3),
    loopMusic(27), play(1688, 1713).cut2(0, 24, 4), speak(kPrologue, 17, 15).still2(302),
    play(302, 324).cut2(303, 325), speak(kPrologue, 18, 13).still2(325),
    effect(22), play(336, 350).cut2(337, 351), lines(kPrologue, 19, 22), play(351, 990).cut2(352, 991), waitLines(),
    speak(kPrologue, 23, 15).still2(991), play(1003, 1025).cut2(1004, 1026),
    speak(kPrologue, 24, 17).still2(1026), play(1038, 1117).cut2(1039, 1118),
    speak(kPrologue, 25, 19).still2(1118), effect(23), play(1129, 1146).cut2(1130, 1147),
    lines(kPrologue, 26), play(1147, 1208).cut2(1148, 1209), waitLines(),
    speak(kPrologue, 27, 21).still2(1209), speak(kPrologue, 28, 23).still2(1222),
    effect(24), play(1232, 1270), lines(kPrologue, 29), play(1271, 1300),
    lines(kPrologue, 30), loopMusic(24), play(1301, 1360), lines(kPrologue, 31), play(1361, 1560),
    music(11), lines(kPrologue, 32), play(1561, 1590), waitLines(),
    speak(kPrologue, 33, 25).still2(1591), speak(kPrologue, 34, 27).still2(1598),
}};

// The looped effect 21 has no end of its own, hence the stopEffect() after the spoken line and
// before effect 20.
const Film kWayToStoreroom{.letter = 'B', .rows = {
    load(1), loopMusic(28), effect(19), play(0, 151), stopEffect(),
    loopEffect(21, 255, 1), speak(kOnTheWay, 0, 1), stopEffect(),
    effect(20), play(163, 315), music(11),
}};

// The same frames serve both cuts, and nothing is spoken.
const Film kDecoy{.letter = 'B', .rows = {load(3), effect(26), play(0, 75)}};

const Film kVisit{.letter = 'B', .rows = {
    load(5), music(21), effect(11), play(0, 204), stopEffect(), speak(kVisiting, 0),
    play(204, 310), effect(12), play(311, 318), wait(2000), play(318, 388), speak(kVisiting, 1),
    music(22), play(388, 412), effect(13), play(413, 496), lines(kVisiting, 2), play(497, 531), waitLines(),
    effect(15), waitEffect(3000), effect(14), wait(1000),
    lines(kVisiting, 3), play(531, 590), lines(kVisiting, 4), play(591, 679), waitLines(), music(11),
}};

// Three parts, each beginning with its own load(), after which frame numbers count anew. In the
// middle part the first cut plays 101 to 400 in one go, while the second plays 101 to 199 and then
// 0 to 200 of file 3. From there its frames in that file lie 200 lower: 401 to 719 becomes 201 to
// 519. Keep that offset when changing a range.
const Film kEscape{.letter = 'B', .rows = {
    load(6), music(23), effect(39, 204), play(0, 118),
    lines(kBreakingOut, 0), play(119, 160), lines(kBreakingOut, 1), play(161, 210),
    lines(kBreakingOut, 2), play(211, 248), waitLines(),
    loopMusic(24), lines(kBreakingOut, 3, 5), play(249, 649, Run::kWhileSpeaking), stopEffect(),
    effect(40), play(650, 950),

    load(2), loopMusic(18), kHum, effect(16), play(0, 100), lines(kFleeing, 0), lines(kFleeing, 2),
    play(101, 400).firstOnly(), play(101, 199).secondOnly(), play(200, 400).cut2(0, 200, 3).secondOnly(),
    effect(18, 51), play(401, 719, Run::kUntilSpoken).cut2(201, 519, 3), waitLines(),
    play(875, 932).firstOnly(), stopEffect(), speakFleeing(3, 1),
    play(820, 863).firstOnly(), speakFleeing(4, 3), speakFleeing(5, 1), speakFleeing(6, 3), speakFleeing(7, 1),
    kHum, lines(kFleeing, 8, 11), play(200, 719, Run::kWhileSpeaking).cut2(0, 519, 3), stopEffect(),
    speakFleeing(12, 3), speakFleeing(13, 3, kMouthClosed),
    kHum, effect(17), lines(kFleeing, 14), play(720, 819).cut2(0, 99, 4), waitLines(), stopEffect(),

    load(7), loopMusic(31), play(0, 36),
    speak(kEscaped, 1), speak(kEscaped, 2), speak(kEscaped, 3), speak(kEscaped, 4), speak(kEscaped, 5),
    speak(kEscaped, 6), speak(kEscaped, 7),
    effect(44, 153), play(37, 40), lines(kEscaped, 8), play(41, 236), waitLines(),
    speak(kEscaped, 9, 1).still2(236), speak(kEscaped, 10, 3).still2(237), speak(kEscaped, 11, 5).still2(238),
    speak(kEscaped, 12, 3).still2(239), speak(kEscaped, 13, 5).still2(240), speak(kEscaped, 14, 3).still2(241),
    speak(kEscaped, 15, 3, kMouthClosed).still2(241), speak(kEscaped, 16, 5).still2(242),
    play(272, 284), lines(kEscaped, 17), play(285, 371), waitLines(), wait(1000),
}};
// clang-format on

}  // namespace Kestravel::Velmora::WardFilm
