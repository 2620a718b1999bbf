#pragma once

#include "core/theme/theme.h"
#include "core/ui/view.h"

namespace ludo {

// UNBUILT accounts
class SocialFriendsView : public AView {
 public:
  static SocialFriendsView& Build(SceneObject& parent) {
    SceneObject& object = theme::Fill(parent, "SocialFriendsView");
    return object.Add<SocialFriendsView>([&](SocialFriendsView& view) { view.viewContainer = theme::Fill(object, "Container"); });
  }
};

}  // namespace ludo
