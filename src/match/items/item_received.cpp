/*
 * Shows at the seat what an item has brought: first the plain amount, then, after a delay, the
 * amount times the multiplier in the colours of the stake. Each Init places the label, which also
 * schedules its removal, then sets the icon and starts the count. The delay must be shorter than
 * the lifetime for the total to be seen.
 */
#include "match/items/item_received.h"

#include "data/asset_manager.h"
#include "data/enums/rewards.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guard.h"
#include "race/race_theme.h"

namespace ludo {

void ItemReceived::Place(Vec2 localPosition) {
  Object().SetLocalPosition(localPosition);
  Object().DestroyAfter(lifetime);
}

void ItemReceived::SetIcon(const SpritePtr& sprite) {
  icon->SetSprite(sprite);
  iconAdditive->SetSprite(sprite);
}

void ItemReceived::ShowValue(int receivedReward, int multiplierCoef) {
  // The table needs at least one row, because at(0) throws on an empty one.
  currentColorData = colorsMap.at(0);
  for (const auto& colors : colorsMap)
    if (colors.Multiplier <= multiplierCoef) currentColorData = colors;
  ShowText(receivedReward, defaultTextColor, defaultOutlineColor);
  // The light has the stake's colours from the start, before the text takes them on.
  bigRays->SetStartColor(currentColorData.TextOutlineColor);
  circleFlash->SetStartColor(currentColorData.TextOutlineColor);
  backDotGlow->SetStartColor(currentColorData.BackGlowColor);
  // Widened before the multiplication, so that a large amount cannot overflow an int. An amount of
  // 50 with a coefficient of 3 shows "+50" and later "+150"; with 1, only the colours change.
  const int64_t total = int64_t{receivedReward} * multiplierCoef;
  CallLater(textChangeDelay, {this, [this, total] { ShowText(total, currentColorData.TextColor, currentColorData.TextOutlineColor); }});
}

void ItemReceived::ShowText(int64_t value, Color color, Color outlineColor) {
  text->SetText("+" + std::to_string(value));
  text->color = color;
  text->SetOutlineColor(outlineColor);
}

void BoardRewardItemReceived::Init(Vec2 localPosition, int receivedReward, int multiplierCoef, RewardType rewardType) {
  // Placed outside the guarded part, so the label's removal is already scheduled if the icon or
  // the value fails.
  Place(localPosition);
  Guarded("BoardRewardItemReceived", [&] {
    SetIcon(PictureOnBoard(rewardType));
    ShowValue(receivedReward, multiplierCoef);
  });
}

void LBGameBoardItemReceived::Init(Vec2 localPosition, int receivedReward, int multiplierCoef) {
  Place(localPosition);
  UpdateLeaderBoardType(PreferenceManager::GetLeaderBoardType());
  ShowValue(receivedReward, multiplierCoef);
}

void LBGameBoardItemReceived::UpdateLeaderBoardType(ELeaderBoardType type) { SetIcon(RaceTheme::Of(type).Item()); }

// The flight and the label both take their picture from here, so a reward looks the same on its
// way and on arrival.
SpritePtr PictureOnBoard(RewardType type) {
  const auto& icons = AssetManager::Instance()->RewardIcons();
  SpritePtr icon = icons.Get(type);  // RewardType::None has no icon
  return icon ? icon : icons.Get(RewardType::Collection);
}

}  // namespace ludo
