#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "data/records/data.h"
#include "engine/seats/seat.h"
#include "match/providers.h"
#include "match_ui/player_info_provider.h"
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

// A seat as it is seen and played on this device: its part of the board with the way around it, its tokens, its panel, and the person who
// decides by tapping. It plays the steps that come from the room. The end of each step is reported exactly once, even if the seat leaves or
// loses its turn meanwhile, because the whole match waits for this report. What a seat shows never influences the match.
class LudoPlayer : public Seat, public IShownSeat {
 public:
  static constexpr float TokenAutoPlayDelayTime = 0.3F;  // seconds before an automatic choice
  static constexpr int TokenSlotsFromEdgeOffsetTiles = 3;
  static constexpr float TutorialCapturedTokenSpeedCoef = 0.7F;

  // A seat shows these two skins unless its player has equipped others.
  LudoPlayer(std::shared_ptr<SkinData> tokenSkin, std::shared_ptr<SkinData> diceSkin, LudoBoardPart& playerBoardPart, LudoBoard& board,
             IHostProvider& hostProvider, IChatProvider& chatProvider);
  ~LudoPlayer() override;
  std::shared_ptr<LudoPlayer> shared_from_this() { return std::static_pointer_cast<LudoPlayer>(Seat::shared_from_this()); }
  // The seats of a match with a screen.
  static std::vector<LudoPlayer*> AllOf(IPlayersProvider& match);

  // --- who sits here ---
  void Initialize(int sixDiceMaxCount, bool isOwner, EPlayerType playerType, const PlayerStaticData& staticData, bool isHomeOpenEarlier,
                  IPlayerStateProvider& playerStateProvider, IPlayerActionsHandler& playerActionsHandler,
                  IGameInfoProvider& gameInfoProvider, IRoomState& roomState, IRoomActionsHandler& roomActionsHandler,
                  IStepHandler& stepHandler, IStepGenerator& stepGenerator, ITileInfoProvider& tileInfoProvider);
  void InitializeSources(IPlayerStateProvider& playerStateProvider, IPlayerActionsHandler& playerActionsHandler,
                         IGameInfoProvider& gameInfoProvider, IRoomState& roomState, IRoomActionsHandler& roomActionsHandler,
                         IStepHandler& stepHandler, IStepGenerator& stepGenerator, ITileInfoProvider& tileInfoProvider);
  void ClearPlayer() override;
  void SetPlayerPanel(PlayerPanelBase& panel) override;

  // --- turns ---
  // Begins the seat's turn. Does nothing if the turn has begun already.
  void TurnStart(const std::vector<std::shared_ptr<DiceResultData>>& unusedDices,
                 const std::vector<std::shared_ptr<DiceResultData>>& lastRolledDice);
  // Called when this device comes back while the seat still has the same turn. Shows what the seat has rolled meanwhile.
  void CatchUpWithTurn(const TurnHolderPlayerData& turnHolder);
  // Whether the user may pay to repeat the last throw: none of its dice has been used, and it hasn't earned another roll.
  bool CanRollAgain() const;
  // Offers a reroll again to a player who comes back in the middle of their turn.
  void OfferRerollAgain();
  // Ends the seat's turn on the screen. May be called twice for one turn.
  void TurnEnd();
  // `UpdateTurnView` starts the turn timer of a seat for which the user doesn't decide, `StopTurnView` stops it.
  void UpdateTurnView();
  void StopTurnView();
  void ResetUserTimers();

