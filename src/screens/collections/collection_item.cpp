/*
 * Shows one collectible as a tile whose look follows from its rarity and its state. `Init` must
 * come first: it stores the entry and the handlers, sets the sprites for the rarity and then calls
 * `UpdateItemView`, which can run again when the state changes. Taps on the tile and on its claim
 * button are passed to the handlers with the tile itself, and animations follow.
 */
#include "screens/collections/collection_item.h"

#include "core/theme/theme.h"
#include "data/enums/items.h"
#include "data/records/rooms.h"

namespace ludo {

void CollectionItem::OnCreate() {
  button->onClick.Add({this, &CollectionItem::ItemClick});
  claim->onClick.Add({this, &CollectionItem::Claim});
}

void CollectionItem::Init(collections::Entry entry, Handler onClickHandler, Handler onClaimHandler) {
  data = std::move(entry);
  collectionItemData = data->collectionItemData;
  onClick = std::move(onClickHandler);
  onClaim = std::move(onClaimHandler);
  title->SetText(collectionItemData->itemName);
  // `InitItemState` returns early for a locked item without touching this button, so it is hidden
  // here.
  claim->Object().SetActive(false);
  collections::ShowIcon(*icon, *collectionItemData);

  const Rarity rarity = collectionItemData->itemRarity;
  additionalShardsIcon->SetSprite(shardImages.Get(rarity));
  background->SetSprite(backgrounds.Get(rarity));
  progressBarFillImage->SetSprite(progressBarImages.Get(rarity));
  // Reuses the sprite set above, so it has to come after that line.
  progressBarShardImage->SetSprite(additionalShardsIcon->Sprite());
  UpdateNewItemNotification();
  UpdateItemView();
}

void CollectionItem::UpdateNewItemNotification() { notificationIcon->SetActive(data->state == CollectionItemState::ReadyToClaim); }

void CollectionItem::UpdateItemView() {
  // Must run before `InitItemState`, whose equipped and acquired branches may override the
  // visibility chosen here.
  InitAdditionalShardsContainer();
  InitItemState();
}

void CollectionItem::ItemClick() {
  onClick(*this);
  collectionItemAnimator->Play(CollectionItemSmallBounceName);
}

void CollectionItem::Claim() {
  onClaim(*this);
  fXClaim->SetActive(true);
  collectionItemAnimator->Play(CollectionItemBigBounceName);
}

void CollectionItem::InitAdditionalShardsContainer() {
  additionalShardsCountText->SetText(collections::CountText(*data));
  additionalShardsContainer->SetActive(collectionItemData->shardsAmountToAcquire > 0 && data->state == CollectionItemState::Acquired &&
                                       data->Count() > 0);
}

void CollectionItem::InitItemState() {
  using enum CollectionItemState;
  // Called for every state, because passing false also takes away the locked look.
  InitLockedState(data->state == Locked);
  if (data->state == Locked) return;
  claim->Object().SetActive(data->state == ReadyToClaim);
  iconAnimator->SetBool(IconAnimatorBool, data->state == ReadyToClaim);
  // The state is tested before `equipped`, so that flag counts only for an item that is neither
  // locked, unlocked nor ready to claim.
  if (data->state == ReadyToClaim)
    SetReadyToClaimState();
  else if (data->state == Unlocked)
    SetUnlockedState();
  else if (data->equipped)
    SetEquippedState();
  else
    SetAcquiredState();
}

void CollectionItem::InitLockedState(bool locked) {
  lockedContainer->SetActive(locked);
  unlockText->Object().SetActive(false);
  fXBorderHighlight->SetActive(!locked);
  title->color = locked ? colors::White : theme::Ink;
  if (!locked) return;
  checkmarkContainer->SetActive(false);
  icon->color.a = 0.5F;
  // A locked item for which the player already has shards shows its progress instead of where to
  // find it. With 3 of 10 shards the bar appears; with none, the text below does.
  if (collectionItemData->shardsAmountToAcquire > 0 && data->Count() > 0) return InitProgressBar();
  // Without a room that unlocks the item, the text names special events as its source.
  const auto city = collectionItemData->UnlockesAtRoom();
  unlockText->SetText(city ? UnlocksAtText : UnlocksInText);
  ShowDescription(city ? city->roomDisplayName : SpecialEventsText, colors::White);
}

void CollectionItem::SetEquippedState() {
  checkmarkContainer->SetActive(true);
  // Hides the container even if `InitAdditionalShardsContainer` has just shown it.
  additionalShardsContainer->SetActive(false);
  ShowDescription(EquippedText, {0, 1, 0, 1});
}

void CollectionItem::SetAcquiredState() {
  checkmarkContainer->SetActive(false);
  // A key shows how many of it the player has. Other items show additional shards, but not those that need no shards because every player
  // owns them.
  const bool isKey = collectionItemData->type == CollectionItemType::Key, needsShards = collectionItemData->shardsAmountToAcquire > 0;
  // Only keys change their opacity here: one that the player has run out of stays visible but
  // faded.
  if (isKey) icon->color.a = data->Count() > 0 ? 1 : 0.4F;
  ShowDescription(isKey && !needsShards ? collections::CountText(*data) : AcquiredText, colors::White);
  // This also shows a count of zero, which `InitAdditionalShardsContainer` hides. For keys, the
  // choice made there stands.
  if (!isKey && needsShards) additionalShardsContainer->SetActive(true);
}

void CollectionItem::SetReadyToClaimState() {
  // The description and the progress bar share the tile with the claim button, so both give way to
  // it.
  descriptionContainer->SetActive(false);
  checkmarkContainer->SetActive(false);
  progressBar->Object().SetActive(false);
}

void CollectionItem::SetUnlockedState() {
  checkmarkContainer->SetActive(false);
  InitProgressBar();
}

void CollectionItem::InitProgressBar() {
  // Counterpart of `ShowDescription`: each hides what the other shows, so the bar and the
  // description don't appear together.
  descriptionContainer->SetActive(false);
  progressBar->Object().SetActive(true);
  collections::ShowShards(*progressBar, *progressBarText, *data);
  // Emojis need no shards. "0/0" wouldn't tell the player that they already have the emoji.
  const bool needsShards = collectionItemData->shardsAmountToAcquire > 0;
  progressBarShardImage->Object().SetActive(needsShards);
  progressBarFillImage->SetEnabled(needsShards);
  // Has to follow `ShowShards`, which is given the same label, so that this text replaces the
  // count.
  if (!needsShards) progressBarText->SetText(AcquiredText);
}

void CollectionItem::ShowDescription(std::string_view text, Color color) {
  progressBar->Object().SetActive(false);
  descriptionContainer->SetActive(true);
  description->SetText(text);
  description->color = color;
}

}  // namespace ludo
