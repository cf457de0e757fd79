#include <gtest/gtest.h>

#include <cstdio>

#include "tests/support/test_files.h"
#include "tools/text_catalogue.h"
#include "velmora/engine/rooms.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {
namespace {

// The game's 73 rooms, each with its entry variants.
// clang-format off
const Common::Array<Common::Array<uint16>> kGame = {
    {2020, 2021, 2022, 2023}, {2060}, {2080},
    {4030}, {4050}, {4060, 4010, 4061, 4062, 4063, 4064, 4065}, {4070, 4071, 4072}, {4090}, {4100, 4101},
    {4140, 4141, 4142},
    {5010}, {5020, 5021, 5022}, {5030, 5031, 5032}, {5050}, {5060, 5061, 5062}, {5070}, {5080, 5081}, {5100, 5101},
    {5110}, {5130}, {5140}, {5160}, {5170, 5171},
    {6030, 6014, 6015, 6031}, {6080, 6081, 6082}, {6090}, {6130, 6131}, {6180, 6181}, {6190, 6191}, {6200, 6201},
    {6210}, {6220, 6221, 6222, 6223, 6224, 6225}, {6226, 6227, 6228}, {6240, 6241}, {6250, 6251, 6252},
    {6260, 6261, 6262, 6265}, {6263, 6264}, {6270}, {6280}, {6290, 6291}, {6300, 6301, 6302, 6303}, {6350}, {6370},
    {6390, 6391},
    {7010}, {7020, 7021, 7022}, {7030, 7031}, {7040}, {7050},
    {8090, 8091, 8092, 8093, 8094}, {8100, 8101, 8102, 8103}, {8130, 8131, 8132}, {8180, 8181, 8182}, {8190, 8191},
    {8200, 8201}, {8210}, {8220, 8221, 8222, 8223, 8224, 8225, 8229}, {8226, 8227, 8228}, {8230, 8231, 8232},
    {8240, 8241, 8242, 8243}, {8260, 8261, 8262, 8265}, {8263, 8264}, {8290}, {8300, 8301, 8302, 8303}, {8350},
    {8370, 8371, 8372, 8373, 8374, 8375}, {8380, 8381, 8382, 8383, 8384, 8385}, {8400, 8401, 8402, 8403}, {8410},
    {8420, 8421, 8422}, {9010}, {9020}, {9030},
};
// clang-format on

uint16 roomOf(unsigned number) {
  for (const Common::Array<uint16> &numbers : kGame) {
    if (std::count(numbers.begin(), numbers.end(), number)) return numbers[0];
  }
  return 0;
}

TEST(VelmoraRegistry, ARoomIsFoundByItsNumbersAndNoOthers) {
  std::map<uint16, const VelmoraRoom *> built;
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    EXPECT_TRUE(built.emplace(entry->room.number, &entry->room).second) << entry->room.number << " twice";
  }
  for (uint16 number = 0; number <= 9999; ++number) EXPECT_EQ(findVelmoraRoom(number), built[roomOf(number)]) << number;
}

TEST(VelmoraRegistry, ExitsAndChaptersLeadToRoomsOfTheGame) {
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    for (const RoomExit &exit : entry->room.exits) EXPECT_NE(roomOf(exit.room), 0) << entry->room.number;
  }
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter) {
    EXPECT_EQ(velmoraChapterOf(roomOf(kVelmoraChapters[chapter].startRoom)), chapter);
  }
}

bool namesWhatExists(const Common::String &key) {
  const auto isItem = [](unsigned chapter, unsigned item) {
    return chapter <= kVelmoraLastChapter && item <= kVelmoraChapters[chapter].items;
  };
  unsigned room = 0, chapter = 0, item = 0;
  if (key.starts_with("interface.")) return true;
  if (std::sscanf(key.c_str(), "item.%u.%u", &chapter, &item) == 2) return item && isItem(chapter, item);
  std::sscanf(key.c_str(), "%*[a-z].%u.item.%u", &room, &item);
  const VelmoraRoom *found = findVelmoraRoom(room);
  return found && found->number == room && isItem(velmoraChapterOf(room), item);
}

TEST(VelmoraRegistry, EveryTextNamesARoomAndAnItemThatExist) {
  TextCatalogue catalogue;
  for (const auto &file :
       std::filesystem::directory_iterator(testsFolder() / "../engines/kestravel/velmora/texts/en")) {
    const Bytes content = readFile(file);
    catalogue.addFile(file.path().string(), Common::String(content.begin(), content.end()));
  }
  ASSERT_FALSE(catalogue.texts().empty());
  for (const auto &[key, text] : catalogue.texts()) EXPECT_TRUE(namesWhatExists(key)) << key;
}

}  // namespace
}  // namespace Kestravel::Velmora
