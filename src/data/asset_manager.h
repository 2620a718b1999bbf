#pragma once

#include "core/singletons/mono_singleton.h"
#include "core/ui/problem_explanation_dialog.h"
#include "platform/base/ordered_map.h"
#include "platform/draw/sprite.h"
#include "platform/text/font.h"

namespace ludo {

enum class CollectionItemType;
enum class EObjectiveType;
enum class RewardType;

// The pictures of things that have no record of their own, such as rewards. Also the fonts for the two reading directions.
class AssetManager : public AManager<AssetManager> {
 public:
  template <class Kind>
  using Pictures = OrderedMap<Kind, SpritePtr>;

  // The pictures of rewards. The first are for single rewards, the second for rewards in a bag.
  const Pictures<RewardType>& RewardIcons() const { return rewardIcons; }
  const Pictures<RewardType>& BagRewardIcons() const { return bagRewardIcons; }
  const Pictures<EObjectiveType>& ObjectiveIcons() const { return objectiveIcons; }
  const Pictures<CollectionItemType>& CollectionItemIcons() const { return collectionItemIcons; }
  const Pictures<EUnexpectedProblemType>& Icons() const { return icons; }

  // Pictures by name: the players' faces that come with the app.
  const Pictures<std::string>& SpriteAssets() const { return spriteAssets; }
  SpritePtr GetSpriteById(const std::string& spriteId) const { return spriteAssets.Get(spriteId); }
  // The picture that has the name of the file in this web address, without the file's ending.
  SpritePtr GetSpriteByFilename(std::string_view url) const;

  const Font* LTRFont() const { return &Font::Running(); }
  const Font* RTLFont() const { return &Font::Heading(); }

  void OnInstanceCreated() override;

 private:
  Pictures<RewardType> rewardIcons, bagRewardIcons;
  Pictures<EObjectiveType> objectiveIcons;
  Pictures<CollectionItemType> collectionItemIcons;
  Pictures<EUnexpectedProblemType> icons;
  Pictures<std::string> spriteAssets;
};

}  // namespace ludo
