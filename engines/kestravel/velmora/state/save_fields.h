// The story's one-byte fields as lists of F(name, highest value). A list gives the members of its record, their
// order in a saved game and their bounds. The numbers in the comments are byte indexes, or the rooms that own a field.
// The values of a field are named in its room, or in the header that the rooms of its chapter share.
#pragma once

// clang-format off
#define VELMORA_SHACK(F)                                                                                   \
    F(lidOpen, 1) F(coolerUnplugged, 1) F(sunlit, 1) F(coolerMoved, 1) F(coolerSeen, 1)                    \
    F(interrogationReplayed, 1) F(meltState, 2) F(hatchState, 3)

// clearChapter() empties this record for any chapter number, so nothing that has to outlast such a
// call can be kept here. Its eight bytes go into the saved game right after upperFloor.
// digitsTyped runs from 0 to 4, which fits the museum's keypadNumber with its highest value of
// 9999, a number of four digits.
#define VELMORA_ROOM_STATE(F)                                                                              \
    F(booksState, 2) F(findState, 2) F(documentsSeen, 1) F(cabinetOpen, 1)            /* 0-3: 4030 */      \
    F(varnishTaken, 1) F(keypadAidTaken, 1) F(coffeeTaken, 1) F(digitsTyped, 4)      /* 4-5: 4050, 6: 4060, 7: 4140 */

// Twenty fields, streamed straight before the museum's. An index is nothing but the place in the
// list: a field put in after wigState would move wayOutUses from 7 to 8, and a game saved earlier
// would be read one byte off from there on. wigState, wayOutUses, clueState and chartState take 0,
// 1 or 2, the others 0 or 1.
#define VELMORA_HOSPITAL(F)                                                                                \
    /*  0 */ F(glassTaken, 1) F(companionTaken, 1) F(decoyPartTaken, 1) F(wardFindTaken, 1)                \
    /*  4 */ F(wayOutNoticed, 1) F(cabinetOpened, 1) F(wigState, 2) F(wayOutUses, 2) F(chartFaked, 1)      \
    /*  9 */ F(chartMoved, 1) F(decoyInBed, 1) F(visitSeen, 1) F(clueSolved, 1) F(storeroomEntered, 1)     \
    /* 14 */ F(syringeBoxSeen, 1) F(fillingTaken, 1) F(clueState, 2) F(chartState, 2)                      \
    /* 18 */ F(headTaken, 1) F(secondDecoyPartTaken, 1)

// These 44 fields are not the whole record. keypadNumber and chamberTimer belong to it too, but
// their bounds of 9999 and 30000 do not fit a byte, so visitStory() visits them by hand right
// after index 43. A bound is a test and not a ceiling to cut down to: keypadState may be 0 to 4,
// and a loaded 5 goes back to the value of a fresh record.
#define VELMORA_MUSEUM(F)                                                                                  \
    /*  0 */ F(divorState, 3) F(swapState, 2) F(laserAltered, 1) F(divorWalkSeen, 1) F(swapSpotSeen, 1)    \
    /*  5 */ F(divorMet, 1) F(labVisited, 1) F(exhibitsSeen, 1) F(cabinetOpenedOnce, 1)                    \
    /*  9 */ F(cabinetRoomEntered, 1) F(sideRoomEntered, 1) F(lureRemarked, 1) F(zavurState, 2)            \
    /* 13 */ F(zavurTopicRaised, 1) F(offerState, 2) F(giftSpotSeen, 1) F(coffeeSpotSeen, 1)               \
    /* 17 */ F(coffeeWanted, 1) F(bowlShownEarly, 1) F(zavurAway, 2) F(keypadState, 4)                     \
    /* 21 */ F(zavurCalledAway, 2) F(lureFilmSeen, 1) F(computerConsulted, 1) F(chamberRunning, 1)         \
    /* 25 */ F(productTaken, 1) F(keyTaken, 1) F(tankToolTaken, 1) F(chamberSeen, 1) F(scannerSeen, 1)     \
    /* 30 */ F(tankSeen, 1) F(microscopeSeen, 1) F(keypadAidSeen, 1) F(briefcaseSeen, 1) F(bowlsSeen, 1)   \
    /* 35 */ F(bowlTaken, 1) F(chamberUsed, 1) F(computerTalkEnded, 1) F(labDoorSeen, 1)                   \
    /* 39 */ F(divorRoomLeft, 1) F(keySeen, 1) F(bucketSeen, 1) F(teapotSeen, 1) F(exhibitBowlSeen, 1)

