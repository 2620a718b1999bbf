/*
 * Gives tests a small scene in which the end of a match can be shown without playing one.
 * MatchEndStage loads the scene and then fills the shared DataManager and GameData, so it has to
 * exist before a test shows a dialog or makes a reward from a configured item. RankedSeat and
 * EndedMatch answer the interface calls from plain fields, which a test sets to describe the match
 * it wants. The static helpers make the rewards that go into a chest.
 */
#pragma once

#include "core/localisation/localize.h"
#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "game/board/board_stage.h"
#include "match_ui/chat/player_message_bubble_popup.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/hints/board_bubble_hint_popup.h"
#include "match_ui/hints/in_game_hint_popup.h"
#include "match_ui/hints/tutorial_full_screen_dialog.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"

namespace ludo {

// A seat with only what the result of a match shows. The first seat is the user's.
struct RankedSeat : TestSeat {
  RankedSeat(int part, std::string name, int place, std::string avatar = "avatars/nia")
      : TestSeat(part, part), name(std::move(name)), avatar(std::move(avatar)), place(place) {}
  std::string GetPlayerName() override { return name; }
  std::string GetAvatarUrl() override { return avatar; }
  int GetPlace() override { return place; }
  // The slot picks the colour, so slot 2 asks for "board/avatar_frame_yellow". The index is used
  // unchecked and must stay within 0 to 3.
  SpritePtr GetColoredAvatarFrame() override {
    constexpr const char* colors[] = {"red", "green", "yellow", "blue"};
    return SpriteLibrary::Packaged().Get("board/avatar_frame_" + std::string(colors[GetSlotIndex()]));
  }

  std::string name, avatar;
  int place;
};

// The facts about a match that has ended, with a prize for the first `prizes` places.
struct EndedMatch : IGameInfoProvider {
  explicit EndedMatch(int prizes) {
    // Places count from 1: with two prizes the keys are 1 and 2, and place 3 has no entry at all.
    for (int place = 1; place <= prizes; place++) rewards[place] = std::make_shared<PrizedPlaceRewardData>();
  }
  bool GameIsStarted() override { return true; }
  bool IsGameStepPlaying() override { return false; }
  float GetMissedDecisionTime() override { return 0; }
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override { return rewards; }
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool) override { return nullptr; }
  bool IsSimpleBoard() override { return false; }
  bool IsTutorialMatch() override { return isTutorial; }
  bool IsTrainingMatch() override { return false; }
  bool IsPlayWithBotsMatch() override { return isAgainstBots; }
  bool IsPlayWithFriendsMatch() override { return isWithFriends; }
  bool ShowLeaderBoardRewards() override { return false; }
  std::string GetRoomConnectionType() override { return "normal"; }

  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> rewards;
  // Read anew through the getters at each call, so a test can switch a flag between two showings.
  bool isTutorial = false, isAgainstBots = false, isWithFriends = false;
};

// A match scene with only the dialogs, popups and hints that belong to a match, and the packaged configuration.
struct MatchEndStage {
  explicit MatchEndStage(AppTest& app) {
    // Tests compare English texts such as "1 token to win", so the language is set before a dialog
    // is built.
    Localize::Connect(PreferenceManager::Store(), nullptr);
    Localize::Init(LanguageCode::EN);
    Scenes::Register("MatchEnd", &MatchEndStage::Build);
    Scenes::Load("MatchEnd");
    app.Frames(2);
    DataManager& data = *DataManager::Instance();
    data.IsLoadingSceneCompleted = true;
    // Without this the result dialog offers no further match, even to a loser.
    data.configData->IsGameLooping = true;
    // Tests change this room directly, for example its entry fee, to steer the rewards derived
    // from it.
    GameData::CurrentRoom() = data.configData->roomsData.front();
    GameData::RewardData() = std::make_shared<GameRewardData>();
    GameData::RewardData()->rewardMultiplier = 2;
  }

  // Runs again for each load of "MatchEnd", which is how tests replace the scene while a dialog is
  // open. It is static and touches nothing but the root, so it needs no particular stage.
  static void Build(SceneObject& root) {
    root.AddChild("Camera").Add<Camera>();
    SceneObject& canvas = Canvas::New(root).Object();
    PlayerMessageBubblePopup::Build(canvas);
    BoardBubbleHintPopUp::Build(canvas);
    InGameHintPopUp::Build(canvas);
    EstimatedTimeDialog::Build(canvas, theme::Fill(canvas, "BehindSeats"));
    TutorialFullScreenDialog::Build(canvas);
    GameFinishDialog::Build(canvas);
    ChestRewardOpenDialog::Build(canvas);
  }

  static std::shared_ptr<RewardData> Reward(RewardType type, int value) {
    auto reward = std::make_shared<RewardData>();
    reward->Init(type, value);
    return reward;
  }
  // The id is looked up in the DataManager, so this works only once a stage has been built.
  static std::shared_ptr<RewardData> Item(const std::string& id, int value = 1) {
    auto reward = std::make_shared<RewardData>();
    reward->Init(DataManager::Instance()->GetCollectionItemDataById(id), value);
    return reward;
  }
  // The first configured collectible of this kind and rarity.
  static std::shared_ptr<RewardData> Item(CollectionItemType type, Rarity rarity, int value = 1) {
    for (const auto& item : DataManager::Instance()->configData->collectionItemsData.Get(type))
      if (item->itemRarity == rarity) return Item(item->id, value);
    // Stops the test at the lookup, so that a changed configuration does not end up as a null
    // reward in a chest.
    throw std::runtime_error("there is no such collectible");
  }
};

}  // namespace ludo
