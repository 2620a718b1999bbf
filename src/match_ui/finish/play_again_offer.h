#pragma once

#include "engine/providers.h"

namespace ludo {

struct MatchStartModel;

// Another match at the same table, as the screens after a match offer it.
class PlayAgainOffer {
 public:
  // Whether it may be offered after this match: never when the lobby has something to show first.
  static bool IsPossible(IGameInfoProvider& match);
  // Whether it could be played: after the training matches it is an online match.
  static bool IsWithinReach();
  // A match like the one that has ended. Those that cost nothing are followed by an ordinary one, and what nobody can stake any more gives
  // way to the lowest stake.
  static MatchStartModel NextMatch();
  // The entry fee of such a match.
  static int Price(const MatchStartModel& match);
  // "Entry Fee : 100", for the next match.
  static std::string PriceText();
};

}  // namespace ludo
