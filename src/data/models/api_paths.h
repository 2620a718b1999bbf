#pragma once

#include <string_view>

// The endpoints of the backend, below "/api/". The game and the server share them as they share the models.
namespace ludo::api {

using Path = std::string_view;

// In the configuration, the addresses of pictures that the server publishes begin like this. It stands for whichever server the app uses.
inline constexpr std::string_view PublishedPictures = "https://images.ludo-game.example/";

inline constexpr Path GetUser = "users/get_user";
inline constexpr Path SaveUserData = "users/save_user_data";
inline constexpr Path SaveUserLevel = "users/save_user_level";
inline constexpr Path ClaimDailyGift = "users/claimDailyGift";
inline constexpr Path SetLastUncompleteRoomIdPath = "users/setLastUncompleteRoomId";
inline constexpr Path SubmitInvitation = "users/submit_invitation";
inline constexpr Path GetReferralUsers = "users/get_invited_users";
inline constexpr Path ClaimInvitations = "users/invitation_claimed";
inline constexpr Path SendFriendGift = "users/send_gift";
inline constexpr Path ClaimedFriendGift = "users/claimed_gift";

inline constexpr Path SyncAccount = "account/sync";
inline constexpr Path OverrideAccount = "account/overwrite";
inline constexpr Path GetSocialUser = "account/get_users_by_social";

// The server's own log-in page, which stands in for those of the log-in providers.
inline constexpr Path SignIn = "login/sign_in";
inline constexpr Path SignOut = "login/sign_out";
inline constexpr Path GetLoginOwner = "login/me";
inline constexpr Path GetLoginFriends = "login/friends";

inline constexpr Path GetConfigData = "data/getConfigData";
inline constexpr Path GetLocalizeData = "data/getLocalizationData";
inline constexpr Path GetFeeMultipliers = "data/get_fee_multipliers";
inline constexpr Path GetChests = "data/get_chests";
inline constexpr Path GetPlayerModes = "data/getPlayerModes";
inline constexpr Path GetPlayerModeGameModeRewards = "data/getPlayerModeGameModeRewards";
inline constexpr Path GetGameboardRewards = "data/getGameboardRewards";
inline constexpr Path GenerateUploadUrl = "data/generate_upload_url";
inline constexpr Path GetRoomCities = "rooms/get_room_cities";
inline constexpr Path GetRoomGroups = "rooms/get_room_groups";
inline constexpr Path GetCollectionItems = "collectionItems/get_collection_items";

// The error with which the backend says that it knows the player, but not on the calling device. A proxy on the way would send another
// text.
inline constexpr std::string_view Stranger = "This device doesn't speak for that player";

}  // namespace ludo::api
