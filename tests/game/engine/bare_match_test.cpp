/*
 * Plays whole matches between bots and inspects what the room publishes and stores. Enter builds a
 * BareMatch, creates an offline room for it and may hand it a stored table to continue from. One
 * test looks at how steps are grouped into lists. The other plays matches under random rules,
 * keeps tables from the moments when a winner still had no place, and resumes a new match from
 * each of them.
 */
#include "bare_match.h"
#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/enums/rules.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

class BareMatchTest : public MatchRoomTest {
 protected:
  void SetUp() override {
    MatchRoomTest::SetUp();
    PrepareData(EGameType::VersusAI);
    // Static, so the document is read once and each test fills its configuration from it.
    static const std::shared_ptr<const ConfigDataModel> content = ReadConfigDocument();
    FillWorld(*DataManager::Instance()->configData, *content);
    FillSettings(*DataManager::Instance()->configData, *content);
    DataManager::Instance()->userData->finishedMatchesCount = 10;
  }

  template <class Enum>
  static Enum Draw() {
    // The upper bound of Random::Int is excluded. The members therefore have to be numbered from 0
    // without gaps, and below, MostOfARule + 1 lets the greatest permitted value be drawn too.
    return static_cast<Enum>(Random::Int(0, static_cast<int>(EnumMembers<Enum>().size())));
  }
  // The rules of one of the game modes, or random ones, as from the sandbox.
  static std::shared_ptr<LudoGameLogicSetup> DrawRules() {
    const auto& modes = DataManager::Instance()->configData->gameModesData;
    // Half of the draws return the mode's own setup object and not a copy, so the caller must not
    // change it.
    if (Random::Int(0, 2) == 0) return Random::Pick(modes)->GameLogicSetup;
    auto rules = std::make_shared<LudoGameLogicSetup>();
    const auto some = [] { return Random::Int(0, LudoGameLogicSetup::MostOfARule + 1); };
    const auto maybe = [] { return Random::Int(0, 2) == 1; };
    rules->predeployedTokensCount = some();
    rules->rocketSpotsCount = some();
    rules->silverDiceCount = some();
    rules->noSafeSpots = maybe();
    rules->twoDice = maybe();
    rules->captureToHome = maybe();
    rules->hasBlockers = maybe();
    rules->automaticDice = Draw<AutomaticDiceType>();
    rules->dicePlayType = Draw<DicePlayType>();
    rules->tileRespawnType = Draw<DynamicTileRespawnType>();
    rules->earlyVictoryType = Draw<EarlyVictoryRuleType>();
    return rules;
  }

  BareMatch& Enter(const std::shared_ptr<LudoGameLogicSetup>& rules, int playersCount, std::optional<RoomProperties> stored = {}) {
    SceneObject& object = SceneObject::New("Match");
    auto& runner = object.Add<NetworkGameRunner>();
    runner.Initialize("anna", settings);
    // Rules, seats and the stored table have to be in place before CreateRoom starts the session,
    // so they are set while the component is being added.
    BareMatch& match = object.Add<BareMatch>([&](BareMatch& m) {
      m.runner = runner;
      m.userId = "anna";
      m.stored = std::move(stored);
      m.MakeRules(rules, playersCount);
    });
    runner.onSessionStart.Add({&match, &TestMatch::Begin});
    NetworkGameArgs args;
    args.PlayersCount = static_cast<uint8_t>(playersCount);
    args.IsOffline = args.SuppressRoomEvents = true;
    EXPECT_TRUE(Await(runner.CreateRoom(args)));
    return match;
  }
};

