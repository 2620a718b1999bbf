#pragma once

#include <string_view>

// The endpoints of the backend. Their addresses begin with "/api/". The game and the server share this list, as they share the models.
namespace ludo::api {

using Path = std::string_view;

// In the configuration, the addresses of pictures that a server publishes begin with this text. It stands for the address of whichever
// server the app uses.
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

// The server's own log-in, which stands in for that of Facebook and Google.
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

// The error text of the backend when it doesn't accept the calling device as one of the player's. The game looks for this text, because a
// proxy on the way could send the same status code.
inline constexpr std::string_view Stranger = "This device doesn't speak for that player";

}  // namespace ludo::api
