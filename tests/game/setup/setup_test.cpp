/*
 * Works the setup screens of the lobby with taps and typed text, then checks which match comes
 * out: its kind, seats, rules and price. A test usually prepares a player with Open, makes its
 * choices and calls WaitForFirstRoll; after that, Started, Rules and Seats show the running match.
 * They need a match that has been started, since they read the global start data and the
 * controller in the scene. Where the app is killed and started again, the test checks what has
 * been stored.
 */
#include <set>

#include "../lobby/lobby_stage.h"
#include "accounts/dialogs/user_info_dialog.h"
#include "core/localisation/localize.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/enums/rules.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/unicode.h"
#include "platform/device/device.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/input_field.h"
#include "screens/setup/custom_rules.h"
#include "screens/setup/select_mode_view.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

class SetupTest : public LobbyStage {
 public:
  void Open(const std::string& button, const PreparedPlayer& player) {
    StartInLobby(player);
    Tap(button);
    Wait(0.5);
  }
  void Step(const std::string& button, int times) {
    while (times-- > 0) Tap("Stakes/" + button);
  }
  // Selecting the whole text first makes the typed one replace it instead of adding to it. This
  // doesn't end the input: callers do so with Enter or a tap elsewhere.
  void Replace(const std::string& field, std::string_view text) {
    Tap(field);
    Press(Key::SelectAll);
    Type(text);
  }
  bool WaitForFirstRoll() {
    // Play begins only when the match scene is there; if it doesn't come in time, nothing is
    // tapped and the result is false.
    return WaitUntil([] { return Scenes::ActiveName() == "Ludo"; }) && TappingPlayer(*this).PlayUntil("die");
  }

  std::string Fee() const { return TextOf("EntryFee/Fee"); }
  // A cast to a reference throws if the start data is of another kind, so a wrong match ends the
  // test instead of giving odd values.
  static const LudoGameStartData& Started() { return dynamic_cast<const LudoGameStartData&>(*GameData::GameStartData()); }
  static const LudoGameLogicSetup& Rules() { return dynamic_cast<const LudoGameLogicSetup&>(*Started().logicSetup); }
  // The seats that are taken.
  static std::vector<LudoPlayer*> Seats() {
    auto seats = Scenes::Find<LudoGameController>()->LudoPlayers();
    std::erase_if(seats, [](const LudoPlayer* seat) { return !seat->IsInitialized; });
    return seats;
  }
  static LocalAnalytics::Event LastEvent(std::string_view name) {
    const auto events = SentEvents(name);
    return events.empty() ? LocalAnalytics::Event{} : events.back();
  }
};

// --- online ---

TEST_F(SetupTest, TheOnlineMatchIsTheChosenOneAndCostsTheFeeThatWasShown) {
  Open("Play", {.level = 6, .coins = 1000});
  // Two steps lead from 100 to 300 coins, the stake fee_x3, which leaves 700 of the 1000.
  Step("Plus", 2);
  Tap("FourPlayers");
  Tap("GameModes/Classic");
  EXPECT_EQ(Fee(), "300") << "another mode keeps the stake";
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());

  EXPECT_EQ(Started().gameType, EGameType::Multiplayer);
  EXPECT_EQ(Seats().size(), 4U);
  EXPECT_EQ(Rules().id, "rules_classic");
  EXPECT_EQ(Rules().winnerChest->displayName, "Silver Chest");
  EXPECT_EQ(User().coins, 700);
  EXPECT_EQ(LastEvent("game_lobby_screen_start")["selected_entry_fee"], "300");
  End(Ending::Killed, 3600);
  Start();
  EXPECT_EQ(User().coins, 700);
  EXPECT_EQ(PreferenceManager::GetFeeMultiplier(), "fee_x3");
}

