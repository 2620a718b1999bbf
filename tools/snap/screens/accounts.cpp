// The settings, the log-in with all that may follow it, and the friends screen.

#include "core/localisation/localize.h"
#include "data/records/user_profile.h"
#include "snap.h"
#include "support/account_steps.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// Starts the game, so whatever the first moments depend on, such as other accounts or a fault, has
// to be prepared before this call. The language is set before the tap, so that the settings open
// in it.
void ShowSettings(GameStage& game, LanguageCode language = LanguageCode::EN) {
  game.StartInLobby({.level = 4, .coins = 2450, .gems = 36});
  Localize::SetLanguage(language);
  game.Tap("TopBar/Settings");
  game.Wait(0.8);
}

// The first picture is taken as soon as a snap's function returns, so the pause that lets a screen
// settle has to be here.
void TapAndWait(GameStage& game, const std::string& widget) {
  game.Tap(widget);
  game.Wait(0.8);
}

// Uses Facebook each time, so an account that this log-in should meet must be bound to "facebook".
// The callers open the settings first.
void SendLoginSheet(GameStage& game, const std::string& name, const std::string& phrase = account_steps::Phrase) {
  account_steps::OpenSheet(game, "Facebook");
  account_steps::FillSheet(game, name, phrase);
  game.Wait(1.5);
}

// The first text is the name given on the command line, and the second is what --list prints
// beside it. The first match is played and the search ends, so a repeated name would hide the
// later snap.
const Snap settings("settings", "the settings of a guest", [](GameStage& game) { ShowSettings(game); });
const Snap settingsArabic("settings_ar", "the same in Arabic", [](GameStage& game) { ShowSettings(game, LanguageCode::AR); });
// The settings are opened a second time after the log-in, so that they show the account, and the
// music is then switched off.
const Snap settingsGerman("settings_de", "the same in German, logged in and muted", [](GameStage& game) {
  ShowSettings(game, LanguageCode::DE);
  account_steps::LogIn(game, "Google", "Anna");
  TapAndWait(game, "TopBar/Settings");
  TapAndWait(game, "Music/Switch");
});
const Snap support("support", "what to quote in a report", [](GameStage& game) {
  ShowSettings(game);
  TapAndWait(game, "Help/Support");
});
const Snap credits("credits", "the fonts and their licence", [](GameStage& game) {
  ShowSettings(game);
  TapAndWait(game, "Help/Credits");
});
// The switch is set before the game starts, and nothing sets it back, because a run of the tool
// plays one snap.
const Snap languages("languages", "the list of languages, which the game ships without", [](GameStage& game) {
  *Localize::ENABLE_LOCALIZE = true;
  ShowSettings(game);
  TapAndWait(game, "Language/Choose");
});

const Snap loginOffer("login_offer", "what a log-in brings", [](GameStage& game) {
  ShowSettings(game);
  TapAndWait(game, "Accounts/Facebook/LogIn");
});
// Opens the sheet but leaves it unfilled.
const Snap login("login", "the stand-in for a provider's page", [](GameStage& game) {
  ShowSettings(game);
  account_steps::OpenSheet(game, "Google");
  game.Wait(1);
});
// The account exists before the game starts, so it's the phrase that is refused and not the name.
const Snap loginRefused("login_refused", "the same after a wrong phrase, in Arabic", [](GameStage& game) {
  account_steps::Somebody(game.Backend(), "Anna", 3).Bind("facebook");
  ShowSettings(game, LanguageCode::AR);
  SendLoginSheet(game, "Anna", "a wild guess");
});
// Unlike the refused log-in, this one prepares no account, so there is no second profile to choose
// from.
const Snap loginDone("login_done", "a log-in that has succeeded", [](GameStage& game) {
  ShowSettings(game);
  SendLoginSheet(game, "Anna");
});
const Snap loginReward("login_reward", "the reward of the first log-in", [](GameStage& game) {
  ShowSettings(game);
  SendLoginSheet(game, "Anna");
  TapAndWait(game, "LoginResult/Ok");
});
// Stops at the question: nothing confirms it, so the player is still logged in.
const Snap logout("logout", "the question before a log-out", [](GameStage& game) {
  ShowSettings(game);
  account_steps::LogIn(game, "Google", "Anna");
  TapAndWait(game, "TopBar/Settings");
  TapAndWait(game, "Accounts/Google/LogOut");
});

