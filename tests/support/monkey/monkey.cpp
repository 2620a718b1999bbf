#include "support/monkey/monkey.h"

#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "match/controller/ludo_game_controller.h"
#include "persistence/accounts/deferred_deep_linking_manager.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "platform/device/device.h"
#include "platform/device/screen.h"
#include "platform/outside/attribution.h"
#include "platform/ui/input_field.h"
#include "services/ab_tests/ab_test_manager.h"
#include "support/account_steps.h"
#include "support/monkey/troop.h"
#include "support/test_backend.h"

namespace ludo {

namespace {

constexpr double EarnestAfter = 25, StuckAfter = EarnestAfter + 60;

LudoGameController* ShownMatch() {
  return Scenes::ActiveName() == "Ludo" ? dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()) : nullptr;
}

size_t FingerprintOfTable(LudoNetworkGameRoom& room) {
  size_t sum = 0;
  const auto mix = [&](auto value) { sum = sum * 1'000'003 + static_cast<size_t>(value); };
  for (const auto& token : room.GetAllTokens()) mix(token->PositionId);
  if (const auto holder = room.GetTurnHolder()) mix(holder->PlayerSlotIndex), mix(holder->UnusedDices.size());
  return sum;
}

}  // namespace

Monkey::Monkey(Troop& troop, uint64_t seed) : troop(troop), name(std::to_string(seed)), chance(seed), auditor(troop, name) {
  constexpr double intervals[] = {40, 120, 240, 600};
  mishapInterval = intervals[chance() % std::size(intervals)];
  nextMishap = 2 * mishapInterval * Share();
  dueAt = 10 * Share();
}

// --- the device ---

void Monkey::Arrive(GameStage& device) {
  constexpr Vec2 screens[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}, {720, 1280}};
  Screen::Set(screens[chance() % std::size(screens)]);
  device.SetSeed(chance());
  device.onEveryLife = [this, &device] { BeginLife(device); };
  if (Happens(0.3)) {
    using Tests = ABTestManager;
    device.SetAbValues({{Tests::SkipTutorialKey, Between(0, 2)},
                        {Tests::GameLoopingKey, Between(0, 2)},
                        {Tests::IsSimpleBoardKey, Happens(0.5)},
                        {Tests::HasZumvekModeBlockerKey, Happens(0.5)},
                        {Tests::HasPreDeployedTokensKey, Happens(0.5)},
                        {Tests::BannerAdsPositionKey, Happens(0.5)}});
  }
  provider = Happens(0.5) ? "Facebook" : "Google";
  if (troop.IsClub() || Happens(0.45))
    HadFormerPhone();
  else if (Happens(0.2))
    stepsToSignIn = 60;
  if (Happens(0.1)) SetOnline(device, false);
}

// It holds the progress that half an hour would not give.
void Monkey::HadFormerPhone() {
  PreparedPlayer veteran{.name = "Former" + name, .level = Between(1, 25), .cities = troop.IsClub() ? 1 : Between(1, 10)};
  veteran.coins = Between(0, 3) * Between(0, 20000) + (troop.IsClub() ? 5000 : 0);
  veteran.gems = Between(0, 2) * Between(0, 300);
  veteran.finishedMatches = Between(3, 40);
  for (const auto& item : GameStage::PackagedConfig().CollectionItems)
    if (item->ItemType != static_cast<int>(CollectionItemType::Emoji) && Happens(0.3)) veteran.items[*item->Id] = Between(1, 12);
  const auto& cities = GameStage::PackagedConfig().RoomCities.Get();
  if (veteran.cities < std::ssize(cities))
    for (const auto& key : cities[static_cast<size_t>(veteran.cities)]->UnlockKeys)
      veteran.items[*key->KeyId] = troop.IsClub() ? 0 : key->Count - Happens(0.4);
  const auto account = veteran.ToModel();
  if (veteran.level >= 5 && Happens(0.6)) account->QuickLeaderBoardDataModels = {RaceOfThisWeek()};
  account_steps::Somebody former(troop.Backend(), *account);
  former.Bind(provider == "Facebook" ? "facebook" : "google");
  auditor.OpenAccount(*troop.Backend().Player(former.id));
  if (troop.IsClub() || Happens(0.7)) stepsToSignIn = 60;
}