// If that stake isn't offered any more, the lowest one is selected, not the most expensive.
TEST_F(SetupTest, TheStakeOfTheLastStartIsOfferedAgain) {
  StartInLobby({.level = 6});
  const std::pair<const char*, const char*> cases[] = {{"", "Wooden Chest"}, {"fee_x2", "Copper Chest"}, {"fee_x10", "Wooden Chest"}};
  for (const auto& [stored, chest] : cases) {
    PreferenceManager::Store().SetText("preference_fee_multiplier", stored);
    Tap("Play");
    Wait(0.5);
    EXPECT_EQ(TextOf("ChestName"), chest) << stored;
    Step("Plus", 1);  // not played, so not remembered
    Tap("SelectModeView/Close");
    Wait(0.5);
    EXPECT_EQ(ViewName(), "LobbyMainView");
  }
}

// The first tap has opened this screen. The second one wasn't meant for the button that has appeared under the finger.
TEST_F(SetupTest, ADoubleTapOnWhatStoodThereBeforeStartsNothing) {
  StartInLobby({.level = 9});
  ViewManager::Instance()->Change<SelectModeView>();
  Frames(2);
  // The place of the button is measured while its screen is open, because the first tap on it
  // comes when the lobby stands there.
  const Vec2 start = Camera::WorldToScreen(Find("Start")->Position());
  ViewManager::Instance()->Change<LobbyMainView>();
  Wait(1);
  TapAt(start);
  ViewManager::Instance()->Change<SelectModeView>();
  // Only two frames pass between the taps, so the second counts as part of a double tap; the one
  // after a full second is accepted.
  Frames(2);
  Tap("Start");
  Wait(1);
  ASSERT_EQ(Scenes::ActiveName(), "MainScreen");
  EXPECT_EQ(ViewName(), "SelectModeView");
  Tap("Start");
  EXPECT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "Ludo"; }));
}

// If the player can't pay, a tap on "Start" switches to a cheaper city. The match there needs another tap, even after a pause.
TEST_F(SetupTest, ADoubleTapPaysForNoOtherCityThanTheOneItHasSeen) {
  StartInLobby({.level = 9, .cities = 4});
  // One coin less than the city's `minEntryFee`, so that "Start" must look for another city.
  User().coins = GameData::CurrentRoom()->minEntryFee - 1;
  clock->Advance(60'000'000);
  Tap("Play");
  Wait(0.5);
  const std::string dear = Fee();
  // The first tap moves the player to the cheaper city; the second follows at once and must not
  // pay there.
  Tap("Start");
  Tap("Start");
  Wait(1);
  ASSERT_EQ(Scenes::ActiveName(), "MainScreen");
  EXPECT_NE(Fee(), dear);
  Tap("Start");
  EXPECT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "Ludo"; }));
}

TEST_F(SetupTest, TheChestGrowsWithTheStakeAndALockedOneCannotBeStarted) {
  Open("Play", {.level = 3});
  const auto size = [this] { return Find("Stakes/Chest/Stand")->LocalScale().x; };
  const float smallest = size();
  Step("Minus", 1);
  EXPECT_FALSE(IsShown("chest_down"));
  Step("Plus", 1);
  EXPECT_GT(size(), smallest);
  EXPECT_TRUE(IsShown("chest_up"));

  // The first of these taps reaches the locked stake and the other two go no further, which is why
  // two steps down are enough to return to the smallest chest.
  Step("Plus", 3);
  EXPECT_EQ(TextOf("UnlockText"), "Unlocks at Level 6");
  EXPECT_TRUE(IsShown("chest_dust"));
  EXPECT_FALSE(IsShown("chest_up") || IsShown("stake_up") || IsShown("badge_up") || IsShown("EntryFee"));
  EXPECT_FALSE(Get<Button>("Start").IsInteractable());
  EXPECT_EQ(DataManager::Instance()->userData->feeMultiplierId, "fee_x2");
  Step("Minus", 2);
  EXPECT_EQ(size(), smallest);
  EXPECT_TRUE(Get<Button>("Start").IsInteractable());
}

