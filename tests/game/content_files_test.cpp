/*
 * Breaks a temporary copy of the configuration on purpose and demands that the check names the
 * mistake, mostly with file and line. A test writes a changed file into the copy, calls
 * Mistakes(), which checks the copy as it stands at that moment, and compares the messages. Where
 * a test goes through several files or cases, it puts the old text back or starts again from it,
 * so that a message can only come from the present change.
 */
#include "data/models/content_files.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <ranges>
#include <regex>
#include <set>
#include <sstream>

#include "data/content/built_in_content.h"
#include "data/models/api_paths.h"
#include "data/records/look_records.h"
#include "platform/storage/files.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

// A copy of the configuration into which the tests put mistakes.
class ContentFilesTest : public testing::Test {
 protected:
  // The tests write into this copy alone; the packaged files are only read.
  ContentFilesTest() {
    std::filesystem::copy(Resources::Packaged().Root() / "pictures.txt", assets.Root() / "pictures.txt");
    for (const char* part : {"config", "texts"})
      std::filesystem::copy(std::filesystem::canonical(Resources::Packaged().Root() / part), assets.Root() / part,
                            std::filesystem::copy_options::recursive);
  }

  // Makes a new ContentFiles for each call, so that no mistake of an earlier call stays in the
  // list. builtin.json is checked three times, because its sections belong to different classes.
  std::vector<std::string> Mistakes() {
    ContentFiles files(assets, folder.path / "pictures");
    files.CheckConfiguration();
    files.Check("config/builtin.json", BuiltInContent::Class());
    files.Check("config/builtin.json", PlayerColorAssets::Class(), "playerColorAssets");
    files.Check("config/builtin.json", SimpleColorPalette::Class(), "simpleColors");
    return files.Mistakes();
  }

  // `end` is the index of the closing quote, so a letter inserted there becomes the last one of
  // the name.
  struct Member {
    size_t end = 0, depth = 0, outer = 0;  // end of its name; number of objects around it; number of the top-level member that contains it
    int line = 0;
  };
  // Scans the text without parsing it, because a parsed tree no longer knows lines and offsets.
  // The text must be valid JSON with the colon right behind each name. {"a": {"b": 1}} gives "a"
  // with depth 1 and "b" with depth 2, both with outer 1.
  static std::vector<Member> MembersOf(const std::string& json) {
    std::vector<Member> members;
    size_t depth = 0, outer = 0;
    int line = 1;
    bool hasIds = false;
    for (size_t i = 0; i < json.size(); i++) {
      if (json[i] == '\n') line++;
      if (json[i] == '{') depth++;
      if (json[i] == '}') depth--;
      if (json[i] != '"') continue;
      // Reads the string to its closing quote and skips the character after a backslash, so that
      // neither an escaped quote nor a brace inside a text disturbs the counting.
      const size_t start = i;
      while (json[++i] != '"') i += json[i] == '\\';
      // Without a colon behind it, the string is a value and not a name.
      if (json[i + 1] != ':') continue;
      outer += depth == 1;
      const std::string name = json.substr(start + 1, i - start - 1);
      // Changes only at top-level members, so it holds for everything inside the present one.
      // Names below the record ids, from depth 3 on, are still collected.
      if (depth == 1) hasIds = name.ends_with("Map");
      // Hints have sentences for names, and some maps have record ids. `content-check` itself tests whether those records exist.
      if (name.find(' ') == name.npos && !(hasIds && depth == 2)) members.push_back({i, depth, outer, line});
    }
    return members;
  }

  // Must stand before `assets`: members are initialized in the order of their declaration, and
  // `assets` needs the path.
  TemporaryFolder folder;
  const Resources assets{folder.path};
};

