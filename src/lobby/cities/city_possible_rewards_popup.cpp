/*
 * Fills the shared bubble with the entry fee and a tray of the keys to be won. Build lays out the
 * fixed parts once, while Show reads the stored city and makes the key objects afresh for each
 * opening. Hide removes them again, so SetParameters must have supplied the city before Show.
 */
#include "lobby/cities/city_possible_rewards_popup.h"

#include "core/localisation/localization_service.h"
#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "lobby/cities/possible_keys.h"
#include "services/util/util.h"

namespace ludo {

CityPossibleRewardsPopup& CityPossibleRewardsPopup::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "CityPossibleRewardsPopup");
  return object.Add<CityPossibleRewardsPopup>([&](CityPossibleRewardsPopup& popup) {
    SceneObject& panel = popup.BuildBubble(object, 860);
    // The title announces the fee, so the two are shown and hidden together.
    SceneObject& fee = theme::Column(panel, "Fee", {800, 170}, 0).Object();
    // The title of 64 and the price row of 100 make 164, which fits the fee column of 170 without
    // spacing.
    popup.titleText->Object().SetParent(fee);
    SceneObject& price = theme::Row(fee, "Price", {800, 100}, 14).Object();
    theme::Picture(price, "Coin", "icons/coin", {88, 88});
    Label& amount = theme::Heading(price, "Amount", "", 68);
    amount.color = theme::Gold;
    theme::FitWidth(amount.Object());

    theme::Text(panel, "Rewards", LocalizationService::possibleRewards, 42);
    SceneObject& tray = theme::Box(panel, "Tray", {780, 200});
    theme::Backing(tray, "ui/panel_inset");
    GridLayoutGroup& grid = theme::Fill(tray, "Keys").Add<GridLayoutGroup>();
    // Four keys take 4 x 160 + 3 x 20 = 700 of the tray's 780 units. Five would need 880 and reach
    // over its edges, because the grid keeps to one row.
    grid.SetCellSize({160, 160});
    grid.SetSpacing({20, 0});
    grid.SetRows(1);
    grid.SetChildAlignment(TextAnchor::MiddleCenter);

    popup.minimumFeeContainer = fee;
    popup.feeAmount = amount;
    popup.rewardsKeyRowGrid = grid.Object();
  });
}

void CityPossibleRewardsPopup::Show(Callback<void()> hidden) {
  minimumFeeContainer->SetActive(DataManager::Instance()->Profile().IsRoomUlocked(*roomData));
  feeAmount->SetText(std::to_string(roomData->minEntryFee));
  // Clears the keys of an earlier opening first, so that showing the popup twice in a row doesn't
  // double them.
  DeleteCityUnlockKeys();
  cityRewardKeyItems = AddPossibleKeys(*rewardsKeyRowGrid, roomData, keyRotationAngle);
  ACityPopup::Show(std::move(hidden));
}

void CityPossibleRewardsPopup::Hide() {
  DeleteCityUnlockKeys();
  ACityPopup::Hide();
}

void CityPossibleRewardsPopup::DeleteCityUnlockKeys() { Util::RemoveObjectsAndClearList(cityRewardKeyItems); }

}  // namespace ludo
