/*
 * Builds the hint bubble and connects its parts to a TutorialHintPopUp. The container holds two
 * children: the panel, which stacks icon, message and button, and the arrow beneath it. The panel
 * takes its width from the container and its height from its content, so the popup has to set only
 * the container's width.
 */
#include "core/theme/theme.h"
#include "tutorial/tutorial_config.h"
#include "tutorial/tutorial_hint_popup.h"

namespace ludo {

// The container's lower edge lies at the point that the bubble explains. The arrow stands there, and above it the panel, which grows
// upwards.
TutorialHintPopUp& TutorialHintPopUp::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "TutorialHintPopUp");
  SceneObject& container = theme::Box(object, "Container", {640, 300});
  container.Rect().SetPivot({0.5F, 0});
  TutorialConfig::BringToFront(object);

  SceneObject& panel = theme::Box(container, "Panel");
  // Anchored to both ends of the container's lower edge and with a width delta of 0, the panel is
  // exactly as wide as the container. Show relies on this when it turns the arrow's position into
  // an offset.
  panel.Rect().SetAnchors({0, 0}, {1, 0});
  panel.Rect().SetPivot({0.5F, 0});
  panel.Rect().SetSizeDelta({0, 200});
  // The 32 units below the panel leave room for the arrow.
  panel.Rect().SetAnchoredPosition({0, 32});
  theme::KeepOutOfLayout(theme::Backing(panel, "ui/speech").Object());
  panel.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& column) {
    column.SetPadding({40, 40, 32, 40});
    column.SetSpacing(20);
    column.SetChildAlignment(TextAnchor::MiddleCenter);
    column.SetControlledSizes(Sides::Both);
  });
  theme::FitHeight(panel);

  Image& icon = theme::Icon(panel, "Icon", "icons/dice");
  icon.Object().Add<LayoutElement>().SetPreferred({160, 120});
  Label& message = theme::Text(panel, "Message", "", 42);
  Button& button = theme::TextButton(panel, "Button", Tone::Green);
  button.Object().Add<LayoutElement>().SetPreferred({380, 112});
  // The arrow belongs to the container, because the panel's column would otherwise stack it below
  // the button.
  Image& arrow = theme::Picture(container, "Arrow", "ui/speech_arrow");
  arrow.Object().Rect().SetPivot({0.5F, 0});
  arrow.Object().Rect().SetAnchors({0.5F, 0}, {0.5F, 0});
  arrow.Object().Rect().SetAnchoredPosition({0, 0});

  return object.Add<TutorialHintPopUp>([&](TutorialHintPopUp& popup) {
    popup.popupContainer = container;
    popup.unhideableTransforms = {panel};
    popup.another = {&TutorialHintPopUp::Build};
    popup.scalablePanel = panel;
    popup.messageText = message;
    popup.icon = icon;
    popup.arrowTransform = arrow.Object();
    popup.button = button;
    popup.buttonTextComponent = theme::Caption(button);
  });
}

}  // namespace ludo
