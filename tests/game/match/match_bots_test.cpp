/*
 * Plays and probes matches with bots, checking which seats bots take, who they look like and how
 * long they think. Most tests build a WholeMatch with chosen options, wait until its room has
 * started and then read the seats. The tests of names and thinking times don't wait: they call the
 * match's own interfaces many times and look at the spread of the answers. What is expected comes
 * mostly from the loaded configuration, so the tests follow changes of its content.
 */
#include <set>

#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/records/config_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/seats/ludo_player.h"
#include "match_stage.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

// The pointers belong to the match's seats, so the result must not be used after the match is
// gone.
std::vector<const LudoPlayer*> BotsOf(const WholeMatch& match) {
  std::vector<const LudoPlayer*> bots;
  for (const LudoPlayer* seat : match.Match().LudoPlayers())
    if (seat->IsBot && seat->IsInitialized) bots.push_back(seat);
  // The actor numbers of bots count down in the order in which the bots came.
  std::ranges::sort(bots, std::greater(), &LudoPlayer::ActorNumber);
  return bots;
}

// The room is tested for null first, because there may be none yet in the first frames.
bool WaitForStart(WholeMatch& match) {
  return match.WaitUntil([&] { return match.Room() && match.Room()->GameStarted(); }, 60, "the start of the match");
}

TEST(MatchBots, TakeTheSeatsOfAMatchAgainstThem) {
  WholeMatch match({.gameType = EGameType::VersusAI});
  ASSERT_TRUE(WaitForStart(match));
  const ConfigData& config = *DataManager::Instance()->configData;
  const auto bots = BotsOf(match);
  ASSERT_EQ(bots.size(), 3U);
  for (size_t i = 0; i < bots.size(); i++) {
    EXPECT_EQ(bots[i]->PlayerName, config.staticBots[i].PlayerName);
    EXPECT_EQ(bots[i]->AvatarUrl, config.staticBots[i].AvatarUrl);
    EXPECT_EQ(bots[i]->EquippedDiceId, config.defaultCollectionItemSkins.At(CollectionItemType::Dice)->id);
    EXPECT_EQ(bots[i]->EquippedTokenId, config.defaultCollectionItemSkins.At(CollectionItemType::Token)->id);
    EXPECT_EQ(bots[i]->BotPersonality, static_cast<int>(i));  // silent, passive, normal
  }
}

TEST(MatchBots, AreEasyOpponentsInTrainingMatches) {
  struct Case {
    int finishedMatches;
    EBotPersonalityType personality;
  };
  // Each case needs a match of its own, since the number of finished matches is put into the
  // user's data before the scene is loaded.
  for (const Case& c : std::vector<Case>{{0, EBotPersonalityType::Normal}, {1, EBotPersonalityType::Passive}}) {
    WholeMatch match({.gameType = EGameType::Training, .playersCount = 2, .finishedMatches = c.finishedMatches});
    ASSERT_TRUE(WaitForStart(match));
    const auto bots = BotsOf(match);
    ASSERT_EQ(bots.size(), 1U);
    EXPECT_EQ(bots[0]->BotPersonality, static_cast<int>(c.personality));
    EXPECT_FLOAT_EQ(bots[0]->BotDiceWeightModifier, DataManager::Instance()->configData->trainingMatchesConfig->TrainingMatchesDiceWeight);
  }
}

// Every bot has a different name, even when there are more bots than names.
TEST(MatchBots, HaveDifferentNames) {
  WholeMatch match;
  IRoomLocalState& bots = match.Match();
  std::set<std::string> names;
  const size_t profiles = DataManager::Instance()->configData->aiPlayersData.size();
  // The index runs past the last profile. With 10 profiles there are 13 calls, and the last one,
  // with index 12, must give "AI Player 13".
  for (size_t i = 0; i < profiles + 3; i++) names.insert(bots.GenerateRandomBotData(static_cast<int>(i))->playerName);
  EXPECT_GT(names.size(), profiles);
  EXPECT_TRUE(names.contains("AI Player " + std::to_string(profiles + 3)));
  // Running out of profiles has to be reported as an error as well as being bridged with numbered
  // names.
  EXPECT_FALSE(match.errors.empty());
}

// At a table of four, no two players may look the same: they have different names, pictures and special tokens.
TEST(MatchBots, LookLikeNobodyElseAtTheTable) {
  for (uint64_t seed = 1; seed <= 12; seed++) {
    WholeMatch match({.seed = seed});
    ASSERT_TRUE(WaitForStart(match));
    const std::string plain = DataManager::Instance()->configData->defaultCollectionItemSkins.At(CollectionItemType::Token)->id;
    std::set<std::string> names, faces, tokens;
    for (const LudoPlayer* seat : match.Match().LudoPlayers()) {
      EXPECT_TRUE(names.insert(seat->PlayerName).second) << seat->PlayerName << " twice with seed " << seed;
      EXPECT_TRUE(faces.insert(seat->AvatarUrl).second) << seat->AvatarUrl << " twice with seed " << seed;
      const std::string token = seat->EquippedTokenId;
      // The default token may be shared. The comparison comes first, so it never gets into the set
      // and can't count as a duplicate.
      EXPECT_TRUE(token == plain || tokens.insert(token).second) << token << " twice with seed " << seed;
    }
  }
}

// A bot takes a long time for at most one decision in a turn, although its first one may always take long.
TEST(MatchBots, ThinkForDifferentTimes) {
  WholeMatch match;
  IPlayerActionsHandler& turns = match.Match();
  IGameInfoProvider& bots = match.Match();
  const auto& delays = DataManager::Instance()->configData->aiActionDelays;
  // With a single delay, that one would also be the longest, and 20 decisions in a turn would all
  // count as long.
  ASSERT_GT(delays.size(), 1U);
  const auto longest = *std::ranges::max_element(delays, {}, [](const auto& delay) { return delay->maxDelayTime; });
  int turnsWithLongOnes = 0;
  std::map<std::string, int> first;
  for (int turn = 0; turn < 2000; turn++) {
    // The limit holds per turn, so each round has to end the turn before, or the long decision of
    // one round would use up that of the next.
    turns.SetLastPlayerTurnEnded();
    int longOnes = 0;
    for (int action = 0; action < 20; action++) longOnes += bots.GetAIActionDelayData(false) == longest;
    ASSERT_LE(longOnes, 1);
    turnsWithLongOnes += longOnes;
    // This asks for a first decision after up to one long one has been given, and that must not
    // change its odds.
    first[bots.GetAIActionDelayData(true)->delayRangeId]++;
  }
  // Without this, the limit above would also be kept by bots that never think long.
  EXPECT_GT(turnsWithLongOnes, 0);
  int sum = 0;
  for (const auto& delay : delays) sum += delay->firstActionPossibilityPercentage;
  // The percentages are taken as weights of their sum: 30 of 100 means about 600 of 2000 turns,
  // give or take 100. A delay that never came up is read from the map as 0 and so is still
  // compared.
  for (const auto& delay : delays)
    EXPECT_NEAR(first[delay->delayRangeId], 2000 * delay->firstActionPossibilityPercentage / sum, 100) << delay->delayRangeId;
}

}  // namespace
}  // namespace ludo
