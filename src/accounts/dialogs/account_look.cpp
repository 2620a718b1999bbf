/*
 * Builds small pieces of interface from the theme's parts and gives some of them behaviour. A
 * button that can wait gets a circle and a WaitingSign, which then asks a function in every frame
 * whether to show the circle or the button's usual face. ShowAvatar puts up the placeholder first
 * and then requests the picture, if there is an address.
 */
#include "accounts/dialogs/account_look.h"

#include <algorithm>

#include "accounts/social_handle_manager.h"
#include "core/localisation/localize_alignment.h"
#include "core/localisation/localize_horizontal_layout.h"
#include "platform/draw/sprite_library.h"
#include "services/util/util.h"

namespace ludo::account_look {

static constexpr const char* NoAvatar = "ui/avatar_placeholder";

Label& LeadingText(SceneObject& parent, std::string name, float size, Vec2 box) {
  Label& label = theme::Shrinking(theme::Text(parent, std::move(name), "", size));
  label.SetAnchor(TextAnchor::MiddleLeft);
  label.Object().Rect().SetSize(box);
  label.Object().Add<LocalizeAlignment>();
  return label;
}

SceneObject& MirroredRow(SceneObject& parent, std::string name, Vec2 size, float spacing) {
  SceneObject& row = theme::Row(parent, std::move(name), size, spacing).Object();
  row.Add<LocalizeHorizontalLayout>();
  return row;
}

// A corner radius of half the size makes the box a disc. A size of 100 gives a radius of 50 and a
// glyph of about 64.
Image& Emblem(SceneObject& parent, Color color, std::string_view glyph, float size) {
  Image& disc = theme::Paint(theme::Box(parent, "Emblem", {size, size}), color);
  disc.cornerRadius = size / 2;
  disc.takesTaps = false;
  theme::Icon(disc.Object(), "Glyph", "ui/glyph_" + std::string(glyph), size * 0.64F);
  return disc;
}

Image& Circle(SceneObject& parent, float size) {
  Image& circle = theme::Picture(parent, "Waiting", "ui/spinner_tint", {size, size});
  theme::Animate(circle.Object(), "accounts/spinner");
  return circle;
}

// Asks in every frame whether the button still waits, because a request can end in many ways.
class WaitingSign : public Component {
 public:
  std::function<bool()> isWaiting;
  Ref<SceneObject> circle, face;

  void OnUpdate() override {
    const bool isShown = isWaiting();
    circle->SetActive(isShown);
    face->SetActive(!isShown);
  }
};

// The circle stays hidden until an update of the sign finds the button waiting. The sign sits on
// the button and not on the circle or the face, because it switches each of those off in turn.
Image& ShowWaiting(Button& button, SceneObject& face, std::function<bool()> isWaiting) {
  Image& circle = Circle(button.Object(), 64);
  circle.Object().SetActive(false);
  // The function captures this call's parameters by reference, so Add has to run it before
  // ShowWaiting returns.
  button.Object().Add<WaitingSign>([&](WaitingSign& sign) {
    sign.isWaiting = std::move(isWaiting);
    sign.face = face;
    sign.circle = circle.Object();
  });
  return circle;
}

void ShowBinding(Button& logIn, ESocialType type) {
  ShowWaiting(logIn, theme::Caption(logIn).Object(), [type] { return SocialHandleManager::IsBinding(type); });
}

Portrait Portrait::Build(SceneObject& parent, float size) {
  SceneObject& object = theme::Box(parent, "Portrait", {size, size});
  Image& avatar = theme::Picture(object, "Avatar", NoAvatar, Vec2{size, size} * 0.88F);
  avatar.cornerRadius = size / 2;
  theme::Picture(object, "Frame", "ui/avatar_frame_tint", {size, size}).color = theme::Gold;
  // Small portraits keep a star of 76. A size of 200 gives a star of 88, but a size of 100 would
  // give only 44 and so gets 76.
  const float starSize = std::max(76.0F, size * 0.44F);
  SceneObject& star = theme::Picture(object, "Star", "lobby/level_star").Object();
  star.Rect().Place({1, 0}, {starSize, starSize}, {22, -14});
  Label& level = theme::Heading(star, "Level", "", std::max(28.0F, starSize * 0.38F));
  level.Object().Rect().Stretch({0, 0, starSize * 0.09F, 0});
  return {object, avatar, level};
}

void ShowAvatar(Image& avatar, const std::string& url, bool isEmbedded) {
  // The count also goes up for an empty address, where no new request follows.
  avatar.pictureRequests++;
  avatar.SetSprite(PackagedSprite(NoAvatar));
  if (!url.empty()) Util::ShowPicture(avatar, url, isEmbedded);
}

}  // namespace ludo::account_look
