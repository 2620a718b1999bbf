/*
 * Holds the layout and behaviour that the city popups share. BuildBubble is called once while a
 * popup is built. For each opening, SetParameters must come before Show, since it stores the city
 * that the derived popups read there and decides on the dimming. Show lifts the overlapping
 * objects above the dimmed screen, and Hide puts them back.
 */
#include "lobby/cities/city_popup.h"

#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "tutorial/ui_dynamic_canvas.h"

namespace ludo {

CityPopupParameters ACityPopup::ConstructParameters(float x, float y, bool isWorldPosition, std::shared_ptr<RoomData> room,
                                                    std::string title, bool hideOnOutsideTap) {
  CityPopupParameters parameters({x, y}, isWorldPosition);
  parameters.Title = std::move(title);
  parameters.RoomData = std::move(room);
  parameters.HideOnOutsideTap = hideOnOutsideTap;
  return parameters;
}

SceneObject& ACityPopup::BuildBubble(SceneObject& object, float width) {
  uiBlocker = theme::Fill(object, "Blocker");
  uiBlocker->SetActive(false);
  dusk = theme::Darken(*uiBlocker);

  // The container has no size of its own and serves as the point at which the arrow stands. The
  // panel and the arrow are placed relative to it.
  popupContainer = theme::Box(object, "Container", {0, 0});
  SceneObject& bubble = theme::Box(*popupContainer, "Bubble", {0, 0});
  bubble.Add<PopIn>();
  mainContainer = theme::Box(bubble, "Panel");
  mainContainer->Rect().Place({0.5F, 0}, {width, 0}, {0, 30});
  // The background belongs to the panel but must not take a place in its column, or the title and
  // the rows would be pushed aside by it.
  theme::KeepOutOfLayout(theme::Backing(*mainContainer, "ui/tooltip").Object());
  VerticalLayoutGroup& column = mainContainer->Add<VerticalLayoutGroup>();
  column.SetPadding({30, 30, 30, 44});
  column.SetSpacing(10);
  column.SetChildAlignment(TextAnchor::UpperCenter);
  theme::FitHeight(*mainContainer);
  Image& arrow = theme::Picture(bubble, "Arrow", "ui/tooltip_arrow");
  arrow.Object().Rect().Place({0.5F, 0}, arrow.Sprite()->size, {0, 4});

  titleText = theme::Shrinking(theme::Text(*mainContainer, "Title", "", 42));
  // The 60 units are the left and right padding of 30 each, so a panel of 860 gets a title of 800.
  titleText->Object().Rect().SetSize({width - 60, 64});
  unhideableTransforms = {mainContainer};
  return *mainContainer;
}

void ACityPopup::Initialize() {
  APopup::Initialize();
  hideOnOutsideTap = true;
}

void ACityPopup::SetParameters(const APopupParameters& parameters) {
  APopup::SetParameters(parameters);
  // The parameters must be CityPopupParameters, as ConstructParameters makes them.
  const auto& city = parameters.As<CityPopupParameters>();
  roomData = city.RoomData;
  titleText->SetText(city.Title);
  hideOnOutsideTap = city.HideOnOutsideTap;
  // A popup that a tap outside doesn't close was opened by the game, for the keys that fly into it. The screen must stay bright then,
  // because other rewards land on the lobby's counters.
  dusk->strength = hideOnOutsideTap ? 0.65F : 0.0F;
}

void ACityPopup::Show(Callback<void()> hidden) {
  // Lifting is needed only over a dimmed screen, so it is skipped when the popup doesn't close on
  // an outside tap. The objects get the orders 1, 2 and so on, in the order of the list.
  for (size_t i = 0; hideOnOutsideTap && i < overlappingObjects.size(); i++) {
    auto& lifted = overlappingObjects[i]->GetOrAdd<UIDynamicCanvas>();
    lifted.Initialize(SortingLayer::Highlight_UI, static_cast<int>(i) + 1, true);
    lifted.Highlight();
  }
  RectTransform& panel = mainContainer->Rect();
  // Cancels the container's horizontal offset. If the container stands at 250, the panel moves to
  // -250 within it and stays centred, while the arrow remains at 250.
  panel.SetAnchoredPosition({-popupContainer->Rect().AnchoredPosition().x, panel.AnchoredPosition().y});
  APopup::Show(std::move(hidden));
  Layout::RebuildNow(*mainContainer);  // the animation of flying keys may ask for its targets within this frame
}

void ACityPopup::Hide() {
  // An object that was never lifted may have no canvas, so each is checked before it is reset.
  for (const auto& object : overlappingObjects)
    if (auto* lifted = object->Get<UIDynamicCanvas>()) lifted->Reset();
  APopup::Hide();
  onHide = nullptr;
}

}  // namespace ludo
