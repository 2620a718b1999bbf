#include "support/monkey/match_auditor.h"

#include "core/util/util.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/rules/match_rules.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/object/scenes.h"
#include "platform/ui/button.h"
#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"

namespace ludo {
namespace {

Holdings PickedUp(const GameRewardData& won) {
  Holdings all;
  const auto add = [&](const DataList<RewardData>& rewards) {
    for (const auto& reward : rewards) all.Add(reward->rewardType, reward->rewardValue * won.rewardMultiplier);
  };
  add(won.rewards);
  for (const auto& bag : won.bagRewards) add(bag->rewards);
  return all;
}

}  // namespace

void MatchAuditor::BeginLife() {
  price.reset();
  priceOnArrival.reset();
  unfinishedRoom.reset();
}

void MatchAuditor::Look(LudoGameController* controller, const UserProfile& user, Account& account) {
  Ledger& ledger = account.ledger;
  match = &account.match;
  if (controller) {
    LookAtMatch(*controller, user, account);
    LookAtPromises(*controller, user.UserPublicId());
  } else {
    isKnownMatch = false;
    ledger.Withdraw("prize");
    // What the game has not heard of is due when it returns to the match.
    if (user.HasUncompleteGame())
      LookAtRerolls(Util::RerollPrice, ledger);
    else if (match->rerollPrice > Util::RerollPrice)
      ledger.Owe(Reroll(match->rerollPrice / 2), {});  // free if the match was lost before the player heard of the room's consent
    match->rerollPrice = 0;
    priceOnArrival.reset();
  }
  unfinishedRoom = user.lastUncompleteRoomId;
}

void MatchAuditor::LookAtMatch(LudoGameController& controller, const UserProfile& user, Account& account) {
  Ledger& ledger = account.ledger;
  const auto room = controller.CurrentRoom();
  LudoPlayer* own = controller.OwnerPlayer();
  // This life begins in a known match, which may have come to its end at once.
  if (!unfinishedRoom && !match->name.empty()) isKnownMatch = user.HasUncompleteGame() || controller.End().HasBegun();
  // A reroll can be bought in the very frame in which the table goes with the connection.
  ledger.Withdraw("reroll");
  if (!room && match->rerollPrice > 0) ledger.Offer(Reroll(match->rerollPrice), {Holdings(Holdings::Gems, -match->rerollPrice)});
  // So can a match start, when the news of it has waited through a pause.
  const bool hasJustStarted = user.HasUncompleteGame() && unfinishedRoom && *unfinishedRoom != user.lastUncompleteRoomId;
  if (!room && hasJustStarted) BeginMatch(controller, user, user.lastUncompleteRoomId, ledger);
  if (room && own && room->GameStarted()) {
    // A guest who takes over from an account begins with the tutorial, whatever match was played last.
    const bool isKnown = controller.IsOffline()
                             ? isKnownMatch && !match->name.empty() && (match->name == "tutorial" || !controller.IsTutorialGame())
                             : match->name == troop.MatchIn(room->Name());
    if (!isKnown) {
      BeginMatch(controller, user, room->Name(), ledger);
      match->forgottenPrice.reset();
    }
    if (!match->forgottenPrice && own->GetRerollPrice() > 0) match->forgottenPrice = own->GetRerollPrice();
    if (const auto rules = std::dynamic_pointer_cast<LudoGameLogicSetup>(controller.LudoGameStartData()->logicSetup);
        rules && !controller.IsOffline() && !troop.Has("home"))
      troop.CompareRules(player, match->name, rules->ToString());
    isKnownMatch = true;
    match->ofBoard = {};
    int racePoints = 0;
    for (const auto& claim : room->GetPlayerClaimedData(own->SlotIndex)) {
      match->ofBoard.Add(claim->TypeId, claim->Value * match->stake);
      if (claim->TypeId == RewardType::EventCurrency) racePoints += claim->Value * match->stake;
    }
    account.pointsToCome += std::max(0, racePoints - std::exchange(match->racePoints, racePoints));
    LookAtRerolls(own->GetRerollPrice(), ledger);
  } else if (!own || !own->IsInitialized || (room && !room->GameStarted())) {
    isKnownMatch = user.HasUncompleteGame() && !(room && own);
  }
  if (own && isKnownMatch && !match->name.empty()) LookAtPrize(controller, own->Place, ledger);
}

// What everybody at a table may count on, as far as their phone can hear of it.
void MatchAuditor::LookAtPromises(LudoGameController& controller, const std::string& userId) {
  const auto room = controller.CurrentRoom();
  const LudoPlayer* own = controller.OwnerPlayer();
  const bool isOpen = room && !room->GameFinished(), isRunning = isOpen && room->GameStarted();
  const bool isOnline = !controller.IsOffline() && troop.running->IsOnline();
  const bool isDone = own && own->Place > 0;
  const double now = troop.Now();

  if (toGetSeat.IsOver(now, isOpen && isOnline && !isDone && !room->IsLocalPlayerReady(userId)))
    troop.Fail(player, "has no seat in the room");
  if (isRunning && isOnline && !isDone) CountTurns(*room, own ? own->SlotIndex : -1);

  const auto isForgotten = [&](const auto& seat) {
    if (!seat || seat->Place > 0) return false;
    const auto all = static_cast<int>(room->GetPlayerTokens(seat->SlotIndex).size());
    const auto home = static_cast<int>(room->GetPlayerTokensInHome(seat->SlotIndex).size());
    return home > 0 && controller.LudoGameLogic()->GameFinishRule->GetLeftTokensCountToWin(all, home) <= 0;
  };
  const bool isHeardOf = isRunning && (isOnline || controller.IsOffline());
  if (toGetPlace.IsOver(now, isHeardOf && std::ranges::any_of(*room->PlayersDynamics(), isForgotten)))
    troop.Fail(player, "sees a seat that has brought its tokens home and gets no place");

  const bool isPlayedFor = isRunning && !isDone && own && own->IsInitialized && own->IsAuto() && !controller.IsTutorialGame();
  const auto isTakeOver = [](const Button* button) { return button->Object().Name() == "TakeOver"; };
  if (toTakeOver.IsOver(now, isPlayedFor) && std::ranges::none_of(Scenes::Root().GetAllInChildren<Button>(false), isTakeOver))
    troop.Fail(player, "is played for, and can't take over");
}

void MatchAuditor::CountTurns(LudoNetworkGameRoom& room, int ownSlot) {
  constexpr int mostTurnsOfOthers = 40;
  const auto holder = room.GetTurnHolder();
  const int slot = holder ? holder->PlayerSlotIndex : -1;
  if (std::exchange(turnSlot, slot) == slot) return;
  turnsOfOthers = slot == ownSlot ? 0 : turnsOfOthers + 1;
  if (turnsOfOthers > mostTurnsOfOthers) troop.Fail(player, "gets no turn");
}

void MatchAuditor::Inherit(const std::string& room, Ledger& ledger) {
  inherited = troop.MatchIn(room);
  wanted.insert(inherited);
  ledger.Book({{"fee of " + inherited, {Holdings()}}});
}

void MatchAuditor::BeginMatch(LudoGameController& controller, const UserProfile& user, const std::string& room, Ledger& ledger) {
  for (const char* ofFormerMatch : {"prize", "return"}) ledger.Withdraw(ofFormerMatch);
  priceOnArrival.reset();
  // A full disk can lead back to an account that had one on this device alone.
  const bool isInherited = match->name.empty() && ledger.IsBooked("fee of " + troop.MatchIn(room));
  *match = {.name = controller.IsTutorialGame()              ? "tutorial"
                    : controller.IsOffline() && !isInherited ? "match " + std::to_string(++lastNumber)
                                                             : troop.MatchIn(room)};
  match->rerolls = "reroll in " + match->name + (controller.IsTutorialGame() ? " " + std::to_string(++lastNumber) : "");
  if (controller.IsTutorialGame() || controller.IsPlayWithBots() || controller.IsPlayWithFriends() || controller.Connection().IsLeaving())
    return;
  const auto& stake = GameData::Match().feeMultiplier;
  if (stake) match->stake = stake->multiplierCoef;
  if (stake && !controller.IsTrainingGame() && user.finishedMatchesCount >= 3) match->winnersPrize = Holdings(stake->chest->fixedRewards);
  const int fee = GameData::CurrentRoom()->minEntryFee * match->stake;
  ledger.Owe("fee of " + match->name, {Holdings::Coins, -fee});
  // The first matches begin with the lobby's "Play", which names no price.
  if (controller.IsTrainingGame() || TutorialManager::Instance()->IsTutorialActive()) return;
  if (!user.IsRoomUlocked(*GameData::CurrentRoom())) troop.Fail(player, "plays in a locked city");
  // What the set-up says is no matter for a match that has waited. A full disk can forget its fee, but not who sits in the room.
  if (wanted.insert(match->name).second) {
    if (!price) troop.Fail(player, "pays for a match without having been asked");
    if (price && *price != UnreadPrice && *price != fee)
      troop.Fail(player, "was offered a match for " + std::to_string(*price) + " and pays " + std::to_string(fee));
  }
  price.reset();
}

// The price doubles with every use. When it is lower again, the room has never heard of a reroll, which then costs nothing.
void MatchAuditor::LookAtRerolls(int cost, Ledger& ledger) {
  if (cost <= 0) return;  // nobody knows it while the seat is empty
  // While the backend can't be reached, two devices of an account can take turns at one table.
  if (!priceOnArrival) priceOnArrival = troop.Has("family") ? cost : 0;
  for (int one = Util::RerollPrice; one < cost; one *= 2) {
    const bool isForgotten = one < match->forgottenPrice.value_or(0);
    if (isForgotten) ledger.Owe(Reroll(one), {});  // no more
    if (isForgotten || match->name == inherited || one < *priceOnArrival)
      ledger.Offer(Reroll(one), {{Holdings::Gems, -one}});  // the other device may have paid it
    else
      ledger.Owe(Reroll(one), {Holdings::Gems, -one});
  }
  for (int one = cost; one < match->rerollPrice; one *= 2) {
    ledger.Owe(Reroll(one), {});
    if (troop.Has("restart")) ledger.OfferReturnOf(Reroll(one));  // of what the server had no time to write down
  }
  match->rerollPrice = cost;
}

void MatchAuditor::LookAtPrize(LudoGameController& controller, int place, Ledger& ledger) {
  const bool isOver = DialogManager::Instance()->Get<GameFinishDialog>();
  // Whoever leaves without a connection can't know who has left before.
  match->isLeftAlone = match->isLeftAlone || (isOver && (!troop.running->IsOnline() || troop.running->IsRoomSilent()));
  // A match in the phone itself goes on from what the disk has kept of it.
  const bool isForGood = !troop.Has("home") || troop.running->IsSaved();
  if (!controller.IsOffline() && isOver && !match->isLeftAlone && isForGood)
    troop.CompareResult(player, match->name, controller.LudoPlayers());
  // What has been picked up last only the game can tell, when the room is gone by the first look at the result.
  const Holdings pickedUp = PickedUp(*GameData::RewardData());
  if ((place > 0 || isOver) && !controller.CurrentRoom() && !pickedUp.IsEmpty()) match->ofBoard = pickedUp;
  match->chest = Holdings(ChestData::GetRewardsData(GameData::RewardData()->chests));
  const auto isWrong = [](const auto& amount) { return amount.second < 0 || !Holdings::IsItem(amount.first); };
  if (place == 1 && isOver && match->winnersPrize && std::ranges::any_of((match->chest - *match->winnersPrize).Amounts(), isWrong))
    troop.Fail(player, "has played for " + match->winnersPrize->ToString() + " and wins " + match->chest.ToString());
  const std::string prize = "prize of " + match->name, &table = controller.LudoGameStartData()->tableId;
  if (!table.empty()) match->gain = LudoGameStartData::PrizeOf(table);
  // Who walks out of a match that is over for nobody may go without what they have picked up.
  if (place > 0 || isOver)
    ledger.Owe(prize, match->chest + match->ofBoard);
  else
    ledger.Offer(prize, {match->ofBoard});
}

}  // namespace ludo
