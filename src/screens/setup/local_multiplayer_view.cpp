/*
 * Runs the setup page for matches with friends, by creating or joining a room, and for matches
 * against bots. Init creates the items once the game mode is validated, and Show and each change
 * of the player mode then switch between the two panels. Both start buttons record in `isJoining`
 * and `roomName` what was asked for and lead to PlayGame, which checks whether a match may start.
 * PlayGameAsync then stores the match data and loads the game scene, which makes the stored data
 * the link between this page and the match.
 */
#include "screens/setup/local_multiplayer_view.h"

#include <algorithm>
#include <span>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/ui/no_internet.h"
#include "core/util/string_extension.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "platform/base/unicode.h"
#include "platform/device/device.h"
#include "platform/object/scenes.h"
#include "platform/text/character_kinds.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

void LocalMultiplayerView::OnCreate() {
  ASetupView::OnCreate();
  startButton->onClick.Add({this, &LocalMultiplayerView::CreateRoom});
  joinButton->onClick.Add({this, &LocalMultiplayerView::JoinRoom});
  pasteButton->onClick.Add({this, &LocalMultiplayerView::PasteRoomCode});
  roomCodeInput->onValueChanged.Add({this, &LocalMultiplayerView::RoomCodeValueChanged});
}

void LocalMultiplayerView::Init() {
  ValidateGameMode();
  CreatePlayerModeItems(PlayerModeGroup::FriendsAndLocal);
  CreateGameModeItems();
  // The counts come before the seats: CreateStaticBotItems ends by activating seats, and for that
  // it needs `selectedBotCount`.
  CreateBotCountItems();
  CreateStaticBotItems();
}

void LocalMultiplayerView::Show(Callback<void()> onHideCallback) {
  ShowPickers(std::move(onHideCallback));
  ShowPanelOfMode();
  SendShownEvent({{AnalyticEvents::ParametrType::ConnectionType, AnalyticEvents::ParametersValue::FriendsAndLocalView}});
}

// Null when the configuration has no such mode.
PlayerModeItem* LocalMultiplayerView::PlayWithBotsMode() const {
  auto found = std::ranges::find(playerModeItems, PlayerModeType::Bots, [](const auto& item) { return item->Data()->playerModeType; });
  return found == playerModeItems.end() ? nullptr : found->Get();
}

void LocalMultiplayerView::SelectBotsMode() const {
  PlayerModeItem* bots = PlayWithBotsMode();
  if (!bots) throw MissingKeyError("the configuration offers no match against bots");
  bots->Select();
}

void LocalMultiplayerView::PlayerModeChanged(PlayerModeItem& item) {
  // Goes first, because the panel and the event below both depend on SelectedType().
  ASetupView::PlayerModeChanged(item);
  ShowPanelOfMode();
  AnalyticEvents::SendEvent(AnalyticEvents::FriendsAndLocalPlayerModeClick,
                            {{AnalyticEvents::ParametrType::PlayerMode, EnumName(SelectedType())}});
}

void LocalMultiplayerView::ShowPanelOfMode() {
  // Every mode other than Friends gets the panel for bots.
  if (SelectedType() == PlayerModeType::Friends)
    SetPlayWithFriendsView();
  else
    SetPlayWithBotsView();
}

// --- friends ---

void LocalMultiplayerView::SetPlayWithFriendsView() {
  friendsPanel->SetActive(true);
  botsPanel->SetActive(false);
  const MultiplayerMatchConfigData& rooms = DataManager::Instance()->configData->multiplayerMatchConfig;
  // A code is the region part followed by the room part: 1 and 5 characters make 6. A negative sum
  // becomes 0, as it would otherwise turn into a huge size_t below.
  const int length = std::max(0, rooms.digitsCountForRegionCodeInRoomName + rooms.roomNameDigitsCount);
  roomCodeCharacterCount = static_cast<size_t>(length);

  roomCodeHeading->SetText(LocalizationService::EnterRoomCode);
  roomCodeError->SetText(FormatText(LocalizationService::RoomCodeError, {std::to_string(length)}));
  joinButtonText->SetText(LocalizationService::Join);
  startButtonText->SetText(LocalizationService::Create);

  roomCodeInput->characterLimit = length;
  // Cleared silently, so the look of an empty field is set by the direct call to
  // RoomCodeValueChanged below. That call needs the new `roomCodeCharacterCount`.
  roomCodeInput->SetTextSilently("");
  roomCodeError->Object().SetActive(false);
  RoomCodeValueChanged("");
  // The underlines are kept as long as the length of the code is the same, so switching between
  // the modes doesn't create them anew.
  if (roomCodeUnderlines.size() == roomCodeCharacterCount) return;
  Util::RemoveObjectsAndClearList(roomCodeUnderlines);
  while (roomCodeUnderlines.size() < roomCodeCharacterCount) roomCodeUnderlines.push_back(underlineTemplate.Instantiate(*underlineRow));
  // Runs after the loop, when the whole row exists.
  FitUnderlines();
}

