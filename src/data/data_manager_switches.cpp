/*
 * Applies configuration switches and answers questions about features, races and cities from the
 * current user and configuration. SetTutorialFile turns the switches into a script name, and
 * SetTutorialData loads it, settles whether the player still has to play it and hands it to the
 * TutorialManager. The leaderboard checks build on each other, from the unlocked feature to a race
 * that the user has joined. CreateNewUser and the friend gift methods prepare player state from
 * starting data or configuration.
 */
#include <cstdio>

#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/models/tutorial_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void DataManager::SetGameLoop(int64_t variant) { configData->SetUseGameLoopingData(static_cast<int>(variant)); }

void DataManager::SetSkipTutorial(int64_t variant) { configData->SetSkipTutorial(static_cast<int>(variant)); }

// Reads the switches as they are now, so it has to run again after one of them changes. Skipping
// the tutorial takes precedence over the choice by blockers.
void DataManager::SetTutorialFile() {
  bool hasBlockers = configData->HasZumvekModeBlocker;
  auto quick = FindFirst(configData->gameModesData, [](const GameModeData& mode) { return mode.featureName == QuickGameModeName; });
  if (quick && quick->GameLogicSetup) quick->GameLogicSetup->hasBlockers = hasBlockers;
  if (configData->IsSkipTutorial)
    SetTutorialData(configData->IsAutomaticDice ? SkipTutorialSimpleShortLudo : SkipTutorial);
  else
    SetTutorialData(hasBlockers ? TutorialWithZumvekBlocker : TutorialWithoutZumvekBlocker);
}

void DataManager::SetTutorialData(const std::string& fileName) {
  std::optional<std::string> text = Resources::Packaged().ReadText("tutorials/" + fileName);
  // A missing script leaves the former tutorial and the stored version untouched.
  if (!text) return ReportDataError("The tutorial script " + fileName + " is missing");
  auto tutorial = std::make_shared<TutorialData>();
  if (auto model = ReadRecord<TutorialDataModel>(*text)) tutorial->Init(*model);
  configData->tutorialData = tutorial;

  // A player who knows the game already needn't play a newer version of the tutorial.
  int storedVersion = PreferenceManager::GetTutorialVersion();
  // A negative stored version means that none was saved; the script then counts as newer unless
  // this is the first full session. With version 2 stored, script 3 is newer and script 2 isn't.
  const bool isNewerScript = storedVersion < 0 ? !isFirstFullSession : tutorial->version > storedVersion;
  // This must come before InitTutorial below, which is given the passed flag from the preferences.
  if (!isFirstSession && isNewerScript) PreferenceManager::SetTutorialPassed();
  PreferenceManager::SetTutorialVersion(tutorial->version);
  if (TutorialManager* manager = TutorialManager::Instance())
    manager->InitTutorial(tutorial->steps, PreferenceManager::GetTutorialCompletedStepOrder(),
                          PreferenceManager::GetTutorialReachedStepOrder(), PreferenceManager::GetTutorialPassed());
}

std::shared_ptr<UserDataModel> DataManager::CreateNewUser(const UserDataModel& userStartingDataModel) {
  // The item loop below changes the items, so it works on a clone and not on the caller's model.
  std::shared_ptr<UserDataModel> start = Clone(userStartingDataModel);
  auto user = std::make_shared<UserDataModel>();
  user->UserPublicId = NewGuid();
  PreferenceManager::SaveUserPublicId(*user->UserPublicId);
  user->PlayerName = GeneratePlayerRandomName();
  // Only the fields listed here reach a new player. A new field of the starting data has to be
  // added by hand.
  user->Exp = start->Exp;
  user->Coins = start->Coins;
  user->Gems = start->Gems;
  user->Level = start->Level;
  user->DailyGiftRemainingTime = start->DailyGiftRemainingTime;
  user->UserAvatarUrl = start->UserAvatarUrl;
  user->IsAvatarEmbedded = start->IsAvatarEmbedded;
  user->ForcedAdBreak = start->ForcedAdBreak;
  user->UnlockedRooms = start->UnlockedRooms;
  user->QuickLeaderBoardDataModels = start->QuickLeaderBoardDataModels;
  for (const auto items : UserDataModel::ItemLists) {
    // The items now belong to a player, so they lose the mark of starting data before the list is
    // handed over.
    for (const auto& item : (*start).*items)
      if (item) item->IsStartingData = false;
    (*user).*items = (*start).*items;
  }
  return user;
}