// After each list of steps there is a pause. If the end of a turn came in a list of its own, the next seat would have to wait longer.
TEST_F(BareMatchTest, TheLastMoveOfATurnBringsItsEnd) {
  BareMatch& match = Enter(DataManager::Instance()->configData->gameModesData.front()->GameLogicSetup, 4);
  ASSERT_TRUE(match.PlayToEnd());
  const auto holds = [](const Steps& steps, auto kind) {
    return std::ranges::any_of(steps,
                               [&](const auto& step) { return std::dynamic_pointer_cast<typename decltype(kind)::type>(step) != nullptr; });
  };
  int ends = 0;
  // Begins with the second list, because a lone turn end is judged by the list before it. It may
  // stand alone only right after a throw, for example when the throw allows no move.
  for (size_t i = 1; i < match.received.size(); i++) {
    if (!holds(match.received[i], std::type_identity<TurnEndStep>())) continue;
    ends++;
    EXPECT_TRUE(match.received[i].size() > 1 || holds(match.received[i - 1], std::type_identity<DiceThrowStep>())) << "list " << i;
  }
  EXPECT_GT(ends, 20);
}

// The device can die between any two writes. A player whose tokens are all home by then must get the next place, whatever happens
// afterwards.
TEST_F(BareMatchTest, WhoHasBroughtTheTokensHomeGetsThePlaceWhereverTheMatchIsCut) {
  int cuts = 0, unpaid = 0;
  for (int number = 0; number < 80; number++) {
    // A fixed seed for each match gives the same rules and number of players on each run, so a
    // failure can be found again by its number.
    Random::Seed(static_cast<uint64_t>(number) + 1);
    const auto rules = DrawRules();
    const int playersCount = Random::Int(2, 5);
    SCOPED_TRACE(std::to_string(number) + ": " + std::to_string(playersCount) + " by " + rules->AllRules());

    BareMatch& match = Enter(rules, playersCount);
    // Stores the table before each write that concerns a player who has won.
    std::vector<RoomProperties> tables;
    match.onPropertyUpdated = [&] {
      const auto hasWon = [&](const auto& seat) {
        return static_cast<int>(match.Room().GetPlayerTokensInHome(seat->SlotIndex).size()) >= match.TokensToWin() &&
               match.Room().GetPlayerDynamic(seat->SlotIndex)->Place < 0;
      };
      // Keeps at most nine tables per match, and only from the gap between a winner's last needed
      // token coming home and the place being given. A place that isn't given yet is negative.
      if (tables.size() > 8 || !match.Room().GameStarted() || std::ranges::none_of(match.seats, hasWon)) return;
      // Storing the table and reading it back gives it the form that a restart would find.
      PreferenceManager::SetLastMatchState(match.Room().OfflineCustomProperties());
      tables.push_back(*PreferenceManager::GetLastMatchState());
    };
    ASSERT_TRUE(match.PlayToEnd()) << match.Standing();
    match.onPropertyUpdated = nullptr;

    for (const RoomProperties& table : tables) {
      BareMatch& next = Enter(rules, playersCount, table);
      std::vector<int> winners;
      int given = 0;
      for (const auto& seat : next.seats) {
        const int place = next.Room().GetPlayerDynamic(seat->SlotIndex)->Place;
        if (place > 0) given++;
        if (place < 0 && static_cast<int>(next.Room().GetPlayerTokensInHome(seat->SlotIndex).size()) >= next.TokensToWin())
          winners.push_back(seat->SlotIndex);
      }
      const std::string before = next.Standing();
      cuts++;
      unpaid += static_cast<int>(winners.size());
      ASSERT_TRUE(next.PlayToEnd()) << before << "\n" << next.Standing();
      // The place must be the next free one: if two places were given before the cut, the winner
      // gets the third, even though others may finish while the resumed match goes on.
      for (int slot : winners) EXPECT_EQ(next.Room().GetPlayerDynamic(slot)->Place, given + 1) << before << "\n" << next.Standing();
      next.Object().DestroyNow();
    }
    std::vector<int> places;
    for (const auto& seat : match.seats) places.push_back(match.Room().GetPlayerDynamic(seat->SlotIndex)->Place);
    std::ranges::sort(places);
    // Sorted, the places of four players must read 1, 2, 3, 4, so none is missing or given twice.
    for (int place = 1; place <= playersCount; place++) EXPECT_EQ(places[static_cast<size_t>(place - 1)], place) << match.Standing();
    match.Object().DestroyNow();
    if (HasFailure()) return;
  }
  EXPECT_GT(cuts, 80);
  EXPECT_GT(unpaid, 40) << "no cut was where it matters";
}

}  // namespace
}  // namespace ludo
