#pragma once

#include "screens/setup/bot_items.h"
#include "screens/setup/setup_view.h"

namespace ludo {

enum class PlayerModeType;

// Prepares a match without a stake: in a private room, which the player creates or joins with a code, or against bots, which needs no
// connection. The code of a new room is made later, in the match.
class LocalMultiplayerView : public ASetupView {
 public:
  static LocalMultiplayerView& Build(SceneObject& parent);

  void OnCreate() override;
  // Runs each time the view is shown, and then gives the bots their own names again.
  void Init() override;
  void Show(Callback<void()> onHideCallback) override;

  // The item of the match against bots; none when that mode isn't shown.
  PlayerModeItem* PlayWithBotsMode() const;
  void SelectBotsMode() const;

 private:
  void BuildFriendsPanel(SceneObject& panel);
  void BuildBotsPanel(SceneObject& panel);
  static SceneObject& BuildUnderline(SceneObject& parent);
  void FitUnderlines();

  PlayerModeType SelectedType() const { return selectedPlayerMode->Data()->playerModeType; }
  void PlayerModeChanged(PlayerModeItem& item) override;
  void ShowPanelOfMode();

  // --- friends ---
  void SetPlayWithFriendsView();
  void RoomCodeValueChanged(const std::string& code);
  void PasteRoomCode();
  void JoinRoom();

  // --- bots ---
  void SetPlayWithBotsView();
  void CreateBotCountItems();
  void CreateStaticBotItems();
  void BotsCountChanged(BotCountItem& item);
  void ActivateStaticBots();

  // --- the start ---
  void CreateRoom();
  void PlayGame();
  Routine PlayGameAsync();
  void InitGameData() const;
  void PlayGameWithBots() override { SelectBotsMode(); }

  Ref<SceneObject> friendsPanel, botsPanel;
  Ref<Label> roomCodeHeading, roomCodeError, joinButtonText;
  Ref<InputField> roomCodeInput;
  Ref<Button> pasteButton, joinButton;
  Ref<Image> joinButtonBackground;
  SpritePtr joinActiveImage, joinPassiveImage;
  Color activeOutlineColor, inactiveOutlineColor;
  Ref<SceneObject> underlineRow;
  Template<SceneObject> underlineTemplate{&BuildUnderline};
  Ref<ToggleGroup> botCountGroup;  // on the object that lays the items out
  Template<BotCountItem> botCountTemplate{&BotCountItem::Build};
  std::vector<Ref<StaticBotItem>> staticBotItems;  // the seats of the board, the player's first

  std::vector<Ref<SceneObject>> roomCodeUnderlines;
  size_t roomCodeCharacterCount = 0;
  std::vector<Ref<BotCountItem>> botCountItems;
  Ref<BotCountItem> selectedBotCount;
  bool isJoining = false;
  std::string roomName;
};

}  // namespace ludo
