#pragma once

#include "data/records/rewards.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// The shop's cell of the daily gift. The gift is either free to take, with a note on the next level's gift, or taken, with the time until
// the next one.
class DailyGiftItem : public Component {
 public:
  static constexpr Vec2 Size{996, 320};
  static DailyGiftItem& Build(SceneObject& parent);

  void Init(std::shared_ptr<DailyGiftData> gift, Callback<void()> onClickHandler);
  // Shows the present state of the player's countdown.
  void UpdateState();

  void OnCreate() override { button->onClick.Add({this, &DailyGiftItem::ItemClick}); }

 private:
  void ItemClick() { onClick(); }

  Ref<Button> button;
  Ref<Image> icon;
  Ref<Label> rewardValue, infoText, timer, btnText;
  Ref<SceneObject> infoContiner, nextGift, freeContainer, checkMark, notification;
  Color levelTextColor = Color::Hex(0x1B6BE0), rewardTextColor = Color::Hex(0xD9480F), nextInColor = Color::Hex(0x8A5A12);

  std::shared_ptr<DailyGiftData> dailyGiftData;
  Callback<void()> onClick;
};

}  // namespace ludo
