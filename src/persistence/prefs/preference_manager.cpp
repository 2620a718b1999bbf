/*
 * Keeps all values in one store in memory and moves them between it, the database and a JSON copy
 * file. The first call of Store opens the database, which leads to ReadFrom; if either fails,
 * ReadCopy fills the store from the file. Setters change only the store. WriteTo later hands the
 * collected changes to the database, and KeepCopy rewrites the file. Match states and bot
 * reactions are held as compressed JSON.
 */
#include "persistence/prefs/preference_manager.h"

#include <charconv>
#include <filesystem>

#include "core/localisation/format_text.h"
#include "core/util/string_extension.h"
#include "core/util/time_stamp.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/records/rooms.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/app_static.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/device/device.h"
#include "platform/loop/engine.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {

namespace {

struct Prefs {
  Preferences store;
  // isBegun lets Store try to open the database only once. isRead is set by ReadFrom and tells a
  // first opening from a later one; KeepCopy also waits for it.
  bool isBegun = false, isRead = false;
  // The text last read from the copy file or queued for it, by which KeepCopy skips needless
  // writes.
  std::string copyOnDisk;
};
AppStatic<Prefs> prefs;

// The file with a copy of the short values. If the database is lost, the app still finds here the player's ids and what the first screens
// need.
std::string CopyFile() { return Device::DataFolder() + "/preferences.json"; }

void ReadCopy() {
  const std::string file = CopyFile();
  prefs->copyOnDisk = ReadFile(file).value_or("");
  if (prefs->copyOnDisk.empty()) return;
  try {
    prefs->store.ReadFrom(prefs->copyOnDisk);
  } catch (const DataError& error) {
    // With an error code the rename doesn't throw, so the app goes on even if it fails. Moving the
    // file away keeps the next KeepCopy from overwriting it.
    std::error_code ignored;
    std::filesystem::rename(file, file + ".damaged", ignored);
    Log::Warning("The preferences were damaged and start anew; the old file is now " + file + ".damaged. " + error.what());
  }
}

}  // namespace

Preferences& PreferenceManager::Store() {
  // The flag is set before the database is opened, because opening it can lead back here; a nested
  // call then returns the store at once instead of opening it again.
  if (std::exchange(prefs->isBegun, true) || Device::DataFolder().empty()) return prefs->store;
  try {
    CacheService::GetDbManager();  // opening the database also reads the preferences
  } catch (const std::exception& error) {
    // The app needs some preferences before the database can be opened. Until then they come from the copy.
    Log::Warning(std::string("The preferences can't be read yet: ") + error.what());
    ReadCopy();
  }
  return prefs->store;
}

void PreferenceManager::ReadFrom(DbManager& database) {
  prefs->isBegun = true;
  // A later opening reads into a temporary object, just to learn whether the database holds
  // values. The store stays as it is, since it may be newer than the disk.
  if (std::exchange(prefs->isRead, true)) {
    // After a restart of the app, the database is opened again. If it was damaged, a new and empty one has taken its place, and all values
    // must be written to it.
    if (!Preferences().ReadFrom(database)) prefs->store.ChangeAll();
  } else if (!prefs->store.ReadFrom(database)) {
    ReadCopy();
    // Marking all values as changed makes the next WriteTo carry those of the copy into the
    // database.
    prefs->store.ChangeAll();
  }
}

void PreferenceManager::WriteTo(DbManager& database) {
  const Preferences::Changes changes = prefs->store.TakeChanges();
  if (changes.empty()) return;
  database.Write([&database, changes] { Preferences::Write(database, changes); });
  if (changes.Contains(PreferenceUserId) || changes.Contains(PreferenceUserPublicId)) KeepCopy();
}

void PreferenceManager::KeepCopy() {
  std::string text = prefs->store.ShortValues();
  // Before the database has been read, the store may hold only part of the values, and writing
  // them would replace a fuller copy.
  if (!prefs->isRead || text == prefs->copyOnDisk || Device::DataFolder().empty()) return;
  prefs->copyOnDisk = text;
  // Path and text are captured by value, so the job doesn't depend on prefs, which can change
  // before it runs.
  Engine::Get().QueueWork([file = CopyFile(), text = std::move(text)] {
    try {
      ReplaceFile(file, text);
    } catch (const std::filesystem::filesystem_error& error) {
      Log::Warning(std::string("The preferences have no copy: ") + error.what());
    }
  });
}

