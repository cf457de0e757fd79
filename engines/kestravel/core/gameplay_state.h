// Everything that a saved game of the first game holds.
#pragma once

#include <array>
#include <span>

#include "core/story_flags.h"

namespace Kestravel {

enum InventoryOwner : uint8 { kOwnerDuz, kOwnerZuz };
enum TextMode : uint8 { kSpeechOnly, kSpeechAndSubtitles, kSubtitlesOnly };  // the values of kTextMode

enum TravelDestination : uint8 {
  kTravelToMansion,
  kTravelToEgypt,
  kTravelToWindmill,
  kTravelToCastle,
  kTravelToMine,
  kTravelToStudio,
  kTravelToPier,
  kNoTravelDestination = 255,  // an empty slot
};

inline constexpr uint16 kTravelScreenState = 0xFFFF;
inline constexpr uint8 kLastInventoryItem = 120;
inline constexpr uint8 kNoArtPage = 255;
inline constexpr uint8 kAlteredWireArtPage = 64;
inline constexpr uint8 kMaxOptionLevel = 200;  // volumes and text speed

struct Inventory {
  using Table = std::array<uint8, kLastInventoryItem + 1>;  // slots and items count from 1

  uint8 count = 0, firstVisibleSlot = 0;
  Table slots{};     // slot -> item, 0 empty
  Table itemSlot{};  // item -> slot, 0 not held
  Table artPage{};   // item -> page of its picture, or kNoArtPage

  bool operator==(const Inventory &) const = default;
};

// Operations ignore owners and items that do not exist; questions about them are answered with 0.
class GameplayState {
public:
  GameplayState();
  void reset();
  bool operator==(const GameplayState &) const = default;

  uint8 &flag(StoryFlag flag) { return storyBytes[flag]; }
  uint8 flag(StoryFlag flag) const { return storyBytes[flag]; }
  std::span<uint8> bytes(StoryArray array);
  std::span<const uint8> bytes(StoryArray array) const;
  uint16 word(StoryArray array, unsigned index = 0) const;
  void setWord(StoryArray array, uint16 value) { setWord(array, 0, value); }
  void setWord(StoryArray array, unsigned index, uint16 value);

  uint8 inventoryOwner() const { return activeCharacter == kOwnerZuz ? kOwnerZuz : kOwnerDuz; }
  uint8 inventorySlotForItem(uint8 owner, uint8 item) const;
  bool hasInventoryItem(uint8 owner, uint8 item) const { return inventorySlotForItem(owner, item) != 0; }
  void addInventoryItem(uint8 owner, uint8 item);
  void removeInventoryItem(uint8 owner, uint8 item);
  unsigned giveInventoryItemsWithResourcePages(uint8 owner);  // in place of what is held; answers how many
  static uint8 firstVisibleInventorySlotForCount(unsigned count);

  void initializeDuzItemResourcePages();
  void initializeZuzItemResourcePages();
  void initializeItemResourcePages(uint8 owner);
  uint8 multiToolKnifeResourcePage() const;
  void initializeDuzInventoryItems(bool withSuitcase);
  void initializeZuzInventoryItems();

  uint16 fixedInventoryVerbHandler(uint8 owner, uint8 item, uint8 strip) const;
  void setFixedInventoryVerbHandler(uint8 item, uint8 strip, uint16 handler);
  uint16 dialogueInventoryRelationHandler(uint8 primary, uint8 secondary, uint8 mode) const;  // 1 use, 2 give

  bool hasTravelScreenDestination(uint8 destination) const;
  bool unlockTravelScreenDestination(uint8 destination);  // false when it is known already, or no slot is free
  void requestTravelScreenSelection(uint8 originChapter);

  uint8 frankensteinPartRewardIndex() const;
  void setFrankensteinPartRewardIndex(uint8 index);
  void arrangeSolvedMural();

  static bool isMineDestination(uint16 scene);
  void visitMineDestination(uint16 scene);
  bool hasVisitedMineDestination(uint16 scene) const;

  uint16 mainFlowState = 0;  // scene number plus entry digit, or kTravelScreenState; 0 before a game has begun

  bool hasSavedActorPose = false;
  uint16 savedActorPoseState = 0;  // also where a cancelled travel screen returns to
  uint16 savedActorX = 0, savedActorY = 0;
  uint8 savedActorFacing = 1, savedActorCel = 0;
  uint16 savedViewportX = 0;

  uint8 audioChapter = 0;
  uint8 activeCharacter = kOwnerDuz;
  uint8 musicCue = 0;
  uint16 scene9140ReturnState = 1000;
  uint8 scene9140Visits = 0;

  std::array<Inventory, 2> inventories;  // by owner

  // The tables of the character being played.
  static constexpr unsigned kItemIds = kLastInventoryItem + 1, kStrips = 8;
  std::array<uint16, kItemIds * kStrips + 1> fixedVerbHandlers{};  // item * 8 + strip; entry 0 is unused
  std::array<uint16, kItemIds * kItemIds> useRelationHandlers{};   // first item * 121 + second
  std::array<uint16, kItemIds * kItemIds> giveRelationHandlers{};

  std::array<uint8, kStoryByteCount> storyBytes{};

private:
  void replaceInventory(uint8 owner, std::span<const uint8> items);
};

}  // namespace Kestravel
