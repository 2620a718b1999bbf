/*
 * Drives the UI widgets with simulated fingers, keys and frames and checks what they report and
 * draw. Each test builds its objects below one canvas; listeners append lines to a shared trace,
 * which Taken hands over and empties, so a comparison covers just the events since the one before.
 * The tests count on a canvas unit being one pixel, on (540, 960) being the middle of the screen
 * and on y growing upwards. The scrolling tests add a view with tall content, which the list test
 * fills from a source that counts its requests.
 */
#include <cmath>
#include <limits>

#include "platform/device/device.h"
#include "platform/device/screen.h"
#include "platform/device/screen_keyboard.h"
#include "platform/draw/renderer.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/mask.h"
#include "platform/ui/recycling_list.h"
#include "platform/ui/slider.h"
#include "platform/ui/tap_search.h"
#include "platform/ui/toggle.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class WidgetsTest : public AppTest {
 protected:
  SceneObject& AddBox(std::string name, Vec2 at = {}, Vec2 size = {100, 100}) {
    SceneObject& object = canvas.AddChild(std::move(name));
    object.Rect().SetSizeDelta(size);
    object.Rect().SetAnchoredPosition(at);
    object.Add<Image>();
    return object;
  }
  std::vector<std::string> Taken() { return std::exchange(trace, {}); }
  using Lines = std::vector<std::string>;

  Lines trace;
  SceneObject& canvas = Canvas::New(Scenes::Root()).Object();
};

TEST_F(WidgetsTest, TogglesOfAGroup) {
  auto& group = canvas.Add<ToggleGroup>();
  auto add = [&](const std::string& name, float x) -> Toggle& {
    Toggle& toggle = AddBox(name, {x, 0}).Add<Toggle>([&](Toggle& t) { t.SetGroup(&group); });
    toggle.onValueChanged.Add({this, [this, name](bool on) { trace.push_back(name + (on ? " on" : " off")); }});
    return toggle;
  };
  Toggle &a = add("a", -200), &b = add("b", 0), &c = add("c", 200);
  a.SetOn(true);
  a.SetOn(true);
  Tap("b");
  EXPECT_EQ(Taken(), (Lines{"a on", "a off", "b on"}));
  Tap("b");
  EXPECT_TRUE(b.IsOn());
  c.SetInteractable(false);
  Tap("c");
  EXPECT_EQ(Taken(), Lines{});
  c.SetOn(true);
  // c could be switched on by code though a finger can't use it. Switching a on silently also
  // takes c off, and neither listener hears of it.
  a.SetOnSilently(true);
  EXPECT_EQ(Taken(), (Lines{"b off", "c on"}));
  EXPECT_FALSE(c.IsOn());

  // After a screen has been rebuilt, its old toggles exist beside the new ones for the rest of the frame.
  a.Object().Destroy();
  // A destroyed object lasts until the end of the frame, but the group must stop counting a at
  // once. Otherwise switching d on would switch a off and report that too.
  EXPECT_EQ(group.ActiveToggle(), nullptr);
  add("d", 300).SetOn(true);
  Frames();
  EXPECT_EQ(Taken(), (Lines{"d on"}));
}

TEST_F(WidgetsTest, AButtonThatCantBeUsedStillFeelsTheFinger) {
  Button& button = AddBox("Button", {}, {400, 400}).Add<Button>();
  button.SetInteractable(false);
  button.onClick.Add({this, [this] { trace.push_back("clicked"); }});
  // Lets the button change an untouched view: the length that a unit vector along x has afterwards
  // is the scale.
  const auto drawnScale = [&] {
    DrawList list;
    DrawContext context{list, {}};
    button.BeginDraw(context);
    return context.view.ApplyVector({1, 0}).x;
  };
  Input::FeedPress(Screen::Size() / 2);
  Frames(2);
  EXPECT_LT(drawnScale(), 0.99F);
  Wait(1);
  EXPECT_EQ(drawnScale(), 1) << "also while the finger rests there";
  Input::FeedRelease(Screen::Size() / 2);
  Frames(2);
  EXPECT_EQ(Taken(), Lines{});
}

