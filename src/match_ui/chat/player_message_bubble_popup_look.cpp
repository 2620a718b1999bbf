/*
 * Builds the two speech bubbles, one for text and one for an emoji, at the same point of a holder
 * without size. Each is a chain of box, picture and content place, and this nesting is what the
 * popup's mirroring relies on: it flips the box and then turns back either the picture or the
 * content place. The popup's OnCreate resets these parts, so the callback of Add must set their
 * references.
 */
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "match_ui/chat/player_message_bubble_popup.h"

namespace ludo {
namespace {

struct Bubble {
  SceneObject& rect;
  Image& picture;
  SceneObject &upArrow, &downArrow;
};

// The bubble's tail, near its lower left corner, points at the middle of its parent. The tails are children of the picture, which is
// mirrored back when the bubble is flipped, so they keep their directions.
Bubble BuildBubble(SceneObject& parent, std::string name, Vec2 size) {
  constexpr float tail = 62, gap = 34;
  SceneObject& rect = theme::Box(parent, std::move(name), size);
  // With the pivot in this corner, a bubble resized for its text grows up and to the right, and
  // the tail doesn't move.
  rect.Rect().SetPivot({0, 0});
  // The arrow sits 62 from the bubble's left edge, so shifting the bubble by -62 brings the arrow
  // to x = 0 of the parent.
  rect.Rect().SetAnchoredPosition({-tail, gap});
  Image& picture = theme::Backing(rect, "ui/speech");
  picture.takesTaps = false;
  auto arrow = [&](std::string which, bool isUp) -> SceneObject& {
    SceneObject& one = theme::Picture(picture.Object(), std::move(which), "ui/speech_arrow").Object();
    one.Rect().SetAnchors({0, isUp ? 1.0F : 0.0F}, {0, isUp ? 1.0F : 0.0F});
    one.Rect().SetPivot({0.5F, 1});
    // The arrow reaches 8 into the bubble, so that no gap shows between them. The upper one hangs
    // from the same pivot and is flipped, so it sticks out upwards.
    one.Rect().SetAnchoredPosition({tail, isUp ? -8.0F : 8.0F});
    if (isUp) one.SetLocalScale({1, -1});
    return one;
  };
  SceneObject& up = arrow("UpArrow", true);
  return {rect, picture, up, arrow("DownArrow", false)};
}

}  // namespace

PlayerMessageBubblePopup& PlayerMessageBubblePopup::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "PlayerMessageBubblePopup");
  SceneObject& container = theme::Box(object, "Container", {0, 0});
  SceneObject& holder = theme::Box(container, "Message", {0, 0});
  holder.Add<PopIn>();
  // This size is just a start, since ShowMessage fits the bubble to each text. The emoji's bubble
  // keeps its size.
  const Bubble text = BuildBubble(holder, "TextBubble", {420, 130});
  const Bubble emoji = BuildBubble(holder, "EmojiBubble", {190, 180});

  SceneObject& textRect = theme::Box(text.picture.Object(), "TextPlace");
  // The side insets add up to 72 and the others to 58. ShowMessage adds 80 and 66 to the size of
  // the text, which leaves 8 to spare each way; change these numbers together.
  textRect.Rect().Stretch({36, 36, 24, 34});
  Label& words = theme::Text(textRect, "Text", "", 40);
  words.Object().Rect().Stretch();
  SceneObject& imageRect = theme::Box(emoji.picture.Object(), "EmojiPlace");
  imageRect.Rect().Stretch({24, 24, 20, 28});
  Image& face = theme::Icon(imageRect, "Emoji", "ui/emoji");
  face.Object().Rect().Stretch();

  return object.Add<PlayerMessageBubblePopup>([&](PlayerMessageBubblePopup& popup) {
    popup.popupContainer = container;
    popup.another = {&PlayerMessageBubblePopup::Build};
    popup.messageContainerRect = holder;
    popup.messageBubbleRect = text.rect;
    popup.emojiBubbleRect = emoji.rect;
    popup.messageTextRect = textRect;
    popup.messageImageRect = imageRect;
    popup.messageTextBubbleImage = text.picture;
    popup.messageEmojiBubbleImage = emoji.picture;
    popup.textUpArrow = text.upArrow;
    popup.textDownArrow = text.downArrow;
    popup.emojiUpArrow = emoji.upArrow;
    popup.emojiDownArrow = emoji.downArrow;
    popup.messageText = words;
    popup.emojiImage = face;
  });
}

}  // namespace ludo