// Makes a player of level 23 who owns the Facebook account, then starts as a guest of level 4 and
// logs in to that same account. The two profiles bring up the question.
void ShowProfileConflict(GameStage& game) {
  account_steps::Somebody(game.Backend(), "Anna Banana", 23).Bind("facebook");
  game.End(GameStage::Ending::Quit, 90'000);
  ShowSettings(game);
  SendLoginSheet(game, "Anna Banana");
}
const Snap conflict("profile_conflict", "two profiles for one account", ShowProfileConflict);
// Picks a profile without confirming the choice.
const Snap conflictPicked("profile_conflict_picked", "the same with one picked", [](GameStage& game) {
  ShowProfileConflict(game);
  TapAndWait(game, "ProfileConflictDialog/Remote");
});

// Returns the id of the topmost friend.
std::string ShowManyFriends(GameStage& game) {
  game.StartInLobby({.level = 4});
  // Comes before the loop, because the gifts there are sent to the id of the player who is logged
  // in.
  account_steps::LogIn(game, "Facebook", "Anna");
  std::string topmost;
  int count = 0;
  for (const char* name : {"Ben", "Chidi", "Dalia", "Efua", "Femi", "Gift", "Hassan", "Imani", "Jomo", "Kesi", "Lindiwe Nomvula Khumalo",
                           "ليلى", "Ọláídé", "Pierre", "Rehema", "Sipho"}) {
    // Spreads the levels between 2 and 32 without repeats: the first person gets 2, the second 7,
    // and the eighth 2 + 35 % 31 = 6.
    account_steps::Somebody person(game.Backend(), name, 2 + count * 5 % 31);
    person.Bind("facebook");
    // The second person and every third one after that send a gift, which makes five of the
    // sixteen. The last person, whose id is returned, sends none.
    if (count++ % 3 == 1) person.SendGiftTo(game.User().UserId);
    topmost = person.id;
    // Lets time pass between one person and the next, so that they don't all arrive at the same
    // moment.
    game.Wait(1);
  }
  account_steps::OpenFriends(game);
  return topmost;
}
const Snap friends("friends", "many friends, some with a gift", [](GameStage& game) { ShowManyFriends(game); });
const Snap friendsSend("friends_send", "the gift to send",
                       [](GameStage& game) { TapAndWait(game, account_steps::InRowOf(ShowManyFriends(game), "Send")); });
const Snap friendsLimits("friends_limits", "a gift that waits, and no more to collect today", [](GameStage& game) {
  // Keeps the path because it's tapped twice. Another call of ShowManyFriends would start the game
  // again.
  const std::string send = account_steps::InRowOf(ShowManyFriends(game), "Send");
  DataManager::Instance()->RemainCollectGift = 0;
  // The second tap on the same button comes after the gift has gone, and so shows that it waits.
  for (const std::string& widget : {send, std::string("SendGift/Confirm"), send}) TapAndWait(game, widget);
});
const Snap friendsSlow("friends_slow", "a slow server is asked to send one gift and to collect another", [](GameStage& game) {
  const std::string send = account_steps::InRowOf(ShowManyFriends(game), "Send");
  // Slowed down once the list is on the screen, so that the log-in and the list itself still
  // arrive quickly.
  game.Backend().latency = 10;
  for (const std::string& widget : {send, std::string("SendGift/Confirm"), std::string("Collect")}) TapAndWait(game, widget);
});
const Snap friendsLost("friends_lost", "the friends can't be fetched", [](GameStage& game) {
  ShowManyFriends(game);
  // Set after the friends have been shown once, since ShowManyFriends needs this request to work.
  // The restart then makes the game fetch them anew, and that fails.
  game.Backend().Fail("login/friends", {Fault::Refused});
  game.Restart();
  game.Wait(1);
  account_steps::OpenFriends(game);
  game.Wait(5);
});
const Snap friendsGuest("friends_guest", "the friends screen before a log-in", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  account_steps::OpenFriends(game);
});
const Snap friendsEmpty("friends_empty", "logged in, and nobody else is", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  account_steps::LogIn(game, "Facebook", "Anna");
  account_steps::OpenFriends(game);
});

const Snap referrals("referrals", "invited players: paid, due and on their way", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  std::string paid;
  // The first pair is written out because the type of the list is deduced from it; the others can
  // then be plain braces.
  for (const auto& [name, level] : {std::pair("Chidi", 6), {"Dalia", 4}, {"Femi", 3}, {"Ben", 12}, {"Kesi", 1}}) {
    account_steps::Somebody person(game.Backend(), name, level);
    person.FollowInvitation(game.User().referralCode);
    // Finds the person to claim for by level, so no other entry may have level 12.
    if (level == 12) paid = person.id;
  }
  account_steps::OpenFriends(game, "ReferralTab");
  TapAndWait(game, account_steps::InRowOf(paid, "Claim"));
});
const Snap referralsLost("referrals_lost", "the invited players can't be fetched", [](GameStage& game) {
  // The fault can be set before the start here, because no earlier step needs the invited players.
  game.Backend().Fail("get_invited_users", {Fault::Refused});
  game.StartInLobby({.level = 4});
  account_steps::OpenFriends(game, "ReferralTab");
  game.Wait(5);
});
// The tap on the invitation is what copies the link.
const Snap referralsEmpty("referrals_empty", "nobody invited yet, and the link just copied", [](GameStage& game) {
  game.StartInLobby({.level = 4});
  account_steps::OpenFriends(game, "ReferralTab");
  TapAndWait(game, "Invitation/Invite");
});

}  // namespace
}  // namespace ludo
