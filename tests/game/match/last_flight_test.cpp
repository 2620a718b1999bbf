#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/records/user_data.h"
#include "match/controller/match_end.h"
#include "online_stage.h"

// The last token takes two seconds to fly home. Whatever happens to the devices in that time, the winner must stay the winner.

namespace ludo {
namespace {

class LastFlightTest : public OnlineStage {
 protected:
  static std::shared_ptr<TokenData> OwnToken(int id) { return Room()->GetPlayerToken(Match().OwnerPlayer()->SlotIndex, id); }
  static void Move(int tokenId, int positionId, ETokenHolderType tileType, Steps more = {}) {
    const int slot = Match().OwnerPlayer()->SlotIndex;
    Steps steps{std::make_shared<TokenMoveStep>(Room()->GenerateNextStepId(), slot, 0.F, tokenId, positionId, tileType, 0,
                                                ETokenMoveType::Straight, ETokenMoveCause::Choose)};
    steps.insert(steps.end(), more.begin(), more.end());
    static_cast<IStepHandler&>(Match()).SynchronizeGeneratedSteps(steps);
  }
  // Moves all tokens of this device's player home except one, and starts the last one's flight home.
  static void BeginLastFlight() {
    const int slot = Match().OwnerPlayer()->SlotIndex;
    const auto tokens = Room()->GetPlayerTokens(slot);
    for (size_t i = 1; i < tokens.size(); i++) {
      tokens[i]->PositionId = slot;
      tokens[i]->TileType = ETokenHolderType::Home;
    }
    Room()->UpdateTokens();
    Move(tokens.front()->Id, slot, ETokenHolderType::Home);
  }
  // The player's balances after everything that was won has been presented.
  std::string Balances() {
    TappingPlayer player(*this);
    player.takesBonusCards = false;
    EXPECT_TRUE(player.PlayToLobby());
    TapThrough();
    Kill();
    EXPECT_TRUE(IsInLobby());
    return std::to_string(User().coins) + " coins, " + std::to_string(CountOf("key_green")) + " keys";
  }
};

struct Death {
  const char* name;
  bool hasOwnRooms;  // as in plain `./play`
  int frames;        // between the last step and the kill
};
class LastFlightDeathTest : public LastFlightTest, public testing::WithParamInterface<Death> {};

TEST_P(LastFlightDeathTest, LeavesTheVictoryToThePlayer) {
  hasOwnRooms = GetParam().hasOwnRooms;
  StartInLobby({.level = 9, .coins = 1000, .cities = 2});
  ASSERT_TRUE(Play());
  Wait(3);
  BeginLastFlight();
  Frames(GetParam().frames);
  Kill(20);
  EXPECT_EQ(Balances(), "1200 coins, 1 keys");
}

INSTANTIATE_TEST_SUITE_P(Of, LastFlightDeathTest,
                         testing::Values(Death{"OnlineAtOnce", false, 0}, Death{"OnlineAMomentLater", false, 1},
                                         Death{"OnlineInTheAir", false, 60}, Death{"AloneAtOnce", true, 1},
                                         Death{"AloneInTheAir", true, 60}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace ludo
