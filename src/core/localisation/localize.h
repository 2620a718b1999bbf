#pragma once

#include <array>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/localisation/language.h"
#include "platform/base/app_static.h"
#include "platform/base/callback.h"
#include "platform/loop/task.h"
#include "platform/storage/preferences.h"
#include "platform/storage/resources.h"

namespace ludo {

// Key -> text of one language.
using LocalizeTexts = std::map<std::string, std::string, std::less<>>;
// Name of a language code -> the texts of that language. The backend sends texts in this form, and the game keeps them in it.
using LocalizeRecord = std::map<std::string, LocalizeTexts, std::less<>>;

// The texts that follow the player's language: the current language, its packaged texts and what the backend has sent to replace them.
// Remembers the chosen language and tells its listeners when it changes. Fixed English texts are in `LocalizationService`.
class Localize {
 public:
  // Asks the backend for the texts of these languages; a failed request fails the task.
  using Download = std::function<Task<LocalizeRecord>(std::vector<LanguageCode> languages)>;

  // While this is off, the game never asks for the device's language, and the settings offer no list of languages.
  inline static AppStatic<bool> ENABLE_LOCALIZE{};
  static constexpr std::string_view KEY_LOCALIZE = "ludo_lan";

  // Raised after the language has changed. Not raised when a download brings new texts: a label shows them only when its text is set again.
  inline static AppStatic<Event<>> OnLanguageChanged{};

  // Sets where texts come from, and where the chosen language is stored. Call it before `Init` in every app life.
  static void Connect(Preferences& preferences, Download download, const Resources& resources = Resources::Packaged());

  // Takes the remembered language, or `defaultLang`, and loads its packaged texts.
  static void Init(LanguageCode defaultLang);
  // Downloads the texts of the current language and of all others except German.
  static Task<> InitAsync();
  // Downloads one language; false when that failed.
  static Task<bool> LoadAsync(LanguageCode code);
  // Switches the language, stores the choice and raises `OnLanguageChanged`. Does nothing when it is the current one.
  static void SetLanguage(LanguageCode language);
  static LanguageCode CurrentLanguage() { return *s_currentLanguage; }
  // Whether texts of this language have been downloaded.
  static bool IsExisted(LanguageCode language);

  // The text of a key in the current language; the key itself when there is none.
  static std::string GetText(std::string_view key);
  // The text of a key in the current language, with its placeholders {0}, {1}, ... filled.
  static std::string Format(std::string_view key, const std::vector<std::string>& args);

  // All languages in the order in which they are offered.
  static std::vector<Language> GetSupportedLanguages();
  static LanguageCode GetLanguageCode(Language language, LanguageCode defaultValue);
  // The code for the name a device gives its language, in any letter case.
  static LanguageCode GetLanguageCode(std::string_view systemLanguage, LanguageCode defaultValue);
  // The language of a code; English when none has it.
  static Language GetLanguageKey(LanguageCode code);
  static LanguageAlignment GetLanguageAlignment(LanguageCode language, LanguageAlignment defaultValue);
  // The side on which lines of the current language start.
  static LanguageAlignment GetSupportedAlignment();

  // The packaged texts of a language; none, and an error in the log, when the file is missing or damaged.
  static std::optional<LocalizeTexts> ReadLocalizeFile(LanguageCode language);

 private:
  struct Sources {
    Preferences* preferences = nullptr;
    const Resources* resources = nullptr;
    Download download;
  };

  static void LoadLocalizeFile(LanguageCode language);
  static Task<bool> LoadRemoteFileAsync(std::vector<LanguageCode> languages);
  static void TakeDownloadedTexts();
  static void RememberLanguage();

  inline static AppStatic<Sources> sources{};
  inline static AppStatic<LocalizeTexts> s_stringDictionary{};
  inline static AppStatic<LocalizeRecord> s_cachedData{};
  inline static AppStatic<LanguageCode> s_currentLanguage{[] { return LanguageCode::EN; }};
};

}  // namespace ludo
