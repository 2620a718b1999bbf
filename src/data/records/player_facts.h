#pragma once

#include "data/models/user_models.h"
#include "data/records/user_data.h"

namespace ludo {

// Copies the player's facts between the model that is saved and sent, and the record that the game plays with. A new fact needs a member
// and a FIELD in the model, a member in the record, and a line here. The device's tables, the upload and the backend then have it, too.
// Items, cities, races and modes aren't listed here, because UserData and DataManager match them with the configuration. Facts that only
// the backend knows aren't listed either.
template <class Model, class Analytics, class User, class Copy>
void ForEachPlayerFact(Model& model, Analytics& analytics, User& user, const Copy& copy) {
  copy(model.Id, user.UserId);
  copy(model.UserPublicId, user.userPublicId);
  copy(model.PlayerName, user.playerName);
  copy(model.UserAvatarUrl, user.userAvatarUrl);
  copy(model.IsAvatarEmbedded, user.isAvatarEmbedded);
  copy(model.Coins, user.coins);
  copy(model.Gems, user.gems);
  copy(model.Exp, user.exp);
  copy(model.Level, user.level);
  copy(model.UnclaimedLevel, user.unclaimedLevel);
  copy(model.HasTutorialPrize, user.hasTutorialPrize);
  copy(model.HasFirstCityGift, user.hasFirstCityGift);
  copy(model.ForcedAdBreak, user.forcedAdBreak);
  copy(model.ForcedAdBreakSince, user.forcedAdBreakSince);
  copy(model.LastRaceEnd, user.lastRaceEnd);
  copy(model.LastUncompleteRoomId, user.lastUncompleteRoomId);
  copy(model.UnfinishedMatch, user.unfinishedMatch);
  copy(model.WaitingMatch, user.waitingMatch);
  copy(model.MatchMakingVersion, user.matchMakingVersion);
  copy(model.SaveNumber, user.saveNumber);
  copy(model.Unheard, user.journal.unheard);
  copy(model.Heard, user.journal.heard);

  copy(analytics.TotalMatches, user.totalMatchesCount);
  copy(analytics.TotalMatchesWithFriends, user.totalMatchesWithFriendsCount);
  copy(analytics.TotalMatchesWithBots, user.totalMatchesWithBotsCount);
  copy(analytics.GoldAccumulated, user.GoldAccumulated);
  copy(analytics.GemsAccumulated, user.GemsAccumulated);
}

}  // namespace ludo
