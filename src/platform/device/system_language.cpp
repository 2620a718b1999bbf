/*
 * Translates the language code of the user's first preferred locale into an English name through a
 * fixed table.
 */
#include "platform/device/system_language.h"

#include <SDL_locale.h>

#include <memory>
#include <utility>

namespace ludo {

std::string_view SystemLanguage() {
  constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"en", "English"},   {"ar", "Arabic"},          {"fr", "French"}, {"es", "Spanish"}, {"de", "German"}, {"sw", "Swahili"},
      {"af", "Afrikaans"}, {"pcm", "NigerianPidgin"}, {"ha", "Hausa"},  {"yo", "Yoruba"},  {"ig", "Igbo"}};
  // The list is a single block of memory, which SDL_free releases on each way out.
  const std::unique_ptr<SDL_Locale, void (*)(void*)> preferred(SDL_GetPreferredLocales(), SDL_free);
  // The list ends with an entry without a language, so an empty list stops here.
  if (!preferred || !preferred->language) return {};
  for (const auto& [code, name] : names)
    if (code == preferred->language) return name;
  return {};
}

}  // namespace ludo
