#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "data/records/data.h"
#include "engine/player.h"
#include "engine/providers.h"
#include "platform/loop/task.h"
#include "platform/object/scene_object.h"

namespace ludo {

class BoardPathTile;
class LudoBoard;
class LudoBoardPart;
class Token;
class TokenHolder;
class TokenSlot;
class Animator;
class HumanController;
class PlayerPanelBase;
class Routine;
struct BotPersonalityData;
struct DiceRoll;
struct GameFinishRule;
struct SkinData;
enum class BoardBonusType;
enum class ChatMessageType;
enum class EBotPersonalityType;
enum class ETokenHolderType : uint8_t;
enum class ETokenMoveType;

// One seat of a match: its part of the board with the way around it, its tokens, who sits there and who decides its moves. The match
// controller makes one for each player, with `std::make_shared`, fills it from the records of the room and tells it when turns begin. The
// seat asks for its next steps and plays back published ones on its panel and on the board; each playback reports its end exactly once,
// also when the seat leaves or loses its turn on the way, because the whole match waits for it.
class LudoPlayer : public Player, public IPlayerInfoProvider, public std::enable_shared_from_this<LudoPlayer> {
 public:
  static constexpr float TokenAutoPlayDelayTime = 0.3F;  // before an automatic choice
  static constexpr int TokenSlotsFromEdgeOffsetTiles = 3;
  static constexpr float FastStepMinDelay = 0.4F, FastStepMaxDelay = 0.6F;  // of bots in the tutorial and in matches against bots
  static constexpr float TutorialCapturedTokenSpeedCoef = 0.7F;

  // The skins are those of a seat that has equipped nothing else.
  LudoPlayer(std::shared_ptr<SkinData> tokenSkin, std::shared_ptr<SkinData> diceSkin, LudoBoardPart& playerBoardPart, LudoBoard& board,
             IHostProvider& hostProvider, IChatProvider& chatProvider);
  ~LudoPlayer() override;

  // --- who sits here ---
  // Fills the seat from its record in the room. `sixDiceMaxCount` is how many dice three sixes in a row cost.
  void Initialize(int sixDiceMaxCount, bool isOwner, EPlayerType playerType, const PlayerStaticData& staticData, bool isHomeOpenEarlier,
                  IPlayerStateProvider& playerStateProvider, IPlayerActionsHandler& playerActionsHandler,
                  IGameInfoProvider& gameInfoProvider, IRoomState& roomState, IRoomActionsHandler& roomActionsHandler,
                  IStepHandler& stepHandler, IStepGenerator& stepGenerator, ITileInfoProvider& tileInfoProvider);
  // Binds a filled seat to the room anew; identity and counters stay.
  void InitializeSources(IPlayerStateProvider& playerStateProvider, IPlayerActionsHandler& playerActionsHandler,
                         IGameInfoProvider& gameInfoProvider, IRoomState& roomState, IRoomActionsHandler& roomActionsHandler,
                         IStepHandler& stepHandler, IStepGenerator& stepGenerator, ITileInfoProvider& tileInfoProvider);
  // Empties the seat.
  void ClearPlayer();
  void UpdateSlotIndex(int slotIndex) { SlotIndex = slotIndex; }
  void SetPlayerPanel(PlayerPanelBase& panel);
  // Takes over the changing part of the seat's state, and shows once that the player has left.
  void UpdatePlayerDynamicData(const PlayerDynamicData& data);
  // Gives the seat of an inactive person an automatic player, and takes it away when the person is back.
  void CheckControllerChange(bool owned);

  // --- turns ---
  // Begins the seat's turn unless it has it already.
  void TurnStart(const std::vector<std::shared_ptr<DiceResultData>>& unusedDices,
                 const std::vector<std::shared_ptr<DiceResultData>>& lastRolledDice);
  // After a rejoin in the turn that it had before: shows what was rolled meanwhile.
  void CatchUpWithTurn(const TurnHolderPlayerData& turnHolder);
  // May come twice for one turn.
  void TurnEnd();
  // Runs and stops the turn timer of a seat that the user doesn't play.
  void UpdateTurnView();
  void StopTurnView();
  void ResetUserTimers();

