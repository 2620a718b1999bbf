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

// The server that keeps the players, as seen from one that serves only a region's rooms and chat. It may be far away, so many questions are
// under way at a time, on a thread of their own.
class HomeServer {
 public:
  // Answers 204 when the device in the header "ludo-device" is that of the player in the header "ludo-player", else 403.
  static constexpr const char* Path = "/may_speak";
  // Stands in the answer when that player is a regular.
  static constexpr const char* RegularHeader = "ludo-regular";
  // As whom the device may speak: as nobody, as a newcomer or as a regular. None when the server doesn't say.
  using Verdict = std::optional<backend::Standing>;

  explicit HomeServer(const std::string& url);
  // Questions without an answer get none.
  ~HomeServer();

  // Calls back on the thread of this object. Networks take turns. When too many questions wait, the network with most of them gets no
  // answer to its latest.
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
  std::vector<std::unique_ptr<Line>> lines;  // kept, and with them the connections
  std::mutex mutex;
  Questions questions;  // that wait for a line, by network
  size_t questionCount = 0;
  std::string lastServed;
  bool isEnding = false;
  std::chrono::steady_clock::time_point nextComplaint;
  std::thread thread;
};

}  // namespace ludo
