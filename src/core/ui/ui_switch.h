#pragma once

#include "platform/object/scene_object.h"

namespace ludo {

// Shows one of two objects, as the toggle on its object is on or off.
class UISwitch : public Component {
 public:
  // Both optional.
  Ref<SceneObject> onObj, offObj;

  void OnCreate() override;
  void OnStart() override;
  virtual void OnValueChanged(bool isOn);

 protected:
  bool isOn = false;
};

}  // namespace ludo
