#pragma once

#include <array>

#include "data/records/data.h"
#include "engine/generator/dice_combinations.h"
#include "engine/providers.h"
#include "engine/rules/match_rules.h"

namespace ludo {

class BoardOutlook;
struct TutorialFunctionalTileData;
enum class DiceType;
enum class ELudoMoveType;
enum class ERollType;
enum class ERubberBandingType : uint8_t;
enum class ETokenMoveCause;
enum class ETokenMoveType;

// What a bot looks for in a move, and why a move is proposed to a person.
enum class TokenActionCheck {
  CanMoveToHomeAndWin,
  CanCapture,
  CanMoveOutFromYardLessTokens,
  CanMoveToHome,
  CanMoveToHomeColumn,
  CanClaimRainbowDice,
  CanClaimGoldenDice,
  CanClaimRocket,
  CanClaimSilverDice,
  CanMoveToSafeSpotNonSafeNearEnemyToken,
  CanMoveToSafeSpotNonSafeToken,
  CanMoveToSafeSpotSafeToken,
  CanFormStackNonSafeNearEnemyToken,
  CanFormStackNonSafeToken,
  CanFormStackSafeToken,
  NotSafeNearEnemyCanAvoidCapturing,
  NotSafeCanAvoidCapturing,
  CanMoveOutFromYard,
  NotSafeNearEnemyCanNotAvoidCapturing,
  NotSafeCanNotAvoidCapturing,
  SafeCanAvoidCapturing,
  CanBotBeAheadPlayerForCapturing,
  NearToEnemyAndCanBeNearForCapturing,
  FarFromEnemyAndCanBeNearForCapturing,
  OnSafeSpotAndCanBeNearForCapturing
};

// Turns "roll", "move this token" and "play for the bot" into steps, on the device that drives the turn holder's seat. Steps are made from
// the room as it is and change nothing until ApplySteps writes them there, so each list must be applied before the next is asked for. The
// generator itself keeps no state of the match. The match controller makes it and gives it the rules.
class GameStepGenerator final : public IStepGenerator, public IRubberBandingInfoProvider, private MatchRules {
 public:
  static constexpr float StepPlayMinDelay = 0.5F, StepPlayMaxDelay = 1.5F;  // seconds
  // Bots bring tokens out of the yard until this many are on their way.
  static constexpr int DesiredTokensCountOnBoard = 2;
  // In matches that a seat wins with one token, trailing seats get no more help once this many seats have a token in the finish column.
  static constexpr int RubberBandingDisableFinishColumnReachedPlayersCount = 2;

  using MatchRules::FunctionalTilesRules;

  // Must be called first. The providers must outlive the generator.
  void InitRules(IPlayersProvider& players, IPlayerStateProvider& playerState, IGameInfoProvider& gameInfo, IRoomState& roomState,
                 IRoomActionsHandler& roomActions, ITileInfoProvider& tileInfo, const MatchRules& rules);

  // --- Steps. Asking for a roll that the turn holder is not owed throws.
  Steps GenerateRollDiceStep(float stepPlayDelay, int actionNumber, int diceRollNumber, int predefinedValue, bool rerolled) override;
  Steps GenerateTokenMoveStepForChosenToken(float stepPlayDelay, int chosenTokenId, int chosenDiceValue, const TileData& resultTile,
                                            ETokenMoveType moveType, ETokenMoveCause moveCause) override;
  Steps GenerateDynamicTileAddSteps(const std::vector<std::shared_ptr<DynamicTileData>>& usedDynamicTiles,
                                    const std::vector<std::shared_ptr<BaseTileData>>& blockedTiles) override;
  Steps GenerateOneStep(ELudoMoveType& resultType, int actionNumber, int diceRollNumber, int predefinedDiceValue, float minDelay,
                        float maxDelay, float reactionDelay) override;
  // The step that ends the turn, if `applied` contains the turn's last move; else null. It is sent together with that move, so that no
  // device has to end the turn later. In the tutorial it is always null, because the script may show something before the turn ends.
  std::shared_ptr<AStep> GenerateTurnEndAfter(const Steps& applied);
  // Plays the whole turn of the turn holder, applying each action before the next.
  Steps GenerateTurnSteps();

