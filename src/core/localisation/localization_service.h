/*
 * Keeps the fixed texts in one macro list and expands that list wherever code is needed for every
 * text: here to declare the strings, and in `Init` to set them. A new text therefore needs just
 * one new row. Each row but the last must end in a backslash, and a line comment between the rows
 * would swallow all rows after it. The strings hold their English wording from program start;
 * `Init` then assigns each one again from a lookup under its key. Screens read the strings
 * directly, while the two lookup functions also serve keys that are known only at run time.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "platform/base/app_static.h"

namespace ludo {

// Every fixed text: its name in the code, its key and its English wording. Some keys serve two texts, and some are misspelt and must stay
// so. Code that shows a text fills its {0}, {1}, ... with FormatText.
// clang-format off
#define LUDO_FIXED_TEXTS(Text) \
  Text(Yes, "yes", "Yes") \
  Text(No, "no", "No") \
  Text(NoInternet, "noInternet", "NO INTERNET") \
  Text(UnexpectedError, "unexpectedError", "Unexpected error") \
  Text(DefaultDescription, "defaultDescription", "You were disconnected from the match. Try reconnecting.") \
  Text(NoInternetDescription, "noInternetDescription", "Connection lost. Make sure nothing interrupts your connection and try again.") \
  Text(DisconnectedFromMatchDescription, "disconnectedFromMatchDescription", "You were disconnected from the match.") \
  Text(RejoinUnexpectedErrorDescription, "unexpectedErrorDescription", "Something didn’t go right. Reconnection failed.") \
  Text(NotInGameDefaultDescription, "badInternetDescription", "You didn't connect to a match. Your game fee wasn’t taken.") \
  Text(RoomNotFoundDescription, "roomNotFoundDescription", "The game has finished. Exit and start a new game.") \
  Text(Joining, "joining", "Joining") \
  Text(Reconnecting, "reconnecting", "Reconnecting") \
  Text(EstimatedTime, "estimatedTime", "Estimated time") \
  Text(PlayersFound, "playersFound", "Players found!") \
  Text(DailyGiftDescription, "DailyGiftDescription", "<color=#{2}>{3}</color> at level <color=#{0}>{1}</color>") \
  Text(Free, "free", "Free") \
  Text(From, "from", "From {0}") \
  Text(Gold, "gold", "gold") \
  Text(Gem, "gem", "gem") \
  Text(ItIsFree, "itIsFree", "It is free") \
  Text(DailyGift, "dailyGift", "Daily Gift") \
  Text(Purchase, "purchase", "Purchase") \
  Text(DayFormat, "DayFormat", "d") \
  Text(HourFormat, "HourFormat", "h") \
  Text(MinuteFromat, "minuteFromat", "m") \
  Text(SecondFormat, "secondFormat", "s") \
  Text(GetMore, "getMore", "Get More") \
  Text(More, "more", "more") \
  Text(MorePercentage, "morePercentage", "{0}% more") \
  Text(PurchaseFailedDescription, "purchaseFailedDescriptipon", "Purchase has been canceled!") \
  Text(NewCityUnlocked, "newCityUnlocked", "New City Unlocked") \
  Text(PurchaseFailed, "purchaseFailed", "Purchase Failed") \
  Text(TapToOpenText, "tapToOpenText", "Tap to Open...") \
  Text(FeatureIsLocked, "featureIsLocked", "Reach level {0} to unlock") \
  Text(TapToContinue, "tapToContinue", "Tap to Continue...") \
  Text(NoAd, "noAd", "No ads available") \
  Text(Claimed, "claimed", "Claimed") \
  Text(Claim, "claim", "Claim") \
  Text(NextIn, "nextIn", "Next In") \
  Text(possibleRewards, "possibleRewards", "Possible Rewards:") \
  Text(MinimumFee, "minimumFee", "Minimum Fee") \
  Text(EntryFee, "entryFee", "Entry Fee") \
  Text(MinimumEntryFee, "minimumEntryFee", "Minimum Entry Fee:") \
  Text(Go, "go", "Go") \
  Text(Play, "play", "Play") \
  Text(PlayToUnlock, "playToUnlock", "Play to Unlock") \
  Text(FindKeys, "findKeys", "Find Keys") \
  Text(CurrentRoomUnlock, "currentRoomUnlock", "Collect keys to unlock this city") \
  Text(NextRoomUnlock, "nextRoomUnlock", "Collect keys to unlock the next city") \
  Text(PreviousRoomUnlock, "previousRoomUnlock", "Unlock the previous city first") \
  Text(NextRoomToUnlock, "nextRoomToUnlock", "Collect keys to unlock:") \
  Text(Version, "version", "Version") \
  Text(ProgressReset, "progressReset", "Do you want to reset your progress?") \
  Text(NameInputTitle, "nameInputTitle", "Edit your profile") \
  Text(Select, "select", "Select") \
  Text(Save, "save", "Save") \
  Text(PlayerName, "playerName", "Player {0}") \
  Text(AIPlayerName, "aiPlayerName", "AI Player {0}") \
  Text(DefaultQuitTitle, "defaultQuitTitle", "Are you sure?") \
  Text(DefaultQuitDescription, "defaultQuitDescription", "You will lose the Game Fee if you quit now") \
  Text(DefaultQuitOkButton, "defaultQuitOkButton", "Stay") \
  Text(DefaultQuitCancelButton, "defaultQuitCancelButton", "Quit") \
  Text(FinishQuitTitle, "finishQuitTitle", "You Win!") \
  Text(FinishQuitDescription, "finishQuitDescription", "You are free to leave the match and receive your rewards.") \
  Text(FinishQuitOkButton, "finishQuitOkButton", "Continue") \
  Text(FinishQuitCancelButton, "finishQuitCancelButton", "Spectate") \
  Text(LoadingDialogTitle, "loadingDialogTitle", "Loading...") \
  Text(LockedEmotes, "lockedEmotes", "Locked Emotes") \
  Text(Left, "left", "Left") \
  Text(TapToChat, "tapToChat", "Tap here to chat...") \
  Text(Send, "send", "SEND") \
  Text(ChatDisclaimer, "chatDisclaimer", "Abusing and harassing will lead to a chat ban!") \
  Text(Mute, "mute", "MUTE") \
  Text(Unmute, "unmute", "UNMUTE") \
  Text(ComingSoon, "comingSoon", "Coming Soon") \
  Text(ID, "id", "ID") \
  Text(User, "user", "User") \
  Text(UnlocksAtLevel, "unlocks_at_level", "Unlocks at Level") \
  Text(Win, "win", "VICTORY") \
  Text(Lose, "lose", "DEFEAT") \
  Text(TrackingDescription, "trackingDescription", "Your data will be used to provide you a better and personalized ad experience.") \
  Text(Failed, "failed", "Failed") \
  Text(EquipText, "equip", "Equip") \
  Text(EquippedText, "equipped", "Equipped") \
  Text(UnlocksInText, "unlocksIn", "Unlocks in") \
  Text(UnlocksAtText, "unlocksAt", "Unlocks at") \
  Text(SpecialEventsText, "upecialEvents", "Special Events") \
  Text(ProgressText, "collectShardsToUnlock", "COLLECT SHARDS TO UNLOCK") \
  Text(ClaimText, "claim", "Claim") \
  Text(ReadyText, "readyToClaim", "Ready to claim") \
  Text(FeatureNotReady, "featureNotReady", "{0} is not ready") \
  Text(Ok, "ok", "Ok") \
  Text(Retry, "retry", "Retry") \
  Text(YouReceived, "youReceived", "You received") \
  Text(ClaimedRewards, "claimedRewards", "Claimed rewards") \
  Text(New, "new", "New") \
  Text(Multiplier, "multiplier", "Multiplier") \
  Text(Mode, "mode", "Mode") \
  Text(Passenger, "passenger", "Passenger") \
  Text(NoCoins, "noCoins", "You are out of coins") \
  Text(LeaderBoardTitle, "leaderBoardTitle", "Leader Board") \
  Text(KnockoutRacePreviewDialog, "knockoutRacePreviewDialog", "Compete with other players for 1 hour! \nYou will have unlimited lives\nduring competition!") \
  Text(FinishLeaderBoard, "finishLeaderBoard", "Finished") \
  Text(QuickLeaderBoardTitle, "unlockLeaderBoard", "Tropical Adventure") \
  Text(Continue, "continue", "Continue") \
  Text(RoomCode, "roomCode", "Room Code") \
  Text(EnterRoomCode, "enterRoomCode", "Enter Room Code") \
  Text(RoomCodeError, "roomCodeError", "Enter {0} character code") \
  Text(Join, "join", "Join") \
  Text(Create, "create", "Create") \
  Text(Start, "start", "Start") \
  Text(WaitForGameStart, "waitForGameStart", "Wait for {0} to start the match") \
  Text(WaitingForFriends, "waitingForFriends", "Waiting for friends!") \
  Text(RoomQuitDescription, "roomQuitTitle", "Are you sure you want to close the room?") \
  Text(RoomNotAvailableTitle, "roomNotAvailableTitle", "Room doesn’t exist") \
  Text(RoomNotAvailableDescription, "roomNotAvailableDescription", "The room doesn’t exist or the game has already finished.") \
  Text(RoomIsFullTitle, "roomIsFullTitle", "Game unavailable") \
  Text(RoomIsFullDescription, "roomIsFullDescription", "The game has already started or the room is full.") \
  Text(HostLeftTitle, "hostLeftTitle", "Game cancelled") \
  Text(HostLeftDescription, "hostLeftDescription", "The host has left the room.") \
  Text(AccountDataConflict, "accountDataConflict", "There are different profiles, please choose one to save to the cloud. The other will be overwritten.") \
  Text(AccountSyncReloadGame, "accountSyncReloadGame", "Your progress is saved and linked to the social account. Game will restart now.") \
  Text(PlayWithBots, "playWithBots", "Play\nwith bots") \
  Text(ReferralNote, "referralNote", "Invite friends, get {0} when they reach Level {1}") \
  Text(ReferralMessage, "referralMessage", "Let's play Ludo Zumvek together!") \
  Text(MaxSentFriendGift, "maxSentFriendGift", "Max Sent Reached") \
  Text(WaitForCollectGift, "waitForCollectGift", "Waiting\nFor Collect") \
  Text(FriendClaimedGift, "friendClaimedGift", "Collected") \
  Text(SendGiftValue, "sendGiftValue", "Gift {0}") \
  Text(FacebookLoginConfirm, "facebookLoginConfirm", "Login with Facebook?") \
  Text(FacebookLoginConfirmMessage, "facebookLoginConfirmMessage", "Earn a bonus of 3000 coins, save\nyour progress and connect with\nyour Facebook friends.") \
  Text(Attention, "attention", "Attention!") \
  Text(Confirm, "confirm", "Confirm") \
  Text(Playing, "playing", "Playing") \
  Text(ProfileConflict, "profileConflict", "Profile Conflict!") \
  Text(PlayedAgo, "played", "Played {0} ago") \
  Text(DaysHoursFormat, "daysHoursFormat", "{0}d{1}h") \
  Text(DaysHoursFormatWithSpace, "daysHoursFormatWithSpace", "{0}d {1}h") \
  Text(HoursMinutesFormat, "hoursMinutesFormat", "{0}h{1}m") \
  Text(HoursMinutesFormatWithSpace, "hoursMinutesFormatWithSpace", "{0}h {1}m") \
  Text(OverrideProfileMessage, "overrideProfileMessage", "Choose this profile? The other will be overwritten.") \
  Text(MultipleLoginDetected, "multipleLoginDetected", "You've signed in with your account using another device.") \
  Text(LogOut, "logOut", "Log Out") \
  Text(SendGiftError, "sendGiftError", "Send Gift Error!\nPlease try this later!") \
  Text(ClaimGiftErrorHasNotGift, "claimGiftError", "Claim Gift Error!\nHas not gift! Please try later!") \
  Text(ClaimGiftErrorHasClaimedGift, "claimGiftError", "Claim Gift Error!\nGift has claimed!") \
  Text(ReferredFriendNote, "friendNote", "You haven't referred anyone yet") \
  Text(SearchedFriendNote, "searchedFriendNote", "No friends found") \
  Text(Welcome, "!!WELCOME", "Welcome") \
  Text(LudoFamiliarityQuestionDescription, "!!LUDO_FAMILARITY_DESCRIPTION", "Do you know how to play <color=#{0}>Ludo</color>?") \
  Text(You, "you", "YOU") \
  Text(ObjectiveAmountText, "objectiveAmountText", "+{0}") \
  Text(ObjectiveIntervalAmountText, "objectiveAmountText", "+{0} ~ {1}") \
  Text(HowDoesItWork, "howDoesItWork", "How does it work?") \
  Text(PlayMatches, "playMatches", "Play Matches") \
  Text(CollectCocktails, "collectCocktails", "Collect Cocktails") \
  Text(EarnRewards, "earnRewards", "Earn Rewards!") \
  Text(LoggedOut, "loggedOut", "Logged Out") \
  Text(TutorialQuestion, "!!LUDO_FAMILARITY_DESCRIPTION", "Do you want to play <color=#{0}>Tutorial</color>?") \
  Text(Skip, "skip", "Skip") \
  Text(NoAdsAvailable, "noAdsAvailable", "No ads available") \
  Text(TokenWin, "tokenWin", "tokens to win") \
  Text(TokenWinZumvek, "tokenWinZumvek", "token to win")
// clang-format on

// The fixed texts that code puts on screens and into dialogs: `LocalizationService::TapToContinue`. They are English in every language,
// because nothing fills the two tables they are looked up in. Texts that follow the language come from `Localize`.
class LocalizationService {
 public:
// Turns a row into a static string member that starts with its English wording, so a text can be
// read even before `Init` has run. The first column becomes a member name, so it must be unique in
// the class and differ from the functions below. Keys may repeat: `ClaimGiftErrorHasNotGift` and
// `ClaimGiftErrorHasClaimedGift` share "claimGiftError" and differ only in their English fallback.
// One table entry under that key would give both the same wording. The strings are not constant
// because `Init` assigns to them, so other code must take care not to change them.
#define LUDO_FIXED_TEXT(Name, key, english) inline static std::string Name = english;
  // The row for `From` becomes `inline static std::string From = "From {0}";`, with the
  // placeholder still in it. The numbers refer to the position of the argument, not to the order
  // in the sentence. `DailyGiftDescription` shows argument 2 as the first colour, then 3, 0 and 1:
  // the arguments "A", "5", "B", "Gift" give "<color=#B>Gift</color> at level
  // <color=#A>5</color>". A changed wording must keep the numbering that its callers fill. The
  // helper macro is removed right after use, but the list itself stays defined because `Init`
  // expands it again.
  LUDO_FIXED_TEXTS(LUDO_FIXED_TEXT)
#undef LUDO_FIXED_TEXT

  // Sets every text from the table, or to its English wording. Run when the loading scene starts.
  static void Init();
  // The text under `key`, or `defaultvalue` if there is none.
  static std::string OptString(std::string_view key, std::string_view defaultvalue);
  // The text of the quick chat message with this key, or `defaultvalue` if there is none.
  static std::string GetChatQuickText(std::string_view key, std::string_view defaultvalue);

 private:
  // The first table serves `OptString` and the second `GetChatQuickText`, so a key entered in one
  // is not found by the other. A key that is absent is no error: the lookup returns the caller's
  // default. An entry with an empty text does count as found and would be shown as empty. Entries
  // added to the first table after `Init` has run reach callers of `OptString` at once, but the
  // static strings keep their wording until `Init` runs again. `std::less<>` lets a `string_view`
  // be looked up without building a string first.
  inline static AppStatic<std::map<std::string, std::string, std::less<>>> stringDictionary{}, chatQuickTextDictionary{};
};

}  // namespace ludo
