#include "screens/setup/settings_view.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/ui/toast_message_manager.h"
#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/enums/rules.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "match/controller/unfinished_match.h"
#include "platform/object/scenes.h"
#include "services/localisation/localization_service.h"
#include "services/localisation/localize.h"

namespace ludo {

namespace {

constexpr int MostPredeployedTokens = 3;  // the way has no more safe tiles

template <class T>
using RuleOptions = std::array<std::pair<std::string_view, T>, 3>;

constexpr RuleOptions<EarlyVictoryRuleType> EarlyVictoryDict{{{"Default", EarlyVictoryRuleType::Default},
                                                              {"One Token", EarlyVictoryRuleType::OneToken},
                                                              {"Two Token", EarlyVictoryRuleType::TwoTokens}}};
constexpr RuleOptions<DynamicTileRespawnType> DynamicTileRespawnTypeDict{{{"Default", DynamicTileRespawnType::Default},
                                                                          {"After turn", DynamicTileRespawnType::AfterTurn},
                                                                          {"No spawn", DynamicTileRespawnType::Nospawn}}};

template <class T>
std::vector<std::string> TextsOf(const RuleOptions<T>& options) {
  std::vector<std::string> texts;
  for (const auto& [text, value] : options) texts.emplace_back(text);
  return texts;
}

template <class T>
T SelectedOf(const RuleOptions<T>& options, const ModeSettingItem& row) {
  for (const auto& [text, value] : options)
    if (text == row.GetSelectedValue()) return value;
  throw MissingKeyError("there is no option \"" + row.GetSelectedValue() + "\"");
}

}  // namespace

void SettingsView::OnCreate() {
  AView::OnCreate();
  InitAllSettings();
  playButton->onClick.Add({this, &SettingsView::PlayGame});
  closeButton->onClick.Add({this, [this] { Hide(true); }});
}

void SettingsView::InitAllSettings() {
  using enum SettingItemType;
  shortTrackItem = AddRule("Short Track", checkbox, "hints/home");
  predeployedTokensCountItem = AddRule("Predeployed Tokens Count", input, "icons/token");
  predeployedTokensCountItem->InitRange(0, MostPredeployedTokens);
  twoDiceItem = AddRule("Two Dice", checkbox, "hints/two_dice");
  captureToHomeItem = AddRule("Capture To Home", checkbox, "hints/capture");
  noSafeSpotsItem = AddRule("No Safe Spots", checkbox, "hints/safe");
  arrowsItem = AddRule("Arrows", checkbox, "ui/pointer_arrow");
  rocketTilesCountItem = AddRule("Rocket Tiles Count", input, "items/rocket");
  rainbowDiceCountItem = AddRule("Rainbow Dice Count", input, "items/rainbow_die");
  goldenDiceCountItem = AddRule("Golden Dice Count", input, "items/golden_die");
  silverDiceCountItem = AddRule("Silver Dice Count", input, "items/silver_die");
  earlyVictoryItem = AddRule("Early Victory", dropdown, "ui/trophy");
  earlyVictoryItem->InitOptions(TextsOf(EarlyVictoryDict));
  tileBoostRespawnItem = AddRule("Dynamic Tiles Spawn", dropdown, "items/chest");
  tileBoostRespawnItem->InitOptions(TextsOf(DynamicTileRespawnTypeDict));

  for (int count = 2; count <= 4; count++) {
    players.push_back(AddChoice(*playersGroup));
    players.back()->InitName(count);
  }
  (local = AddChoice(*gameTypeGroup))->InitName("Local");
  (againstAI = AddChoice(*gameTypeGroup))->InitName("Versus AI");
  (multiplayer = AddChoice(*gameTypeGroup))->InitName("Multiplayer");
  againstAI->Check();
}

ModeSettingItem& SettingsView::AddRule(const std::string& name, SettingItemType type, std::string_view picture) {
  ModeSettingItem& row = ruleTemplate.Instantiate(*rulesParent);
  row.InitName(name);
  row.InitPicture(picture);
  row.InitType(type);
  if (type == SettingItemType::input) row.InitRange(0, LudoGameLogicSetup::MostOfARule);
  return row;
}

PlayerSettingsItem& SettingsView::AddChoice(ToggleGroup& group) {
  PlayerSettingsItem& row = choiceTemplate.Instantiate(group.Object());
  row.InitType(SettingItemType::checkbox);
  row.InitGroup(group);
  return row;
}

void SettingsView::SetTexts() {
  for (SettingsItem* row : viewContainer->GetAllInChildren<SettingsItem>()) row->SetTexts();
}

void SettingsView::Show(Callback<void()> onHide) {
  DataManager::Instance()->LeaveLockedCity();
  AView::Show(std::move(onHide));
  waitingPlayersPanel->SetActive(false);
  const RoomData& city = *GameData::CurrentRoom();
  for (const auto& image : passiveImages) image->color = city.themeColorPassive.WithAlpha(image->color.a);
  for (const auto& image : activeImages) image->color = city.themeColorActive.WithAlpha(image->color.a);
  Util::AlignBackgroundSprite(*background, background->Object().Rect());
  SpreadRules();
  NavigationBar::Instance()->Hide();
}

int SettingsView::EntryFee() const { return againstAI->Checked() ? 0 : GameData::CurrentRoom()->minEntryFee; }

void SettingsView::OnUpdate() {
  if (!IsShowing()) return;
  for (const auto& rule : {rocketTilesCountItem, rainbowDiceCountItem, goldenDiceCountItem, silverDiceCountItem})
    rule->SetApplies(!againstAI->Checked());
  entryFeeText->SetText(EntryFee() > 0 ? Util::NumberToFormattedTextWithSpace(EntryFee()) : Localize::GetText("!!FREE"));
}

void SettingsView::PlayGame() {
  if (multiplayer->Checked() && UnfinishedMatch::Offer()) return;
  // A match takes its fee without asking.
  if (DataManager::Instance()->userData->coins < EntryFee())
    return ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::NoCoins);
  try {
    InitGameData();
  } catch (const std::invalid_argument& unfilled) {
    return ToastMessageManager::Instance()->ShowToastMassage(unfilled.what());
  }
  Scenes::Load("Ludo");
}

