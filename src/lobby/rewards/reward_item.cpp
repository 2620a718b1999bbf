/*
 * Fills the cards that show a reward as a picture and an amount on a coloured background.
 * `BuildCard` makes the common parts, and the `Init` methods put the data in. A `RewardItem`
 * starts either with one reward or with a closed bag, and `ClaimBag` turns the bag into one reward
 * on the same card.
 */
#include "lobby/rewards/reward_item.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/records/config_data.h"
#include "lobby/rewards/reward_pictures.h"

namespace ludo {

static Color ColorOfRarity(Rarity rarity) { return DataManager::Instance()->configData->rarityColorMap.Get(rarity); }

void ARewardCard::BuildCard() {
  using namespace theme;
  background = Backing(Object(), "ui/card_tint");
  background->takesTaps = false;
  Picture(Object(), "Glow", "fx/glow_tint").Object().Rect().Place({0.5F, 1}, {200, 200}, {0, 0});
  icon = Icon(Object(), "Icon", "icons/coin");
  icon->Object().Rect().Place({0.5F, 1}, {140, 140}, {0, -26});
  rewardCountText = Shrinking(Heading(Object(), "Amount", "", 46));
  rewardCountText->Object().Rect().Place({0.5F, 0}, {Size.x - 48, 66}, {0, 16});
}

void ARewardCard::UpdateRewardCount(int newCount) { rewardCountText->SetText("x" + std::to_string(newCount)); }

RewardItem& RewardItem::Build(SceneObject& parent) {
  return theme::Box(parent, "Reward", Size).Add<RewardItem>([](RewardItem& item) {
    item.BuildCard();
    item.bagRewardIcon = theme::Picture(item.Object(), "Bag", "icons/coin_bag");
    // The bag lies exactly where the icon is, so the methods below show one and hide the other.
    item.bagContainer = item.bagRewardIcon->Object().Rect().Place({0.5F, 1}, {140, 140}, {0, -26}).Object();
  });
}

void RewardItem::Init(std::shared_ptr<RewardData> reward) {
  data = std::move(reward);
  UpdateRewardCount(rewardValue = data->rewardValue);
  ShowRewardIcon(*icon, *data);
  bagContainer->SetActive(false);
  // Rewards that aren't collectibles have no rarity of their own and get the colour of the common
  // one.
  background->color = ColorOfRarity(data->collectionItem ? data->collectionItem->itemRarity : Rarity::Common);
}

void RewardItem::Init(std::shared_ptr<RewardBagData> bag) {
  bagData = std::move(bag);
  // The sum is kept while the label shows the number of rewards. On a new card, a bag with 10, 20
  // and 30 shows "x3" and keeps 60, so `AddRewardCount(5)` after the claim shows "x65".
  for (const auto& reward : bagData->rewards) rewardValue += reward->rewardValue;
  UpdateRewardCount(static_cast<int>(bagData->rewards.size()));
  icon->Object().SetActive(false);
  // An empty bag keeps the picture from `Build` and shows "x0".
  if (!bagData->rewards.empty()) bagRewardIcon->SetSprite(bagData->rewards.front()->bagIcon);
  bagContainer->SetActive(true);
  background->color = ColorOfRarity(Rarity::Common);
}

std::shared_ptr<RewardData> RewardItem::ClaimBag() {
  if (!bagData || bagData->rewards.empty()) return nullptr;
  // The sum goes into a new record, so the amounts in the bag stay as they are. Kind and picture
  // come from the first reward; of the others just the amounts count.
  data = DataManager::CreateNewData<RewardData>();
  data->Init(*bagData->rewards.front());
  for (size_t i = 1; i < bagData->rewards.size(); i++) data->rewardValue += bagData->rewards[i]->rewardValue;
  UpdateRewardCount(data->rewardValue);
  icon->Object().SetActive(true);
  ShowRewardIcon(*icon, *data);
  bagContainer->SetActive(false);
  return data;
}

LeaderboardGameBoardRewardItem& LeaderboardGameBoardRewardItem::Build(SceneObject& parent) {
  return theme::Box(parent, "ObjectiveReward", Size).Add<LeaderboardGameBoardRewardItem>([](auto& item) { item.BuildCard(); });
}

void LeaderboardGameBoardRewardItem::Init(std::shared_ptr<LeaderboardRewardData> reward) {
  data = std::move(reward);
  ShowRewardIcon(*icon, *data);
  background->color = ColorOfRarity(Rarity::Common);
  UpdateRewardCount(data->rewardValue);
}

LoginRewardItem& LoginRewardItem::Build(SceneObject& parent) {
  return theme::Box(parent, "LoginReward", Size).Add<LoginRewardItem>([](LoginRewardItem& item) {
    item.BuildCard();
    // This class has no `Init` that would choose a colour by rarity, so the colour is set here.
    item.background->color = Color::Hex(0x7DB8FF);
  });
}

}  // namespace ludo
