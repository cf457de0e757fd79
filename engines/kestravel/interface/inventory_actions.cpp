/*
 * Turns a click on an inventory item into a handler number, perhaps with a rule, and carries out
 * what does not depend on the room. Resolving asks in a fixed order: numbers claimed by the
 * current room, then the interface's rules, then the game's own number. Dispatching tests the room
 * again and answers false when the click is left to the scene. Otherwise an InventoryAction, made
 * for that one click, works on the gameplay state and the scene's delegate.
 */
#include "interface/inventory_actions.h"

#include <algorithm>

#include "core/engine.h"
#include "core/items.h"
#include "core/scene_registry.h"
#include "core/story_stages.h"
#include "interface/inventory_handlers.h"
#include "interface/inventory_rules.h"

namespace Kestravel {
namespace {

namespace Handler = InventoryHandler;

// Both ends are included, and a row that gives one number covers just that number: {200} runs from
// 200 to 200.
struct HandlerRange {
  uint16 first, last = first;

  bool contains(uint16 handler) const { return handler >= first && handler <= last; }
};

// A number listed here goes to the scene only in the room beside it. 310 is the scene's in 8020;
// elsewhere it is left out of kSceneHandlers and kDuzAnswers too, so it ends in a refusal.
constexpr struct {
  uint16 handler, scene;
} kRoomHandlers[] = {
    {Handler::kRevive, 3070},           {Handler::kRevealHiddenObject, 3040},
    {Handler::kBanquetRemark, 1030},    {Handler::kAssembleBody, 3070},
    {Handler::kHoldCeremony, 2090},     {Handler::kStoneDoorRemark, 2100},
    {Handler::kOpenStoneDoor, 2100},    {Handler::kMaceRemark, 3020},
    {Handler::kDistractFrancois, 1080}, {Handler::kMinePassageRemark, 5080},
    {Handler::kMuseumRemark, 6050},     {Handler::kTransformBeachObject, 8020},
};

// Every scene knows these: the generic answers, and its own scripts.
constexpr HandlerRange kSceneHandlers[] = {{0, 69},
                                           {200},
                                           {224},
                                           {227},
                                           {230, 231},
                                           {238},
                                           {Handler::kFirstOfRooms, Handler::kTransformBeachObject - 1},
                                           {Handler::kTransformBeachObject + 1, 0xFFFF}};

// Consecutive numbers speak consecutive cues: 142 lies one past 141, so it speaks 130 + 1 = 131.
// Numbers that kSceneHandlers also lists, such as 200, do not get this far, because the dispatcher
// tests that table first.
constexpr struct {
  HandlerRange handlers;
  uint16 firstCue;
} kDuzAnswers[] = {{{81}, 76}, {{108}, 100}, {{141, 144}, 130}, {{183, 231}, 170}};

constexpr uint16 kDuzRefusalCue = 218, kZuzRefusalCue = 22, kWireAlteredCue = 190;
constexpr unsigned kMoneyInWallet = 35;

// No room hands these out, but any room's own tables may ask for them.
constexpr uint8 kSuitcaseItems[] = {2, 3, 4, 5, 6, 7, 8, 10, 16, 18, 19, 20, 21, 102, 103, 104};

bool roomTakes(const GameplayState &state, uint16 handler) {
  const int scene = gameplaySceneNumberForState(state.mainFlowState);
  return std::any_of(std::begin(kRoomHandlers), std::end(kRoomHandlers),
                     [&](const auto &row) { return row.handler == handler && row.scene == scene; });
}

bool everySceneTakes(uint16 handler) {
  return std::any_of(std::begin(kSceneHandlers), std::end(kSceneHandlers),
                     [&](const HandlerRange &range) { return range.contains(handler); });
}

class InventoryAction {
public:
  InventoryAction(GameplayState &state, GameplayLoopDelegate &scene, uint8 owner)
      : _state(state), _scene(scene), _owner(owner) {}

  void follow(const InventoryRule &rule);
  void alterWire();
  void answer(uint16 handler);

private:
  void refuse();
  void exchange(const InventoryRule &rule);
  void unpackOnce(const InventoryRule &rule);
  void setTool(uint8 tool);
  void itemLookChanged();

