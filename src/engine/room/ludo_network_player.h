#pragma once

#include "net/rooms/network_game_player.h"

namespace ludo {

// A player of a match room. Everyone in the room knows of each whether they came newly or returned, because a match whose players have
// all returned goes on differently.
class LudoNetworkPlayer : public ANetworkGamePlayer {
 public:
  using ANetworkGamePlayer::ANetworkGamePlayer;

  // True for who created or joined the room, false for who rejoined it.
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
