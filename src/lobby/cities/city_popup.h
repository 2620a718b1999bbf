#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/ui/popup.h"

namespace ludo {

class Dusk;
class Label;
struct RoomData;

struct CityPopupParameters : APopupParameters {
  using APopupParameters::APopupParameters;

  std::string Title;
  std::shared_ptr<ludo::RoomData> RoomData;
  bool HideOnOutsideTap = true;
};

// What the two popups that explain a city share: a bubble with a title that points at a button of the lobby, over the dimmed screen.
class ACityPopup : public APopup {
 public:
  // Things of the screen that stay bright while the popup is open, such as the button at which it points.
  std::vector<Ref<SceneObject>> overlappingObjects;

  static CityPopupParameters ConstructParameters(float x, float y, bool isWorldPosition, std::shared_ptr<RoomData> room, std::string title,
                                                 bool hideOnOutsideTap);

  void Initialize() override;
  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 protected:
  // Builds dimming, arrow, panel and title on the popup's object, and returns the panel: a column that grows with what is put into it.
  SceneObject& BuildBubble(SceneObject& object, float width);

  Ref<Dusk> dusk;
  Ref<Label> titleText;
  Ref<SceneObject> mainContainer;  // the panel, which stays in the middle of the screen wherever the arrow points
  std::shared_ptr<RoomData> roomData;
};

}  // namespace ludo
