#include "support/monkey/monkey.h"

#include "accounts/deferred_deep_linking_manager.h"
#include "app/online.h"
#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/view_manager.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "persistence/cache/cache_service.h"
#include "persistence/cache/db_manager.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "platform/device/screen.h"
#include "platform/outside/attribution.h"
#include "platform/ui/input_field.h"
#include "platform/ui/tap_search.h"
#include "screens/setup/select_mode_view.h"
#include "services/ab_tests/ab_test_manager.h"
#include "support/account_steps.h"
#include "support/monkey/troop.h"
#include "support/test_backend.h"

namespace ludo {

namespace {

constexpr double EarnestAfter = 25, StuckAfter = EarnestAfter + 60;
constexpr std::string_view Home = "MainScreen LobbyMainView";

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

Monkey::Monkey(Troop& troop, GameStage& device, uint64_t seed)
    : Lots(seed), troop(troop), device(device), name(std::to_string(seed)), auditor(troop, name) {
  mishapInterval = troop.IsTrial() ? 30 : OneOf({40, 120, 240, 600});
  nextMishap = 2 * mishapInterval * Share();
  dueAt = 10 * Share();
}

// --- the device ---

void Monkey::Arrive() {
  ChangeScreen();
  device.SetSeed(chance());
  device.onEveryLife = [this] { BeginLife(); };
  provider = Happens(0.5) ? "Facebook" : "Google";
  formerName = "Former" + name;
  if (troop.Has("family")) {
    const uint64_t household = std::stoull(name) / 2;
    provider = household % 2 == 0 ? "Facebook" : "Google";
    formerName = "Family" + std::to_string(household);
  }
  for (const Circumstance* one : troop.Present(Circumstance::Arrival)) one->happen(*this, device);
  const bool isVeteran = Happens(0.5), isAtHome = troop.Has("home");
  const PreparedPlayer past = isVeteran ? PastOfYears() : PastOfWeeks();
  if (troop.Has("family") || (!isAtHome && Happens(troop.IsTeam() ? 0.2 : 0.3)))
    HadFormerPhone(past);
  else if (isVeteran || troop.IsTeam() || (isAtHome && Happens(0.6)))
    HasPlayedHere(past);
  else if (!isAtHome && Happens(0.2))
    stepsToSignIn = 60;
}

void Monkey::Watch() {
  device.SetSeed(chance());
  device.onEveryLife = [this] { BeginLife(); };
  isGuided = true;
}

void Monkey::Launch() {
  device.Launch();
  state = State::Playing;
  ledOnAt = troop.Now();
}

void Monkey::FindNetwork() {
  if (isOnline) return;
  offlineUntil = troop.Now();
  SetOnline(true);
}

void Monkey::LetRoam(bool isFree) {
  isGuided = !isFree;
  ledOnAt = dueAt = troop.Now();
}

// A player with more progress than a run of half an hour can bring.
PreparedPlayer Monkey::PastOfWeeks() {
  PreparedPlayer past{.name = formerName, .level = Between(1, 25), .cities = troop.IsTeam() ? 1 : Between(1, 10)};
  past.coins = Between(0, 3) * Between(0, 20000) + (troop.IsTeam() ? 5000 : 0);
  past.gems = Between(0, 2) * Between(0, 300);
  past.finishedMatches = Between(3, 40);
  past.gains = past.finishedMatches * 2;
  for (const auto& item : GameStage::PackagedConfig().CollectionItems)
    if (item->ItemType != static_cast<int>(CollectionItemType::Emoji) && Happens(0.3)) past.items[*item->Id] = Between(1, 12);
  const auto& cities = GameStage::PackagedConfig().RoomCities.Get();
  if (troop.Has("content")) past.cities = static_cast<int>(std::ssize(cities)) - Between(0, 1);
  if (past.cities < std::ssize(cities))
    for (const auto& key : cities[static_cast<size_t>(past.cities)]->UnlockKeys)
      past.items[*key->KeyId] = troop.IsTeam() ? 0 : key->Count - Happens(0.4);
  if (past.level >= 5 && Happens(0.6)) past.race = RaceOfThisWeek();
  return past;
}

PreparedPlayer Monkey::PastOfYears() {
  PreparedPlayer past = PastOfWeeks();
  past.level = Between(30, 150);
  if (!troop.IsTeam()) past.cities = static_cast<int>(std::ssize(GameStage::PackagedConfig().RoomCities)) - Between(0, 2);
  past.coins += Between(0, 3) * Between(0, 2'000'000);
  past.finishedMatches = Between(300, 3000);
  past.gains = Journal::Kept;  // the journal is full, so each new gain removes the oldest one
  for (const auto& item : GameStage::PackagedConfig().CollectionItems) {
    const auto type = static_cast<CollectionItemType>(item->ItemType);
    if ((type == CollectionItemType::Dice || type == CollectionItemType::Token) && Happens(0.5)) past.acquired.push_back(*item->Id);
  }
  if (!past.race) past.race = RaceOfThisWeek();
  return past;
}

void Monkey::HasPlayedHere(const PreparedPlayer& past) {
  device.Prepare(past);
  const auto player = past.ToModel();
  player->UserPublicId = PreferenceManager::GetUserPublicId();
  auditor.books.Open(*player);
}

void Monkey::HadFormerPhone(const PreparedPlayer& past) {
  if (troop.IsTeam() || troop.Has("family") || Happens(0.7)) stepsToSignIn = 60;
  if (troop.sharedAccounts.contains(formerName)) return;  // another player has taken the account already
  account_steps::Somebody former(troop.Backend(), *past.ToModel());
  former.Bind(provider == "Facebook" ? "facebook" : "google");
  const auto kept = troop.Backend().Player(former.id);
  auditor.books.Open(*kept);
  if (troop.Has("family")) troop.sharedAccounts.insert({formerName, *kept->UserPublicId});
}

// A race that the player last saw on its first day, when no opponent had many points yet.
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
  race->Terms = Clone(config);
  for (int rank = 1, own = Between(1, 12); rank <= config.MaximumOfBot + 1; rank++) {
    const auto row = std::make_shared<LeaderBoardPlayerDataModel>();
    row->PlayerName = "Runner " + std::to_string(row->Rank = rank);
    row->MaxPoint = config.MaxBotPoint - config.MaxBotPoint * rank / (2 * config.MaximumOfBot + 4);
    row->IsUser = rank == own;
    if (row->IsUser) row->Point = config.MaxBotPoint / rank;
    race->ListPlayers.push_back(row);
  }
  return race;
}

void Monkey::BeginLife() {
  startedAt = troop.Now();
  auditor.BeginLife();
  if (troop.Has("home")) Online::UseEmbedded();
  if (!userId.empty() && !troop.Has("home")) troop.DoFavours(userId);
  // On a backend inside the game's own process, there is no other player who could send an invitation.
  if (!troop.invitation.empty() && !troop.Has("home") && Happens(0.3)) LocalAttribution::OpenAppWith(troop.invitation);
  if (troop.Has("family") && Happens(0.5)) stepsToSignIn = 60;  // another device may have taken over the account
  if (troop.Has("crowd")) PreferenceManager::SetPlayerMode(PlayerModeType::FourPlayers);
  for (const Circumstance* one : troop.Present(Circumstance::Launch))
    if (Happens(0.4)) Meet(*one);
  device.engine.AddHook(FrameStep::Input, [this] { BeginFrame(); });
}

// By now, the changes of the last frame are on the disk.
void Monkey::BeginFrame() {
  troop.running = this;
  troop.Backend().rooms->isReachable = isOnline && !troop.IsServerAway();
  if (state != State::Playing || device.HasDied()) return;
  auditor.Look();
  NotePrice();
  NoteRoom();
  troop.LookBesides();
  if (!isGuided) return;
  if (IsNetworkBack()) SetOnline(true);
  if (troop.Now() < dueAt) return;
  NoteWhatIsShown(Sight());
  dueAt = troop.Now() + 1;
}

void Monkey::NoteRoom() {
  const LudoGameController* match = ShownMatch();
  const auto room = match && !match->IsOffline() ? match->CurrentRoom() : nullptr;
  const std::string before = std::exchange(waitingRoom, room && !room->GameStarted() ? room->Name() : "");
  if (room && room != silentRoom.lock()) isRoomSilent = false;
  companions = room ? room->GetRealPlayersCount() - 1 : 0;
  if (waitingRoom.empty() || waitingRoom == before) return;
  const RealtimePlayer* maker = room->FindPlayer(LudoNetworkGameRoom::FirstPlayerActorNumber);
  if (match->IsPlayWithFriends() && maker && maker->IsLocal()) troop.timesMade[waitingRoom]++;
  troop.SomebodyEnters(*this);
}

bool Monkey::HasDied() const { return device.HasDied(); }

bool Monkey::IsDue() const {
  return troop.Now() >= dueAt || device.HasDied() || (coming && troop.Now() >= comingAt) || IsNetworkBack() || HasDiskRoom();
}

// As soon as one of these is true, the device gets the network or the disk space back, even during a pause.
bool Monkey::IsNetworkBack() const { return !isOnline && troop.Now() >= offlineUntil; }

bool Monkey::HasDiskRoom() const { return isDiskFull && troop.Now() >= diskFullUntil; }

void Monkey::Act() {
  if (device.HasDied()) {
    troop.Trace(name, "has died at a write");
    auditor.Look();
    return End(true, OneOf({1, 5, 60}));
  }
  if (coming && troop.Now() >= comingAt) {
    const Circumstance& one = *std::exchange(coming, nullptr);
    if (state == State::Playing && !waitingRoom.empty()) Meet(one);
    return;
  }
  if (IsNetworkBack()) SetOnline(true);
  if (HasDiskRoom()) FillDisk(0);
  if (troop.Now() < dueAt) return;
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
  // Sometimes the next tap comes in the very next frame, like that of a bouncing finger.
  dueAt = troop.Now() + (Happens(0.1) ? 0 : 0.2 + Share());
  const Sight sight;
  NoteWhatIsShown(sight);
  WatchProgress(sight);
  ChooseErrand(sight);
  // Sometimes the monkey only waits, so that the auditor can check the lobby at rest. It does so more often while the auditor expects
  // something.
  constexpr double look = 4;
  if (place == Home && !IsEarnest() && Happens(auditor.HasDebts() ? 0.5 : 0.03)) {
    dueAt = troop.Now() + look;
    return;
  }
  if (!IsEarnest() && !hasWaited && HasMishap()) return;
  if (InputField::Edited() && Happens(IsEarnest() ? 0.2 : 0.8)) return TypeSomething();
  if (!MakeMischief(sight) && !StepTowardsSigningIn(sight) && !StepTowardsTeam(sight)) TouchSomething(sight);
}

// --- mishaps ---

bool Monkey::HasMishap() {
  const auto mishaps = troop.Present(Circumstance::Mishap);
  if (troop.Now() < nextMishap || mishaps.empty()) return false;
  // Mishaps often follow each other quickly.
  nextMishap = troop.Now() + (Happens(0.25) ? 8 : 2 * mishapInterval) * Share();
  Meet(*mishaps[chance() % mishaps.size()]);
  return true;
}

void Monkey::Meet(const Circumstance& circumstance) {
  troop.Trace(name, "meets \"" + std::string(circumstance.name) + "\"");
  met = &circumstance;
  metAt = troop.Now();
  circumstance.happen(*this, device);
}

void Monkey::MeetSoon(const Circumstance& circumstance, double seconds) {
  coming = &circumstance;
  comingAt = troop.Now() + seconds;
}

void Monkey::AwaitMatch(double seconds) {
  if (!isInServedMatch || state != State::Playing || !isOnline || isDiskFull || troop.Has("home") || troop.Has("family")) return;
  LookAway(seconds);
  backInMatchAt = dueAt;
}

std::string Monkey::LastMishap() const {
  return met ? std::string(met->name) + " " + std::to_string(std::lround(troop.Now() - metAt)) + " s ago" : "";
}

void Monkey::Pause(double seconds) {
  dueAt = troop.Now() + seconds;
  if (state != State::Playing) return;
  troop.Trace(name, "pauses for " + std::to_string(std::lround(seconds)) + " s");
  pausedAt = TimeOfNews();
  device.engine.SetSuspended(true);
  state = State::Paused;
}

void Monkey::LookAway(double seconds) { dueAt = ledOnAt = troop.Now() + seconds; }

void Monkey::End(bool isKilled, double secondsAway) {
  troop.Trace(name, isKilled ? "is killed" : "quits");
  if (state == State::Playing && !device.HasDied()) auditor.Look();
  device.End(isKilled ? GameStage::Ending::Killed : GameStage::Ending::Quit);
  state = State::Off;
  waitingRoom.clear();
  dragWay.clear();
  dueAt = troop.Now() + secondsAway;
}

void Monkey::FillDisk(double seconds) {
  device.SetDiskFull(isDiskFull = seconds > 0);
  diskFullUntil = troop.Now() + seconds;
}

void Monkey::LoseNetwork(double seconds) {
  if (!isOnline) return;
  SetOnline(false);
  offlineUntil = troop.Now() + seconds;
}

void Monkey::SetOnline(bool online) {
  troop.Trace(name, online ? "has the network again" : "loses the network");
  device.SetOnline(isOnline = online);
  if (online) return;
  LoseRooms();
  troop.Backend().chat->LoseConnection(PreferenceManager::GetUserPublicId());
}

void Monkey::LoseRooms() {
  const auto notice = static_cast<LocalRooms::Notice>(Between(0, 2));
  const LudoGameController* match = ShownMatch();
  silentRoom = match ? match->CurrentRoom() : nullptr;
  isRoomSilent = silentRoom.lock() && notice == LocalRooms::Notice::Nobody;
  troop.Backend().rooms->LoseConnection(PreferenceManager::GetUserPublicId(), notice);
}

void Monkey::LoseOneLine() {
  if (Happens(0.5))
    LoseRooms();
  else
    troop.Backend().chat->LoseConnection(PreferenceManager::GetUserPublicId());
}

void Monkey::ChangeScreen() {
  constexpr Vec2 screens[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}, {720, 1280}};
  Screen::Set(screens[chance() % std::size(screens)]);
}