TEST_F(SetupTest, ATapOnAStakeChoosesItAndSaysWhatOpensALockedOne) {
  Open("Play", {.level = 3});
  const std::string lowest = Fee();
  const auto stakes = Find("Stakes/Arc")->Children();
  const auto tap = [this](SceneObject& stake) { TapAt(stake.Rect().BoundsIn(Camera::View()).Center()); };
  tap(*stakes.back());
  EXPECT_EQ(TextOf("UnlockText").find("Unlocks at Level "), 0U);
  EXPECT_FALSE(Get<Button>("Start").IsInteractable());
  // Hiding the dust by hand makes its return proof of an answer to the second tap.
  Find("chest_dust")->SetActive(false);
  tap(*stakes.back());
  EXPECT_TRUE(IsShown("chest_dust")) << "a tap on the chosen padlock is answered, too";
  tap(*stakes.front());
  EXPECT_EQ(Fee(), lowest);
  EXPECT_TRUE(Get<Button>("Start").IsInteractable());
}

TEST_F(SetupTest, TheCardOfAModeShowsTheModesOwnPicture) {
  StartInLobby({.level = 2});
  for (const auto& mode : Config().gameModesData) {
    // Quick is given a picture that the package holds and the other modes one that it lacks, so
    // the latter have to fall back on the picture named after the mode.
    mode->featureImageUrl = mode->GameModeType == GameModeType::Quick ? "modes/bots" : "modes/not_in_this_version";
    mode->previewLevel = 0;
  }
  Tap("Play");
  Wait(0.5);
  const auto shown = [this](const std::string& part) { return Get<Image>("GameModes/" + part).Sprite(); };
  EXPECT_EQ(shown("Quick/Picture"), SpriteLibrary::Packaged().Get("modes/bots"));
  EXPECT_EQ(shown("Classic/Picture"), SpriteLibrary::Packaged().Get("modes/classic")) << "rather than none";
  EXPECT_EQ(shown("Zumvek/Lock/Shape"), SpriteLibrary::Packaged().Get("modes/zumvek"));
}

TEST_F(SetupTest, TooFewCoinsLeadToTheShop) {
  Open("Play", {.level = 3, .coins = 100});
  Tap("FourPlayers");
  Tap("GameModes/Classic");
  EXPECT_EQ(Get<Label>("EntryFee/Fee").color, colors::White);
  // The player has exactly 100 coins: the first stake can be paid, and the second, at 200, turns
  // the fee red.
  Step("Plus", 1);
  EXPECT_EQ(Get<Label>("EntryFee/Fee").color, (Color{1, 0, 0, 1}));
  Tap("Start");
  Wait(1);
  EXPECT_EQ(ViewName(), "ShopView");
  EXPECT_EQ(User().coins, 100);

  User().coins = 1000;
  // Coins have come in the meantime, so the way back from the shop leads to a match that can now
  // be paid: 1000 less 200 leaves 800.
  Press(Key::Escape);
  Wait(0.5);
  EXPECT_EQ(Fee(), "200") << "the choice waits for the player";
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(Seats().size(), 4U);
  EXPECT_EQ(Rules().id, "rules_classic");
  EXPECT_EQ(User().coins, 800);
}

TEST_F(SetupTest, TheOtherScreenLeavesNoChestOfAnotherModeBehind) {
  Open("Play", {.level = 4});
  Tap("FourPlayers");
  Tap("SelectModeView/Close");
  // Four players were chosen but never started. After the detour through the other screen, "Play"
  // offers two again, and the chest has to be the one for two.
  for (const char* widget : {"FriendsAndLocal", "LocalMultiplayerView/Close", "Play", "Start"}) {
    Wait(0.5);
    Tap(widget);
  }
  EXPECT_EQ(Started().playersCount, 2);
  const auto stake =
      DataManager::Instance()->GetFeeMultiplierData("fee_x1", PlayerModeType::TwoPlayer, DataManager::Instance()->userData->gameModeId);
  EXPECT_EQ(Rules().winnerChest->fixedRewards.front()->rewardValue, stake->chest->fixedRewards.front()->rewardValue);
}

TEST_F(SetupTest, WithoutANetworkBotsAreOfferedAndPlayForNothing) {
  Open("Play", {.level = 4, .coins = 500});
  SetOnline(false);
  Tap("Start");
  Wait(0.5);
  Tap("Play\nwith bots");
  Wait(0.5);
  EXPECT_EQ(LastEvent("no_internet_with_bots_click")["play_game_with_bots"], "bots");
  ASSERT_TRUE(IsShown("BotsPanel"));
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(Started().gameType, EGameType::VersusAI);
  EXPECT_EQ(User().coins, 500);
}

