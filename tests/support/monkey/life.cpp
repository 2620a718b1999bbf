#include "support/monkey/life.h"

#include <gtest/gtest-spi.h>

#include <ctime>
#include <nlohmann/json.hpp>

#include "accounts/social_handle_manager.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/config_data.h"
#include "data/records/leaderboard.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/device/device.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"
#include "platform/ui/button.h"
#include "race/leader_board_manager.h"
#include "support/account_steps.h"
#include "support/match_setup.h"
#include "support/monkey/monkey.h"
#include "support/sensible_player.h"
#include "support/test_backend.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

namespace fs = std::filesystem;
namespace steps = account_steps;

namespace {

constexpr double Hour = 3600;

double ProcessorSeconds() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

LudoGameController* Match() {
  return Scenes::ActiveName() == "Ludo" ? dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()) : nullptr;
}

uintmax_t SizeOf(const fs::path& folder) {
  uintmax_t sum = 0;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file()) sum += entry.file_size();
  return sum;
}

// What faults of one kind have in common.
std::string KindOf(std::string what) {
  std::erase_if(what, [](char c) { return (c >= '0' && c <= '9') || c == '-'; });
  return what.substr(0, 70);
}

}  // namespace

struct Life::Hands {
  explicit Hands(GameStage& device) : sensible(device), onScreens(device), inMatches(device) { inMatches.takesBonusCards = false; }
  SensiblePlayer sensible;
  TutorialPlayer onScreens;
  TappingPlayer inMatches;
};

