#include "accounts/social_data.h"

#include "core/localisation/format_text.h"

namespace ludo {

std::string SocialUser::ToString() const {
  return FormatText("Social: {0} - {1} - {2} - {3}", {EnumName(TypeSocial), SocialId, SocialDisplayName, SocialAvatar});
}

std::string LudoUser::ToString() const { return "Ludo: " + Name + " - " + AvatarUrl; }

std::string SocialData::ToString() const {
  auto text = [](const auto& profile) { return profile ? profile->ToString() : std::string(); };
  return FormatText("User:{0} - Ludo={1} - FB={2} - GG={3} - Apple={4}",
                    {UserID, text(LudoUser), text(FBUser), text(GGUser), text(AppleUser)});
}

}  // namespace ludo
