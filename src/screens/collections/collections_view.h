#pragma once

#include "core/theme/theme.h"
#include "lobby/navigation/navigation_bar.h"

namespace ludo {

// UNBUILT later
class CollectionsView : public AView {
 public:
  static CollectionsView& Build(SceneObject& parent) {
    SceneObject& object = theme::Fill(parent, "CollectionsView");
    return object.Add<CollectionsView>([&](CollectionsView& view) {
      view.viewContainer = theme::Fill(object, "Container");
      theme::Backing(*view.viewContainer, "board/background");
    });
  }

  void OnShow(Callback<void()> /*onHide*/) override { NavigationBar::Instance()->Show(*this); }
};

}  // namespace ludo