int SettingsView::GetPlayersCount() const {
  auto checked = std::ranges::find_if(players, [](const auto& row) { return row->Checked(); });
  if (checked == players.end()) throw std::invalid_argument("players count isn't checked");
  return (*checked)->Index();
}

void SettingsView::InitGameData() const {
  LudoGameLogicSetup setup;
  setup.legTilesCount = shortTrackItem->Checked() ? ShortBoardLegTileCount : ClassicBoardLegTileCount;
  setup.predeployedTokensCount = predeployedTokensCountItem->GetValue();
  setup.noSafeSpots = noSafeSpotsItem->Checked();
  setup.twoDice = twoDiceItem->Checked();
  setup.withArrows = arrowsItem->Checked();
  setup.captureToHome = captureToHomeItem->Checked();
  setup.rocketSpotsCount = rocketTilesCountItem->GetValue();
  setup.goldenDiceCount = goldenDiceCountItem->GetValue();
  setup.silverDiceCount = silverDiceCountItem->GetValue();
  setup.rainbowDiceCount = rainbowDiceCountItem->GetValue();
  setup.tileRespawnType = SelectedOf(DynamicTileRespawnTypeDict, *tileBoostRespawnItem);
  setup.earlyVictoryType = SelectedOf(EarlyVictoryDict, *earlyVictoryItem);
  setup.Init();
  EGameType gameType = EGameType::MultiplayerLocal;
  if (againstAI->Checked())
    gameType = EGameType::VersusAI;
  else if (multiplayer->Checked())
    gameType = EGameType::Multiplayer;
  MatchStartModel match;
  match.GameType = static_cast<int>(gameType);
  match.PlayersCount = GetPlayersCount();
  match.PlayerMode = static_cast<int>(match.PlayersCount == 2 ? PlayerModeType::TwoPlayer : PlayerModeType::FourPlayers);
  match.Rules = setup.id;
  DataManager::Instance()->SetUpGameStartData(match, std::make_shared<MultiplayerMatchStartData>(false, ""));
}

}  // namespace ludo
