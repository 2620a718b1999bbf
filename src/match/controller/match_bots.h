#pragma once

#include "data/records/bots.h"
#include "data/records/data.h"
#include "data/records/player_data.h"
#include "platform/object/component.h"

namespace ludo {

class LudoGameController;
enum class CollectionItemType;
struct ConfigData;
struct PlayerStaticData;

// The bots of a match: who they are, how they take the seats that stay free, and how long they think. No two players at a table have the
// same name, face or special tokens, as long as there are others to choose from. The match's controller owns it.
class MatchBots : public Component {
 public:
  static constexpr int BotDelayFactor = 3;

  Ref<LudoGameController> match;

  void Initialize();
  // The delay before the next action of a bot.
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool isFirstAction);
  void NextTurn() { longDelayUsed = false; }
  // Gives the free seats to bots: one after the other with pauses or, if `instant`, all at once.
  void StartAddingBots(bool instant);
  std::shared_ptr<PlayerData> GenerateRandomBotData(int index);

 private:
  void InitializeAiDelaysProbabilityList();
  Routine AddBotsUntilAllSlotsAreFull(bool instant);
  std::shared_ptr<PlayerData> GetNextPredefinedBotData(int& nextPredefinedBotIndex);
  // Whether a seat at the table already has this value of the trait, such as the same name or face.
  bool IsTaken(MaybeText PlayerStaticData::*trait, const std::string& value) const;
  // The id of a collectible for a new bot.
  std::string GetRandomSkin(const ConfigData& configData, CollectionItemType type) const;
  int GetRandomPersonalityTypeForBot();

  DataList<PlayerData> availableAiPLayerProfiles;
  DataList<AIActionDelayData> aiActionDelays;
  RoutineHandle addBotsRoutine;
  int generalDelaysProbabilitySum = 0, firstActionDelaysProbabilitySum = 0, longExcludedDelaysProbabilitySum = 0;
  std::string longestAiDelayId;
  bool longDelayUsed = false;
};

}  // namespace ludo
