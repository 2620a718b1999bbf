/*
 * Keeps one table of texts for the current language and replaces it as a whole, first from the
 * packaged file and then from what the backend sent. `Connect` must come first, since loading,
 * downloading and storing all go through the sources it sets. `Init` then settles the language and
 * loads its file, and `InitAsync` fetches newer texts into a cache that holds several languages.
 * `SetLanguage` goes the same way again, file first and cache second, so a language that was
 * downloaded earlier needs no new request.
 */
#include "core/localisation/localize.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/localisation/format_text.h"
#include "platform/base/log.h"
#include "platform/device/system_language.h"

namespace ludo {

namespace {

// Serves the lookups in both directions and the list of languages on offer, whose order is the
// order of these rows. The count must match the rows: with a larger number, the spare places would
// be filled with English and EN.
constexpr std::array<std::pair<Language, LanguageCode>, 11> SUPPORTED = {{
    {Language::English, LanguageCode::EN},
    {Language::Arabic, LanguageCode::AR},
    {Language::French, LanguageCode::FR},
    {Language::Spanish, LanguageCode::ES},
    {Language::German, LanguageCode::DE},
    {Language::Afrikaans, LanguageCode::AF},
    {Language::Swahili, LanguageCode::SW},
    {Language::NigerianPidgin, LanguageCode::PCM},
    {Language::Hausa, LanguageCode::HA},
    {Language::Yoruba, LanguageCode::YO},
    {Language::Igbo, LanguageCode::IG},
}};

// The languages whose texts every start downloads. German is left out: its texts are only downloaded for players who use it.
constexpr std::array LOCAL_INIT_LANGUAGES = {LanguageCode::EN, LanguageCode::AR,  LanguageCode::FR, LanguageCode::ES, LanguageCode::AF,
                                             LanguageCode::SW, LanguageCode::PCM, LanguageCode::HA, LanguageCode::YO, LanguageCode::IG};

// The packaged file for AR is "Localize_AR", so renaming a code also means renaming its file.
std::string FileName(LanguageCode language) { return "Localize_" + EnumName(language); }

}  // namespace

void Localize::Connect(Preferences& preferences, Download download, const Resources& resources) {
  *sources = {&preferences, &resources, std::move(download)};
}

// The language must be settled before the last line, which loads its file.
void Localize::Init(LanguageCode defaultLang) {
  *s_currentLanguage = defaultLang;
  // On the first start the choice is stored even when it is just `defaultLang`. From then on the
  // key exists, and the device's language is not asked for again.
  if (!sources->preferences->Has(KEY_LOCALIZE)) {
    if (*ENABLE_LOCALIZE) *s_currentLanguage = GetLanguageCode(SystemLanguage(), defaultLang);
    RememberLanguage();
  } else {
    const auto stored = EnumFromName<LanguageCode>(sources->preferences->GetText(KEY_LOCALIZE));
    // An unknown name or NONE leaves `defaultLang` in place, and the stored value is not
    // corrected.
    if (stored && *stored != LanguageCode::NONE) *s_currentLanguage = *stored;
  }
  LoadLocalizeFile(*s_currentLanguage);
}

Task<> Localize::InitAsync() {
  std::vector<LanguageCode> languages(LOCAL_INIT_LANGUAGES.begin(), LOCAL_INIT_LANGUAGES.end());
  // A player who uses German gets eleven languages in the request, everyone else ten. The check
  // keeps the current language from being asked for twice.
  if (std::find(languages.begin(), languages.end(), *s_currentLanguage) == languages.end()) languages.push_back(*s_currentLanguage);
  Task<bool> download = LoadRemoteFileAsync(std::move(languages));
  // The result is dropped on purpose: a failed download is already logged, and the packaged texts
  // stay in use.
  co_await download;
}

Task<bool> Localize::LoadAsync(LanguageCode code) { return LoadRemoteFileAsync({code}); }

// The list is taken by value because the coroutine still needs it after the wait, when a caller's
// list may be gone.
Task<bool> Localize::LoadRemoteFileAsync(std::vector<LanguageCode> languages) {
  try {
    Task<LocalizeRecord> request = sources->download(languages);
    LocalizeRecord record = co_await request;
    // Only languages that were asked for are taken over. One that is absent or empty in the answer
    // keeps its earlier cached texts.
    for (LanguageCode language : languages) {
      const auto found = record.find(EnumName(language));
      if (found != record.end() && !found->second.empty()) (*s_cachedData)[found->first] = std::move(found->second);
    }
    // The player may have changed the language while the request was under way. Only texts of the present language are shown.
    if (std::find(languages.begin(), languages.end(), *s_currentLanguage) != languages.end()) TakeDownloadedTexts();
    // True means that the request succeeded, not that every language was in the answer.
    co_return true;
  } catch (const std::exception& error) {
    Log::Error(FormatText("[Localization] Init Localize from server failed: {0}", {error.what()}));
  }
  co_return false;
}

// The language is switched first because the steps below read it. Downloaded texts must follow the
// packaged ones, or the file would overwrite them. The event comes last, so listeners already find
// the new texts, and an exception from one of them is logged with the choice already stored.
void Localize::SetLanguage(LanguageCode language) {
  if (*s_currentLanguage == language) return;
  *s_currentLanguage = language;
  try {
    LoadLocalizeFile(language);
    TakeDownloadedTexts();
    RememberLanguage();
    OnLanguageChanged->Raise();
  } catch (const std::exception& error) {
    Log::Error(error.what());
  }
}

bool Localize::IsExisted(LanguageCode language) { return s_cachedData->contains(EnumName(language)); }

std::string Localize::GetText(std::string_view key) {
  const auto found = s_stringDictionary->find(key);
  return found != s_stringDictionary->end() ? found->second : std::string(key);
}

std::string Localize::Format(std::string_view key, const std::vector<std::string>& args) { return FormatText(GetText(key), args); }

std::vector<Language> Localize::GetSupportedLanguages() {
  std::vector<Language> languages;
  for (const auto& [language, code] : SUPPORTED) languages.push_back(language);
  return languages;
}

LanguageCode Localize::GetLanguageCode(Language language, LanguageCode defaultValue) {
  for (const auto& [supported, code] : SUPPORTED)
    if (supported == language) return code;
  return defaultValue;
}

// The whole name must match a member of `Language`: "arabic" gives AR, while "Chinese" gives
// `defaultValue`.
LanguageCode Localize::GetLanguageCode(std::string_view systemLanguage, LanguageCode defaultValue) {
  const auto language = EnumFromNameIgnoringCase<Language>(systemLanguage);
  return language ? GetLanguageCode(*language, defaultValue) : defaultValue;
}

Language Localize::GetLanguageKey(LanguageCode code) {
  for (const auto& [language, supported] : SUPPORTED)
    if (supported == code) return language;
  return Language::English;
}

LanguageAlignment Localize::GetLanguageAlignment(LanguageCode language, LanguageAlignment defaultValue) {
  if (language == LanguageCode::AR) return LanguageAlignment::RTL;
  // NONE and numbers outside the enum get `defaultValue`; every real code except AR reads from
  // left to right.
  return IsEnumMember<LanguageCode>(static_cast<int64_t>(language)) && language != LanguageCode::NONE ? LanguageAlignment::LTR
                                                                                                      : defaultValue;
}

LanguageAlignment Localize::GetSupportedAlignment() { return GetLanguageAlignment(*s_currentLanguage, LanguageAlignment::LTR); }

std::optional<LocalizeTexts> Localize::ReadLocalizeFile(LanguageCode language) {
  const std::string name = FileName(language);
  const std::optional<std::string> file = sources->resources->ReadText("texts/" + name);
  if (!file) {
    Log::Error(FormatText("Filename \"{0}\" not correct or not found!", {name}));
    return {};
  }
  try {
    // The file must be one flat object of strings. A single number or nested object among the
    // values throws, and the whole file is rejected.
    return nlohmann::json::parse(*file).get<LocalizeTexts>();
  } catch (const std::exception& error) {
    Log::Error(FormatText("LoadLocalizeFile Error: {0}", {error.what()}));
    return {};
  }
}

void Localize::LoadLocalizeFile(LanguageCode language) {
  // If the file cannot be read, the table keeps the texts it had.
  if (auto texts = ReadLocalizeFile(language)) *s_stringDictionary = std::move(*texts);
}

// Replaces all packaged texts of the current language by the downloaded ones. If a key is missing in the downloaded texts, the player sees
// the key itself.
void Localize::TakeDownloadedTexts() {
  const auto found = s_cachedData->find(EnumName(*s_currentLanguage));
  // Copies rather than moves, so the cache can serve the language again after a switch away and
  // back.
  if (found != s_cachedData->end()) *s_stringDictionary = found->second;
}

// Stores the name, such as "FR", not the number. The codes can be reordered without harm, but
// renaming one loses the choice of players who stored it.
void Localize::RememberLanguage() { sources->preferences->SetText(KEY_LOCALIZE, EnumName(*s_currentLanguage)); }

}  // namespace ludo
