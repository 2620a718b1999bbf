#pragma once

#include "data/records/data.h"
#include "platform/base/ordered_map.h"
#include "services/util/util.h"

namespace ludo {

struct ChestData;
struct FeeMultiplierData;
struct GameModeData;
struct GameLogicSetupDataModel;
struct GameboardRewardsData;
struct LeaderboardObjectiveData;
struct RoomData;
enum class AutomaticDiceType;
enum class DicePlayType;
enum class DynamicTileRespawnType;
enum class EGameType;
enum class EarlyVictoryRuleType;
enum class FirstPlayerDetectionType;
enum class PlayerModeType;

// The rules of a game mode.
struct GameLogicSetupData : Data {
  LUDO_RECORD(GameLogicSetupData)
};

// The rules of one game mode, and what the match about to start gives. Each mode has one; the start of a match completes it in place, so it
// always shows the last match that was prepared.
struct LudoGameLogicSetup : GameLogicSetupData {
  LUDO_RECORD(LudoGameLogicSetup)
  // What the sandbox offers.
  static constexpr int MostOfARule = 4, ShortLegTilesCount = Util::ShortBoardLegTileCount, ClassicLegTilesCount = 6;
  static constexpr int MostTilesOfAKind = 12;  // the most that rules from another device may have

  int legTilesCount = 0;  // for the board of this mode; only matches on one device use it
  int predeployedTokensCount = 0;
  bool noSafeSpots = false;  // only the start tiles are safe
  int rocketSpotsCount = 0;
  bool twoDice = false;
  int goldenDiceCount = 0, silverDiceCount = 0, rainbowDiceCount = 0;  // tiles of the kind on the board at once
  bool withArrows = false;
  bool captureToHome = false;  // a token that captures flies home
  bool autoRolls = false;
  bool twoTokenVictory = false;  // nothing reads it, earlyVictoryType counts
  ludo::FirstPlayerDetectionType firstPlayerDetectionType{};
  ludo::DicePlayType dicePlayType{};
  DynamicTileRespawnType tileRespawnType{};
  EarlyVictoryRuleType earlyVictoryType{};
  bool hasBlockers = false;  // homes are closed until their seat has captured a token
  AutomaticDiceType automaticDice{};
  std::shared_ptr<GameboardRewardsData> gameboardRewardsData;
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;
  std::shared_ptr<ChestData> winnerChest;

  bool BoardIsShort() const { return legTilesCount == ShortLegTilesCount; }
  void Init(const GameLogicSetupDataModel& model);
  // Completes what the rules sandbox has set: no automatic rolls, a random first seat, and all owed rolls before the first move.
  void Init();
  std::shared_ptr<Data> Clone() const override;
  bool HasAutomaticDice() const;
  // For log lines.
  std::string ToString() const;
  // All rules in which two devices could differ, as JSON, for the room and the player's record. Rules with their default value are left
  // out.
  std::string AllRules() const;
  // The rules of such a text, without rewards. Rules that this version doesn't know are left out, and numbers of tiles are limited to what
  // a board holds. None when the text is damaged or names a board that doesn't exist.
  static std::shared_ptr<LudoGameLogicSetup> FromString(std::string_view text);

 private:
  std::string RulesWith(AutomaticDiceType dice) const;
};

// The part of a match's start data that depends on how it is played.
struct AMatchStartData {
  virtual ~AMatchStartData() = default;
};

// An online match: random, in a friends' room, or one to come back to.
struct MultiplayerMatchStartData : AMatchStartData {
  MultiplayerMatchStartData(bool joining, std::string room) : isJoining(joining), roomName(std::move(room)) {}

  bool isJoining;        // join the room of this name instead of making one
  std::string roomName;  // empty for a random match
  std::string region;    // in which the room was entered; the room's name doesn't say it
  std::string memory;    // `ServiceMemory` there
};

// A match against chosen bots.
struct VersusAIMatchStartData : AMatchStartData {
  explicit VersusAIMatchStartData(OrderedMap<std::string, std::string> bots) : Bots(std::move(bots)) {}

  OrderedMap<std::string, std::string> Bots;  // player id to shown name, in the order of choice
};

// What a match starts from.
struct GameStartData : Data {
  LUDO_RECORD(GameStartData)
  EGameType gameType;
  std::shared_ptr<GameLogicSetupData> logicSetup;
  int playersCount = 0;

  GameStartData();  // of a match against people
  void Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players);
  void UpdatePlayersCount(int players) { playersCount = players; }
};

// How a match is played, what it costs and what it pays. The search for opponents, the room, the fee, the prize, the next match and the
// return to this one all use it.
struct LudoGameStartData : GameStartData {
  LUDO_RECORD(LudoGameStartData)
  std::shared_ptr<AMatchStartData> matchStartData;
  PlayerModeType playerMode{};
  std::shared_ptr<GameModeData> gameMode;            // none: by rules of the player's own, or of a mode that this device doesn't know
  std::shared_ptr<FeeMultiplierData> feeMultiplier;  // the stake; none: the city's fee, and no chest
  std::shared_ptr<RoomData> city;                    // can be none in tests
  int rerollPrice = 0;                               // of a reroll that was tapped, until it is paid or has failed; 0: none
  int paidCoins = 0, paidGems = 0;                   // by the player, for this match
  std::string tableId;                               // as in MatchStartModel
  std::vector<std::string> mutedPlayers;             // as in MatchStartModel
  // The most rewards that lay on the board at once, noted at the start of the match. The configuration may have lost the city or the mode
  // since.
  int mostCoinsOnBoard = 0, mostExpOnBoard = 0, mostGemsOnBoard = 0;

  using GameStartData::Init;
  void Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players, std::shared_ptr<AMatchStartData> start);
  std::string GameModeId() const, GameModeName() const;  // empty without a game mode
  std::string RulesId() const;                           // the game mode's id, or that of the player's own rules
  std::string Rules() const;                             // all of them; empty without any
  std::string FeeMultiplierId() const;                   // empty without a stake
  // The entry fee: the city's for the lowest stake times the stake.
  int Price() const;

  // The names in the player's journal of a match's prize and of its costs. `PrizeOfCost` gives the name of the prize for the name of a
  // cost, and an empty text for any other name.
  static std::string PrizeOf(const std::string& tableId) { return "prize-" + tableId.substr(tableId.rfind('-') + 1); }
  static std::string CostOf(const std::string& tableId, const std::string& what) { return PrizeOf(tableId) + "/" + what; }
  static std::string PrizeOfCost(const std::string& name);
  // The name of the points for the n-th item of the race that was taken there.
  static std::string PointsOf(const std::string& tableId, int n) {
    return "points-" + tableId.substr(tableId.rfind('-') + 1) + "-" + std::to_string(n);
  }
};

}  // namespace ludo