std::shared_ptr<LeaderBoardDataModel> Monkey::RaceOfThisWeek() {
  const LeaderBoardConfigModel& config = *GameStage::PackagedConfig().LeaderBoardConfigModels->front();
  const auto race = std::make_shared<LeaderBoardDataModel>();
  race->IdLeaderBoard = NewGuid();
  race->Name = config.Id;
  race->VariantName = config.VariantName;
  race->ObjectiveType = config.ObjectiveType;
  race->IsUserJoinLeaderBoard = true;
  race->LeaderBoardSchedule = Clone(*config.ScheduleConfigModel);
  race->LeaderBoardSchedule->Start = troop.StartOfRace();
  for (int rank = 1, own = Between(1, 12); rank <= config.MaximumOfBot + 1; rank++) {
    const auto row = std::make_shared<LeaderBoardPlayerDataModel>();
    row->PlayerName = "Runner " + std::to_string(row->Rank = rank);
    row->Point = row->MaxPoint = config.MaxBotPoint / rank;
    row->IsUser = rank == own;
    race->ListPlayers.push_back(row);
  }
  return race;
}

void Monkey::BeginLife(GameStage& device) {
  auditor.BeginLife();
  if (!userId.empty()) troop.DoFavours(userId);
  if (!troop.invitation.empty() && Happens(0.3)) LocalAttribution::OpenAppWith(troop.invitation);
  device.engine.AddHook(FrameStep::Input, [this] {
    troop.running = this;
    troop.Backend().rooms->isReachable = isOnline;
  });
  device.engine.AddHook(FrameStep::End, [this] { auditor.Look(); });
}

bool Monkey::IsDue() const { return troop.Now() >= dueAt; }

void Monkey::Act(GameStage& device) {
  if (!isOnline && troop.Now() >= offlineUntil) SetOnline(device, true);
  if (state != State::Playing || device.engine.HasQuit()) {
    troop.Trace(name, state == State::Paused ? "comes back" : "launches");
    if (state == State::Playing) device.End(GameStage::Ending::Quit);
    if (state == State::Paused) {
      cameBackAt = troop.Now();
      device.engine.SetSuspended(false);
    } else {
      device.Launch();
    }
    state = State::Playing;
    ledOnAt = troop.Now();
    return;
  }
  if (!dragWay.empty()) {
    (dragWay.size() > 1 ? Input::FeedMove : Input::FeedRelease)(dragWay.front());
    return dragWay.pop_front();
  }
  // Now and then in the very next frame, as a finger that bounces.
  dueAt = troop.Now() + (Happens(0.1) ? 0 : 0.2 + Share());
  const Sight sight;
  NoteWhatIsShown(sight);
  WatchProgress(sight);
  ChooseErrand(sight);
  if (!IsEarnest() && !hasWaited && HasMishap(device)) return;
  if (InputField::Edited() && Happens(IsEarnest() ? 0.2 : 0.8)) return TypeSomething();
  if (!MakeMischief(sight) && !StepTowardsSigningIn(sight)) TouchSomething(sight);
}

// --- mishaps ---

bool Monkey::HasMishap(GameStage& device) {
  if (troop.Now() < nextMishap) return false;
  // They like to come in a row.
  nextMishap = troop.Now() + (Happens(0.25) ? 8 : 2 * mishapInterval) * Share();
  const double seconds = Happens(0.7) ? 5 * Share() : 70 * Share();
  const int lot = Between(0, 9);
  if (lot < 3) {
    Pause(device, seconds);
  } else if (lot < 6) {
    SetOnline(device, false);
  } else {
    troop.Trace(name, lot < 9 ? "is killed" : "quits");
    device.End(lot < 9 ? GameStage::Ending::Killed : GameStage::Ending::Quit);
    state = State::Off;
    dueAt = troop.Now() + seconds;
  }
  return true;
}