// Accra costs 200 coins, Lagos 100.
TEST_F(SetupTest, WhoIsTooPoorForACityIsLedToTheOneThatStillHasThem) {
  // 99 coins don't even pay for Lagos, so no cheaper city can be offered and the gift is.
  Open("Play", {.level = 6, .coins = 99, .cities = 2});
  Tap("Start");
  Wait(0.5);
  EXPECT_TRUE(IsShown("You are out of coins"));
  EXPECT_TRUE(IsShown("TakeGift")) << "which costs nothing";

  User().coins = 150;
  Tap("HomeTab");
  Wait(0.5);
  Tap("Play");
  Wait(0.5);
  EXPECT_EQ(TextOf("SelectModeView/Title"), "Accra");
  // The higher stake of Accra must not be carried over: in Lagos the fee is the lowest, 100.
  Step("Plus", 1);
  Tap("Start");
  Tap("Start");  // the second half of a double tap, which doesn't accept the new price
  Wait(0.5);
  EXPECT_TRUE(IsShown("In Lagos you can play for 100 coins!"));
  EXPECT_EQ(TextOf("SelectModeView/Title"), "Lagos");
  EXPECT_EQ(Fee(), "100");
  User().coins = 160;  // the coins of a purchase can arrive long after the player has left the shop
  Frames(2);
  EXPECT_TRUE(IsShown("160"));
  User().coins = 150;
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(User().coins, 50);

  // The same after a match that has left too little for the next one.
  User().coins = 120;
  GameData::CurrentRoom() = Config().roomsData[1];
  Scenes::Find<LudoGameController>()->NotEnoughCoin();
  ASSERT_TRUE(WaitFor("SelectModeView/Title", 10));
  EXPECT_EQ(TextOf("SelectModeView/Title"), "Lagos");
}

// The shop is unlocked at level 2, but the way to the free gift leads there earlier.
TEST_F(SetupTest, TheShopsTabIsOpenWhileTheShopIs) {
  Open("Play", {.coins = 50});
  Tap("Start");
  Wait(0.5);
  ASSERT_TRUE(IsShown("TakeGift") && IsShown("ShopTab"));
  EXPECT_FALSE(IsShown("ShopTab/Lock"));
  Tap("ShopTab");
  Wait(0.3);
  EXPECT_FALSE(IsShown("Coming Soon"));
  Tap("HomeTab");
  Wait(0.5);
  EXPECT_TRUE(IsShown("ShopTab/Lock"));
}

TEST_F(SetupTest, WhoHasNeitherCoinsNorAGiftTodayCanPlayWithBots) {
  Open("Play", {.level = 6, .coins = 99, .secondsToDailyGift = 3600, .isOnline = false});
  Tap("Start");
  ASSERT_TRUE(IsShown("You are out of coins"));
  Wait(0.5);
  Press(Key::Escape);
  Wait(0.5);
  EXPECT_FALSE(IsShown("You are out of coins"));
  ASSERT_TRUE(IsShown("SelectModeView/Start")) << "to choose something else";
  Tap("Start");
  Wait(0.5);
  Tap("ProblemExplanationDialog/Ok");
  Wait(0.5);
  ASSERT_TRUE(IsShown("BotsPanel"));
  Tap("LocalMultiplayerView/Start");
  EXPECT_TRUE(WaitForFirstRoll());
}

TEST_F(SetupTest, ATrainingMatchNeedsNoNetwork) {
  Open("Play", {.finishedMatches = 0});
  SetOnline(false);
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(Started().gameType, EGameType::Training);
}

