/*
 * Fills the shop's cell of the daily gift and switches it between free and taken. Init sets what
 * stays the same for one gift, and ends with UpdateState, which reads the player's countdown. The
 * cell doesn't refresh itself, so the timer moves only when UpdateState is called again.
 */
#include "screens/shop/daily_gift_item.h"

#include <algorithm>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "screens/shop/shop_parts.h"
#include "services/util/util.h"

namespace ludo {

void DailyGiftItem::Init(std::shared_ptr<DailyGiftData> gift, Callback<void()> onClickHandler) {
  dailyGiftData = gift;
  onClick = std::move(onClickHandler);
  rewardValue->SetText(Util::NumberToFormattedText(gift->rewardAmount, "."));
  Util::ShowPicture(*icon, gift->iconUrl, gift->isIconEmbedded);

  const DataManager& data = *DataManager::Instance();
  const auto& gifts = data.configData->dailyGiftsData;
  // Compares pointers, so the gift must be the very object from the config's list. An equal copy
  // would not be found and would show no next gift.
  const auto place = std::find(gifts.begin(), gifts.end(), gift);
  // For the second of three gifts the distance to the end is 2, so the third one's amount is
  // taken. For the last gift it is 1 and the text stays empty, which hides the note.
  const std::string nextAmount = gifts.end() - place > 1 ? std::to_string(place[1]->rewardAmount) : "";
  nextGift->SetActive(!nextAmount.empty());
  infoText->SetText(
      FormatText(LocalizationService::DailyGiftDescription,
                 {shop::HexText(levelTextColor), std::to_string(data.userData->level + 1), shop::HexText(rewardTextColor), nextAmount}));
  UpdateState();
}

void DailyGiftItem::UpdateState() {
  const double remaining = DataManager::Instance()->userData->DailyGiftRemainingTime();
  const bool isAvailable = remaining <= 0;
  for (const auto& part : {freeContainer, infoContiner, notification}) part->SetActive(isAvailable);
  checkMark->SetActive(!isAvailable);
  timer->Object().SetActive(!isAvailable);
  button->SetInteractable(isAvailable);
  btnText->SetText(isAvailable ? LocalizationService::Free : LocalizationService::Claimed);
  if (isAvailable) return;
  // The cast drops fractions, so 59.9 seconds left count as 59.
  timer->SetText("<color=#" + shop::HexText(nextInColor) + ">" + std::string(LocalizationService::NextIn) +
                 "</color> : " + Util::IntToTimer(static_cast<int>(remaining)));
}

}  // namespace ludo
