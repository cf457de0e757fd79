// The slots of one game. A file is the engine's stream, then the host's part, then its length and "KSAV".
#pragma once

#include "host/common/stream.h"
#include "host/gui/dialogs.h"

class SavedGames {
public:
  static constexpr int kSlots = 100;
  static constexpr size_t kLargestFile = 16 << 20, kLongestDescription = 100;

  struct Game {
    Common::Array<byte> stream;  // without a valid host part, the whole file
    GUI::SaveInfo info;
  };

  SavedGames(Common::FSNode folder, Common::String gameId) : _folder(std::move(folder)), _gameId(std::move(gameId)) {}

  Common::FSNode fileOf(int slot) const;
  bool write(const Game &game) const;  // false leaves the slot as it was
  std::optional<Game> read(int slot) const;
  bool remove(int slot) const;
  Common::Array<GUI::SaveInfo> list() const;  // damaged slots too

private:
  Common::FSNode _folder;
  Common::String _gameId;
};
