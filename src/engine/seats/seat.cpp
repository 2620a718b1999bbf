/*
 * Fills and empties a seat of the match and turns each request for its next move into steps for
 * the step handler. A request goes from `DoNextMove`, which may wait while a reroll is on offer,
 * to `StartNextMove`, which settles the penalty for sixes and counts the action. A bot's steps are
 * then generated on the spot, while a person's controller decides and answers through
 * `DoMoveComplete`. The turn itself lives in the room's turn holder; the seat keeps counters and
 * pointers to the room's objects, which are null while it is empty. So `Initialize` has to come
 * before a move is asked for.
 */
#include "engine/seats/seat.h"

#include <algorithm>

#include "data/enums/match.h"
#include "data/records/bots.h"
#include "engine/rules/match_rules.h"
#include "engine/seats/ai_controller.h"
#include "services/util/util.h"

namespace ludo {

Seat::Seat() { PlayerType = EPlayerType::AI; }
Seat::~Seat() = default;

// --- who sits here ---

void Seat::Initialize(int sixDiceCount, bool isOwner, EPlayerType playerType, const PlayerStaticData& staticData, bool isHomeOpenEarlier,
                      IPlayerStateProvider& playerState, IGameInfoProvider& gameInfo, IRoomState& room, IRoomActionsHandler& roomActions,
                      IStepHandler& steps, IStepGenerator& generator, ITileInfoProvider& tileInfo) {
  sixDiceMaxCount = sixDiceCount;
  SetIsOwner(isOwner);
  PlayerType = playerType;
  IsHomeOpenEarlier = isHomeOpenEarlier;
  IsBot = staticData.IsBot;
  BotDiceWeightModifier = staticData.GetBotDiceWeightModifier();
  ActorNumber = staticData.ActorNumber;
  UserId = staticData.Id.value_or("");
  AvatarUrl = staticData.AvatarUrl.value_or("");
  EquippedDiceId = staticData.EquippedDiceId.value_or("");
  EquippedTokenId = staticData.EquippedTokenId.value_or("");
  IsAvatarEmbedded = staticData.IsAvatarEmbedded;
  MultiplierId = staticData.MultiplierId.value_or("");
  PlayerName = staticData.PlayerName.value_or("");
  BotPersonality = staticData.BotPersonality;
  HasPrizedPlace = isLeftSetBefore = false;
  IsInitialized = true;
  // The controller is given this number: 1 until the owner's first dice throw comes back to
  // `DoMoveComplete`, then 2.
  PlayerTurnNumber = 1;

  InitializeSources(playerState, gameInfo, room, roomActions, steps, generator, tileInfo);
  // An open offer is withdrawn while its controller is still there; once the pointer is dropped,
  // the seat couldn't reach it.
  EndDecision();
  playerController = nullptr;
  if (IsOwner()) ChangeToPlayer();
  OnSeated();
}

// Keeps only addresses, so the objects must outlive the binding. `SlotIndex` must be set before,
// because the home is looked up by it. A home that the room calls closed leaves the flag as it
// was.
void Seat::InitializeSources(IPlayerStateProvider& playerState, IGameInfoProvider& gameInfo, IRoomState& room,
                             IRoomActionsHandler& roomActions, IStepHandler& steps, IStepGenerator& generator,
                             ITileInfoProvider& tileInfo) {
  playerStateProvider = &playerState;
  gameInfoProvider = &gameInfo;
  roomState = &room;
  roomActionsHandler = &roomActions;
  stepHandler = &steps;
  stepGenerator = &generator;
  tileInfoProvider = &tileInfo;
  // A device that comes back doesn't always play the capture that opened the home, so this asks the room.
  if (auto dynamicData = playerState.GetPlayerDynamic(SlotIndex); dynamicData && dynamicData->IsHomeOpen) OpenHome();
}

void Seat::ClearPlayer() {
  EndDecision();
  // A move that still waits in `DoNextMove` finds a newer number and is dropped instead of running
  // for an empty seat.
  moveRequest++;
  sixDiceMaxCount = -1;
  SetIsOwner(false);
  ActorNumber = 0;
  BotPersonality = -1;
  PlayerType = EPlayerType::AI;
  // As a bot, an empty seat counts as active and as neither left nor verified, without asking the
  // room.
  IsBot = true;
  for (std::string* text : {&UserId, &AvatarUrl, &EquippedDiceId, &EquippedTokenId, &MultiplierId, &PlayerName}) text->clear();
  IsAvatarEmbedded = false;
  HasPrizedPlace = isLeftSetBefore = IsInitialized = false;
  playerStateProvider = nullptr;
  gameInfoProvider = nullptr;
  roomState = nullptr;
  roomActionsHandler = nullptr;
  stepHandler = nullptr;
  stepGenerator = nullptr;
  tileInfoProvider = nullptr;
}

void Seat::UpdatePlayerDynamicData(const PlayerDynamicData& data) {
  GoldenDiceCount = data.GoldenDiceCount;
  IsHomeOpen = data.IsHomeOpen;
  Place = data.Place;
  IsRubberBandingActive = data.RubberBandingActive;
  HasPrizedPlace = gameInfoProvider && gameInfoProvider->GetPrizedPlaceRewards().Contains(Place);
  // The flag is touched only once the person has left, so the first such update calls `OnLeft` and
  // later ones stop here. Filling or clearing the seat arms it again.
  if (!IsLeft() || std::exchange(isLeftSetBefore, true)) return;
  OnLeft();
}

void Seat::CheckControllerChange() {
  if (IsOwner()) return;
  // Bots count as active and so never get a controller here. Repeated calls for an absent person
  // keep the controller that they have.
  if (IsPlayerActive()) {
    if (IsAuto()) playerController = nullptr;
  } else if (!playerController) {
    ChangeToAI();
  }
}

std::shared_ptr<IPlayerController> Seat::CreateUsersController() { return std::make_shared<AIController>(*this); }

void Seat::ChangeToPlayer() {
  EndDecision();
  playerController = CreateUsersController();
}

void Seat::ChangeToAI() { playerController = std::make_shared<AIController>(*this); }

void Seat::EndDecision() {
  // The local copy keeps the controller alive during the reset, even if the seat's own pointer is
  // replaced meanwhile.
  if (auto controller = playerController; controller && controller->IsDeciding()) controller->ResetActiveActions();
}

// --- asking for steps ---

bool Seat::IsTurnHolder() const {
  auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  return turnHolder && turnHolder->PlayerSlotIndex == SlotIndex && !turnHolder->TurnEnded;
}

void Seat::DoNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver) {
  // Each request outdates the one before. If request 5 waits and another call makes it 6, the
  // callback of 5 sees the difference and does nothing.
  const int request = ++moveRequest;
  if (!CheckDicePenalty()) return StartNextMove(predefinedDiceValue, clickableTokenId, fromTakeOver);
  // The player may still buy a reroll to get rid of the third six.
  WaitRerollOrDelay({this, [=, this] {
                       if (request == moveRequest) StartNextMove(predefinedDiceValue, clickableTokenId, fromTakeOver);
                     }});
}

