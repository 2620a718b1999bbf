#include "persistence/prefs/preference_manager.h"

#include <charconv>
#include <memory>

#include "core/util/string_extension.h"
#include "core/util/time_stamp.h"
#include "data/game_data.h"
#include "platform/base/app_static.h"
#include "platform/base/errors.h"
#include "platform/device/device.h"
#include "platform/loop/engine.h"
#include "platform/record/record_json.h"
#include "services/localisation/format_text.h"

namespace ludo {

static AppStatic<std::unique_ptr<Preferences>> store;

Preferences& PreferenceManager::Store() {
  if (*store) return **store;
  const std::string& folder = Device::DataFolder();
  *store = folder.empty() ? std::make_unique<Preferences>() : std::make_unique<Preferences>(folder + "/preferences.json");
  Engine::Get().AddHook(FrameStep::End, [] {
    if ((*store)->IsSaveAsked()) (*store)->FlushInBackground();
  });
  Engine::Get().AddHook(FrameStep::Leave, [] {
    Engine::Get().WaitForWorker();  // or it might put an older state over this one
    (*store)->Flush();
  });
  return **store;
}

void PreferenceManager::Save(Key key, int value) {
  Store().SetInt(key, value);
  Store().Save();
}

void PreferenceManager::Save(Key key, float value) {
  Store().SetFloat(key, value);
  Store().Save();
}

void PreferenceManager::Save(Key key, std::string value) {
  Store().SetText(key, std::move(value));
  Store().Save();
}

std::optional<double> PreferenceManager::GetNumber(Key key) {
  const std::string text = Store().GetText(key);
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::string PreferenceManager::GetUserPublicId() {
  return Store().GetText(PreferenceUserPublicId).empty() ? GetUserId() : Store().GetText(PreferenceUserPublicId);
}

int64_t PreferenceManager::GetFirstAppLaunchTime() {
  const std::optional<double> time = GetNumber(FirstAppLaunch);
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
    throw DataError(error.what());  // the envelope has kinds of its own
  }
}

void PreferenceManager::SetMatchState(Key key, std::optional<RoomProperties> properties) {
  if (!properties) return Save(key, std::string());
  SetMatchStateLater(key, [properties = std::move(*properties)] { return properties; });
}

void PreferenceManager::SetMatchStateLater(Key key, std::function<RoomProperties()> makeProperties) {
  Store().SetTextLater(key, [makeProperties = std::move(makeProperties)] {
    return StringExtension::CompressGZip(WriteJson(makeProperties(), JsonForm::Typed));
  });
  Store().Save();
}

UsedBotReactions PreferenceManager::GetUsedBotReactions() {
  const std::string packed = Store().GetText(PreferenceUsedBotReactions);
  if (packed.empty()) return {};
  return ReadJson<UsedBotReactions>(StringExtension::DecompressGZip(packed), JsonForm::Typed);
}

void PreferenceManager::SetUsedBotReactions(const UsedBotReactions& usedBotReactions) {
  if (usedBotReactions.empty()) return ClearUsedBotReactions();
  Save(PreferenceUsedBotReactions, StringExtension::CompressGZip(WriteJson(usedBotReactions, JsonForm::Typed)));
}

void PreferenceManager::ClearUsedBotReactions() {
  if (!Store().Has(PreferenceUsedBotReactions)) return;
  Store().Delete(PreferenceUsedBotReactions);
  Store().Save();
}

}  // namespace ludo
