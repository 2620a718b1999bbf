#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// The languages of the game, their short codes (as they are stored, sent and used in file names) and the side their lines start on.

enum class Language { English, Arabic, French, Spanish, German, Swahili, Afrikaans, NigerianPidgin, Hausa, Yoruba, Igbo };
LUDO_ENUM_NAMES(Language, English, Arabic, French, Spanish, German, Swahili, Afrikaans, NigerianPidgin, Hausa, Yoruba, Igbo)

enum class LanguageCode { NONE = -1, EN, AR, FR, ES, DE, SW, AF, PCM, HA, YO, IG };
LUDO_ENUM_NAMES(LanguageCode, NONE, EN, AR, FR, ES, DE, SW, AF, PCM, HA, YO, IG)

enum class LanguageAlignment { LTR, RTL };

}  // namespace ludo
