#include "support/monkey/troop.h"

#include <sodium.h>

#include <nlohmann/json.hpp>
#include <thread>

#include "data/models/config_models.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "engine/seats/ludo_player.h"
#include "support/account_steps.h"
#include "support/monkey/monkey.h"
#include "support/test_backend.h"

namespace ludo {

static constexpr int64_t Week = 7 * 24 * 3600;

static const ScheduleConfigModel& RaceSchedule() {
  return *GameStage::PackagedConfig().LeaderBoardConfigModels->front()->ScheduleConfigModel;
}

// While it lives, ids and secrets come from a seed: rooms and friends are sorted by them.
class Troop::SeededSecrets {
 public:
  explicit SeededSecrets(uint64_t seed) {
    static randombytes_implementation seeded{.implementation_name = [] { return "seeded"; }, .random = Next, .buf = Fill};
    if (sodium_init() < 0) throw std::runtime_error("There is no source of random numbers");
    mainThread = std::this_thread::get_id();
    ofMain.seed(seed);
    ofWorkers.seed(~seed);
    randombytes_set_implementation(&seeded);
  }
  ~SeededSecrets() { randombytes_set_implementation(&randombytes_sysrandom_implementation); }

 private:
  static uint32_t Next() { return static_cast<uint32_t>((std::this_thread::get_id() == mainThread ? ofMain : ofWorkers)()); }
  static void Fill(void* bytes, size_t size) { std::generate_n(static_cast<unsigned char*>(bytes), size, Next); }

  inline static std::thread::id mainThread;
  inline static std::mt19937_64 ofMain, ofWorkers;  // one worker runs at a time
};

Troop::Troop(Options given) : options(std::move(given)), chance(options.seed / Size) {
  stage = std::make_unique<GameStage>();
  // Slow phones draw fewer frames, and are far cheaper to play.
  constexpr int rates[] = {10, 10, 12, 12, 15, 15, 20, 30};
  stage->SetFramesPerSecond(rates[chance() % std::size(rates)]);
  stage->clock->SetUtc(stage->clock->Utc() + static_cast<int64_t>(chance() % (14 * 24 * 3600)) * 1'000'000);
  // What a process reads only once draws its ids before the seed counts.
  TestBackend::PackagedContent();
  GameStage::PackagedConfig();
  secrets = std::make_unique<SeededSecrets>(chance());
  Backend().remembersRequests = false;
  Backend().latency = Backend().rooms->latency = 0.01 * static_cast<double>(1 + chance() % 20);
  for (uint64_t i = 1; i < Size; i++) others.push_back(std::make_unique<OtherDevice>(*stage));
  for (uint64_t i = 0; i < Size; i++) monkeys.push_back(std::make_unique<Monkey>(*this, options.seed / Size * Size + i));
  logListener = Log::Listen([this](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) OnError(line);
  });
}

Troop::~Troop() {
  Log::StopListening(logListener);
  others.clear();
  stage.reset();
}

void Troop::On(size_t index, const std::function<void(GameStage&)>& action) {
  running = monkeys[index].get();
  if (index == 0)
    action(*stage);
  else
    others[index - 1]->Do(action);
}

void Troop::Run() {
  for (size_t i = 0; i < Size; i++) On(i, [this](GameStage& device) { running->Arrive(device); });
  nextFate = 60;
  while (!failure && Now() < options.minutes * 60) {
    if (Now() >= nextFate) PlayFate();
    for (size_t i = 0; i < Size && !failure; i++)
      if (monkeys[i]->IsDue()) On(i, [this](GameStage& device) { running->Act(device); });
    stage->Frames();
  }
  if (failure && !options.pictures.empty())
    On(failure->seed % Size,
       [this](GameStage& device) { device.SavePicture(options.pictures / (std::to_string(failure->seed) + ".png")); });
}

