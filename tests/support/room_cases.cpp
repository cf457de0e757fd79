/*
 * Plays scripted steps in a room of the second game and compares the outcome with a table row. The
 * player turns each step into a click, an answer or an inventory reply, lets the bench settle and
 * returns the lines spoken. The parameterized test prepares the saved state, keeps a copy, plays
 * the row's steps and then compares changed fields, items, lines and exit. Steps that cannot be
 * carried out throw, so a row cannot pass by skipping them.
 */
#include "tests/support/room_cases.h"

#include "tests/support/record_fields.h"
#include "tests/support/room_steps.h"
#include "tests/support/sample_second_rooms.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point;
using Common::String;

const VelmoraRoom &descriptorOf(VelmoraRoomScene &scene) { return (scene.*&OpenRoom::descriptor)(); }
Point cameraOf(VelmoraRoomScene &scene) { return (scene.*&OpenRoom::camera)(); }
void scrollTo(VelmoraRoomScene &scene, int left) { (scene.*&OpenRoom::setCamera)({left, cameraOf(scene).y}); }

std::map<String, int> fieldsOf(const Story &story) {
  std::map<String, int> fields{{"upperFloor", story.upperFloor},
                               {"museum.keypadNumber", story.museum.keypadNumber},
                               {"museum.chamberTimer", int(story.museum.chamberTimer)}};
  const auto addAll = [&](const char *name, std::span<const uint8> values) {
    for (size_t i = 0; i < values.size(); ++i) fields[Common::format("%s[%zu]", name, i)] = values[i];
  };
  addAll("shack.taken", story.shack.taken);
  addAll("shack.examined", story.shack.examined);
  addAll("desert.visited", story.desert.visited);
  forEachField(story, [&](const String &name, uint8 field, uint8) { fields[name] = field; });
  return fields;
}

Common::Array<String> changedFields(const Story &before, const Story &after) {
  const std::map<String, int> old = fieldsOf(before);
  Common::Array<String> changes;
  // The map sorts by name, so the same changes give equal lists. A field that goes from 0 to 7
  // reads "museum.keypadNumber = 7".
  for (const auto &[name, value] : fieldsOf(after))
    if (value != old.at(name)) changes.push_back(Common::format("%s = %d", name.c_str(), value));
  return changes;
}

Common::Array<uint8> without(Common::Array<uint8> items, const Common::Array<uint8> &others) {
  // Every copy of a listed item goes, so {3, 3, 5} without {3} is {5}.
  for (const uint8 item : others) std::erase(items, item);
  return items;
}

String joined(const RoomPlayer::Said &lines) {
  String text;
  for (const String &line : lines) text += (text.empty() ? "" : ", ") + line;
  return text;
}

void append(RoomPlayer::Said &lines, const RoomPlayer::Said &more) {
  lines.insert(lines.end(), more.begin(), more.end());
}

}  // namespace

RoomPlayer::~RoomPlayer() { EXPECT_THAT(bench.system.warnings, testing::IsEmpty()); }

RoomPlayer::Said RoomPlayer::arrive(uint16 room) {
  bench.enter(room);
  return listen();
}

RoomPlayer::Said RoomPlayer::answer(int line) {
  // The scene wants the place in the offered list, not the number of the line.
  const std::optional<unsigned> place = placeOfAnswer(bench.scene(), line);
  if (!place) throw std::runtime_error(Common::format("Answer %d is not offered", line));
  bench.scene().chooseDialogue(*place);
  return listen();
}

RoomPlayer::Said RoomPlayer::follow(const String &steps) {
  const auto take = [&](const RoomStep &step) {
    switch (step.kind) {
    case RoomStep::kUse: return use(step.number, step.held);
    case RoomStep::kLook: return look(step.number);
    case RoomStep::kAnswer: return answer(step.number);
    case RoomStep::kExamine: requireItem(step.number); return reply(bench.inventory.examine(step.number));
    case RoomStep::kCombine:
      requireItem(step.held);
      requireItem(step.number);
      return reply(bench.inventory.combine(step.held, step.number));
    default: throw std::runtime_error("'" + step.text + "' is nothing that the player does");
    }
  };
  Said said;
  for (const RoomStep &step : readRoomSteps(steps))
    for (int left = step.times; left > 0; --left) append(said, take(step));
  return said;
}

