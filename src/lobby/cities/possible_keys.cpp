/*
 * Filters a city's collection items down to its keys and adds one tilted, untappable picture for
 * each to the grid, ready to be measured when the function returns.
 */
#include "lobby/cities/possible_keys.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "services/util/util.h"

namespace ludo {

std::vector<Ref<SceneObject>> AddPossibleKeys(SceneObject& grid, const std::shared_ptr<RoomData>& room, float degrees) {
  std::vector<Ref<SceneObject>> icons;
  for (const auto& item : DataManager::Instance()->configData->GetRoomPossibleCollectionItems(room)) {
    if (!std::dynamic_pointer_cast<KeyData>(item)) continue;
    SceneObject& icon = theme::Box(grid, item->itemName);
    icon.SetLocalRotation(degrees);
    Image& image = icon.Add<Image>();
    image.preserveAspect = true;
    image.takesTaps = false;
    Util::ShowPicture(image, item->ImageUrl, item->IsEmbedded);
    icons.emplace_back(icon);
  }
  // Lays the grid out at once, so callers can use the positions of the returned icons.
  Layout::RebuildNow(grid);
  return icons;
}

}  // namespace ludo
