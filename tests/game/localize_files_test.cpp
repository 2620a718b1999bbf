#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace {

// Everything in a text that matches the expression, sorted, because a translation may use another order.
std::string AllOf(const std::string& text, const std::regex& regex) {
  std::vector<std::string> found;
  for (std::sregex_iterator one(text.begin(), text.end(), regex), end; one != end; ++one) found.push_back(one->str());
  std::sort(found.begin(), found.end());
  std::string joined;
  for (const std::string& one : found) joined += one + " ";
  return joined;
}

// Whether every <tag=...> is closed by its </tag> in the right order.
bool IsBalanced(const std::string& text) {
  static const std::regex regex("<(/?)(\\w*)[^>]*>?");
  std::vector<std::string> open;
  for (std::sregex_iterator one(text.begin(), text.end(), regex), end; one != end; ++one) {
    if (one->str().back() != '>') return false;
    if (!(*one)[1].length()) {
      open.push_back((*one)[2]);
    } else {
      if (open.empty() || open.back() != (*one)[2]) return false;
      open.pop_back();
    }
  }
  return open.empty();
}

// The packaged texts, read the way the game reads them.
class LocalizeFilesTest : public testing::Test {
 protected:
  LocalizeFilesTest() {
    Localize::Connect(preferences, {});
    english = Read(LanguageCode::EN);
  }
  LocalizeTexts Read(LanguageCode code) { return Localize::ReadLocalizeFile(code).value_or(LocalizeTexts()); }

  Engine engine{std::make_shared<VirtualClock>()};
  Preferences preferences;
  LocalizeTexts english;
};

TEST_F(LocalizeFilesTest, EveryLanguageHasEveryTextInOnePiece) {
  ASSERT_FALSE(english.empty());
  const std::regex kept[] = {std::regex("\\{[^}]*\\}?"), std::regex("<[^>]*>?"), std::regex("\n"), std::regex("[0-9]{2,}")};
  for (Language language : Localize::GetSupportedLanguages()) {
    SCOPED_TRACE(EnumName(language));
    const LocalizeTexts texts = Read(Localize::GetLanguageCode(language, LanguageCode::NONE));
    for (const auto& [key, text] : texts) EXPECT_TRUE(english.contains(key)) << key << " is not an English text";
    for (const auto& [key, original] : english) {
      const auto found = texts.find(key);
      if (found == texts.end()) {
        ADD_FAILURE() << key << " is missing";
        continue;
      }
      const std::string& text = found->second;
      EXPECT_NE(text.find_first_not_of(" \n"), std::string::npos) << key << " is empty";
      EXPECT_TRUE(IsBalanced(text)) << key << " has broken markup: " << text;
      for (const std::regex& part : kept)
        EXPECT_EQ(AllOf(text, part), AllOf(original, part)) << key << " lacks or adds a part that must stay: " << text;
    }
  }
}

// If two keys have the same text in English, they must have the same text in the other languages, too.
TEST_F(LocalizeFilesTest, ATextReadsTheSameUnderAllItsKeys) {
  const std::string singular = "tokenWinZumvek";  // other languages distinguish one token from two
  for (Language language : Localize::GetSupportedLanguages()) {
    const LocalizeTexts texts = Read(Localize::GetLanguageCode(language, LanguageCode::NONE));
    std::map<std::string, std::string> translations;
    for (const auto& [key, text] : texts) {
      if (key == singular || !english.contains(key)) continue;
      EXPECT_EQ(translations.emplace(english[key], text).first->second, text) << EnumName(language) << ": " << key;
    }
  }
}

// If no file has a key that the code uses, the player would see the key itself.
TEST_F(LocalizeFilesTest, TheTextsThatTheCodeAsksForAreThere) {
  for (Language language : Localize::GetSupportedLanguages()) {
    std::string key = "!!" + EnumName(language);
    std::transform(key.begin(), key.end(), key.begin(), [](unsigned char c) { return std::toupper(c); });
    EXPECT_TRUE(english.contains(key)) << key;
  }
#define LUDO_EXPECT_KEY(Name, key) EXPECT_TRUE(english.contains(key)) << #Name;
  LUDO_LOCALIZE_CONSTANT_KEYS(LUDO_EXPECT_KEY)
  LUDO_LOCALIZE_CONST_KEYS(LUDO_EXPECT_KEY)
#undef LUDO_EXPECT_KEY
}

// The English version of the fixed texts is also in the code. Both must be the same.
TEST_F(LocalizeFilesTest, FixedTextsReadAsInTheCode) {
#define LUDO_COMPARE_FIXED_TEXT(Name, key, text) \
  if (english.contains(key)) {                   \
    EXPECT_EQ(english[key], text) << #Name;      \
  }
  LUDO_FIXED_TEXTS(LUDO_COMPARE_FIXED_TEXT)
#undef LUDO_COMPARE_FIXED_TEXT
}

}  // namespace
}  // namespace ludo