// The list starts at index 10 because visitStory() passes the ten bytes of visited before it. The
// last three fields have the bound 0, so repair() resets anything else in them. They still take a
// byte each, which keeps the town's fields in their place in the stream: without them,
// chapterStarted would be read three bytes too early.
#define VELMORA_DESERT(F)                                          /* 0-9: visited[10], see the struct */  \
    /* 10 */ F(shackLeft, 1) F(hatchReturnAnnounced, 1) F(workpieceTaken, 1)                   /* 5020 */  \
    /* 13 */ F(helmetTaken, 1) F(greaseToolTaken, 1) F(greaseToolSeen, 1) F(greaseState, 2)    /* 5050 */  \
    /* 17 */ F(greaseSpotSeen, 1)                                                                          \
    /* 18 */ F(favourDone, 1) F(giftTaken, 1) F(greaseSourceState, 2) F(ziveWonOver, 1)        /* 5060 */  \
    /* 22 */ F(zivesSpot7Seen, 1) F(ziveHangarTalk, 1) F(ziveStudTalk, 1)                                  \
    /* 25 */ F(antsFindUsed, 1) F(readyingSpotSeen, 1)                                         /* 5070 */  \
    /* 27 */ F(antsCrossed, 1) F(antsFindState, 2) F(antsTargetTried, 1) F(wayBeyondUsed, 1)   /* 5080 */  \
    /* 31 */ F(workSpotState, 2) F(oddmentMateSeen, 1) F(oddmentMateTaken, 1)                  /* 5110 */  \
    /* 34 */ F(workpieceState, 3) F(lastToolPartTaken, 1) F(workSpotTried, 1)                              \
    /* 37 */ F(hangarEntranceState, 2) F(mechanismPartState, 2) F(studState, 2)                /* 5100 */  \
    /* 40 */ F(insideHangar, 1) F(trickSpotSeen, 1) F(hangarFindState, 2) F(mechanismPartHinted, 1)        \
    /* 44 */ F(mechanismPartSeen, 1) F(studProvokedOnce, 1) F(studTrickTried, 1)                           \
    /* 47 */ F(doorState, 2) F(lipstickState, 3) F(fittingToolTaken, 1) F(favourToolTaken, 1)  /* 5170 */  \
    /* 51 */ F(trickToolState, 2) F(mechanismState, 2) F(doorRoomSpot8Seen, 1) F(doorRoomSpot9Seen, 1)     \
    /* 55 */ F(fittingGiven, 1) F(studTrickGiven, 1) F(trickDiscussed, 1) F(toolPartState, 2)  /* 5160 */  \
    /* 59 */ F(fittingSpotSeen, 1) F(unused60, 0) F(unused61, 0) F(unused62, 0)

