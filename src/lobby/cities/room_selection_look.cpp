#include <algorithm>
#include <utility>

#include "core/theme/theme.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/cities/room_unlock_listeners.h"
#include "lobby/cities/rooms_selection_scroll.h"

namespace ludo {
namespace {

// The city in focus stands `FocusLift` units above this share of the carousel's height. So most of the extra height of a tall screen goes
// to the cities behind it.
constexpr float FocusShare = 0.2F, FocusLift = 215;
// On the curves below, the city in focus stands at 1. The next city behind it stands at `Next`, and the one after that at `Second`.
constexpr float Second = 1 / 3.0F, Next = 2 / 3.0F;

}  // namespace

SceneObject& RoomSelection::BuildFocus(SceneObject& stage, std::string name) {
  SceneObject& focus = theme::Box(stage, std::move(name));
  focus.Rect().SetAnchors({0.5F, FocusShare}, {0.5F, FocusShare});
  focus.Rect().SetAnchoredPosition({0, FocusLift});
  return focus;
}

RoomsSelectionScroll& RoomsSelectionScroll::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "Scroll");
  object.Add<Image>().color = colors::Clear;  // the sky between the islands can be dragged too
  SceneObject& content = theme::Fill(object, "Content");
  ScrollView& view = object.Add<ScrollView>([&](ScrollView& scroll) {
    scroll.content = content;
    scroll.takesWheel = false;
    scroll.decelerationRate = 0.002F;  // so that a flick moves on by one or two cities
  });

  // The curve can place cities only between x = 0 and the x of the positioner. The focus lies halfway between the two, so that the cities
  // can stand to its left and to its right.
  constexpr float Sway = 350;
  SceneObject& items = theme::Box(RoomSelection::BuildFocus(object, "Focus"), "Items");
  items.Rect().SetAnchoredPosition({-Sway, 0});
  SceneObject& positioner = theme::Box(items, "StartX");
  positioner.Rect().SetAnchoredPosition({2 * Sway, 0});

  return object.Add<RoomsSelectionScroll>([&](RoomsSelectionScroll& scroll) {
    scroll.scrollRect = view;
    scroll.itemsParent = items;
    scroll.startXCityPositioner = positioner;
    scroll.animationCurve = AnimationCurve({{0, 0, 0.8F, 0.8F}, {1, 1}});
    scroll.entryMinScale = 0.12F;
    scroll.entryMaxScale = 0.98F;
    scroll.posXAnimationCurve = AnimationCurve::Through({{0, 0.45F}, {Second, 0.8F}, {Next, 0.03F}, {1, 0.5F}});
    scroll.entryPosYAnimationCurve = AnimationCurve::Through({{0, 0}, {Second, 0.15F}, {Next, 0.36F}, {1, 1}});
    scroll.lockedCityAlphaAnimationCurve = AnimationCurve::Through({{0, 0}, {Second, 0.85F}, {Next, 1}, {1, 1}});
    scroll.lockAlphaAnimationCurve = AnimationCurve::Linear(0.85F, 1);
    scroll.exitMaxScale = 1.5F;
    scroll.endYExit = -900;
    scroll.exitScaleAnimationCurve = scroll.exitPosYAnimationCurve = AnimationCurve({{0, 0, 0.5F, 0.5F}, {1, 1, 1.5F, 1.5F}});
  });
}

void RoomsSelectionScroll::OnLayoutSettled() {
  const float sky = Object().Rect().Size().y * (1 - FocusShare) - FocusLift;
  if (std::exchange(startYEntry, sky) == sky) return;
  entryScaleAnimationCurve = AnimationCurve::Through({{0, 0}, {Second, 0.13F}, {Next, std::min(sky / 2200, 0.42F)}, {1, 1}});
  if (!itemPositions.empty()) UpdateScales();
}

RoomSelection& RoomSelection::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "RoomSelection");
  RoomsSelectionScroll& scroll = RoomsSelectionScroll::Build(object);
  object.Add<RoomUnlockRoomScrollingAnimationListener>();
  theme::Animate(object, "cities/carousel");
  return object.Add<RoomSelection>([&](RoomSelection& selection) {
    selection.roomItemsParent = scroll.ItemsParent();
    selection.roomItemTemplate = {&RoomSelectionItem::Build};
    selection.roomItemsSwipe = scroll;
  });
}

}  // namespace ludo