TEST_F(ContentFilesTest, EachMisspeltMemberIsNamedWithItsPlace) {
  // The unchanged copy must have no mistakes, otherwise an old one could pass for the answer to a
  // misspelling.
  ASSERT_EQ(Mistakes(), std::vector<std::string>());
  int count = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(assets.Root() / "config")) {
    if (!entry.is_regular_file()) continue;
    const std::string text = ReadFile(entry.path()).value(), name = entry.path().lexically_relative(assets.Root()).string();
    const std::vector<Member> members = MembersOf(text);
    // Misspells all members at the same depth of one part together, because none of them contains another.
    std::map<std::pair<size_t, size_t>, std::vector<Member>> turns;
    // {"a": {"b": 1, "c": 2}, "d": 3} makes three turns: "a", then "b" with "c", then "d".
    for (const Member& member : members) turns[{member.outer, member.depth}].push_back(member);
    for (const auto& [turn, together] : turns) {
      std::string misspelt = text;
      std::vector<std::string> places;
      // Goes from the last member to the first, because each insertion moves all text behind it.
      // With ends at 10 and 30, inserting at 10 first would move the other to 31.
      for (const Member& member : together | std::views::reverse) {
        misspelt.insert(member.end, "s");
        places.push_back(name + ":" + std::to_string(member.line) + ":");
      }
      ReplaceFile(entry.path(), misspelt);
      const std::vector<std::string> mistakes = Mistakes();
      for (const std::string& place : places) {
        count++;
        EXPECT_TRUE(std::ranges::any_of(mistakes, [&](const std::string& one) { return one.starts_with(place); })) << place;
      }
    }
    ReplaceFile(entry.path(), text);
  }
  // Keeps the test from passing without having tried anything, for instance if MembersOf() found
  // no names.
  EXPECT_GT(count, 1000);
}

// Every text that looks like the name of a picture must be checked as one.
TEST_F(ContentFilesTest, EachPictureThatDoesNotExistIsNamedWithItsPlace) {
  // The closing quote is only looked at and isn't part of the match, so the replacement adds its
  // ending inside the quotes: "shop/coins_2" becomes "shop/coins_2_or_not".
  const std::regex picture("\"[a-z_]+/[a-z0-9_/$A-Z]+(?=\")");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(assets.Root() / "config")) {
    if (!entry.is_regular_file()) continue;
    const std::string text = ReadFile(entry.path()).value(), name = entry.path().lexically_relative(assets.Root()).string();
    ReplaceFile(entry.path(), std::regex_replace(text, picture, "$&_or_not"));
    const std::vector<std::string> mistakes = Mistakes();
    std::istringstream lines(text);
    int number = 1;
    for (std::string line; std::getline(lines, line); number++) {
      const std::string place = name + ":" + std::to_string(number) + ":";
      if (line.find("\":") == line.npos) continue;  // the rest of a list; its mistakes are reported at the line of its member
      // A picture that stands twice in a line needs only one message, so different names are
      // counted. More messages than names are allowed.
      std::set<std::string> different;
      for (std::sregex_iterator one(line.begin(), line.end(), picture), end; one != end; one++) different.insert(one->str());
      EXPECT_GE(std::ranges::count_if(mistakes, [&](const std::string& one) { return one.starts_with(place); }), std::ssize(different))
          << place;
    }
    ReplaceFile(entry.path(), text);
  }
}

TEST_F(ContentFilesTest, WhatDoesNotFitIsNamedToo) {
  const std::string shop = "config/game/shop.json", text = ReadFile(assets.Root() / shop).value();
  // Starts from the original text each time, so changes don't add up. Only the first place with
  // `before` is changed, and if there is none, replace() throws.
  const auto mistakesWith = [&](const std::string& before, const std::string& after) {
    std::string changed = text;
    ReplaceFile(assets.Root() / shop, changed.replace(changed.find(before), before.size(), after));
    const std::vector<std::string> mistakes = Mistakes();
    return mistakes.empty() ? "none" : mistakes.front();
  };
  const std::string published = std::string(api::PublishedPictures) + "gold.png";
  EXPECT_EQ(mistakesWith("shop/coins_2", "shop/coins_2.svg"), shop + ":8: there is no picture \"shop/coins_2.svg\"");
  EXPECT_EQ(mistakesWith("shop/coins_2", published), shop + ":8: there is no picture \"" + published + "\"");
  EXPECT_EQ(mistakesWith("150000", "\"many\""), shop + ":8: \"rewardValue\": expected a number, found \"many\"");
  EXPECT_EQ(mistakesWith("150000", "-150000"), shop + ":8: -150000 is below 0");
  EXPECT_EQ(mistakesWith("\"price\": 0.99", "\"price\": -0.99"), shop + ":4: -0.99 is below 0");
  EXPECT_EQ(mistakesWith("\"price\": 0.99", "\"price\": 0.99, \"price\": 9.99"), shop + ":4: \"price\" stands there twice");
  EXPECT_NE(mistakesWith("150000,", "150000").find("line 8"), std::string::npos);
  // The same name was refused above; the file in the folder that Mistakes() hands over is the only
  // difference.
  ReplaceFile(folder.path / "pictures" / "gold.png", "a picture");
  EXPECT_EQ(mistakesWith("shop/coins_2", published), "none");
}

