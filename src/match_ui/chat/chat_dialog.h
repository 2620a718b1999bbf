#pragma once

#include "core/ui/dialog.h"
#include "match_ui/chat/player_message_group.h"
#include "platform/ui/button.h"
#include "platform/ui/scroll_view.h"

namespace ludo {

// One opponent at the head of the chat dialog. A tap mutes them, or lets them speak again.
class PlayerChatPanel : public Component {
 public:
  static PlayerChatPanel& Build(SceneObject& parent);

  void Init(IShownSeat& seat);
  // Shows the seat as it is now.
  void InitView();
  int SlotIndex() const;

  void OnCreate() override { overButton->onClick.Add({this, &PlayerChatPanel::ToggleMute}); }

 private:
  void ToggleMute();

  Ref<Image> playerAvatar, avatarFrame;
  Ref<SceneObject> leftContainer;
  Ref<Label> leftText, playerNameText;
  Ref<SceneObject> muteIndicator, unmuteIndicator;  // show whether a tap mutes or unmutes
  Ref<Button> overButton;

  IShownSeat* player = nullptr;
};

// The history of the match's chat, grouped by author, under a row of the opponents. It keeps the messages that it has shown, so its
// parameters contain only new ones. It stands above the chat bar, which stays usable.
class ChatDialog : public ADialog {
 public:
  // When there are more messages, the oldest are removed. Otherwise a player who floods the chat could freeze the other players' games.
  static constexpr size_t MaxMessages = 200;

  struct ChatDialogParameters : ADialogParameters {
    std::vector<NetworkChatMessage> Messages;
    std::vector<IShownSeat*> Players;
    Callback<void()> OnPlayerMute, OnPlayerUnmute;  // never called: the panels tell the seats themselves
  };
  static ChatDialogParameters ConstructParameters(std::vector<IShownSeat*> players, std::vector<NetworkChatMessage> messages,
                                                  Callback<void()> onPlayerMute, Callback<void()> onPlayerUnmute);
  // `area` must be the same as for `ChatBottomBar::Build`.
  static ChatDialog& Build(SceneObject& area);

  // Adds messages and scrolls to them, unless the user is reading further up.
  void AddMessages(bool containsOwnMessages, const std::vector<NetworkChatMessage>& messages);
  void UpdatePlayerPanels();

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;

 private:
  void AddPlayerPanels();
  void LayOutNewMessages();
  void ForgetOldestMessage();
  bool IsAtEnd() const;
  void ScrollToEnd();
  Routine ScrollToEndOnceLaidOut();

  float verticalScrollBorderDetectionRange = 0;  // scroll positions up to this one count as the end
  Ref<Label> disclaimerText;
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> playerMessageGroupsParent, chatPlayersContainer, emptyView;
  Template<PlayerMessageGroup> playerMessageGroupTemplate;
  Template<PlayerChatPanel> chatPlayerPanelTemplate;
  Ref<Button> newButton, closeButton;

  std::vector<NetworkChatMessage> newMessages;
  std::vector<IShownSeat*> players;
  std::vector<Ref<PlayerChatPanel>> playerPanels;
  std::vector<Ref<PlayerMessageGroup>> messageGroups;
  size_t messageCount = 0;  // in all groups
};

}  // namespace ludo
