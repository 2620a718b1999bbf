/*
 * Checks where layout groups put their children, how large they make them, and how often they do
 * the work. The tests build panels on a canvas, add boxes and a group, and let a frame pass or
 * call Layout::RebuildNow, since the places are read only after the layout has run. Places turns
 * the children's positions into distances from the parent's upper left corner, which the tests
 * compare with sums of paddings, spacings and sizes. Fitters and labels come in where a size
 * depends on the content.
 */
#include "platform/ui/layout_group.h"

#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class LayoutTest : public AppTest {
 protected:
  SceneObject& Panel(Vec2 size) {
    SceneObject& panel = canvas.AddChild("Panel");
    panel.Rect().SetSizeDelta(size);
    return panel;
  }
  static void AddBoxes(SceneObject& panel, std::initializer_list<Vec2> sizes) {
    for (Vec2 size : sizes) panel.AddChild("Box").Rect().SetSizeDelta(size);
  }
  // The places of the children: the distances of their upper left corners from the parent's, and their sizes.
  static std::vector<Rect> Places(SceneObject& panel) {
    std::vector<Rect> places;
    Rect outer = panel.Rect().Local();
    for (SceneObject* child : panel.Children()) {
      Rect inner = child->Rect().Local();
      // Left and Top are relative to each object's pivot, and y grows upwards. In a panel of 400 x
      // 200, with pivots in the middle, a box of 50 x 40 at (-165, 75) has its corner at (-190,
      // 95). The panel's is at (-200, 100), so the difference is (10, -5), and the place is 10 to
      // the right and 5 down.
      Vec2 corner = child->LocalPosition() + Vec2{inner.Left(), inner.Top()} - Vec2{outer.Left(), outer.Top()};
      places.push_back({corner.x, -corner.y, inner.width, inner.height});
    }
    return places;
  }
  SceneObject& canvas = Canvas::New(Scenes::Root()).Object();
};

TEST_F(LayoutTest, RowsAndColumns) {
  struct Case {
    const char* what;
    std::function<LinearLayoutGroup&(SceneObject&)> add;
    std::vector<Rect> places;
  };
  auto row = [](auto set) {
    return [set](SceneObject& panel) -> LinearLayoutGroup& {
      auto& group = panel.Add<HorizontalLayoutGroup>();
      // Left, right, top and bottom, which leaves 370 x 180 for the boxes. Aligned to the lower
      // right with a spacing of 30, they take 50 + 30 + 100 = 180 and end at 400 - 20 = 380, so
      // the first begins at 200. Their lower edges lie at 200 - 15 = 185.
      group.SetPadding({10, 20, 5, 15});
      set(group);
      return group;
    };
  };
  // Columns have no padding. With a spacing of 10 the boxes take 40 + 10 + 60 = 110 of the height
  // of 200, so in the middle they begin at 45.
  auto column = [](auto set) {
    return [set](SceneObject& panel) -> LinearLayoutGroup& {
      auto& group = panel.Add<VerticalLayoutGroup>();
      set(group);
      return group;
    };
  };
  using Group = LinearLayoutGroup&;
  // A panel of 400 x 200 with a box of 50 x 40 and one of 100 x 60.
  const Case cases[] = {
      {"as made, boxes keep their sizes and begin at the padding", row([](Group) {}), {{10, 5, 50, 40}, {60, 5, 100, 60}}},
      {"alignment moves them together, spacing apart",
       row([](Group g) { g.SetSpacing(30), g.SetChildAlignment(TextAnchor::LowerRight); }),
       {{200, 145, 50, 40}, {280, 125, 100, 60}}},
      {"reversed begins at the right padding", row([](Group g) { g.SetReversed(true); }), {{330, 5, 50, 40}, {230, 5, 100, 60}}},
      {"reversed alignment counts from the right",
       row([](Group g) { g.SetReversed(true), g.SetChildAlignment(TextAnchor::UpperRight); }),
       {{110, 5, 50, 40}, {10, 5, 100, 60}}},
      {"expanded without control shares the space around them",
       row([](Group g) { g.SetExpanded(Sides::Width), g.SetChildAlignment(TextAnchor::UpperCenter); }),
       {{65, 5, 50, 40}, {225, 5, 100, 60}}},
      {"controlled and expanded fills the row",
       row([](Group g) { g.SetExpanded(Sides::Both), g.SetControlledSizes(Sides::Both); }),
       {{10, 5, 185, 180}, {195, 5, 185, 180}}},
      {"a column in its middle",
       column([](Group g) { g.SetSpacing(10), g.SetChildAlignment(TextAnchor::MiddleCenter); }),
       {{175, 45, 50, 40}, {150, 95, 100, 60}}},
      {"a column from below", column([](Group g) { g.SetReversed(true); }), {{0, 160, 50, 40}, {0, 100, 100, 60}}},
  };
  // Where a row expands without controlling sizes, the 370 - 150 = 220 left over give each box 110
  // more room. The first is centered in 160 and begins at 10 + 55 = 65, the second in 210 and
  // begins at 170 + 55 = 225. With controlled sizes, both boxes get half of 370.
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    SceneObject& panel = Panel({400, 200});
    AddBoxes(panel, {{50, 40}, {100, 60}});
    one.add(panel);
    Frames();
    EXPECT_EQ(Places(panel), one.places);
  }
}