TEST_F(WidgetsTest, SlidersSurviveEveryNumber) {
  Slider& slider = AddBox("Bar", {}, {400, 50}).Add<Slider>();
  slider.onValueChanged.Add({this, [this](float value) { trace.push_back(std::to_string(value)); }});
  const float infinite = std::numeric_limits<float>::infinity();
  // Six values make five events: 0.5, 1, 0, 1 and 0 for NAN each differ from the value before,
  // while -1 is kept as 0, which it already was.
  for (auto [given, kept] : {std::pair{0.5F, 0.5F}, {7, 1}, {-infinite, 0}, {infinite, 1}, {NAN, 0}, {-1, 0}}) {
    slider.SetValue(given);
    EXPECT_EQ(slider.Value(), kept);
  }
  EXPECT_EQ(Taken().size(), 5U);
  Tap("Bar");
  EXPECT_EQ(slider.Value(), 0);
  slider.SetInteractable(true);
  Drag("Bar", {100, 0});
  // The drag starts in the middle, at 200 of 400, and ends at 300: 300 / 400 = 0.75.
  EXPECT_FLOAT_EQ(slider.Value(), 0.75F);
}

TEST_F(WidgetsTest, TextIsTypedWithinItsLimits) {
  InputField& field = AddBox("Name").Add<InputField>();
  field.onValueChanged.Add({this, [this](const std::string& text) { trace.push_back(text); }});
  field.characterLimit = 5;
  // Cut to "abcde", which is reported. The same text again and the silent one add nothing.
  field.SetText("abcdefg");
  field.SetText("abcde");
  field.SetTextSilently("abcd");
  EXPECT_EQ(Taken(), (Lines{"abcde"}));

  Type("not editing");
  EXPECT_FALSE(ScreenKeyboard::IsVisible());
  Tap("Name");
  EXPECT_TRUE(ScreenKeyboard::IsVisible());
  // One character that counts twice no longer fits, and is not cut in half.
  Press(Key::End);
  // The text is "abcd" with a limit of 5, and 4 + 2 is too many. After the Backspace 3 + 2 fits
  // exactly, so the x behind it is refused.
  Type("😀");
  Press(Key::Backspace);
  Type("😀x");
  EXPECT_EQ(Taken(), (Lines{"abc", "abc😀"}));

  field.accepts = InputField::IsDigit;
  Device::SetClipboardText("1\n2x3");
  // The paste replaces everything and keeps the digits, "123". Left puts the caret before the 3,
  // Cut has no selection and does nothing, and Delete takes the 3.
  Press(Key::SelectAll);
  Press(Key::Paste);
  Press(Key::Left);
  Press(Key::Cut);
  Press(Key::Delete);
  EXPECT_EQ(Taken(), (Lines{"123", "12"}));
  Press(Key::SelectAll);
  Type("٠۹५x１");
  EXPECT_EQ(Taken(), (Lines{"0951"}));

  // A listener may take back what was typed.
  field.onValueChanged.Add({this, [&](const std::string&) { field.SetTextSilently("7"); }});
  Type("9");
  EXPECT_EQ(field.Text(), "7");

  field.Object().SetActive(false);
  EXPECT_FALSE(ScreenKeyboard::IsVisible());
  field.Activate();
  EXPECT_EQ(InputField::Edited(), nullptr);
}

// A button of 40 units on a large one, with another small one beside it.
TEST_F(WidgetsTest, ASmallButtonIsHitFromHalfAFingertipAwayButNeverThroughAnother) {
  const auto at = [](float x, float y) {
    SceneObject* found = TapSearch::At(Vec2{540, 960} + Vec2{x, y});
    return found ? found->Name() : "";
  };
  AddBox("Card", {}, {500, 500}).Add<Button>();
  Button& small = AddBox("Small", {}, {40, 40}).Add<Button>();
  AddBox("Neighbour", {70, 0}, {40, 40}).Add<Button>();
  Frames(2);
  // The edge of Small is at 20, so -50 is 30 away from it and still counts, while -60 is 40 away
  // and falls to the card beneath.
  EXPECT_EQ(at(-50, 0), "Small");
  EXPECT_EQ(at(0, 50), "Small");
  EXPECT_EQ(at(-60, 0), "Card");
  // At 30 the edge of Small is 10 away and that of Neighbour, at 50, is 20 away; at 40 it is the
  // other way round.
  EXPECT_EQ(at(30, 0), "Small") << "the nearer of two";
  EXPECT_EQ(at(40, 0), "Neighbour");
  small.SetInteractable(false);
  EXPECT_EQ(at(-50, 0), "Card");
  small.SetInteractable(true);
  AddBox("Cover", {}, {800, 800});
  Frames(2);
  EXPECT_EQ(at(-50, 0), "Cover");
}

