#pragma once

#include <functional>
#include <string_view>

#include "core/theme/theme.h"

namespace ludo {
enum class ESocialType;
}

// Pieces that the settings, the account dialogs and the friends screen have in common.
namespace ludo::account_look {

// Text aligned to the side at which lines of the current language begin.
Label& LeadingText(SceneObject& parent, std::string name, float size, Vec2 box);
// A row whose first child stands at the side at which lines of the current language begin.
SceneObject& MirroredRow(SceneObject& parent, std::string name, Vec2 size, float spacing);
// A white symbol on a coloured disc. It is drawn flat, so that it doesn't look like a button.
inline constexpr Color Violet = Color::Hex(0x8A5BE0);
Image& Emblem(SceneObject& parent, Color color, std::string_view glyph, float size);

// A turning circle, which shows that the game waits for an answer.
Image& Circle(SceneObject& parent, float size);
// Shows the circle on a button, in place of its caption or picture, for as long as `isWaiting` says.
Image& ShowWaiting(Button& button, SceneObject& face, std::function<bool()> isWaiting);
// Shows the circle on a log-in button while the account is being bound to the player. The log-in sheet has closed by then, and the server
// may take a while.
void ShowBinding(Button& logIn, ESocialType type);

// A player's picture in a round frame, with the level on a star.
struct Portrait {
  SceneObject& object;
  Image& avatar;
  Label& level;

  static Portrait Build(SceneObject& parent, float size);
};
// Shows the picture at a web address. The previous picture disappears at once, even if the new one never arrives.
void ShowAvatar(Image& avatar, const std::string& url, bool isEmbedded);

}  // namespace ludo::account_look
