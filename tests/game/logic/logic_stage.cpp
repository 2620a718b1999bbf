/*
 * Runs a real match logic with this stage in the roles of the room and the reward receiver. Steps
 * that the logic generates return through SynchronizeGeneratedSteps, which claims their rewards,
 * applies them and puts them in a queue. PlayNext shows one queued step at a time and asks for
 * another move once the queue is empty. Make and Play bypass this queue. Start creates the logic,
 * so it has to come before both.
 */
#include "logic_stage.h"

#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

std::string Standing(int slot, int tokenId, ETokenHolderType type, int id) {
  if (type == ETokenHolderType::Yard) return "";
  return std::to_string(slot) + "/" + std::to_string(tokenId) + " " + EnumName(type) + " " + std::to_string(id) + ", ";
}

}  // namespace

LogicStage::LogicStage() {
  // The two amounts differ, so a claim like "1 Exp 7" tells which of them was paid.
  rewards->captureExpReward = 7;
  rewards->homeEntryExpReward = 9;
  setup->gameboardRewardsData = rewards;
}

void LogicStage::Start() {
  logic = std::make_shared<LudoGameLogic>(*this, *this, generator, *this, *this,
                                          Callback<void(const Steps&)>(this, &LogicStage::SynchronizeGeneratedSteps), *this);
  logic->InitLogic(creator, setup, board);
  logic->StartGame(*this, *this, GetPlayers(), nullptr);
  // The rules take the logic, which itself was built with the generator, so they can only be set
  // once the logic exists.
  generator.InitRules(*this, *this, *this, *this, *this, *logic, *logic);
}

void LogicStage::Make(std::shared_ptr<AStep> step) {
  logic->ClaimRewards({step});
  if (dynamic_cast<ATileStep*>(step.get())) generator.ApplySteps({step});
  Play(std::move(step));
}

double LogicStage::Play(std::shared_ptr<AStep> step, float delay, bool instantNextStep) {
  int ends = 0;
  const double start = Time::Now();
  logic->PlayStep(std::move(step), 1, delay, instantNextStep, [&] { ends++; });
  WaitUntil([&] { return ends > 0; }, 10, "the end of a step");
  const double seconds = Time::Now() - start;
  // The time is taken before this pause. The pause leaves room for a second end callback, which
  // would raise the count to 2.
  Wait(3);
  EXPECT_EQ(ends, 1);
  return seconds;
}

std::string LogicStage::OnBoard() {
  std::string text;
  for (auto& player : players)
    for (const auto& token : player->Tokens)
      text += Standing(player->SlotIndex, token->Id, token->TokenHolder->TileType, token->TokenHolder->Id);
  return text;
}

std::string LogicStage::InRoom() {
  std::string text;
  for (const auto& token : tokens) text += Standing(token->PlayerSlotIndex, token->Id, token->TileType, token->PositionId);
  return text;
}

std::vector<ludo::Seat*> LogicStage::GetOwnedPlayers() {
  std::vector<ludo::Seat*> owned;
  for (int slot : ownedSlots) owned.push_back(&Seat(slot));
  return owned;
}

void LogicStage::AddPlayerReward(int slot, RewardType type, int value, std::optional<RewardType> bagType) {
  claims.push_back(std::to_string(slot) + " " + EnumName(type) + " " + std::to_string(value) + (bagType ? " bag" : ""));
}

std::vector<std::shared_ptr<BaseTileData>> LogicStage::GetAllBusyTiles() {
  std::vector<std::shared_ptr<BaseTileData>> busy(tokens.begin(), tokens.end());
  busy.insert(busy.end(), tiles.begin(), tiles.end());
  return busy;
}

std::vector<std::shared_ptr<DynamicTileData>> LogicStage::GetDynamicTilesByType(BoardTileActionType type) {
  // Filters a copy, so the room's own list keeps its tiles.
  auto found = tiles;
  std::erase_if(found, [&](const auto& tile) { return tile->Type != type; });
  return found;
}

void LogicStage::SynchronizeGeneratedSteps(const Steps& steps) {
  logic->ClaimRewards(steps);
  generator.ApplySteps(steps);
  published.insert(published.end(), steps.begin(), steps.end());
  queue.insert(queue.end(), steps.begin(), steps.end());
  PlayNext();
}

void LogicStage::PlayNext() {
  if (isPlaying) return;
  if (queue.empty()) {
    if (goesOn && turnHolder && !turnHolder->TurnEnded) logic->DoNextMove(turnHolder->PlayerSlotIndex, 0, -1);
    return;
  }
  // Set before the step starts, because the end callback clears it. Set afterwards, it would stay
  // true if the callback came within the call.
  isPlaying = true;
  auto step = queue.front();
  queue.erase(queue.begin());
  const bool isLast = queue.empty();
  // Only the last queued step gets the half-second delay. The check for it also keeps front() away
  // from an empty queue.
  logic->PlayStep(step, 1, isLast ? 0.5F : 0, !isLast && queue.front()->InstantPlay(), [this] {
    isPlaying = false;
    PlayNext();
  });
}

}  // namespace ludo