TEST_F(SetupTest, WhoSkipsTheTutorialChoosesNoStakeBeforeAWinAndANameAfterIt) {
  StartInLobby({.hasChosenName = false, .hasWon = false});
  DialogManager::Instance()->Hide<UserInfoDialog>();
  Config().IsSkipTutorial = true;
  ViewManager::Instance()->Change<SelectModeView>();
  Wait(0.5);
  EXPECT_FALSE(IsShown("Stakes"));
  EXPECT_EQ(Fee(), "100");

  // After a win, "Start" first asks for a name, so the app is still in the lobby a second later;
  // "Go" accepts the name and begins.
  PreferenceManager::SetUserHasEverWonGame();
  Tap("Start");
  Wait(1);
  ASSERT_TRUE(IsInLobby());
  Tap("Go");
  EXPECT_TRUE(WaitForFirstRoll());
}

// --- bots and friends ---

TEST_F(SetupTest, TheChosenBotsTakeTheirSeatsUnderTheNamesTheyWereGiven) {
  Open("FriendsAndLocal", {.level = 4});
  Tap("PlayerModes/Bots");
  Wait(0.5);
  // Two bots fill seats 2 and 3. The user's own seat and the unused fourth can't be edited.
  Tap("Bots2");
  EXPECT_FALSE(Get<InputField>("Seat1/Name").IsInteractable());
  EXPECT_FALSE(Get<InputField>("Seat4/Name").IsInteractable());
  // Blanks alone are no name, so the bot goes back to "Pinga". The long name is only shown
  // shortened, as seven letters and three dots; the field brings it back whole when tapped, and
  // the match gets it whole too.
  Replace("Seat2/Name", "   ");
  Replace("Seat3/Name", "Grandmother Ọlá");
  Press(Key::Enter);
  EXPECT_EQ(Get<InputField>("Seat2/Name").Text(), "Pinga");
  EXPECT_EQ(Get<InputField>("Seat3/Name").Text(), "Grandmo...");
  Tap("Seat3/Name");
  EXPECT_EQ(Get<InputField>("Seat3/Name").Text(), "Grandmother Ọlá");
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());

  std::map<std::string, std::string> faces;
  for (const LudoPlayer* seat : Seats()) faces[seat->PlayerName] = seat->AvatarUrl;
  EXPECT_EQ(faces, (decltype(faces){{"Anna", User().userAvatarUrl}, {"Pinga", "avatars/penguin"}, {"Grandmother Ọlá", "avatars/parrot"}}));
  EXPECT_EQ(PreferenceManager::GetStaticBotsCount(), 2);
}

TEST_F(SetupTest, TheNameOfANewcomerFitsIntoTheirSeat) {
  Open("FriendsAndLocal", {.name = "Passenger_888"});
  Tap("PlayerModes/Bots");
  Wait(0.5);
  Label& name = *Get<InputField>("Seat1/Name").label;
  EXPECT_EQ(name.Text(), "Passenger_888");
  // At 13 characters the name is longer than the shortened names of bots, yet it must be shown
  // whole within the width of the field.
  EXPECT_LE(name.Layout().TextBounds().width, name.Object().Rect().Size().x);
}

