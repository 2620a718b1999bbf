#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/records/leaderboard.h"
#include "platform/animation/skeleton.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/recycling_list.h"

namespace ludo {

// What one row of the race's list shows.
struct SlotViewData {
  std::shared_ptr<ludo::LeaderBoardPlayerData> LeaderBoardPlayerData;
  bool IsShowSlotView = true;
};

// A row of the race's list: rank, picture, name, points, and the chest of a rank with a prize. The dialog also uses it for the copies of
// the player's row that are pinned to the list's ends and that climb.
class SlotViewItem : public ListCell {
 public:
  static constexpr Vec2 Size{912, 140};
  static SlotViewItem& Build(SceneObject& parent);

  // True for the copy that climbs, which only the dialog shows and hides.
  bool isMovingSlot = false;

  void UpdateData(const SlotViewData& data);
  void SetRank(int rank);
  void SetReward(int rank);
  void SetBgView(const LeaderBoardPlayerData& entry);
  // Shows a bot's picture until the right one has been loaded.
  static void SetImage(const std::string& url, Image& image);
  void SetItemImage(ELeaderBoardType type);
  void SetSkeletonSkin(const std::string& skin);
  void DoEffectRankUp() { rankUpEffect->SetActive(true); }

 private:
  struct Background {
    SpritePtr sprite;
    Color tint;
  };
  void BuildPrize(SceneObject& card);

  // These three lists have one entry for each of the best ranks.
  std::vector<Ref<SceneObject>> ranksObjects;
  std::vector<Background> bgViews;
  std::vector<std::string> rankedChestSkinNames;  // the last one also stands for the prizes of all further ranks
  Background bgDefaultView, bgUserView;
  std::string idleAnimatorParameter = "idleClosed";
  Ref<SceneObject> rankDefaultObject, userMark, rankUpEffect;
  Ref<Label> rankText, playerName, score;
  Ref<Image> bgView, avatarImg, chestImage, itemImage;
  Ref<Skeleton> chestSkeletonGraphic;
};

}  // namespace ludo
