/*
 * Builds the widgets of a chat group and of its lines, and stores them in the fields that the
 * filling methods use. A group is a row with an avatar of fixed size and a column for the lines. A
 * line holds the parts of a name and of a bubble at once, and ShowPlayerName or Init later hides
 * what it doesn't need. Dots and tails start hidden.
 */
#include "core/theme/theme.h"
#include "match_ui/chat/player_message_group.h"
#include "platform/draw/sprite_library.h"

namespace ludo {
namespace {

constexpr float RunAvatarSize = 104;

// An empty rectangle that layouts leave at its size.
SceneObject& FixedBox(SceneObject& parent, std::string name, Vec2 size) {
  SceneObject& box = theme::Box(parent, std::move(name), size);
  theme::KeepSize(box, size);
  return box;
}

Image& BuildColorDot(SceneObject& line) {
  SceneObject& place = FixedBox(line, "Dot", {20, 44});
  place.SetActive(false);
  Image& dot = theme::Paint(theme::Box(place, "Color", {20, 20}));
  // Half of the side of 20, which turns the square into a circle.
  dot.cornerRadius = 10;
  return dot;
}

// The tail of a bubble. It points to the author's avatar, which stands at the lower end of the group.
SceneObject& BuildBubbleTail(SceneObject& bubble, bool isFlipped) {
  SceneObject& tail = theme::Picture(bubble, "Tail", isFlipped ? "chat/tail_own" : "chat/tail").Object();
  // The two tails mirror each other: the own one is offset by 22 from the right edge, the other by
  // -22 from the left edge.
  tail.Rect().Place({isFlipped ? 1.0F : 0.0F, 0}, {32, 40}, {isFlipped ? 22.0F : -22.0F, 36});
  tail.SetActive(false);
  return tail;
}

}  // namespace

// The label stands between two dots, so the dot that is switched on decides on which side of the
// name the colour appears.
void ChatMessageItem::BuildName() {
  playerColorDot = BuildColorDot(Object());
  playerName = theme::Text(Object(), "Name", "", 30);
  playerName->color = theme::InkSoft;
  playerName->SetAnchor(TextAnchor::UpperLeft);
  // With namePaddingBottom at -30 the label is 72 high. The same negative padding in
  // ShowPlayerName takes 30 off again, so the name line needs 42.
  playerName->Object().Add<LayoutElement>().SetPreferred({-1, 42 - namePaddingBottom});
  playerColorDotRight = BuildColorDot(Object());
}

void ChatMessageItem::BuildBubble() {
  containerLayoutGroup = theme::Column(Object(), "Bubble", {}, 0);
  containerLayoutGroup->SetControlledSizes(Sides::Both);
  // An emoji bubble keeps these values: its picture of 112 makes it 180 wide and 150 high.
  containerLayoutGroup->SetPadding({34, 34, 16, 22});
  SceneObject& bubble = containerLayoutGroup->Object();
  background = theme::Backing(bubble, "chat/bubble");
  // Otherwise the column would stack the background as a row of its own, instead of leaving it
  // behind the content.
  theme::KeepOutOfLayout(background->Object());
  opponentBackgroundSprite = background->Sprite();
  ownerBackgroundSprite = PackagedSprite("chat/bubble_own");
  // Both kinds of bubble are high enough for the same tail.
  lastMessageNormalArrow = lastMessageEmojiNormalArrow = BuildBubbleTail(background->Object(), false);
  // The text and emoji fields of one side refer to the same tail object.
  lastMessageFlippedArrow = lastMessageEmojiFlippedArrow = BuildBubbleTail(background->Object(), true);

  message = theme::Text(bubble, "Message", "", 38);
  message->SetAnchor(TextAnchor::MiddleLeft);
  emojiContainer = FixedBox(bubble, "Emoji", {112, 112});
  emoji = theme::Fill(*emojiContainer, "Picture").Add<Image>();
  emoji->preserveAspect = true;
}

ChatMessageItem& ChatMessageItem::Build(SceneObject& parent) {
  HorizontalLayoutGroup& line = theme::Row(parent, "Line", {}, 10);
  line.SetControlledSizes(Sides::Both);
  line.SetChildAlignment(TextAnchor::UpperLeft);
  return line.Object().Add<ChatMessageItem>([&](ChatMessageItem& item) {
    item.messageLayoutGroup = line;
    item.BuildName();
    item.BuildBubble();
  });
}

PlayerMessageGroup& PlayerMessageGroup::Build(SceneObject& parent) {
  HorizontalLayoutGroup& run = theme::Row(parent, "Run", {}, 28);
  run.SetControlledSizes(Sides::Both);
  run.SetChildAlignment(TextAnchor::LowerLeft);
  // The wide side is opposite the avatar and keeps bubbles away from that edge. InitPlayer swaps
  // the two for the user's own group.
  run.SetPadding({20, 100, 0, 0});
  SceneObject& avatar = FixedBox(run.Object(), "Avatar", {RunAvatarSize, RunAvatarSize});
  VerticalLayoutGroup& lines = theme::Column(run.Object(), "Lines", {}, 6);
  lines.SetControlledSizes(Sides::Both);
  lines.SetExpanded(Sides::Width);
  LayoutElement& rest = lines.Object().Add<LayoutElement>();
  // No preferred width and a flexible share of 1 give the column the width that the avatar leaves,
  // whatever the length of its messages.
  rest.SetPreferred({0, -1});
  rest.SetFlexible({1, 0});
  return run.Object().Add<PlayerMessageGroup>([&](PlayerMessageGroup& group) {
    // A face of 92 in a frame of 104 leaves a rim of 6 on each side.
    constexpr float face = RunAvatarSize - 12;
    group.messageGroupLayoutGroup = run;
    group.playerAvatar = theme::Face(avatar, "Face", face);
    group.avatarFrame = theme::Picture(avatar, "Frame", "board/avatar_frame_red", {RunAvatarSize, RunAvatarSize});
    group.chatMessageItemsParent = lines.Object();
    group.chatMessageItemTemplate = {&ChatMessageItem::Build};
  });
}

}  // namespace ludo