// 94 fields, the longest of the lists. dialPosition has the widest range of them all, 0 to 99: a
// loaded 99 stays, while 100 is reset. unused74 may hold only 0 and is there for its byte, so that
// loaderUsed stays at 75. boilerWaterLevel goes up to 5, the other stages and states to 2 or 3.
#define VELMORA_TOWN(F)                                                                                    \
    /*  0 */ F(chapterStarted, 1) F(streetEncounterSeen, 1) F(strapState, 2) F(sushiMet, 1)                \
    /*  4 */ F(sushiAnswer22Heard, 1) F(room6190VisitState, 2) F(item20State, 2) F(item32Taken, 1)         \
    /*  8 */ F(sushiAnswer26Heard, 1) F(backDoorNoticed, 1) F(sushiAnswer19Heard, 1) F(item14Taken, 1)     \
    /* 12 */ F(backDoorOpen, 1) F(backRoomSearched, 1) F(backRoomSpot5Examined, 1)                         \
    /* 15 */ F(backRoomSpot8Examined, 1) F(backRoomReplyCount, 2) F(item7Findable, 1)                      \
    /* 18 */ F(didirItemState, 2) F(item7Found, 1) F(item8Found, 1) F(street6260Introduced, 1)             \
    /* 22 */ F(steamBlastStage, 3) F(boilerWaterLevel, 5) F(boilerRoomVisited, 1) F(boilerRoomLeft, 1)     \
    /* 26 */ F(boilerState, 3) F(steamLeverIdentified, 1) F(valveState, 2) F(boilerHotspot7Seen, 1)        \
    /* 30 */ F(tallViewChosen, 1) F(room6080Greeted, 1) F(item23State, 2) F(scene6082Seen, 1)              \
    /* 34 */ F(didirMet, 1) F(item29State, 2) F(item31State, 2) F(didirGreeted, 1)                         \
    /* 38 */ F(didirFollowUpHeard, 1) F(item27ShownToDidir, 1) F(saloonStreetVisited, 1)                   \
    /* 41 */ F(saloonDoorsPassed, 1) F(room6240IntroSeen, 1) F(item21Taken, 1) F(searchState, 2)           \
    /* 45 */ F(item27Taken, 1) F(spot6Examined, 1) F(spot7Examined, 1) F(tallViewSeen, 1)                  \
    /* 49 */ F(joshuaIntroduced, 1) F(joshuaRoomLeftToMap, 1) F(item11WithJoshua, 3)                       \
    /* 52 */ F(item10WithJoshua, 2) F(item11Discussed, 1) F(joshuaWorkDone, 1) F(joshuaAnswer4Heard, 1)    \
    /* 56 */ F(joshuaAnswer11Heard, 1) F(joshuaAnswer10Heard, 1) F(joshuaAnswer6Heard, 1)                  \
    /* 59 */ F(joshuaAnswer2Heard, 1) F(item11TriedAtDevice, 1) F(item30SpotState, 2)                      \
    /* 62 */ F(saloonStreetObjectState, 2) F(saloonStreetItemState, 2) F(saloonStreetObjectRemarked, 1)    \
    /* 65 */ F(kevinLeft, 1) F(room6280IntroSeen, 1) F(melodyAccepted, 1) F(item13Taken, 1)                \
    /* 69 */ F(kevinGreeted, 1) F(catapultState, 3) F(catapultLoadPlaced, 1) F(benchItemTaken, 1)          \
    /* 73 */ F(kevinWorkDone, 1) F(unused74, 0) F(loaderUsed, 1) F(wrenchState, 2) F(partExplained, 1)     \
    /* 78 */ F(workbenchAsked, 1) F(workbenchUsed, 1) F(kevinIntroduced, 1) F(stage0Advice, 1)             \
    /* 82 */ F(stage1Advice, 1) F(kevinTipHeard, 1) F(basementVisited, 1) F(shotLandingSeen, 1)            \
    /* 86 */ F(safeOpened, 1) F(safeItem7Tried, 1) F(dialVisited, 1) F(dialPosition, 99)                   \
    /* 90 */ F(dialProgress, 3) F(deviceRunning, 1) F(melodyReviewed, 1) F(hotspot6ItemsTaken, 1)

// Twenty fields, streamed between the town's and the finale's. climbLevel goes up to 4,
// boneHeapStage and cryptDoorStage to 3. Each bound concerns one field alone, and repair() does
// not compare fields with each other: cryptDoorStage 3 beside cryptEntered 0 passes unchanged.
// Code that needs two of them to agree has to set both.
#define VELMORA_HOPI(F)                                                                                    \
    /*  0 */ F(openingFilmSeen, 1) F(boneSpotExamined, 1) F(hotspotSixStage, 2) F(boneHeapStage, 3)        \
    /*  4 */ F(boneSpotItemTaken, 1) F(hotspotFourItemTried, 1) F(ginaMet, 1) F(climbLevel, 4)             \
    /*  8 */ F(fallenItemStage, 2) F(splintApplied, 1) F(cryptFilmStarted, 1) F(descentWalked, 1)          \
    /* 12 */ F(cryptEntered, 1) F(cryptItemFourTried, 1) F(cryptHotspotFiveSeen, 1) F(cryptDoorStage, 3)   \
    /* 16 */ F(sideRoomVisited, 1) F(sideRoomItemStage, 2) F(sideRoomHotspotFourSeen, 1)                   \
    /* 19 */ F(sideRoomHotspotFiveSeen, 1)

