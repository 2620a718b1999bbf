/*
 * Builds the lobby's speech bubble and connects its parts to a TutorialBubble. The container is a
 * row with the icon on one side and a column with message and button on the other. The component
 * is added last, because it takes references to parts that must exist by then.
 */
#include "core/theme/theme.h"
#include "tutorial/tutorial_bubble.h"
#include "tutorial/tutorial_config.h"

namespace ludo {

// The bubble hangs from the top of the screen and grows downwards with its text.
TutorialBubble& TutorialBubble::Build(SceneObject& parent) {
  SceneObject& object = theme::SafeFill(parent, "TutorialBubble");
  TutorialConfig::BringToFront(object);
  SceneObject& container = theme::Box(object, "Container");
  container.Rect().Place({0.5F, 1}, {960, 200}, {0, -220});
  theme::Animate(container, "tutorial/bubble");
  Image& speech = theme::Backing(container, "ui/speech");
  speech.takesTaps = false;
  // Otherwise the backing would take a place in the row beside the icon and the column.
  theme::KeepOutOfLayout(speech.Object());
  container.Add<HorizontalLayoutGroup>([](HorizontalLayoutGroup& row) {
    row.SetPadding({44, 44, 32, 40});
    row.SetSpacing(28);
    row.SetChildAlignment(TextAnchor::MiddleCenter);
    row.SetControlledSizes(Sides::Height);
  });
  theme::FitHeight(container);
  container.SetActive(false);

  Image& icon = theme::Icon(container, "Icon", "icons/dice", 150);
  icon.Object().Add<LayoutElement>().SetPreferred({150, 150});
  // The row controls only heights, so this width counts: with paddings of 44, 44 + 150 + 28 + 690
  // + 44 makes 956 of the container's 960.
  SceneObject& column = theme::Box(container, "Column", {690, 100});
  column.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& lines) {
    lines.SetSpacing(20);
    lines.SetControlledSizes(Sides::Both);
    lines.SetExpanded(Sides::Width);
  });
  Label& message = theme::Text(column, "Message", "", 44);
  Button& button = theme::TextButton(column, "Button", Tone::Green);
  button.Object().Add<LayoutElement>().SetPreferred({-1, 112});

  // The component sits on the outer object, which stays active while the container is switched
  // off, so hiding the bubble doesn't switch off the component that shows it again.
  return object.Add<TutorialBubble>([&](TutorialBubble& bubble) {
    bubble.container = container;
    bubble.message = message;
    bubble.icon = icon;
    bubble.tutorialButton = button;
    bubble.tutorialButtonMessage = theme::Caption(button);
    bubble.tutorialButtonBackground = button.Object().GetInChildren<Image>();
    bubble.layoutGroup = container;
  });
}

}  // namespace ludo
