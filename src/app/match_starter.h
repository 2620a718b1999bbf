#pragma once

#include "app/app_start.h"
#include "platform/base/app_static.h"
#include "platform/object/component.h"
#include "platform/ui/slider.h"

namespace ludo {

// Fills the bar of the loading picture and takes the player straight into a match against bots.
class MatchStarter : public Component {
 public:
  // What the first match is to be like; later ones are what the player chose last.
  inline static AppStatic<StartOptions> options;

  Ref<Slider> progress;

  void OnStart() override;

 private:
  Routine Load();
  void PrepareMatch();
  void LoadWhatMatchesNeed();
};

}  // namespace ludo
