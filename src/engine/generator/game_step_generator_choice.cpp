/*
 * Picks the token and the die that the turn holder should play, for bots and for hints to people.
 * A list of checks, ordered best first, is chosen for the seat; each token's possible sums are
 * then ranked by the first check that holds, and the tokens with the best rank go through a last
 * selection that ends in a random pick. Ranks are indexes into that list, so they can be compared
 * only within one decision. All tokens are judged against one outlook of the board taken at the
 * start. Apart from this, possible captures and arrivals at home are reported as gameplay events.
 */
#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "data/records/config_data.h"
#include "engine/events/gameplay_events.h"
#include "engine/generator/board_outlook.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/match_rules.h"
#include "platform/base/random.h"
#include "platform/loop/time.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {

namespace priorities {

using enum TokenActionCheck;

// What bots and hints look for, the best first.
static const std::vector<TokenActionCheck> DefaultActionPriorities{CanMoveToHomeAndWin,
                                                                   CanCapture,
                                                                   CanMoveOutFromYardLessTokens,
                                                                   CanMoveToHome,
                                                                   CanMoveToHomeColumn,
                                                                   CanClaimRainbowDice,
                                                                   CanClaimGoldenDice,
                                                                   CanClaimRocket,
                                                                   CanClaimSilverDice,
                                                                   CanMoveToSafeSpotNonSafeNearEnemyToken,
                                                                   CanMoveToSafeSpotNonSafeToken,
                                                                   CanMoveToSafeSpotSafeToken,
                                                                   CanFormStackNonSafeNearEnemyToken,
                                                                   CanFormStackNonSafeToken,
                                                                   CanFormStackSafeToken,
                                                                   NotSafeNearEnemyCanAvoidCapturing,
                                                                   NotSafeCanAvoidCapturing,
                                                                   CanMoveOutFromYard,
                                                                   NotSafeNearEnemyCanNotAvoidCapturing,
                                                                   NotSafeCanNotAvoidCapturing,
                                                                   SafeCanAvoidCapturing};

// In training matches, bots prefer tiles where the player can capture them. The shortened lists are for less clever bots, which don't care
// about safety. The easy lists, for the player's first match, begin with stepping right in front of the player.
static const std::vector<TokenActionCheck> TutorialActionPriorities{NearToEnemyAndCanBeNearForCapturing,
                                                                    FarFromEnemyAndCanBeNearForCapturing,
                                                                    OnSafeSpotAndCanBeNearForCapturing,
                                                                    CanMoveToHomeAndWin,
                                                                    CanCapture,
                                                                    CanMoveOutFromYardLessTokens,
                                                                    CanMoveToHome,
                                                                    CanMoveToHomeColumn,
                                                                    CanClaimRainbowDice,
                                                                    CanClaimGoldenDice,
                                                                    CanClaimRocket,
                                                                    CanClaimSilverDice,
                                                                    NotSafeNearEnemyCanAvoidCapturing,
                                                                    NotSafeCanAvoidCapturing,
                                                                    CanMoveOutFromYard,
                                                                    NotSafeNearEnemyCanNotAvoidCapturing,
                                                                    NotSafeCanNotAvoidCapturing,
                                                                    SafeCanAvoidCapturing};
// The first twelve entries end with CanClaimSilverDice, so a change to the start of the full list
// needs a new count here. The full list must also be defined above, as these statics are
// initialized in the order of their definition.
static const std::vector<TokenActionCheck> TutorialShortenedActionPriorities = [] {
  std::vector<TokenActionCheck> checks(TutorialActionPriorities.begin(), TutorialActionPriorities.begin() + 12);
  checks.push_back(CanMoveOutFromYard);
  return checks;
}();
static std::vector<TokenActionCheck> MakeEasy(std::vector<TokenActionCheck> checks) {
  checks.insert(checks.begin(), CanBotBeAheadPlayerForCapturing);
  return checks;
}
static const std::vector<TokenActionCheck> TutorialActionEasyPriorities = MakeEasy(TutorialActionPriorities);
static const std::vector<TokenActionCheck> TutorialShortenedActionEasyPriorities = MakeEasy(TutorialShortenedActionPriorities);

}  // namespace priorities

