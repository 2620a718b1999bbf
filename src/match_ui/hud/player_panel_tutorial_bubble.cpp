/*
 * Builds the speech bubble of the tutorial's opponent and fills it. The outer row spans its parent
 * and holds one box, whose own layout group sets the icon beside the text. Show shifts that box
 * through the left padding of the outer row. The widgets are made once in Build, so Show has to
 * replace everything that the last message set.
 */
#include "match_ui/hud/player_panel_tutorial_bubble.h"

#include "core/theme/theme.h"
#include "tutorial/tutorial_config.h"

namespace ludo {

void PlayerPanelTutorialBubble::Show(const PlayerPanelTutorialBubbleParameters& parameters) {
  Object().SetActive(true);
  // Only the left edge changes; the other margins from Build stay.
  Edges padding = horizontalLayoutGroup->Padding();
  padding.left = static_cast<float>(parameters.LeftOffset);
  horizontalLayoutGroup->SetPadding(padding);
  message->SetText(parameters.Text);
  icon->Object().SetActive(parameters.Image != nullptr);
  icon->SetSprite(parameters.Image);
  icon->color = parameters.Color;
  // Must follow the changes to text and icon, since both decide the size of the bubble.
  Layout::RebuildNow(horizontalLayoutGroup->Object());
}

PlayerPanelTutorialBubble& PlayerPanelTutorialBubble::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "TutorialPanelBubble");
  object.Rect().SetAnchors({0, 0.5F}, {1, 0.5F});
  object.Rect().SetSizeDelta({0, 200});
  TutorialConfig::BringToFront(object);
  auto& row = object.Add<HorizontalLayoutGroup>();
  row.SetPadding({0, 40, 0, 0});
  row.SetChildAlignment(TextAnchor::MiddleLeft);
  row.SetControlledSizes(Sides::Both);

  SceneObject& speech = theme::Box(object, "Speech");
  speech.Rect().SetPivot({0, 0.5F});
  theme::Animate(speech, "tutorial/bubble");
  Image &backing = theme::Backing(speech, "ui/speech"), &tail = theme::Picture(speech, "Tail", "ui/speech_arrow");
  backing.takesTaps = false;
  tail.Object().Rect().SetAnchors({0, 0.5F}, {0, 0.5F});
  tail.Object().Rect().SetAnchoredPosition({-8, 0});
  tail.Object().SetLocalRotation(-90);
  // The layout group would otherwise give the backing and the tail places in the row, beside the
  // icon and the text.
  for (Image* part : {&backing, &tail}) theme::KeepOutOfLayout(part->Object());
  speech.Add<HorizontalLayoutGroup>([](HorizontalLayoutGroup& contents) {
    contents.SetPadding({40, 40, 28, 36});
    contents.SetSpacing(20);
    contents.SetChildAlignment(TextAnchor::MiddleLeft);
    contents.SetControlledSizes(Sides::Both);
  });
  Image& icon = theme::Icon(speech, "Icon", "icons/dice");
  theme::KeepSize(icon.Object(), {110, 110});
  Label& message = theme::Text(speech, "Message", "", 42);

  return object.Add<PlayerPanelTutorialBubble>([&](PlayerPanelTutorialBubble& bubble) {
    bubble.horizontalLayoutGroup = row;
    bubble.message = message;
    bubble.icon = icon;
  });
}

}  // namespace ludo
