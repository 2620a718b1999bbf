/*
 * Runs the bots of a match with weighted random draws over lists from the config. Initialize loads
 * the lists and adds up the weights, and has to run before a delay or a random profile is asked
 * for. StartAddingBots starts a routine that fills one free seat per round on the master client,
 * giving each bot its skins, a personality and, in a match against chosen bots, a profile.
 * GetAIActionDelayData draws thinking times and remembers whether the longest was used until
 * NextTurn clears that.
 */
#include "match/controller/match_bots.h"

#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/modes.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "engine/generator/ai_players_utils.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "platform/base/random.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// Takes the choices out that would make a bot look like another player at the table, unless nothing else is left.
template <class T, class Condition>
void LeaveOutLookalikes(DataList<T>& choices, Condition isLikeAnother) {
  // If two of three choices look like another player, one is left. If all three do, all three
  // stay, since a lookalike is better than no choice. An empty list stays empty.
  if (!std::ranges::all_of(choices, isLikeAnother)) std::erase_if(choices, isLikeAnother);
}

// Whether the bots of this match show only what a new player has too.
bool HasPlainBots(const LudoGameController& match) {
  TutorialManager* tutorial = TutorialManager::Instance();
  return match.IsTutorialGame() || match.IsTrainingGame() || match.IsPlayWithBots() || (tutorial && tutorial->ShouldPlayTrainingMatches());
}

// Draws one of the ranges by its weight. The first range can be drawn even if its weight is 0.
std::shared_ptr<AIActionDelayData> DrawDelay(const DataList<AIActionDelayData>& delays, int AIActionDelayData::*weight, int weightsSum) {
  // `weightsSum` must be the sum of the same weight over the same list, or the chances shift. With
  // weights 20, 30 and 50 a draw of 35 passes the first sum, 20, and stops at the second, 50.
  const int drawn = Random::Int(0, weightsSum);
  int sum = 0;
  for (const auto& delay : delays) {
    sum += (*delay).*weight;
    if (sum >= drawn) return delay;
  }
  // Reached when the list is empty, for example when the longest range was the only one. The
  // caller gets a default record and not null.
  return std::make_shared<AIActionDelayData>();
}

}  // namespace

// --- how long they think ---

void MatchBots::Initialize() {
  const ConfigData& config = *DataManager::Instance()->configData;
  availableAiPLayerProfiles = config.aiPlayersData;
  aiActionDelays = config.aiActionDelays;
  // Comes after the delays are loaded, because it reads them. It adds to the sums without
  // resetting them, so Initialize is meant to run once per object.
  InitializeAiDelaysProbabilityList();
}

void MatchBots::InitializeAiDelaysProbabilityList() {
  // If several ranges share the greatest maximum, the first of them counts as the longest.
  auto longest = std::ranges::max_element(aiActionDelays, {}, [](const auto& delay) { return delay->maxDelayTime; });
  longestAiDelayId = longest == aiActionDelays.end() ? "" : (*longest)->delayRangeId;
  for (const auto& delay : aiActionDelays) {
    generalDelaysProbabilitySum += delay->generalPossibilityPercentage;
    firstActionDelaysProbabilitySum += delay->firstActionPossibilityPercentage;
    // Must leave out the same ranges as GetAIActionDelayData does, by the same id. With general
    // weights 50, 30 and 20, the last being the longest, the sums are 100 and 80.
    if (delay->delayRangeId != longestAiDelayId) longExcludedDelaysProbabilitySum += delay->generalPossibilityPercentage;
  }
}

std::shared_ptr<AIActionDelayData> MatchBots::GetAIActionDelayData(bool isFirstAction) {
  std::shared_ptr<AIActionDelayData> delay;
  if (isFirstAction) {
    delay = DrawDelay(aiActionDelays, &AIActionDelayData::firstActionPossibilityPercentage, firstActionDelaysProbabilitySum);
  } else if (!longDelayUsed) {
    delay = DrawDelay(aiActionDelays, &AIActionDelayData::generalPossibilityPercentage, generalDelaysProbabilitySum);
  } else {
    // A bot takes the longest delay only once in a turn.
    DataList<AIActionDelayData> shorter = aiActionDelays;
    std::erase_if(shorter, [&](const auto& one) { return one->delayRangeId == longestAiDelayId; });
    delay = DrawDelay(shorter, &AIActionDelayData::generalPossibilityPercentage, longExcludedDelaysProbabilitySum);
  }
  // A first action can draw the longest delay too, and this counts it as used for the rest of the
  // turn.
  longDelayUsed = longDelayUsed || delay->delayRangeId == longestAiDelayId;
  return delay;
}