std::string DataManager::GeneratePlayerRandomName() { return LocalizationService::Passenger + "_" + Util::GetRandomNumberFormatted(); }

void DataManager::SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) {
  using Name = AnalyticEvents::ParametrType;
  AnalyticEvents::SendEvent(AnalyticEvents::TutorialStep,
                            {{Name::Id, stepOrder}, {Name::Name, stepName}, {Name::Type, EnumName(stepType)}});
}

void DataManager::InitSendFriendGiftData(const std::shared_ptr<FriendGiftData>& data) {
  if (!data) return;
  RemainSendGift = data->remainSendGifts;
  RemainCollectGift = data->remainCollectGifts;
  EndTimeSendGiftToday = data->endTime;
}

void DataManager::ResetSendFriendGift(const std::shared_ptr<FriendGiftConfig>& config) {
  if (!config) return;
  RemainSendGift = config->giftPerDay;
  RemainCollectGift = config->giftCollectPerDay;
  const auto& social = configData->socialRewardConfigData;
  // Without a configured duration this is 0, and so is the time left.
  int64_t duration = social && social->friendGiftConfig ? social->friendGiftConfig->duration : 0;
  // Server time is in seconds, and 1440 is the minutes in a day. 90061 seconds are 1501 minutes,
  // which is minute 61 of the day; a duration of 86400 then leaves 86400 - 3660 = 82740 seconds.
  int64_t minutesOfDay = static_cast<int64_t>(ServerTime()) / 60 % 1440;
  int64_t left = std::max<int64_t>(0, duration - minutesOfDay * 60);
  RemaingTimeSendGift = static_cast<float>(left);
  EndTimeSendGiftToday += left;
}

bool DataManager::IsLeaderBoardFeatureUnlocked() const {
  auto isRace = [](const FeatureData& feature) { return dynamic_cast<const LeaderBoardUnlockData*>(&feature) != nullptr; };
  // The race feature is recognized by its record type, not by an id. If the configuration has
  // none, the race counts as locked.
  auto feature = FindFirst(configData->FeaturesData(), isRace);
  return feature && IsFeatureUnlocked(*feature);
}

bool DataManager::HasActiveLeaderBoard() const {
  // The manager is asked for only when the feature is unlocked; a null manager gives false.
  LeaderBoardManager* races = IsLeaderBoardFeatureUnlocked() ? LeaderBoardManager::Instance() : nullptr;
  return races && races->HasActiveLeaderBoard();
}

bool DataManager::HasValidLeaderBoard() const {
  LeaderBoardManager* races = IsLeaderBoardFeatureUnlocked() ? LeaderBoardManager::Instance() : nullptr;
  return races && races->HasValidLeaderBoard();
}

bool DataManager::HasValidStartedLeaderBoard() const {
  // This check also proves that the manager exists, which the next line relies on.
  if (!HasValidLeaderBoard()) return false;
  const auto& race = LeaderBoardManager::Instance()->CurrentLeaderBoard;
  return race && race->IsUserJoinLeaderBoard;
}

bool DataManager::CheckRoomUnlockIsAvalible() const {
  // The first training match opens the way without any keys.
  if (isFirstTrainingMatch) return true;
  const auto next = NextLockedCity();
  // Each kind of key must reach its own count: 2 keys where 3 are needed give false. A city
  // without keys passes, and with no city left the answer is false.
  return next && std::ranges::all_of(next->unlockKeys,
                                     [&](const auto& key) { return userData->GetUserCollectionKeyItemsCount(*key.first) >= key.second; });
}

std::shared_ptr<RoomData> DataManager::NextLockedCity() const {
  const DataList<RoomData>& rooms = configData->roomsData;
  // Compares pointers, so the last unlocked room must be the very object in this list. If it is
  // null or not found, the first room is next; after the last room the result is null.
  const auto last = std::ranges::find(rooms, userData->lastUnlockedRoom);
  const auto next = last == rooms.end() ? rooms.begin() : std::next(last);
  return next == rooms.end() ? nullptr : *next;
}

void DataManager::ResetDB() { CacheService::CloseConnection(); }

void DataManager::LoadEmojiIcons() {
  // Emoji entries without item data have no image to load and are skipped.
  for (const auto& entry : userData->userEmojiDatas)
    if (entry->collectionItemData) PreloadImage(entry->collectionItemData->ImageUrl, entry->collectionItemData->IsEmbedded);
}

}  // namespace ludo