static EHintType GetHint(TokenActionCheck check) {
  using enum TokenActionCheck;
  switch (check) {
    case CanMoveToHomeAndWin:
    case CanMoveToHome:
      return EHintType::GoHome;
    case CanCapture:
      return EHintType::Capture;
    case CanClaimSilverDice:
      return EHintType::SilverDice;
    case CanMoveToSafeSpotNonSafeNearEnemyToken:
    case CanMoveToSafeSpotNonSafeToken:
    case CanMoveToSafeSpotSafeToken:
    case CanFormStackNonSafeNearEnemyToken:
    case CanFormStackNonSafeToken:
    case CanFormStackSafeToken:
      return EHintType::SafeSpot;
    default:
      return EHintType::NoHint;
  }
}

// Without tuning data this is 0, and as no draw from 0 to 100 is below 0, bots are then never the
// clever kind.
static float GetSmartBotProbabilityPercent() {
  const auto& tuning = DataManager::Instance()->configData->botDiceWeightModifierConfig;
  return tuning ? tuning->SmartBotProbabilityPercent : 0;
}

// Where one value (a die, or a sum of dice) takes a token, and how good that is.
struct GameStepGenerator::MoveWithPriority {
  int value = 0;
  std::shared_ptr<TileData> targetTile;        // null when the token can't move so far
  std::shared_ptr<TileData> actualTargetTile;  // where the whole sum leads, when `value` is only its first die
  int distanceFromHome = -1;
  // Equals the number of checks when none of them holds.
  size_t priority = 0;  // index of the first check that holds; the lower the better
};

// Draws anew on each call for a bot in a training match, so take the list once per decision. The
// reference is to a static list and stays valid.
const GameStepGenerator::Checks& GameStepGenerator::GetActionPriorities(int playerSlotIndex) {
  using namespace priorities;
  const auto seat = playerStateProvider->GetPlayerStatic(playerSlotIndex);
  if (!seat || !seat->IsBot || !gameInfoProvider->IsTrainingMatch()) return DefaultActionPriorities;
  const bool isEasy = IsPlayersFirstMatch();
  if (Random::Float(0, 100) < GetSmartBotProbabilityPercent()) return isEasy ? TutorialActionEasyPriorities : TutorialActionPriorities;
  return isEasy ? TutorialShortenedActionEasyPriorities : TutorialShortenedActionPriorities;
}

