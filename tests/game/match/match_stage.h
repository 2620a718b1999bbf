#pragma once

#include "data/records/features.h"
#include "match/controller/ludo_game_controller.h"
#include "platform/realtime/local_rooms.h"
#include "support/probes.h"
#include "support/ui_driver.h"

namespace ludo {

struct WholeMatchOptions {
  std::optional<EGameType> gameType;  // none: MultiplayerLocal
  std::string gameMode = "Classic";   // by its name on screen
  int playersCount = 4;
  int finishedMatches = 10;  // by the player, before this one
  uint64_t seed = 1;
  Vec2 screen{1080, 1920};
  std::shared_ptr<LocalRooms> rooms;  // the service for online matches; none when it can't be reached
  std::string user = "Anna";
  std::string friendsRoom;     // whose number the user has typed; empty: they make one
  std::string unfinishedRoom;  // that the user was in when the app ended
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>();
};

// A whole match as the game has it: the real scene with its board, panels and dialogs, the offline room, the rules and the packaged
// content, on a virtual clock. Nobody touches the screen unless the test does, so that the seat of the user soon plays by itself.
class WholeMatch : public AppTest {
 public:
  using Options = WholeMatchOptions;
  explicit WholeMatch(Options options = {});

  LudoGameController& Match() const { return *static_cast<LudoGameController*>(GameController::Instance()); }
  std::shared_ptr<LudoNetworkGameRoom> Room() const { return Match().CurrentRoom(); }
  // Whether it is in a room whose match has begun and goes on.
  bool IsInMatch() const;
  // Runs until everybody has a place. Fails the test when nothing moves any more.
  bool PlayToEnd(double limit = 3600);
  // "0: 2., 1: 1.": the places by slot.
  std::string Places() const;

 private:
  void TestBody() override {}
};

}  // namespace ludo