  // --- Decisions.
  // The best move for the turn holder. If that seat has no token on any of these tiles, this reports an error and returns null.
  std::shared_ptr<TokenMoveData> ChooseTokenToMove(const PlayableTiles& availableTilesToPlay) override;
  std::vector<std::shared_ptr<AGameplayEvent>> CalculatePossibleGamePlayEvents() override;

  // --- Functional tiles.
  // New tiles for the board. They are also added to `busyTiles`. `initial` says that the board is being laid for the start of a match.
  std::vector<std::shared_ptr<DynamicTileData>> GenerateFunctionalTiles(const std::vector<int>& activePlayersSlotIndices,
                                                                        const std::vector<std::shared_ptr<TokenData>>& allTokens,
                                                                        std::vector<std::shared_ptr<BaseTileData>>& busyTiles,
                                                                        bool initial);
  // The tiles that a tutorial's script asks for.
  std::vector<std::shared_ptr<DynamicTileData>> GenerateTutorialFunctionalTiles(const DataList<TutorialFunctionalTileData>& scripted);

  // --- Writing steps into the room.
  void ApplySteps(const Steps& steps);
  // Whether the turn holder has thrown three sixes in a row, which costs the bonus roll.
  bool CheckDicePenalty();

  // --- The weighted dice.
  struct AlteredDiceWeight {
    float Weight = 0;
    std::vector<int> ConsideredPlayers;  // seats that a bot could capture with this value; their modifiers are already in the weight
    bool TieBreakerBenefitApplied = false, TieBreakerCaptureApplied = false, MatchDebutBenefitApplied = false;
    bool HomeEnterBenefitApplied = false, CanEnterHome = false, CanCapture = false;
    bool CanReachFunctionalTile = false;  // other than a board reward
    bool SafeOrStackOnBoard = false;      // by a token that has left its yard
    bool CanBotBeAheadRealPlayer = false;
  };
  using DiceWeights = std::array<AlteredDiceWeight, 6>;
  // How likely each value is for the turn holder's next die.
  DiceWeights CalculateDiceWeights(int actionNumber, int diceRollNumber, ERubberBandingType& rubberBandingType,
                                   const std::vector<int>& exceptNumbers);

  // --- Scores and rubber banding: how far a seat has come, and whether the dice help a seat that is behind.
  void GetScores(int playerSlotIndex, int& playerScore, int& opponentsMaxScore) override;
  IRubberBandingInfoProvider& GetRubberBandingInfoProvider() override { return *this; }
  bool RubberBandingLogicActive(int playerSlotIndex) override;
  bool ReverseRubberBandingLogicActive(int playerSlotIndex) override;
  bool ShouldRubberBandingBeUsed(int playerSlotIndex, int diceRollNumber, int playerScore, int opponentsMaxScore) override;
  bool ShouldReverseRubberBandingBeUsed(int playerSlotIndex, int diceRollNumber, int playerScore, int opponentsMaxScore) override;
  bool CheckRubberBandingEnabledForPlayer(int playerSlotIndex, int playerScore, int opponentsMaxScore) override;
  bool CheckReverseRubberBandingEnabledForPlayer(int playerSlotIndex, int playerScore, int opponentsMaxScore) override;
  int GetRubberBandingDisableRoundNumber() override;

 private:
  using TokenList = std::vector<std::shared_ptr<TokenData>>;
  using DynamicTileList = std::vector<std::shared_ptr<DynamicTileData>>;
  using Checks = std::vector<TokenActionCheck>;
  struct MoveWithPriority;
  struct MatchPhase;

  // The room's record of the turn. Every change replaces this record, so call this again after each change. Throws before the first turn.
  std::shared_ptr<TurnHolderPlayerData> GetTurnHolder();
  std::vector<int> GetUnusedDiceValues();
  MatchPhase PhaseOf(int slot);
  BoardOutlook LookAtBoard();

