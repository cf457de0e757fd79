// The items the player carries, their states and what they answer.
#pragma once

#include <span>
#include <string_view>

#include "host/common/random.h"
#include "velmora/state/save_state.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

class VelmoraStrings;
struct ItemRule;

struct InventoryReply {
  static constexpr uint8 kNoFollowUp = 255;
  static constexpr uint16 kRefusalAction = 1;  // answered by a random refusal

  uint16 cue = 0;  // static cue, said by the player
  uint8 line = 0, followUp = kNoFollowUp;
  uint16 action = 0;  // an item action instead

  bool operator==(const InventoryReply &) const = default;
};

class VelmoraInventory {
public:
  VelmoraInventory(const VelmoraStrings &strings, VelmoraSaveState &state) : _strings(strings), _state(state) {}

  void startChapter(uint8 chapter);  // with its first items
  void restoreState();               // after another game has been loaded into the record
  uint8 chapter() const { return _chapter; }

  bool add(uint8 item);  // false: carried already, or no item of the chapter
  void remove(uint8 item);
  bool contains(uint8 item) const;
  std::span<const uint8> items() const { return _state.items; }  // in the order taken
  void select(uint8 item);                                       // 0: none
  uint8 selected() const { return _selected; }
  uint8 takeNewItem();  // the item added last, once
  Common::U32String name(uint8 item) const;
  uint8 icon(uint8 item) const;
  uint8 iconCount() const;

  InventoryReply examine(uint8 item);
  InventoryReply combine(uint8 first, uint8 second);
  InventoryReply randomReply(Common::RandomSource &random) const;

  // What has happened to the items
  VelmoraSaveState::HospitalItems &hospital() { return _state.hospitalItems; }
  VelmoraSaveState::MuseumItems &museum() { return _state.museumItems; }
  VelmoraSaveState::DesertItems &desert() { return _state.desertItems; }
  VelmoraSaveState::TownItems &town() { return _state.townItems; }
  VelmoraSaveState::HopiItems &hopi() { return _state.hopiItems; }
  VelmoraSaveState::FinaleItems &finale() { return _state.finaleItems; }

private:
  struct Change {
    std::string_view name = {};  // an interface text; empty: the item is as it was found
    uint8 icon = 0;              // 0: its own
  };

  Change changeOf(uint8 item) const;
  InventoryReply apply(const ItemRule &rule);

  const VelmoraStrings &_strings;
  VelmoraSaveState &_state;
  Common::RandomSource _random{"velmoraInventory"};
  uint8 _chapter = 1;
  uint8 _selected = 0;
  uint8 _newItem = 0;
};

}  // namespace Kestravel::Velmora
