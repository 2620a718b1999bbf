/*
 * Checks how texts are found by their keys, how the language is chosen and switched, and how
 * downloaded texts take the place of packaged ones. The fixture connects Localize to its own
 * preferences and to a backend that notes the languages asked for and returns an open task. A test
 * finishes that task through answer, so it can also act between the question and the reply.
 * Localize is used through static functions, so the fixture connects it anew for each test, and
 * Init then sets the language.
 */
#include "core/localisation/localize.h"

#include <gtest/gtest.h>

#include <fstream>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "platform/base/log.h"
#include "platform/loop/engine.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

// One app life with a backend that answers when the test says so.
class LocalizeTest : public testing::Test {
 protected:
  LocalizeTest() {
    Localize::Connect(preferences, [this](std::vector<LanguageCode> languages) {
      asked.clear();
      for (LanguageCode language : languages) asked += (asked.empty() ? "" : ",") + EnumName(language);
      // Each request gets a fresh source, because a source that has been answered can't be
      // answered again. A new request thus cuts the test off from the task of the one before.
      answer = {};
      return answer.Task();
    });
  }

  Engine engine{std::make_shared<VirtualClock>()};
  Preferences preferences;
  TaskSource<LocalizeRecord> answer;
  std::string asked;
};

TEST_F(LocalizeTest, StartsInTheRememberedLanguage) {
  struct Case {
    const char* stored;
    LanguageCode language;
    const char* storedAfter;
    const char* yes;
    LanguageAlignment alignment;
  };
  // XX is no language at all, and NONE is a name in the enumeration without a language. Both start
  // in English, but the stored text stays as it was; EN is written only where nothing was stored.
  const Case cases[] = {{nullptr, LanguageCode::EN, "EN", "Yes", LanguageAlignment::LTR},
                        {"AR", LanguageCode::AR, "AR", "نعم", LanguageAlignment::RTL},
                        {"XX", LanguageCode::EN, "XX", "Yes", LanguageAlignment::LTR},
                        {"NONE", LanguageCode::EN, "NONE", "Yes", LanguageAlignment::LTR}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.stored ? one.stored : "nothing stored");
    preferences.DeleteAll();
    if (one.stored) preferences.SetText("ludo_lan", one.stored);
    Localize::Init(LanguageCode::EN);
    EXPECT_EQ(Localize::CurrentLanguage(), one.language);
    EXPECT_EQ(preferences.GetText("ludo_lan"), one.storedAfter);
    EXPECT_EQ(Localize::GetText("!!YES"), one.yes);
    EXPECT_EQ(Localize::GetSupportedAlignment(), one.alignment);
  }
}

TEST_F(LocalizeTest, TheFirstStartTakesTheDevicesLanguageOnlyWhereLanguagesCanBeChosen) {
  setenv("LANG", "yo_NG.UTF-8", 1);
  for (bool canChoose : {true, false}) {
    // Init remembers the language, so without this the second round would no longer be a first
    // start.
    preferences.DeleteAll();
    *Localize::ENABLE_LOCALIZE = canChoose;
    Localize::Init(LanguageCode::EN);
    EXPECT_EQ(Localize::CurrentLanguage(), canChoose ? LanguageCode::YO : LanguageCode::EN);
  }
  unsetenv("LANG");
}

TEST_F(LocalizeTest, ShowsTheKeyOfAMissingText) {
  Localize::Init(LanguageCode::EN);
  EXPECT_EQ(Localize::GetText("!!NO_SUCH_TEXT"), "!!NO_SUCH_TEXT");
  EXPECT_EQ(Localize::GetText(""), "");
}

TEST_F(LocalizeTest, SwitchingRemembersAndTellsOnce) {
  Localize::Init(LanguageCode::EN);
  std::vector<std::string> seen;
  // The handler reads both the text and the stored code, so "Ja DE" proves that the switch is
  // complete when the event is sent. The second call changes nothing and sends nothing.
  Localize::OnLanguageChanged->Add({this, [&] { seen.push_back(Localize::GetText("!!YES") + " " + preferences.GetText("ludo_lan")); }});
  Localize::SetLanguage(LanguageCode::DE);
  Localize::SetLanguage(LanguageCode::DE);
  EXPECT_EQ(seen, std::vector<std::string>{"Ja DE"});
}

