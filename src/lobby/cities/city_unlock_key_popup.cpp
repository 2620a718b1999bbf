/*
 * Fills the shared bubble with the city's name and rows of key cells, which are made on each Show
 * and removed on Hide. SetParameters must run before Show, because the cells come from the stored
 * city. While they exist, GetKeyObject finds the effect of a cell by its key.
 */
#include "lobby/cities/city_unlock_key_popup.h"

#include "core/theme/theme.h"
#include "data/records/rooms.h"
#include "lobby/rewards/city_unlock_key_item.h"
#include "lobby/rewards/get_reward_effect.h"
#include "services/util/util.h"

namespace ludo {

CityUnlockKeyPopup& CityUnlockKeyPopup::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "CityUnlockKeyPopup");
  return object.Add<CityUnlockKeyPopup>([&](CityUnlockKeyPopup& popup) {
    SceneObject& panel = popup.BuildBubble(object, 660);
    popup.cityName = theme::Shrinking(theme::Heading(panel, "City", "", 68));
    popup.cityName->color = theme::Gold;
    // The rows go straight into the panel's column, below the title and the city's name, and the
    // panel grows with them.
    popup.cityUnlockKeyBasicGrid = panel;
    popup.cityUnlockKeyRowTemplate = {[](SceneObject& grid) -> SceneObject& {
      SceneObject& row = theme::Row(grid, "Row", {600, 0}, 16).Object();
      theme::FitHeight(row);
      return row;
    }};
    popup.cityUnlockKeyTemplate = {&CityUnlockKeyItem::Build};
  });
}

void CityUnlockKeyPopup::SetParameters(const APopupParameters& parameters) {
  ACityPopup::SetParameters(parameters);
  cityName->SetText(roomData->roomDisplayName);
}

void CityUnlockKeyPopup::Show(Callback<void()> hidden) {
  DeleteKeys();
  for (const auto& [key, needed] : roomData->unlockKeys) {
    // A new row begins whenever the cells so far fill whole rows. With 3 to a row, four keys start
    // rows at counts 0 and 3, giving one row of three and one of a single key. Count 0 also
    // ensures that a row exists before the first cell is made.
    if (static_cast<int>(cityUnlockKeys.size()) % cityUnlockKeysCountInRow == 0)
      cityUnlockKeyRows.emplace_back(cityUnlockKeyRowTemplate.Instantiate(*cityUnlockKeyBasicGrid));
    CityUnlockKeyItem& cell = cityUnlockKeyTemplate.Instantiate(*cityUnlockKeyRows.back());
    cell.InitKey(key, needed);
    cell.SetCounts();
    cityUnlockKeys.emplace_back(cell);
  }
  ACityPopup::Show(std::move(hidden));
}

void CityUnlockKeyPopup::Hide() {
  DeleteKeys();
  ACityPopup::Hide();
}

void CityUnlockKeyPopup::DeleteKeys() {
  // Forgets the cells before their rows are removed, since the cells are children of the rows and
  // need no removal of their own.
  cityUnlockKeys.clear();
  Util::RemoveObjectsAndClearList(cityUnlockKeyRows);
}

GetRewardEffect* CityUnlockKeyPopup::GetKeyObject(const std::string& keyId) const {
  for (const auto& cell : cityUnlockKeys)
    if (cell->KeyId() == keyId) return cell->Object().Get<GetRewardEffect>();
  return nullptr;
}

}  // namespace ludo