TEST_F(SetupTest, AMatchGoesOnWhateverItsBotsAreCalled) {
  Open("FriendsAndLocal", {.level = 4});
  Tap("PlayerModes/Bots");
  Wait(0.5);
  Replace("Seat2/Name", std::string(300, 'W'));
  Press(Key::Enter);
  Tap("Start");
  ASSERT_TRUE(WaitForFirstRoll());
  // The name is taken from the match and not from the typed text, because only its staying the
  // same after the restart matters, not whether it was shortened.
  const std::string name = Seats().back()->PlayerName;
  End(Ending::Killed, 60);
  Start();
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(Seats().back()->PlayerName, name);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(SetupTest, AFriendJoinsARoomByItsCode) {
  Open("FriendsAndLocal", {.level = 4, .coins = 500});
  Tap("GameModes/Zumvek");
  Tap("Start");
  ASSERT_TRUE(WaitFor("RoomCodeDialog/Number"));
  const std::string code = TextOf("RoomCodeDialog/Number");

  OtherDevice ben(*this);
  ben.Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben"});
    his.Tap("FriendsAndLocal");
    his.Wait(0.5);
    his.Tap("RoomCode");
    // An Arabic zero counts as a digit and the letter is dropped, which leaves 01: two of the
    // eight digits, too few to join.
    his.Type("٠a1");
    EXPECT_EQ(his.Get<InputField>("RoomCode").Text(), "01");
    his.Tap("Join");
    EXPECT_EQ(his.TextOf("RoomCodeError"), "Enter 8 character code");
    std::string arabic;
    // Turns the code into Arabic digits: '7' is 7 places after '0' and becomes U+0667.
    for (char digit : code) AppendCharacter(arabic, U'٠' + static_cast<char32_t>(digit - '0'));
    // The pasted text has blanks around it and two digits too many, and the eight of the code must
    // still be found in it.
    Device::SetClipboardText("  " + arabic + "77\n");
    his.Tap("Paste");
    his.Tap("Join");
    his.WaitFor("RoomCodeDialog/Number");
  });
  Wait(1);
  Tap("RoomCodeDialog/Start");
  Wait(8);
  // A multiset keeps equal names, so a player who took two seats would be noticed.
  std::multiset<std::string> names;
  for (const LudoPlayer* seat : Seats()) names.insert(seat->PlayerName);
  EXPECT_EQ(names, (decltype(names){"Anna", "Ben"}));
  EXPECT_EQ(User().coins, 500);
  ben.Do([](GameStage&) { EXPECT_TRUE(Rules().twoDice) << "the host's rules count"; });
}

// --- the sandbox ---

class SandboxTest : public SetupTest, public testing::WithParamInterface<std::pair<const char*, EGameType>> {};

TEST_P(SandboxTest, PlaysByTheRulesThatWereSetAndStoresNothing) {
  Open("Sandbox", {.level = 4});
  EXPECT_FALSE(IsShown("Golden Dice Count")) << "a match against the computer has none";
  // The golden dice are hidden in a match against the computer, so another kind is chosen first.
  // The kind under test comes last, after the values have been entered.
  for (const char* card : {"Local", "Player 3", "Short Track", "Arrows"}) Tap(std::string(card) + "/Check");
  EXPECT_FALSE(IsShown("Dynamic Tiles Spawn")) << "there is none that could return";
  // More than the rules allow: 9 becomes 4 in the match, as the -1 for silver dice below becomes
  // 0.
  Replace("Rocket Tiles Count/Number", "9");
  // Three up and one down give 2. The letter is refused and changes nothing, and the 1 typed
  // afterwards becomes the count.
  for (const char* button : {"More", "More", "More", "Less"}) Tap(std::string("Golden Dice Count/") + button);
  Tap("Golden Dice Count/Number");
  Type("W");
  EXPECT_EQ(TextOf("Golden Dice Count/Number/Text"), "2");
  Type("1");
  Replace("Silver Dice Count/Number", "-1");
  Tap("No spawn/Check");
  Tap("Two Token/Check");
  Tap(std::string(GetParam().first) + "/Check");
  Tap("SettingsView/Play");
  EXPECT_NE(DataManager::Instance()->userData->multiplayerMatchPlayersCount, 3);
  Wait(3);
  EXPECT_EQ(IsShown("EstimatedTimeDialog/Container"), GetParam().second != EGameType::VersusAI);
  ASSERT_TRUE(WaitForFirstRoll());

  EXPECT_EQ(Started().gameType, GetParam().second);
  EXPECT_EQ(Seats().size(), 3U);
  EXPECT_TRUE(Scenes::Find<LudoGameController>()->BoardIsShort());
  EXPECT_TRUE(Rules().withArrows && !Rules().twoDice && !Rules().captureToHome && !Rules().noSafeSpots);
  // The page was filled in alike for the three kinds, but a match against the computer must ignore
  // the values for tiles and keep the default respawn.
  const bool hasTiles = GetParam().second != EGameType::VersusAI;
  EXPECT_EQ(std::tuple(Rules().rocketSpotsCount, Rules().goldenDiceCount, Rules().silverDiceCount),
            hasTiles ? std::tuple(4, 1, 0) : std::tuple(0, 0, 0));
  EXPECT_EQ(Rules().tileRespawnType, hasTiles ? DynamicTileRespawnType::Nospawn : DynamicTileRespawnType::Default);
  EXPECT_EQ(Rules().earlyVictoryType, EarlyVictoryRuleType::TwoTokens);

  // No game mode has these rules, so the match shows no mode's name.
  EXPECT_FALSE(IsShown("Mode/Info") || Scenes::Find<LudoGameController>()->HasGoals());
  // The rules come from no mode, so they must have been stored with the match to be there after a
  // restart.
  Kill();
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(Seats().size(), 3U);
  EXPECT_TRUE(Rules().withArrows && Rules().earlyVictoryType == EarlyVictoryRuleType::TwoTokens);
}

