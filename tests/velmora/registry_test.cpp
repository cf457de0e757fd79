/*
 * Checks that the tables of rooms, chapters, exits and texts agree with one another. The rooms are
 * the common ground: their numbers have to be unique, exits and chapters have to lead to them, and
 * the keys of the English texts have to name them and the items of their chapters.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "tests/support/test_files.h"
#include "tools/text_catalogue.h"
#include "velmora/scene/room.h"
#include "velmora/scene/rooms.h"

namespace Kestravel::Velmora {
namespace {

TEST(VelmoraRegistry, ARoomIsFoundByItsNumbersAndNoOthers) {
  std::map<uint16, const VelmoraRoom *> rooms;
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    // emplace() reports false if the number is taken, so two rooms that share one fail here.
    const auto claim = [&](uint16 number) { EXPECT_TRUE(rooms.emplace(number, &entry->room).second) << number; };
    claim(entry->room.number);
    // A variant of 0 is an empty slot and claims nothing.
    for (const uint16 variant : entry->variants)
      if (variant) claim(variant);
  }
  // For an unclaimed number rooms[number] makes a null entry, so the lookup has to return null as
  // well.
  for (uint16 number = 0; number <= 9999; ++number) EXPECT_EQ(findVelmoraRoom(number), rooms[number]) << number;
}

Common::Array<Place::Id> exitsOf(const VelmoraRoom &room) {
  Common::Array<Place::Id> exits;
  // Answers of other kinds, such as speech, are passed over.
  const auto note = [&](const Action &action) {
    if (const auto *place = std::get_if<Place::Id>(&action.answer)) exits.push_back(*place);
    if (const auto *exit = std::get_if<RoomExit>(&action.answer)) exits.push_back(exit->room);
  };
  for (const VelmoraHotspot &spot : room.hotspots) {
    note(spot.look);
    note(spot.use);
  }
  for (const ItemUse &row : room.itemUses) note(row.use);
  return exits;
}

TEST(VelmoraRegistry, ExitsAndChaptersLeadToRoomsOfTheGame) {
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    for (const Place::Id exit : exitsOf(entry->room)) EXPECT_TRUE(findVelmoraRoom(exit)) << entry->room.number;
  }
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter) {
    const VelmoraRoom *start = findVelmoraRoom(kVelmoraChapters[chapter].startRoom);
    ASSERT_TRUE(start);
    // The way back has to agree too: the start room must belong to the chapter that names it.
    EXPECT_EQ(velmoraChapterOf(start->number), chapter);
  }
}

bool namesWhatExists(const Common::String &key) {
  const auto isItem = [](unsigned chapter, unsigned item) {
    return chapter <= kVelmoraLastChapter && item <= kVelmoraChapters[chapter].items;
  };
  unsigned room = 0, chapter = 0, item = 0;
  if (key.starts_with("interface.")) return true;
  if (std::sscanf(key.c_str(), "item.%u.%u", &chapter, &item) == 2) return item && isItem(chapter, item);
  // The leading word is skipped. "look.6130.item.4" gives room 6130 and item 4; without the last
  // part item stays 0, which isItem() accepts. Under "item." a 0 is refused.
  std::sscanf(key.c_str(), "%*[a-z].%u.item.%u", &room, &item);
  const VelmoraRoom *found = findVelmoraRoom(room);
  // The numbers are compared because the lookup also finds a room by its variants, and a key has
  // to use the main number.
  return found && found->number == room && isItem(velmoraChapterOf(room), item);
}

TEST(VelmoraRegistry, EveryTextNamesARoomAndAnItemThatExist) {
  TextCatalogue catalogue;
  for (const auto &file :
       std::filesystem::directory_iterator(testsFolder() / "../engines/kestravel/velmora/texts/en")) {
    const Bytes content = readFile(file);
    catalogue.addFile(file.path().string(), Common::String(content.begin(), content.end()));
  }
  // With an empty catalogue the loop below would pass without checking a text.
  ASSERT_FALSE(catalogue.texts().empty());
  for (const auto &[key, text] : catalogue.texts()) EXPECT_TRUE(namesWhatExists(key)) << key;
}

}  // namespace
}  // namespace Kestravel::Velmora