void Seat::StartNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver) {
  auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  if (!turnHolder) return;
  // Checked again because a reroll during the wait may have removed the third six.
  if (CheckDicePenalty()) {
    auto& unused = turnHolder->UnusedDices;
    // Takes dice from the end of the list, at most as many as there are: with a maximum of 3, five
    // unspent dice become two and two become none. The -1 of an empty seat counts as 0.
    unused.resize(unused.size() - std::min(unused.size(), static_cast<size_t>(std::max(sixDiceMaxCount, 0))));
    // The penalty is paid, and these dice can't be rerolled any more.
    turnHolder->SixDiceCount = 0;
    turnHolder->LastRolledDice.clear();
    roomActionsHandler->UpdateTurnHolder();
    OnDicePenalty();
  }
  // If the seat is asked again while its player decides, it is still the same action.
  if (!fromTakeOver && !(playerController && playerController->IsDeciding())) {
    PlayerActionNumber++;
    // Counted after the penalty, so the kind of move follows from the dice that are left.
    const auto rolls = static_cast<int>(turnHolder->DiceRolls.size()), unspent = static_cast<int>(turnHolder->UnusedDices.size());
    if (tileInfoProvider->GetMoveType(rolls, unspent) == ELudoMoveType::DiceRoll) PlayerDiceRollNumber++;
  }
  if (IsBot) return PlayBotMove(predefinedDiceValue);
  // A person's seat without a controller makes no steps here. The copy holds the controller while
  // it runs, since it may answer within the call.
  if (auto controller = playerController)
    controller->DoNextMove({this, &Seat::DoMoveComplete}, PlayerTurnNumber, predefinedDiceValue, clickableTokenId, -1, -1);
}

