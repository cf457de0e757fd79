// The slots of one edition of a game: the player's, and those for the last games that were interrupted.
// A file is the engine's stream, then the host's part, then its length and "KSAV".
#pragma once

#include "host/common/stream.h"
#include "host/gui/dialogs.h"

class SavedGames {
public:
  static constexpr int kSlots = 100, kRescueSlot = kSlots, kAllSlots = kRescueSlot + 5;
  static constexpr size_t kLargestFile = 16 << 20, kLongestDescription = 100;

  struct Game {
    Common::Array<byte> stream;  // without a valid host part, the whole file
    GUI::SaveInfo info;
  };

  SavedGames(Common::FSNode folder, Common::String edition)
      : _folder(std::move(folder)), _edition(std::move(edition)) {}

  Common::FSNode fileOf(int slot) const;
  Common::Error write(const Game &game) const;  // an error leaves the slot as it was
  std::optional<Game> read(int slot) const;
  Common::Error remove(int slot) const;
  Common::Array<GUI::SaveInfo> list() const;  // unreadable slots too
  int oldestRescueSlot() const;               // a free one, if any

private:
  Common::FSNode _folder;
  Common::String _edition;
};
