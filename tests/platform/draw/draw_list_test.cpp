/*
 * Draws into small pictures and compares single pixels, or counts the batches and so checks how
 * drawing is joined. Most tests give PictureOf a function that fills the list and then read the
 * result with ColorAt as a hex string. The tests of batches call Begin and Finish on a list of
 * their own. Together they cover sorting, groups, blending, the forms of a picture, clips and
 * masks, texture wrapping and input that makes no sense.
 */
#include "platform/draw/draw_list.h"

#include <gtest/gtest.h>

#include <cstring>

#include "platform/base/errors.h"
#include "platform/draw/picture_of.h"

namespace ludo {
namespace {

constexpr Color red = Color::Hex(0xFF0000), green = Color::Hex(0x00FF00), blue = Color::Hex(0x0000FF);

// A texture of 3 x 3 blocks, each `block` pixels large and of a colour of its own: block (column, row) has red 60 * (column + 1) and
// green 60 * (row + 1).
std::shared_ptr<Texture> Blocks(int block) {
  auto texture = std::make_shared<Texture>(3 * block, 3 * block);
  uint8_t* pixel = texture->Edit();
  for (int y = 0; y < 3 * block; y++)
    for (int x = 0; x < 3 * block; x++, pixel += 4) {
      // With blocks of 4, the pixel 5, 1 lies in column 1, row 0 and shows 120, 60, 0, which is
      // "783c00". The steps 60, 120 and 180 appear below as 3c, 78 and b4.
      pixel[0] = static_cast<uint8_t>(60 * (x / block + 1)), pixel[1] = static_cast<uint8_t>(60 * (y / block + 1));
      pixel[3] = 255;
    }
  return texture;
}

TEST(DrawListTest, SortsByLayerThenOrderThenSubmission) {
  struct Entry {
    SortingLayer layer;
    int order;
    Color color;
  };
  // The entries of each case are drawn on the same spot, in the order of the table. The expected colour is that of the last one drawn.
  const struct {
    std::vector<Entry> entries;
    const char* shown;
  } cases[] = {
      {{{SortingLayer::Default, 0, red}, {SortingLayer::Default, 0, green}}, "00ff00"},
      {{{SortingLayer::Default, 1, red}, {SortingLayer::Default, -5, green}}, "ff0000"},
      {{{SortingLayer::Active, -100, red}, {SortingLayer::Decorations, 100, green}, {SortingLayer::Background, 200, blue}}, "ff0000"},
      {{{SortingLayer::Highlight_UI, 0, blue}, {SortingLayer::Highlight_Default, 9, red}, {SortingLayer::Highlight_Background, 9, green}},
       "0000ff"},
  };
  for (const auto& test : cases) {
    const auto picture = PictureOf(4, 4, [&](DrawList& list) {
      for (const Entry& entry : test.entries) {
        // The sorting applies to what is drawn after it, so it has to be set before Solid.
        list.SetSorting(entry.layer, entry.order);
        list.Solid({}, {0, 0, 4, 4}, entry.color);
      }
    });
    EXPECT_EQ(ColorAt(*picture, 2, 2), test.shown);
  }
  EXPECT_EQ(FindSortingLayer("Highlight_UI"), SortingLayer::Highlight_UI);
  // Names must match in upper and lower case too.
  EXPECT_FALSE(FindSortingLayer("highlight_ui"));
}

TEST(DrawListTest, AGroupSortsInsideAndStandsAsOne) {
  const auto picture = PictureOf(3, 1, [](DrawList& list) {
    list.SetSorting(SortingLayer::Default, 5);
    list.Solid({}, {0, 0, 1, 1}, blue);
    // The group takes its place with order 4, below the blue square with 5. The orders 100 and 50
    // count only inside it, where they put red above green although green is drawn later.
    list.BeginGroup(SortingLayer::Default, 4);
    list.SetSorting(SortingLayer::Default, 100);
    list.Solid({}, {0, 0, 2, 1}, red);
    list.SetSorting(SortingLayer::Default, 50);
    list.Solid({}, {0, 0, 3, 1}, green);
    list.EndGroup();
  });
  EXPECT_EQ(ColorAt(*picture, 0, 0), "0000ff") << "what stands before the group stays before all of it";
  EXPECT_EQ(ColorAt(*picture, 1, 0), "ff0000");
  EXPECT_EQ(ColorAt(*picture, 2, 0), "00ff00");
}

TEST(DrawListTest, JoinsPicturesOfOneTextureWithoutChangingWhatCoversWhat) {
  const auto a = Blocks(2), b = Blocks(3);
  DrawList list;
  list.Begin(100, 100);
  for (int i = 0; i < 10; i++) {  // side by side, alternately
    // Neighbours touch but don't overlap, so pictures of one texture can be moved together past
    // the others: 20 pictures make 2 batches.
    list.Textured({}, {static_cast<float>(10 * i), 0, 5, 5}, *a);
    list.Textured({}, {static_cast<float>(10 * i + 5), 0, 5, 5}, *b);
  }
  list.Finish();
  EXPECT_EQ(list.Batches().size(), 2U);

  list.Begin(100, 100);
  for (int i = 0; i < 3; i++) {  // on top of each other
    // Here each picture overlaps the one before it, which has the other texture. Joining any of
    // them would change what covers what, so all 6 batches stay.
    list.Textured({}, {0, 0, 5, 5}, *a);
    list.Textured({}, {2, 2, 5, 5}, *b);
  }
  list.Finish();
  EXPECT_EQ(list.Batches().size(), 6U);
  // After Finish the list is closed for drawing until the next Begin.
  EXPECT_THROW(list.Solid({}, {0, 0, 1, 1}, red), InvalidOperationError);
}

TEST(DrawListTest, ShowsPixelsExactlyAtTheirOwnSize) {
  auto texture = std::make_shared<Texture>(16, 8);
  uint8_t* pixel = texture->Edit();
  // Red rises by 2 with each of the 128 pixels and stays below 256, so no two pixels are alike and
  // a shift by a single one would be noticed.
  for (int i = 0; i < 16 * 8; i++, pixel += 4)
    pixel[0] = static_cast<uint8_t>(2 * i), pixel[1] = static_cast<uint8_t>(255 - i), pixel[3] = 255;
  const auto sprite = Sprite::Whole(texture);
  // The sprite is placed by its middle: 1058 - 8 = 1050 and 24 - 4 = 20 are its first column and
  // row.
  const auto picture = PictureOf(1100, 40, [&](DrawList& list) { list.Picture({1, 0, 0, 1, {1058, 24}}, *sprite); });
  for (int y = 0; y < 8; y++)
    for (int x = 0; x < 16; x++) ASSERT_EQ(ColorAt(*picture, 1050 + x, 20 + y), ColorAt(*texture, x, y)) << x << ", " << y;
  // The pixels next to both ends, 1049 and 1050 + 16 = 1066, must stay untouched, so nothing is
  // smeared over the edge.
  EXPECT_EQ(ColorAt(*picture, 1049, 20), "000000");
  EXPECT_EQ(ColorAt(*picture, 1066, 27), "000000");
}

TEST(DrawListTest, BlendsColorsAndAddsLight) {
  const auto picture = PictureOf(
      3, 1,
      [](DrawList& list) {
        list.Solid({}, {0, 0, 1, 1}, Color::Hex(0xFF0000, 0.5F));
        list.Textured({}, {1, 0, 1, 1}, *Texture::White(), {0, 0, 1, 1}, Color::Hex(0xFF8000, 0.5F), Blend::Additive);
        list.Textured({}, {2, 0, 1, 1}, *Texture::White(), {0, 0, 1, 1}, Color::Hex(0xFFFFFF), Blend::Additive);
      },
      Color::Hex(0x404080));
  // Half of red 255 and half of the background's 64 make 160 or a0. Green and blue keep half of
  // the background.
  EXPECT_EQ(ColorAt(*picture, 0, 0), "a02040");
  // Added light leaves the background whole: 64 + 127.5 gives c0 in red, 64 + 64 gives 80 in
  // green, and blue stays at 80.
  EXPECT_EQ(ColorAt(*picture, 1, 0), "c08080");
  // Sums beyond 255 stop there and don't wrap around.
  EXPECT_EQ(ColorAt(*picture, 2, 0), "ffffff");
}

TEST(DrawListTest, SlicedPicturesKeepTheirBordersAndTiledOnesRepeatTheMiddle) {
  // The last four numbers are the borders. At 4 pixels each they make the corners, sides and
  // middle of the sprite fall exactly on the nine blocks.
  const auto sprite = Sprite::Cut(Blocks(4), {0, 0, 12, 12}, {0.5F, 0.5F}, {4, 4, 4, 4});
  for (PictureForm form : {PictureForm::Sliced, PictureForm::Tiled}) {
    const auto picture = PictureOf(60, 40, [&](DrawList& list) { list.Picture({}, {0, 0, 60, 40}, *sprite, {.form = form}); });
    // The corners keep their size of 4 pixels, so 3, 3 is still in the first block although the
    // picture is now 60 x 40. Both forms give the same colours here, because each block has a
    // single colour.
    EXPECT_EQ(ColorAt(*picture, 3, 3), "3c3c00");
    EXPECT_EQ(ColorAt(*picture, 30, 1), "783c00");
    EXPECT_EQ(ColorAt(*picture, 58, 38), "b4b400");
    EXPECT_EQ(ColorAt(*picture, 30, 20), "787800");
  }
  // If there isn't enough room for both borders, they share it, and the middle disappears.
  const auto narrow = PictureOf(60, 40, [&](DrawList& list) { list.Picture({}, {0, 0, 4, 40}, *sprite, {.form = PictureForm::Sliced}); });
  // The width of 4 is shared as 2 + 2 pixels. Columns 0 and 3 show the left and right blocks, in
  // the middle row, and the column with red 78 is gone.
  EXPECT_EQ(ColorAt(*narrow, 0, 20), "3c7800");
  EXPECT_EQ(ColorAt(*narrow, 3, 20), "b47800");
  const auto hollow = PictureOf(60, 40, [&](DrawList& list) {
    list.Picture({}, {0, 0, 60, 40}, *sprite, {.form = PictureForm::Sliced, .fillCenter = false});
  });
  // Without its centre the picture leaves the middle as the background was, while the border at
  // row 38 is still drawn.
  EXPECT_EQ(ColorAt(*hollow, 30, 20), "000000");
  EXPECT_EQ(ColorAt(*hollow, 30, 38), "78b400");
}

TEST(DrawListTest, FillsTheAskedShareFromTheAskedSide) {
  const auto sprite = Sprite::Whole(Texture::White());
  // For Radial360 the origin is where the sweep starts. From the right, clockwise by 0.75, it
  // passes lower right, lower left and upper left, which gives "#.##". Amounts below 0 count as 0
  // and those above 1 as 1.
  const struct {
    FillMethod method;
    FillOrigin origin;
    bool clockwise;
    float amount;
    const char* shown;  // the four quarters: upper left, upper right, lower left, lower right
  } cases[] = {
      {FillMethod::Horizontal, FillOrigin::Left, true, 0.5F, "#.#."},  {FillMethod::Horizontal, FillOrigin::Right, true, 0.5F, ".#.#"},
      {FillMethod::Vertical, FillOrigin::Bottom, true, 0.5F, "..##"},  {FillMethod::Vertical, FillOrigin::Top, true, 0.5F, "##.."},
      {FillMethod::Radial360, FillOrigin::Top, true, 0.25F, ".#.."},   {FillMethod::Radial360, FillOrigin::Top, false, 0.25F, "#..."},
      {FillMethod::Radial360, FillOrigin::Bottom, true, 0.5F, "#.#."}, {FillMethod::Radial360, FillOrigin::Right, true, 0.75F, "#.##"},
      {FillMethod::Radial360, FillOrigin::Left, false, 0.25F, "..#."}, {FillMethod::Radial360, FillOrigin::Top, true, 0, "...."},
      {FillMethod::Radial360, FillOrigin::Top, true, -1, "...."},      {FillMethod::Radial360, FillOrigin::Top, true, 1.5F, "####"},
      {FillMethod::Horizontal, FillOrigin::Left, true, -0.5F, "...."},
  };
  for (const auto& test : cases) {
    const auto picture = PictureOf(80, 40, [&](DrawList& list) {
      list.Picture({}, {0, 0, 80, 40}, *sprite,
                   {.form = PictureForm::Filled,
                    .fillMethod = test.method,
                    .fillOrigin = test.origin,
                    .fillClockwise = test.clockwise,
                    .fillAmount = test.amount});
    });
    std::string shown;
    // The points are the middles of the quarters, in the order of the string. y grows upwards, so
    // 30 is in the upper half.
    for (auto [x, y] : {std::pair{20, 30}, {60, 30}, {20, 10}, {60, 10}}) shown += ColorAt(*picture, x, y) == "ffffff" ? '#' : '.';
    EXPECT_EQ(shown, test.shown) << static_cast<int>(test.method) << ' ' << static_cast<int>(test.origin) << ' ' << test.amount;
  }
}

TEST(DrawListTest, ClipsAndMasksCutWhateverIsDrawn) {
  const auto picture = PictureOf(100, 100, [](DrawList& list) {
    list.PushClip({10, 10, 50, 50});
    // A clip inside another leaves what they have in common: x from 30 to 60 and y from 10 to 30.
    // The turned square is large enough to cover this, so 30 * 20 pixels must be red.
    list.PushClip({30, 0, 50, 30});
    list.Solid(Affine::From({50, 50}, 45, {1, 1}), {-90, -90, 180, 180}, red);
    list.PopClip();
    list.PopClip();
    // A radius of half the side turns the mask into a circle around 70, 70. It ends at 90, and its
    // corners, such as 52, 52, are cut off.
    list.PushMask({}, {50, 50, 40, 40}, 20);
    list.Solid({}, {0, 0, 100, 100}, green);
    list.PopMask();
  });
  int reds = 0, greens = 0;
  for (int y = 0; y < 100; y++)
    for (int x = 0; x < 100; x++) {
      const std::string color = ColorAt(*picture, x, y);
      reds += color == "ff0000", greens += color == "00ff00";
      if (color == "ff0000") {
        EXPECT_TRUE(x >= 30 && x < 60 && y >= 10 && y < 30) << x << ", " << y;
      }
    }
  EXPECT_EQ(reds, 30 * 20);
  EXPECT_NEAR(greens, 3.14159 * 20 * 20, 90) << "all but the smooth edge";
  EXPECT_EQ(ColorAt(*picture, 70, 88), "00ff00");
  EXPECT_EQ(ColorAt(*picture, 70, 90), "000000");
  EXPECT_EQ(ColorAt(*picture, 52, 52), "000000");
}

TEST(DrawListTest, TexturesRepeatOrKeepTheirEdge) {
  const auto blocks = Blocks(4);
  for (bool repeat : {true, false}) {
    blocks->wrap = repeat ? Texture::Wrap::Repeat : Texture::Wrap::Clamp;
    // The last rectangle is the part of the texture, in widths and heights of it. From -1 it spans
    // three widths, so each of them takes 12 of the 36 pixels.
    const auto picture = PictureOf(36, 12, [&](DrawList& list) { list.Textured({}, {0, 0, 36, 12}, *blocks, {-1, 0, 3, 1}); });
    EXPECT_EQ(ColorAt(*picture, 1, 1), "3c3c00");
    // Pixel 9 lies at about -0.21 of the width. Repeated, this is 0.79 and falls in the last
    // column; otherwise the first column is continued.
    EXPECT_EQ(ColorAt(*picture, 9, 1), repeat ? "b43c00" : "3c3c00");
    EXPECT_EQ(ColorAt(*picture, 17, 1), "783c00");
    // Pixel 26 lies at about 1.21, so it is the other way round: the first column when repeated,
    // else the last one.
    EXPECT_EQ(ColorAt(*picture, 26, 1), repeat ? "3c3c00" : "b43c00");
  }
}

// A mesh of many thin triangles must cover each pixel exactly once. With half transparent paint, every gap or overlap would be visible.
TEST(DrawListTest, NeighbouringTrianglesLeaveNoSeam) {
  const auto picture = PictureOf(200, 200, [](DrawList& list) {
    std::vector<ShapePoint> points{{{0, 0}, {}, Color::Hex(0xFFFFFF, 0.5F)}};
    std::vector<uint16_t> indices;
    for (uint16_t i = 0; i <= 60; i++) {
      // i % 60 makes the last point the same as the first, to the bit, so that the circle closes
      // without a gap.
      const float angle = static_cast<float>(i % 60) * 6 * 3.14159265F / 180;
      points.push_back({{90 * std::cos(angle), 90 * std::sin(angle)}, {}, Color::Hex(0xFFFFFF, 0.5F)});
      // Point 0 is the centre, so the rim point made in round i has the index i + 1. The triangle
      // joins the centre with the last two rim points.
      if (i > 0) indices.insert(indices.end(), {0, i, static_cast<uint16_t>(i + 1)});
    }
    // The uneven offset and the turn keep the edges of the triangles from running along the
    // borders of pixels.
    list.Triangles(Affine::From({100.3F, 99.7F}, 7, {1, 1}), *Texture::White(), points, indices);
  });
  // The corners of this square are about 85 from the centre and so within the radius of 90. One
  // coat of half white on black gives 80; a gap would be darker and a second coat brighter.
  for (int y = 40; y < 160; y++)
    for (int x = 40; x < 160; x++) ASSERT_EQ(ColorAt(*picture, x, y), "808080") << x << ", " << y;
}

TEST(DrawListTest, SurvivesNonsense) {
  const float nan = std::nanf(""), infinite = std::numeric_limits<float>::infinity();
  const auto sprite = Sprite::Whole(Blocks(4));
  // Nothing is compared here. The test passes if drawing ends without a crash or an exception.
  PictureOf(20, 20, [&](DrawList& list) {
    // Each bad value is used as a position, a size, a part of a matrix, a fill amount, texture
    // coordinates, a mask and a colour. 0 and -1 are ordinary numbers that make no sense as a
    // size.
    for (float bad : {nan, infinite, -infinite, 1e30F, 0.0F, -1.0F}) {
      list.Picture({}, {bad, 0, 10, 10}, *sprite);
      list.Picture({}, {0, 0, bad, 10}, *sprite, {.form = PictureForm::Tiled});
      list.Picture({bad, 0, 0, 1, {}}, {0, 0, 10, 10}, *sprite, {.form = PictureForm::Filled, .fillAmount = bad});
      list.Textured({}, {0, 0, 10, 10}, *sprite->texture, {0, bad, bad, 1});
      list.PushMask({bad, 0, 0, 1, {}}, {0, 0, bad, 10}, bad);
      list.Solid({}, {0, 0, 20, 20}, {bad, bad, bad, bad});
      list.PopMask();
    }
  });
}

}  // namespace
}  // namespace ludo
