/*
 * Checks how a TextLayout breaks, sizes, places, colors and draws text, and how bytes of the text
 * and points in the box map to each other. The tests go through Laid, which sets text, style and
 * box in one step, and often take a second layout as the yardstick instead of fixed pixel numbers.
 * Where only the drawn result counts, the layout is drawn into a picture whose pixels are counted
 * or compared. Text positions are UTF-8 bytes, not characters, so the offsets in the tests follow
 * from the length of each letter.
 */
#include "platform/text/text_layout.h"

#include <gtest/gtest.h>

#include "platform/draw/picture_of.h"

namespace ludo {
namespace {

TextLayout Laid(std::string_view text, const TextStyle& style, Vec2 box = {1000, 100}) {
  TextLayout layout;
  layout.Set(text, style, box);
  return layout;
}

// The text's characters (ASCII and Arabic) from left to right, by the positions of their carets.
std::string Order(TextLayout& layout, const std::vector<size_t>& bytes) {
  std::vector<std::pair<float, size_t>> places;
  for (size_t i = 0; i < bytes.size(); i++) {
    // A character ends where the next one begins, so two-byte letters need no special case. The
    // last one gets a single byte, which for an Arabic letter ends inside it and must still yield
    // a box.
    const size_t end = i + 1 < bytes.size() ? bytes[i + 1] : bytes[i] + 1;
    places.emplace_back(layout.SelectionBoxes(bytes[i], end).at(0).x, i);
  }
  std::sort(places.begin(), places.end());
  std::string order;
  // One digit per entry of bytes, so a test can list at most ten characters.
  for (auto& place : places) order += static_cast<char>('0' + place.second);
  return order;
}

TEST(TextLayoutTest, PutsMixedDirectionsInReadingOrder) {
  TextLayout latin = Laid("ab12", {});
  EXPECT_EQ(Order(latin, {0, 1, 2, 3}), "0123");
  // Two Arabic letters, a space, a number, a space, and two Arabic letters. The digits of the number stay in their own order.
  TextLayout arabic = Laid("\u0627\u0628 12 \u062C\u062F", {});
  // The letters begin at bytes 0, 2, 8 and 10, the digits at 5 and 6. From the left come entries 7
  // and 6 (the last two letters), space 5, then 3 and 4 for the number, space 2, and the first
  // letters 1 and 0.
  EXPECT_EQ(Order(arabic, {0, 2, 4, 5, 6, 7, 8, 10}),
            "76534"
            "210");
}

TEST(TextLayoutTest, BreaksLinesBetweenWordsAndCutsOnlyWhatIsLongerThanALine) {
  const TextStyle style{.size = 40};
  const float word = Laid("friends", style).PreferredSize().x;
  EXPECT_EQ(Laid("play with friends", style, {word * 1.01F, 400}).LineCount(), 3U);
  // The line feed alone makes the second line. The spaces at the end must not open a third.
  EXPECT_EQ(Laid("play\nwith friends  ", style, {word * 9, 400}).LineCount(), 2U);
  // There is no place to break, so the text is cut where the width of 1.2 words ends.
  EXPECT_EQ(Laid("friendsfriends", style, {word * 1.2F, 400}).LineCount(), 2U);
  // A long identifier breaks between its groups, also before a digit.
  TextLayout identifier = Laid("932d-92ee438d", style, {Laid("932d-92ee4", style).PreferredSize().x, 400});
  EXPECT_EQ(identifier.LineCount(), 2U);
  // The box would hold "932d-92ee4" on the first line. That the widest line is as wide as
  // "92ee438d" shows that the break came after the hyphen and not at the edge.
  EXPECT_NEAR(identifier.TextBounds().width, Laid("92ee438d", style).PreferredSize().x, 1);
  TextStyle open = style;
  open.wrap = false;
  EXPECT_EQ(Laid("play with friends", open, {word, 400}).LineCount(), 1U);
  // A box of exactly the preferred size holds the text.
  TextLayout exact = Laid("play with friends, now", style);
  // Wraps at 2.2 words and returns the size that this takes. Setting the text again with that
  // width must give the same two lines, so rounding must not push a word onto a third.
  const Vec2 size = exact.PreferredSize(word * 2.2F);
  exact.Set("play with friends, now", style, size);
  EXPECT_EQ(exact.LineCount(), 2U);
  EXPECT_LE(exact.TextBounds().Right(), size.x + 0.1F);
  TextStyle short_ = style;
  short_.truncate = true;
  // At size 40 only two of the four lines fit into a height of 120. The others are dropped, and
  // LineCount counts what is left.
  EXPECT_EQ(Laid("a\nb\nc\nd", short_, {500, 120}).LineCount(), 2U);
}

TEST(TextLayoutTest, BestFitTakesTheLargestSizeThatHoldsTheWholeText) {
  TextStyle style{.bestFit = true, .minSize = 10, .maxSize = 60};
  EXPECT_EQ(Laid("Go", style, {500, 100}).FontSize(), 60);
  // Even the smallest size is too large for this box. The size then stops at minSize instead of
  // shrinking further.
  EXPECT_EQ(Laid("A very long label that can't ever fit into a tiny box", style, {30, 20}).FontSize(), 10);
  TextLayout fitted = Laid("Congratulations", style, {300, 100});
  EXPECT_GT(fitted.FontSize(), 25);
  EXPECT_EQ(fitted.LineCount(), 1U) << "a word is never cut to make it larger";
  EXPECT_LE(fitted.TextBounds().width, 300);
  // With the check before it, this leaves a gap of at most 15 units in 300, so a size that merely
  // fits isn't enough.
  EXPECT_GT(fitted.TextBounds().width, 285);
}

TEST(TextLayoutTest, AnchorsPlaceTheTextInItsBox) {
  for (int anchor = 0; anchor < 9; anchor++) {
    const Rect text = Laid("Ludo", {.anchor = static_cast<TextAnchor>(anchor)}, {400, 200}).TextBounds();
    // The anchors run row by row from the upper left, while y grows upwards. Anchor 5 has column 5
    // % 3 = 2 and row 5 / 3 = 1, so x = 1 and y = 0.5: the middle of the right edge.
    const float x = static_cast<float>(anchor % 3) / 2, y = 1 - static_cast<float>(anchor / 3) / 2;
    EXPECT_NEAR(text.x, (400 - text.width) * x, 0.01F) << anchor;
    EXPECT_NEAR(text.y, (200 - text.height) * y, 0.01F) << anchor;
  }
}

TEST(TextLayoutTest, MarkupColorsOnlyWhereItIsAllowed) {
  const struct {
    const char* text;
    const char* same;  // the text that must have the same size
    bool markup;
  } cases[] = {{"a<color=#FF0000>b</color>c", "abc", true},
               {"<color=#FF000080>ab", "ab", true},
               {"a<color=#FF0000>b</color>", "a<color=#FF0000>b</color>", false},
               {"a<b>c", "a<b>c", true},
               {"1<2", "1<2", true},
               {"<color=#XYZ>a</color>", "<color=#XYZ>a</color>", true},
               {"<color=", "<color=", true}};
  for (const auto& test : cases)
    EXPECT_NEAR(Laid(test.text, {.markup = test.markup}).PreferredSize().x, Laid(test.same, {}).PreferredSize().x, 0.01F) << test.text;

  const auto picture = PictureOf(200, 100, [](DrawList& list) {
    TextLayout layout =
        Laid("<color=#FF0000>\u2014\u2014</color>\u2014\u2014", {.size = 50, .markup = true, .color = colors::White}, {200, 100});
    layout.Draw(list, {}, {});
  });
  // Red may reach up to column 100 and white may begin at column 99, so the two columns at the
  // border may hold either. Blended pixels at the edges match neither color and count nowhere.
  int reds = 0, whites = 0, strays = 0;
  for (int y = 0; y < 100; y++)
    for (int x = 0; x < 200; x++) {
      const std::string color = ColorAt(*picture, x, y);
      reds += color == "ff0000", whites += color == "ffffff";
      strays += (color == "ff0000" && x > 100) || (color == "ffffff" && x < 99);
    }
  EXPECT_EQ(strays, 0);
  // Without these minimums, an empty picture would pass the check for strays.
  EXPECT_GT(reds, 50);
  EXPECT_GT(whites, 50);
}

TEST(TextLayoutTest, CaretsFollowTheLettersAndTapsFindThem) {
  const std::string text = "Ṣẹ́ abc\n\u0645\u0631\u062D\u0628\u0627 x";
  TextLayout layout = Laid(text, {.anchor = TextAnchor::UpperLeft}, {600, 200});
  std::vector<size_t> places;
  // Tries every byte, also those inside a letter, and the end of the text. A byte is a place of
  // its own if a tap on the middle of its caret finds the same byte again.
  for (size_t i = 0; i <= text.size(); i++) {
    const TextLayout::Caret caret = layout.CaretAt(i);
    const size_t found = layout.IndexAt({caret.bottom.x, caret.bottom.y + caret.height / 2});
    if (found == i) places.push_back(i);
  }
  // Each letter has its own caret position, but the tone mark on the second letter has none. Where the two directions meet, one position
  // can hide another.
  for (size_t i : {0U, 3U, 8U, 9U, 10U, 11U, 12U}) EXPECT_TRUE(std::count(places.begin(), places.end(), i)) << i;
  // The first two letters take three bytes each, so the tone mark begins at byte 6 and the space
  // at byte 8.
  EXPECT_EQ(std::count(places.begin(), places.end(), 6U), 0);
  EXPECT_GT(layout.CaretAt(13).bottom.x, layout.CaretAt(15).bottom.x) << "Arabic grows to the left";
  EXPECT_LT(layout.CaretAt(13).bottom.y, layout.CaretAt(12).bottom.y);
  // An empty text still has a caret, here in the middle of the 600 units.
  EXPECT_EQ(Laid("", {.anchor = TextAnchor::MiddleCenter}, {600, 200}).CaretAt(0).bottom.x, 300);
  TextLayout typed = Laid("a ", {.anchor = TextAnchor::MiddleLeft});
  EXPECT_GT(typed.CaretAt(2).bottom.x, typed.CaretAt(1).bottom.x) << "a typed space moves the caret";
}

TEST(TextLayoutTest, EveryLanguageHasItsLettersInBothFonts) {
  for (const Font* font : {&Font::Heading(), &Font::Running()})
    for (const char* text : {"Ẹ káàbọ̀ ṣeré", "Ɓoye ƙofa ɗan ƴar", "Ị ṅụọ", "\u0645\u0631\u062D\u0628\u0627"}) {
      const auto with = PictureOf(600, 80, [&](DrawList& list) { Laid(text, {.font = font}, {600, 80}).Draw(list, {}, {}); });
      int lit = 0;
      // Each pixel has four bytes, of which only the first is looked at.
      for (int i = 0; i < 600 * 80; i++) lit += with->Pixels()[i * 4] > 128;
      EXPECT_GT(lit, 500) << text;
    }
  EXPECT_TRUE(Font::Running().Has(U'ṣ'));
  EXPECT_TRUE(Font::Heading().Has(U'\u0645'));
}

TEST(TextLayoutTest, AMissingFontIsNamedOnceAndReplaced) {
  LoggedErrors errors;
  const Font& font = Font::Get("No-Such-Font");
  // Asking again must return the same replacement without a second line in the log.
  EXPECT_EQ(&font, &Font::Get("No-Such-Font"));
  ASSERT_EQ(errors.lines.size(), 1U);
  EXPECT_NE(errors.lines[0].find("No-Such-Font"), std::string::npos);
  EXPECT_NEAR(Laid("Ludo", {.font = &font}).PreferredSize().x, Laid("Ludo", {}).PreferredSize().x, 0.01F);
}

// There are more letters than all pages can hold. Still, all visible texts must be right in the same frame.
TEST(TextLayoutTest, TextsStayRightWhenTheGlyphPagesOverflow) {
  // Laid out once and only drawn in the loop, so any change in its pixels comes from drawing and
  // not from a new layout.
  TextLayout steady = Laid("steady", {.size = 60}, {300, 80});
  DrawList list;
  ImageRenderer renderer;
  std::vector<uint8_t> first;
  for (int frame = 0; frame < 60; frame++) {
    list.Begin(300, 80);
    list.SetSorting(SortingLayer::Active, 0);
    steady.Draw(list, {}, {});
    list.SetSorting(SortingLayer::Background, 0);
    list.PushClip({0, 0, 1, 1});
    // Each frame has its own size, from 100 to 159, so the 26 letters are needed anew each time.
    // They are drawn after the steady text, when its glyphs have already been used in this frame,
    // and the clip hides them but for one pixel.
    TextLayout other = Laid("ABCDEFGHIJKLMNOPQRSTUVWXYZ", {.size = 100.0F + static_cast<float>(frame), .wrap = false}, {300, 80});
    other.Draw(list, {}, {});
    list.PopClip();
    renderer.Render(list, colors::Black);
    // Leaves out the first row of 300 pixels. Frame 0 is the yardstick, so the test shows that
    // nothing changes, not that the first picture is right.
    const std::vector<uint8_t> pixels(renderer.Image()->Pixels() + 300 * 4, renderer.Image()->Pixels() + 300 * 80 * 4);
    if (frame == 0) first = pixels;
    ASSERT_EQ(pixels, first) << frame;
  }
}

TEST(TextLayoutTest, SurvivesBrokenTextAndBoxes) {
  for (const char* text : {"\xFF\xFE", "\xE2\x82", "a\xF0\x9F\x98\x80 b", "\n\n", " ", "\r\n", "\u202Eabc\u202C", "\u0301"})
    for (Vec2 box : {Vec2{}, Vec2{-5, -5}, Vec2{300, 100}}) {
      TextLayout layout = Laid(text, {.bestFit = true, .outline = 3, .shadow = {2, 2}}, box);
      PictureOf(50, 50, [&](DrawList& list) { layout.Draw(list, {}, {}); });
      // Nothing is compared here: the test passes if no call crashes. The longest text has 9
      // bytes, so the carets go past the end of the shorter ones, and the selection below goes
      // past the end of them all.
      for (size_t i = 0; i < 8; i++) layout.CaretAt(i);
      layout.IndexAt({10, 10});
      layout.SelectionBoxes(0, 100);
    }
}

}  // namespace
}  // namespace ludo