// Tells whether one check is true for moving this token by this value. The two yard checks come
// first because they need no target; all others are false when the token can't move that far.
bool GameStepGenerator::Holds(TokenActionCheck check, const TokenData& token, int value, const TileData* target, BoardOutlook& board) {
  using enum TokenActionCheck;
  const bool isInYard = token.TileType == ETokenHolderType::Yard;
  const int slot = token.PlayerSlotIndex;
  if (check == CanMoveOutFromYard) return isInYard && value == 6;
  // Tokens in the yard or already home don't count. With one token on the way this can hold; with
  // two it doesn't, and leaving the yard is then judged by CanMoveOutFromYard further down the
  // list.
  if (check == CanMoveOutFromYardLessTokens)
    return isInYard && value == 6 && std::ranges::count_if(playerStateProvider->GetPlayerTokens(slot), [](const auto& other) {
                                       return other->TileType == ETokenHolderType::Normal || other->TileType == ETokenHolderType::Finish;
                                     }) < DesiredTokensCountOnBoard;
  const auto own = TokenPathDeterminationRule->GetTileDataByPosition(token.PositionId, token.TileType);
  if (!target || !own) return false;

  const auto claims = [&](BoardTileActionType kind) {
    const DynamicTileData* tile = board.GetDynamicTileFromTile(target);
    return tile && tile->Type == kind;
  };
  const auto isInReach = [&] { return board.CanBeCaptured(own.get()); };
  const auto isExposed = [&] { return !board.SafeOrStack(*own); };
  switch (check) {
    case CanMoveToHomeAndWin:
      // True when one more token at home is enough to win. If two are still needed this fails, and
      // the same move can only match a lower check such as CanMoveToHome.
      return target->TileType == ETokenHolderType::Home &&
             GameFinishRule->GetLeftTokensCountToWin(static_cast<int>(playerStateProvider->GetPlayerTokens(slot).size()),
                                                     static_cast<int>(playerStateProvider->GetPlayerTokensInHome(slot).size())) == 1;
    case CanCapture:
      return board.CheckCaptureToken(target);
    case CanMoveToHome:
      return target->TileType == ETokenHolderType::Home;
    case CanMoveToHomeColumn:
      return target->TileType == ETokenHolderType::Finish;
    case CanClaimRainbowDice:
      return claims(BoardTileActionType::RainbowDice);
    case CanClaimGoldenDice:
      return claims(BoardTileActionType::GoldenDice);
    case CanClaimRocket:
      return claims(BoardTileActionType::Rocket);
    case CanClaimSilverDice:
      return claims(BoardTileActionType::SilverDice);
    case CanMoveToSafeSpotNonSafeToken:
      return !isInYard && !own->IsSafe && target->IsSafe;
    case CanMoveToSafeSpotNonSafeNearEnemyToken:
      // The same as the case above, plus an enemy that could capture the token where it stands.
      // The lists put such a stricter check before its plain form, as the plain one would
      // otherwise match first and hide it. The other near-enemy variants below work the same way.
      return !isInYard && !own->IsSafe && target->IsSafe && isInReach();
    case CanMoveToSafeSpotSafeToken:
      return !isInYard && own->IsSafe && target->IsSafe;
    case CanFormStackNonSafeToken:
      return !isInYard && !own->IsSafe && board.CanFormStack(target);
    case CanFormStackNonSafeNearEnemyToken:
      return !isInYard && !own->IsSafe && board.CanFormStack(target) && isInReach();
    case CanFormStackSafeToken:
      return !isInYard && own->IsSafe && board.CanFormStack(target);
    case NotSafeCanAvoidCapturing:
      // Exposed means neither on a safe tile nor in a stack. From here the cases compare the
      // danger at the present tile with the danger at the target.
      return isExposed() && !board.CanBeCaptured(target);
    case NotSafeNearEnemyCanAvoidCapturing:
      return isExposed() && !board.CanBeCaptured(target) && isInReach();
    case NotSafeCanNotAvoidCapturing:
      return isExposed() && board.CanBeCaptured(target);
    case NotSafeNearEnemyCanNotAvoidCapturing:
      return isExposed() && board.CanBeCaptured(target) && isInReach();
    case SafeCanAvoidCapturing:
      // A covered token that could be captured at its target matches none of these five cases, so
      // such a move ranks last unless another check holds.
      return !isExposed() && !board.CanBeCaptured(target);
    case CanBotBeAheadPlayerForCapturing:
      return board.CanBotBeAheadRealPlayer(slot, target);
    case NearToEnemyAndCanBeNearForCapturing:
      // This case and the next two exclude each other: an exposed token already near an enemy, an
      // exposed one farther off, and a covered one. Each wants the target to be near an enemy.
      return isExposed() && board.CanBeNearToEnemy(own.get()) && board.CanBeNearToEnemy(target);
    case FarFromEnemyAndCanBeNearForCapturing:
      return isExposed() && !board.CanBeNearToEnemy(own.get()) && board.CanBeNearToEnemy(target);
    case OnSafeSpotAndCanBeNearForCapturing:
      return !isExposed() && board.CanBeNearToEnemy(target);
    default:
      return false;
  }
}