void Monkey::DrawTests() {
  if (isDiskFull) return;  // the remote values are stored in a file
  using Tests = ABTestManager;
  device.SetAbValues({{Tests::SkipTutorialKey, Between(0, 2)},
                      {Tests::GameLoopingKey, Between(0, 2)},
                      {Tests::IsSimpleBoardKey, Happens(0.5)},
                      {Tests::HasZumvekModeBlockerKey, Happens(0.5)},
                      {Tests::HasPreDeployedTokensKey, Happens(0.5)},
                      {Tests::BannerAdsPositionKey, Happens(0.5)}});
}

void Monkey::UpdateApp() { PreferenceManager::SetAppVersion("0.9.9"); }

// --- error lines ---

// During a pause, answers wait. So what the game hears just after a pause may be as old as the pause's beginning.
double Monkey::TimeOfNews() const { return HasBeenAwake() ? troop.Now() : pausedAt; }

bool Monkey::HasBeenAwake() const {
  constexpr double check = 7;  // seconds for testing the connection; a request that failed before the pause is reported only after that
  return troop.Now() >= cameBackAt + check;
}

// Accepts only the exact messages that the fault causes. A refusal or any other exception is an error even during a fault.
bool Monkey::Explains(const std::string& line) const {
  if (device.HasDied()) return true;
  if (TimeOfNews() < offlineUntil + Troop::LongestWait && line.ends_with("There is no network")) return true;
  if (TimeOfNews() < diskFullUntil + Troop::LongestWait) {
    if (HasAny(line, {"disk is full", "can't write", "No space left"})) return true;
    // A backend on the phone uses the same disk, and may never have been able to store the player.
    if (troop.Has("home") && (line.ends_with("HTTP/1.1 507") || line.ends_with("HTTP/1.1 403"))) return true;
  }
  if (troop.Has("family") && HasAny(line, {"HTTP/1.1 440", "The answer names no player"})) return true;
  // A configuration that refers to something missing is the operator's fault, not the game's.
  if (troop.Has("content") && HasAny(line, {"can't use the board rewards"})) return true;
  return HasAny(line, troop.RecentSymptoms(TimeOfNews()));
}

