/*
 * Checks recipes from their text to the finished sound. Faulty ones must be refused with a message
 * that names file and field, a loop must join up with its own start, and the recipes in the assets
 * folder must yield the clips of the sound table. The first two tests write their recipes in the
 * code and render them; the last one only reads the files.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>

#include "render.h"
#include "synth.h"

namespace ludo {
namespace {

const std::filesystem::path Assets = ASSETS_FOLDER;

// A file that cannot be opened gives an empty text, which the JSON parser then refuses.
std::string Read(const std::filesystem::path& path) {
  std::ifstream in(path);
  return {std::istreambuf_iterator<char>(in), {}};
}

TEST(Recipe, NamesTheFileAndTheFieldThatIsWrong) {
  // The first layer is in order, so the fault of a case sits in layers[1]. The cases close the
  // brackets themselves.
  const std::string start = R"({"level": -20, "layers": [{"timbre": "sine"}, )";
  const std::pair<std::string, std::string> cases[] = {
      {R"({"level": -20, "layers": [)", "parse error at line 1"},
      {R"({"layers": [{"timbre": "sine"}]})", "level: is missing"},
      {R"({"level": -20, "loop": true, "layers": [{"timbre": "sine"}]})", "length: is missing"},
      {R"({"level": -20, "loop": true, "length": 2, "layers": [{"timbre": "sine", "notes": "C4 E4 G4"}]})", "layers[0].notes: go on after"},
      {R"({"level": -20, "lenght": 2, "layers": [{"timbre": "sine"}]})", "lenght: is not a field"},
      {R"({"level": -6, "layers": [{"timbre": "block", "decay": 0.01}]})", "level: would clip; at most -"},
      {start + R"({"timbre": "tin"}]})", "layers[1].timbre: must be one of block, coin, fm"},
      {start + R"({"timbre": "wood", "decay": "long"}]})", "layers[1].decay: must be a number"},
      {start + R"({"timbre": "saw", "filter": {"kind": "low", "cutoff": [[0, 900], [0, 90]]}}]})", "layers[1].filter.cutoff: its points"},
      {start + R"({"timbre": "tine", "notes": "C4 H4"}]})", "layers[1].notes: \"H4\" is no note"},
      {start + R"({"timbre": "tine", "notes": "C4:fast"}]})", "layers[1].notes: \"C4:fast\" has no proper number"},
      {start + R"({"timbre": "tine", "notes": "@tune"}]})", "layers[1].notes: there is no phrase \"tune\""},
      {start + R"({"timbre": "tine", "notes": "@a"}], "phrases": {"a": "C4 @a"}})", "layers[1].notes: the phrase \"a\" calls itself"},
  };
  for (const auto& [text, expected] : cases) {
    try {
      Recipe recipe = ReadRecipe("folder/bell.json", text);
      // Reading accepts the level of -6; only rendering finds that it would clip.
      Render(recipe, 0);
      ADD_FAILURE() << "accepted: " << text;
    } catch (const RecipeError& error) {
      std::string what = error.what();
      EXPECT_NE(what.find(expected), std::string::npos) << what;
      // Searching backwards from position 0 can match only at the very start.
      EXPECT_EQ(what.rfind("folder/bell.json: ", 0), 0U) << what;
    }
  }
}

// What still sounds at the end of a loop must be heard at its start. So two rounds of one bar sound exactly like one round of two bars.
TEST(Recipe, LoopsWithoutASeam) {
  // A bar has 1 + 1 + 2 = 4 beats, as E5 takes over the length of C5. C5 must write its 1, or the
  // second round would inherit the 2 of G5. The room adds 1.5 * 1.2 = 1.8 seconds after the notes,
  // so there is a tail to wrap.
  auto render = [](const std::string& length, const std::string& notes) {
    return Render(
        ReadRecipe("loop.json", R"({"level": -20, "loop": true, "tempo": 100, "room": {"seconds": 1.5},
        "phrases": {"bar": "C5:1 E5 G5:2"}, "length": )" +
                                    length + R"(, "layers": [{"timbre": "glass", "knock": 0, "decay": 3, "notes": ")" + notes + R"("}]})"),
        0);
  };
  Stereo one = render("4", "@bar"), two = render("8", "@bar*2");
  ASSERT_EQ(two.Size(), one.Size() * 2);
  float difference = 0;
  // The index wraps, so both bars of the long loop are held against the same short one.
  for (size_t i = 0; i < two.Size(); ++i) difference = std::max(difference, std::abs(two.left[i] - one.left[i % one.Size()]));
  EXPECT_LT(difference, 1e-3);
}

// Each clip in the game's sound table must have a recipe, and each recipe a clip in the table.
TEST(Recipe, GivesEveryClipOfTheSoundTable) {
  // Multisets also count: a clip that is named twice but rendered once fails the test.
  std::multiset<std::string> named, rendered;
  nlohmann::json table = nlohmann::json::parse(Read(Assets / "managers_data/sounds_data.json"));
  for (const char* list : {"sounds", "music"}) {
    for (const auto& entry : table.at(list)) {
      for (const auto& clip : entry.at("soundClips")) named.insert(clip.get<std::string>());
    }
  }
  for (const auto& file : std::filesystem::directory_iterator(Assets / "sounds")) {
    Recipe recipe = ReadRecipe(file.path().string(), Read(file.path()));
    // A recipe "bell" with two takes gives "sounds/bell_1.wav" and "sounds/bell_2.wav", with one
    // take "sounds/bell.wav".
    for (size_t take = 0; take < recipe.takes.size(); ++take) rendered.insert("sounds/" + recipe.ClipName(take) + ".wav");
  }
  EXPECT_EQ(named, rendered);
}

}  // namespace
}  // namespace ludo