// Finds the best use of these dice for one token. It ranks each sum first and then, if the chosen
// way to the best sum takes several dice, works back to the die to play first. `values` must not
// be empty, or there is nothing to pick from.
GameStepGenerator::MoveWithPriority GameStepGenerator::GetPreferredMove(const TokenData& token, const std::vector<int>& values,
                                                                        const Checks& checks, BoardOutlook& board) {
  const DiceCombinations combinations = GetDiceCombinations(values);
  OrderedMap<int, MoveWithPriority> moves;
  size_t best = checks.size();
  for (const auto& [sum, ways] : combinations) {
    MoveWithPriority& move = moves[sum];
    move.value = sum;
    const TileSpan path = TokenPathDeterminationRule->GetMovePath(token.PlayerSlotIndex, token.PositionId, token.TileType, sum);
    if (!path.empty()) {
      move.targetTile = move.actualTargetTile = path.back();
      move.distanceFromHome =
          TokenPathDeterminationRule->GetDistanceFromHome(token.PlayerSlotIndex, move.targetTile->PositionId, move.targetTile->TileType);
    }
    // The list is ordered, so the search stops at the first check that holds. If none does, the
    // rank is checks.size(), one past the last index.
    const auto first =
        std::ranges::find_if(checks, [&](TokenActionCheck check) { return Holds(check, token, sum, move.targetTile.get(), board); });
    move.priority = static_cast<size_t>(first - checks.begin());
    best = std::min(best, move.priority);
  }

  // Collects every way to reach a best sum, not just the sums, so a sum with two ways gets two
  // entries in the draw where a sum with one way gets one. The pointers go into `combinations`,
  // which must stay unchanged below.
  std::vector<const DiceCombination*> aims;
  for (const auto& [sum, ways] : combinations)
    if (moves.At(sum).priority == best)
      for (const DiceCombination& way : ways) aims.push_back(&way);
  const DiceCombination* aim = Random::Pick(aims);
  MoveWithPriority first = moves.At(aim->value);
  if (aim->combinations.empty()) return first;

  // The aim needs several dice, which are played one by one. Go back from the aim over the best stops, to find the die to play first.
  const auto target = first.targetTile;
  // With dice 2 and 5 and an aim of 7, the stops are 2 and 5. If 5 has rank 3 and 2 has rank 16,
  // the 5 is played first. With more dice, each round goes back by one stop, until a single die is
  // left.
  while (!aim->combinations.empty()) {
    const auto priorityOf = [&](const DiceCombination& stop) { return moves.At(stop.value).priority; };
    const size_t bestStop = priorityOf(*std::ranges::min_element(aim->combinations, {}, priorityOf));
    std::vector<const DiceCombination*> stops;
    for (const DiceCombination& stop : aim->combinations)
      if (priorityOf(stop) == bestStop) stops.push_back(&stop);
    const DiceCombination& stop = *Random::Pick(stops);
    aim = GetCombination(combinations.At(stop.value), stop);
  }
  first = moves.At(aim->value);
  // The move describes the first die only, but it takes the rank of the aim, so that tokens are
  // compared by their goal and not by the stop on the way. The distance from home stays that of
  // the first die.
  first.priority = best;
  first.actualTargetTile = target;
  return first;
}

std::shared_ptr<TokenMoveData> GameStepGenerator::ChooseTokenToMove(const PlayableTiles& availableTilesToPlay) {
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const Checks& checks = GetActionPriorities(slot);
  BoardOutlook board = LookAtBoard();
  // Above any real rank, so the first usable token is accepted even if no check holds: with 21
  // checks that rank is 21 and this starts at 22.
  size_t best = checks.size() + 1;
  std::vector<std::shared_ptr<TokenMoveDistanceData>> preferred;
  for (const auto& [tile, values] : availableTilesToPlay) {
    const auto token = playerStateProvider->GetPlayerTokenInTile(slot, tile->PositionId, tile->TileType);
    if (!token || values.empty()) continue;
    const MoveWithPriority move = GetPreferredMove(*token, values, checks, board);
    if (move.priority > best) continue;
    // Ranks 5, 3, 3 leave the last two tokens: a better rank drops all found before, an equal one
    // joins them.
    if (move.priority < best) preferred.clear();
    best = move.priority;
    preferred.push_back(
        std::make_shared<TokenMoveDistanceData>(token, move.value, move.targetTile, move.actualTargetTile, move.distanceFromHome));
  }
  if (preferred.empty()) {
    ErrorReportingService::Notify("Can't find token for move: [None of " + std::to_string(availableTilesToPlay.size()) +
                                  " tiles has a token of seat " + std::to_string(slot) + "\n]");
    return nullptr;
  }
  auto move = ChooseFromPreferredMoves(std::move(preferred), board);
  // If no check held, `best` equals the size and indexing would run past the list, so the type
  // stays as it was made.
  if (best < checks.size()) move->Type = static_cast<int>(GetHint(checks[best]));
  return move;
}

