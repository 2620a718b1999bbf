#pragma once

#include "engine/providers.h"

namespace ludo {

struct MatchStartModel;

// Another match at the same table, as the screens after a match offer it.
class PlayAgainOffer {
 public:
  // Whether it may be offered after this match: never when the lobby has something to show first.
  static bool IsPossible(IGameInfoProvider& match);
  // Whether the next match could be played now. After the training matches it is an online match, which needs a connection.
  static bool IsWithinReach();
  // A match like the one that has ended. After a match that cost nothing, it is an ordinary one. If the configuration no longer has its
  // stake, it gets the lowest one.
  static MatchStartModel NextMatch();
  // The entry fee of such a match.
  static int Price(const MatchStartModel& match);
  // "Entry Fee : 100", for the next match.
  static std::string PriceText();
};

}  // namespace ludo
