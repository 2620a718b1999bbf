/*
 * Starts a lobby and then a match in the constructor, moves the game on in pieces of half a second
 * until the result dialog exists, and reads the winner from the seats.
 */
#include "bot_match.h"

#include "core/ui/dialog_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/time.h"
#include "support/match_setup.h"

namespace ludo {

BotMatch::BotMatch(const std::string& gameMode, int playersCount, uint64_t seed) {
  // Bots normally play worse against new players. Here all seats must have the same chance.
  PreferenceManager::SetBotDiceWeightModifier(1);
  game.StartInLobby({.finishedMatches = 1000, .isOnline = false});
  game.StartMatch({.gameMode = gameMode, .playersCount = playersCount, .seed = seed});
}

LudoGameController* BotMatch::Match() const { return dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()); }

bool BotMatch::PlayToResult() {
  constexpr double patience = 120, longest = 4 * 3600;
  int64_t lastStep = -1;
  double lastChange = Time::Now();
  while (!Match() || !DialogManager::Instance()->Get<GameFinishDialog>()) {
    Run(0.5);
    const auto room = Match() ? Match()->CurrentRoom() : nullptr;
    // Before there is a room, nothing renews `lastChange`, so the limit of 120 seconds also covers
    // the way into the match.
    if (room && room->NextStepId() != lastStep) {
      lastStep = room->NextStepId();
      lastChange = Time::Now();
    }
    if (Time::Now() - lastChange > patience || Time::Now() > longest) return false;
  }
  return true;
}

int BotMatch::Winner() const {
  const LudoPlayer* owner = Match() ? Match()->OwnerPlayer() : nullptr;
  if (!owner) return -1;
  // Adding 4 keeps the difference from being negative: with the user in slot 3 and the winner in
  // slot 1, (1 - 3 + 4) % 4 = 2. The user's own win gives 0.
  for (const LudoPlayer* seat : Match()->LudoPlayers())
    if (seat->IsInitialized && seat->Place == 1) return (seat->SlotIndex - owner->SlotIndex + 4) % 4;
  return -1;
}

}  // namespace ludo
