#include "support/monkey/monkey.h"

#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/device/device.h"
#include "platform/device/screen.h"
#include "platform/ui/input_field.h"
#include "services/ab_tests/ab_test_manager.h"
#include "support/account_steps.h"
#include "support/monkey/troop.h"
#include "support/test_backend.h"

namespace ludo {

// Targets whose names hold one of the words are preferred.
struct Monkey::Errand {
  const char* name;
  int frequency;
  std::vector<const char*> words;
};

namespace {

constexpr double EarnestAfter = 25, StuckAfter = EarnestAfter + 60;

// What leads on in a match and its dialogs, what leads back to the lobby, and what throws a match or a player away.
const std::vector<const char*> WaysOn = {"Token",   "Hand",     "/Tray",    "/Choice",         "/Continue",
                                         "/Accept", "Tutorial", "TakeOver", "/CollectAdReward"};
const std::vector<const char*> WaysBack = {"Close", "/Ok", "/HomeTab", "Cancel", "/Select", "/Button", "/Back"};
const std::vector<const char*> WaysOut = {"/Exit", "InfoDialog/Buttons/Cancel"};

// They stand in the lobby, but the shop sells no chests, the navigation bar has no tab for the profile, and cities open without a dialog.
const std::set<std::string> NeverOpened = {"ShopItemPreview", "PurchasePreview", "ChestDialog", "PlayerProfileView", "RoomUnlockDialog"};

bool HasAny(const std::string& text, const std::vector<const char*>& words) {
  return std::ranges::any_of(words, [&](const char* word) { return text.find(word) != std::string::npos; });
}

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

Monkey::Monkey(Troop& troop, uint64_t seed) : troop(troop), seed(seed), name(std::to_string(seed)), chance(seed), auditor(troop, name) {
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
  if (troop.IsClub() || Happens(0.2)) PrepareVeteran(device);
  if (Happens(0.3)) {
    using Tests = ABTestManager;
    device.SetAbValues({{Tests::SkipTutorialKey, Between(0, 2)},
                        {Tests::GameLoopingKey, Between(0, 2)},
                        {Tests::IsSimpleBoardKey, Happens(0.5)},
                        {Tests::HasZumvekModeBlockerKey, Happens(0.5)},
                        {Tests::HasPreDeployedTokensKey, Happens(0.5)},
                        {Tests::BannerAdsPositionKey, Happens(0.5)}});
  }
  PrepareAccounts();
  if (Happens(0.1)) SetOnline(device, false);
}

void Monkey::PrepareVeteran(GameStage& device) {
  PreparedPlayer veteran{.name = "Monkey" + std::to_string(seed % 1000), .level = Between(3, 25), .cities = Between(1, 10), .seed = 0};
  veteran.coins = Between(0, 3) * Between(0, 20000);
  veteran.gems = Between(0, 2) * Between(0, 300);
  if (troop.IsClub()) veteran.city = "lagos", veteran.coins += 5000;
  veteran.finishedMatches = Between(3, 40);
  for (const auto& item : GameStage::PackagedConfig().CollectionItems)
    if (item->ItemType != static_cast<int>(CollectionItemType::Emoji) && Happens(0.3)) veteran.items[*item->Id] = Between(1, 12);
  const auto& cities = GameStage::PackagedConfig().RoomCities.Get();
  if (!troop.IsClub() && veteran.cities < std::ssize(cities) && Happens(0.7))
    for (const auto& key : cities[static_cast<size_t>(veteran.cities)]->UnlockKeys) veteran.items[*key->KeyId] = key->Count - Happens(0.3);
  device.Prepare(veteran);
  auditor.OpenAccount(*CacheService::GetUserDataModel(false));
}

// One that the player had on a former phone.
void Monkey::PrepareAccounts() {
  if (!Happens(0.3)) return;
  account_steps::Somebody former(troop.Backend(), "Former" + name, 1);
  former.Bind(Happens(0.5) ? "facebook" : "google");
  auditor.OpenAccount(*troop.Backend().Player(former.id));
}

void Monkey::BeginLife(GameStage& device) {
  auditor.BeginLife();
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
    if (state == State::Paused)
      device.engine.SetSuspended(false);
    else
      device.Launch();
    state = State::Playing;
    ledOnAt = cameBackAt = troop.Now();
    return;
  }
  if (!dragWay.empty()) {
    (dragWay.size() > 1 ? Input::FeedMove : Input::FeedRelease)(dragWay.front());
    return dragWay.pop_front();
  }
  // Now and then in the very next frame, as a finger that bounces.
  dueAt = troop.Now() + (Happens(0.1) ? 0 : 0.2 + Share());
  const Sight sight;
  WatchProgress(sight);
  ChooseErrand(sight);
  if (!IsEarnest() && !hasWaited && HasMishap(device)) return;
  if (InputField::Edited() && Happens(0.8)) return TypeSomething();
  if (!MakeMischief(sight)) TouchSomething(sight);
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

bool Monkey::Explains(const std::string& line) const {
  constexpr double longestWait = 65;  // for an answer, with all attempts
  static const std::vector<const char*> ofRequests = {"http://", "Async : ", "[AssetManagementService]", "[Localization]", "no JSON"};
  const bool hasFault = !troop.IsCalmFor(longestWait) || troop.Now() < offlineUntil + longestWait;
  if (!line.starts_with("FailedJoinRoom")) return hasFault && HasAny(line, ofRequests);
  // A code that was made up, or a room that has gone on without the player.
  return (ShownMatch() && ShownMatch()->IsPlayWithFriends()) || troop.Now() < std::max(cameBackAt, offlineUntil) + 2 * longestWait;
}

// --- whether anything leads on ---

void Monkey::WatchProgress(const Sight& sight) {
  for (const auto& [screen, isOpen] : sight.screens)
    if (isOpen || !NeverOpened.contains(screen)) troop.screens[screen] |= isOpen;
  if (std::exchange(place, sight.place) != sight.place) troop.Trace(name, "sees " + place);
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
  if (troop.Now() > ledOnAt + StuckAfter) troop.Fail(name, "is stuck in " + place);
}

bool Monkey::IsEarnest() const { return troop.Now() > ledOnAt + EarnestAfter; }

// --- fingers ---

void Monkey::ChooseErrand(const Sight& sight) {
  static const Errand errands[] = {
      {"play", 5, {"/Play", "/Start", "/Join", "/Claim", "/Ok"}},
      {"meet", 2, {"Safe/Play", "/Start", "/Ok", "/HomeTab"}},
      {"host", 1, {"FriendsAndLocal", "/Create", "/Start"}},
      {"join", 2, {"FriendsAndLocal", "/Join", "/RoomCode"}},
      {"shop", 2, {"ShopTab", "ShopView", "Preview", "StoreSheet", "/AdIcon"}},
      {"log in", 1, {"/Settings", "/LogIn", "LoginSheet", "ProfileConflictDialog", "/Ok"}},
      {"friends", 1, {"FriendsTab", "SocialFriendsView"}},
      {"collect", 1, {"Collection"}},
      {"roam", 3, {}},
  };
  const bool isOnlyPassing = errand && sight.place.starts_with("Ludo") && !errand->words.empty();
  if (!sight.place.ends_with("SelectModeView")) hasWaited = false;
  if (errand && (hasWaited || troop.Now() < errandEnds || (isOnlyPassing && Happens(0.99)))) return;
  do errand = &errands[chance() % std::size(errands)];
  while (Between(1, 5) > errand->frequency);
  if (troop.IsClub() && Happens(0.7)) errand = &errands[1];
  errandEnds = troop.Now() + Between(15, 60);
  troop.Trace(name, std::string("wants to ") + errand->name);
  if (errand->name == std::string_view("friends") && GameStage::IsInLobby()) troop.DoFavours(GameStage::User());
}

Vec2 Monkey::AnyPoint() { return Screen::Size() * Vec2{static_cast<float>(Share()), static_cast<float>(Share())}; }

bool Monkey::MakeMischief(const Sight& sight) {
  // Some screens want a tap anywhere.
  const double rate = IsEarnest() || !isInRunningMatch ? 0.2 : errand->words.empty() ? 0.15 : 0.03;
  if (!Happens(sight.targets.empty() ? 0.5 : rate)) return false;
  const int lot = Between(0, 9);
  if (lot < 2 && !(IsEarnest() && isInRunningMatch)) {
    troop.Trace(name, "presses Back");
    Input::FeedKey(Key::Escape);
  } else if (lot < 3) {
    Drag(AnyPoint(), "anywhere");
  } else {
    Tap(AnyPoint(), "anywhere");
  }
  return true;
}

void Monkey::TypeSomething() {
  static const std::string oddities[] = {"",      " ",  "Zoë",  "<b>x</color>", "{0}%s\\",
                                         "مرحبا", "😀😀", "';--", "0000000",      std::string(300, 'W')};
  const SceneObject& field = InputField::Edited()->Object();
  std::string text = oddities[chance() % std::size(oddities)];
  if (Happens(0.8)) {
    if (field.Name() == "RoomCode") text = troop.roomCode;
    if (field.Name() == "Name") text = (Happens(0.5) ? "Former" : "Monkey") + name;
    if (field.Name() == "Phrase") text = account_steps::Phrase;
    InputField::Edited()->SelectText(0, InputField::Edited()->Text().size());
  } else {
    Input::FeedKey(static_cast<Key>(Between(static_cast<int>(Key::Backspace), static_cast<int>(Key::Paste))));
  }
  troop.Trace(name, "types \"" + text.substr(0, 20) + "\"");
  Input::FeedText(text);
  if (Happens(0.7)) Input::FeedKey(Key::Enter);
}

double Monkey::AppealOf(const Target& target) const {
  if (target.name.find("Cheat") != std::string::npos) return 0;
  const auto known = touches.find(target.name);
  const double novelty = 1 + 4.0 / (1 + (known == touches.end() ? 0 : known->second));
  if (isInRunningMatch && HasAny(target.name, WaysOut)) return IsEarnest() ? 0 : errand->words.empty() ? 0.3 : 0.02;
  // They meet only with the same choices.
  if (troop.IsClub() && !IsEarnest() && target.name.starts_with("SelectModeView") && !HasAny(target.name, {"/Start", "Stakes", "/Close"}))
    return 0;
  if (HasAny(target.name, WaysOn)) return 100;
  if (IsEarnest()) return HasAny(target.name, WaysBack) ? 30 : novelty;
  if (HasAny(target.name, errand->words)) return 30 * novelty;
  return HasAny(target.name, WaysBack) && !errand->words.empty() ? 10 : novelty;
}

void Monkey::TouchSomething(const Sight& sight) {
  std::vector<double> appeals;
  for (const Target& target : sight.targets) appeals.push_back(AppealOf(target));
  // In a match people mostly wait for their turn.
  const double idleness =
      isInRunningMatch && !IsEarnest() && !DialogManager::Instance()->IsAnyDialogOpen() && !errand->words.empty() ? 60 : 0;
  for (double sum; (sum = std::accumulate(appeals.begin(), appeals.end(), 0.0)) > 0;) {
    double lot = Share() * (sum + idleness);
    size_t i = 0;
    while (i < appeals.size() && (lot -= appeals[i]) >= 0) i++;
    if (i == appeals.size()) return;
    const Target& target = sight.targets[i];
    const std::optional<Vec2> point = target.Reach();
    appeals[i] = 0;
    if (!point) continue;
    if (troop.IsClub() && target.name.starts_with("SelectModeView") && target.name.ends_with("/Start") && WaitsForCompany()) return;
    touches[target.name]++;
    return target.isDraggable ? Drag(*point, target.name) : Tap(*point, target.name);
  }
}

bool Monkey::WaitsForCompany() {
  constexpr double patience = 120;
  if (troop.waiting != this && troop.Now() < troop.meetingTime) {
    troop.waiting->dueAt = troop.meetingTime = troop.Now();
    return false;
  }
  if (std::exchange(hasWaited, false)) return false;
  troop.waiting = this;
  ledOnAt = dueAt = troop.meetingTime = troop.Now() + patience;
  return hasWaited = true;
}

void Monkey::Tap(Vec2 point, const std::string& what) {
  troop.Trace(name, "taps " + what + " at " + std::to_string(std::lround(point.x)) + "," + std::to_string(std::lround(point.y)));
  Input::FeedPress(point);
  Input::FeedRelease(point);
}

void Monkey::Drag(Vec2 from, const std::string& what) {
  troop.Trace(name, "drags " + what);
  Input::FeedPress(from);
  const Vec2 to = AnyPoint();
  for (int step = 1, steps = Between(2, 6); step <= steps; step++)
    dragWay.push_back(from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps)));
  dueAt = troop.Now();
}

}  // namespace ludo