bool Monkey::IsSaved() const { return !device.HasDied() && !isDiskFull && !CacheService::GetDbManager()->IsRefused(); }

bool Monkey::IsInTouch() const {
  const double since = troop.Now() - Troop::LongestWait;
  return isOnline && state == State::Playing && since > std::max({offlineUntil, cameBackAt, startedAt}) &&
         troop.RecentSymptoms(troop.Now()).empty();
}

bool Monkey::IsUndisturbed() const { return startedAt > std::max(offlineUntil, diskFullUntil) && troop.RecentSymptoms(startedAt).empty(); }

// --- progress ---

// Notes the price that the screen shows for the next match at the moment of the tap.
void Monkey::NotePrice() {
  if (isGuided) return NoteShownPrice();
  if (!std::exchange(hasTouched, false)) return;
  // The player needs up to three frames of a tenth of a second to see the effect of a tap. If a second tap elsewhere comes sooner, or a
  // finger bounces, the player hasn't read the price.
  constexpr double blink = 0.4;
  if (std::exchange(touchedBefore, touched) != touched) touchedElsewhereAt = touchedAt;
  touchedAt = troop.Now();
  const bool isBlind = touchedAt < touchedElsewhereAt + blink;
  constexpr std::pair<const char*, const char*> offers[] = {{"SelectModeView/Entry/Start", "SelectModeView/Fee"},
                                                            {"GameFinishDialog/PlayAgain", "GameFinishDialog/PlayAgain/Price"},
                                                            {"ChestRewardOpenDialog/PlayAgain", "ChestRewardOpenDialog/PlayAgain/Price"}};
  const SceneObject* hit = TapSearch::At(touched);
  bool isAnyShown = false;
  for (const auto& [button, price] : offers) {
    if (!device.IsShown(price)) continue;
    isAnyShown = true;
    const SceneObject* asking = device.Find(button);
    if (hit && (hit == asking || hit->IsChildOf(*asking))) auditor.matches.NotePrice(NumberIn(device.TextOf(price)));
  }
  if (isBlind && (isAnyShown || GameStage::IsInLobby())) auditor.matches.NotePrice(MatchAuditor::UnreadPrice);
  if (!isBlind && !isAnyShown && GameStage::IsInLobby()) auditor.matches.NotePrice(std::nullopt);
}