TEST_F(WidgetsTest, MasksCutOffWhatIsNotLiftedOutOfThem) {
  // Window reaches from 490 to 590 and Wide from 340 to 740, so x = 640 lies in Wide but outside
  // the mask.
  SceneObject &window = AddBox("Window"), &wide = window.AddChild("Wide");
  window.Add<Mask>();
  wide.Rect().SetSizeDelta({400, 100});
  wide.Add<Image>([](Image& image) { image.SetSprite(Image::Plain()); });
  auto brightness = [](int x) {
    DrawList list;
    DrawScene(list);
    ImageRenderer renderer;
    renderer.Render(list, colors::Black);
    return renderer.Image()->PixelAt(x, 960).r;
  };
  EXPECT_EQ(brightness(540), 1);
  EXPECT_EQ(brightness(640), 0);
  Canvas& lifted = wide.Add<Canvas>();
  EXPECT_EQ(brightness(640), 0);
  lifted.overrideSorting = true;
  EXPECT_EQ(brightness(640), 1);
  // Lifting takes Wide out of the mask, not out of the group: white at half alpha over black gives
  // 0.5.
  window.Add<CanvasGroup>().alpha = 0.5F;
  EXPECT_NEAR(brightness(640), 0.5F, 0.01F);
}

class ScrollTest : public WidgetsTest {
 protected:
  ScrollView& scroll = MakeView();

 private:
  ScrollView& MakeView() {
    SceneObject &view = AddBox("View", {}, {400, 400}), &content = view.AddChild("Content");
    // Anchored and pivoted at the top edge, so the anchored y is the distance scrolled. With 1400
    // in a view of 400 that is 0 to 1000, where position 1 is the top and 0 the bottom.
    content.Rect().SetAnchors({0, 1}, {1, 1});
    content.Rect().SetPivot({0.5F, 1});
    content.Rect().SetAnchoredPosition({0, 0});
    content.Rect().SetSizeDelta({0, 1400});
    return view.Add<ScrollView>([&](ScrollView& s) { s.content = content; });
  }
};

TEST_F(ScrollTest, ContentCoastsAndSpringsBack) {
  Frames();
  scroll.onValueChanged.Add({this, [this](Vec2 position) { trace.push_back(std::to_string(position.y)); }});
  scroll.SetVerticalPosition(0.5F);
  scroll.SetVerticalPosition(0.5F);
  EXPECT_EQ(Taken().size(), 1U);
  EXPECT_EQ(scroll.content->Rect().AnchoredPosition().y, 500);

  // 150 of the 1000 are 0.15, so the position falls from 0.5 to about 0.35 and then coasts on.
  Drag("View", {0, 150}, 0.1);
  float released = scroll.VerticalPosition();
  EXPECT_LT(released, 0.45F);
  EXPECT_GT(scroll.Velocity().y, 300);
  Wait(0.3);
  EXPECT_LT(scroll.VerticalPosition(), released - 0.05F);
  scroll.SetVerticalPosition(1);
  Wait(0.3);
  EXPECT_EQ(scroll.VerticalPosition(), 1);

  Input::FeedPress({540, 960});
  Input::FeedMove({540, 700});
  Frames(2);
  Input::FeedMove({540, 500});
  Frames(2);
  EXPECT_GT(scroll.VerticalPosition(), 1.05F);
  Input::FeedRelease({540, 500});
  Wait(1);
  EXPECT_FLOAT_EQ(scroll.VerticalPosition(), 1);
  EXPECT_EQ(scroll.Velocity(), Vec2{});

  // When the content shrinks, it stays in the view. Content that fits completely counts as being at its end.
  scroll.SetVerticalPosition(0);
  scroll.content->Rect().SetSizeDelta({0, 600});
  Frames();
  EXPECT_FLOAT_EQ(scroll.content->Rect().AnchoredPosition().y, 200);
  scroll.content->Rect().SetSizeDelta({0, 100});
  Frames();
  EXPECT_EQ(scroll.content->Rect().AnchoredPosition().y, 0);
  EXPECT_EQ(scroll.VerticalPosition(), 0);
}

