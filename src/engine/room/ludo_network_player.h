#pragma once

#include "net/rooms/network_game_player.h"

namespace ludo {

// A player of a match room. Every device knows whether a player is there for the first time or has come back, because a match whose players
// have all come back goes on differently.
class LudoNetworkPlayer : public ANetworkGamePlayer {
 public:
  using ANetworkGamePlayer::ANetworkGamePlayer;

  // True for a player who created or joined the room, false for one who came back to it.
  bool JoinedFirstTime() const { return joinedFirstTime; }
  void SetFirstJoin() { SetJoinedFirstTime(true); }
  void SetRejoin() { SetJoinedFirstTime(false); }

 protected:
  void InternalCacheProperties(const PropertyTable& changes) override;

 private:
  void SetJoinedFirstTime(bool joined);

  bool joinedFirstTime = false;
};

}  // namespace ludo
