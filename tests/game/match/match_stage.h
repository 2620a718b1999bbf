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
  int finishedMatches = 10;  // that the player has finished before this one
  uint64_t seed = 1;
  Vec2 screen{1080, 1920};
  std::shared_ptr<LocalRooms> rooms;  // the service for online matches; none when it can't be reached
  std::string user = "Anna";
  std::string friendsRoom;     // the code that the user has typed; empty: the user creates a room
  std::string unfinishedRoom;  // the room in which the user was when the app ended
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>();
};

// A whole match as in the game: the real scene with its board, panels and dialogs, the offline room, the rules and the packaged content, on
// a virtual clock. Unless the test taps, there are no taps, so the user's seat soon plays by itself.
class WholeMatch : public AppTest {
 public:
  using Options = WholeMatchOptions;
  explicit WholeMatch(Options options = {});

  LudoGameController& Match() const { return *static_cast<LudoGameController*>(GameController::Instance()); }
  std::shared_ptr<LudoNetworkGameRoom> Room() const { return Match().CurrentRoom(); }
  // Whether the app is in a room whose match has begun and isn't over.
  bool IsInMatch() const;
  // Runs until all seats have a place. Fails the test when the match stands still.
  bool PlayToEnd(double limit = 3600);
  // "0: 2., 1: 1.": the places by slot.
  std::string Places() const;

 private:
  void TestBody() override {}
};

}  // namespace ludo
