/*
 * Looks texts up by key in one of two tables and falls back to the wording the caller passes.
 * `Init` runs this lookup for the whole list of fixed texts and overwrites the static strings, so
 * a copy taken before it keeps the earlier wording.
 */
#include "core/localisation/localization_service.h"

namespace ludo {

void LocalizationService::Init() {
// The row for `Yes` becomes `Yes = OptString("yes", "Yes");`. The list is the same one that
// declares the members, so a new row is set here without further code.
#define LUDO_SET_FIXED_TEXT(Name, key, english) Name = OptString(key, english);
  LUDO_FIXED_TEXTS(LUDO_SET_FIXED_TEXT)
#undef LUDO_SET_FIXED_TEXT
}

// Returns a copy, so the caller's text does not change when the table does.
std::string LocalizationService::OptString(std::string_view key, std::string_view defaultvalue) {
  const auto found = stringDictionary->find(key);
  return found != stringDictionary->end() ? found->second : std::string(defaultvalue);
}

std::string LocalizationService::GetChatQuickText(std::string_view key, std::string_view defaultvalue) {
  const auto found = chatQuickTextDictionary->find(key);
  return found != chatQuickTextDictionary->end() ? found->second : std::string(defaultvalue);
}

}  // namespace ludo