  int RollDice(DiceType type, int actionNumber, int diceRollNumber, int predefinedValue, const std::vector<int>& exceptNumbers,
               ERubberBandingType& rubberBandingType);
  // Adds the move and what follows from it. The room doesn't know the steps of this action yet, so this also looks at `steps`.
  void AddMoveSteps(Steps& steps, float stepPlayDelay, int tokenId, int diceValue, const TileData& resultTile, ETokenMoveType moveType,
                    ETokenMoveCause moveCause);
  bool IsWinForced(int playerSlotIndex);
  void AddCaptureSteps(Steps& steps, int tokenId, const TileData& tile);
  void AddDynamicTileUseSteps(Steps& steps, int tokenId, const TileData& tile);
  void AddEndGameSteps(Steps& steps, int tokenId);
  Steps GenerateTokenMoveStep(float stepPlayDelay);
  std::shared_ptr<AStep> GenerateTurnEndStep(int playerSlotIndex);
  std::vector<int> GetBusyYardSlots(int playerSlotIndex);

  DynamicTileList LayFunctionalTiles(const std::vector<int>& activePlayersSlotIndices, const TokenList& allTokens,
                                     std::vector<std::shared_ptr<BaseTileData>>& busyTiles, std::vector<int> remaining, bool initial);
  Steps GetDynamicTileAddSteps(const DynamicTileList& usedDynamicTiles, const std::vector<std::shared_ptr<BaseTileData>>& blockedTiles,
                               std::vector<int> remaining);

  int CalculateAlteredDice(int actionNumber, int diceRollNumber, ERubberBandingType& rubberBandingType,
                           const std::vector<int>& exceptNumbers);
  // A random value that isn't in `exceptNumbers`. All others have the same chance.
  static int GetRandomDiceValue(const std::vector<int>& exceptNumbers = {});
  static int ChooseRandomValue(const std::vector<int>& values);
  // All tiles on which this token could end with some or all of these dice. A token in the yard first spends a six to come out.
  std::vector<std::shared_ptr<TileData>> GetLandingTiles(const TokenData& token, std::vector<int> diceValues);
  void ApplyCombinationDiceWeightChanges(AlteredDiceWeight& weight, const TokenData& token, const TileData& tile, const MatchPhase& phase,
                                         BoardOutlook& board);
  void ApplyHighDiceWeightChanges(DiceWeights& weights, const TokenList& tokens, const MatchPhase& phase);
  void ApplyTrainingChanges(DiceWeights& weights, const MatchPhase& phase, float baseWeight);
  void ApplyRubberBandingChanges(DiceWeights& weights, int turnHolderSlotIndex, int diceRollNumber, ERubberBandingType& rubberBandingType);
  int LeftSixDiceBeforePenalty();

  const Checks& GetActionPriorities(int playerSlotIndex);
  bool Holds(TokenActionCheck check, const TokenData& token, int value, const TileData* targetTile, BoardOutlook& board);
  MoveWithPriority GetPreferredMove(const TokenData& token, const std::vector<int>& values, const Checks& checks, BoardOutlook& board);
  std::shared_ptr<TokenMoveData> ChooseFromPreferredMoves(std::vector<std::shared_ptr<TokenMoveDistanceData>> moves, BoardOutlook& board);

  void ApplyDiceThrow(const DiceThrowStep& step);
  void ApplyTokenMove(const TokenMoveStep& step);
  void ApplyTokenCapture(const TokenCaptureStep& step);
  void ApplyDynamicTileUse(const DynamicTileUseStep& step);
  void ApplyDynamicTileAdd(const DynamicTileAddStep& step);
  void ApplyRubberBanding(int playerSlotIndex);
  void AddOwedRoll(ERollType rollType);

  int GetPlayerScore(int playerSlotIndex);
  bool CanRubberBandingBeActivated();
  int GetRubberBandingDisableCaptureNumber();
  bool IsOneTokenVictory() const;
  bool HasTokenInFinishColumn(int playerSlotIndex);

  IPlayersProvider* playersProvider = nullptr;
  IPlayerStateProvider* playerStateProvider = nullptr;
  IGameInfoProvider* gameInfoProvider = nullptr;
  IRoomState* networkGameRoomState = nullptr;
  IRoomActionsHandler* roomActionsHandler = nullptr;
  ITileInfoProvider* tileInfoProvider = nullptr;
};

}  // namespace ludo
