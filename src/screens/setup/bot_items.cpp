/*
 * Runs the two kinds of items used to set up a match against bots: a toggle for the number of bots
 * and a seat with a picture and a name. Both connect their events in OnCreate and get their
 * content in Init. A seat keeps the whole name apart from the text in its field, which may be
 * shortened.
 */
#include "screens/setup/bot_items.h"

#include "core/util/string_extension.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "platform/base/unicode.h"
#include "platform/ui/rect_transform.h"
#include "services/util/util.h"

namespace ludo {

void BotCountItem::OnCreate() { toggle->onValueChanged.Add({this, &BotCountItem::ToggleChanged}); }

void BotCountItem::Init(int botsCount, ToggleGroup& group, bool selected, Callback<void(BotCountItem&)> onSelect) {
  count = botsCount;
  onSelected = std::move(onSelect);
  Object().SetName("Bots" + std::to_string(count));
  // Adds the user, so 3 bots are shown as 4.
  number->SetText(std::to_string(count + 1));
  toggle->SetGroup(&group);
  // Setting it silently doesn't call ToggleChanged, so the look is updated by hand below and
  // `onSelected` isn't called during setup.
  toggle->SetOnSilently(selected);
  ShowState(selected);
}

void BotCountItem::ShowState(bool isOn) {
  number->Object().Rect().SetAnchoredPosition(isOn ? selectedNumberPosition : Vec2{});
  activeBackground->SetActive(isOn);
  playersLabel->SetActive(isOn);
  passiveBackground->SetActive(!isOn);
}

void BotCountItem::ToggleChanged(bool isOn) {
  ShowState(isOn);
  // The toggle that goes off only changes its look; the one that goes on reports the choice.
  if (isOn) onSelected(*this);
}

void StaticBotItem::OnCreate() {
  // Brings back the whole name for editing, as the field may show a shortened one.
  nameInputTrigger->On(TriggerType::Select).Add({this, [this](const PointerEvent&) { nameInput->SetText(playerName); }});
  nameInput->onEndEdit.Add({this, &StaticBotItem::NameEdited});
}

void StaticBotItem::Init(int seatNumber, std::string id, std::string name, const std::string& avatarUrl, bool isAvatarEmbedded) {
  number = seatNumber;
  playerId = std::move(id);
  playerName = std::move(name);
  nameInput->SetText(Util::ShownName(playerName));
  nameInput->SetInteractable(IsBot());
  pencilIcon->SetActive(IsBot());
  // Seats count from 1 and frames from 0. A seat without a frame throws here.
  avatarFrame->SetSprite(avatarFrames.at(static_cast<size_t>(number) - 1));
  avatar->SetSprite(DataManager::Instance()->configData->noAvatar);
  Util::ShowPicture(*avatar, avatarUrl, isAvatarEmbedded);
}

void StaticBotItem::Activate() {
  graphics->alpha = activeAlpha;
  nameInput->SetInteractable(IsBot());
}

void StaticBotItem::Deactivate() {
  graphics->alpha = passiveAlpha;
  nameInput->SetInteractable(false);
}

void StaticBotItem::NameEdited(const std::string& text) {
  // Blank input keeps the previous name.
  if (!StringExtension::Trim(text).empty()) playerName = text;
  const bool fits = Utf16Length(playerName) <= playerNameCharactersLimit;
  // The dots count towards the limit. With a limit of 10, "Alexandrina" has 11 characters and
  // becomes "Alexand...", while `playerName` stays whole.
  nameInput->SetText(fits ? playerName : std::string(CutToUtf16(playerName, playerNameCharactersLimit - 3)) + "...");
}

}  // namespace ludo