TEST_F(LayoutTest, SizesBetweenMinimumAndPreferredAndFlexibleShares) {
  struct Case {
    float width;
    std::vector<float> widths;
  };
  // The minimum is 20 + 60 and the preferred size 100 + 100. What remains is shared 1 to 3.
  for (const Case& one : {Case{60, {20, 60}}, {140, {60, 80}}, {200, {100, 100}}, {280, {120, 160}}}) {
    SceneObject& panel = Panel({one.width, 50});
    // Without control over the width the boxes would keep their own sizes, and the limits below
    // would have no effect.
    panel.Add<HorizontalLayoutGroup>().SetControlledSizes(Sides::Width);
    for (int i : {0, 1})
      panel.AddChild("Box").Add<LayoutElement>([&](LayoutElement& element) {
        element.SetMin({i ? 60.0F : 20.0F, -1});
        element.SetPreferred({100, -1});
        element.SetFlexible({i ? 3.0F : 1.0F, -1});
      });
    Frames();
    std::vector<Rect> places = Places(panel);
    // At 60 the boxes stay at their minimum and stick out. At 140, 60 of the 120 units between
    // minimum and preferred size are there, so each gets half of its own gap: 20 + 40 and 60 + 20.
    // At 280, the 80 left over are split into 20 and 60.
    EXPECT_EQ((std::vector<float>{places[0].width, places[1].width}), one.widths) << one.width;
  }
}

TEST_F(LayoutTest, Grids) {
  struct Case {
    const char* what;
    std::function<void(GridLayoutGroup&)> set;
    std::vector<Vec2> corners;
  };
  using Group = GridLayoutGroup&;
  // A panel of 260 x 300 with five cells of 100 x 50, 10 apart.
  const Case cases[] = {
      {"as many columns as fit", [](Group) {}, {{0, 0}, {110, 0}, {0, 60}, {110, 60}, {0, 120}}},
      {"aligned as a whole",
       [](Group g) { g.SetChildAlignment(TextAnchor::LowerRight); },
       {{50, 130}, {160, 130}, {50, 190}, {160, 190}, {50, 250}}},
      {"one row", [](Group g) { g.SetRows(1); }, {{0, 0}, {110, 0}, {220, 0}, {330, 0}, {440, 0}}},
      {"one column", [](Group g) { g.SetColumns(1); }, {{0, 0}, {0, 60}, {0, 120}, {0, 180}, {0, 240}}},
  };
  for (const Case& one : cases) {
    SceneObject& panel = Panel({260, 300});
    // The grid gives each box the size of a cell, so their own size must not matter.
    AddBoxes(panel, {{1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}});
    one.set(panel.Add<GridLayoutGroup>([](Group g) {
      g.SetCellSize({100, 50});
      g.SetSpacing({10, 10});
    }));
    Frames();
    std::vector<Vec2> corners;
    for (const Rect& place : Places(panel)) corners.push_back(place.Min());
    // Two columns take 210 of 260, three would take 320. Five cells then make three rows, 170
    // high, so aligned to the lower right the grid begins at (260 - 210, 300 - 170) = (50, 130). A
    // fixed single row doesn't wrap and runs out of the panel.
    EXPECT_EQ(corners, one.corners) << one.what;
  }
}