TEST_F(ContentFilesTest, AWrongNumberOfACityIsNamedOnceWhereItStands) {
  const std::string city = "config/game/cities/02_accra.json", text = ReadFile(assets.Root() / city).value();
  // Both numbers become wrong at once. The comparison of whole lists then shows that each is
  // reported a single time, in this order.
  ReplaceFile(assets.Root() / city, std::regex_replace(text, std::regex("200, \"experience\": 13"), "-200, \"experience\": -13"));
  const std::vector<std::string> mistakes = {city + ":3: \"fee\" is -200, which is below 0",
                                             city + ":3: \"experience\" is -13, which is below 0"};
  EXPECT_EQ(Mistakes(), mistakes);
}

TEST_F(ContentFilesTest, WhatNoGameCanBePlayedWithoutIsNamedWhenItIsMissing) {
  const auto refusals = [](const std::vector<std::string>& sections) {
    std::vector<std::string> lines;
    for (const std::string& section : sections)
      lines.push_back("config/game: \"" + section + "\" is missing or empty, and no game can be played without it");
    return lines;
  };
  // Empties one section, collects the mistakes and restores the file. dump() writes everything
  // into one line, which does no harm here because the expected messages carry no line number.
  const auto without = [&](const std::string& file, const char* section) {
    const std::filesystem::path path = assets.Root() / "config/game" / file;
    const std::string text = ReadFile(path).value();
    JsonTree json = JsonTree::parse(text);
    json[section] = JsonTree::array();
    ReplaceFile(path, json.dump());
    const std::vector<std::string> mistakes = Mistakes();
    ReplaceFile(path, text);
    return mistakes;
  };
  for (const auto& [file, section] : {std::pair("levels.json", "levelUpConfig"),
                                      {"modes.json", "gameModes"},
                                      {"modes.json", "playerModes"},
                                      {"settings.json", "photonRegions"},
                                      {"bots.json", "aIPlayers"},
                                      {"bots.json", "staticBots"}})
    EXPECT_EQ(without(file, section), refusals({section}));
  for (const auto& [file, section] : {std::pair("race.json", "quickLeaderboards"), {"shop.json", "shopItems"}})
    EXPECT_EQ(without(file, section), refusals({})) << section << ": without it, the game can be played";
  // Takes away the source of four sections at once. Nothing needs to be restored, since each test
  // gets its own fixture and copy.
  std::filesystem::remove_all(assets.Root() / "config/game/cities");
  EXPECT_EQ(Mistakes(), refusals({"roomCities", "chests", "playerModeGameModeRewards", "gameBoardRewards"}));
}

TEST_F(ContentFilesTest, AFileOfAnotherShapeIsNamedToo) {
  const std::string city = "config/game/a_city.json", texts = "texts/Localize_EN.json", cities = "config/city_template.json";
  for (const auto& [file, text, mistake] :
       {std::tuple(city, R"({"city": ["Lagos"]})", city + ":1: \"city\" is no object"),
        {city, R"({"city": "Lagos"})", city + ":1: \"city\" is no object"},
        {cities, R"({"shared": [1], "city": {}})", cities + ":1: \"shared\" is no object"},
        {texts, "{\n\"!!YES\": \"Yes\"\n\"!!NO\": \"No\"}", texts + ": [json.exception.parse_error.101] parse error at line 3"}}) {
    // Stays empty if the file doesn't exist yet, so that the end of the loop knows whether to
    // restore or to remove it.
    const std::optional<std::string> before = ReadFile(assets.Root() / file);
    ReplaceFile(assets.Root() / file, text);
    const std::vector<std::string> mistakes = Mistakes();
    EXPECT_TRUE(std::ranges::any_of(mistakes, [&](const std::string& one) { return one.starts_with(mistake); }))
        << mistake << "\n"
        << testing::PrintToString(mistakes);
    before ? ReplaceFile(assets.Root() / file, *before) : void(std::filesystem::remove(assets.Root() / file));
  }
}

}  // namespace
}  // namespace ludo
