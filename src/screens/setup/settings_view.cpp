#include "screens/setup/settings_view.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/ui/toast_message_manager.h"
#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "platform/object/scenes.h"
#include "services/localisation/localization_service.h"

namespace ludo {

namespace {

constexpr int MostOfARule = 4;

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
  shortTrackItem = AddRule("Short Track", checkbox);
  predeployedTokensCountItem = AddRule("Predeployed Tokens Count", input);
  twoDiceItem = AddRule("Two Dice", checkbox);
  captureToHomeItem = AddRule("Capture To Home", checkbox);
  noSafeSpotsItem = AddRule("No Safe Spots", checkbox);
  arrowsItem = AddRule("Arrows", checkbox);
  rocketTilesCountItem = AddRule("Rocket Tiles Count", input);
  rainbowDiceCountItem = AddRule("Rainbow Dice Count", input);
  goldenDiceCountItem = AddRule("Golden Dice Count", input);
  silverDiceCountItem = AddRule("Silver Dice Count", input);
  earlyVictoryItem = AddRule("Early Victory", dropdown);
  earlyVictoryItem->InitOptions(TextsOf(EarlyVictoryDict));
  tileBoostRespawnItem = AddRule("Dynamic Tiles Spawn", dropdown);
  tileBoostRespawnItem->InitOptions(TextsOf(DynamicTileRespawnTypeDict));

  for (int count = 2; count <= 4; count++) {
    players.push_back(AddChoice(*playersGroup));
    players.back()->InitName(count);
  }
  (local = AddChoice(*gameTypeGroup))->InitName("Local");
  (againstAI = AddChoice(*gameTypeGroup))->InitName("Versus AI");
  (multiplayer = AddChoice(*gameTypeGroup))->InitName("Multiplayer");
}

ModeSettingItem& SettingsView::AddRule(const std::string& name, SettingItemType type) {
  ModeSettingItem& row = ruleTemplate.Instantiate(*rulesParent);
  row.InitName(name);
  row.InitType(type);
  if (type == SettingItemType::input) row.InitRange(0, MostOfARule);
  return row;
}

PlayerSettingsItem& SettingsView::AddChoice(ToggleGroup& group) {
  PlayerSettingsItem& row = choiceTemplate.Instantiate(group.Object());
  row.InitType(SettingItemType::checkbox);
  row.InitGroup(group);
  return row;
}

void SettingsView::Show(Callback<void()> onHide) {
  AView::Show(std::move(onHide));
  waitingPlayersPanel->SetActive(false);
  const RoomData& city = *GameData::CurrentRoom();
  for (const auto& image : passiveImages) image->color = city.themeColorPassive.WithAlpha(image->color.a);
  for (const auto& image : activeImages) image->color = city.themeColorActive.WithAlpha(image->color.a);
  Util::AlignBackgroundSprite(*background, background->Object().Rect());
  NavigationBar::Instance()->Hide();
}

void SettingsView::PlayGame() {
  // Only bots play for nothing, and a match takes its fee without asking.
  if (!againstAI->Checked() && DataManager::Instance()->userData->coins < GameData::CurrentRoom()->minEntryFee)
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
  auto setup = DataManager::CreateNewData<LudoGameLogicSetup>();
  setup->Init(shortTrackItem->Checked() ? ShortBoardLegTileCount : ClassicBoardLegTileCount, predeployedTokensCountItem->GetValue(),
              noSafeSpotsItem->Checked(), twoDiceItem->Checked(), arrowsItem->Checked(), captureToHomeItem->Checked(),
              rocketTilesCountItem->GetValue(), goldenDiceCountItem->GetValue(), silverDiceCountItem->GetValue(),
              rainbowDiceCountItem->GetValue(), SelectedOf(DynamicTileRespawnTypeDict, *tileBoostRespawnItem),
              SelectedOf(EarlyVictoryDict, *earlyVictoryItem), false, nullptr, nullptr);
  EGameType gameType = EGameType::MultiplayerLocal;
  if (againstAI->Checked())
    gameType = EGameType::VersusAI;
  else if (multiplayer->Checked())
    gameType = EGameType::Multiplayer;
  auto start = DataManager::CreateNewData<LudoGameStartData>();
  start->Init(gameType, setup, GetPlayersCount(), nullptr);

  GameData::RewardData() = DataManager::CreateNewData<GameRewardData>();
  GameData::RewardData()->Init({}, 1);
  GameData::GameStartData() = start;
}

}  // namespace ludo
