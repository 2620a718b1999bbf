/*
 * Steers the view manager through a small lobby scene and checks what is visible after changes,
 * replacements, pauses and steps back. The fixture registers its scenes before it loads the lobby
 * and runs frames, so a test starts with three views in place and none shown. Results are read as
 * the joined names of the visible views, so two views shown at once would fail a comparison too.
 * Counters inside the views tell how often the manager called them.
 */
#include "core/managers/startup_service.h"
#include "core/ui/view.h"
#include "platform/base/errors.h"
#include "platform/object/scenes.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// The container is assigned inside the Add callback. IsShown later looks for a path such as
// "ShopView/Container", so the class name and the child's name must both stay as they are.
template <class T>
void AddView(SceneObject& root) {
  SceneObject& object = root.AddChild(ClassName<T>());
  SceneObject& container = object.AddChild("Container");
  object.Add<T>([&](T& view) { view.viewContainer = container; });
}

class ViewsTest : public AppTest {
 protected:
  struct Counted : AView {
    int inits = 0, shows = 0, texts = 0;
    void OnInitialize() override { inits++; }
    void OnShow(Callback<void()>) override { shows++; }
    void SetTexts() override { texts++; }
  };
  struct LobbyMainView : Counted {};
  struct ShopView : Counted {};
  struct CollectionsView : Counted {};
  // Deliberately not added to the lobby, to test a change to a view that the scene lacks.
  struct AbsentView : Counted {};

  ViewsTest() {
    Scenes::Register("Lobby", [](SceneObject& root) {
      AddView<LobbyMainView>(root);
      AddView<ShopView>(root);
      AddView<CollectionsView>(root);
    });
    Scenes::Register("Match", [](SceneObject&) {});
    Scenes::Load("Lobby");
    Frames();
  }
  static ViewManager& Views() { return *ViewManager::Instance(); }
  // The only view that is shown.
  std::string Shown() const {
    std::string shown;
    for (const char* name : {"LobbyMainView", "ShopView", "CollectionsView"})
      if (IsShown(std::string(name) + "/Container")) shown += name;
    return shown;
  }
  std::string Back() {
    Views().EscapeView();
    return Shown();
  }
};

TEST_F(ViewsTest, GoingBackFollowsTheWayThatThePlayerTook) {
  EXPECT_EQ(Shown(), "");
  EXPECT_FALSE(Views().Get<ShopView>()->Initialized());
  Views().Change<LobbyMainView>();
  Views().Change<ShopView>();
  Views().Change<CollectionsView>();
  EXPECT_EQ(Shown(), "CollectionsView");
  EXPECT_EQ(Back(), "ShopView");
  EXPECT_EQ(Back(), "LobbyMainView");
  EXPECT_EQ(Back(), "LobbyMainView") << "the first view is shown again";
  EXPECT_EQ(Views().Get<LobbyMainView>()->inits, 1);
  // One show comes from the first change and two from the steps back that ended here.
  EXPECT_EQ(Views().Get<LobbyMainView>()->shows, 3);

  Views().Change<ShopView>();
  // Takes the place of ShopView in the history, so the step back skips it.
  Views().ChangeViewToNextAndReplace<CollectionsView>();
  EXPECT_EQ(Back(), "LobbyMainView");
  Views().Change<ShopView>();
  // Leaves nothing below CollectionsView, so the step back shows it again.
  Views().ChangeViewToRoot<CollectionsView>();
  EXPECT_EQ(Back(), "CollectionsView");
}

TEST_F(ViewsTest, APausedViewIgnoresTheBackKeyUntilItGoesOn) {
  Views().Change<LobbyMainView>();
  Views().Change<ShopView>();
  Views().PauseView();
  EXPECT_EQ(Back(), "ShopView");
  // Remembered first, so that only the texts set by resuming are counted.
  int texts = Views().Get<ShopView>()->texts;
  Views().ResumeView();
  EXPECT_EQ(Views().Get<ShopView>()->texts, texts + 1);
  EXPECT_EQ(Back(), "LobbyMainView");
}

TEST_F(ViewsTest, AnUnknownViewChangesNothingOrIsAnErrorOfTheData) {
  Views().Change<LobbyMainView>();
  Views().Change<ShopView>();
  Views().Change<AbsentView>();
  EXPECT_EQ(Shown(), "ShopView");
  EXPECT_EQ(errors.size(), 1U);
  EXPECT_THROW(Views().Change("NoView"), MissingKeyError);
  // Unlike the change to AbsentView, the one that throws leaves ShopView hidden.
  EXPECT_EQ(Shown(), "");
  EXPECT_EQ(Back(), "LobbyMainView");
}

TEST_F(ViewsTest, AWishMadeInTheMatchOpensItsViewInTheLobby) {
  StartupService& startup = *StartupService::Instance();
  startup.SetNextView<ShopView>();
  Frames();
  EXPECT_EQ(startup.nextView, "") << "wishes of the frame in which it is made are forgotten";
  EXPECT_EQ(Shown(), "LobbyMainView");

  Scenes::Load("Match");
  Frames();
  EXPECT_EQ(Views().CurrentView(), nullptr);
  int called = 0;
  // Made after the frames of the match have run, this wish outlasts the load of the lobby until
  // ShowNextView uses it up.
  startup.SetNextView<ShopView>([&] { called++; });
  Scenes::Load("Lobby");
  Frames();
  Views().ChangeViewToRoot<LobbyMainView>();
  startup.ShowNextView();
  EXPECT_EQ(Shown(), "ShopView");
  EXPECT_EQ(called, 1);
  EXPECT_EQ(startup.nextView, "");
  EXPECT_EQ(Back(), "LobbyMainView");
}

}  // namespace
}  // namespace ludo
