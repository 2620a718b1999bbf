/*
 * Drives one device through the steps of a long life: arriving after a launch, matches alone or
 * with friends, and moving an account. The steps go by what the screen shows and mostly return
 * false when the player is stuck. To save time, EndMatch brings tokens home directly, and the
 * match is then played on until its result shows.
 */
#include "support/monkey/longtime_player.h"

#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/loop/time.h"
#include "platform/ui/button.h"
#include "support/account_steps.h"
#include "support/match_setup.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

// The match that has begun and in which the player has a seat; none otherwise.
static LudoGameController* RunningMatch() {
  auto* match = Scenes::ActiveName() == "Ludo" ? dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()) : nullptr;
  // A match that is still loading, or a tutorial, gives null, and EndMatch then does nothing.
  const bool isRunning = match && match->IsGameStarted() && match->CurrentRoom() && match->OwnerPlayer() &&
                         match->OwnerPlayer()->IsInitialized && !match->IsTutorialGame();
  return isRunning ? match : nullptr;
}

bool LongtimePlayer::Arrive() {
  const auto hasArrived = [this] {
    // Runs at each check while waiting, so the consent is given on the way.
    if (Scenes::ActiveName() == "Consent" && game.IsShown("ConsentForm/Accept")) game.Get<Button>("ConsentForm/Accept").Click();
    return !ReadProblem() && (GameStage::IsInLobby() || Scenes::ActiveName() == "Ludo");
  };
  return game.WaitUntil(hasArrived, 90, "the lobby or a match");
}

bool LongtimePlayer::FinishOldMatch() {
  return PlayUntil([this] { return GameStage::IsInLobby() || IsOver(); });
}

bool LongtimePlayer::StartMatchWithBot() { return GoBy({"FriendsAndLocal", "PlayerModes/Bots", "LocalMultiplayerView/Start"}); }

bool LongtimePlayer::PlayBriefly(double seconds, bool wins) {
  // RunningMatch leaves out tutorials, so the wait below would not end there.
  if (TutorialManager::Instance()->IsTutorialActive()) return PlayToResult();
  if (!onScreens.PlayUntil([this] { return !ReadProblem() && (RunningMatch() || IsOver()); })) return false;
  // Counted from the running match, so that loading takes nothing from the time.
  const double end = Time::UnscaledNow() + seconds;
  if (!PlayUntil([&] { return IsOver() || (Time::UnscaledNow() > end && RunningMatch()); })) return false;
  if (!IsOver()) EndMatch(wins);
  return PlayUntil([this] { return IsOver(); });
}

void LongtimePlayer::EndMatch(bool wins) {
  LudoGameController* match = RunningMatch();
  if (!match) return;
  // With `wins`, only the own seat is brought home. Without it, every other seat is, so at a table
  // of four the player comes fourth.
  for (const LudoPlayer* seat : match->LudoPlayers())
    if (seat->IsInitialized && (seat == match->OwnerPlayer()) == wins) BringHome(seat->SlotIndex);
}

std::string LongtimePlayer::OpenRoom() {
  if (!GoBy({"FriendsAndLocal", "LocalMultiplayerView/Start"}) || !game.WaitFor("RoomCodeDialog/Number")) return "";
  return game.TextOf("RoomCodeDialog/Number");
}

void LongtimePlayer::EnterRoom(const std::string& code) {
  if (!GoBy({"FriendsAndLocal", "RoomCode"})) return;
  game.Type(code);
  Touch("Join");
  game.Wait(5);
}

bool LongtimePlayer::PlayOn() {
  // The start of the room comes before a move in the match, and a tap on it uses up the step.
  if (!IsOver() && !onScreens.TapIfOffered("RoomCodeDialog/Start")) inMatches.TapOffer();
  return IsOver();
}

void LongtimePlayer::LogIn(const std::string& account) {
  if (GoToLobby()) account_steps::LogIn(game, "Google", account);
}

void LongtimePlayer::Restore(const std::string& account) {
  // On a new phone, the game treats the player as a new guest and offers the tutorial.
  onScreens.declines = true;
  if (GoToSetUp() && GoToLobby()) account_steps::Restore(game, account);
  // Also reached when the way to the lobby failed, so that later sessions don't go on declining.
  onScreens.declines = false;
}

}  // namespace ludo