struct ListRow : ListCell {
  std::string shows;
  void RefreshCellView() override { shows += "!"; }
};

struct Rows : Component, ListSource {
  int count = 1000, made = 0, asked = 0;
  Template<ListRow> cell{[this](SceneObject& parent) -> ListRow& {
    made++;
    return parent.AddChild("ListRow").Add<ListRow>();
  }};
  int GetNumberOfCells(RecyclingList&) override { return count; }
  // Two rows take 200, so rows 0 to 3 fill the view of 400 exactly and row 4 is out of sight.
  float GetCellViewSize(RecyclingList&, int index) override { return index % 2 ? 120 : 80; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override {
    asked++;
    ListRow& row = list.TakeCell(cell);
    row.shows = std::to_string(index);
    return &row;
  }
};

TEST_F(ScrollTest, AListKeepsRowsOnlyForWhatIsInSight) {
  Rows& rows = canvas.Add<Rows>();
  RecyclingList& list = scroll.Object().Add<RecyclingList>();
  list.Object().SetActive(false);
  list.SetSource(&rows);
  list.Reload();
  EXPECT_EQ(list.CellAt(0), nullptr);
  list.Object().SetActive(true);
  EXPECT_EQ(dynamic_cast<ListRow&>(*list.CellAt(3)).shows, "3");
  EXPECT_EQ(list.CellAt(4), nullptr);

  // Jumps until the lower edge of row 501 is in the middle of the view.
  bool ended = false;
  list.JumpTo(501, {.viewOffset = 0.5F, .cellOffset = 1, .seconds = 0.5F, .onEnd = [&] { ended = true; }});
  Wait(0.45);
  EXPECT_FALSE(ended);
  Wait(0.1);
  EXPECT_TRUE(ended);
  // Rows 0 to 501 are 251 pairs of 200, so the lower edge is at 50200; half a view less is 50000.
  EXPECT_EQ(scroll.content->Rect().AnchoredPosition().y, 251 * 200 - 200);
  // Hundreds of rows went by, but TakeCell can hand out rows that are out of sight again, so few
  // are built.
  EXPECT_LT(rows.made, 12);
  ListRow& row = dynamic_cast<ListRow&>(*list.CellAt(501));
  EXPECT_EQ(row.shows, "501");
  EXPECT_NEAR(row.Object().Rect().BoundsIn(Camera::View()).Bottom(), 960, 0.01);
  list.Refresh();
  EXPECT_EQ(row.shows, "501!");

  // 500 rows are 50000 high and allow 49600 of scrolling, less than the 50000 now scrolled: the
  // list has to stop at its end.
  rows.count = 500;
  list.ReloadKeepingPosition();
  EXPECT_EQ(dynamic_cast<ListRow&>(*list.CellAt(499)).shows, "499");
  EXPECT_EQ(scroll.VerticalPosition(), 0);
  list.Reload();
  EXPECT_EQ(scroll.VerticalPosition(), 1);

  // A list that is pulled down springs back when it is switched off. It must not ask its source for rows then, because the source may be
  // gone.
  const Vec2 finger = Screen::Size() * 0.5F;
  Input::FeedPress(finger);
  Frames();
  for (float way : {100.0F, 900.0F}) {
    Input::FeedMove(finger - Vec2{0, way});
    Frames();
  }
  rows.asked = 0;
  list.Object().SetActive(false);
  EXPECT_EQ(rows.asked, 0);
  Input::FeedRelease(finger);
  list.Object().SetActive(true);

  // If the list is closed during a jump, `onEnd` must still be called.
  ended = false;
  list.JumpTo(300, {.seconds = 5, .onEnd = [&] { ended = true; }});
  list.Object().SetActive(false);
  EXPECT_TRUE(ended);
}

}  // namespace
}  // namespace ludo
