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

// The rules of one game mode, and the rewards of a match. Each game mode has one such record. The start of a match puts that match's
// rewards into it, so they are always those of the match that was prepared last.
struct LudoGameLogicSetup : GameLogicSetupData {
  LUDO_RECORD(LudoGameLogicSetup)
  // The limits for the rules that a player can set in the sandbox.
  static constexpr int MostOfARule = 4, ShortLegTilesCount = Util::ShortBoardLegTileCount, ClassicLegTilesCount = 6;
  static constexpr int MostTilesOfAKind = 12;  // the most tiles of one kind that rules from another device may ask for

  int legTilesCount = 0;  // how long the ways on the board are; only matches on one device use this
  int predeployedTokensCount = 0;
  bool noSafeSpots = false;  // only the start tiles are safe
  int rocketSpotsCount = 0;
  bool twoDice = false;
  int goldenDiceCount = 0, silverDiceCount = 0, rainbowDiceCount = 0;  // how many such tiles the board has at once
  bool withArrows = false;
  bool captureToHome = false;  // a token that captures flies home
  bool autoRolls = false;
  bool twoTokenVictory = false;  // nothing reads it; earlyVictoryType decides
  ludo::FirstPlayerDetectionType firstPlayerDetectionType{};
  ludo::DicePlayType dicePlayType{};
  DynamicTileRespawnType tileRespawnType{};
  EarlyVictoryRuleType earlyVictoryType{};
  bool hasBlockers = false;  // a player's home is closed until they have captured a token
  AutomaticDiceType automaticDice{};
  std::shared_ptr<GameboardRewardsData> gameboardRewardsData;
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;
  std::shared_ptr<ChestData> winnerChest;

  bool BoardIsShort() const { return legTilesCount == ShortLegTilesCount; }
  void Init(const GameLogicSetupDataModel& model);
  // Sets the rules that the sandbox doesn't offer: no automatic rolls, a random first seat, and all owed rolls before the first move.
  void Init();
  std::shared_ptr<Data> Clone() const override;
  bool HasAutomaticDice() const;
  // The rules as a text for log lines.
  std::string ToString() const;
  // All rules in which two devices could differ, as JSON, for the room and the player's record. Rules with their default value are left
  // out.
  std::string AllRules() const;
  // Reads a text that `AllRules` has made; the result has no rewards. Rules that this version doesn't know are left out, and numbers of
  // tiles are limited to what a board holds. None when the text is damaged or names a board that doesn't exist.
  static std::shared_ptr<LudoGameLogicSetup> FromString(std::string_view text);

 private:
  std::string RulesWith(AutomaticDiceType dice) const;
};

// What a match needs at its start depending on its kind: online, or against chosen bots.
struct AMatchStartData {
  virtual ~AMatchStartData() = default;
};

// An online match: random, in a friends' room, or one to come back to.
struct MultiplayerMatchStartData : AMatchStartData {
  MultiplayerMatchStartData(bool joining, std::string room) : isJoining(joining), roomName(std::move(room)) {}

  bool isJoining;        // join the room of this name instead of making one
  std::string roomName;  // empty for a random match
  std::string region;    // the region of the room, which the room's name doesn't tell
  std::string memory;    // the service's `ServiceMemory`; if it has changed, the room is lost
};

// A match against chosen bots.
struct VersusAIMatchStartData : AMatchStartData {
  explicit VersusAIMatchStartData(OrderedMap<std::string, std::string> bots) : Bots(std::move(bots)) {}

  OrderedMap<std::string, std::string> Bots;  // from a bot's player id to its shown name, in the order of choice
};

// What the game must know to start a match.
struct GameStartData : Data {
  LUDO_RECORD(GameStartData)
  EGameType gameType;
  std::shared_ptr<GameLogicSetupData> logicSetup;
  int playersCount = 0;

  GameStartData();  // makes the data of a match against people
  void Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players);
  void UpdatePlayersCount(int players) { playersCount = players; }
};

// How a match is played, what it costs and what it pays. The search for opponents, the room, the fee, the prize, the next match and the
// return to a match all use this record.
struct LudoGameStartData : GameStartData {
  LUDO_RECORD(LudoGameStartData)
  std::shared_ptr<AMatchStartData> matchStartData;
  PlayerModeType playerMode{};
  std::shared_ptr<GameModeData> gameMode;            // null when the player has set the rules, or when this device doesn't know the mode
  std::shared_ptr<FeeMultiplierData> feeMultiplier;  // the stake; null: the match costs the city's fee, and gives no chest
  std::shared_ptr<RoomData> city;                    // null only in tests
  int rerollPrice = 0;                               // the price of a tapped reroll, until it is paid or has failed; 0: none
  int paidCoins = 0, paidGems = 0;                   // what the player has paid for this match
  std::string tableId;                               // names the match; a local match stores its table under this id
  std::vector<std::string> mutedPlayers;             // the players whom the user has muted in this match
  // The most rewards that lay on the board at once, noted at the start of the match. When the match goes on later, the configuration may
  // have lost the city or the mode.
  int mostCoinsOnBoard = 0, mostExpOnBoard = 0, mostGemsOnBoard = 0;

  using GameStartData::Init;
  void Init(EGameType type, std::shared_ptr<GameLogicSetupData> setup, int players, std::shared_ptr<AMatchStartData> start);
  std::string GameModeId() const, GameModeName() const;  // empty without a game mode
  std::string RulesId() const;                           // the game mode's id, or that of the player's own rules
  std::string Rules() const;                             // all rules as JSON; empty without rules
  std::string FeeMultiplierId() const;                   // empty without a stake
  // The entry fee of the match: the city's lowest fee, multiplied by the stake.
  int Price() const;

  // The names in the player's journal for a match's prize and for its costs. `PrizeOfCost` turns the name of a cost into the name of the
  // prize of the same match, and returns an empty text for any other name.
  static std::string PrizeOf(const std::string& tableId) { return "prize-" + tableId.substr(tableId.rfind('-') + 1); }
  static std::string CostOf(const std::string& tableId, const std::string& what) { return PrizeOf(tableId) + "/" + what; }
  static std::string PrizeOfCost(const std::string& name);
  // The name in the player's journal for the points of the n-th race item that the player took in this match.
  static std::string PointsOf(const std::string& tableId, int n) {
    return "points-" + tableId.substr(tableId.rfind('-') + 1) + "-" + std::to_string(n);
  }
};

}  // namespace ludo
