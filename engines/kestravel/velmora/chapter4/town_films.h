// The two films with which the chapter of the town begins.
#pragma once

#include "velmora/film/film.h"

namespace Kestravel::Velmora::TownFilms {

enum Cue : uint16 { kFirstTalk = 1, kSecondTalk = 2 };

// clang-format off
inline const Film kFirst{.letter = 'F', .rows = {
    film::load(1), film::loopMusic(26, 178), film::effect(67, 178), film::play(0, 688), film::loopEffect(68, 178),
    film::speak(kFirstTalk, 0), film::speak(kFirstTalk, 1), film::speak(kFirstTalk, 2),
    film::speak(kFirstTalk, 3), film::speak(kFirstTalk, 4), film::speak(kFirstTalk, 5),
    film::speak(kFirstTalk, 6), film::speak(kFirstTalk, 7), film::speak(kFirstTalk, 8),
    film::lines(kFirstTalk, 9), film::effect(69, 178), film::play(689, 951), film::waitLines(),
    film::speak(kFirstTalk, 10, kSecondPortrait), film::speak(kFirstTalk, 11, kFirstPortrait),
    film::speak(kFirstTalk, 12, kSecondPortrait), film::speak(kFirstTalk, 13, kFirstPortrait),
    film::speak(kFirstTalk, 14, kSecondPortrait), film::speak(kFirstTalk, 15, kFirstPortrait),
    film::speak(kFirstTalk, 16, kSecondPortrait),
    film::music(28), film::effect(70, 178), film::play(975, 975).cut2(952, 975),
    film::lines(kFirstTalk, 24), film::play(976, 1899).cut2(976, 1875),
    film::lines(kFirstTalk, 17), film::play(1900, 2132).cut2(1876, 2108),
    film::lines(kFirstTalk, 18, 19), film::play(2133, 2135).cut2(2109, 2111),
    film::music(29), film::play(2136, 2174).cut2(2112, 2150),
    film::lines(kFirstTalk, 20), film::play(2175, 2272).cut2(2151, 2248), film::waitLines(),
    film::speak(kFirstTalk, 21), film::wait(500), film::speak(kFirstTalk, 22), film::wait(500),
    film::speak(kFirstTalk, 23),
}};

// No fixed offset links the two frame ranges here: 2108 goes with 2095, but 2567 with 2489. The
// cut2 ranges run without a gap from 2095 to 2555, so changing the end of one means moving the
// start of the next. The plain ranges skip frames and once go back, from 2354 to 2322. While they
// hold frame 2158 through three stills, cut2 moves on through 2134, 2135 and 2136. Paired ranges
// may also differ in length, as 2108 to 2121 has 14 frames and 2095 to 2109 has 15.
inline const Film kSecond{.letter = 'F', .rows = {
    film::load(2), film::music(25), film::effect(71, 230), film::play(0, 9),
    film::lines(kSecondTalk, 0), film::play(10, 1943),
    film::loopMusic(27), film::lines(kSecondTalk, 1), film::play(1944, 2014),
    film::lines(kSecondTalk, 2), film::play(2015, 2094), film::waitLines(),
    film::speak(kSecondTalk, 3, kFirstPortrait),
    film::effect(72, 230), film::play(2108, 2121).cut2(2095, 2109),
    film::speak(kSecondTalk, 4, kSecondPortrait), film::speak(kSecondTalk, 5, kSecondPortrait, kMouthClosed),
    film::speak(kSecondTalk, 6, kSecondPortrait),
    film::play(2135, 2158).cut2(2110, 2133), film::speak(kSecondTalk, 7, kFourthPortrait),
    film::still(2158).cut2(2134),
    film::speak(kSecondTalk, 8, kSecondPortrait), film::speak(kSecondTalk, 9, kSecondPortrait, kMouthClosed),
    film::still(2158).cut2(2135),
    film::speak(kSecondTalk, 10, kThirdPortrait), film::speak(kSecondTalk, 11, kFourthPortrait),
    film::still(2158).cut2(2136), film::speak(kSecondTalk, 12, kSecondPortrait),
    film::effect(73), film::play(2240, 2269).cut2(2137, 2166),
    film::lines(kSecondTalk, 13), film::play(2270, 2354).cut2(2167, 2252), film::waitLines(),
    film::still(2354).cut2(2253),
    film::speak(kSecondTalk, 14, kFourthPortrait), film::speak(kSecondTalk, 15, kThirdPortrait),
    film::speak(kSecondTalk, 16, kFourthPortrait), film::speak(kSecondTalk, 17, kThirdPortrait),
    film::speak(kSecondTalk, 18, kFourthPortrait), film::speak(kSecondTalk, 19, kThirdPortrait),
    film::speak(kSecondTalk, 20, kFourthPortrait),
    film::effect(74, 230), film::play(2322, 2409).cut2(2254, 2340),
    film::lines(kSecondTalk, 21), film::play(2410, 2555).cut2(2341, 2488), film::waitLines(),
    film::speak(kSecondTalk, 22, kFifthPortrait),
    film::effect(75, 230), film::play(2567, 2635).cut2(2489, 2555),
}};
// clang-format on

}  // namespace Kestravel::Velmora::TownFilms