  GameplayState &_state;
  GameplayLoopDelegate &_scene;
  uint8 _owner;
};

// The rule's `needs` flag is tested before anything changes, so a refused rule leaves items and
// flags as they were.
void InventoryAction::follow(const InventoryRule &rule) {
  if (rule.needs && !_state.flag(rule.needs)) return refuse();
  const uint8 tool = _state.flag(kMultiTool);

  switch (rule.effect) {
  case InventoryEffect::kExchange: return exchange(rule);
  case InventoryEffect::kSuitcase:
  // The flag in `sets` records that the contents were handed out, so a second opening is refused.
  case InventoryEffect::kMoney: return _state.flag(rule.sets) ? refuse() : unpackOnce(rule);
  case InventoryEffect::kTravelMap: return _scene.showTravelScreenViewer();
  // Odd numbers are open tools and the even number after each is the same tool folded. Below
  // kLastTool, 1 and 2 both lead to 3; from kLastTool on it starts again at 1.
  case InventoryEffect::kNextTool: return setTool(tool >= kLastTool ? 1 : tool + 1 + tool % 2);
  // Folding 3 gives 4; an even number is folded already and is refused.
  case InventoryEffect::kFoldTool: return tool % 2 ? setTool(tool + 1) : refuse();
  case InventoryEffect::kTape:
  case InventoryEffect::kPicture: {
    // The show runs before the flag is looked at. While the flag is unset, the exchange follows
    // whether or not the show worked; afterwards, or in a rule without a flag, a failed show is
    // answered with a refusal.
    const bool shown =
        rule.effect == InventoryEffect::kTape ? _scene.playZuzTapeRecording() : _scene.showInventoryMedia(rule.picture);
    if (rule.sets && !_state.flag(rule.sets)) return exchange(rule);  // the story goes on even without the picture
    if (!shown) refuse();
    return;
  }
  // The dispatcher does not send this effect here; the case completes the switch.
  case InventoryEffect::kHandler: return;
  }
}

void InventoryAction::exchange(const InventoryRule &rule) {
  // Both arrays have two places, and a 0 marks one that is not used.
  for (const uint8 item : rule.takes)
    if (item) _state.removeInventoryItem(_owner, item);
  for (const uint8 item : rule.gives)
    if (item) _state.addInventoryItem(_owner, item);
  if (rule.sets) _state.flag(rule.sets) = 1;
  if (rule.clears) _state.flag(rule.clears) = 0;
  _scene.playSharedInventorySound(kInventorySound);
}

// Must be called only while the `sets` flag is clear, as follow checks. The closing exchange sets
// that flag, which is what makes the unpacking happen once.
void InventoryAction::unpackOnce(const InventoryRule &rule) {
  // The sum is made in a wider type and capped before it is stored: 65520 + 35 would be 65555 and
  // is kept as 65535.
  if (rule.effect == InventoryEffect::kMoney)
    _state.setWord(kMoney, std::min<unsigned>(_state.word(kMoney) + kMoneyInWallet, UINT16_MAX));
  else
    for (const uint8 item : kSuitcaseItems) _state.addInventoryItem(_owner, item);
  exchange(rule);
}

// One flag serves both owners, so both inventories get the new art page whoever turned the tool.
// The flag is written first because the page is asked for without a tool number.
void InventoryAction::setTool(uint8 tool) {
  _state.flag(kMultiTool) = tool;
  _state.inventories[kOwnerDuz].artPage[DuzItem::kMultiTool] = _state.multiToolKnifeResourcePage();
  _state.inventories[kOwnerZuz].artPage[ZuzItem::kMultiTool] = _state.multiToolKnifeResourcePage();
  itemLookChanged();
}

// No item is exchanged: the wire keeps its number and only its art page changes.
void InventoryAction::alterWire() {
  if (_state.flag(kMultiTool) != kWireAlteringTool) return refuse();
  _state.inventories[kOwnerDuz].artPage[DuzItem::kWire] = kAlteredWireArtPage;
  itemLookChanged();
  _scene.beginSharedInventorySpeechLine(kWireAlteredCue, 1);
}

void InventoryAction::itemLookChanged() {
  _state.flag(kInventoryChanged) = 1;
  _scene.playSharedInventorySound(kInventorySound);
}

void InventoryAction::answer(uint16 handler) {
  // The answers in kDuzAnswers are for the other owner, so here every leftover number is a
  // refusal.
  if (_owner == kOwnerZuz) return refuse();
  for (const auto &row : kDuzAnswers) {
    if (!row.handlers.contains(handler)) continue;
    const uint8 variant = handler == Handler::kMuseumRemark ? _scene.randomSharedInventorySpeechFrame(1) : 0;
    return _scene.beginSharedInventorySpeechLine(row.firstCue + handler - row.handlers.first, variant);
  }
  refuse();
}

void InventoryAction::refuse() {
  _scene.beginSharedInventorySpeechLine(_owner == kOwnerZuz ? kZuzRefusalCue : kDuzRefusalCue,
                                        _scene.randomSharedInventorySpeechFrame(1));
}

}  // namespace

InventoryClick resolveInventoryClick(const GameplayState &state, uint8 strip, uint8 item, uint8 first) {
  const uint8 owner = state.inventoryOwner();
  const RelationMode mode = relationModeOf(strip);
  // With a first item the number comes from the relation table for the pair, otherwise from the
  // verb table of the owner.
  const uint16 number = first ? state.dialogueInventoryRelationHandler(first, item, mode)
                              : state.fixedInventoryVerbHandler(owner, item, strip);
  // Returned without a rule, so the room's script gets the number untouched.
  if (roomTakes(state, number)) return {InventoryClick::kActs, number};

  // A rule with a handler of its own replaces the table's number; one with 0 keeps it.
  if (const InventoryRule *rule = findInventoryRule(owner, strip, item, first, number))
    return {InventoryClick::kActs, rule->handler ? rule->handler : number, rule};
  if (!first && mode != kNoRelation && number == Handler::kAsksForPartner) return {InventoryClick::kAsksForPartner};
  // The game's table may not ask for a partner where a rule could still combine the item, so the
  // second item is asked for here as well.
  if (!first && mode == kUseWith && hasCombiningRule(owner, item)) return {InventoryClick::kAsksForPartner};
  return {number == Handler::kNone ? InventoryClick::kNothing : InventoryClick::kActs, number};
}

bool dispatchInventoryAction(KestravelEngine &engine, GameplayLoopDelegate &scene, const GameplayLoopCursorState &click,
                             const InventoryRule *rule) {
  // Tested again because a rule may have supplied the number after the first test, as with 310.
  if (roomTakes(engine.gameState(), click.handler)) return false;

  InventoryAction action(engine.gameState(), scene, click.owner);
  // A kHandler rule has done its work by naming the number, so it goes on to the tests below like
  // a click without a rule.
  if (rule && rule->effect != InventoryEffect::kHandler)
    action.follow(*rule);
  else if (click.handler == Handler::kAlterWire && click.owner == kOwnerDuz)
    action.alterWire();
  else if (everySceneTakes(click.handler))
    return false;
  else
    action.answer(click.handler);
  return true;
}

}  // namespace Kestravel
