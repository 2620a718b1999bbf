/*
 * Sends questions over HTTP from one worker thread, which drives up to 64 curl transfers at once.
 * Ask puts a question into its network's queue and wakes that thread. Work gives waiting questions
 * to free lines through BeginQuestions and Begin, lets curl proceed, and passes each finished
 * transfer to End, which calls back. The mutex guards the queues, their count and isEnding, while
 * the lines belong to the worker alone.
 */
#include "server/home_server.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "platform/base/guard.h"
#include "platform/web/http.h"
#include "server/backend/data_limit.h"

namespace ludo {

static constexpr size_t MostLines = 64, MostQuestions = 10'000;

// One connection to the home server, and the question that is under way on it.
struct HomeServer::Line {
  Line() : transfer(curl_easy_init(), curl_easy_cleanup), headers(nullptr, curl_slist_free_all) {}

  const std::unique_ptr<CURL, void (*)(CURL*)> transfer;
  std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers;
  std::function<void(Verdict)> answer;  // null while the line is free
};

// The thread is the last member, so Work starts only after everything that it uses has been made.
HomeServer::HomeServer(const std::string& url)
    : url(url + Path),
      transfers(curl_multi_init(), [](void* multi) { return static_cast<int>(curl_multi_cleanup(multi)); }),
      thread([this] { Work(); }) {}

HomeServer::~HomeServer() {
  {
    const std::scoped_lock lock(mutex);
    isEnding = true;
  }
  curl_multi_wakeup(transfers.get());
  thread.join();
}

void HomeServer::Ask(const std::string& network, std::string deviceSecret, std::string publicId, std::function<void(Verdict)> answer) {
  {
    const std::scoped_lock lock(mutex);
    questions[network].push_back({std::move(deviceSecret), std::move(publicId), std::move(answer)});
    if (++questionCount > MostQuestions) {
      const auto longest = std::ranges::max_element(questions, {}, [](const auto& entry) { return entry.second.size(); });
      Take(longest, longest->second.end() - 1).answer(std::nullopt);
    }
  }
  curl_multi_wakeup(transfers.get());
}

// Drops a network whose queue becomes empty, so each queue in the map has a first question to
// take. The iterators passed in must not be used afterwards.
HomeServer::Question HomeServer::Take(Questions::iterator network, std::deque<Question>::iterator one) {
  Question question = std::move(*one);
  network->second.erase(one);
  if (network->second.empty()) questions.erase(network);
  questionCount--;
  return question;
}

void HomeServer::Work() {
  while (BeginQuestions()) {
    int running = 0, left = 0;
    curl_multi_perform(transfers.get(), &running);
    while (const CURLMsg* message = curl_multi_info_read(transfers.get(), &left)) {
      const auto line = std::ranges::find(lines, message->easy_handle, [](const auto& one) { return one->transfer.get(); });
      End(**line, message->data.result);
    }
    // Sleeps for at most a second. A wakeup sent before this call still ends it at once, so a
    // question asked since BeginQuestions doesn't wait.
    curl_multi_poll(transfers.get(), nullptr, 0, 1000, nullptr);
  }
  // Transfers under way must leave the multi handle before their easy handles are cleaned up with
  // the lines.
  for (const auto& line : lines)
    if (line->answer) curl_multi_remove_handle(transfers.get(), line->transfer.get());
}

// Gives waiting questions to free lines. Returns false when this object is being destroyed.
bool HomeServer::BeginQuestions() {
  const std::scoped_lock lock(mutex);
  while (!isEnding && !questions.empty()) {
    auto free = std::ranges::find_if(lines, [](const auto& line) { return !line->answer; });
    if (free == lines.end() && lines.size() == MostLines) break;
    if (free == lines.end()) free = lines.insert(free, std::make_unique<Line>());
    // Takes the first network after the one served last, and starts over behind the end: with a, b
    // and c waiting, c follows b and a follows c. The key is copied before Take, which may erase
    // the entry.
    auto next = questions.upper_bound(lastServed);
    if (next == questions.end()) next = questions.begin();
    lastServed = next->first;
    Begin(**free, Take(next, next->second.begin()));
  }
  return !isEnding;
}

void HomeServer::Begin(Line& line, Question question) {
  CURL* const transfer = line.transfer.get();
  curl_easy_setopt(transfer, CURLOPT_URL, url.c_str());
  curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(transfer, CURLOPT_TIMEOUT, 5L);
  // The body isn't needed, but curl fails a transfer whose write function reports fewer bytes than
  // it got.
  curl_easy_setopt(
      transfer, CURLOPT_WRITEFUNCTION, +[](char*, size_t size, size_t count, void*) { return size * count; });
  // Any client can put anything into these two values, so they are escaped. Escaping doesn't change real ones.
  line.headers.reset(curl_slist_append(nullptr, ("ludo-device: " + Http::Escape(question.deviceSecret)).c_str()));
  curl_slist_append(line.headers.get(), ("ludo-player: " + Http::Escape(question.publicId)).c_str());
  // curl doesn't copy this list, so the line keeps it until the next question replaces it.
  curl_easy_setopt(transfer, CURLOPT_HTTPHEADER, line.headers.get());
  line.answer = std::move(question.answer);
  curl_multi_add_handle(transfers.get(), transfer);
}

void HomeServer::End(Line& line, int outcome) {
  using backend::Standing;
  long code = 0;
  curl_header* regular = nullptr;
  curl_easy_getinfo(line.transfer.get(), CURLINFO_RESPONSE_CODE, &code);
  const bool isRegular = curl_easy_header(line.transfer.get(), RegularHeader, 0, CURLH_HEADER, -1, &regular) == CURLHE_OK;
  curl_multi_remove_handle(transfers.get(), line.transfer.get());
  const bool isAnswered = outcome == CURLE_OK && (code == 204 || code == 403);
  if (!isAnswered) Complain(outcome == CURLE_OK ? "status " + std::to_string(code) : curl_easy_strerror(static_cast<CURLcode>(outcome)));
  const auto answer = std::exchange(line.answer, nullptr);
  // 204 with the header means Regular, 204 without it Newcomer, and 403 Nobody. For another status
  // or a failed transfer this value is unused, and the verdict is none.
  const Standing standing = code != 204 ? Standing::Nobody : isRegular ? Standing::Regular : Standing::Newcomer;
  Guarded("Home server", [&] { answer(isAnswered ? Verdict(standing) : std::nullopt); });
}

// Logs a problem, but at most once a minute. Each connection of a stranger can lead to a question, so strangers could fill the log.
void HomeServer::Complain(const std::string& problem) {
  const auto now = std::chrono::steady_clock::now();
  if (now < nextComplaint) return;
  nextComplaint = now + std::chrono::minutes(1);
  Log::Error("The home server: " + problem);
}

}  // namespace ludo
