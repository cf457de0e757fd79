#include "chapter2/market_trade.h"

#include <algorithm>

namespace Kestravel {

std::optional<MarketGood> affordableGood(const GameplayState &state, uint8 line) {
  if (line < 1 || line > std::size(kMarketGoods)) return std::nullopt;
  const MarketGood &good = kMarketGoods[line - 1];
  return state.word(kMoney) >= good.price ? std::optional(good) : std::nullopt;
}

void buyGood(GameplayState &state, const MarketGood &good) {
  state.addInventoryItem(kOwnerDuz, good.item);
  state.flag(good.flag) = kGoodBought;
  state.setWord(kMoney, std::max(state.word(kMoney) - good.price, 0));
  if (state.word(kMoney) == 0) state.removeInventoryItem(kOwnerDuz, DuzItem::kMoney);
}

void sellItem(GameplayState &state, const MarketSale &sale) {
  if (state.word(kMoney) == 0) state.addInventoryItem(kOwnerDuz, DuzItem::kMoney);
  state.setWord(kMoney, std::min<unsigned>(state.word(kMoney) + sale.price, UINT16_MAX));
  state.removeInventoryItem(kOwnerDuz, sale.item);
}

}  // namespace Kestravel