TEST_F(LocalizeTest, DownloadedTextsReplaceThePackagedOnes) {
  preferences.SetText("ludo_lan", "DE");
  Localize::Init(LanguageCode::EN);
  Localize::InitAsync().RunWithoutAwait();
  EXPECT_EQ(asked, "EN,AR,FR,ES,AF,SW,PCM,HA,YO,IG,DE");
  answer.SetResult({{"DE", {{"!!YES", "Jawohl"}}}, {"FR", {}}, {"ES", {{"!!YES", "Claro"}}}});

  EXPECT_EQ(Localize::GetText("!!YES"), "Jawohl");
  // The downloaded German set has no !!NO, and the packaged one doesn't fill the gap: a download
  // replaces the whole set.
  EXPECT_EQ(Localize::GetText("!!NO"), "!!NO");
  EXPECT_TRUE(Localize::IsExisted(LanguageCode::ES));
  EXPECT_FALSE(Localize::IsExisted(LanguageCode::FR));
  Localize::SetLanguage(LanguageCode::ES);
  EXPECT_EQ(Localize::GetText("!!YES"), "Claro");
  // The download for French was empty. It counts as none, so the packaged text is shown.
  Localize::SetLanguage(LanguageCode::FR);
  EXPECT_EQ(Localize::GetText("!!YES"), "Oui");
}

TEST_F(LocalizeTest, ADownloadNeverShowsALanguageThatIsNotTheCurrentOne) {
  Localize::Init(LanguageCode::EN);
  Localize::InitAsync().RunWithoutAwait();
  // The switch comes between the question and the reply. What counts is the language that is
  // current when the reply arrives, so the English texts in it must not show.
  Localize::SetLanguage(LanguageCode::FR);
  answer.SetResult({{"EN", {{"!!YES", "Yeah"}}}, {"FR", {{"!!YES", "Ouais"}}}});
  EXPECT_EQ(Localize::GetText("!!YES"), "Ouais");

  Task<bool> load = Localize::LoadAsync(LanguageCode::ES);
  EXPECT_EQ(asked, "ES");
  answer.SetResult({{"ES", {{"!!YES", "Claro"}}}});
  EXPECT_TRUE(load.Result());
  EXPECT_EQ(Localize::GetText("!!YES"), "Ouais");
}

TEST_F(LocalizeTest, AFailedDownloadChangesNothing) {
  Localize::Init(LanguageCode::EN);
  Task<bool> load = Localize::LoadAsync(LanguageCode::EN);
  answer.SetError(std::make_exception_ptr(std::runtime_error("no network")));
  EXPECT_FALSE(load.Result());
  EXPECT_FALSE(Localize::IsExisted(LanguageCode::EN));
  EXPECT_EQ(Localize::GetText("!!YES"), "Yes");
}

TEST_F(LocalizeTest, ADamagedOrMissingFileLeavesTheTextsAsTheyWere) {
  const TemporaryFolder temporary;
  const auto folder = temporary.path;
  std::filesystem::create_directories(folder / "texts");
  std::ofstream(folder / "texts/Localize_EN.json") << R"({"!!YES": "Yes"})";
  // The number in place of a text spoils the whole file, so "Oui" isn't taken over either. For
  // German there is no file.
  std::ofstream(folder / "texts/Localize_FR.json") << R"({"!!YES": "Oui", "!!NO": 5})";
  Resources resources(folder);
  Localize::Connect(preferences, {}, resources);

  Localize::Init(LanguageCode::EN);
  for (LanguageCode language : {LanguageCode::FR, LanguageCode::DE}) {
    Localize::SetLanguage(language);
    EXPECT_EQ(Localize::GetText("!!YES"), "Yes") << EnumName(language);
  }
}

TEST(FormatText, FillsOnlyPlaceholdersOfGivenArguments) {
  // The second argument looks like a placeholder itself: {1}{0} becomes {0}Ada, so inserted text
  // is not searched again. A number too large for an integer stays as it is, like an index without
  // an argument.
  const std::vector<std::string> args = {"Ada", "{0}"};
  const std::pair<const char*, const char*> cases[] = {
      {"Wait for {0}!", "Wait for Ada!"},
      {"{1}{0}", "{0}Ada"},
      {"{2} and {-1}", "{2} and {-1}"},
      {"{0", "{0"},
      {"{{0}}", "{Ada}"},
      {"{} {x}", "{} {x}"},
      {"%s {0}%", "%s Ada%"},
      {"", ""},
      {"{99999999999999999999999}", "{99999999999999999999999}"},
      {"{", "{"},
  };
  for (const auto& [text, filled] : cases) EXPECT_EQ(FormatText(text, args), filled);
}

TEST_F(LocalizeTest, FixedTextsAreEnglishInEveryLanguage) {
  Localize::Init(LanguageCode::FR);
  LocalizationService::Init();
  EXPECT_EQ(LocalizationService::Yes, "Yes");
  EXPECT_EQ(LocalizationService::DailyGiftDescription, "<color=#{2}>{3}</color> at level <color=#{0}>{1}</color>");
  EXPECT_EQ(LocalizationService::GetChatQuickText("text_hello", "Hello!"), "Hello!");
}

}  // namespace
}  // namespace ludo