void Monkey::Pause(GameStage& device, double seconds) {
  dueAt = troop.Now() + seconds;
  if (state != State::Playing) return;
  troop.Trace(name, "pauses");
  pausedAt = TimeOfNews();
  device.engine.SetSuspended(true);
  state = State::Paused;
}

void Monkey::SetOnline(GameStage& device, bool online) {
  troop.Trace(name, online ? "has the network again" : "loses the network");
  device.SetOnline(isOnline = online);
  offlineUntil = troop.Now() + (online ? 0 : Happens(0.7) ? 8 * Share() : 120 * Share());
  if (online) return;
  const std::string user = PreferenceManager::GetUserPublicId();
  troop.Backend().rooms->LoseConnection(user, static_cast<LocalRooms::Notice>(Between(0, 2)));
  troop.Backend().chat->LoseConnection(user);
}

// Answers wait through a pause, so what the game hears just after one may be as old as its beginning.
double Monkey::TimeOfNews() const { return troop.Now() < cameBackAt + 2 ? pausedAt : troop.Now(); }

// Only the very words of the fault will do: a refusal, or any other exception, is an error in the worst of times.
bool Monkey::Explains(const std::string& line) const {
  if (TimeOfNews() < offlineUntil + Troop::LongestWait && line.ends_with("There is no network")) return true;
  return HasAny(line, troop.RecentSymptoms(TimeOfNews()));
}

// --- whether anything leads on ---

void Monkey::NoteWhatIsShown(const Sight& sight) {
  if (std::exchange(place, sight.place) == sight.place) return;
  troop.Trace(name, "sees " + place);
  if (const auto surprise = troop.screens.Note(sight)) troop.Fail(name, "sees " + *surprise + ", which is said never to open");
  watchesAd = Happens(0.7);
  if (!GameStage::IsInLobby()) return;
  userId = GameStage::User().UserId;
  const auto* links = DeferredDeepLinkingManager::InstanceIfAny();
  if (links && !links->DeeplinkURL.empty()) troop.invitation = links->DeeplinkURL;
}

void Monkey::WatchProgress(const Sight& sight) {
  LudoGameController* match = ShownMatch();
  const auto room = match ? match->CurrentRoom() : nullptr;
  isInRunningMatch = room && room->GameStarted() && !room->GameFinished() && match->OwnerPlayer() && match->OwnerPlayer()->Place < 0;
  if (room && match->IsPlayWithFriends() && !room->GameStarted()) troop.roomCode = room->Name();

  // Home is a table that moves, or a lobby that lets the player play. Elsewhere only what is new since then counts.
  const size_t before = std::exchange(table, isInRunningMatch ? FingerprintOfTable(*room) : 0);
  const auto offersPlay = [](const Target& target) {
    return target.name.starts_with("LobbyMainView") && target.name.find("/Play") != std::string::npos && target.Reach();
  };
  const bool isHome = table != before || (place == "MainScreen LobbyMainView" && std::ranges::any_of(sight.targets, offersPlay));
  if (isHome) placesSinceHome.clear();
  if (placesSinceHome.insert(place).second || !isOnline || !troop.IsCalmFor(0)) ledOnAt = troop.Now();
  if (!IsEarnest()) earnestTries.clear();
  if (troop.Now() <= ledOnAt + StuckAfter) return;
  for (const Target& target : sight.targets)
    if (target.Reach()) troop.Trace(name, "has tried " + target.name + " " + std::to_string(earnestTries[target.name]) + " times");
  troop.Fail(name, "is stuck in " + place);
}

bool Monkey::IsEarnest() const { return troop.Now() > ledOnAt + EarnestAfter; }

}  // namespace ludo
