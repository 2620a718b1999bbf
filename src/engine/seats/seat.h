#pragma once

#include <memory>
#include <vector>

#include "engine/player.h"
#include "engine/providers.h"

namespace ludo {

enum class ERollType;

// One seat of a match as the rules know it: who sits here, who decides its moves, and how it asks for its next steps. The match makes one
// for each player with `std::make_shared`, fills it from the records of the room and tells it when to move. This is all that a match
// without a screen needs; `LudoPlayer` adds tokens, dice and panel, and lets people decide.
class Seat : public Player, public std::enable_shared_from_this<Seat> {
 public:
  static constexpr float FastStepMinDelay = 0.4F, FastStepMaxDelay = 0.6F;  // of bots in the tutorial and in matches against bots

  Seat();
  ~Seat() override;

  // --- who sits here ---
  // Fills the seat from its record in the room. `sixDiceMaxCount` is how many dice three sixes in a row cost.
  void Initialize(int sixDiceMaxCount, bool isOwner, EPlayerType playerType, const PlayerStaticData& staticData, bool isHomeOpenEarlier,
                  IPlayerStateProvider& playerStateProvider, IGameInfoProvider& gameInfoProvider, IRoomState& roomState,
                  IRoomActionsHandler& roomActionsHandler, IStepHandler& stepHandler, IStepGenerator& stepGenerator,
                  ITileInfoProvider& tileInfoProvider);
  // Binds a filled seat to the room anew; identity and counters stay.
  void InitializeSources(IPlayerStateProvider& playerStateProvider, IGameInfoProvider& gameInfoProvider, IRoomState& roomState,
                         IRoomActionsHandler& roomActionsHandler, IStepHandler& stepHandler, IStepGenerator& stepGenerator,
                         ITileInfoProvider& tileInfoProvider);
  // Empties the seat.
  virtual void ClearPlayer();
  void UpdateSlotIndex(int slotIndex) { SlotIndex = slotIndex; }
  // Copies the changing part of the seat's state from this record of the room.
  virtual void UpdatePlayerDynamicData(const PlayerDynamicData& data);
  // Gives the seat an automatic player while its player is away, and removes the automatic player when the player is back. Every device
  // does this, to show which seats play automatically. But only the device that drives the seat asks it for moves.
  void CheckControllerChange();
  // Called when a capture has opened the seat's home.
  void OpenHome() { IsHomeOpenEarlier = true; }

  // --- asking for steps ---
  // Has the next steps of this seat generated, now or when the player has decided. `predefinedDiceValue` above 0 forces the die,
  // `clickableTokenId` from 0 is the only token that may move. `fromTakeOver` says that the automatic player goes on with an action that
  // was counted already.
  virtual void DoNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver);
  virtual void StartNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver);
  // Calls back when the seat may go on. With a screen, the player first has time to see the dice and to buy a reroll.
  virtual void WaitRerollOrDelay(Callback<void()> onComplete) { onComplete(); }
  // Hands generated steps to the match. An empty list ends the turn.
  void DoMoveComplete(Steps steps);
  // Whether the seat has thrown three sixes in a row, which then don't count.
  bool CheckDicePenalty() const;
  // Takes back the choice that a person is being offered, if there is one.
  void EndDecision();
  // Lets the automatic player go on, because the player has not decided in time.
  void AiTakeOver();

  // --- derived ---
  virtual int TokensCount() const { return tokensCount; }
  int InHomeTokensCount() const;
  bool IsLeft() const;
  bool IsVerified() const;
  bool IsPlayerActive() const;
  bool IsTurnActive() const;
  // Whether the seat's moves are made automatically, not by a player's taps.
  bool IsAuto() const;
  // A debugging aid: every move of the seat goes straight home.
  virtual bool GetPlayerWinToggleIsOn() const { return false; }

  int ActorNumber = 0;  // in the room; negative for a bot, 0 for an empty seat
  int GoldenDiceCount = 0;
  int SlotIndex = -1;       // in the records of the room; -1 until it is set
  int Place = -1;           // from 1; -1 while the seat still plays
  int BotPersonality = -1;  // an EBotPersonalityType; -1: none
  float BotDiceWeightModifier = 0;
  bool HasPrizedPlace = false, IsInitialized = false, IsBot = true;
  bool IsHomeOpen = false;         // as the room says; the board's look depends on it
  bool IsHomeOpenEarlier = false;  // set by `OpenHome`; the way of the seat's tokens depends on it
  bool IsRubberBandingActive = false;
  std::string UserId, EquippedDiceId, EquippedTokenId, MultiplierId;
  int PlayerTurnNumber = 0;      // number of the present throw of this device's player
  int PlayerActionNumber = 0;    // in the current turn
  int PlayerDiceRollNumber = 0;  // in the current turn

 protected:
  // Called when a player or bot has just been seated here, and when the player has left the match for good.
  virtual void OnSeated() {}
  virtual void OnLeft() {}
  // The controller that decides for the player. Without a screen, that is the automatic one.
  virtual std::shared_ptr<IPlayerController> CreateUsersController();
  // For how many seconds a bot is still busy with writing to the chat; -1 when it isn't.
  virtual float ReactionDelay() const { return -1; }
  // These tell the seat's display that the seat throws, moves a token, or has lost its dice after three sixes.
  virtual void OnRollBegins(ERollType /*rollType*/, bool /*automated*/) {}
  virtual void OnMoveBegins() {}
  virtual void OnDicePenalty() {}

  void ChangeToPlayer();
  void ChangeToAI();
  // Whether it is this seat's turn now. Online the room still names a seat after its turn has ended, until the next seat's device opens the
  // next turn.
  bool IsTurnHolder() const;

  int tokensCount = 4;
  int sixDiceMaxCount = -1;
  int moveRequest = 0;  // number of the latest request; a delayed move of an earlier one is dropped
  // Null while the seat is empty.
  IRoomState* roomState = nullptr;
  IPlayerStateProvider* playerStateProvider = nullptr;
  IGameInfoProvider* gameInfoProvider = nullptr;
  IRoomActionsHandler* roomActionsHandler = nullptr;
  IStepHandler* stepHandler = nullptr;
  IStepGenerator* stepGenerator = nullptr;
  ITileInfoProvider* tileInfoProvider = nullptr;
  std::shared_ptr<IPlayerController> playerController;

 private:
  friend class AIController;
  void PlayBotMove(int predefinedDiceValue);

  bool isLeftSetBefore = false;
};

}  // namespace ludo