void LocalMultiplayerView::RoomCodeValueChanged(const std::string& code) {
  // Counted in UTF-16 units, as in JoinRoom, so the button looks active exactly when the length is
  // accepted there.
  const bool isComplete = Utf16Length(code) == roomCodeCharacterCount;
  joinButtonBackground->SetSprite(isComplete ? joinActiveImage : joinPassiveImage);
  joinButtonText->SetOutlineColor(isComplete ? activeOutlineColor : inactiveOutlineColor);
  // The underlines stand for the missing code and go away with the first character.
  underlineRow->SetActive(code.empty());
}

void LocalMultiplayerView::PasteRoomCode() {
  const std::string text = Device::ClipboardText();
  // Spaces around a copied code would count towards its length, and digits of other scripts
  // wouldn't match a room's name, so both are dealt with before the text goes into the field. An
  // empty clipboard leaves the field alone.
  if (!text.empty()) roomCodeInput->SetText(WithPlainDigits(StringExtension::Trim(text)));
}

void LocalMultiplayerView::JoinRoom() {
  roomName = roomCodeInput->Text();
  // A code of the wrong length only shows the error. Nothing is started and no event is sent.
  if (Utf16Length(roomName) != roomCodeCharacterCount) return roomCodeError->Object().SetActive(true);
  // Has to be set before PlayGame, which passes it on to the match data.
  isJoining = true;
  PlayGame();
  // Counts the tap, even when PlayGame stopped because there is no connection.
  AnalyticEvents::SendEvent(AnalyticEvents::JoinRoomClick);
}

// --- bots ---

void LocalMultiplayerView::SetPlayWithBotsView() {
  friendsPanel->SetActive(false);
  botsPanel->SetActive(true);
}

void LocalMultiplayerView::CreateBotCountItems() {
  const DataManager& data = *DataManager::Instance();
  Util::RemoveObjectsAndClearList(botCountItems);
  // Limited by both the bots and the seats, one of which is the player's: 6 bots and 4 seats allow
  // at most 3.
  const int most = static_cast<int>(std::min(data.configData->staticBots.size(), staticBotItems.size() - 1));
  if (most == 0) throw MissingKeyError("the configuration has no bots to play against");
  // A reference, so a stored count that no longer fits is also corrected in the user's data. With
  // at most 3 bots, a stored 5 becomes 1.
  int& chosen = data.userData->staticBotsCount;
  if (chosen < 1 || chosen > most) chosen = 1;
  for (int count = 1; count <= most; count++) {
    BotCountItem& item = botCountTemplate.Instantiate(botCountGroup->Object());
    item.Init(count, *botCountGroup, count == chosen, {this, &LocalMultiplayerView::BotsCountChanged});
    botCountItems.push_back(item);
    // Init selects the toggle silently, so BotsCountChanged isn't called and the selection has to
    // be recorded here.
    if (count == chosen) selectedBotCount = item;
  }
}

void LocalMultiplayerView::CreateStaticBotItems() {
  const DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  // A copy, so that sorting leaves the configuration's own list as it is.
  std::vector<BotData> bots = data.configData->staticBots;
  std::ranges::stable_sort(bots, {}, &BotData::PlayerName);
  staticBotItems[0]->Init(1, user.UserPublicId(), user.playerName, user.userAvatarUrl, user.isAvatarEmbedded);
  for (size_t seat = 1; seat < staticBotItems.size(); seat++) {
    // Seats beyond the number of bots are hidden and keep no bot. Seat 0 is the player, so seat 1
    // takes the first bot.
    staticBotItems[seat]->Object().SetActive(seat <= bots.size());
    if (seat > bots.size()) continue;
    // Each bot gets its own name, but the picture of the bot two places after it.
    const BotData &named = bots[seat - 1], &face = bots[(seat + 1) % bots.size()];
    // The id belongs to the bot that gives the picture, not to the one that gives the name. The
    // index wraps around: with 3 bots, seats 1, 2 and 3 take the names of bots 0, 1 and 2 and the
    // pictures of bots 2, 0 and 1.
    staticBotItems[seat]->Init(static_cast<int>(seat) + 1, face.Id, named.PlayerName, face.AvatarUrl, !Util::IsInternetReachable());
  }
  ActivateStaticBots();
}