// --- how they come ---

void MatchBots::StartAddingBots(bool instant) {
  SceneCoroutineRunner* runner = SceneCoroutineRunner::Instance();
  if (!runner) return;
  // Ends a routine that may still run from an earlier call, so that two of them don't fill seats
  // at the same time.
  runner->StopRoutine(addBotsRoutine);
  addBotsRoutine = runner->StartRoutine(AddBotsUntilAllSlotsAreFull(instant));
}

Routine MatchBots::AddBotsUntilAllSlotsAreFull(bool instant) {
  int nextPredefinedBotIndex = 0;
  while (true) {
    std::shared_ptr<LudoNetworkGameRoom> room = match->CurrentRoom();
    if (!room) co_return;
    // Checked at the top of each round, so the sound plays once, when the last seat is found
    // taken, whoever took it.
    if (room->SlotsAreFull()) {
      if (SoundManager* sounds = SoundManager::Instance()) sounds->Play(SoundManager::MatchStartedSoundID, false);
      co_return;
    }
    if (!instant) {
      // Waits at most a third of what the start timer shows: at 12 seconds the wait is between 0
      // and 4. Each round draws from the time then left, so the waits get shorter. A negative
      // timer counts as 0.
      const float wait = Random::Float(0, std::max(room->GameStartTimer(), 0.F) / BotDelayFactor);
      co_yield Seconds(wait);
      // Fetched again because the room may have gone during the wait. The check below then covers
      // this case and a game that has begun meanwhile.
      room = match->CurrentRoom();
    }
    if (!room || room->GameStarted()) co_return;
    // Only the master gives seats to bots. The other devices wait here until the room is full. The master also waits when a person has just
    // taken the last seat.
    bool isSeated = false;
    if (match->IsMasterClient()) {
      const ConfigData& config = *DataManager::Instance()->configData;
      const auto& training = config.trainingMatchesConfig;
      // The weight is 1 except in a training game whose config sets another.
      const float diceWeight = match->IsTrainingGame() && training ? training->TrainingMatchesDiceWeight : 1;
      const auto profile = GetNextPredefinedBotData(nextPredefinedBotIndex);
      const std::string dice = GetRandomSkin(config, CollectionItemType::Dice), token = GetRandomSkin(config, CollectionItemType::Token);
      isSeated = room->InitializeNewBot(dice, token, 0, Util::RerollPrice, diceWeight, GetRandomPersonalityTypeForBot(), profile);
    }
    // Hands control back for a frame when no bot was seated; without it the loop would spin and
    // block the device. After a success an instant fill goes straight on to the next seat.
    if (!isSeated) co_yield NextFrame();
  }
}

// --- who they are ---

bool MatchBots::IsTaken(MaybeText PlayerStaticData::*trait, const std::string& value) const {
  const auto room = match->CurrentRoom();
  // Without a room nothing counts as taken. Entries in the list of players can be null and are
  // passed over.
  return room && std::ranges::any_of(*room->PlayersStatics(), [&](const auto& player) { return player && (*player).*trait == value; });
}

std::shared_ptr<PlayerData> MatchBots::GetNextPredefinedBotData(int& nextPredefinedBotIndex) {
  const auto start = match->IsPlayWithBots() ? match->VersusAIMatchStartData() : nullptr;
  // When an interrupted match goes on, the list of its bots is lost. Bots that are still missing are then random ones.
  if (!start || nextPredefinedBotIndex >= static_cast<int>(start->Bots.size())) return nullptr;
  // Takes the entry and moves the caller's index on, so the next call gets the next bot.
  const auto& [id, name] = *(start->Bots.begin() + nextPredefinedBotIndex++);
  const auto& known = DataManager::Instance()->configData->staticBots;
  auto bot = std::ranges::find(known, id, &BotData::Id);
  auto profile = std::make_shared<PlayerData>();
  // A bot whose id isn't in the config keeps its name but gets no picture.
  profile->Init(EPlayerType::AI, name, bot == known.end() ? "" : bot->AvatarUrl, false);
  return profile;
}

