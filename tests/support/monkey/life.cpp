/*
 * Plays a family's days one after the other on a simulated clock and collects what goes wrong.
 * Each day first renews the backend with that day's content, then moves the clock from session to
 * session. A session goes through Open, which launches the app and settles who is logged in, to
 * the matches and perhaps to taps at random. LookBesides compares what a device shows with the
 * state that is kept here between sessions. Fail and LookBesides take the seat from `running`, so
 * that must be the monkey whose device is acting.
 */
#include "support/monkey/life.h"

#include <gtest/gtest-spi.h>

#include <ctime>

#include "core/ui/dialog_manager.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/leaderboard.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "platform/device/device.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"
#include "race/leader_board_manager.h"
#include "support/monkey/longtime_player.h"
#include "support/monkey/monkey.h"
#include "support/test_backend.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

namespace fs = std::filesystem;

namespace {

// Indexed by Seat, so the order must stay that of the enum.
constexpr const char* Devices[] = {"Anna's old phone", "the tablet", "Ben's phone", "Anna's new phone"};
constexpr double Fast = 0.03;

double ProcessorSeconds() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

size_t KilobytesIn(const fs::path& folder) {
  uintmax_t sum = 0;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file()) sum += entry.file_size();
  // Divided once at the end, so three files of 600 bytes count as 1 KB and not as 0.
  return sum / 1024;
}

// The words that faults of the same kind share.
std::string WithoutNumbers(std::string what) {
  // Without digits and minus signs, "rerolls for 30 gems and paid 10" and "rerolls for 70 gems and
  // paid 30" become one fault. So do texts that differ only after the first 60 characters left.
  std::erase_if(what, [](char c) { return (c >= '0' && c <= '9') || c == '-'; });
  return what.substr(0, 60);
}

}  // namespace

