/*
 * Runs the whole game in a test, on one or more simulated devices that share a clock and a
 * backend. `World` holds what they share and switches the process to the life of one device at a
 * time. `Storage` stands between a device and its folder, and can play a full disk, a sudden death
 * or an empty battery. A life goes through `Launch` and `End`, and the folder carries its data
 * into the next one. `Frames` moves all devices on in turn, so waiting on one lets the others run
 * too.
 */
#include "support/game_stage.h"

#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <mutex>

#include "app/app_start.h"
#include "core/ui/dialog_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "lobby/main/game_lobby_controller.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "platform/base/random.h"
#include "platform/device/device.h"
#include "platform/loop/time.h"
#include "platform/outside/cloud.h"
#include "platform/record/record_json.h"
#include "platform/storage/disk.h"
#include "platform/storage/files.h"
#include "platform/ui/button.h"
#include "services/consent/consent_service.h"
#include "support/match_setup.h"
#include "support/test_backend.h"

namespace ludo {

struct GameStage::World {
  // The time that one round of frames on all devices takes. `ShareTime` divides it: with two
  // devices, each engine moves the clock on by 8333, so a second device doesn't make time run
  // twice as fast.
  int64_t frameMicros = 16'667;
  std::shared_ptr<VirtualClock> clock = std::make_shared<VirtualClock>();
  std::shared_ptr<TestBackend> backend;  // made when it is first needed
  // Not owned. Each stage adds itself when it is made and takes itself out when it ends.
  std::vector<GameStage*> devices;
  AppLife* running = nullptr;  // none: the first device's

  // `AppLife::Run` exchanges the state of that life with the first device's. So running the life that already runs leads back to the first
  // device.
  void RunIn(AppLife* life, const std::function<void()>& action) {
    if (life == running) return action();
    // Going from device A to device B, A's `Run` first leads back to the first device's state. The
    // inner call then finds nothing running and enters B through B's own `Run`. Going from A to
    // the first device, the inner call has already arrived and just runs the action.
    AppLife* const before = running;
    (before ? before : life)->Run([&] {
      running = before ? nullptr : life;
      RunIn(life, action);
    });
    // The exchange has been undone by now, so the caller's life is the current one again.
    running = before;
  }
  // Each engine moves the shared clock on in each of its frames.
  void ShareTime() { clock->SetFrameMicros(frameMicros / std::max<int64_t>(std::ssize(devices), 1)); }
};

// The disk of a device. The app's worker writes to it too.
struct GameStage::Storage {
  explicit Storage(std::filesystem::path folder) : folder(std::move(folder)) {}

  // A copy of the folder from the moment of the app's death. It replaces the folder after the app has ended.
  std::filesystem::path Remains() const { return folder.string() + ".remains"; }
  // Decides whether a write may reach the disk. After a death it still lets writes through: they
  // land in the folder, which `Bury` later replaces with the copy.
  bool Admits() {
    // With 3 to go, two writes pass and the copy is made right before the third. At 0 nothing is
    // counted, so the copy is made only once.
    if (writesToLive > 0 && --writesToLive == 0) {
      std::filesystem::copy(folder, Remains(), std::filesystem::copy_options::recursive);
      for (const auto& [log, content] : keptLogs) {
        // If SQLite has begun this log anew since, it has told the disk to keep the old content first.
        const std::filesystem::path left = Remains() / log;
        constexpr size_t header = 32;
        // The header of an SQLite log changes when the log is begun anew. An equal header
        // therefore means the same log, which falls back to its noted content and loses what was
        // appended since.
        if (ReadFile(left).value_or("").substr(0, header) == content.substr(0, header)) ReplaceFile(left, content);
      }
      isDead = true;
      // The frame still runs to its end, but a dead app can't send anything.
      if (Engine::Exists() && Engine::Get().IsMainThread()) Device::SetNetwork(Reachability::NotReachable);
    }
    // A full disk refuses the write, whether or not the device has died.
    return !isFull;
  }
  // SQLite appends to its logs, but only asks the disk to keep them when it empties them. The game's own database always asks for that.
  void NoteLogs() {
    keptLogs.clear();
    // The paths are kept relative to the folder, because the logs are later put back into the copy
    // and not into the folder itself.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
      if (entry.path().native().ends_with("-wal") && entry.path().filename() != "cache.db-wal")
        keptLogs[relative(entry.path(), folder)] = ReadFile(entry.path()).value_or("");
  }
  void Bury() {
    // Ends a countdown that hasn't run out, so that it can't strike in the next life.
    writesToLive = 0;
    keptLogs.clear();
    if (!isDead.exchange(false)) return;
    // The app must have ended before this, as its worker could otherwise still write into the
    // folder that is being replaced.
    std::filesystem::remove_all(folder);
    std::filesystem::rename(Remains(), folder);
  }

