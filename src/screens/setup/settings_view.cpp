/*
 * Runs the page from making its cards to starting the match. OnCreate makes one card for each
 * entry of `CustomRules()` in the same order, and the later loops rely on that order to pair a
 * card with its rule by index. The page doesn't listen for changes: while it is showing, each
 * update reads the cards again, and ShowChosen redraws only when the result differs from `shown`.
 * PlayGame reads the cards once more into a new setup and hands its id to DataManager before the
 * scene loads.
 */
#include "screens/setup/settings_view.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/unfinished_match.h"
#include "lobby/navigation/navigation_bar.h"
#include "platform/object/scenes.h"
#include "services/util/util.h"

namespace ludo {

void SettingsView::OnCreate() {
  AView::OnCreate();
  InitAllSettings();
  playButton->onClick.Add({this, &SettingsView::PlayGame});
  closeButton->onClick.Add({this, [this] { Hide(true); }});
}

void SettingsView::InitAllSettings() {
  for (const CustomRule& rule : CustomRules()) {
    const bool isWide = rule.type == SettingItemType::dropdown;
    ModeSettingItem& card = *rules.emplace_back(ModeSettingItem::Build(isWide ? *scroll->content : *rulesParent, rule));
    card.InitName(std::string(rule.name));
    card.InitType(rule.type);
    card.InitRange(0, rule.most);
    card.InitOptions(rule.options);
    if (card.panel) passiveImages.push_back(card.panel);
  }
  for (int count = 2; count <= 4; count++) {
    players.push_back(AddChoice(*playersGroup));
    players.back()->InitName(count);
  }
  (local = AddChoice(*gameTypeGroup, "modes/local"))->InitName("Local");
  (againstAI = AddChoice(*gameTypeGroup, "modes/bots"))->InitName("Versus AI");
  (multiplayer = AddChoice(*gameTypeGroup, "modes/friends"))->InitName("Multiplayer");
  // The first card of a group starts selected, which would be `local`; the page is to open on the
  // match against bots.
  againstAI->Check();
  // The wide rule cards were added to the same column after this text, so it has to move to the
  // end again.
  moreWithOthers->Object().SetAsLastSibling();
}

PlayerSettingsItem& SettingsView::AddChoice(ToggleGroup& group, std::string_view picture) {
  PlayerSettingsItem& card = PlayerSettingsItem::Build(group.Object(), picture);
  card.InitType(SettingItemType::checkbox);
  card.InitGroup(group);
  return card;
}

void SettingsView::SetTexts() {
  // A fresh list holds at least the kind of match and the player count, so it never equals an
  // empty one, and the next ShowChosen redraws the page.
  shown.clear();
  for (SettingsItem* card : viewContainer->GetAllInChildren<SettingsItem>()) card->SetTexts();
}

void SettingsView::Show(Callback<void()> onHide) {
  DataManager::Instance()->LeaveLockedCity();
  AView::Show(std::move(onHide));
  waitingPlayersPanel->SetActive(false);
  const RoomData& city = *GameData::CurrentRoom();
  // Only the hue comes from the city. Each image keeps its own alpha, so a translucent panel stays
  // translucent.
  for (const auto& image : passiveImages) image->color = city.themeColorPassive.WithAlpha(image->color.a);
  for (const auto& image : activeImages) image->color = city.themeColorActive.WithAlpha(image->color.a);
  Util::AlignBackgroundSprite(*background, background->Object().Rect());
  FitScreen();
  ShowChosen();
  NavigationBar::Instance()->Hide();
}

EGameType SettingsView::GameType() const {
  return againstAI->Checked() ? EGameType::VersusAI : multiplayer->Checked() ? EGameType::Multiplayer : EGameType::MultiplayerLocal;
}

std::vector<int> SettingsView::Chosen(LudoGameLogicSetup& setup) const {
  std::vector<int> chosen;
  for (size_t i = 0; i < rules.size(); i++) {
    const CustomRule& rule = CustomRules()[i];
    // `setup` fills up as the loop runs, so a rule's condition sees the values of the rules before
    // it but not of those after it. The order of `CustomRules()` therefore matters.
    const bool applies = !rule.applies || rule.applies(setup, GameType());
    chosen.push_back(applies ? rules[i]->Chosen() : 0);
    rule.set(setup, chosen.back());
  }
  return chosen;
}

void SettingsView::OnUpdate() {
  if (IsShowing()) ShowChosen();
}

void SettingsView::ShowChosen() {
  LudoGameLogicSetup setup;
  const std::vector<int> chosen = Chosen(setup);
  std::vector<int> now = chosen;
  // The kind of match and the player count also decide what is shown, and they can change while
  // all the rule values stay the same.
  now.insert(now.end(), {static_cast<int>(GameType()), GetPlayersCount()});
  // The exchange stores the new list and returns the previous one for the comparison.
  if (std::exchange(shown, now) == now) return;
  for (size_t i = 0; i < rules.size(); i++) {
    const CustomRule& rule = CustomRules()[i];
    rules[i]->Object().SetActive(!rule.applies || rule.applies(setup, GameType()));
  }
  moreWithOthers->Object().SetActive(againstAI->Checked());
  sketch->Show(setup, chosen, GetPlayersCount());
}

void SettingsView::PlayGame() {
  if (multiplayer->Checked() && UnfinishedMatch::Offer()) return;
  // InitGameData throws before it hands anything to DataManager, so a number that isn't filled in
  // leaves the start data as it was.
  try {
    InitGameData();
  } catch (const std::invalid_argument& unfilled) {
    return ToastMessageManager::Instance()->ShowToastMassage(unfilled.what());
  }
  Scenes::Load("Ludo");
}

int SettingsView::GetPlayersCount() const {
  auto checked = std::ranges::find_if(players, [](const auto& card) { return card->Checked(); });
  if (checked == players.end()) throw std::invalid_argument("players count isn't checked");
  return (*checked)->Index();
}

void SettingsView::InitGameData() const {
  // Called only for its exception, since Chosen() would quietly take the lowest value for a
  // missing number. Cards of rules that don't apply are hidden and can't block the start.
  for (size_t i = 0; i < rules.size(); i++)
    if (CustomRules()[i].type == SettingItemType::input && rules[i]->Object().IsActive()) rules[i]->GetValue();
  LudoGameLogicSetup setup;
  Chosen(setup);
  // Runs once all rules are written, and `id` is read only after it.
  setup.Init();
  MatchStartModel match;
  match.GameType = static_cast<int>(GameType());
  match.PlayersCount = GetPlayersCount();
  // A match of three also counts as FourPlayers; PlayersCount keeps the exact number.
  match.PlayerMode = static_cast<int>(match.PlayersCount == 2 ? PlayerModeType::TwoPlayer : PlayerModeType::FourPlayers);
  match.Rules = setup.id;
  DataManager::Instance()->SetUpGameStartData(match, std::make_shared<MultiplayerMatchStartData>(false, ""));
}

}  // namespace ludo