std::shared_ptr<PlayerData> MatchBots::GenerateRandomBotData(int index) {
  // Names are removed for good, so a name in use is never offered, even if that empties the list.
  // Pictures are filtered more mildly below.
  std::erase_if(availableAiPLayerProfiles, [&](const auto& one) { return IsTaken(&PlayerStaticData::PlayerName, one->playerName); });
  // The filter for pictures works on a list of its own, so a profile passed over now can still be
  // picked for a later bot.
  DataList<PlayerData> choices = availableAiPLayerProfiles;
  LeaveOutLookalikes(choices, [&](const auto& one) { return IsTaken(&PlayerStaticData::AvatarUrl, one->avatarUrl); });
  std::shared_ptr<PlayerData> profile;
  const auto& avatarUrls = DataManager::Instance()->configData->avatarUrls;
  if (!AIPlayersUtils().SelectAiPlayerProfile(index, choices, avatarUrls, profile))
    ErrorReportingService::Notify("Error - AI Players list from config data is empty");
  // Keeps the profile from being given out twice, even before its name shows up at the table.
  std::erase(availableAiPLayerProfiles, profile);
  return profile;
}

std::string MatchBots::GetRandomSkin(const ConfigData& configData, CollectionItemType type) const {
  const float chance = Random::Float(0, 1);
  const auto standard = configData.defaultCollectionItemSkins.Get(type);
  const std::string standardId = standard && standard->skin ? standard->skin->id : "";
  // With a weight of 0.7 a draw of 0.6 gives the standard skin, and a draw of 0.8 goes on to the
  // others. Plain bots get the standard one whatever was drawn.
  if (HasPlainBots(*match) || configData.BotCommonSkinWeight >= chance) return standardId;
  DataList<CollectionItemData> others = configData.collectionItemsData.Get(type);
  // Null items have to go first, because the test for lookalikes reads the id of each item.
  std::erase_if(others, [&](const auto& item) { return !item || item->id == standardId; });
  // A type other than Token is compared with the players' dice.
  const auto equipped = type == CollectionItemType::Token ? &PlayerStaticData::EquippedTokenId : &PlayerStaticData::EquippedDiceId;
  LeaveOutLookalikes(others, [&](const auto& item) { return IsTaken(equipped, item->id); });
  return others.empty() ? standardId : Random::Pick(others)->id;
}

int MatchBots::GetRandomPersonalityTypeForBot() {
  using enum EBotPersonalityType;
  const DataManager& data = *DataManager::Instance();
  const int matches = data.Profile().finishedMatchesCount;
  if (const auto room = match->CurrentRoom()) {
    static constexpr EBotPersonalityType firstMatches[] = {Normal, Passive, Passive};
    // In two-player training games the first three matches have set personalities: Normal after 0
    // finished matches, Passive after 1 and 2. A negative count is treated as 0.
    if (room->GetPlayerMode() == PlayerModeType::TwoPlayer && match->IsTrainingGame() && matches < 3)
      return static_cast<int>(firstMatches[std::max(matches, 0)]);
    // The fewer seats are left, the more talkative the next bot.
    const int free = room->MaxPlayers() - room->GetAllPlayersCount();
    // The seat for this bot is still counted as free. With 3, 2 and 1 free seats the result is
    // Silent plus 0, 1 and 2, so the order of the enum's values matters here.
    if (room->GetPlayerMode() == PlayerModeType::FourPlayers && free >= 1 && free <= 3) return static_cast<int>(Silent) + 3 - free;
  }
  const auto& personalities = data.configData->botPersonalities;
  std::vector<float> weights;
  // The weights keep the order of the personalities, so the drawn index fits both lists. From 11
  // finished matches on, Normal counts half: 40 becomes 20.
  for (const auto& personality : personalities)
    weights.push_back(personality->personalityType == Normal && matches > 10 ? personality->weight / 2 : personality->weight);
  // -1 means that no personality could be chosen.
  if (personalities.empty()) return -1;
  // A negative result of the draw falls back to the first personality, so the index below stays
  // valid.
  const int drawn = std::max(Util::CalculatePossibilityByWeight(weights), 0);
  return static_cast<int>(personalities[static_cast<size_t>(drawn)]->personalityType);
}

}  // namespace ludo
