#include "../lobby/lobby_stage.h"
#include "core/ui/ui_button_sound.h"
#include "lobby/main/lobby_main_view.h"
#include "platform/device/screen.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"
#include "platform/ui/toggle.h"

namespace ludo {
namespace {

class TouchTest : public LobbyStage {
 protected:
  static Selectable* WidgetAt(Vec2 point) {
    SceneObject* touched = TapSearch::At(point);
    return touched ? touched->GetInParents<Selectable>() : nullptr;
  }
  // Whether a finger that lands there finds no button at all, though it lies as near as this to the middle of one.
  static bool IsLost(const Selectable& button, Vec2 point) {
    const Vec2 size = Screen::Size();
    const bool isOnScreen = point.x > 0 && point.y > 0 && point.x < size.x && point.y < size.y;
    const Mask* mask = button.Object().GetInParents<Mask>();
    return isOnScreen && !WidgetAt(point) && (!mask || mask->Object().Rect().ContainsScreenPoint(point));
  }
  void ExpectThatAllButtonsAnswer(const std::string& where) {
    SCOPED_TRACE(where);
    const float reach = 0.48F * TapSearch::FingerSize * Canvas::PixelsPerUnit();
    int seen = 0;
    for (Selectable* widget : Scenes::Root().GetAllInChildren<Selectable>()) {
      if (!dynamic_cast<Button*>(widget) && !dynamic_cast<Toggle*>(widget)) continue;
      EXPECT_TRUE(widget->soundsByItself || widget->Object().Get<UIButtonSound>()) << widget->Object().Name() << " is silent";
      const Vec2 middle = widget->Object().Rect().BoundsIn(Camera::View()).Center();
      if (!widget->IsActive() || !widget->IsInteractable() || WidgetAt(middle) != widget) continue;
      seen++;
      for (const Vec2 way : {Vec2{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
        EXPECT_FALSE(IsLost(*widget, middle + way * reach)) << widget->Object().Name() << " is too small, " << way.x << ", " << way.y;
    }
    EXPECT_GT(seen, 0);
  }
};

TEST_F(TouchTest, EveryButtonOfTheLobbySoundsAndIsAsLargeAsAFingertip) {
  StartInLobby({.level = 12, .coins = 50000, .cities = 3});
  ExpectThatAllButtonsAnswer("the lobby");
  for (const char* way : {"LobbyMainView/Play", "FriendsAndLocal", "Sandbox", "ShopTab", "CollectionsTab", "FriendsTab", "Items/ProfileTab",
                          "TopBar/Settings", "KeyBar", "CityInfo", "PlayerInfo"}) {
    TapAndWait(way, 0.8);
    ExpectThatAllButtonsAnswer(way);
    Press(Key::Escape);
    Wait(0.6);
    if (ViewName() != "LobbyMainView") ViewManager::Instance()->Change<LobbyMainView>();
    Wait(0.4);
  }
}

TEST_F(TouchTest, EveryButtonOfAMatchToo) {
  StartInLobby({.level = 12});
  StartMatch();
  ASSERT_TRUE(WaitFor("Mode/Info"));
  Wait(4);
  ExpectThatAllButtonsAnswer("the match");
  for (const char* way : {"History", "Emojis"}) {
    TapAndWait(way, 0.8);
    ExpectThatAllButtonsAnswer(way);
  }
}

}  // namespace
}  // namespace ludo
