#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace ludo {
namespace backend {
enum class Standing;
}  // namespace backend

// Asks the home server, which keeps the players, whether a device may speak for a player. A server that serves only a region's rooms and
// chat needs this. The home server may be far away, so this object has a thread of its own and sends many questions at a time.
class HomeServer {
 public:
  // The path of the request that asks this. The answer has status 204 if the player in the header "ludo-player" is open on the device in
  // the header "ludo-device", else 403.
  static constexpr const char* Path = "/may_speak";
  // The answer has this header if the player is a regular: a player who has come back on another day.
  static constexpr const char* RegularHeader = "ludo-regular";
  // As whom the device may speak: as nobody, as a newcomer or as a regular. None when the home server hasn't answered.
  using Verdict = std::optional<backend::Standing>;

  explicit HomeServer(const std::string& url);
  // Drops the questions that have no answer yet, and doesn't call back for them.
  ~HomeServer();

  // Asks whether a device may speak for a player. Calls back on the thread of this object. The networks from which devices ask take turns.
  // When too many questions wait, the network with the most gets no verdict for its latest question.
  void Ask(const std::string& network, std::string deviceSecret, std::string publicId, std::function<void(Verdict)> answer);

 private:
  struct Question {
    std::string deviceSecret, publicId;
    std::function<void(Verdict)> answer;
  };
  using Questions = std::map<std::string, std::deque<Question>>;
  struct Line;

  Question Take(Questions::iterator network, std::deque<Question>::iterator one);
  void Work();
  bool BeginQuestions();
  void Begin(Line& line, Question question);
  void End(Line& line, int outcome);
  void Complain(const std::string& problem);

  const std::string url;
  const std::unique_ptr<void, int (*)(void*)> transfers;
  std::vector<std::unique_ptr<Line>> lines;  // never removed, so that their connections stay open
  std::mutex mutex;
  Questions questions;  // waiting for a free line, by network
  size_t questionCount = 0;
  std::string lastServed;
  bool isEnding = false;
  std::chrono::steady_clock::time_point nextComplaint;
  std::thread thread;
};

}  // namespace ludo
