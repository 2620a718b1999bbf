#pragma once

#include "engine/providers.h"

namespace ludo {

struct MatchStartModel;

// The offer of another match like the last one, as the screens after a match show it.
class PlayAgainOffer {
 public:
  // Whether another match may be offered after this one. Never when the lobby must first show a new level or a new city.
  static bool IsPossible(IGameInfoProvider& match);
  // Whether the next match could be played now. After the training matches it is an online match, which needs a connection.
  static bool IsWithinReach();
  // Describes a match like the one that has ended. After a match that cost nothing, it is an ordinary one. If the configuration no longer
  // has its stake, it gets the lowest one.
  static MatchStartModel NextMatch();
  // The entry fee of such a match.
  static int Price(const MatchStartModel& match);
  // The text with the entry fee of the next match, such as "Entry Fee : 100".
  static std::string PriceText();
};

}  // namespace ludo
