#pragma once

#include "data/records/bots.h"
#include "data/records/data.h"
#include "data/records/player_data.h"
#include "platform/object/component.h"

namespace ludo {

class LudoGameController;
struct ConfigData;

// The bots of a match: who they are, how they take the seats that stay free, and how long they think. The match's controller owns it.
class MatchBots : public Component {
 public:
  static constexpr int BotDelayFactor = 3;

  Ref<LudoGameController> match;

  void Initialize();
  // For the next action of a bot.
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool isFirstAction);
  void NextTurn() { longDelayUsed = false; }
  // Seats them, one after the other and with pauses, or all at once.
  void StartAddingBots(bool instant);
  std::shared_ptr<PlayerData> GenerateRandomBotData(int index);
  // Somebody at the board has this name.
  void LeaveOut(const MaybeText& name);

 private:
  void InitializeAiDelaysProbabilityList();
  Routine AddBotsUntilAllSlotsAreFull(bool instant);
  std::shared_ptr<PlayerData> GetNextPredefinedBotData(int& nextPredefinedBotIndex);
  std::string GetRandomTokenSkin(const ConfigData& configData);
  std::string GetRandomDiceSkin(const ConfigData& configData);
  int GetRandomPersonalityTypeForBot();

  DataList<PlayerData> availableAiPLayerProfiles;
  DataList<AIActionDelayData> aiActionDelays;
  RoutineHandle addBotsRoutine;
  int generalDelaysProbabilitySum = 0, firstActionDelaysProbabilitySum = 0, longExcludedDelaysProbabilitySum = 0;
  std::string longestAiDelayId;
  bool longDelayUsed = false;
};

}  // namespace ludo
