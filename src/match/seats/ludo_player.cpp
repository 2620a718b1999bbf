/*
 * Ties a seat to its part of the board and dresses it for the player who sits there. The
 * constructor lays out the route and binds the tokens once for the seat's lifetime, with default
 * skins. Initialize and InitializeSources connect the match's providers, OnSeated then brings
 * panel, skins, bot chat and turn number in line with the player, and ClearPlayer takes the
 * player's share away again. The panel is optional, so code that shows something checks for it
 * first.
 */
#include "match/seats/ludo_player.h"

#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "engine/generator/dice_result.h"
#include "engine/rules/match_rules.h"
#include "match/board/ludo_board.h"
#include "match/chat/bot_reaction_producer.h"
#include "match/seats/human_controller.h"
#include "match_ui/hud/player_panel_base.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {
namespace {

// The element types may differ, so that start, middle and finish tiles can all go into one path.
template <class T>
void Append(std::vector<Ref<BoardPathTile>>& path, const std::vector<Ref<T>>& tiles) {
  path.insert(path.end(), tiles.begin(), tiles.end());
}

// The skin of a die or token; null when the configuration doesn't have it.
std::shared_ptr<SkinData> SkinOf(CollectionItemType type, const std::string& itemId) {
  // The cast gives null both for an item that isn't found and for one that has no skin, so one
  // check covers both.
  const auto item = std::dynamic_pointer_cast<SkinnedCollectionItemData>(FindConfiguredItem(type, itemId));
  return item ? item->skin : nullptr;
}

}  // namespace

LudoPlayer::LudoPlayer(std::shared_ptr<SkinData> tokenSkin, std::shared_ptr<SkinData> diceSkin, LudoBoardPart& playerBoardPart,
                       LudoBoard& board, IHostProvider& hostProvider, IChatProvider& chatProvider)
    : PlayerTokenSkin(std::move(tokenSkin)),
      PlayerDiceSkin(std::move(diceSkin)),
      hostProvider(hostProvider),
      chatProvider(chatProvider),
      playerBoardPart(playerBoardPart),
      board(board) {
  // The part must belong to the board, because its index decides where the route begins. The index
  // has to be known before ConstractPath reads it, and the tokens have to be taken from the yard
  // before BindTokens goes through them.
  auto part = std::find(board.boardParts.begin(), board.boardParts.end(), &playerBoardPart);
  PlayerBoardPartIndex = static_cast<int>(part - board.boardParts.begin());
  ConstractPath();
  for (const Ref<TokenSlot>& slot : playerBoardPart.Yard->TokenSlots()) TokenSlots.push_back(slot);
  Tokens = playerBoardPart.Yard->StartTokens;
  BindTokens();
}

LudoPlayer::~LudoPlayer() = default;

std::vector<LudoPlayer*> LudoPlayer::AllOf(IPlayersProvider& match) {
  std::vector<LudoPlayer*> seats;
  // The cast isn't checked at run time, so this may be called only for a match whose seats are all
  // LudoPlayer objects.
  for (Seat* seat : match.GetPlayers()) seats.push_back(static_cast<LudoPlayer*>(seat));
  return seats;
}

// The route starts on the seat's own start tiles, goes through the other parts in board order and
// ends on the seat's own entry tile, where the finish path takes over. The seat's own connection
// tile is therefore in neither path.
void LudoPlayer::ConstractPath() {
  Append(PlayerPathBase, playerBoardPart->startTiles);
  Append(PlayerPathBase, playerBoardPart->middleTiles);
  const size_t count = board->boardParts.size();
  for (size_t i = 1; i < count; i++) {
    // The remainder wraps around the board: with four parts and index 2, `i` from 1 to 3 gives
    // parts 3, 0 and 1.
    const LudoBoardPart& part = *board->boardParts[(i + static_cast<size_t>(PlayerBoardPartIndex)) % count];
    PlayerPathBase.push_back(part.entryTile);
    PlayerPathBase.push_back(part.connectionTile);
    Append(PlayerPathBase, part.startTiles);
    Append(PlayerPathBase, part.middleTiles);
  }
  PlayerPathBase.push_back(playerBoardPart->entryTile);
  Append(PlayerFinishPath, playerBoardPart->finishTiles);
  PlayerFinishPath.push_back(playerBoardPart->Home);
}