// Settles a tie between moves of equal rank. The list must not be empty, as its first move is read
// at once.
std::shared_ptr<TokenMoveData> GameStepGenerator::ChooseFromPreferredMoves(std::vector<std::shared_ptr<TokenMoveDistanceData>> moves,
                                                                           BoardOutlook& board) {
  const auto seat = playerStateProvider->GetPlayerStatic(moves.front()->Token->PlayerSlotIndex);
  const bool isBot = seat && seat->IsBot;
  if (isBot && board.CheckCaptureToken(moves.front()->Tile.get())) {
    // Prefer to capture from the seat with the highest dice modifier.
    const auto handicapOfVictim = [&](const auto& move) {
      const TokenData* captured = board.CheckCaptureToken(move->Tile.get());
      const auto victim = captured ? playerStateProvider->GetPlayerStatic(captured->PlayerSlotIndex) : nullptr;
      return victim ? victim->GetBotDiceWeightModifier() : 0;
    };
    // The value is kept and not the element, as the erasing below moves elements. It is itself one
    // of the compared values, so the exact float comparison leaves at least one move.
    const float highest = handicapOfVictim(*std::ranges::max_element(moves, {}, handicapOfVictim));
    std::erase_if(moves, [&](const auto& move) { return handicapOfVictim(move) != highest; });
  }
  const float drawn = Random::Float(0, 100);
  // People get the moves that end closest to home each time. Bots do so only in the tuned share of
  // draws: at 70 percent, a draw of 69 narrows the list and a draw of 70 doesn't.
  if (!isBot || drawn < GetSmartBotProbabilityPercent()) {
    const auto distance = [](const auto& move) { return move->DistanceFromHome; };
    const int closest = distance(*std::ranges::min_element(moves, {}, distance));
    std::erase_if(moves, [&](const auto& move) { return distance(move) != closest; });
  }
  const TokenMoveDistanceData& chosen = *Random::Pick(moves);
  return std::make_shared<TokenMoveData>(chosen.Token, chosen.Value, chosen.Tile, -1, chosen.ActualTile);
}

// A token gives one event for each landing tile that is home or holds a token to capture, so the
// same token can appear several times. Nothing is chosen or changed here.
std::vector<std::shared_ptr<AGameplayEvent>> GameStepGenerator::CalculatePossibleGamePlayEvents() {
  const int slot = GetTurnHolder()->PlayerSlotIndex;
  const auto actorNumberOf = [&](int playerSlotIndex) {
    const auto seat = playerStateProvider->GetPlayerStatic(playerSlotIndex);
    return seat ? seat->ActorNumber : 0;
  };
  const auto now = static_cast<float>(Time::Now());
  const std::vector<int> dice = GetUnusedDiceValues();
  const BoardOutlook board = LookAtBoard();
  std::vector<std::shared_ptr<AGameplayEvent>> events;
  for (const auto& token : playerStateProvider->GetPlayerTokens(slot)) {
    for (const auto& tile : GetLandingTiles(*token, dice)) {
      // Home is tested first, so a home tile is not looked at for a capture.
      if (tile->TileType == ETokenHolderType::Home) {
        events.push_back(std::make_shared<PossibleMoveHomeGameplayEvent>(actorNumberOf(slot), token->Id, now));
      } else if (const TokenData* captured = board.CheckCaptureToken(tile.get())) {
        events.push_back(std::make_shared<PossibleTokenCaptureGameplayEvent>(actorNumberOf(slot), token->Id,
                                                                             actorNumberOf(captured->PlayerSlotIndex), captured->Id, now));
      }
    }
  }
  return events;
}

}  // namespace ludo
