#pragma once

#include <string>
#include <vector>

#include "lobby/cities/city_popup.h"

namespace ludo {

class CityUnlockKeyItem;
class GetRewardEffect;

// Lists the keys that the next city costs, with those the player has. After a match, the keys that were won fly into its cells.
class CityUnlockKeyPopup : public ACityPopup {
 public:
  using CityUnlockKeyPopupParameters = CityPopupParameters;

  static CityUnlockKeyPopup& Build(SceneObject& parent);

  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;
  // Where a key lands; none for a key that the city doesn't ask for, and while the popup is closed.
  GetRewardEffect* GetKeyObject(const std::string& keyId) const;

 private:
  void DeleteKeys();

  int cityUnlockKeysCountInRow = 3;
  Ref<Label> cityName;
  Ref<SceneObject> cityUnlockKeyBasicGrid;
  Template<SceneObject> cityUnlockKeyRowTemplate;
  Template<CityUnlockKeyItem> cityUnlockKeyTemplate;

  std::vector<Ref<SceneObject>> cityUnlockKeyRows;
  std::vector<Ref<CityUnlockKeyItem>> cityUnlockKeys;
};

}  // namespace ludo
