#pragma once

#include "data/models/user_models.h"
#include "data/records/match_start.h"

namespace ludo {

// What only this player's record tells of a match, and neither its room nor the configuration: each fact with its place in the model that
// is stored and in the start data that the game plays with.
template <class Model, class Start, class Copy>
void ForEachOwnMatchFact(Model& model, Start& start, const Copy& copy) {
  copy(model.RerollPrice, start.rerollPrice);
  copy(model.PaidCoins, start.paidCoins);
  copy(model.PaidGems, start.paidGems);
  copy(model.TableId, start.tableId);
  copy(model.MostCoinsOnBoard, start.mostCoinsOnBoard);
  copy(model.MostExpOnBoard, start.mostExpOnBoard);
  copy(model.MostGemsOnBoard, start.mostGemsOnBoard);
}

}  // namespace ludo
