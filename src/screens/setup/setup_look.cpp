/*
 * Builds the pieces and the page frame that several screens share, and returns references through
 * which each screen fills and changes them.
 */
#include "screens/setup/setup_look.h"

#include "core/theme/lights.h"
#include "platform/animation/animator.h"

namespace ludo::setup_look {

Animator& Resting(SceneObject& object, std::string_view clips) {
  Animator& animator = theme::Animate(object, clips);
  animator.SetEnabled(false);
  return animator;
}

Image& Panel(SceneObject& parent, std::string_view sprite) {
  // The shadow and the panel are children of `parent` like its contents, so a layout group there
  // would otherwise give them places in the row or column.
  theme::KeepOutOfLayout(theme::Shadow(parent, {30, 30, 16, 44}).Object());
  Image& panel = theme::Backing(parent, sprite);
  theme::KeepOutOfLayout(panel.Object());
  return panel;
}

SceneObject& ActiveCard(SceneObject& parent) {
  SceneObject& card = theme::Fill(parent, "Active");
  lights::Frame(card, "Glow", Color::Hex(0xFFC21A), 14);
  theme::Backing(card, "ui/button_gold");
  return card;
}

Toggle& Choice(SceneObject& object) {
  return object.Add<Toggle>([](Toggle& toggle) { toggle.dimsWhenDisabled = false; });
}

Page Page::Build(SceneObject& view, float titleWidth) {
  constexpr float headHeight = 170;
  SceneObject& container = theme::Fill(view, "Container");
  Image& background = theme::Backing(container, "chests/backdrop");
  // Anchored to the middle, the picture has a width of its own, whatever the screen's. It hangs in
  // the container and not in the safe area, so it can reach the screen's edges.
  background.Object().Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
  SceneObject& safe = theme::SafeFill(container);

  SceneObject& head = theme::Box(safe, "Head");
  head.Rect().SetAnchors({0, 1}, {1, 1});
  head.Rect().SetOffsets({0, -headHeight}, {0, 0});
  Button& close = theme::BackButton(head, "Close");
  Label& title = theme::PageTitle(head, "", titleWidth);

  VerticalLayoutGroup& body = theme::Column(safe, "Body", {}, 0);
  body.Object().Rect().Stretch({0, 0, headHeight, 36});
  body.SetExpanded(Sides::Height);
  // Filled by position, so the order has to match the members of Page.
  return {container, background, head, close, title, body.Object()};
}

}  // namespace ludo::setup_look
