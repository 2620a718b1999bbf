#include "lobby/rewards/reward_item.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/records/config_data.h"
#include "lobby/rewards/reward_pictures.h"

namespace ludo {
namespace {

struct RewardCard {
  SceneObject& object;
  Image &background, &icon;
  Label& amount;
};

RewardCard BuildRewardCard(SceneObject& parent, std::string name) {
  using namespace theme;
  SceneObject& card = Box(parent, std::move(name), RewardItem::Size);
  Image& background = Backing(card, "ui/card_tint");
  background.takesTaps = false;
  Picture(card, "Glow", "fx/glow_tint").Object().Rect().Place({0.5F, 1}, {200, 200}, {0, 0});
  Image& icon = Icon(card, "Icon", "icons/coin");
  icon.Object().Rect().Place({0.5F, 1}, {140, 140}, {0, -26});
  Label& amount = Shrinking(Heading(card, "Amount", "", 46));
  amount.Object().Rect().Place({0.5F, 0}, {RewardItem::Size.x - 48, 66}, {0, 16});
  return {card, background, icon, amount};
}

Color ColorOfRarity(Rarity rarity) { return DataManager::Instance()->configData->rarityColorMap.Get(rarity); }

}  // namespace

RewardItem& RewardItem::Build(SceneObject& parent) {
  const RewardCard card = BuildRewardCard(parent, "Reward");
  Image& bag = theme::Picture(card.object, "Bag", "icons/coin_bag");
  bag.Object().Rect().Place({0.5F, 1}, {140, 140}, {0, -26});
  return card.object.Add<RewardItem>([&](RewardItem& item) {
    item.background = card.background;
    item.icon = card.icon;
    item.rewardCountText = card.amount;
    item.bagRewardIcon = bag;
    item.bagContainer = bag.Object();
  });
}

void RewardItem::Init(std::shared_ptr<RewardData> reward) {
  data = std::move(reward);
  UpdateRewardCount(rewardValue = data->rewardValue);
  ShowRewardIcon(*icon, *data);
  bagContainer->SetActive(false);
  background->color = ColorOfRarity(data->collectionItem ? data->collectionItem->itemRarity : Rarity::Common);
}

void RewardItem::Init(std::shared_ptr<RewardBagData> bag) {
  bagData = std::move(bag);
  for (const auto& reward : bagData->rewards) rewardValue += reward->rewardValue;
  UpdateRewardCount(static_cast<int>(bagData->rewards.size()));
  icon->Object().SetActive(false);
  if (!bagData->rewards.empty()) bagRewardIcon->SetSprite(bagData->rewards.front()->bagIcon);
  bagContainer->SetActive(true);
  background->color = ColorOfRarity(Rarity::Common);
}

std::shared_ptr<RewardData> RewardItem::ClaimBag() {
  if (!bagData || bagData->rewards.empty()) return nullptr;
  data = DataManager::CreateNewData<RewardData>();
  data->Init(*bagData->rewards.front());
  for (size_t i = 1; i < bagData->rewards.size(); i++) data->rewardValue += bagData->rewards[i]->rewardValue;
  UpdateRewardCount(data->rewardValue);
  icon->Object().SetActive(true);
  ShowRewardIcon(*icon, *data);
  bagContainer->SetActive(false);
  return data;
}

void RewardItem::UpdateRewardCount(int newCount) { rewardCountText->SetText("x" + std::to_string(newCount)); }

LeaderboardGameBoardRewardItem& LeaderboardGameBoardRewardItem::Build(SceneObject& parent) {
  const RewardCard card = BuildRewardCard(parent, "ObjectiveReward");
  return card.object.Add<LeaderboardGameBoardRewardItem>([&](LeaderboardGameBoardRewardItem& item) {
    item.background = card.background;
    item.icon = card.icon;
    item.rewardCountText = card.amount;
  });
}

void LeaderboardGameBoardRewardItem::Init(std::shared_ptr<LeaderboardRewardData> reward) {
  data = std::move(reward);
  ShowRewardIcon(*icon, *data);
  background->color = ColorOfRarity(Rarity::Common);
  UpdateRewardCount(data->rewardValue);
}

void LeaderboardGameBoardRewardItem::UpdateRewardCount(int newCount) { rewardCountText->SetText("x" + std::to_string(newCount)); }

LoginRewardItem& LoginRewardItem::Build(SceneObject& parent) {
  const RewardCard card = BuildRewardCard(parent, "LoginReward");
  card.background.color = Color::Hex(0x7DB8FF);
  return card.object.Add<LoginRewardItem>([&](LoginRewardItem& item) {
    item.root = card.object;
    item.icon = card.icon;
    item.amount = card.amount;
  });
}

}  // namespace ludo
