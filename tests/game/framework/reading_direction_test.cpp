/*
 * Switches the language back and forth and checks that texts, fonts, alignments and rows follow
 * and return to how they were built. The fixture starts in English on an empty canvas. Each test
 * adds widgets with their localising components, then changes the language and reads the widgets
 * again. Texts are read straight after the switch, while rows need a frame to be laid out.
 */
#include "core/localisation/localize.h"
#include "core/localisation/localize_horizontal_layout.h"
#include "core/localisation/localize_text.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class ReadingDirectionTest : public AppTest {
 protected:
  ReadingDirectionTest() {
    Localize::Connect(PreferenceManager::Store(), nullptr);
    Localize::Init(LanguageCode::EN);
  }
  SceneObject& canvas = Canvas::New(SceneObject::New("Root")).Object();
};

TEST_F(ReadingDirectionTest, TextsChangeSidesFontsAndWords) {
  Label& label = canvas.AddChild("Label").Add<Label>();
  label.SetFont(&Font::Heading());
  label.SetAnchor(TextAnchor::UpperLeft);
  label.Object().Add<LocalizeText>([](LocalizeText& text) {
    text.key = "!!RETRY";
    text.isUpper = true;
  });
  Label& plain = canvas.AddChild("Plain").Add<Label>();
  plain.Object().Add<LocalizeAlignment>();
  EXPECT_EQ(label.Text(), "RETRY");
  EXPECT_EQ(label.Style().anchor, TextAnchor::UpperLeft);

  label.Object().SetActive(false);
  Localize::SetLanguage(LanguageCode::AR);
  EXPECT_EQ(label.Text(), "إعادة") << "hidden texts follow too";
  EXPECT_EQ(label.Style().anchor, TextAnchor::UpperRight);
  // A centred text has no side to change, so only its font follows the language.
  EXPECT_EQ(plain.Style().anchor, TextAnchor::MiddleCenter);
  EXPECT_EQ(plain.Style().font, &Font::Heading());
  Localize::SetLanguage(LanguageCode::FR);
  EXPECT_EQ(label.Text(), "RÉESSAYER");
  EXPECT_EQ(label.Style().anchor, TextAnchor::UpperLeft);
  // The heading font was set before the component was added and must come back, while the plain
  // label returns to the running font.
  EXPECT_EQ(label.Style().font, &Font::Heading()) << "as it was built";
  EXPECT_EQ(plain.Style().font, &Font::Running());
}

TEST_F(ReadingDirectionTest, RowsBeginAtTheOtherEnd) {
  SceneObject& row = canvas.AddChild("Row");
  row.Rect().SetSize({500, 100});
  row.Add<HorizontalLayoutGroup>([](HorizontalLayoutGroup& group) {
    group.SetPadding({10, 20, 0, 0});
    group.SetSpacing(5);
    group.SetChildAlignment(TextAnchor::MiddleLeft);
  });
  row.Add<LocalizeHorizontalLayout>();
  for (const char* name : {"one", "two", "three"}) row.AddChild(name);
  SceneObject& grid = canvas.AddChild("Grid");
  grid.Add<GridLayoutGroup>().SetChildAlignment(TextAnchor::UpperLeft);
  grid.Add<LocalizeHorizontalLayout>([](LocalizeHorizontalLayout& layout) { layout.isHorizontal = false; });

  // Turns a child's middle, measured from the middle of the row, into its left edge measured from
  // the row's left edge. The children are 100 wide and the row 500.
  auto left = [&](const char* name) { return Find(name)->LocalPosition().x - 50 + 250; };
  Frames();
  EXPECT_EQ(left("one"), 10);
  Localize::SetLanguage(LanguageCode::AR);
  Frames();
  // The first child now ends at the right padding, 500 - 20 = 480, so the paddings keep their
  // sides. The second ends at 480 - 100 - 5 = 375. In English it began at 10 + 100 + 5 = 115.
  EXPECT_EQ(left("one") + 100, 480);
  EXPECT_EQ(left("two") + 100, 375);
  EXPECT_EQ(grid.Get<GridLayoutGroup>()->ChildAlignment(), TextAnchor::UpperRight);
  Localize::SetLanguage(LanguageCode::EN);
  Frames();
  EXPECT_EQ(left("two"), 115);
  EXPECT_EQ(grid.Get<GridLayoutGroup>()->ChildAlignment(), TextAnchor::UpperLeft);
}

}  // namespace
}  // namespace ludo
