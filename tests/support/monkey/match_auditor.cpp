#include "support/monkey/match_auditor.h"

#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/rules/match_rules.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/object/scenes.h"
#include "platform/ui/button.h"
#include "services/util/util.h"
#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"
#include "tutorial/tutorial_manager.h"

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

void MatchAuditor::Look(LudoGameController& controller, const UserProfile& user, Books& books) {
  LookAtSeats(controller, user.UserPublicId());
  const std::string& table = controller.LudoGameStartData()->tableId;
  if (table.empty()) return;  // the match hasn't begun
  const std::string name = LudoGameStartData::PrizeOf(table);
  // When the player goes on with a match that has waited, its name is there one frame before its seats are.
  if (name != prize && Scenes::IsLoadRequested()) return;
  prize = name;
  const auto& stake = GameData::Match().feeMultiplier;
  const int factor = stake ? stake->multiplierCoef : 1;
  const bool isFree =
      controller.IsTutorialGame() || controller.IsPlayWithBots() || controller.IsPlayWithFriends() || !GameData::Match().gameMode;
  const auto [known, isNew] = matches.try_emplace(prize);
  match = &known->second;
  if (isNew && stake && !isFree && !controller.IsTrainingGame() && user.finishedMatchesCount >= 3)
    match->winnersPrize = Holdings(stake->chest->fixedRewards);
  const std::string fee = LudoGameStartData::CostOf(table, "fee");
  const Holdings cost(Holdings::Coins, -GameData::CurrentRoom()->minEntryFee * factor);
  if (!isFree) books.Promise(fee, {cost});

  const auto room = controller.CurrentRoom();
  LudoPlayer* own = controller.OwnerPlayer();
  if (room && own && room->GameStarted()) {
    match->name = troop.MatchIn(room->Name());
    const auto rules = std::dynamic_pointer_cast<LudoGameLogicSetup>(controller.LudoGameStartData()->logicSetup);
    if (rules && !controller.IsOffline() && !troop.Has("home")) troop.CompareRules(player, match->name, rules->AllRules());
    if (!isFree && !controller.Connection().IsLeaving() && user.lastUncompleteRoomId == room->Name()) books.Owe(fee, cost);
    match->ofBoard = {};
    match->racePoints = 0;
    for (const auto& claim : room->GetPlayerClaimedData(own->SlotIndex)) {
      match->ofBoard.Add(claim->TypeId, claim->Value * factor);
      if (claim->TypeId == RewardType::EventCurrency) match->racePoints += claim->Value * factor;
    }
    std::vector<Holdings> rerolls;
    for (int one = Util::RerollPrice; one <= own->GetRerollPrice(); one *= 2) rerolls.emplace_back(Holdings::Gems, -one);
    books.Promise(prize + "/", rerolls);
  }
  if (own) LookAtPrize(controller, own->Place, books);
}

void MatchAuditor::Compare(LudoGameController& controller, Books& books) {
  const auto room = controller.CurrentRoom();
  LudoPlayer* own = controller.OwnerPlayer();
  if (!match || !room || !own || !room->GameStarted()) return;
  PlayerCopy& now = books.Now();
  now.pointsToCome += std::max(0, match->racePoints - std::exchange(now.pickedUp[prize], match->racePoints));
  if (now.pointsToCome < 0)
    troop.Fail(player, "has got " + std::to_string(-now.pointsToCome) + " points in the race that nobody has picked up");

  // Each reroll doubles the price. So all rerolls together have cost as much as the price has risen.
  const int rise = own->GetRerollPrice() - Util::RerollPrice;
  if (rise < 0) return;  // the price isn't known while the seat is empty
  const int unpaid = rise + books.PaidFor(now, prize)[Holdings::Gems];
  // Another device with the same account may have bought rerolls while this one was away.
  if (std::exchange(table, room).lock() != room && !troop.sharedAccounts.empty()) now.unpaid.erase(prize);
  int& forgotten = now.unpaid.try_emplace(prize, unpaid).first->second;
  if (unpaid >= 0) forgotten = std::min(forgotten, unpaid);
  const bool hasRoomAgreed = controller.IsOffline() || troop.running->IsOnline();  // without a connection it can't
  if (toPay.IsOver(troop.Now(), hasRoomAgreed && unpaid != forgotten))
    troop.Fail(player, "has had rerolls for " + std::to_string(rise) + " gems and paid " + std::to_string(rise - unpaid));
}