TEST_F(LayoutTest, FittedBubblesFollowTheirText) {
  SceneObject& list = Panel({600, 100});
  auto fit = [](SceneObject& object, ContentSizeFitter::Fit horizontal) {
    object.Add<ContentSizeFitter>().SetFit(horizontal, ContentSizeFitter::Fit::Preferred);
  };
  // The list doesn't control sizes, so it stacks the bubbles as large as their own fitters make
  // them. Each fitter in turn needs the text's size plus the padding, and one frame must be enough
  // for all these levels.
  list.Add<VerticalLayoutGroup>().SetSpacing(10);
  fit(list, ContentSizeFitter::Fit::Unconstrained);
  auto addBubble = [&](std::string_view text) -> Label& {
    SceneObject& bubble = list.AddChild("Bubble");
    bubble.Add<VerticalLayoutGroup>([](auto& group) {
      group.SetPadding({20, 20, 20, 20});
      group.SetControlledSizes(Sides::Both);
    });
    fit(bubble, ContentSizeFitter::Fit::Preferred);
    Label& label = bubble.AddChild("Text").Add<Label>();
    label.SetText(text);
    return label;
  };
  Label& first = addBubble("Hi");
  addBubble("Hello");
  Frames();
  Vec2 text = first.PreferredSize();
  std::vector<Rect> places = Places(list);
  EXPECT_EQ(places[0], (Rect{0, 0, text.x + 40, text.y + 40}));
  // The first bubble is text.y + 40 high, and the spacing adds 10. Two such bubbles and one
  // spacing make the list's 2 * text.y + 90, as both texts have one line.
  EXPECT_EQ(places[1].y, text.y + 50);
  EXPECT_EQ(list.Rect().Size().y, 2 * text.y + 90);

  first.SetText("Hi\nthere");
  Frames();
  EXPECT_GT(Places(list)[1].y, text.y + 60);
}

TEST_F(LayoutTest, OnlyWhatChangedIsArrangedOnceAFrame) {
  struct Counted : VerticalLayoutGroup {
    // Arrange runs once for each axis, so one complete pass counts as 2.
    int arranged = 0;
    void Arrange(Axis axis) override {
      arranged++;
      VerticalLayoutGroup::Arrange(axis);
    }
  };
  SceneObject& panel = Panel({100, 500});
  AddBoxes(panel, {{10, 10}, {10, 20}, {10, 30}});
  Counted& group = panel.Add<Counted>();
  Frames(5);
  EXPECT_EQ(group.arranged, 2);

  // Objects that are about to be destroyed have already left the layout.
  panel.Children()[0]->Destroy();
  panel.Children()[1]->SetActive(false);
  group.SetSpacing(5);
  AddBoxes(panel, {{10, 40}});
  panel.AddChild("Free").Add<LayoutElement>().SetIgnoreLayout(true);
  Layout::RebuildNow(panel);
  // The destroyed box is still among the children until the frame ends, so the new box is number
  // 3. Only the box of 30 and the spacing of 5 lie above it.
  EXPECT_EQ(Places(panel)[3].y, 35);
  // Five changes together cost a single pass.
  EXPECT_EQ(group.arranged, 4);
  Frames();
  // Now the destroyed box is gone and the numbers have moved up by one, but the place is the same.
  EXPECT_EQ(Places(panel)[2].y, 35);

  // A group that stretches with its parent reacts to a change of the parent's size.
  int before = group.arranged;
  panel.Rect().SetAnchors({0, 0}, {1, 1});
  Frames(3);
  // The new anchors change the panel's size once, so only one of the three frames arranges it.
  EXPECT_EQ(group.arranged, before + 2);
}

TEST_F(LayoutTest, HiddenPanelsCanBeArrangedAtOnce) {
  SceneObject& hidden = Panel({300, 300});
  hidden.SetActive(false);
  SceneObject& rows = hidden.AddChild("Rows");
  rows.Add<VerticalLayoutGroup>();
  // "Plain" has no group of its own, so the rebuild must pass through it to reach the group in
  // "Inner".
  SceneObject& inner = rows.AddChild("Plain").AddChild("Inner");
  inner.Rect().SetSizeDelta({100, 100});
  inner.Add<HorizontalLayoutGroup>();
  AddBoxes(rows, {{50, 50}});
  AddBoxes(inner, {{20, 20}, {20, 20}});
  Layout::RebuildNow(rows);
  // No frame has run. "Plain" keeps its initial height of 100, and the box follows below it.
  EXPECT_EQ(Places(rows)[1].y, 100);
  EXPECT_EQ(Places(inner)[1].x, 20);
}

}  // namespace
}  // namespace ludo
