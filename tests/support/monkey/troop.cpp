/*
 * Runs several simulated players side by side on one clock and one backend, and stops at the first
 * failure. The constructor draws the circumstances, the frame rate and the secrets from the seed.
 * Run then lets the due players act between frames, while now and then a fate strikes them all.
 * Whatever touches a device goes through On, which sets the running player, because callbacks from
 * the log and the backend are credited to that one. What the devices report about the same match
 * is compared, and a contradiction is a failure.
 */
#include "support/monkey/troop.h"

#include <sodium.h>

#include <nlohmann/json.hpp>
#include <thread>

#include "data/models/config_models.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "match/seats/ludo_player.h"
#include "platform/storage/resources.h"
#include "support/account_steps.h"
#include "support/monkey/monkey.h"
#include "support/monkey/sleep.h"
#include "support/test_backend.h"

namespace ludo {

static constexpr int64_t Week = 7 * 24 * 3600;

static const ScheduleConfigModel& RaceSchedule() {
  return *GameStage::PackagedConfig().LeaderBoardConfigModels->front()->ScheduleConfigModel;
}

// While this exists, ids and secrets come from a seed, because the order of rooms and friends depends on them.
class Troop::SeededSecrets {
 public:
  explicit SeededSecrets(uint64_t seed) {
    // The library keeps only the pointer, so this must be static and outlive the constructor.
    static randombytes_implementation seeded{.implementation_name = [] { return "seeded"; }, .random = Next, .buf = Fill};
    // A positive result means that the library was ready before, so only a negative one is an
    // error.
    if (sodium_init() < 0) throw std::runtime_error("There is no source of random numbers");
    mainThread = std::this_thread::get_id();
    ofMain.seed(seed);
    // Workers get a stream of their own. Otherwise the moment at which a worker asks would change
    // what the main thread draws next.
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

// Configurations that lack something, in the order in which the circumstance "content" lists them.
static std::vector<std::shared_ptr<const BackendContent>> PoorerConfigurations() {
  std::vector<std::shared_ptr<const BackendContent>> all;
  // Each variant starts from a fresh copy, so it lacks just one thing. ChangeConfiguration counts
  // from 1: variant 1 lacks the last city, variant 3 has no leaderboards.
  const auto add = [&](const std::function<void(ConfigDataModel&)>& impoverish) {
    const auto config = Clone(GameStage::PackagedConfig());
    impoverish(*config);
    all.push_back(std::make_shared<BackendContent>(*config, Resources::Packaged()));
  };
  add([](ConfigDataModel& config) { config.RoomCities.Edit().pop_back(); });
  add([](ConfigDataModel& config) { config.GameModes.Edit().pop_back(); });
  add([](ConfigDataModel& config) { config.LeaderBoardConfigModels.Edit().clear(); });
  add([](ConfigDataModel& config) { config.CollectionItems.Edit().pop_back(); });
  return all;
}

// Seeds with the same quotient by Size give the same troop. The base class is initialised before
// the options, so the seed is read before they are moved away.
Troop::Troop(Options given) : Lots(given.seed / Size), options(std::move(given)) {
  if (!options.only.empty()) present = Circumstance::Named(options.only);
  // A troop has one kind of company at most, so their chances add up.
  double lot = Share(), share = 0;
  // With companies of chance 0.2 and 0.3, a lot of 0.4 takes the second. Setting the lot to 1 then
  // rules out the rest. The draws are made even if the options name the circumstances, so that
  // later draws stay the same.
  for (const Circumstance& one : Circumstance::All()) {
    const bool isCompany = one.kind == Circumstance::Company;
    share += isCompany ? one.chance : 0;
    const bool isDrawn = isCompany ? lot < share : Share() < one.chance;
    if (isDrawn && isCompany) lot = 1;
    if (isDrawn && options.only.empty()) present.push_back(&one);
  }
  stage = std::make_unique<GameStage>();
  // Low frame rates, as on slow phones, because they make the runs much shorter.
  constexpr int rates[] = {10, 10, 12, 12, 15, 15, 20, 30};
  stage->SetFramesPerSecond(rates[chance() % std::size(rates)]);
  stage->clock->SetUtc(stage->clock->Utc() + static_cast<int64_t>(chance() % (14 * 24 * 3600)) * 1'000'000);
  // A process reads this content only once, and draws random ids for it. So this must happen before the seed is set. Otherwise the first
  // troop of a process would differ from later ones.
  TestBackend::PackagedContent();
  GameStage::PackagedConfig();
  if (Has("content")) poorerConfigurations = PoorerConfigurations();
  secrets = std::make_unique<SeededSecrets>(chance());
  Backend().remembersRequests = false;
  Backend().onPlayerTold = [this](const UserDataModel& record) { running->Hear(record); };
  SetLatency(0.01);
  // Between 0.02 and 0.32. Squaring favours small values: a share of 0.5 gives only 0.095.
  if (Has("restart") || Has("outage")) Backend().rooms->StoreRooms(0.02 + 0.3 * Share() * Share());
  // Player 0 uses the stage itself, so player i has the device others[i - 1].
  for (uint64_t i = 1; i < Size; i++) others.push_back(std::make_unique<OtherDevice>(*stage));
  for (uint64_t i = 0; i < Size; i++)
    On(i, [&](GameStage& device) { monkeys.push_back(std::make_unique<Monkey>(*this, device, options.seed / Size * Size + i)); });
  // Comes last, because OnError needs a running player.
  logListener = Log::Listen([this](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) OnError(line);
  });
}

Troop::~Troop() {
  // The listener holds a pointer to this troop and must be gone before anything is torn down. The
  // other devices were made from the stage, so they go before it.
  Log::StopListening(logListener);
  others.clear();
  stage.reset();
}

void Troop::On(size_t index, const std::function<void(GameStage&)>& action) {
  // Null while the constructor is still making the players. Must be set before the action, which
  // may already log errors.
  running = index < monkeys.size() ? monkeys[index].get() : nullptr;
  if (index == 0)
    action(*stage);
  else
    others[index - 1]->Do(action);
}

void Troop::Run() {
  Trace("all", "live with " + Circumstances());
  for (size_t i = 0; i < Size; i++) On(i, [this](GameStage&) { running->Arrive(); });
  nextFate = 60;
  while (!failure && Now() < options.minutes * 60) {
    // Nothing else brings the server back after RestartServer. The faults are healed first, and
    // then the rooms begin again.
    if (IsServerAway() && Now() >= serverBackAt) {
      Backend().Heal();
      Backend().rooms->Begin();
      serverBackAt = 0;
    }
    if (Now() >= nextFate) PlayFate();
    for (size_t i = 0; i < Size && !failure; i++)
      if (monkeys[i]->IsDue()) On(i, [this](GameStage&) { running->Act(); });
    stage->Frames();
  }
  // Players are numbered from a multiple of Size, so the remainder is the index of the device.
  // With a Size of 4, player 42 would be on device 2.
  if (failure && !options.pictures.empty())
    On(failure->seed % Size,
       [this](GameStage& device) { device.SavePicture(options.pictures / (std::to_string(failure->seed) + ".png")); });
}

// --- the circumstances ---

bool Troop::Has(std::string_view circumstance) const { return std::ranges::count(present, circumstance, &Circumstance::name) > 0; }

std::vector<const Circumstance*> Troop::Present(Circumstance::Kind kind) const {
  std::vector<const Circumstance*> found = present;
  std::erase_if(found, [&](const Circumstance* one) { return one->kind != kind; });
  return found;
}

void Troop::PlayFate() {
  // Ends the faults of the previous fate. Methods that spoil the backend rely on this and set no
  // end of their own.
  Backend().Heal();
  // Set before the fate happens, because some fates move it and others read it. The next one comes
  // after 60 to 299 seconds.
  nextFate = Now() + 60 + static_cast<double>(chance() % 240);
  const auto fates = Present(Circumstance::Fate);
  if (fates.empty()) return;
  fate = fates[chance() % fates.size()];
  fateAt = Now();
  Trace("all", "meet \"" + std::string(fate->name) + "\"");
  On(0, [this](GameStage& device) { fate->happen(*running, device); });
}

void Troop::SetLatency(double seconds) { Backend().latency = Backend().rooms->latency = seconds; }

// Variant 0 goes back to the usual configuration. Any other needs the circumstance "content",
// without which the list is empty and at() throws.
void Troop::ChangeConfiguration(int variant) {
  Trace("all", "get configuration " + std::to_string(variant));
  Backend().configuration = variant == 0 ? nullptr : poorerConfigurations.at(static_cast<size_t>(variant) - 1);
}

void Troop::SpoilBackend(double seconds, std::string_view way) {
  struct Way {
    std::string_view name;
    Fault fault;
    std::string_view symptom;
  };
  static constexpr Way ways[] = {{"silent", {Fault::Silent}, "Timeout was reached"},
                                 {"refused", {Fault::Refused}, "The connection broke"},
                                 {"answers lost", {Fault::LostAnswer}, "The connection broke"},
                                 {"garbage", {Fault::Garbage}, " is no JSON"},
                                 {"errors", {Fault::Status, 500}, "HTTP/1.1 500"}};
  // A given way must be one of the names above, as the result of the search is used unchecked.
  const Way* chosen = way.empty() ? &ways[chance() % std::size(ways)] : std::ranges::find(ways, way, &Way::name);
  Trace("backend", "fails: " + std::string(chosen->name));
  Backend().Fail("", chosen->fault);
  // The symptom is the text by which an error line is later recognised as caused on purpose.
  // Moving nextFate to the same moment makes PlayFate heal the fault then.
  symptoms[chosen->symptom] = nextFate = Now() + seconds;
  // A request sent just before the end still hangs for up to LongestWait.
  if (chosen->fault.kind == Fault::Silent) silentUntil = nextFate + LongestWait;
}

// Lets one kind of request fail, up to five times. All other requests get through.
void Troop::SpoilOneRequest() {
  constexpr std::string_view paths[] = {"save_user_data",   "save_user_level",    "claimDailyGift", "setLastUncompleteRoomId",
                                        "claimed_gift",     "invitation_claimed", "send_gift",      "account/sync",
                                        "account/overwrite"};
  constexpr std::pair<Fault, std::string_view> faults[] = {
      {{Fault::Silent}, "Timeout was reached"}, {{Fault::LostAnswer}, "The connection broke"}, {{Fault::Status, 500}, "HTTP/1.1 500"}};
  const auto& [fault, symptom] = faults[chance() % std::size(faults)];
  const std::string path(paths[chance() % std::size(paths)]);
  const int times = 1 + static_cast<int>(chance() % 5);
  Trace("backend", "spoils " + std::to_string(times) + " " + path + ": " + std::string(symptom));
  Backend().Fail(path, fault, times);
  // The fault may last until the next fate heals it, so nextFate must already be that of the
  // coming one, as it is when PlayFate calls.
  symptoms[symptom] = nextFate;
}

void Troop::LoseServer(double seconds) {
  constexpr double wayBack = 45;  // the longest pause between two attempts, and the attempt
  for (const auto& monkey : monkeys) monkey->AwaitMatch(seconds + wayBack);
  RestartServer(LocalRooms::Ending::Killed, seconds);
  // Keeps a new fate from healing the backend while the server is away. If 30 seconds are lost at
  // 100, the server is back at 130, and no fate comes before 175.
  nextFate = std::max(nextFate, serverBackAt + wayBack);
}

void Troop::RestartServer(LocalRooms::Ending ending, double seconds) {
  Trace("all", "lose the server for " + std::to_string(seconds) + " s");
  if (ending == LocalRooms::Ending::Wiped)
    for (const auto& monkey : monkeys) monkey->NoteLostRooms();
  Backend().Fail("", {Fault::Refused});
  // Errors are excused until the moment at which Run brings the server back. A later end replaces
  // an earlier one for the same symptom.
  symptoms["The connection broke"] = serverBackAt = Now() + seconds;
  Backend().rooms->End(ending);
  Backend().chat->Restart();
}

std::string Troop::Circumstances() const {
  std::string text;
  // Relies on the order of the kinds: those before Mishap last for the whole run. Of mishaps and
  // fates, only the latest is named.
  for (const Circumstance* one : present)
    if (one->kind < Circumstance::Mishap) text += (text.empty() ? "" : ", ") + std::string(one->name);
  if (const std::string mishap = running ? running->LastMishap() : ""; !mishap.empty()) text += (text.empty() ? "" : ", ") + mishap;
  if (fate) text += (text.empty() ? "" : ", ") + std::string(fate->name) + " " + std::to_string(std::lround(Now() - fateAt)) + " s ago";
  return text.empty() ? "fair weather" : text;
}

// A request that began just before a fault ended may fail up to LongestWait later, so a symptom
// still counts for that long.
Words Troop::RecentSymptoms(double time) const {
  Words recent;
  for (const auto& [symptom, until] : symptoms)
    if (time < until + LongestWait) recent.push_back(symptom);
  return recent;
}

void Troop::PassNight(double length) {
  constexpr int64_t lengths[] = {600, 2 * 3600, 9 * 3600, 26 * 3600, 3 * 24 * 3600, 8 * 24 * 3600};
  // Some nights end while the prize of a race can be claimed, or in the days after that.
  const int64_t seconds = length > 0          ? static_cast<int64_t>(length)
                          : chance() % 3 == 0 ? SecondsToEndOfRace() + static_cast<int64_t>(chance() % 200) * 3600
                                              : lengths[chance() % std::size(lengths)];
  Trace("all", "sleep for " + std::to_string(seconds / 60) + " minutes");
  // All players pause, and a frame runs, before the clock jumps. Otherwise the games would meet
  // the jump while awake.
  for (size_t i = 0; i < Size; i++) On(i, [this](GameStage&) { running->Pause(1); });
  stage->Frames();
  SkipTime(seconds);
}

void Troop::SkipTime(int64_t seconds) {
  stage->clock->Advance(seconds * 1'000'000);
  // Now() subtracts this, so it must grow by just as much as the clock. Fates and errands then see
  // no time pass overnight.
  nightMicros += seconds * 1'000'000;
  // After so many nights, the server has deleted the oldest matches, which may then cost nothing.
  if (static_cast<double>(nightMicros) / 1e6 > Monkey::LongestWaitOfMatch)
    for (const auto& monkey : monkeys) monkey->NoteLostRooms();
}

void Troop::Sleep(double seconds) {
  // The date must be read before SkipTime moves the clock. If an hour's sleep counted as 0
  // seconds, the steady clock would stand still while the date still went on by an hour.
  const int64_t utc = stage->clock->Utc(), length = static_cast<int64_t>(seconds), counted = SecondsCountedOfSleep(length);
  Trace("all", "lie asleep for " + std::to_string(length / 60) + " minutes, of which the game counts " + std::to_string(counted / 60));
  SkipTime(counted);
  stage->clock->SetUtc(utc + length * 1'000'000);
}

int64_t Troop::StartOfRace() const {
  const int64_t now = stage->clock->Utc() / 1'000'000;
  // In C++ the remainder of a negative number is negative, hence the second step. If now is 100000
  // seconds before Start, the remainder becomes 504800, and the result is one week before Start.
  return now - ((now - RaceSchedule().Start) % Week + Week) % Week;
}

int64_t Troop::SecondsToEndOfRace() const {
  // If this week's race is over, counts to the end of the next one. With a race of 6 days, day 2
  // gives 4 days, and day 6.5 gives 6.5.
  return (StartOfRace() + RaceSchedule().Duration - stage->clock->Utc() / 1'000'000 + Week) % Week;
}

double Troop::Now() const { return static_cast<double>(stage->clock->Monotonic() - nightMicros) / 1e6; }

double Troop::Utc() const { return static_cast<double>(stage->clock->Utc()) / 1e6 - static_cast<double>(stage->Backend().dateError) / 1e6; }

void Troop::Trace(const std::string& player, const std::string& line) const {
  if (options.trace) std::fprintf(options.trace, "%7.2f %s %s\n", Now(), player.c_str(), line.c_str());
}

void Troop::Fail(const std::string& player, const std::string& what) {
  // Only the first failure counts, since later ones may just follow from it. The name must be a
  // number, or stoull throws.
  if (failure || running->HasDied()) return;
  failure = {std::stoull(player), Circumstances() + ": " + what};
  Trace(player, "FAILS under " + failure->what);
}

void Troop::OnError(const std::string& line) {
  if (!running->Explains(line)) Fail(running->Name(), "error: " + line);
}

void Troop::CompareRules(const std::string& player, const std::string& match, const std::string& seen) {
  // The first player to report sets the rules for the match and is compared with themselves. Later
  // reports don't overwrite them.
  const auto& [other, agreed] = rules.try_emplace(match, player, seen).first->second;
  if (agreed != seen) Fail(player, "plays by the rules " + seen + ", and " + other + " in the same match by " + agreed);
}

void Troop::SomebodyEnters(const Monkey& newcomer) {
  for (const auto& one : monkeys) {
    if (one.get() == &newcomer) continue;
    // The room has just got a new player, so the others reconsider at once whether to join.
    if (Has("friends")) one->Hurry();
    // It happens less often to the host of friends, because without the host the others have no match.
    const double share = one == monkeys.front() && Has("friends") ? 0.1 : 0.5;
    // Strikes within five latencies of the arrival, so that it can cross the messages about the
    // newcomer. With a latency of 0.01 that is at most 0.05 seconds.
    for (const Circumstance* crossing : Present(Circumstance::Crossing))
      if (one->WaitingRoom() == newcomer.WaitingRoom() && Share() < share) one->MeetSoon(*crossing, 5 * Share() * Backend().latency);
  }
}

// A room code can be used again, and results of different matches must not be mixed. The third
// match in a room is called "match", the code and "of room 3".
std::string Troop::MatchIn(const std::string& room) const {
  const auto made = timesMade.find(room);
  return "match " + room + (made == timesMade.end() || made->second == 1 ? "" : " of room " + std::to_string(made->second));
}

bool Troop::IsRoomOpen() const {
  // The code outlives its room, so it counts only while some player is waiting there.
  return !roomCode.empty() && std::ranges::any_of(monkeys, [this](const auto& one) { return one->WaitingRoom() == roomCode; });
}

void Troop::DoFavours(const std::string& userId) {
  const auto player = Backend().Player(userId);
  if (!player || chance() % 2 == 0) return;
  // The pals are made once and send gifts again on later calls, while each call invites somebody
  // new.
  if (pals.empty())
    for (const std::string provider : {"facebook", "google"}) pals.emplace_back(Backend(), "Pal at " + provider, 2).Bind(provider);
  for (const account_steps::Somebody& pal : pals)
    Backend().Call(pal.name, "users/send_gift", nlohmann::json{{"sender", pal.id}, {"receiver", userId}}.dump());
  account_steps::Somebody(Backend(), "Invited " + std::to_string(++invitedCount), 1 + static_cast<int>(chance() % 9))
      .FollowInvitation(*player->UserReferralCode->ReferralCode);
}

void Troop::CompareResult(const std::string& player, const std::string& match, const std::vector<LudoPlayer*>& seats) {
  for (const LudoPlayer* seat : seats) {
    // Places are filled in as players finish, so seats without one are skipped until a later call.
    if (!seat->IsInitialized || seat->Place <= 0) continue;
    auto& [agreed, witnesses] = results[match];
    // Counts a player once per match, although this may be called repeatedly. The first witness is
    // tallied as a result, the others as comparisons.
    if (witnesses.insert(player).second) {
      tally[witnesses.size() == 1 ? "online_result" : "compared_result"]++;
      Trace(player, "sees the result of " + match);
    }
    agreed.try_emplace(seat->SlotIndex, seat->Place);
    // Slots and places must match one to one. If slot 0 is known in place 1, both slot 2 in place
    // 1 and slot 0 in place 2 are contradictions, while the entry just added agrees with itself.
    for (const auto& [slot, place] : agreed)
      if ((slot == seat->SlotIndex) != (place == seat->Place))
        Fail(player, "sees slot " + std::to_string(seat->SlotIndex) + " in place " + std::to_string(seat->Place) +
                         ", and another device slot " + std::to_string(slot) + " in place " + std::to_string(place));
  }
}

}  // namespace ludo