  // --- asking for steps ---
  void DoNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver) override;
  // Calls back when the reroll offer closes unused. If no offer is open, calls back after a moment.
  void WaitRerollOrDelay(Callback<void()> onComplete) override;

  // --- playing steps back; `playStepComplete` can be none ---
  void PlayDiceThrowStep(const DiceThrowStep& step, float stepPlayTime, Callback<void()> playStepComplete);
  void PlayMoveTokenStep(const TokenMoveStep& step, float stepPlayTime, std::shared_ptr<GameFinishRule> gameFinishRule,
                         Callback<void()> playStepComplete);
  // Called on the seat that loses the token. `instantNextStep`: the next step doesn't wait for the token's flight.
  void PlayMoveCaptureStep(const TokenCaptureStep& step, float stepPlayTime, bool instantNextStep, Callback<void()> playStepComplete);
  // Called on the seat that captures.
  void PlayerCaptured(int tokenId, LudoPlayer& targetLudoPlayer, int targetTokenId);
  void PlayTurnEndStep(const TurnEndStep& step, float stepPlayTime, Callback<void()> playStepComplete);
  // Moves a token to a place given by its number; time 0 puts it there at once. A token or place that doesn't exist counts as arrived.
  void MoveTokenToPosition(int tokenId, int resultTilePositionId, ETokenHolderType resultTileType, ETokenMoveType moveType,
                           float tokenMoveTime, Callback<void()> onComplete);

  // --- places and the end ---
  void CalculatePrizedPlaceRewards();
  void AddPlayerPrizedPlace();
  // Shows, only once, that the seat has its place. If it is the user's seat and the others still play, the end screens begin for the user.
  void CheckIfGameEnded(bool shouldTheGameBeEnded);
  void SetFinishedView(bool hasPrizedPlace, int place, Color placeColor);
  void SetLeftView();
  // Whether the player has left for good without finishing. Their tokens are gone.
  bool HasGivenUp() const { return IsLeft() && Tokens.empty(); }
  // Puts so many tokens home and the others into the yard, as they stand when a seat has finished. Called when this device comes back and
  // the room has forgotten the tokens, because their player has finished and left.
  void PutTokensAsFinished(int tokensAtHome);
  // Marks the face of a player who is away and may come back.
  void ShowWhetherAway();
  // Lets a bot greet the other players at the end of its next turn.
  void SetReadyForGreeting() { readyForGreeting = reactionController != nullptr; }

  // --- the board ---
  // The seat's topmost token on a place; null when it has none there.
  Token* GetPlayerLastTokenInTokenHolder(const TokenHolder& holder) const;
  Token* GetTokenById(int tokenId) const;
  void HighlightPlayerTokens();
  void AccentSingleTokens(float accentStartDelay);
  // Ends all that the seat was doing: waits, offers to the player, motions.
  void Reset();
  void Remove();
  void ClearFromBoard();
  void RemoveAllTokensFromBoard();

  // --- the panel ---
  void ShowChatMessage(const std::string& message, ChatMessageType messageType);
  void HideMessageBubble();
  void Mute() override;
  void Unmute() override;
  void OnAvatarClick();
  void OnRollDiceClick();
  // Buys a reroll. The room takes the roll and its price together, or neither.
  void OnRerollDiceClick();
  // Takes the gems for the reroll that the player has tapped, if the room has accepted it. Also called when the player returns to the
  // match, because the connection may have broken before they paid.
  void PayReroll();
  // Gives back the gems that were paid for rerolls which the stored match lacks. While the disk is full, a payment can reach the backend
  // although the match isn't stored.
  void ReturnGemsOfLostRerolls();
  void OnPlayerTakeOverClick();
  void BoardBonusPicked(BoardBonusType bonusType);

  // --- for testers, while cheats are on ---
  void SetRubberBandingLog();
  void ShowPlayerWinToggle();
  bool GetPlayerWinToggleIsOn() const override;

  // --- derived ---
  LudoBoardPart& BoardPart() const { return *playerBoardPart; }
  Color PlayerColor() const;
  int TokensCount() const override { return static_cast<int>(Tokens.size()); }
  bool IsRerollEnabled() const;
  // The personality with which the seat chats by itself; empty when it doesn't.
  std::optional<EBotPersonalityType> ReactionPersonality() const;
  // Where the seat's rewards fly to; null without a panel.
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
  const std::string& GetUserId() override { return UserId; }
  bool GetIsLeft() override { return HasGivenUp(); }
  bool GetIsMuted() override;

  int PlayerBoardPartIndex = 0;
  std::shared_ptr<SkinData> PlayerTokenSkin, PlayerDiceSkin;
  DataList<DiceRoll> DiceRolls, GoldenDiceRolls, GoldenDiceRollsInTurn;  // always empty, because the room holds a turn's rolls
  std::vector<Ref<Token>> Tokens;
  std::vector<Ref<TokenSlot>> TokenSlots;
  std::vector<Ref<BoardPathTile>> PlayerPathBase, PlayerFinishPath;  // around the board, then home
  int TurnNumber = 0;                                                // turns begun; a return to the match keeps it

 protected:
  void OnSeated() override;
  void OnLeft() override;
  std::shared_ptr<IPlayerController> CreateUsersController() override;
  float ReactionDelay() const override;
  void OnRollBegins(ERollType rollType, bool automated) override;
  void OnMoveBegins() override;
  void OnDicePenalty() override;
  // Makes the chat reactions of a bot with this personality.
  virtual std::unique_ptr<IReactionProducer> CreateReactionProducer(std::shared_ptr<BotPersonalityData> personality);

 private:
  friend class HumanController;
  // A step whose end this seat still has to report.
  struct PlayingStep {
    Callback<void()> complete;
    bool isDiceThrow = false;
  };
  using PlayingStepPtr = std::shared_ptr<PlayingStep>;

  void ConstractPath();
  Task<> BuyReroll(int price);
  void BindTokens();
  void InitReactionController();
  std::shared_ptr<BotPersonalityData> GetBotPersonality() const;
  void UpdateTokenSkin();
  void UpdateDiceSkin();
  void InitPlayerTurnNumber();
  HumanController* Human() const;
  void ShowReroll();
  bool HasFinished() const;
  void SetMuted(bool isMuted);
  void ShowMuted();
  // Whether the user doesn't decide in this seat's turn, so that the panel only shows how much time is left.
  bool IsTurnOnlyShown() const;
  int PartIndexOffset() const;

  std::vector<Ref<TokenHolder>> HoldersToPass(const Token& token, int resultTilePositionId, ETokenHolderType resultTileType);
  void DiceThrown(const DiceThrowStep& step, const PlayingStepPtr& playing);
  void TokenArrived(const TokenMoveStep& step, const std::shared_ptr<GameFinishRule>& gameFinishRule, const PlayingStepPtr& playing);
  void PlayHomeSound(GameFinishRule& gameFinishRule);
  void ShowShield(const TokenMoveStep& step) const;
  void CaptureEnd();

  PlayingStepPtr BeginStep(Callback<void()> playStepComplete, bool isDiceThrow);
  bool IsPlaying(const PlayingStepPtr& step) const;
  void CompleteStep(const PlayingStepPtr& step);
  // Ends steps whose motions were stopped, because these steps would never end otherwise. Their ends are reported in the next frame, when
  // the code that stopped the motions is done.
  enum class Abandoned { DiceThrows, Moves, All };
  void AbandonSteps(Abandoned which);
  Routine CompleteSteps(std::vector<PlayingStepPtr> steps);

  void SendRollDiceStartEvent(const DiceThrowStep& step) const;
  void SendPlayerPassHomeEvent() const;

  bool isBuyingReroll = false;
  bool isPlaceSetBefore = false, isPlaceRewardCalculate = false, readyForGreeting = false;
  IHostProvider& hostProvider;
  IChatProvider& chatProvider;
  IPlayerActionsHandler* playerActionsHandler = nullptr;  // null while the seat is empty

  std::unique_ptr<IReactionProducer> reactionController;
  Ref<LudoBoardPart> playerBoardPart;
  Ref<LudoBoard> board;
  Ref<PlayerPanelBase> playerPanel;
  std::vector<PlayingStepPtr> playingSteps;
};

}  // namespace ludo