void LocalMultiplayerView::BotsCountChanged(BotCountItem& item) {
  selectedBotCount = item;
  DataManager::Instance()->userData->staticBotsCount = item.Count();
  ActivateStaticBots();
}

void LocalMultiplayerView::ActivateStaticBots() {
  for (const auto& seat : staticBotItems) seat->Deactivate();
  // Includes the count itself because seat 0 is the player: 2 bots activate seats 0, 1 and 2.
  for (int seat = 0; seat <= selectedBotCount->Count(); seat++) staticBotItems[static_cast<size_t>(seat)]->Activate();
}

// --- the start ---

void LocalMultiplayerView::CreateRoom() {
  isJoining = false;
  // Removes a code left from an earlier attempt to join, which would otherwise end up in the data
  // of the new room.
  roomName.clear();
  PlayGame();
  AnalyticEvents::SendEvent(AnalyticEvents::CreateRoomClick, {{AnalyticEvents::ParametrType::PlayerMode, EnumName(SelectedType())}});
}

void LocalMultiplayerView::PlayGame() {
  // Matches against bots can start without a connection, and they also skip the offer of an
  // unfinished match.
  if (SelectedType() != PlayerModeType::Bots && !Util::IsInternetReachable()) return ShowOfflineDialog();
  if (SelectedType() != PlayerModeType::Bots && UnfinishedMatch::Offer()) return;
  // Ignores further taps once a start is under way.
  if (!sceneIsLoading) StartRoutine(PlayGameAsync());
}

Routine LocalMultiplayerView::PlayGameAsync() {
  if (SelectedType() == PlayerModeType::Friends && !Util::IsInternetReachable()) {
    ShowNoInternet();
    co_return;
  }
  // The match data must be complete before the scene is loaded.
  InitGameData();
  CommitToLoading();
  // The start button's animation is played to its end before the scene changes. Joining uses a
  // different button and doesn't wait.
  if (!isJoining) co_yield StartRoutine(startButtonEffects->PlayStartButtonTapAnimation());
  Scenes::Load("Ludo");
}

void LocalMultiplayerView::InitGameData() const {
  DataManager& data = *DataManager::Instance();
  const bool withFriends = SelectedType() == PlayerModeType::Friends;
  // A room with friends is always set up for 4 players. Against bots the player is added to the
  // count, so 2 bots make 3.
  const int botsCount = selectedBotCount->Count(), playersCount = withFriends ? 4 : botsCount + 1;
  std::shared_ptr<AMatchStartData> startData;
  if (withFriends) {
    startData = std::make_shared<MultiplayerMatchStartData>(isJoining, roomName);
  } else {
    OrderedMap<std::string, std::string> bots;
    // Skips the player's seat and takes just the active ones: 2 bots use seats 1 and 2. The names
    // include the player's edits and aren't shortened. The map is keyed by id, so seats with equal
    // ids would merge into one bot.
    for (const auto& seat : std::span(staticBotItems).subspan(1, static_cast<size_t>(botsCount)))
      bots[seat->PlayerId()] = seat->PlayerName();
    startData = std::make_shared<VersusAIMatchStartData>(std::move(bots));
  }
  // The count is stored just for matches against bots, as the picker plays no part in a match with
  // friends.
  if (SelectedType() == PlayerModeType::Bots) data.userData->SetStaticBotsCount(botsCount);
  const EGameType gameType = withFriends ? EGameType::MultiplayerWithFriends : EGameType::VersusAI;
  data.userData->SetPlaySetupWithMultiplier(gameType, playersCount, SelectedType(), selectedGameMode->Data()->id, "", roomName, isJoining);
  data.SetUpGameStartData(gameType, playersCount, selectedGameMode->Data(), selectedPlayerMode->Data(), nullptr, std::move(startData));
}

}  // namespace ludo