void Troop::PlayFate() {
  Backend().Heal();
  nextFate = Now() + 60 + static_cast<double>(chance() % 240);
  const uint64_t lot = chance() % 4;
  if (lot == 0) return PassNight();
  if (lot != 1) return;
  constexpr std::pair<Fault, std::string_view> faults[] = {{{Fault::Silent}, "Timeout was reached"},
                                                           {{Fault::Refused}, "The connection broke"},
                                                           {{Fault::LostAnswer}, "The connection broke"},
                                                           {{Fault::Garbage}, " is no JSON"},
                                                           {{Fault::Status, 500}, "HTTP/1.1 500"}};
  const auto& [fault, symptom] = faults[chance() % std::size(faults)];
  Trace("backend", "fails in way " + std::to_string(fault.kind));
  Backend().Fail("", fault);
  symptoms[symptom] = backendFailsUntil = nextFate = Now() + 2 + static_cast<double>(chance() % 30);
}

Words Troop::RecentSymptoms(double time) const {
  Words recent;
  for (const auto& [symptom, until] : symptoms)
    if (time < until + LongestWait) recent.push_back(symptom);
  return recent;
}

// The clock is everybody's, so all put their phones away together.
void Troop::PassNight() {
  constexpr int64_t lengths[] = {600, 2 * 3600, 9 * 3600, 26 * 3600, 3 * 24 * 3600, 8 * 24 * 3600};
  // A race's prize can be claimed for a day only.
  const int64_t seconds =
      chance() % 3 == 0 ? SecondsToEndOfRace() + static_cast<int64_t>(chance() % 20) * 3600 : lengths[chance() % std::size(lengths)];
  Trace("all", "sleep for " + std::to_string(seconds / 60) + " minutes");
  for (size_t i = 0; i < Size; i++) On(i, [this](GameStage& device) { running->Pause(device, 1); });
  stage->Frames();
  stage->clock->Advance(seconds * 1'000'000);
  nightMicros += seconds * 1'000'000;
}

int64_t Troop::StartOfRace() const {
  const int64_t now = stage->clock->Utc() / 1'000'000;
  return now - ((now - RaceSchedule().Start) % Week + Week) % Week;
}

int64_t Troop::SecondsToEndOfRace() const {
  return (StartOfRace() + RaceSchedule().Duration - stage->clock->Utc() / 1'000'000 + Week) % Week;
}

double Troop::Now() const { return static_cast<double>(stage->clock->Monotonic() - nightMicros) / 1e6; }

int64_t Troop::Day() const { return stage->clock->Utc() / 1'000'000 / (24 * 3600); }

void Troop::Trace(const std::string& player, const std::string& line) const {
  if (options.trace) std::fprintf(options.trace, "%7.2f %s %s\n", Now(), player.c_str(), line.c_str());
}

void Troop::Fail(const std::string& player, const std::string& what) {
  if (failure) return;
  Trace(player, "FAILS: " + what);
  failure = {std::stoull(player), what};
}

void Troop::OnError(const std::string& line) {
  if (!running->Explains(line)) Fail(running->Name(), "error: " + line);
}

void Troop::DoFavours(const std::string& userId) {
  const auto player = Backend().Player(userId);
  if (!player || chance() % 2 == 0) return;
  if (pals.empty())
    for (const std::string provider : {"facebook", "google"}) pals.emplace_back(Backend(), "Pal at " + provider, 2).Bind(provider);
  for (const account_steps::Somebody& pal : pals)
    Backend().Call(pal.name, "users/send_gift", nlohmann::json{{"sender", pal.id}, {"receiver", userId}}.dump());
  account_steps::Somebody(Backend(), "Invited " + std::to_string(++invitedCount), 1 + static_cast<int>(chance() % 9))
      .FollowInvitation(*player->UserReferralCode->ReferralCode);
}

void Troop::CompareResult(const std::string& player, const std::string& room, const std::vector<LudoPlayer*>& seats) {
  for (const LudoPlayer* seat : seats) {
    if (!seat->IsInitialized || seat->Place <= 0) continue;
    auto& [agreed, witnesses] = results[room];
    if (witnesses.insert(player).second) tally[witnesses.size() == 1 ? "online_result" : "compared_result"]++;
    agreed.try_emplace(seat->SlotIndex, seat->Place);
    for (const auto& [slot, place] : agreed)
      if ((slot == seat->SlotIndex) != (place == seat->Place))
        Fail(player, "sees slot " + std::to_string(seat->SlotIndex) + " in place " + std::to_string(seat->Place) +
                         ", and another device slot " + std::to_string(slot) + " in place " + std::to_string(place));
  }
}

}  // namespace ludo
