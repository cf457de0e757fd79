// The rules of the market: what is bought and sold there, and what that does to Duz's money.
#pragma once

#include <optional>

#include "core/gameplay_state.h"
#include "core/items.h"

namespace Kestravel {

enum : uint8 { kGoodUnknown, kGoodOffered, kGoodBought };  // a good's flag

struct MarketGood {
  StoryFlag flag;
  uint8 item;
  uint16 price;
};
inline constexpr MarketGood kMarketGoods[] = {{kMarketGood1, DuzItem::kSeed, 250},
                                              {kMarketGood2, DuzItem::kSecondCeremonyObject, 850}};

struct MarketSale {
  uint8 item;
  uint16 price;
};
inline constexpr MarketSale kSockSale = {DuzItem::kSock, 700}, kPokerPrizeSale = {DuzItem::kPokerPrize, 400};

// Duz asks for the goods with his lines 1 and 2. None when what he asks for is not for sale, or too dear.
std::optional<MarketGood> affordableGood(const GameplayState &state, uint8 line);

void buyGood(GameplayState &state, const MarketGood &good);
void sellItem(GameplayState &state, const MarketSale &sale);

}  // namespace Kestravel
