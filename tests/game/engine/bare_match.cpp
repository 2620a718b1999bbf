/*
 * Plays a match without a scene by filling the roles around the room itself: it builds rules and
 * seats, answers the room's calls and passes itself on as the source of game information.
 * MakeRules comes first, then LocalPlayerInitialized sets up the rules and the board, and
 * GameStarted gives each seat its player. From there PlayToEnd asks for one move after another.
 */
#include "bare_match.h"

namespace ludo {

void BareMatch::MakeRules(std::shared_ptr<LudoGameLogicSetup> setup, int playersCount) {
  logic = std::make_shared<MatchLogic>(
      *this, *this, *gameStepGenerator, [this](const Steps& steps) { SynchronizeGeneratedSteps(steps); }, *this);
  logic->InitLogic(std::make_shared<LudoGameLogicCreator>(), std::move(setup), nullptr);
  logic->MakeRules({});
  for (int i = 0; i < playersCount; i++) {
    seats.push_back(std::make_shared<Seat>());
    // Spreads the seats over the four slots: two players get 0 and 2, three get 0, 1 and 2.
    seats.back()->UpdateSlotIndex(4 * i / playersCount);
  }
}

std::vector<Seat*> BareMatch::GetPlayers() {
  std::vector<Seat*> all;
  for (const auto& seat : seats) all.push_back(seat.get());
  return all;
}

void BareMatch::LocalPlayerInitialized() {
  logic->StartMatch(Room(), Room(), GetPlayers());
  gameStepGenerator->InitRules(*this, *this, *this, Room(), Room(), *logic, *logic);
  const auto tokens = logic->GenerateTokensInitialData();
  std::vector<int> slots;
  for (const auto& seat : seats) slots.push_back(seat->SlotIndex);
  std::vector<std::shared_ptr<BaseTileData>> busyTiles(tokens.begin(), tokens.end());
  Manager().InitializeBoardIfNecessary(tokens, gameStepGenerator->GenerateFunctionalTiles(slots, tokens, busyTiles, true));
}

void BareMatch::GameStarted(bool isAlreadyStarted) {
  for (const auto& seat : seats)
    seat->Initialize(3, Room().GetPlayerStatic(seat->SlotIndex)->ActorNumber == 1, EPlayerType::AI,
                     *Room().GetPlayerStatic(seat->SlotIndex), false, *this, *this, Room(), Room(), *this, *gameStepGenerator, *logic);
  logic->UpdatePrizedPlaceRewards();
  // Updates that came before the seats were initialized were dropped, so the current data is
  // fetched once here.
  PlayersDynamicsUpdated();
  if (isAlreadyStarted) Room().RestoreStateAndCheckGameFinished();
}

void BareMatch::PlayersDynamicsUpdated() {
  if (!HasBegun()) return;
  for (const auto& seat : seats) seat->UpdatePlayerDynamicData(*Room().GetPlayerDynamic(seat->SlotIndex));
}

void BareMatch::NewStepsReceived(const Steps& steps) {
  received.push_back(steps);
  for (const auto& step : steps)
    if (const auto* capture = dynamic_cast<const TokenCaptureStep*>(step.get())) GetPlayerBySlotIndex(capture->PlayerSlotIndex)->OpenHome();
}

bool BareMatch::PlayToEnd() {
  // The limit turns a match that never ends into a result of false instead of a hang.
  for (int moves = 0; moves < 20'000 && !Room().GameFinished(); moves++) DoNextMoveIfPossible(false, -1);
  return Room().GameFinished();
}

std::string BareMatch::Standing() {
  std::string text;
  for (const auto& seat : seats)
    text += std::to_string(seat->SlotIndex) + " has " + std::to_string(Room().GetPlayerTokensInHome(seat->SlotIndex).size()) +
            " at home and place " + std::to_string(Room().GetPlayerDynamic(seat->SlotIndex)->Place) + ", ";
  return text;
}

}  // namespace ludo
