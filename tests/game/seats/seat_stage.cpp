/*
 * Sets up a whole match in memory and plays it for tests. Generated steps come in through
 * SynchronizeGeneratedSteps, which applies them at once, records them and queues them; PlayNext
 * then hands one at a time to the seat it concerns, and that seat's callback fetches the next.
 * When the queue runs dry, the seat on turn is asked for another move, unless the turn has ended
 * or the test has switched this off. BeginTurn has to come before AskForMove, which reads the turn
 * holder.
 */
#include "seat_stage.h"

#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "match_ui/hints/board_bubble_hint_popup.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "services/analytics/analytics_service.h"

namespace ludo {
namespace {

std::shared_ptr<DiceResultData> Rolled(int value) { return std::make_shared<DiceResultData>(DiceType::Default, value, ERollType::NewRoll); }

}  // namespace

const ETokenHolderType OnTrack = ETokenHolderType::Normal;

SeatStage::SeatStage(bool hasTwoDice, StageOptions options) : BoardStage(std::move(options)) {
  // The recording analytics goes in before the service is initialised, so that tests can read from
  // `analytics` what the service sends.
  Outside<Analytics>::Use(analytics);
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", true}}, {});
  UserProfile& user = DataManager::Instance()->Profile();
  user.finishedMatchesCount = 5;
  DataManager::Instance()->configData->adTimeConfigData.bannerAdDelay = 6;  // so that there is no banner, for which this camera has no room
  user.gems = 100;
  setup->twoDice = hasTwoDice;
  GameData::GameStartData() = std::make_shared<LudoGameStartData>();
  GameData::GameStartData()->logicSetup = setup;

  for (int slot = 0; slot < 4; slot++) {
    players.push_back(std::make_shared<LudoPlayer>(nullptr, nullptr, *board->boardParts[static_cast<size_t>(slot)], *board, *this, *this));
    players.back()->UpdateSlotIndex(slot);
    states.push_back(std::make_shared<PlayerDynamicData>(slot, 0, 3, true));
    for (int id = 0; id < 4; id++) {
      const TokenHolder& place = *TokenOf(slot, id).TokenHolder;
      tokens.push_back(std::make_shared<TokenData>(id, slot, place.Id, place.TileType));
    }
  }

  SceneObject& canvas = Canvas::New(Scenes::Root()).Object();
  Build([&] {
    GameViewController::Build(canvas);
    DiceChoosePopup::Build(canvas);
    BoardBubbleHintPopUp::Build(canvas);
    ObjectPointer::Build(canvas);
  });
  auto& view = *GameViewController::Instance();
  view.Init(*this, nullptr, nullptr, nullptr);
  const std::vector<LudoPlayer*> seats = LudoPlayer::AllOf(*this);
  view.InitPlayerPanels(*this, 1, {seats.begin(), seats.end()}, board->BoardSize(), hasTwoDice ? 2 : 1, 4, false);
  view.UpdatePlayerPanelsPosition();

  SafeSpotsRule safeSpots;
  paths->Init(GetPlayers(), 4, 4, 6, safeSpots);
  finishRule->Init(0);
  auto diceRule = std::make_shared<DiceInitializationRule>();
  diceRule->Init(hasTwoDice ? 2 : 1);
  // The generator shares `finishRule` with PlayNext, which passes it to the seats with each move,
  // so both work with one object.
  generator.InitRules(*this, *this, *this, *this, *this, *this,
                      {.Setup = setup,
                       .DiceInitializationRule = diceRule,
                       .TurnPlayRule = std::make_shared<TurnPlayEachRoll>(),
                       .GameFinishRule = finishRule,
                       .TokenPathDeterminationRule = paths,
                       .CaptureRewardRule = std::make_shared<CaptureRewardRule>(),
                       .TileRespawnRule = std::make_shared<TileRespawnRule>()});
  // Fill hands the generator to the seat, so it comes after InitRules.
  Fill(0, EPlayerType::Human);
  for (int slot = 1; slot < 4; slot++) Fill(slot, EPlayerType::Multiplayer);
  Frames(3);
  analytics->events.clear();
}

void SeatStage::Fill(int slot, EPlayerType type) {
  const bool isBot = type == EPlayerType::AI;
  // People get positive actor numbers and bots negative ones: slot 2 gives 3 for a person and -3
  // for a bot. `leftActors` and `awayActors` hold these numbers, not slots.
  const int actor = isBot ? -(slot + 1) : slot + 1;
  PlayerStaticData data("id" + std::to_string(slot), actor, slot, "Player " + std::to_string(slot), "", true, "", "", "", isBot, 1,
                        isBot ? 2 : -1);
  Seat(slot).Initialize(3 * (setup->twoDice ? 2 : 1), type == EPlayerType::Human, type, data, states[static_cast<size_t>(slot)]->IsHomeOpen,
                        *this, *this, *this, *this, *this, *this, generator, *this);
}

// Put moves the piece on the board, and the lines after it bring the room's record to the same
// tile. With only one of them done, board and room would disagree about the token.
void SeatStage::Place(int slot, int tokenId, ETokenHolderType type, int id) {
  Put(slot, tokenId, type, id);
  auto token = GetPlayerToken(slot, tokenId);
  token->TileType = type;
  token->PositionId = id;
}

// With {4}, the seat has an unused four and nothing left to roll; with no values, it gets one die
// that is still to be thrown.
void SeatStage::BeginTurn(int slot, const std::vector<int>& dice) {
  turnHolder = std::make_shared<TurnHolderPlayerData>(slot);
  if (dice.empty()) turnHolder->DiceRolls.push_back(std::make_shared<DiceData>(DiceType::Default, ERollType::NewRoll));
  for (int value : dice) turnHolder->UnusedDices.push_back(Rolled(value));
  Seat(slot).TurnStart(turnHolder->UnusedDices, {});
  Frames(2);
}

void SeatStage::TapToken(int slot, int tokenId) {
  TapAt(Camera::WorldToScreen(TokenOf(slot, tokenId).TokenHolder->Object().Position()));
  Frames(2);
}

bool SeatStage::IsOffered(int slot, int tokenId) {
  const TokenHolder& place = *TokenOf(slot, tokenId).TokenHolder;
  return place.TakesTapAt(place.Object().Position());
}

std::string SeatStage::Published() {
  std::string text;
  for (const auto& step : published) {
    if (!text.empty()) text += ", ";
    if (auto* dice = dynamic_cast<DiceThrowStep*>(step.get())) {
      text += dice->Rerolled ? "rethrow" : "throw";
      for (int value : dice->Values) text += " " + std::to_string(value);
    } else if (auto* move = dynamic_cast<TokenMoveStep*>(step.get())) {
      text += "move " + std::to_string(move->TokenId) + " by " + std::to_string(move->UsedDiceValue);
    } else if (auto* capture = dynamic_cast<TokenCaptureStep*>(step.get())) {
      text += "capture " + std::to_string(capture->TargetPlayerSlotIndex) + "/" + std::to_string(capture->TargetTokenId);
    } else if (dynamic_cast<TurnEndStep*>(step.get())) {
      text += "end";
    }
  }
  return text;
}

// Steps can arrive while another is still playing. PlayNext then returns at once, and the new ones
// wait behind those already queued.
void SeatStage::SynchronizeGeneratedSteps(const Steps& steps) {
  generator.ApplySteps(steps);
  published.insert(published.end(), steps.begin(), steps.end());
  waiting.insert(waiting.end(), steps.begin(), steps.end());
  PlayNext();
}

void SeatStage::PlayNext() {
  if (playingStep) return;
  if (waiting.empty()) {
    if (goesOn && !turnHolder->TurnEnded) AskForMove();
    return;
  }
  // This is set before the seat is called, because a seat may end the step within that very call,
  // and `done` compares the two.
  playingStep = waiting.front();
  waiting.erase(waiting.begin());
  const bool instantNext = !waiting.empty() && waiting.front()->InstantPlay();
  // `playingStep` is cleared before PlayNext is called, whose first check would otherwise stop the
  // match here.
  auto done = [this, step = playingStep] {
    EXPECT_EQ(playingStep, step) << "a step has ended that is not being played";
    playingStep = nullptr;
    PlayNext();
  };
  if (auto* dice = dynamic_cast<DiceThrowStep*>(playingStep.get())) {
    Seat(dice->PlayerSlotIndex).PlayDiceThrowStep(*dice, 1, done);
  } else if (auto* move = dynamic_cast<TokenMoveStep*>(playingStep.get())) {
    Seat(move->PlayerSlotIndex).PlayMoveTokenStep(*move, 1, finishRule, done);
  } else if (auto* capture = dynamic_cast<TokenCaptureStep*>(playingStep.get())) {
    LudoPlayer& target = Seat(capture->TargetPlayerSlotIndex);
    // A pointer of its own keeps the step at hand: if `done` runs inside the next call,
    // `playingStep` may already stand for another step when the capturing seat is told.
    auto step = std::static_pointer_cast<TokenCaptureStep>(playingStep);
    target.PlayMoveCaptureStep(*step, 1, instantNext, done);
    Seat(step->PlayerSlotIndex).PlayerCaptured(step->TokenId, target, step->TargetTokenId);
  } else if (auto* end = dynamic_cast<TurnEndStep*>(playingStep.get())) {
    Seat(end->PlayerSlotIndex).PlayTurnEndStep(*end, 1, done);
  }
}

// The type needs its namespace here, because inside the class `Seat` is the method.
std::vector<ludo::Seat*> SeatStage::GetPlayers() {
  std::vector<ludo::Seat*> all;
  for (auto& player : players) all.push_back(player.get());
  return all;
}

// `activePlayer` is null until a seat has reported the start of a turn.
void SeatStage::SetLastPlayerTurnEnded() {
  if (activePlayer) activePlayer->TurnEnd();
}

}  // namespace ludo
