/*
 * Checks the way of a picture from a PNG or an atlas table to pixels on a rendered image, and what
 * happens when a step of it fails. Sprites come from a library over packaged test assets or over a
 * temporary folder with damaged tables, and they are drawn in memory so that single pixels can be
 * compared. Failures must end in the shared placeholder and a fixed number of error lines. The
 * last test runs the atlas tool as a separate process and reads its exit status and error output.
 */
#include "platform/draw/sprite.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "platform/draw/picture_of.h"
#include "platform/draw/sprite_library.h"
#include "platform/storage/resources.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

namespace fs = std::filesystem;

// Takes the folder above the packaged resources as the build folder; the test assets and the atlas
// program are looked up in it. The static keeps the path, so the returned reference stays valid.
const fs::path& BuildFolder() {
  static const fs::path folder = Resources::Packaged().Root().parent_path();
  return folder;
}

TEST(TextureTest, SurvivesAPngFile) {
  Texture texture(3, 2);
  // Six RGBA pixels, none with a color channel above its alpha, as premultiplied color demands.
  // PNG stores straight alpha, so the faint ones, such as 1, 0, 1 at alpha 1, are where a
  // conversion there and back could lose a step.
  const uint8_t pixels[24] = {255, 0, 0, 255, 0, 64, 0, 64, 0, 0, 0, 0, 10, 20, 30, 255, 1, 0, 1, 1, 100, 50, 25, 128};
  std::copy_n(pixels, 24, texture.Edit());
  const auto copy = Texture::Decode(texture.EncodePng(), "copy");
  ASSERT_TRUE(copy);
  ASSERT_EQ(copy->Width(), 3);
  EXPECT_TRUE(std::equal(pixels, pixels + 24, copy->Pixels()));
}

TEST(SpriteTest, ABrokenPictureGivesOneLineAndThePlaceholder) {
  Texture texture(20, 20);
  std::vector<uint8_t> damaged = texture.EncodePng();
  damaged.resize(damaged.size() / 2);
  const std::string svg = "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'><rect width='9' height='9'/></svg>";
  // Three ways to be no PNG: no bytes at all, a file cut in half that still begins correctly, and
  // a well-formed picture in another format.
  for (const std::vector<uint8_t>& bytes : {std::vector<uint8_t>{}, damaged, std::vector<uint8_t>(svg.begin(), svg.end())}) {
    LoggedErrors errors;
    const SpritePtr sprite = Sprite::Whole(Texture::Decode(bytes, "http://pictures/1.png"));
    // The placeholder is one shared object, so comparing pointers is enough.
    EXPECT_EQ(sprite, Sprite::Missing());
    // ASSERT stops here on an empty list, since the next line reads its first element.
    ASSERT_EQ(errors.lines.size(), 1U);
    EXPECT_NE(errors.lines[0].find("http://pictures/1.png"), std::string::npos);
  }
}

TEST(SpriteLibraryTest, FindsPicturesOfTheAtlasWithAllTheirMeasures) {
  const Resources resources(BuildFolder() / "test_assets");
  SpriteLibrary library(resources);
  EXPECT_EQ(library.List("shapes"), (std::vector<std::string>{"shapes/button", "shapes/deep/dot", "shapes/tile"}));
  EXPECT_EQ(library.List("shapes/deep/"), std::vector<std::string>{"shapes/deep/dot"});

  const SpritePtr button = library.Get("shapes/button");
  EXPECT_EQ(button->size, (Vec2{200, 120}));
  EXPECT_EQ(button->border, (Edges{30, 31, 32, 33}));

  // Drawn at twice its size in units and trimmed to the dot, which still is in its place.
  const SpritePtr dot = library.Get("shapes/deep/dot");
  EXPECT_EQ(dot->size, (Vec2{100, 60}));
  EXPECT_EQ(dot->pivot, (Vec2{0.5F, 0}));
  EXPECT_LE(dot->pixels.width, 48);
  // The transform only moves the pivot to (100, 10). With the pivot at half the width, the 100
  // units reach from x = 50 to 150. The probes at x = 108 and 120 in one row, and at y = 39 and 50
  // in one column, enclose two edges of the dot, so a trimmed sprite that was stretched or shifted
  // would fail.
  const auto picture = PictureOf(200, 100, [&](DrawList& list) { list.Picture({1, 0, 0, 1, {100, 10}}, *dot); });
  EXPECT_EQ(ColorAt(*picture, 120, 50), "ff0000");
  EXPECT_EQ(ColorAt(*picture, 120, 39), "000000");
  EXPECT_EQ(ColorAt(*picture, 108, 50), "000000");
}

TEST(SpriteLibraryTest, ATileKeepsItsColorUpToTheEdgeAtAnySize) {
  const Resources resources(BuildFolder() / "test_assets");
  SpriteLibrary library(resources);
  const SpritePtr tile = library.Get("shapes/tile");
  for (float size : {5.0F, 7.0F, 20.0F, 63.0F}) {
    const auto picture = PictureOf(80, 80, [&](DrawList& list) { list.Picture({}, {4, 4, size, size}, *tile); });
    // Walks along one row and down the last column. For size 5 the tile covers pixels 4 to 8, and
    // 3 + 5 gives that last column. Sampling beyond the tile's own pixels would tint exactly these
    // borders.
    for (int i = 4; i < 4 + static_cast<int>(size); i++) {
      ASSERT_EQ(ColorAt(*picture, i, 4), "00ff00") << size;
      ASSERT_EQ(ColorAt(*picture, 3 + static_cast<int>(size), i), "00ff00") << size;
    }
  }
}