uint8 RoomPlayer::shownAs(uint8 stored) {
  VelmoraRoomScene &scene = bench.scene();
  const Common::Rect box = hotspotBoxes(descriptorOf(scene)).at(stored);
  const Point view = cameraOf(scene);
  scrollTo(scene, box.left);
  // A box that begins above the view is probed at the view's first row.
  const int row = std::max(0, box.top - view.y);
  // The camera is read again, since it may not have gone all the way to box.left: with the box at
  // 500 and the camera at 480, the column is 20.
  const uint8 shown = scene.hotspotAt({box.left - cameraOf(scene).x, kVelmoraViewport.top + row});
  scrollTo(scene, view.x);
  return shown;
}

std::pair<Point, int> RoomPlayer::pose() {
  bench.keepState();
  return {{bench.state.actorX, bench.state.actorY}, bench.state.facing};
}

RoomPlayer::Said RoomPlayer::click(uint8 hotspot, VelmoraVerb verb, uint8 item) {
  if (bench.scene().busy()) throw std::runtime_error(Common::format("The room is busy at hotspot %u", hotspot));
  if (item) requireItem(item);
  // This may scroll the room, and the point holds only for the view it leaves, so nothing may move
  // the camera before the click.
  const std::optional<Point> point = find(hotspot);
  if (!point) throw std::runtime_error(Common::format("Hotspot %u is not there", hotspot));
  bench.scene().click(*point, verb, item);
  return listen();
}

RoomPlayer::Said RoomPlayer::reply(const InventoryReply &reply) {
  bench.scene().sayInventory(reply);
  return listen();
}

RoomPlayer::Said RoomPlayer::listen() {
  bench.settle();
  return bench.takeSpoken();
}

std::optional<Point> RoomPlayer::find(uint8 hotspot) {
  std::optional<Point> point = bench.pointOn(hotspot);
  // The present view has been tried; now the room is searched from its left edge in steps of one
  // view width. The camera stays where the hotspot was found.
  for (int left = 0; !point && left < descriptorOf(bench.scene()).size.x; left += kVelmoraViewport.width()) {
    scrollTo(bench.scene(), left);
    point = bench.pointOn(hotspot);
  }
  return point;
}

void RoomPlayer::requireItem(uint8 item) const {
  if (!bench.inventory.contains(item)) throw std::runtime_error(Common::format("Item %u is not carried", item));
}

// PrintToStringParamName() builds the test's name from this text, which is why `name` may hold
// only letters and digits.
void PrintTo(const RoomCase &roomCase, std::ostream *out) { *out << roomCase.room << '_' << roomCase.name; }

GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(RoomCases);  // a build may leave out the story tests of this game

TEST_P(RoomCases, EndAsTheySay) {
  const RoomCase &row = GetParam();
  RoomPlayer player(row.edition);
  // This is a reference: keepState() below writes the outcome into it, so the starting state has
  // to be kept as a copy.
  Story &story = player.bench.state;
  story.actorX = findVelmoraRoom(row.room)->entry.x;
  story.actorY = findVelmoraRoom(row.room)->entry.y;
  story.town.chapterStarted = 1;
  story.items = row.items;
  // Runs after the defaults above, so a row can override them, and before the copy, so its
  // settings do not count as changes.
  if (row.given) row.given(story);
  const Story before = story;
  Story expected = before;
  if (row.sets) row.sets(expected);

  RoomPlayer::Said said;
  if (row.entering)
    said = player.arrive(row.room);
  else
    player.bench.resume(row.room);
  append(said, player.follow(row.steps));
  player.bench.keepState();

  // Comparing lists of changes keeps a failure message short. A field that `sets` gives the value
  // it already had appears in neither list.
  EXPECT_EQ(changedFields(before, story), changedFields(before, expected));
  EXPECT_THAT(without(story.items, before.items), testing::UnorderedElementsAreArray(row.gains));
  EXPECT_THAT(without(before.items, story.items), testing::UnorderedElementsAreArray(row.loses));
  if (row.says) {
    EXPECT_EQ(joined(said), row.says);
  }
  EXPECT_EQ(player.leftTo(), row.leavesTo);
  EXPECT_EQ(player.bench.scene().escaped(), row.endsChapter);
}

}  // namespace Kestravel::Velmora
