/*
 * Fills one line with its text and picture, and switches its divider on or off.
 */
#include "match_ui/hints/goal_item.h"

#include "services/util/util.h"

namespace ludo {

void GoalItem::Init(const std::string& iconUrl, const std::string& hint, bool isEmbedded, bool hasDivider) {
  text->SetText(hint);
  divider->SetActive(hasDivider);
  Util::ShowPicture(*icon, iconUrl, isEmbedded);
}

}  // namespace ludo