TEST(SpriteLibraryTest, AMissingPictureOrPageIsNamedOnceAndSeen) {
  const TemporaryFolder temporary;
  const fs::path folder = temporary.path;
  fs::create_directories(folder / "pictures");
  // The table breaks off inside its array and cannot be parsed. The unnamed stream closes at the
  // end of the statement, so the text is on disk before the library looks for it.
  std::ofstream(folder / "pictures/bad.json") << "{\"pages\": [";
  // A correct table whose page file is never written, so the sprite is known but its pixels can't
  // be loaded.
  std::ofstream(folder / "pictures/lost.json")
      << R"({"pages":[{"file":"lost-0.png","width":64,"height":64}],"sprites":{"lost/one":{"page":0,"pixels":[0,0,64,64],"size":[64,64],)"
      << R"("trim":[0,0,64,64],"pivot":[0.5,0.5],"border":[0,0,0,0]}}})";
  const Resources resources(folder);
  SpriteLibrary library(resources);
  LoggedErrors errors;
  // Asking three times must log once, so the library has to remember what it failed to find.
  for (int i = 0; i < 3; i++) EXPECT_EQ(library.Get("nowhere/thing"), Sprite::Missing());
  EXPECT_EQ(errors.lines.size(), 1U);
  EXPECT_EQ(library.Get("bad/thing"), Sprite::Missing());
  EXPECT_EQ(errors.lines.size(), 3U) << "one for the table, one for the picture";
  // A name that climbs out of the folder finds nothing and logs nothing: the count is still 3
  // below.
  EXPECT_EQ(library.Find("../bad/thing"), nullptr);

  const SpritePtr lost = library.Get("lost/one");
  EXPECT_EQ(errors.lines.size(), 3U) << "pages load when they are drawn";
  // PictureOf makes a new renderer each time, yet two drawings add one error between them, so the
  // failed load isn't remembered by the renderer. The centered 64 by 64 sprite fills the picture,
  // and a pixel that isn't black shows that something visible stands in for the page.
  for (int i = 0; i < 2; i++)
    EXPECT_NE(ColorAt(*PictureOf(64, 64, [&](DrawList& list) { list.Picture({1, 0, 0, 1, {32, 32}}, *lost); }), 5, 5), "000000");
  EXPECT_EQ(errors.lines.size(), 4U);
}

TEST(TextureTest, WhatIsNoLongerShownIsLetGoOfAndComesBack) {
  int loads = 0;
  // The pixels come from a callback, which makes each load countable.
  const SpritePtr sprite = Sprite::Whole(std::make_shared<Texture>(1, 1, [&] {
    loads++;
    return std::vector<uint8_t>{0, 255, 0, 255};
  }));
  ImageRenderer renderer;
  auto draw = [&](uint64_t frames, bool isShown) {
    for (uint64_t i = 0; i < frames; i++) {
      DrawList list;
      list.Begin(4, 4);
      if (isShown) list.Picture({}, {0, 0, 4, 4}, *sprite);
      renderer.Render(list, colors::Black);
    }
  };
  // Being shown for longer than KeptFrames must not count as being unused. A gap one frame short
  // of the limit keeps the pixels, so loads stays 1; a gap of the full limit drops them, and the
  // next drawing loads them again.
  draw(Renderer::KeptFrames + 1, true);
  draw(Renderer::KeptFrames - 1, false);
  draw(1, true);
  EXPECT_EQ(loads, 1);
  draw(Renderer::KeptFrames, false);
  draw(1, true);
  EXPECT_EQ(loads, 2);
  EXPECT_EQ(ColorAt(*renderer.Image(), 2, 2), "00ff00");
}

TEST(AtlasTest, ABrokenDrawingStopsTheBuildWithItsName) {
  const struct {
    const char* drawing;
    const char* complaint;  // none: the drawing is correct
  } cases[] = {
      {"<svg width='9' height='9'><rect width='9' height='9'/></svg>", nullptr},
      {"<svg width='9' height='9'><rect width='9' height='9'></svg>", "closes <svg>"},
      {"<svg width='9' height='9'><rect width='9 height='9'/></svg>", "in <rect>"},
      {"<svg width='9' height='9'><rect width='9' height='9'/>", "never closes <svg>"},
      {"<svg width='9' height='9'><text>9</text></svg>", "<text>"},
      {"<svg width='9' height='9'></svg>", "shows nothing"},
      {"<svg width='100%' height='9'><rect width='9' height='9'/></svg>", "width"},
      {"<svg width='9' height='9' data-border='1 2 3'><rect width='9' height='9'/></svg>", "data-border"},
      {"no drawing at all", "not an SVG"},
  };
  const TemporaryFolder temporary;
  const fs::path folder = temporary.path;
  fs::create_directories(folder / "group");
  std::ofstream(folder / "list") << "group/star.svg\n";
  for (const auto& test : cases) {
    // Opening the stream empties the file, so each case replaces the drawing before it under the
    // same name. It is closed again before the tool starts.
    std::ofstream(folder / "group/star.svg") << test.drawing;
    const std::string log = (folder / "log").string();
    // The shell sends the tool's error output to the log file, which is read back below to look
    // for the complaint.
    const std::string command = (BuildFolder() / "atlas").string() + " " + folder.string() + " group " + (folder / "list").string() + " " +
                                (folder / "out").string() + " 2> " + log;
    EXPECT_EQ(std::system(command.c_str()) == 0, test.complaint == nullptr) << test.drawing;
    if (!test.complaint) continue;
    std::ifstream in(log);
    const std::string said{std::istreambuf_iterator<char>(in), {}};
    EXPECT_NE(said.find("star.svg"), std::string::npos);
    EXPECT_NE(said.find(test.complaint), std::string::npos) << said;
  }
}

}  // namespace
}  // namespace ludo