// Guided taps always hit the right button, so the shown price counts.
void Monkey::NoteShownPrice() {
  const DialogManager& dialogs = *DialogManager::Instance();
  const bool isAsked = GameStage::IsInLobby()
                           ? ViewManager::Instance()->Get<SelectModeView>() && ViewManager::Instance()->Get<SelectModeView>()->IsShowing()
                           : dialogs.Get<GameFinishDialog>() || dialogs.Get<ChestRewardOpenDialog>();
  if (!isAsked) return;
  for (const char* price : {"SelectModeView/Fee", "GameFinishDialog/PlayAgain/Price", "ChestRewardOpenDialog/PlayAgain/Price"})
    if (device.IsShown(price)) return auditor.matches.NotePrice(NumberIn(device.TextOf(price)));
}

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
  if (troop.Utc() < seenServedMatchAt + LongestWaitOfMatch && device.IsShown(LocalizationService::RoomNotFoundDescription))
    troop.Fail(name, "is told that a match is over which should have waited");
  if (backInMatchAt > 0 && troop.Now() >= std::exchange(backInMatchAt, 0) && device.IsShown("ProblemExplanationDialog/Panel"))
    troop.Fail(name, "has to find back to the match by a tap");
  isInRunningMatch = room && room->GameStarted() && !room->GameFinished() && match->OwnerPlayer() && match->OwnerPlayer()->Place < 0;
  isInServedMatch = isInRunningMatch && !match->IsOffline();
  if (isInServedMatch && !troop.Has("home") && !troop.Has("family")) seenServedMatchAt = troop.Utc();
  if (room && match->IsPlayWithFriends() && !room->GameStarted()) troop.roomCode = room->Name();

  // The game moves on when the match's table changes, or when the lobby lets the player start a match. Otherwise, only a place that the
  // player hasn't seen since then counts as progress.
  const size_t before = std::exchange(table, isInRunningMatch ? FingerprintOfTable(*room) : 0);
  const auto offersPlay = [](const Target& target) {
    return target.name.starts_with("LobbyMainView") && target.name.find("/Play") != std::string::npos && target.Reach();
  };
  const bool isHome = table != before || (place == Home && std::ranges::any_of(sight.targets, offersPlay));
  if (isHome) placesSinceHome.clear();
  // While the backend doesn't answer, the game has to wait, and isn't stuck.
  if (placesSinceHome.insert(place).second || troop.IsSilent()) ledOnAt = troop.Now();
  if (!IsEarnest()) earnestTries.clear();
  // A button that is shown only between long waits, such as the "Later" beside a "Retry", may not have been tried yet. The monkey then gets
  // more time.
  if (IsEarnest())
    for (const Target& target : sight.targets)
      if (!earnestTries.contains(target.name) && target.Reach()) earnestTries[target.name] = 0;
  const bool isAnyUntried = std::ranges::any_of(earnestTries, [](const auto& one) { return one.second == 0; });
  if (troop.Now() <= ledOnAt + StuckAfter + (isAnyUntried ? 60 : 0)) return;
  for (const Target& target : sight.targets)
    if (target.Reach()) troop.Trace(name, "has tried " + target.name + " " + std::to_string(earnestTries[target.name]) + " times");
  troop.Fail(name, "is stuck in " + place);
}

bool Monkey::IsEarnest() const { return troop.Now() > ledOnAt + EarnestAfter; }

}  // namespace ludo
