#pragma once

#include "match_stage.h"
#include "platform/loop/app_life.h"

namespace ludo {

// Several devices, each with a `WholeMatch`, and the rooms service between them. They share one clock and take turns frame by frame.
// Without start-up, backend and lobby a device costs little; tests that need those take `GameStage` and `OtherDevice`.
class OnlineTable {
 public:
  struct Device {
    AppLife life;
    std::unique_ptr<WholeMatch> match;
    std::string user;

    // Singletons and fingers are this device's while `action` runs.
    void Do(const std::function<void(WholeMatch& match)>& action) {
      life.Run([&] { action(*match); });
    }
    // The same for a question, whose answer it hands back.
    template <class Question>
    auto Ask(Question question) {
      decltype(question(*match)) answer{};
      life.Run([&] { answer = question(*match); });
      return answer;
    }
    ~Device() {
      life.Run([this] { match.reset(); });
    }
  };
  explicit OnlineTable(WholeMatchOptions options);

  // Starts the app of another player, who goes straight into a match.
  Device& Enter(const std::string& user, const std::function<void(WholeMatchOptions&)>& change = {});
  // Ends a player's app as if it was killed.
  void Kill(std::string user);

  void Frames(int count);
  void Wait(double seconds) { Frames(static_cast<int>(seconds * 60)); }
  // Runs until `condition` holds on every device; fails the test after `limit` seconds.
  using Condition = std::function<bool(WholeMatch& match)>;
  bool WaitUntil(const Condition& condition, double limit, std::string_view what);

  // Waits for a moment in which all devices show the same match; there must be one between any two moves.
  bool WaitUntilSame(double limit = 20);

  std::shared_ptr<LocalRooms> rooms = LocalRooms::Start({"local"});
  std::vector<std::unique_ptr<Device>> devices;
  WholeMatchOptions options;  // of every player who enters

 private:
  void ShareTime();
  std::string Difference();
};

// What tables wait for.
bool IsStarted(WholeMatch& match);
// The user's own match may be over while others still play.
bool IsOver(WholeMatch& match);

}  // namespace ludo
