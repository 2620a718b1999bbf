#pragma once

#include <vector>

#include "lobby/cities/city_popup.h"

namespace ludo {

// Tells what a match in a city costs at least, once the city is unlocked, and which keys can be won there.
class CityPossibleRewardsPopup : public ACityPopup {
 public:
  using CityPossibleRewardsPopupParameters = CityPopupParameters;

  static CityPossibleRewardsPopup& Build(SceneObject& parent);

  void Show(Callback<void()> onHide) override;
  void Hide() override;
  void DeleteCityUnlockKeys();

 private:
  Ref<Label> feeAmount;
  Ref<SceneObject> minimumFeeContainer, rewardsKeyRowGrid;
  float keyRotationAngle = 12;

  std::vector<Ref<SceneObject>> cityRewardKeyItems;
};

}  // namespace ludo