// Also called after a change of skin, since the tokens get the skin only through InitPlayer.
void LudoPlayer::BindTokens() {
  for (const Ref<Token>& token : Tokens)
    if (token) token->InitPlayer(*this, PlayerTokenSkin);
}

void LudoPlayer::Initialize(int sixDiceCount, bool isOwner, EPlayerType playerType, const PlayerStaticData& staticData,
                            bool isHomeOpenEarlier, IPlayerStateProvider& playerState, IPlayerActionsHandler& actionsHandler,
                            IGameInfoProvider& gameInfo, IRoomState& room, IRoomActionsHandler& roomActions, IStepHandler& steps,
                            IStepGenerator& generator, ITileInfoProvider& tileInfo) {
  playerActionsHandler = &actionsHandler;
  // These flags belong to the player and not to the seat. Without the reset here and in
  // ClearPlayer, the next player would inherit them.
  isPlaceSetBefore = isPlaceRewardCalculate = false;
  Seat::Initialize(sixDiceCount, isOwner, playerType, staticData, isHomeOpenEarlier, playerState, gameInfo, room, roomActions, steps,
                   generator, tileInfo);
}

// The providers must be set by now, because ShowReroll and InitReactionController use
// `gameInfoProvider` without a check.
void LudoPlayer::OnSeated() {
  ShowReroll();
  ShowMuted();
  InitReactionController();
  UpdateTokenSkin();
  UpdateDiceSkin();
  if (playerPanel) playerPanel->SetPlayerAvatarPreview();
  InitPlayerTurnNumber();
}

// Replaces only the sources. Unlike Initialize, it takes no player data and leaves the flags about
// the player's place as they are.
void LudoPlayer::InitializeSources(IPlayerStateProvider& playerState, IPlayerActionsHandler& actionsHandler, IGameInfoProvider& gameInfo,
                                   IRoomState& room, IRoomActionsHandler& roomActions, IStepHandler& steps, IStepGenerator& generator,
                                   ITileInfoProvider& tileInfo) {
  playerActionsHandler = &actionsHandler;
  Seat::InitializeSources(playerState, gameInfo, room, roomActions, steps, generator, tileInfo);
}

void LudoPlayer::ClearPlayer() {
  // Comes before the seat is emptied, so that steps still being played get their end reported and
  // the match doesn't wait for them.
  AbandonSteps(Abandoned::All);
  Seat::ClearPlayer();
  isPlaceSetBefore = isPlaceRewardCalculate = false;
  playerActionsHandler = nullptr;
  // Moving the pointer out first means that the member is already null while Dispose runs. The
  // controller is destroyed at the end of this statement.
  if (auto reactions = std::move(reactionController)) reactions->Dispose();
  if (playerPanel) playerPanel->RemovePlayerAvatarPreview();
}

void LudoPlayer::SetPlayerPanel(PlayerPanelBase& panel) {
  playerPanel = panel;
  panel.SetPlayerName(PlayerName);
  panel.onRollDice.Add({this, &LudoPlayer::OnRollDiceClick});
  panel.onRerollDice.Add({this, &LudoPlayer::OnRerollDiceClick});
  panel.onPlayerTakeOver.Add({this, &LudoPlayer::OnPlayerTakeOverClick});
  panel.onAvatarClick.Add({this, &LudoPlayer::OnAvatarClick});
}

// Needs a panel and a seat that the user controls, and leaves out the tutorial and the player's
// first match.
void LudoPlayer::ShowReroll() {
  const bool isFirstMatch = gameInfoProvider->IsTutorialMatch() || IsPlayersFirstMatch();
  if (playerPanel && Human() && !isFirstMatch) playerPanel->ShowRerollIfNeeded();
}

std::shared_ptr<IPlayerController> LudoPlayer::CreateUsersController() { return std::make_shared<HumanController>(*this); }

// Null when the seat has no controller or one of another kind, such as the automatic player, so
// callers must check the result.
HumanController* LudoPlayer::Human() const { return dynamic_cast<HumanController*>(playerController.get()); }