void Seat::PlayBotMove(int predefinedDiceValue) {
  // Always call this, even if the delay isn't used: it remembers that a long delay was drawn.
  auto delay = gameInfoProvider->GetAIActionDelayData(PlayerActionNumber < 2);
  const float reactionDelay = ReactionDelay();
  float minDelay = delay ? delay->minDelayTime : -1, maxDelay = delay ? delay->maxDelayTime : -1;
  if (gameInfoProvider->IsTutorialMatch() || gameInfoProvider->IsPlayWithBotsMatch()) {
    minDelay = FastStepMinDelay;
    maxDelay = FastStepMaxDelay;
  }
  ELudoMoveType moveType{};
  const Steps steps = stepGenerator->GenerateOneStep(moveType, PlayerActionNumber, PlayerDiceRollNumber, predefinedDiceValue, minDelay,
                                                     maxDelay, reactionDelay);
  // These steps were made within this call, so they go straight to the handler, without the check
  // for late answers in `DoMoveComplete`.
  stepHandler->SynchronizeGeneratedSteps(steps);
  if (moveType == ELudoMoveType::TokenMove && roomState) OnMoveBegins();
}

void Seat::DoMoveComplete(Steps steps) {
  if (!IsTurnHolder()) return;  // a late answer would be played in another seat's turn
  // No steps means that the player has nothing to do, so the turn is ended explicitly.
  if (steps.empty())
    steps.push_back(std::make_shared<TurnEndStep>(roomActionsHandler->GenerateNextStepId(), SlotIndex));
  else if (IsOwner() && std::dynamic_pointer_cast<DiceThrowStep>(steps.front()))
    PlayerTurnNumber++;
  stepHandler->SynchronizeGeneratedSteps(steps);
}

bool Seat::CheckDicePenalty() const {
  auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  // `gameInfoProvider` is read only after a turn holder was found, thus only in a filled seat:
  // both pointers are set and cleared together.
  return turnHolder && turnHolder->SixDiceCount >= Util::SixDiceMaxCount && HasSixesPenalty(gameInfoProvider->IsTutorialMatch());
}

void Seat::AiTakeOver() {
  ChangeToAI();
  // The action was counted when the person was asked, so `true` keeps action 3 from becoming 4. 0
  // forces no die and -1 restricts no token.
  if (IsTurnHolder()) DoNextMove(0, -1, true);
}

// --- what the room knows ---

int Seat::InHomeTokensCount() const { return playerStateProvider ? playerStateProvider->GetPlayerInHomeTokensCount(SlotIndex) : 0; }

bool Seat::IsLeft() const { return !IsBot && playerStateProvider && playerStateProvider->GetPlayerIsLeftStatus(ActorNumber); }

bool Seat::IsVerified() const { return !IsBot && playerStateProvider && playerStateProvider->GetPlayerIsVerifiedStatus(ActorNumber); }

bool Seat::IsPlayerActive() const { return IsBot || (playerStateProvider && playerStateProvider->GetPlayerIsActiveStatus(ActorNumber)); }

bool Seat::IsTurnActive() const { return playerStateProvider && playerStateProvider->GetTurnIsActive(ActorNumber); }

// No controller also counts as automatic, which covers bots and other people's seats.
bool Seat::IsAuto() const { return !playerController || playerController->IsAutomatic(); }

}  // namespace ludo