// The seed is a multiple of Size, so a seat number added to it is still its remainder by Size.
// Sitting finds the seat from a monkey's name by that remainder.
Life::Life(const Plan& plan) : Troop({.seed = plan.seed * Size, .only = "family", .trace = plan.trace}), plan(plan) {
  // These folders lie beside the stage's folder and not in it, so that Report can measure phone
  // and server apart.
  server = stage->Folder().string() + ".server";
  backup = server.string() + ".backup";
  fs::create_directories(server);
  stage->SetFramesPerSecond(5);
  stage->clock->SetUtc(1'767'225'600'000'000);  // a New Year's Day
  Backend().rooms->StoreRooms(0.05);
  // The server's folder must exist by now: on day 0 it is copied at once, so there is a backup
  // from the start.
  RenewServer();
  for (size_t i = 0; i < Size; i++)
    On(i, [&](GameStage& device) {
      running->Watch();
      players.push_back(std::make_unique<LongtimePlayer>(device));
    });
}

Life::~Life() {
  stage->UseBackend(std::make_shared<TestBackend>());  // which closes the database
  fs::remove_all(server);
  fs::remove_all(backup);
}

std::map<std::string, int> Life::Problems() const {
  std::map<std::string, int> all;
  for (const auto& player : players)
    for (const auto& [words, times] : player->problems) all[words] += times;
  return all;
}

void Life::Fail(const std::string& player, const std::string& text) {
  std::string what = text;
  std::ranges::replace(what, '\n', ' ');
  Trace(player, "FAILS: " + what);
  // The first text of a kind is kept and printed, and later ones only update its days.
  const auto [known, isNew] = faults.try_emplace(WithoutNumbers(what), Fault{Devices[Sitting()] + (" " + what), day, day});
  Fault& fault = known->second;
  // Counts days, not times: a fault seen twice on day 4 and once on day 9 has 2 days, because only
  // the call on day 9 finds another lastDay.
  fault.days += std::exchange(fault.lastDay, day) != day;
  if (isNew) std::printf("seed %d, day %d: %s\n", static_cast<int>(plan.seed), day + 1, fault.what.substr(0, 600).c_str());
  std::fflush(stdout);
}

// --- the calendar ---

void Life::Live() {
  for (day = 0; day < plan.days; day++) {
    LiveOneDay();
    if (day == 6 || day % 30 == 29 || day + 1 == plan.days) Report();
  }
}

void Life::LiveOneDay() {
  RenewServer();
  // These days aren't scaled by DayOf, because the clock runs through real dates whatever the
  // length of the plan. A life of 60 days stays at 3600 throughout.
  stage->clock->SetLocalOffset(day >= 87 && day < 297 ? 7200 : 3600);  // summer time
  const bool isHoliday = IsBetween(185, 199);
  // In a life of 73 days, the new phone takes over on day 18, and the old one returns for day 54
  // alone. In one of 30 days both bounds of that return are day 22, so it doesn't happen.
  const Seat annas = home && !isHoliday && day % 28 == 6 ? Tablet : day < DayOf(90) || IsBetween(270, 275) ? OldPhone : NewPhone;
  // Some sessions begin without a network, as on the underground.
  const auto withoutNetwork = [&] { return isHoliday ? 1e9 : Happens(0.1) ? 30 + 200 * Share() : 0; };

  if (Happens(0.25)) {
    WaitFor(6);
    Sit(FriendsPhone, Between(1, 4), Happens(0.3) ? 120 : 0, 0);
  }
  // First on day 9, then every 7 days. The hour lies between those of the friend's and Anna's own
  // sessions, because WaitFor can't go back.
  if (!isHoliday && day > 7 && day % 7 == 2) {
    WaitFor(6.7);
    PlayTogether(annas);
  }
  if (Happens(0.8)) {
    WaitFor(7 + 4 * Share());
    Sit(annas, Between(1, 5), Happens(0.3) ? 120 : 0, withoutNetwork());
    WaitFor(17 + 5 * Share());
    if (Happens(0.6)) Sit(annas, Between(1, 8), Happens(0.5) ? 180 : 0, withoutNetwork());
  }
  WaitFor(24);
}

// Waits until this hour of the day. The matches before have already taken some minutes.
void Life::WaitFor(double hour) {
  // Hours count from midnight UTC, without the local offset. At 8:30, waiting for 7 advances
  // nothing, and waiting for 17 advances 8.5 hours.
  constexpr int64_t dayMicros = 24 * 3600 * 1'000'000LL;
  const int64_t now = stage->clock->Utc(),
                night = std::max<int64_t>(0, now / dayMicros * dayMicros + static_cast<int64_t>(hour * 3600e6) - now);
  stage->clock->Advance(night);
  nightMicros += night;
}

void Life::RenewServer() {
  // Taken before the backend goes, because the rooms pass from each backend to the next.
  const std::shared_ptr<LocalRooms> rooms = Backend().rooms;
  stage->UseBackend(nullptr);  // this also closes the backend's database
  // In a year this is day 230, and the last backup is from the start of day 224, so six days are
  // lost. Without the first condition, a life of one day would be set back at its start, as
  // DayOf(230) is 0 there.
  if (day > 0 && day == DayOf(230)) {
    fs::remove_all(server);
    fs::copy(backup, server, fs::copy_options::recursive);
    for (const auto& monkey : monkeys) monkey->NoteSetBack();
    races[false].isOnServer = false;
  } else if (day % 7 == 0) {
    // The old backup has to go first, because fs::copy fails on files that exist unless told to
    // replace them.
    fs::remove_all(backup);
    fs::copy(server, backup, fs::copy_options::recursive);
  }
  // Building the content also sets lowestFee for the day. What is set on the backend below must be
  // set each time, because this is a new object.
  stage->UseBackend(std::make_shared<TestBackend>(ContentOfToday(), server, rooms));
  rooms->Restart(LocalRooms::Ending::Stopped);
  Backend().remembersRequests = false;
  Backend().onPlayerTold = [this](const UserDataModel& record) { running->Hear(record); };
}

// Cities are added, prices go up and down, and each season has a race of its own.
std::shared_ptr<const BackendContent> Life::ContentOfToday() {
  // Runs from 0 to 25 in a life of any length. In a year, day 14 still gives 0 (364 / 365) and day
  // 15 gives 1.
  const int fortnight = day * 26 / plan.days;
  const auto config = Clone(GameStage::PackagedConfig());
  config->ConfigModel->configDataVersion += 1 + fortnight;
  // Three cities are missing at first, two from fortnight 6, one from 12 and none from 18. A
  // negative count skips the loop.
  for (int missing = 3 - fortnight / 6; missing > 0; missing--) config->RoomCities.Edit().pop_back();
  for (int missing = 4 - fortnight / 4; missing > 0; missing--) config->CollectionItems.Edit().pop_back();
  // Fortnights 4 and 5 both give the suffix "_2", so a season lasts two fortnights.
  for (const auto& race : config->LeaderBoardConfigModels) race->Id = *race->Id + "_" + std::to_string(fortnight / 2);
  if (fortnight % 5 == 4) {
    // A copy, because the id is still needed after its multiplier is gone: the chests that refer
    // to it must go too.
    const std::string stake = *config->FeeMultipliers->back()->Id;
    config->FeeMultipliers.Edit().pop_back();
    for (const auto& rewards : config->GameBoardRewards)
      std::erase_if(rewards->FeeMultiplierChestDataModels.Edit(), [&](const auto& one) { return one->FeeMultiplierId == stake; });
  }
  if (fortnight % 3 == 2)
    for (const auto& city : config->RoomCities) city->MinEntryFee = city->MinEntryFee * 6 / 5;
  // Read after the prices have changed, because LookBesides holds the devices to it.
  lowestFee = config->RoomCities->front()->MinEntryFee;
  return std::make_shared<BackendContent>(*config, Resources::Packaged());
}

void Life::Report() {
  const size_t record = anna ? WriteJson(*anna).size() / 1024 : 0;
  // Reading the totals also clears them, so each report covers the time since the one before.
  // Without a start in that time, the divisor is 1 and the average 0.
  std::printf(
      "seed %d, day %d: level %d, %d coins after %d matches; record %zu KB, phone %zu KB, server %zu KB, memory %.0f MB, start %.0f ms\n",
      static_cast<int>(plan.seed), day + 1, anna ? anna->Level : 0, anna ? anna->Coins : 0, std::exchange(totals.matches, 0), record,
      KilobytesIn(stage->Folder()), KilobytesIn(server), static_cast<double>(Device::ProcessMemoryKb()) / 1024,
      1000 * std::exchange(totals.startSeconds, 0) / std::max(1, std::exchange(totals.starts, 0)));
  std::fflush(stdout);
}

// --- a sitting ---

Life::Seat Life::Sitting() const { return static_cast<Seat>(std::stoull(running->Name()) % Size); }

// Checks for faults that only show in a long life.
void Life::LookBesides() {
  Run& run = runs[Sitting()];
  const bool isLoading = Scenes::ActiveName() == "Loading";
  // Only the step into loading counts, so one restart isn't reported at every frame. Open leaves
  // isSettled false until it is done, which excuses the loading at launch.
  if (isLoading && !run.isLoading && run.isSettled && !run.beganOffline) Fail(running->Name(), "starts the game anew by itself");
  run.isLoading = isLoading;
  // One offline moment is remembered until the next loading, which uses up the excuse.
  run.beganOffline = !isLoading && (run.beganOffline || GameData::IsOffline());
  if (!run.isSettled || !GameStage::IsInLobby() || GameData::IsOffline() || DialogManager::Instance()->IsAnyDialogOpen()) return;
  if (const int fee = GameStage::Config().roomsData.front()->minEntryFee; fee != lowestFee && !run.beganOffline)
    Fail(running->Name(), "plays online by a former price: " + std::to_string(fee) + ", and not " + std::to_string(lowestFee));
  const LeaderBoardManager* manager = LeaderBoardManager::InstanceIfAny();
  if (!manager || !manager->CurrentLeaderBoard || !HasItsPlayer(Sitting())) return;
  const LeaderBoardData& race = *manager->CurrentLeaderBoard;
  Race& last = races[Sitting() == FriendsPhone];
  const auto now = static_cast<int64_t>(DataManager::Instance()->ServerTime());
  // A joined race must stay the current one until its end. The note outlives the session, so a
  // loss between two launches shows as well.
  if (last.end > now && race.PointsName() != last.name)
    Fail(running->Name(), "has lost the joined race, with " + std::to_string(last.points) + " points, " +
                              std::to_string((last.end - now) / 3600) + " hours before its end");
  // An empty note has the end 0, so nothing is missed after the reward is claimed. This also sets
  // isOnServer to true again.
  last = {};
  if (race.IsUserJoinLeaderBoard && !race.IsClaimedReward && race.GetPlayerData())
    last = {race.PointsName(), race.GetUserPointsInLeaderBoard(), race.schedule->Occurs(now).end};
}

void Life::Try(Seat at, GameStage& device, const std::function<void()>& action) {
  testing::TestPartResultArray complaints;
  {
    // Failed checks of GoogleTest land in `complaints` and don't fail the test. The block ends
    // this before the faults are recorded.
    const testing::ScopedFakeTestPartResultReporter listener(testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD,
                                                             &complaints);
    action();
  }
  if (complaints.size() == 0) return;
  running = monkeys[at].get();  // set again, because other devices have run their frames since
  device.SavePicture(plan.pictures / (std::to_string(plan.seed) + "-" + std::to_string(day + 1) + ".png"));
  for (int i = 0; i < complaints.size(); i++)
    Fail(running->Name(), std::string("can't go on: ") + complaints.GetTestPartResult(i).message() + " in " + Sight().place);
}

void Life::Sit(Seat at, int matches, double roaming, double secondsWithoutNetwork) {
  SetLatency(OneOf({Fast, Fast, 0.1, 0.5, 1.5, 3}));
  On(at, [&](GameStage& device) {
    if (secondsWithoutNetwork > 0) running->LoseNetwork(secondsWithoutNetwork);
    Try(at, device, [&] {
      if (Open(at, device)) PlayMatches(*players[at], matches);
    });
    if (roaming > 0) Roam(*running, roaming);
    if (home == at && GameStage::IsInLobby()) anna = DataManager::GetUserDataModel(*DataManager::Instance()->userData);
    running->End(Happens(0.5), 0);
    // A loss of network may be set for far longer than the session, as on holiday, and must not
    // reach into the next one.
    running->FindNetwork();
  });
}

bool Life::Open(Seat at, GameStage& device) {
  Monkey& monkey = *monkeys[at];
  Trace(monkey.Name(), "starts " + std::string(Devices[at]) + " on day " + std::to_string(day + 1));
  runs[at] = {};
  device.End(GameStage::Ending::Quit);  // gives the device a new engine, because the old one would notice the time that has passed
  // A device that rested for months is updated once: the old phone, last used on day 89 (2), finds
  // 9 on day 270.
  if (std::exchange(versions[at], day / 30) != day / 30) monkey.UpdateApp();
  const double before = ProcessorSeconds();
  monkey.Launch();
  if (!players[at]->Arrive()) return false;
  totals.starts++;
  totals.startSeconds += ProcessorSeconds() - before;
  if (!GameStage::IsInLobby() && !FinishOldMatch(at)) return false;
  if (at != FriendsPhone) SeeToAccount(at);
  runs[at].isSettled = HasItsPlayer(at);
  return true;
}

bool Life::FinishOldMatch(Seat at) {
  const int coins = GameStage::User().coins;
  const std::string& record = GameStage::User().unfinishedMatch;
  // Read before playing on, because the record is empty once the match is gone.
  const auto match = record.empty() ? nullptr : ReadRecord<MatchStartModel>(std::string_view(record));
  if (!players[at]->FinishOldMatch()) return false;
  const bool isGone = GameStage::IsInLobby() && GameStage::User().unfinishedMatch.empty();
  // What remains is a paid match that has vanished without more coins. That is only right if the
  // journal lists its prize.
  if (!match || match->PaidCoins == 0 || !isGone || GameStage::User().coins > coins) return true;
  // A player who gave the match up right before the app ended sees no result, but the record lists that there was no prize.
  if (!DataManager::Instance()->userData->journal.Has(LudoGameStartData::PrizeOf(match->TableId)))
    Fail(monkeys[at]->Name(), "has lost a stake of " + std::to_string(match->PaidCoins) + " in a match that ended without a result");
  return true;
}

void Life::PlayMatches(LongtimePlayer& player, int count) {
  while (count-- > 0) {
    // Without a network there are only bots.
    const bool isOffline = (GameData::IsOffline() || !running->IsOnline()) && !TutorialManager::Instance()->IsTutorialActive();
    if (!isOffline && (!player.GoToSetUp() || !player.TakeGift())) return;
    // Too poor to play is no failure, so this still leads to the lobby, while the returns leave
    // the player where they got stuck.
    if (!isOffline && GameStage::User().coins < lowestFee) break;
    if (isOffline ? !player.StartMatchWithBot() : !player.ChooseMatch()) return;
    if (!(Happens(0.3) ? player.PlayToResult() : player.PlayBriefly(20 + 30 * Share(), Happens(0.5)))) return;
    totals.matches++;
  }
  player.GoToLobby();
}

// Before there is an account, Anna's player is the one on the old phone. Afterwards only the
// device at `home` has it, and only while its id is a shared one, so a guest after a logout
// doesn't count.
bool Life::HasItsPlayer(Seat at) const {
  return at == FriendsPhone || (home ? home == at && sharedAccounts.contains(GameStage::User().UserPublicId()) : at == OldPhone);
}

// Anna gets an account after some days. From then on, she logs in on each device that she uses. She does so again when the game tells her
// that she has been logged out, as after the server was set back to a day on which she had played on another device.
void Life::SeeToAccount(Seat at) {
  if ((home && HasItsPlayer(at)) || !monkeys[at]->IsOnline() || GameData::IsOffline()) return;
  if (!home && (day < 3 || TutorialManager::Instance()->IsTutorialActive())) return;
  const std::string account = "Anna" + std::to_string(plan.seed);
  Trace(monkeys[at]->Name(), "logs in");
  const double latency = Backend().latency;
  SetLatency(Fast);  // the log-in steps don't wait long enough for a slow network
  if (home) {
    players[at]->Restore(account);
    // Otherwise the note stays, so that a race lost by changing devices is found.
    if (!races[false].isOnServer) races[false] = {};  // this device can't know the race
  } else {
    players[at]->LogIn(account);
    sharedAccounts.insert({account, GameStage::User().UserPublicId()});
  }
  SetLatency(latency);
  // After a failed login the id is unknown, so `home` stays and the next session tries again.
  if (sharedAccounts.contains(GameStage::User().UserPublicId())) home = at;
}

void Life::Roam(Monkey& monkey, double seconds) {
  shunned = {"Cheat", "LogOut", "LogoutQuestion/Buttons/Confirm", "ProfileConflict", "LogIn"};  // they keep their accounts
  // The list is set anew for each roaming, so about one in ten may pay.
  if (Happens(0.9)) shunned.push_back("StorePay");
  monkey.LetRoam(true);
  stage->SetFramesPerSecond(10);  // at a lower rate, a second tap could come before the player sees the effect of the first
  for (const double end = Now() + seconds; Now() < end; stage->Frames())
    if (monkey.IsDue()) monkey.Act();
  stage->SetFramesPerSecond(5);
  monkey.LetRoam(false);
}

void Life::PlayTogether(Seat annas) {
  SetLatency(Fast);
  // Anna's device comes first, because the friend needs the code of her room.
  const Seat seats[] = {annas, FriendsPhone};
  std::string code;
  for (Seat seat : seats)
    On(seat, [&](GameStage& device) {
      Try(seat, device, [&] {
        // In the lobby, the button "Play" first leads back to a match that is still going on.
        if (!Open(seat, device) || !players[seat]->GoToLobby() || !players[seat]->GoToSetUp()) return;
        if (seat == annas) code = players[seat]->OpenRoom();
        if (seat != annas && !code.empty()) players[seat]->EnterRoom(code);
      });
    });
  std::set<Seat> done;
  // Each device takes a step in turn, as neither could finish alone. Without a code nothing is
  // played, and after 240 seconds the match counts as endless.
  for (const double begin = Now(); !code.empty() && done.size() < std::size(seats) && Now() < begin + 240; stage->Frames(2))
    for (Seat seat : seats)
      On(seat, [&](GameStage& device) {
        Try(seat, device, [&] {
          if (players[seat]->PlayOn()) done.insert(seat);
          // Deciding the match after 60 seconds leaves 180 for both devices to show the result.
          if (seat == annas && Now() > begin + 60) players[seat]->EndMatch(true);
        });
      });
  for (Seat seat : seats)
    On(seat, [&](GameStage& device) {
      if (!code.empty() && !done.contains(seat)) Fail(running->Name(), "is in a match among friends that never ends, in " + Sight().place);
      device.Wait(3);
      monkeys[seat]->End(false, 0);
    });
}

}  // namespace ludo
