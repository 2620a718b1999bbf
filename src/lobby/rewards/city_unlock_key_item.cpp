/*
 * Shows one kind of key with its count, either as "current/needed" on a track or as a check mark
 * on green. InitKey has to come first, since SetCounts reads the key and SetValue compares with
 * the needed number. SetCounts passes its result through SetValue, so the text and the two looks
 * change in one place.
 */
#include "lobby/rewards/city_unlock_key_item.h"

#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/user_data.h"
#include "services/util/util.h"

namespace ludo {

CityUnlockKeyItem& CityUnlockKeyItem::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& cell = Box(parent, "Key", Size);
  return cell.Add<CityUnlockKeyItem>([&](CityUnlockKeyItem& item) {
    item.keyIcon = Icon(cell, "Icon", "icons/key", 136);
    item.keyIcon->Object().Rect().SetAnchoredPosition({0, 34});
    item.largeBackground = Picture(cell, "Missing", "ui/progress_track").Object();
    item.largeBackground->Rect().Place({0.5F, 0}, {170, 58}, {0, 4});
    item.keyText = Shrinking(Heading(cell, "Count", "", 38));
    item.keyText->Object().Rect().Place({0.5F, 0}, {154, 58}, {0, 7});
    item.shortBackground = Picture(cell, "Complete", "ui/round_button_green").Object();
    item.shortBackground->Rect().Place({0.5F, 0}, {68, 68}, {0, 0});
    item.checkmark = Picture(*item.shortBackground, "Check", "ui/glyph_check", {42, 42}).Object();
    item.checkmark->Add<PopIn>();
    GetRewardEffect::AddTo(cell, item.keyIcon->Object(), "lobby/receive_key");
  });
}

// Doesn't refresh the count, so the label stays as it was until SetCounts or SetValue runs.
void CityUnlockKeyItem::InitKey(std::shared_ptr<CollectionItemData> key, int neededCount) {
  keyData = std::move(key);
  maxCount = neededCount;
  Util::ShowPicture(*keyIcon, keyData->ImageUrl, keyData->IsEmbedded);
}

void CityUnlockKeyItem::SetCounts() {
  const UserData& user = *DataManager::Instance()->userData;
  // A player who holds 5 keys, 2 of them from the last match, starts at 3 here.
  SetValue(static_cast<float>(user.GetUserCollectionKeyItemsCount(*keyData) - user.GetUserKeysCountFromLastGame(*keyData)));
}

void CityUnlockKeyItem::SetValue(float rewardValue) {
  currentCount = Whole(rewardValue);
  keyText->SetText(std::to_string(currentCount) + "/" + std::to_string(maxCount));
  // Having more than needed also counts as complete: 4 of 3 shows the check mark. Each part is set
  // both ways, so the item can go back to the count if the value drops.
  const bool isComplete = currentCount >= maxCount;
  largeBackground->SetActive(!isComplete);
  keyText->Object().SetActive(!isComplete);
  shortBackground->SetActive(isComplete);
  checkmark->SetActive(isComplete);
}

}  // namespace ludo