Life::Life(const Plan& plan)
    : Troop({.seed = plan.seed * Size, .only = "family", .trace = plan.trace, .goesOn = true}), plan(plan), lots(plan.seed) {
  server = stage->Folder().string() + ".server";
  backup = server.string() + ".backup";
  stage->SetFramesPerSecond(5);
  stage->clock->SetUtc(1'767'225'600'000'000);
  fs::create_directories(server);
  Backend().rooms->StoreRooms(0.05);
  RestartServer(false);
  for (size_t i = 0; i < Size; i++)
    On(i, [&](GameStage& device) {
      monkeys[i]->Watch();
      hands.push_back(std::make_unique<Hands>(device));
    });
}

Life::~Life() {
  stage->UseBackend(std::make_shared<TestBackend>());
  fs::remove_all(server);
  fs::remove_all(backup);
}

void Life::NoteFailure(const std::string& player, const std::string& text) {
  std::string what = text.starts_with("Failed\n") ? text.substr(7) : text;
  std::ranges::replace(what, '\n', ' ');
  const auto [fault, isNew] = faults.try_emplace(KindOf(what), Fault{player + ": " + what, day});
  fault->second.times += !isNew;
  fault->second.lastDay = day;
  if (!isNew) return;
  Trace(player, "FAILS: " + what);
  std::printf("  day %d, %s: %s\n", day, player.c_str(), what.substr(0, 600).c_str());
  std::fflush(stdout);
}

void Life::Live() {
  double began = ProcessorSeconds();
  for (day = 0; day < plan.days; day++) {
    LiveOneDay();
    if (day % 30 != 29 && day + 1 != plan.days) continue;
    month.seconds = ProcessorSeconds() - began;
    On(annas, [&](GameStage& device) { Report(device); });
    month = {};
    began = ProcessorSeconds();
  }
}

void Life::PassTime(double seconds) {
  stage->clock->Advance(static_cast<int64_t>(seconds * 1e6));
  nightMicros += static_cast<int64_t>(seconds * 1e6);
}

// --- the server ---

// The world's content in this fortnight: it grows, prices go up and down, and each season has a race of its own.
std::shared_ptr<const BackendContent> Life::ContentOf(int fortnight) {
  const auto config = Clone(GameStage::PackagedConfig());
  config->ConfigModel->configDataVersion += 1 + fortnight;
  if (Meets("cities"))
    for (int missing = std::max(0, 3 - fortnight / 6); missing > 0; missing--) config->RoomCities.Edit().pop_back();
  if (Meets("items"))
    for (int missing = std::max(0, 4 - fortnight / 4); missing > 0; missing--) config->CollectionItems.Edit().pop_back();
  if (Meets("seasons"))
    for (const auto& race : config->LeaderBoardConfigModels) race->Id = *race->Id + "_" + std::to_string(fortnight / 2);
  if (Meets("stakes") && fortnight % 5 == 4) {
    const std::string stake = *config->FeeMultipliers->back()->Id;
    config->FeeMultipliers.Edit().pop_back();
    for (const auto& rewards : config->GameBoardRewards)
      std::erase_if(rewards->FeeMultiplierChestDataModels.Edit(), [&](const auto& one) { return one->FeeMultiplierId == stake; });
  }
  if (Meets("prices") && fortnight % 3 == 2)
    for (const auto& city : config->RoomCities) city->MinEntryFee = city->MinEntryFee * 6 / 5;
  lowestFee = config->RoomCities->front()->MinEntryFee;
  return std::make_shared<BackendContent>(*config, Resources::Packaged());
}

void Life::RestartServer(bool isSetBack) {
  const std::shared_ptr<LocalRooms> rooms = Backend().rooms;
  stage->UseBackend(nullptr);  // which closes its database
  if (isSetBack) {
    fs::remove_all(server);
    fs::copy(backup, server, fs::copy_options::recursive);
  } else if (day % 7 == 0) {
    fs::remove_all(backup);
    fs::copy(server, backup, fs::copy_options::recursive);
  }
  stage->UseBackend(std::make_shared<TestBackend>(ContentOf(day / 14), server, rooms));
  rooms->Restart(LocalRooms::Ending::Stopped);
  Backend().remembersRequests = false;
  Backend().onPlayerTold = [this](const UserDataModel& record) { running->Hear(record); };
  SetLatency(0.03);
}

// --- the calendar ---

void Life::LiveOneDay() {
  const double midnight = static_cast<double>(stage->clock->Utc() / 1'000'000 / 86'400 * 86'400);
  const auto waitFor = [&](double hour) {
    PassTime(std::max(1.0, midnight + hour * Hour - static_cast<double>(stage->clock->Utc()) / 1e6));
  };
  if (Meets("server") && day > 0) RestartServer(Meets("setback") && day == DayOf(230));
  const int holiday = 180 + static_cast<int>(plan.seed % 20);
  isOnline = !Meets("holiday") || day < DayOf(holiday) || day >= DayOf(holiday + 14);
  // A new phone in spring, the family's tablet on some weekends, and the old phone from the drawer in autumn.
  annas = day < DayOf(90) ? Phone : NewPhone;
  if (Meets("tablet") && isOnline && day > DayOf(30) && day % 28 == 6) annas = Tablet;
  if (Meets("drawer") && isOnline && day >= DayOf(270) && day <= DayOf(275)) annas = Phone;
  stage->clock->SetLocalOffset(day >= 87 && day < 297 ? 7200 : 3600);
  const bool isUnderground = Meets("underground") && isOnline && Happens(plan.underground);
  On(annas, [&](GameStage&) {
    if (!isOnline || isUnderground) running->LoseNetwork(1e9);
    if (isOnline && !isUnderground) running->FindNetwork();
  });
  if (isUnderground) networkBackAt = Now() + 1e6;

  if (Happens(0.25)) {
    waitFor(6);
    Sit(FriendsPhone, Between(1, 4), Happens(0.3) ? 120 : 0);
  }
  if (Meets("friends") && isOnline && !isUnderground && day > 7 && day % 7 == 2) {
    waitFor(6.7);
    PlayTogether();
  }
  const bool playsToday = Happens(0.8);
  if (playsToday) {
    waitFor(7 + 4 * Share());
    Sit(annas, Between(1, 5), Happens(0.3) ? 120 : 0);
  }
  if (playsToday && Happens(0.6)) {
    waitFor(17 + 5 * Share());
    Sit(annas, Between(1, 8), Happens(0.5) ? 180 : 0);
  }
  waitFor(23.9);
  PassTime(0.1 * Hour + 1);
}

// What only shows in a long life.
void Life::LookBesides() {
  if (Now() >= networkBackAt) {
    networkBackAt = 1e18;
    running->FindNetwork();
  }
  if (!isSettled) return;
  if (Scenes::ActiveName() == "Loading") {
    isSettled = false;
    NoteFailure(running->Name(), "the game starts anew by itself");
    return;
  }
  if (!GameStage::IsInLobby() || GameData::IsOffline() || DialogManager::Instance()->IsAnyDialogOpen()) return;
  if (const int fee = GameStage::Config().roomsData.front()->minEntryFee; fee != std::exchange(feeSeen, fee) && fee != lowestFee)
    NoteFailure(running->Name(), "plays online by former prices: " + std::to_string(fee) + ", and not " + std::to_string(lowestFee));
  const LeaderBoardManager* manager = LeaderBoardManager::InstanceIfAny();
  if (!manager || !manager->CurrentLeaderBoard) return;
  const LeaderBoardData& race = *manager->CurrentLeaderBoard;
  Race& last = races[sitting];
  const auto now = static_cast<int64_t>(DataManager::Instance()->ServerTime());
  if (last.end > now && race.PointsName() != last.name)
    NoteFailure(running->Name(), "the joined race with " + std::to_string(last.points) + " points is gone " +
                                     std::to_string((last.end - now) / 3600) + " hours before its end");
  last = {};
  if (race.IsUserJoinLeaderBoard && !race.IsClaimedReward && race.GetPlayerData())
    last = {race.PointsName(), race.GetUserPointsInLeaderBoard(), race.schedule->Occurs(now).end};
}

void Life::Try(GameStage& device, const std::string& what, const std::function<void()>& action) {
  testing::TestPartResultArray complaints;
  {
    const testing::ScopedFakeTestPartResultReporter listener(testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD,
                                                             &complaints);
    action();
  }
  if (complaints.size() > 0 && !plan.pictures.empty())
    device.SavePicture(plan.pictures / (std::to_string(plan.seed) + "-" + std::to_string(day) + ".png"));
  for (int i = 0; i < complaints.size(); i++) {
    const Sight sight;
    NoteFailure(running->Name(), complaints.GetTestPartResult(i).message() + (" while " + what) + " in " + sight.place);
  }
}

bool Life::Arrive(GameStage& device, Monkey& monkey) {
  const double before = ProcessorSeconds();
  device.End(GameStage::Ending::Quit);  // an engine that hasn't seen the time pass
  if (Meets("updates") && std::exchange(versions[sitting], day / 30) != day / 30) monkey.UpdateApp();
  monkey.Launch();
  const auto hasArrived = [&] {
    if (Scenes::ActiveName() == "Consent" && device.IsShown("ConsentForm/Accept")) device.Get<Button>("ConsentForm/Accept").Click();
    return GameStage::IsInLobby() || Scenes::ActiveName() == "Ludo" || device.IsShown("Logged Out");
  };
  if (!device.WaitUntil(hasArrived, 60, "the first screen")) return false;
  month.startSeconds += ProcessorSeconds() - before;
  if (device.IsShown("Logged Out")) {
    device.Wait(1);
    ReadProblem(device);
    steps::WaitForRestart(device);
  }
  return true;
}

void Life::Sit(Seat at, int matches, double roaming) {
  if (networkBackAt < 1e18) networkBackAt = Now() + 30 + 200 * Share();
  On(at, [&](GameStage& device) {
    Monkey& monkey = *monkeys[at];
    Trace(monkey.Name(), "sits down on day " + std::to_string(day));
    sitting = at;
    hasPocketMoney = Happens(0.1);
    constexpr double lines[] = {0.03, 0.03, 0.1, 0.5, 1.5, 3};
    SetLatency(Meets("slow") ? lines[lots() % std::size(lines)] : 0.03);
    month.sessions++;
    feeSeen = 0;
    Try(device, "sitting", [&] {
      if (!Arrive(device, monkey)) return;
      Hands& own = *hands[at];
      SeeToAccount(at, device);
      const auto home = homes.find(AccountOf(at));
      isSettled = home == homes.end() || home->second == at;
      if (Scenes::ActiveName() == "Ludo" && !FinishOldMatch(device, own)) return;
      for (int i = 0; i < matches; i++) {
        if (!GoToSetUp(device, own)) return;
        if (GameStage::User().coins < GameStage::Config().roomsData.front()->minEntryFee) {
          month.daysWithoutCoins++;
          break;
        }
        const double before = ProcessorSeconds();
        // Without a network there are only bots.
        if (!running->IsOnline() || GameData::IsOffline()) {
          GoToLobby(device);
          StartFreeMatch(device);
          month.offline++;
        } else if (!TakeGift(device, own) || !own.sensible.ChooseMatch()) {
          return;
        }
        if (!PlayMatch(device, own)) return;
        month.matchSeconds += ProcessorSeconds() - before;
        month.matches++;
        month.won += !GameData::RewardData()->chests.empty();
      }
      if (!GoToSetUp(device, own)) return;
      GoToLobby(device);
      device.Wait(4);  // the auditor wants to see the lobby at rest
    });
    isSettled = isSettled && GameStage::IsInLobby();
    if (roaming > 0) Roam(monkey, roaming);
    isSettled = false;
    if (at != FriendsPhone && GameStage::IsInLobby() && (homes.empty() || sharedAccounts.contains(GameStage::User().UserPublicId())))
      kept = DataManager::GetUserDataModel(*DataManager::Instance()->userData);
    monkey.End(Happens(0.5), 0);
  });
}

bool Life::ReadProblem(GameStage& device) {
  const auto read = [&](const std::string& text, const std::string& button) {
    problems[text]++;
    Trace(running->Name(), "reads \"" + text + "\"");
    device.Tap(button);
    return true;
  };
  const DialogManager& dialogs = *DialogManager::Instance();
  const auto* problem = dialogs.Get<ProblemExplanationDialog>();
  // "Later" is for whoever has no network.
  if (problem && !running->IsOnline() && device.IsShown("ProblemExplanationDialog/AlterOk"))
    return read(problem->description->Text(), "ProblemExplanationDialog/AlterOk");
  if (problem && device.IsShown("ProblemExplanationDialog/Ok")) return read(problem->description->Text(), "ProblemExplanationDialog/Ok");
  const auto* question = dialogs.Get<InfoDialog>();
  if (question && !running->IsOnline() && device.IsShown("InfoDialog/Buttons/Cancel"))
    return read(question->description->Text(), "InfoDialog/Buttons/Cancel");
  if (question && device.IsShown("InfoDialog/Buttons/Ok")) return read(question->description->Text(), "InfoDialog/Buttons/Ok");
  return false;
}

bool Life::GoToSetUp(GameStage& device, Hands& own) {
  return own.onScreens.PlayUntil([&] { return !ReadProblem(device) && GameStage::IsInLobby() && device.IsShown("SelectModeView/Start"); });
}

void Life::GoToLobby(GameStage& device) {
  device.Wait(1);
  double idleSince = Now();
  const auto isIdle = [&] { return device.IsShown("LobbyMainView/Play") && GameStage::IsIdle(); };
  bool isAtRest = false;
  for (const double begin = Now(); !isAtRest && Now() < begin + 120;) {
    device.Wait(0.6);
    if (isIdle()) {
      isAtRest = Now() > idleSince + 4;
      continue;
    }
    idleSince = Now();
    if (ReadProblem(device)) continue;
    if (device.IsShown("ChestRewardOpenDialog/ContinueCTA")) {
      device.Tap("ChestRewardOpenDialog/ContinueCTA");
    } else if (device.IsShown("RacePlay") && !device.IsShown("PreventTouch")) {
      device.Tap("RacePlay");  // which is also how a prize is taken
    } else if (!DialogManager::Instance()->IsAnyDialogOpen() || Happens(0.5)) {
      device.Press(Key::Escape);
    } else if (DialogManager::Instance()->IsAnyDialogOpen()) {
      device.TapAt({12, 900});
    }
  }
  if (!isAtRest) ADD_FAILURE() << "the lobby never comes to rest";
}

bool Life::FinishOldMatch(GameStage& device, Hands& own) {
  const int coins = GameStage::User().coins;
  const std::string& waiting = GameStage::User().unfinishedMatch;
  const auto left = waiting.empty() ? nullptr : ReadRecord<MatchStartModel>(std::string_view(waiting));
  const auto isOver = [&] {
    ReadProblem(device);
    return GameStage::IsInLobby() || device.IsShown("GameFinishDialog/Container");
  };
  if (!own.inMatches.PlayUntil(isOver)) return false;
  if (left && left->PaidCoins > 0 && GameStage::IsInLobby() && GameStage::User().coins <= coins) {
    month.stakesLost += left->PaidCoins;
    NoteFailure(running->Name(),
                "a match that waited has taken its stake of " + std::to_string(left->PaidCoins) + " of " + std::to_string(coins));
  }
  Trace(running->Name(),
        "had " + std::to_string(coins) + " coins when coming back to a match, and has " + std::to_string(GameStage::User().coins));
  return true;
}

// As a person does who has seen the sign for it.
bool Life::TakeGift(GameStage& device, Hands& own) {
  const DataManager& data = *DataManager::Instance();
  if (!running->IsOnline() || GameData::IsOffline() || data.userData->DailyGiftRemainingTime() > 0 ||
      !data.IsFeatureUnlocked(*GameStage::Config().shopFeatureData))
    return true;
  GoToLobby(device);
  for (const char* widget : {"ShopTab", "TakeGift", "ClaimGift", "HomeTab"}) {
    device.Tap(widget);
    device.Wait(5);
  }
  month.gifts++;
  return GoToSetUp(device, own);
}

void Life::SeeToAccount(Seat at, GameStage& device) {
  const std::string name = AccountOf(at);
  const auto home = homes.find(name);
  if (!isOnline || !Meets("account") || GameData::IsOffline()) return;
  if (home == homes.end()) {
    if (!GameStage::IsInLobby() || day < 3 || TutorialManager::Instance()->IsTutorialActive()) return;
    GoToLobby(device);
    const double latency = Backend().latency;
    SetLatency(0.03);  // for somebody who waits no longer than three seconds
    steps::LogIn(device, "Google", name);
    SetLatency(latency);
    homes[name] = at;
    sharedAccounts.insert({name, GameStage::User().UserPublicId()});
    Trace(running->Name(), "has the account " + name);
  } else if (home->second != at) {
    Trace(running->Name(), "fetches the account " + name);
    if (!GameStage::IsInLobby()) return;
    if (TutorialManager::Instance()->IsTutorialActive()) steps::DeclineTutorial(device);
    GoToLobby(device);
    const double latency = Backend().latency;
    SetLatency(0.03);
    steps::Restore(device, name);
    device.Wait(1);
    SetLatency(latency);
    if (sharedAccounts.contains(GameStage::User().UserPublicId())) home->second = at;
    races[at] = {};
  }
}

void Life::StartFreeMatch(GameStage& device) {
  DataManager& data = *DataManager::Instance();
  data.SetUpGameStartData(EGameType::VersusAI, 2, data.GetGameModeData(data.userData->gameModeId),
                          data.GetPlayerModeData(PlayerModeType::Bots), nullptr, std::make_shared<MultiplayerMatchStartData>(false, ""));
  Scenes::Load("Ludo");
  device.Frames();
}

bool Life::PlayMatch(GameStage& device, Hands& own) {
  const auto isOver = [&] { return device.IsShown("GameFinishDialog/Container"); };
  if (TutorialManager::Instance()->IsTutorialActive() || Happens(plan.wholeMatches)) return own.sensible.PlayToResult();
  const auto isRunning = [] {
    LudoGameController* match = Match();
    return match && match->IsGameStarted() && match->CurrentRoom() && match->OwnerPlayer() && match->OwnerPlayer()->IsInitialized &&
           !match->IsTutorialGame();
  };
  own.inMatches.rerolls = own.inMatches.taps["reroll"] + (GameStage::User().gems > 50 && Happens(0.5) ? 2 : 0);
  if (!own.onScreens.PlayUntil([&] { return !ReadProblem(device) && (isRunning() || isOver()); })) return false;
  const double end = Time::UnscaledNow() + 20 + 30 * Share();
  if (!own.inMatches.PlayUntil([&] { return isOver() || Time::UnscaledNow() > end; })) return false;
  if (!isOver() && isRunning()) {
    const bool wins = Happens(0.5);
    for (LudoPlayer* seat : Match()->LudoPlayers())
      if (seat->IsInitialized && (seat == Match()->OwnerPlayer()) == wins) BringHome(seat->SlotIndex);
  }
  return own.inMatches.PlayUntil(isOver);
}

void Life::PlayTogether() {
  const Seat seats[] = {annas, FriendsPhone};
  SetLatency(0.03);
  std::string code;
  bool isReady = true;
  for (Seat seat : seats)
    On(seat, [&](GameStage& device) {
      sitting = seat;
      Try(device, "meeting", [&] {
        isReady = isReady && Arrive(device, *monkeys[seat]) && (GameStage::IsInLobby() || FinishOldMatch(device, *hands[seat])) &&
                  GoToSetUp(device, *hands[seat]);
        if (!isReady) return;
        GoToLobby(device);
        device.TapAndWait("FriendsAndLocal", 0.7);
        if (seat == annas) {
          device.Tap("Start");
          if (device.WaitFor("RoomCodeDialog/Number")) code = device.TextOf("RoomCodeDialog/Number");
          return;
        }
        device.Tap("RoomCode");
        device.Type(code);
        device.Tap("Join");
        device.Wait(5);
      });
    });
  std::set<Seat> finished;
  for (const double begin = Now(); isReady && finished.size() < 2;) {
    for (int i = 0; i < 2; i++) stage->Frames();
    for (Seat seat : seats)
      On(seat, [&](GameStage& device) {
        if (device.IsShown("GameFinishDialog/Container")) finished.insert(seat);
        const Button* start =
            seat == annas && device.IsShown("RoomCodeDialog/Start") ? device.Find("RoomCodeDialog/Start")->Get<Button>() : nullptr;
        if (start && start->IsInteractable() && Now() > begin + 5) device.Tap("RoomCodeDialog/Start");
        if (!finished.contains(seat)) Try(device, "playing together", [&] { hands[seat]->inMatches.TapOffer(); });
        LudoGameController* match = Match();
        if (seat == annas && Now() > begin + 60 && match && match->CurrentRoom() && match->IsGameStarted() && match->OwnerPlayer())
          BringHome(match->OwnerPlayer()->SlotIndex);
      });
    if (Now() < begin + 240) continue;
    On(annas, [&](GameStage&) { NoteFailure(running->Name(), "a match among friends never ends, in " + Sight().place); });
    break;
  }
  month.together += finished.size() == 2;
  for (Seat seat : seats)
    On(seat, [&](GameStage& device) {
      device.Wait(3);
      monkeys[seat]->End(false, 0);
    });
}

void Life::Roam(Monkey& monkey, double seconds) {
  monkey.LetRoam(true);
  for (const double end = Now() + seconds; Now() < end; stage->Frames())
    if (monkey.IsDue()) monkey.Act();
  monkey.LetRoam(false);
}

// --- what it has come to ---

std::string Life::LeftToDo() const {
  if (!kept) return "";
  int ready = 0;
  std::string missing;
  const auto& config = GameStage::PackagedConfig();
  for (const auto* entries : {&kept->UserDiceDataModels, &kept->UserTokenDataModels})
    for (const auto& entry : *entries) {
      if (entry->State == static_cast<int>(CollectionItemState::Acquired)) continue;
      const auto item =
          FindFirst(config.CollectionItems, [&](const CollectionItemModel& one) { return one.Id == entry->CollectionItemDataId; });
      if (!item) continue;
      if (entry->Count >= item->ShardsAmountToAcquire)
        ready++;
      else
        missing += " " + *item->Id + " " + std::to_string(entry->Count) + "/" + std::to_string(item->ShardsAmountToAcquire);
    }
  return std::to_string(config.RoomCities->size() - kept->UnlockedRooms.size()) + " cities, " + std::to_string(ready) +
         " items to claim, and shards for" + missing;
}

void Life::Report(GameStage& device) {
  const fs::path folder = device.Folder();
  std::string record;
  std::map<std::string, size_t> members;
  const std::shared_ptr<UserDataModel> model = kept;
  if (model) {
    record = WriteJson(*model);
    for (const auto& [name, value] : nlohmann::json::parse(record).items()) members[name] = value.dump().size();
  }
  std::printf(
      "day %3d: %2d sittings, %3d matches (%d won), %d against bots without a network, %d with the friend, level %d, %d cities, %d coins, "
      "%d gems, %d races in the record; %lld coins of stakes lost\n",
      day + 1, month.sessions, month.matches, month.won, month.offline, month.together, model ? model->Level : 0,
      model ? static_cast<int>(model->UnlockedRooms.size()) : 0, model ? model->Coins : 0, model ? model->Gems : 0,
      model ? static_cast<int>(model->QuickLeaderBoardDataModels.size()) : 0, static_cast<long long>(month.stakesLost));
  std::printf("         %.0f s, %.3f s a match, %.3f s a start, %.1f MB; device %zu KB, server %zu KB, record %zu B", month.seconds,
              month.matchSeconds / std::max(1, month.matches), month.startSeconds / std::max(1, month.sessions),
              static_cast<double>(Device::ProcessMemoryKb()) / 1024, static_cast<size_t>(SizeOf(folder) / 1024),
              static_cast<size_t>(SizeOf(server) / 1024), record.size());
  if (model) {
    int made = 0, items = 0;
    for (const auto* entries : {&model->UserDiceDataModels, &model->UserTokenDataModels, &model->UserEmojiDataModels})
      for (const auto& entry : *entries) {
        items++;
        made += entry->State == static_cast<int>(CollectionItemState::Acquired);
      }
    std::printf(", %d of %d items, %zu names", made, items, model->Heard.size() + model->Unheard.size());
  }
  std::vector<std::pair<size_t, std::string>> largest;
  for (const auto& [name, size] : members) largest.emplace_back(size, name);
  std::ranges::sort(largest, std::greater());
  for (size_t i = 0; i < std::min<size_t>(4, largest.size()); i++) std::printf(", %s %zu", largest[i].second.c_str(), largest[i].first);
  std::printf("\n");
  std::fflush(stdout);
}

}  // namespace ludo