// The first of each pair is the card that the test taps, the second the kind of match it expects.
INSTANTIATE_TEST_SUITE_P(Kinds, SandboxTest,
                         testing::Values(std::pair("Local", EGameType::MultiplayerLocal), std::pair("Versus AI", EGameType::VersusAI),
                                         std::pair("Multiplayer", EGameType::Multiplayer)));

// Each choice on the page must have an effect on the rules.
TEST_F(SetupTest, EachChoiceOfTheSandboxMakesOtherRules) {
  for (const CustomRule& rule : CustomRules()) {
    std::set<std::string> texts;
    // A rule may have a highest number or a list of options. With three options this gives 2, so
    // 0, 1 and 2 are tried; the cast keeps an empty list at -1 instead of a huge unsigned value.
    const int most = std::max(rule.most, static_cast<int>(rule.options.size()) - 1);
    for (int chosen = 0; chosen <= most; chosen++) {
      LudoGameLogicSetup setup;
      setup.legTilesCount = LudoGameLogicSetup::ClassicLegTilesCount;
      rule.set(setup, chosen);
      // Init comes after the choice, since the id read below has to reflect it.
      setup.Init();
      const auto read = LudoGameLogicSetup::FromString(setup.id);
      ASSERT_TRUE(read) << setup.id;
      EXPECT_EQ(read->id, setup.id);
      texts.insert(setup.id);
    }
    // A choice without effect would repeat an id, and the set would be smaller than the number of
    // choices.
    EXPECT_EQ(texts.size(), static_cast<size_t>(most) + 1) << rule.name;
  }
}

TEST_F(SetupTest, TheSandboxSpeaksThePlayersLanguage) {
  Open("Sandbox", {.level = 4});
  Tap("SettingsView/Close");
  Wait(0.5);
  Localize::SetLanguage(LanguageCode::DE);
  Tap("Sandbox");
  Wait(0.5);
  EXPECT_EQ(TextOf("Two Dice/Name"), "Zwei Würfel");
  EXPECT_EQ(TextOf("Player 3/Name"), "3 Spieler");
  EXPECT_EQ(TextOf("SettingsView/Fee"), "Gratis");
  // The card is found by its German text, but the rule behind it must be the same.
  Tap("Zwei Figuren");
  Tap("SettingsView/Play");
  ASSERT_TRUE(WaitForFirstRoll());
  EXPECT_EQ(Rules().earlyVictoryType, EarlyVictoryRuleType::TwoTokens);
}

TEST_F(SetupTest, TheSandboxStartsNothingWithoutAWholeNumber) {
  Open("Sandbox", {.level = 4, .coins = 99});
  // A lone minus can be typed, as the beginning of a number, but it isn't one, so the start is
  // refused.
  Replace("Predeployed Tokens Count/Number", "-");
  Tap("SettingsView/Play");
  Wait(1);
  EXPECT_TRUE(IsInLobby());

  // In a match without rockets, their number isn't shown. So a wrong number must not prevent the start.
  Replace("Predeployed Tokens Count/Number", "0");
  Tap("Local/Check");
  Replace("Rocket Tiles Count/Number", "-");
  Tap("SettingsView/Play");
  Wait(1);
  EXPECT_TRUE(IsInLobby());
  Tap("Versus AI/Check");
  Tap("SettingsView/Play");
  EXPECT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "Ludo"; }, 5));
  EXPECT_TRUE(errors.empty());
}

}  // namespace
}  // namespace ludo