  const std::filesystem::path folder;
  std::atomic<bool> isFull = false, isDead = false;
  std::atomic<int> writesToLive = 0;
  std::map<std::filesystem::path, std::string> keptLogs;  // the databases' logs, saved when the battery is about to die

  // Calls `Admits` for each write of any device in this process. The file's path tells which device it is.
  static void Watch(const std::shared_ptr<Storage>& storage) {
    static std::mutex mutex;
    static std::vector<std::weak_ptr<Storage>> all;
    std::scoped_lock lock(mutex);
    // The list outlives single stages, so entries of ended ones are dropped here. Weak pointers
    // keep it from holding their storage alive.
    std::erase_if(all, [](const auto& one) { return one.expired(); });
    all.push_back(storage);
    // There is one watcher for the whole process, so each new device sets one that knows all
    // living devices. It works on its own copy of the list and needs no lock when a worker writes.
    Disk::SetWatcher([watched = all](const std::filesystem::path& file) {
      // The slash after the folder's name keeps the `.remains` copy beside it from matching. Files
      // outside all these folders may be written freely.
      for (const auto& one : watched)
        if (const auto storage = one.lock(); storage && file.native().starts_with(storage->folder.native() + "/")) return storage->Admits();
      return true;
    });
  }
};

namespace {

// In memory if possible, because the game waits for the disk at every save.
std::filesystem::path DataFolderPrefix(int process) {
  const std::filesystem::path memory = "/dev/shm";
  return (is_directory(memory) ? memory : std::filesystem::temp_directory_path()) / ("ludo-stage-" + std::to_string(process) + "-");
}

std::filesystem::path NewDataFolder() {
  // `mkdtemp` replaces the six X in place, so `name` holds the real path afterwards. The process
  // number in front lets `RemoveFoldersOf` find the folder later.
  std::string name = DataFolderPrefix(getpid()).string() + "XXXXXX";
  if (!mkdtemp(name.data())) throw StorageError("There is no room for a data folder: " + name);
  return name;
}

// Finds the player's entry for a collectible, or adds one that is unlocked and seen. The reference
// stays valid when the list grows, because the list holds shared pointers.
UserCollectionItemModel& EntryOf(UserDataModel& user, const ConfigDataModel& content, const std::string& itemId) {
  const auto item = FindFirst(content.CollectionItems, [&](const CollectionItemModel& one) { return one.Id == itemId; });
  if (!item) throw ArgumentError("There is no collectible " + itemId);
  const auto type = static_cast<CollectionItemType>(item->ItemType);
  // Every type other than keys, dice and tokens ends up among the emojis.
  auto& entries = type == CollectionItemType::Key     ? user.UserKeyDataModels
                  : type == CollectionItemType::Dice  ? user.UserDiceDataModels
                  : type == CollectionItemType::Token ? user.UserTokenDataModels
                                                      : user.UserEmojiDataModels;
  auto entry = FindFirst(entries, [&](const UserCollectionItemModel& one) { return one.CollectionItemDataId == itemId; });
  if (entry) return *entry;
  entries.push_back(entry = std::make_shared<UserCollectionItemModel>());
  entry->CollectionItemDataId = itemId;
  entry->State = static_cast<int>(CollectionItemState::Unlocked);
  entry->IsSeen = true;
  return *entry;
}

// Works on a clone, because the packaged configuration is shared by all tests of the process.
std::shared_ptr<UserDataModel> ModelOf(const PreparedPlayer& player, const ConfigDataModel& content) {
  auto user = Clone(*content.UserStartingDataModel);
  user->UserPublicId = NewGuid();
  user->PlayerName = player.name;
  user->Level = player.level;
  user->Exp = player.exp;
  const auto& levels = content.LevelUpDataModels;
  // `player.exp` counts within the level, but the model keeps the sum. Level 3 with 10 points
  // becomes 10 plus the points of levels 1 and 2. A level that the table lacks counts as much as
  // its last entry.
  for (int level = 1; level < player.level; level++) {
    const auto step = FindFirst(levels, [&](const LevelUpDataModel& one) { return one.Level == level; });
    user->Exp += (step ? step : levels->back())->Exp;
  }
  user->Coins = player.coins;
  user->Gems = player.gems;
  user->DailyGiftRemainingTime = player.secondsToDailyGift;
  user->UnlockedRooms = user->UnlockedRooms.Empty();
  // The number of cities must be at least 1, since the last one is read below, and `at` throws if
  // the configuration has fewer.
  for (int i = 0; i < player.cities; i++) user->UnlockedRooms.push_back(*content.RoomCities->at(static_cast<size_t>(i))->Id);
  user->LastUnlockedRoom = user->UnlockedRooms->back();
  user->UserAnalyticsDataModel = std::make_shared<UserAnalyticsDataModel>();
  user->UserAnalyticsDataModel->TotalMatches = player.finishedMatches;
  for (int gain = 0; gain < player.gains; gain++) user->Heard.push_back("old-" + std::to_string(gain));
  if (player.race) user->QuickLeaderBoardDataModels.push_back(player.race);
  for (const auto& [id, count] : player.items) EntryOf(*user, content, id).Count = count;
  // Comes after the counts, so an item that has both a count and an owner ends up acquired and not
  // just unlocked.
  for (const std::string& id : player.acquired) EntryOf(*user, content, id).State = static_cast<int>(CollectionItemState::Acquired);
  for (const std::string& id : player.equipped) {
    UserCollectionItemModel& chosen = EntryOf(*user, content, id);
    chosen.State = static_cast<int>(CollectionItemState::Acquired);
    // Walks through the whole list, so that equipping one item also takes off whatever the
    // starting data had equipped. Ids that don't start with "dice" are taken for tokens.
    for (const auto& entry : id.starts_with("dice") ? user->UserDiceDataModels : user->UserTokenDataModels)
      entry->Equipped = entry.get() == &chosen;
  }
  return user;
}

}  // namespace

std::shared_ptr<UserDataModel> PreparedPlayer::ToModel() const { return ModelOf(*this, GameStage::PackagedConfig()); }

GameStage::GameStage(Vec2 screenSize) : GameStage(std::make_shared<World>(), nullptr, screenSize) {}

// Devices are counted before this one is added, so the first has the base seed 0 and the second
// 1000. That way they don't draw the same random numbers.
GameStage::GameStage(std::shared_ptr<World> world, AppLife* life, Vec2 screenSize)
    : AppTest(screenSize, world->clock), world(world), life(life), folder(NewDataFolder()), seed(1000 * world->devices.size()) {
  storage = std::make_shared<Storage>(folder);
  Storage::Watch(storage);
  Device::SetDataFolder(folder);
  world->devices.push_back(this);
  world->ShareTime();
}

GameStage::~GameStage() {
  NewLife();  // the app writes to its folder until it has ended
  // If the app has died, this moves the copy to the folder's place, so that the next line deletes
  // it as well.
  storage->Bury();
  std::filesystem::remove_all(folder);
  std::erase(world->devices, this);
  world->ShareTime();
}

void GameStage::RemoveFoldersOf(int process) {
  // The prefix ends with a dash, so process 12 doesn't match the folders of process 123.
  const std::filesystem::path prefix = DataFolderPrefix(process);
  for (const auto& entry : std::filesystem::directory_iterator(prefix.parent_path()))
    if (entry.path().string().starts_with(prefix.string())) std::filesystem::remove_all(entry.path());
}

// Gives each device one frame per round, in the order in which they were made. `Admits` cuts the
// network only from the main thread, so a death on the worker's thread takes the network away
// here, before the next frame.
void GameStage::Frames(int count) {
  while (count-- > 0)
    for (GameStage* device : world->devices)
      world->RunIn(device->life, [device] {
        // A dead app can't send anything.
        if (device->HasDied() && Device::Network() != Reachability::NotReachable) Device::SetNetwork(Reachability::NotReachable);
        // The clock is shared, so a device's wrong date may last only for its own frame. With an
        // error of 5 seconds, the clock and the backend's `dateError` both go up by 5 seconds and
        // come back down afterwards. The worker has finished by then, so it sees the shifted date
        // too.
        const auto shiftDate = [&](int64_t micros) {
          if (micros == 0) return;
          device->clock->SetUtc(device->clock->Utc() + micros);
          device->Backend().dateError += micros;
        };
        shiftDate(device->dateError);
        device->engine.RunFrame();
        device->engine.WaitForWorker();  // otherwise the machine's speed would decide when other devices see the result
        shiftDate(-device->dateError);
      });
}

void GameStage::StartInLobby(const PreparedPlayer& player) {
  Prepare(player);
  Start();
  if (!IsInLobby()) ADD_FAILURE() << "the game starts in \"" << Scenes::ActiveName() << "\"";
  Wait(1);
}

void GameStage::Start() {
  Launch();
  WaitForFirstScreen();
}

const ConfigDataModel& GameStage::PackagedConfig() {
  static const std::shared_ptr<const ConfigDataModel> content = ReadConfigDocument();
  return *content;
}

// Writes straight into the device's cache and preferences, so it belongs before `Launch`, which
// starts the app that reads them.
void GameStage::Prepare(const PreparedPlayer& player) {
  const auto user = player.ToModel();
  CacheService::SaveUserData(user, true);
  PreferenceManager::SaveUserPublicId(*user->UserPublicId);
  PreferenceManager::SetAppVersion(Device::AppVersion());
  PreferenceManager::SetFirstAppLaunchTime(PreferenceManager::GetFirstAppLaunchTime());
  PreferenceManager::SetPlayedMatchesCount(player.finishedMatches);
  // "accra" is stored as "city_accra". Without a city, the room's full id is taken from the model.
  PreferenceManager::Store().SetText("preference_room", player.city.empty() ? *user->LastUnlockedRoom : "city_" + player.city);
  if (player.hasChosenName) PreferenceManager::SetUserInfoChanged();
  if (player.hasWon) PreferenceManager::SetUserHasEverWonGame();
  if (player.isTutorialPassed) {
    PreferenceManager::SetTutorialPassed();
    PreferenceManager::SetIsFirstTimeInTutorial();
    PreferenceManager::SetSkipTutorialQuestionAnswered();
  } else {
    PreferenceManager::SetFirstFullSession();
  }
  LocalConsentService::Remember(true);
  if (!player.abValues.empty()) SetAbValues(player.abValues);
  SetOnline(player.isOnline);
  // Added to the device's own base, so with the default of 1 the first device gets 1 and the
  // second 1001.
  seed += player.seed;
}

void GameStage::Launch() {
  // The seed moves on with each launch: every life draws other numbers, yet the whole test can be
  // repeated exactly.
  Random::Seed(seed++);
  Backend().Connect(hasOwnRooms);
  // A death cuts the network without touching `isOnline`, so this brings back what the test last
  // chose.
  SetOnline(isOnline);
  if (onEveryLife) onEveryLife();
  StartApp();
}

bool GameStage::WaitForFirstScreen(double limit) {
  auto hasArrived = [this] {
    // The check itself accepts the consent form when that comes up, so that the wait can go on to
    // the lobby or a match.
    if (Scenes::ActiveName() == "Consent" && IsShown("ConsentForm/Accept")) Get<Button>("ConsentForm/Accept").Click();
    return IsInLobby() || Scenes::ActiveName() == "Ludo";
  };
  return WaitUntil(hasArrived, limit, "the lobby or a match");
}

void GameStage::End(Ending ending, double secondsAway) {
  if (!HasDied()) CacheService::SaveNow();  // also saves what the test has changed since the last frame
  // An app that has died can't be quit in an orderly way any more, so it is killed whatever ending
  // was asked for.
  if (ending == Ending::Killed || HasDied()) engine.Kill();
  NewLife();
  // Only now has the app ended, so the folder can be exchanged for the state at the moment of
  // death.
  storage->Bury();
  clock->Advance(static_cast<int64_t>(secondsAway * 1e6));
  NewLife();  // a new engine, because the last one would notice the time that has passed
  // The device's settings belong to a life, so the new one has to be pointed to the folder again.
  Device::SetDataFolder(folder);
}

void GameStage::Restart(double secondsAway) {
  End(Ending::Quit, secondsAway);
  Start();
}

void GameStage::Kill(double secondsAway) {
  End(Ending::Killed, secondsAway);
  Start();
}

TestBackend& GameStage::Backend() {
  // Made on first use, so a test that sets its own backend before that never gets the standard
  // one.
  if (!world->backend) UseBackend(std::make_shared<TestBackend>());
  return *world->backend;
}

void GameStage::UseBackend(std::shared_ptr<TestBackend> backend) { world->backend = std::move(backend); }

void GameStage::SetOnline(bool online) {
  isOnline = online;
  Device::SetNetwork(online ? Reachability::ReachableViaLocalAreaNetwork : Reachability::NotReachable);
}

void GameStage::SetDiskFull(bool isFull) { storage->isFull = isFull; }

void GameStage::DieBeforeWrite(int number) { storage->writesToLive = number; }

void GameStage::LosePowerBeforeWrite(int number) {
  // The logs must be noted before the countdown begins, as everything appended after this point
  // counts as lost.
  storage->NoteLogs();
  DieBeforeWrite(number);
}

bool GameStage::HasDied() const { return storage->isDead; }

void GameStage::SetFramesPerSecond(int rate) {
  // Whole microseconds: 30 frames per second give 33'333. The rate must not be zero.
  world->frameMicros = 1'000'000 / rate;
  world->ShareTime();
}

void GameStage::SetAbValues(const std::map<std::string, Scalar>& values) {
  OrderedMap<std::string, Scalar> table;
  for (const auto& [key, value] : values) table[key] = value;
  ReplaceFile(folder / LocalRemoteConfig::FileName, WriteJson(table));
}

void GameStage::StartMatch() { StartMatch(MatchSetup()); }

void GameStage::StartMatch(const MatchSetup& match) {
  DataManager& data = *DataManager::Instance();
  const auto gameMode = FindFirst(Config().gameModesData, [&](const GameModeData& mode) { return mode.displayName == match.gameMode; });
  if (!gameMode) throw ArgumentError("There is no game mode " + match.gameMode);
  // Any number other than 2 is set up in the mode for four players.
  const PlayerModeType players = match.playersCount == 2 ? PlayerModeType::TwoPlayer : PlayerModeType::FourPlayers;
  const auto stake = data.GetFeeMultiplierData(players, gameMode->id)->at(0);
  // Seeds anew for the match, so its random numbers don't depend on how many the lobby has drawn
  // before.
  Random::Seed(match.seed);
  const EGameType gameType = match.gameType.value_or(EGameType::MultiplayerLocal);
  DataManager::Instance()->userData->SetPlaySetupWithMultiplier(gameType, match.playersCount, players, gameMode->id, stake->id, "", false);
  data.SetUpGameStartData(gameType, match.playersCount, gameMode, data.GetPlayerModeData(players), stake,
                          std::make_shared<MultiplayerMatchStartData>(false, ""));
  Scenes::Load("Ludo");
  Frames();
}

void GameStage::ComeBackFromMatch(const MatchPrize& prize) {
  // Leaves the lobby first, because an open lobby would react to the prize at once.
  Scenes::Register("Away", [](SceneObject&) {});
  Scenes::Load("Away");
  Frames();
  DataManager& data = *DataManager::Instance();
  DataList<RewardData> rewards;
  // Amounts of zero are left out, so they don't become empty rewards.
  auto add = [&](const auto& what, int amount) {
    if (amount != 0) rewards.emplace_back(std::make_shared<RewardData>())->Init(what, amount);
  };
  add(RewardType::Coin, prize.coins);
  add(RewardType::Gem, prize.gems);
  add(RewardType::Exp, prize.exp);
  add(RewardType::EventCurrency, prize.racePoints);
  for (const auto& [id, count] : prize.items) {
    const auto item = FindConfiguredItem(id);
    if (!item) throw ArgumentError("There is no collectible " + id);
    add(item, count);
  }
  DataManager::Instance()->userData->IncreaseTotalMatchesCount();
  DataManager::Instance()->userData->IncreasePlayedMatchesCount();
  PreferenceManager::SetUserHasEverWonGame();
  // Each prize gets a name of its own, so that two prizes in one test aren't confused. It is
  // credited and laid out for show before the lobby loads, which then finds it there.
  data.Receive("prize-" + NewGuid(), rewards);
  data.StoreRewardsToShowInLobby(rewards);
  Scenes::Load("MainScreen");
  Frames();
}

bool GameStage::IsIdle() {
  return !DialogManager::Instance()->IsAnyDialogOpen() && GameLobbyController::Instance()->canvasGroup->takesTaps;
}

void GameStage::TapThrough(const std::function<bool()>& stop) {
  // `nextTap` starts at the present moment, so a dialog that is already open gets its first tap
  // without delay.
  double idleSince = Time::UnscaledNow(), nextTap = idleSince;
  for (const double begin = idleSince; Time::UnscaledNow() < idleSince + 2 && !stop(); Frames()) {
    ASSERT_LT(Time::UnscaledNow(), begin + 90) << "the lobby never comes to rest";
    if (IsIdle()) continue;
    // Moves along while the lobby is busy, so the loop ends only after two idle seconds in a row.
    // A tap at 10.0 seconds puts the next one at 10.33 or later.
    idleSince = Time::UnscaledNow();
    if (idleSince < nextTap) continue;
    nextTap = idleSince + 1.0 / 3;
    // This dialog goes on only by its own button here, while other dialogs get a tap near the left
    // edge of the screen.
    if (IsShown("ChestRewardOpenDialog/ContinueCTA"))
      Tap("ChestRewardOpenDialog/ContinueCTA");
    else if (DialogManager::Instance()->IsAnyDialogOpen())
      TapAt({12, 900});
  }
}

int GameStage::CountOf(const std::string& itemId) {
  const auto item = FindConfiguredItem(itemId);
  if (!item) throw ArgumentError("There is no collectible " + itemId);
  return DataManager::Instance()->userData->GetUserCollectionItem(*item)->Count();
}

bool GameStage::IsInLobby() { return Scenes::ActiveName() == "MainScreen"; }

OtherDevice::OtherDevice(GameStage& first) {
  // The stage has to be built inside its own life, so that its engine and data folder don't take
  // the place of the first device's. The constructor is private, which rules out `make_unique`.
  first.world->RunIn(&life, [&] { stage.reset(new GameStage(first.world, &life, {1080, 1920})); });
}

OtherDevice::~OtherDevice() {
  // Keeps the world alive: `RunIn` is still at work in it when the stage, which holds a pointer to
  // it too, is destroyed.
  const auto world = stage->world;
  world->RunIn(&life, [this] { stage.reset(); });
}

void OtherDevice::Do(const std::function<void(GameStage&)>& action) {
  stage->world->RunIn(&life, [&] { action(*stage); });
}

}  // namespace ludo
