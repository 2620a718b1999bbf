#include "platform/text/character_kinds.h"

#include <hb.h>

namespace ludo {

bool IsMarkOrSymbol(char32_t character) {
  const hb_unicode_general_category_t category = hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
  return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || category == HB_UNICODE_GENERAL_CATEGORY_MODIFIER_SYMBOL ||
         category == HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL;
}

}  // namespace ludo
