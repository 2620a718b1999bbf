#include "platform/storage/resources.h"
#include "support/temporary_folder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

namespace ludo {
namespace {

namespace fs = std::filesystem;

TEST(ResourcesTest, ReadsByPathWithOrWithoutExtensionAndNeverLeavesItsFolder) {
  const TemporaryFolder temporary;
  const fs::path base = temporary.path;
  fs::create_directories(base / "assets/texts/more");
  std::ofstream(base / "secret.txt") << "secret";
  std::ofstream(base / "assets/texts/greeting.json") << "hello";
  std::ofstream(base / "assets/texts/greeting.long.json") << "good morning";
  std::ofstream(base / "assets/texts/answer.txt") << "hi";
  const Resources resources(base / "assets");

  const struct {
    std::string path;
    std::optional<std::string> text;
  } cases[] = {{"texts/greeting", "hello"},
               {"texts/greeting.json", "hello"},
               {"texts/greeting.long", "good morning"},
               {"texts//answer", "hi"},
               {"texts/greet", {}},
               {"texts/more", {}},
               {"texts", {}},
               {"", {}},
               {"../secret", {}},
               {"../secret.txt", {}},
               {"texts/../../secret.txt", {}},
               {(base / "secret.txt").string(), {}},
               {std::string("texts/answer.txt\0.json", 22), {}}};
  for (const auto& test : cases) EXPECT_EQ(resources.ReadText(test.path), test.text) << test.path;
  EXPECT_EQ(resources.List("texts"), (std::vector<std::string>{"texts/answer", "texts/greeting", "texts/greeting.long"}));
  EXPECT_TRUE(resources.List("..").empty());
}

}  // namespace
}  // namespace ludo