// Checks what every player at a table must get, as far as the player's device can know of it.
void MatchAuditor::LookAtSeats(LudoGameController& controller, const std::string& userId) {
  const auto room = controller.CurrentRoom();
  const LudoPlayer* own = controller.OwnerPlayer();
  const bool isOpen = room && !room->GameFinished(), isRunning = isOpen && room->GameStarted();
  const bool isOnline = !controller.IsOffline() && troop.running->IsOnline();
  const bool isDone = own && own->Place > 0;
  const double now = troop.Now();

  if (toGetSeat.IsOver(now, isOpen && isOnline && !isDone && !room->IsLocalPlayerReady(userId)))
    troop.Fail(player, "has no seat in the room");
  if (isRunning && isOnline && !isDone) CountTurns(*room, own ? own->SlotIndex : -1);
  if (const std::string doubles = isRunning ? steps.Look(*room) : ""; !doubles.empty())
    troop.Fail(player, "sees two devices play for one seat: " + doubles);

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

void MatchAuditor::CheckStake(int stake, const UserProfile& user) {
  // The first matches begin with the lobby's "Play", which shows no price.
  const auto* controller = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
  if (!controller || controller->IsTrainingGame() || TutorialManager::Instance()->IsTutorialActive()) return;
  if (!user.IsRoomUlocked(*GameData::CurrentRoom())) troop.Fail(player, "plays in a locked city");
  if (!price) troop.Fail(player, "pays for a match without having been asked");
  if (price && *price != UnreadPrice && *price != stake)
    troop.Fail(player, "was offered a match for " + std::to_string(*price) + " and pays " + std::to_string(stake));
  price.reset();
}

void MatchAuditor::LookAtPrize(LudoGameController& controller, int place, Books& books) {
  const bool isOver = DialogManager::Instance()->Get<GameFinishDialog>();
  // A player who leaves without a connection can't know who has left before, and the others may never hear of this player's end.
  const bool isAlone = !troop.running->IsOnline() || troop.running->IsRoomSilent();
  match->isLeftAlone = match->isLeftAlone || ((place > 0 || isOver) && isAlone);
  // A match on the phone itself can go back to what the disk has kept. So its result is only final when it has been saved.
  const bool isForGood = !troop.Has("home") || troop.running->IsSaved();
  if (!controller.IsOffline() && isOver && !match->isLeftAlone && isForGood)
    troop.CompareResult(player, match->name, controller.LudoPlayers());
  // If the room is gone when the result is first seen, only the game itself knows what was picked up last.
  const Holdings pickedUp = PickedUp(*GameData::RewardData());
  if ((place > 0 || isOver) && !controller.CurrentRoom() && !pickedUp.IsEmpty()) match->ofBoard = pickedUp;
  match->chest = Holdings(ChestData::GetRewardsData(GameData::RewardData()->chests));
  const auto isWrong = [](const auto& amount) { return amount.second < 0 || !Holdings::IsItem(amount.first); };
  if (place == 1 && isOver && match->winnersPrize && std::ranges::any_of((match->chest - *match->winnersPrize).Amounts(), isWrong))
    troop.Fail(player, "has played for " + match->winnersPrize->ToString() + " and wins " + match->chest.ToString());
  const std::string& name = controller.IsTutorialGame() ? PlayerCopy::TutorialPrize : prize;
  // A player who leaves before there is any result may lose what they have picked up.
  if (place > 0 || isOver)
    books.Owe(name, match->chest + match->ofBoard);
  else
    books.Promise(name, {match->ofBoard, {}});
}

}  // namespace ludo