std::optional<double> PreferenceManager::GetNumber(Key key) {
  const std::string text = Store().GetText(key);
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number: "12.5" gives 12.5, while "12s" stops before the end and an
  // empty text is an error, so both give none.
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::string PreferenceManager::GetUserPublicId() {
  return Store().GetText(PreferenceUserPublicId).empty() ? GetUserId() : Store().GetText(PreferenceUserPublicId);
}

void PreferenceManager::ChangePlayer(const std::string& userId, std::string city) {
  constexpr Key ofFormerPlayer[] = {PreferenceGameType,
                                    PreferenceMultiplayerMatchPlayersCount,
                                    PreferenceMultiplayerMatchJoinType,
                                    PreferenceMultiplayerMatchRoomName,
                                    PreferenceGameMode,
                                    PreferencePlayerMode,
                                    PreferenceFeeMultiplier,
                                    PreferenceStaticBotsCount,
                                    PlayedMatchesCount,
                                    PlayedMatchesWithFriendsCount,
                                    PlayedMatchesWithBotsCount,
                                    PreferenceLastPlayWithFriendsRoomName,
                                    BotDiceWeightModifier,
                                    TurnNumber,
                                    ReferralFriends};
  // Deleted keys fall back to their getters' defaults, for example 2 for the players count. A new
  // key whose value belongs to the player must join the list above.
  for (const Key key : ofFormerPlayer) Store().Delete(key);
  Save(PreferenceRoom, std::move(city));
  SaveUserId(userId);
  // Until another public id is saved, the backend id replaces the former player's, which
  // GetUserPublicId would otherwise still return.
  SaveUserPublicId(userId);
}

int64_t PreferenceManager::GetFirstAppLaunchTime() {
  const std::optional<double> time = GetNumber(FirstAppLaunch);
  // The fallback isn't stored, so without a saved time each call gives the then present second.
  return time ? static_cast<int64_t>(*time) : TimeStamp::Second();
}

void PreferenceManager::SetRoom() {
  const std::shared_ptr<RoomData>& room = GameData::CurrentRoom();
  Save(PreferenceRoom, room ? room->id : "");
}

void PreferenceManager::SetLastPlaySetup(EGameType gameType, int multiplayerMatchPlayersCount, bool multiplayerMatchIsJoining,
                                         std::string multiplayerMatchRoomName, std::string selectedGameModeId,
                                         std::string selectedFeeMultiplierId, PlayerModeType selectedPlayerModeType) {
  SetGameType(gameType);
  SetMultiplayerMatchPlayersCount(multiplayerMatchPlayersCount);
  SetMultiplayerMatchJoinType(multiplayerMatchIsJoining);
  SetMultiplayerMatchRoomName(std::move(multiplayerMatchRoomName));
  SetGameMode(std::move(selectedGameModeId));
  SetPlayerMode(selectedPlayerModeType);
  Save(PreferenceFeeMultiplier, std::move(selectedFeeMultiplierId));
}

std::optional<PlayerModeType> PreferenceManager::GetPlayerMode() {
  // A missing value reads as -1, so no member of PlayerModeType may have this number.
  const int stored = Store().GetInt(PreferencePlayerMode, -1);
  return IsEnumMember<PlayerModeType>(stored) ? std::optional(static_cast<PlayerModeType>(stored)) : std::nullopt;
}

std::string PreferenceManager::TrainingMatchKey(int matchNumber, int turnNumber) {
  return FormatText("match_number_{0}:turn_number_{1}", {std::to_string(matchNumber), std::to_string(turnNumber)});
}

std::optional<RoomProperties> PreferenceManager::GetMatchState(Key key) {
  const std::string packed = Store().GetText(key);
  if (packed.empty()) return {};
  try {
    return ReadJson<RoomProperties>(StringExtension::DecompressGZip(packed), JsonForm::Typed);
  } catch (const std::runtime_error& error) {
    throw DataError(error.what());  // unpacking throws errors of other classes
  }
}

void PreferenceManager::SetMatchState(Key key, std::optional<RoomProperties> properties) {
  // GetMatchState reads an empty text as no match.
  if (!properties) return Save(key, std::string());
  // The function owns the properties and returns a copy, so it can run more than once.
  SetMatchStateLater(key, [properties = std::move(*properties)] { return properties; });
}

void PreferenceManager::SetMatchStateLater(Key key, std::function<RoomProperties()> makeProperties) {
  // Whatever makeProperties refers to must still exist when the store runs it, which can be after
  // this call has returned.
  Store().SetTextLater(key, [makeProperties = std::move(makeProperties)] {
    return StringExtension::CompressGZip(WriteJson(makeProperties(), JsonForm::Typed));
  });
}

UsedBotReactions PreferenceManager::GetUsedBotReactions() {
  const std::string packed = Store().GetText(PreferenceUsedBotReactions);
  if (packed.empty()) return {};
  // Errors reach the caller unchanged; only GetMatchState turns them into a DataError.
  return ReadJson<UsedBotReactions>(StringExtension::DecompressGZip(packed), JsonForm::Typed);
}

void PreferenceManager::SetUsedBotReactions(const UsedBotReactions& usedBotReactions) {
  // An empty collection is kept as a missing key, which GetUsedBotReactions reads back as empty.
  if (usedBotReactions.empty()) return ClearUsedBotReactions();
  Save(PreferenceUsedBotReactions, StringExtension::CompressGZip(WriteJson(usedBotReactions, JsonForm::Typed)));
}

void PreferenceManager::ClearUsedBotReactions() {
  if (!Store().Has(PreferenceUsedBotReactions)) return;
  Store().Delete(PreferenceUsedBotReactions);
}

}  // namespace ludo