// Drops the old controller first, so that a seat which passes from a bot to a person doesn't go on
// chatting. The seat also stays silent if the configuration lacks its personality or
// CreateReactionProducer returns null.
void LudoPlayer::InitReactionController() {
  reactionController = nullptr;
  if (!IsBot || gameInfoProvider->IsTutorialMatch() || gameInfoProvider->IsPlayWithBotsMatch()) return;
  if (!DataManager::Instance()->configData->hasBotPersonality) return;
  if (auto personality = GetBotPersonality()) reactionController = CreateReactionProducer(std::move(personality));
  if (reactionController) reactionController->Initialize();
}

std::optional<EBotPersonalityType> LudoPlayer::ReactionPersonality() const {
  if (!reactionController) return std::nullopt;
  // An existing controller implies that GetBotPersonality found this number in the configuration
  // when the controller was made.
  return static_cast<EBotPersonalityType>(BotPersonality);
}

std::unique_ptr<IReactionProducer> LudoPlayer::CreateReactionProducer(std::shared_ptr<BotPersonalityData> personality) {
  const ConfigData& config = *DataManager::Instance()->configData;
  return std::make_unique<BotReactionProducer>(*this, *roomState, std::move(personality), chatProvider, config.responseInertialRanges,
                                               config.smartAnswerPossibilityPercentage);
}

// The configured personality, adapted on a copy: bots always greet a newcomer, and answer less in classic matches.
std::shared_ptr<BotPersonalityData> LudoPlayer::GetBotPersonality() const {
  const auto found = FindFirst(DataManager::Instance()->configData->botPersonalities,
                               [&](const BotPersonalityData& one) { return static_cast<int>(one.personalityType) == BotPersonality; });
  if (!found) return nullptr;
  std::shared_ptr<BotPersonalityData> personality = found;
  // Clones at the first call only, as the pointer no longer equals `found` afterwards. Both
  // adaptations below thus add up on one clone, and without any the configured object itself is
  // returned.
  const auto copy = [&] {
    if (personality == found) personality = std::static_pointer_cast<BotPersonalityData>(personality->Clone());
    return personality;
  };
  if (IsPlayersFirstMatch()) copy()->botReactions[EBotReactionCategoryType::Greeting] = BotReactionWeightData{100, 0, 0};

  const auto& gameMode = GameData::Match().gameMode;
  if (gameMode && gameMode->displayName == DataManager::ClassicGameModeName) {
    BotReactionWeightData& weights = copy()->botReactions[EBotReactionCategoryType::ResponseToPlayer];
    weights.general /= 2;
    weights.spam /= 2;
    weights.non /= 2;
  }
  return personality;
}

// A token that isn't configured leaves the present skin in place. The new skin must be stored
// before BindTokens, which hands the member to the tokens.
void LudoPlayer::UpdateTokenSkin() {
  auto skin = SkinOf(CollectionItemType::Token, EquippedTokenId);
  if (!skin) return;
  PlayerTokenSkin = std::move(skin);
  BindTokens();
}

void LudoPlayer::UpdateDiceSkin() {
  auto skin = SkinOf(CollectionItemType::Dice, EquippedDiceId);
  if (!skin) return;
  PlayerDiceSkin = std::move(skin);
  // SetUpDice gets no skin as an argument, so the member is updated first.
  if (playerPanel) playerPanel->SetUpDice();
}

// A player who returns to an unfinished match goes on from the stored number. Otherwise the stored
// number is set to 0 as well, or a later return would pick up the count of an earlier match.
void LudoPlayer::InitPlayerTurnNumber() {
  if (DataManager::Instance()->Profile().HasUncompleteGame()) {
    TurnNumber = PreferenceManager::GetTurnNumber();
  } else {
    TurnNumber = 0;
    PreferenceManager::SetTurnNumber(0);
  }
}

bool LudoPlayer::IsRerollEnabled() const { return PlayerType == EPlayerType::Human && !IsAuto(); }

// Gives 0 when the seat has no state provider or the provider has no data for this slot, so 0
// doesn't prove that a reroll is free.
int LudoPlayer::GetRerollPrice() {
  auto dynamicData = playerStateProvider ? playerStateProvider->GetPlayerDynamic(SlotIndex) : nullptr;
  return dynamicData ? dynamicData->RerollPrice : 0;
}

Color LudoPlayer::PlayerColor() const { return playerBoardPart->MainColor(); }

}  // namespace ludo