// Fifty fields, the last of the chapters' own lists. item14Taken and item21Taken also stand in the
// town's list, but as members of another record: setting one leaves its namesake alone, and the
// trace tells them apart as town.item21Taken and finale.item21Taken. Likewise
// finaleSteamBlastStage does not follow the town's steamBlastStage, though both go up to 3.
#define VELMORA_FINALE(F)                                                                                  \
    /*  0 */ F(doritaVisited, 1) F(mediumTestAsked, 1) F(mediumTestsPassed, 3) F(seanceSeen, 1)            \
    /*  4 */ F(gangstersInTown, 1) F(seanceStage, 2) F(ginaReportStage, 3) F(habitState, 2)                \
    /*  8 */ F(trailerLead, 2) F(recorderReceived, 1) F(recordings, 3) F(ginaReportsGiven, 7)              \
    /* 12 */ F(doritaFollows, 1) F(gangstersMet, 1) F(saloonPickupState, 3) F(pictureSceneSeen, 1)         \
    /* 16 */ F(streetThemePlayed, 1) F(carTalkDone, 1) F(sushiDeskGreeted, 1) F(deskItemState, 3)          \
    /* 20 */ F(deskReturnPending, 1) F(recorderOnDesk, 2) F(finalMeetingCalled, 2) F(rutgerMet, 1)         \
    /* 24 */ F(choice10Taken, 1) F(choice11Taken, 1) F(pictureScenePending, 1) F(room8243Stage, 3)         \
    /* 28 */ F(room8240Entered, 1) F(finaleSteamBlastStage, 3) F(saturnMet, 1) F(mapVisit8290Done, 1)      \
    /* 32 */ F(sushiLetIn, 1) F(upperObjectState, 2) F(item21Taken, 1) F(knockCount, 4)                    \
    /* 36 */ F(sushiSeanceTalk, 1) F(sushiTopicTaken, 1) F(sushiLateTopicDone, 1) F(sushiWarningHeard, 1)  \
    /* 40 */ F(item13WithSushi, 2) F(item13Discussed, 1) F(trailerVisited, 1) F(trailerDoorOpen, 1)        \
    /* 44 */ F(trailerDoorTried, 1) F(item14Taken, 1) F(trailerTalkSet, 2) F(insectRoomEntered, 1)         \
    /* 48 */ F(ginaFirstTalkDone, 1) F(ginaTestTalkDone, 1)

// Item records. Their values are named beside the items.
#define VELMORA_HOSPITAL_ITEMS(F) F(water, 2) F(chartWritten, 1) F(headWig, 1)
// The item records come after all the chapters' records in the stream. This one is therefore not
// next to the museum's fields, although clearChapter() empties the two together. Of its nine
// fields, chamberStage goes up to 4 and bowlState to 2.
#define VELMORA_MUSEUM_ITEMS(F)                                                                            \
    /*  0 */ F(computerHint, 1) F(divorGone, 1) F(findShownToDivor, 1) F(bowlState, 2) F(partTreated, 1)   \
    /*  5 */ F(productState, 1) F(chamberStage, 4) F(partInTankTool, 1) F(offerReady, 1)
// Thirteen fields. helmetState goes from 0 to 4 and is separate from helmetTaken in the chapter's
// list, so a change to one does not show in the other. greaseToolStage, giftStage, favourToolState
// and clothState go up to 2, the rest to 1.
#define VELMORA_DESERT_ITEMS(F)                                                                            \
    /*  0 */ F(antsHintHeard, 1) F(helmetState, 4) F(lipstickUsed, 1) F(secondLipstickUsed, 1)             \
    /*  4 */ F(greaseToolStage, 2) F(giftStage, 2) F(favourToolState, 2) F(studTrickReceived, 1)           \
    /*  8 */ F(workpieceReclaimed, 1) F(greasingDone, 1) F(siteTaskDone, 1) F(hangarTaskDone, 1)           \
    /* 12 */ F(clothState, 2)
// item11State is byte 0 and item26State byte 5. The two unused fields bring the record to eight
// bytes and may hold only 0. Without them boneBundleMade, which follows in the stream, would be
// read two bytes too early.
#define VELMORA_TOWN_ITEMS(F)                                                                              \
    F(item11State, 2) F(item29Stage, 2) F(item23Worked, 1) F(item24Worked, 2) F(item25State, 1)            \
    F(item26State, 1) F(unused6, 0) F(unused7, 0)
// Even a single field goes through a list, so that saving, repair and trace treat it like the
// others.
#define VELMORA_HOPI_ITEMS(F) F(boneBundleMade, 1)
// The last three values of the story. The item list follows them directly, so one more field here
// would make an older game's item count be read as that field.
#define VELMORA_FINALE_ITEMS(F) F(item19State, 2) F(item19And20Tried, 1) F(item20Done, 1)
// clang-format on