  // --- asking for steps ---
  // Has the next steps of this seat generated, now or when the user has decided. `predefinedDiceValue` above 0 forces the die,
  // `clickableTokenId` from 0 is the only token that may move. A take-over goes on with an action that has been counted.
  virtual void DoNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver);
  virtual void StartNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver);
  // Calls back when the reroll window closes unused or, when none is open, after a moment.
  virtual void WaitRerollOrDelay(Callback<void()> onComplete);
  // Hands generated steps to the match; none end the turn.
  void DoMoveComplete(Steps steps);
  // Three sixes in a row: they don't count.
  bool CheckDicePenalty() const;
  // Takes back what the user was offered, if anything.
  void EndDecision();
  // The user let the turn timer run out.
  void AiTakeOver();

  // --- playing steps back; `playStepComplete` can be none ---
  void PlayDiceThrowStep(const DiceThrowStep& step, float stepPlayTime, Callback<void()> playStepComplete);
  void PlayMoveTokenStep(const TokenMoveStep& step, float stepPlayTime, std::shared_ptr<GameFinishRule> gameFinishRule,
                         Callback<void()> playStepComplete);
  // On the seat that loses the token. `instantNextStep`: the next step doesn't wait for the token's flight.
  void PlayMoveCaptureStep(const TokenCaptureStep& step, float stepPlayTime, bool instantNextStep, Callback<void()> playStepComplete);
  // On the seat that captures.
  void PlayerCaptured(int tokenId, LudoPlayer& targetLudoPlayer, int targetTokenId);
  void PlayTurnEndStep(const TurnEndStep& step, float stepPlayTime, Callback<void()> playStepComplete);
  // Moves a token to a place given by its number; time 0 puts it there at once. A token or place that doesn't exist counts as arrived.
  void MoveTokenToPosition(int tokenId, int resultTilePositionId, ETokenHolderType resultTileType, ETokenMoveType moveType,
                           float tokenMoveTime, Callback<void()> onComplete);

  // --- places and the end ---
  void CalculatePrizedPlaceRewards();
  void AddPlayerPrizedPlace();
  // Shows once that the seat has finished; the user then leaves a match that goes on for others.
  void CheckIfGameEnded(bool shouldTheGameBeEnded);
  void SetFinishedView(bool hasPrizedPlace, int place, Color placeColor);
  void SetLeftView();
  // A capture has opened the seat's home.
  void OpenHome() { IsHomeOpenEarlier = true; }
  // A bot greets the others at the end of its next turn.
  void SetReadyForGreeting() { readyForGreeting = reactionController != nullptr; }

  // --- the board ---
  // The seat's topmost token on a place; none when it has none there.
  Token* GetPlayerLastTokenInTokenHolder(const TokenHolder& holder) const;
  Token* GetTokenById(int tokenId) const;
  void HighlightPlayerTokens();
  void AccentSingleTokens(float accentStartDelay);
  // Drops whatever the seat was doing: waits, offers to the user, motions.
  void Reset();
  void Remove();
  void ClearFromBoard();
  void RemoveAllTokensFromBoard();

  // --- the panel ---
  void ShowChatMessage(const std::string& message, ChatMessageType messageType);
  void HideMessageBubble();
  void Mute();
  void Unmute();
  void OnAvatarClick();
  void OnRollDiceClick();
  // Buys a reroll. The room takes the roll and its price together, or neither.
  void OnRerollDiceClick();
  // Takes the gems for a reroll that was tapped, if the room has taken it. Whoever comes back from a lost line or a death may still owe
  // one.
  void PayReroll();
  // Gives back the gems for rerolls that this device's table lacks: while its disk was full, only the account has heard of them.
  void ReturnGemsOfLostRerolls();
  void OnPlayerTakeOverClick();
  void BoardBonusPicked(BoardBonusType bonusType);

  // --- for testers, while cheats are on ---
  void SetRubberBandingLog();
  void ShowPlayerWinToggle();
  bool GetPlayerWinToggleIsOn() const;

  // --- derived ---
  LudoBoardPart& BoardPart() const { return *playerBoardPart; }
  Color PlayerColor() const;
  int TokensCount() const { return static_cast<int>(Tokens.size()); }
  int InHomeTokensCount() const;
  bool IsLeft() const;
  bool IsVerified() const;
  bool IsPlayerActive() const;
  bool IsTurnActive() const;
  // Nobody decides its moves by tapping.
  bool IsAuto() const { return Human() == nullptr; }
  bool IsRerollEnabled() const;
  // How the seat chats by itself; none when it doesn't.
  std::optional<EBotPersonalityType> ReactionPersonality() const;
  // Where things that the seat wins fly to; none without a panel.
  SceneObject* AvatarImageTransform() const;
  Animator* AvatarAnimator() const;
  SceneObject* LastDiceContainerTransform() const;

  // --- for the match display ---
  bool GetIsInitialized() override { return IsInitialized; }
  bool GetIsOwner() override { return IsOwner(); }
  bool GetIsRerollEnabled() override { return IsRerollEnabled(); }
  bool GetIsAvatarEmbedded() override { return IsAvatarEmbedded; }
  bool GetIsHomeOpen() override { return IsHomeOpen; }
  std::string GetAvatarUrl() override { return AvatarUrl; }
  std::string GetPlayerName() override { return PlayerName; }
  EPlayerType GetPlayerType() override { return PlayerType; }
  Color GetPlayerColor() override { return PlayerColor(); }
  SpritePtr GetColoredAvatarFrame() override;
  SpritePtr GetColoredDiceChooseBackground() override;
  int GetPlayerBoardPartIndex() override { return PlayerBoardPartIndex; }
  int GetActorNumber() override { return ActorNumber; }
  int GetSlotIndex() override { return SlotIndex; }
  int GetPlayerActionNumber() override { return PlayerActionNumber; }
  int GetPlayerDiceRollNumber() override { return PlayerDiceRollNumber; }
  int GetPlace() override { return Place; }
  int GetGoldenDiceRollsCount() override { return static_cast<int>(GoldenDiceRolls.size()); }
  int GetGoldenDiceRollsInTurnCount() override { return static_cast<int>(GoldenDiceRollsInTurn.size()); }
  int GetRerollPrice() override;
  std::shared_ptr<SkinData> GetPlayerDiceSkin() override { return PlayerDiceSkin; }
  float GetPlayerTurnTime() override;

  int PlayerBoardPartIndex = 0;
  int ActorNumber = 0;  // in the room; of bots negative, of an empty seat 0
  int GoldenDiceCount = 0;
  int SlotIndex = -1;       // in the records of the room; -1 until it is set
  int Place = -1;           // from 1; -1 while the seat still plays
  int BotPersonality = -1;  // an EBotPersonalityType; -1: none
  float BotDiceWeightModifier = 0;
  bool HasPrizedPlace = false, IsInitialized = false, IsBot = true;
  bool IsHomeOpen = false;         // as the room says, for the look of the board
  bool IsHomeOpenEarlier = false;  // what the way of the tokens goes by
  bool IsRubberBandingActive = false;
  bool isMuted = false;
  std::string UserId, EquippedDiceId, EquippedTokenId, MultiplierId;
  std::shared_ptr<SkinData> PlayerTokenSkin, PlayerDiceSkin;
  DataList<DiceRoll> DiceRolls, GoldenDiceRolls, GoldenDiceRollsInTurn;  // stay empty: what a turn is owed is in the room
  std::vector<Ref<Token>> Tokens;
  std::vector<Ref<TokenSlot>> TokenSlots;
  std::vector<Ref<BoardPathTile>> PlayerPathBase, PlayerFinishPath;  // around the board, then home
  int PlayerTurnNumber = 0;                                          // dice thrown by the user, for analytics
  int PlayerActionNumber = 0;                                        // in the current turn
  int PlayerDiceRollNumber = 0;                                      // in the current turn
  int TurnNumber = 0;                                                // turns begun; outlives a rejoin

 protected:
  // Makes the chat reactions of a bot with this personality.
  virtual std::unique_ptr<IReactionProducer> CreateReactionProducer(std::shared_ptr<BotPersonalityData> personality);

 private:
  // A step whose end this seat still has to report.
  struct PlayingStep {
    Callback<void()> complete;
    bool isDiceThrow = false;
  };
  using PlayingStepPtr = std::shared_ptr<PlayingStep>;

  void ConstractPath();
  Task<> BuyReroll(int price);
  void BindTokens();
  void ChangeToPlayer();
  void ChangeToAI();
  void InitReactionController();
  std::shared_ptr<BotPersonalityData> GetBotPersonality() const;
  void UpdateTokenSkin();
  void UpdateDiceSkin();
  void InitPlayerTurnNumber();
  HumanController* Human() const;
  // Whether the panel only shows how long the turn may take, and nobody is to tap there.
  bool IsTurnOnlyShown() const;
  bool IsTurnHolder() const;
  int PartIndexOffset() const;

  void PlayBotMove(int predefinedDiceValue);
  std::vector<Ref<TokenHolder>> HoldersToPass(const Token& token, int resultTilePositionId, ETokenHolderType resultTileType);
  void DiceThrown(const DiceThrowStep& step, const PlayingStepPtr& playing);
  void TokenArrived(const TokenMoveStep& step, const std::shared_ptr<GameFinishRule>& gameFinishRule, const PlayingStepPtr& playing);
  void PlayHomeSound(GameFinishRule& gameFinishRule);
  void ShowShield(const TokenMoveStep& step) const;
  void CaptureEnd();

  PlayingStepPtr BeginStep(Callback<void()> playStepComplete, bool isDiceThrow);
  bool IsPlaying(const PlayingStepPtr& step) const;
  void CompleteStep(const PlayingStepPtr& step);
  // What would have ended these steps is gone: reports their end in the next frame, when whoever took it away is done.
  enum class Abandoned { DiceThrows, Moves, All };
  void AbandonSteps(Abandoned which);
  Routine CompleteSteps(std::vector<PlayingStepPtr> steps);

  void SendRollDiceStartEvent(const DiceThrowStep& step) const;
  void SendPlayerPassHomeEvent() const;

  int sixDiceMaxCount = -1;
  bool isBuyingReroll = false;
  bool isLeftSetBefore = false, isPlaceSetBefore = false, isPlaceRewardCalculate = false, readyForGreeting = false;
  IHostProvider& hostProvider;
  IChatProvider& chatProvider;
  // None while the seat is empty.
  IRoomState* roomState = nullptr;
  IPlayerActionsHandler* playerActionsHandler = nullptr;
  IPlayerStateProvider* playerStateProvider = nullptr;
  IGameInfoProvider* gameInfoProvider = nullptr;
  IRoomActionsHandler* roomActionsHandler = nullptr;
  IStepHandler* stepHandler = nullptr;
  IStepGenerator* stepGenerator = nullptr;
  ITileInfoProvider* tileInfoProvider = nullptr;

  std::shared_ptr<IPlayerController> playerController;
  std::unique_ptr<IReactionProducer> reactionController;
  Ref<LudoBoardPart> playerBoardPart;
  Ref<LudoBoard> board;
  Ref<PlayerPanelBase> playerPanel;
  std::vector<PlayingStepPtr> playingSteps;
  int moveRequest = 0;  // tells a delayed move from one that was asked for since
};

}  // namespace ludo
