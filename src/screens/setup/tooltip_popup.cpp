/*
 * Fills the tooltip that explains the game modes. The caller packs the set-up screen's mode items
 * into parameters, and SetParameters turns each of them into a row with picture, name and
 * description.
 */
#include "screens/setup/tooltip_popup.h"

#include "services/util/util.h"

namespace ludo {

void GameModeInfoItem::Init(const GameModeData& gameModeData) {
  title->SetText(gameModeData.displayName);
  description->SetText(gameModeData.ModeDescription);
  Util::ShowPicture(*picture, gameModeData.featureImageUrl, gameModeData.isIconEmbedded);
}

TooltipPopup::TooltipPopupParameters TooltipPopup::ConstructParameters(Vec2 position, bool isWorldPosition,
                                                                       std::vector<Ref<GameModeItem>> gameModeItems) {
  TooltipPopupParameters parameters(position, isWorldPosition);
  parameters.gameModeItems = std::move(gameModeItems);
  return parameters;
}

void TooltipPopup::OnCreate() {
  APopup::OnCreate();
  hideOnOutsideTap = true;
  closeButton->onClick.Add({this, &TooltipPopup::Hide});
}

void TooltipPopup::SetParameters(const APopupParameters& parameters) {
  APopup::SetParameters(parameters);
  // The rows of the last showing go first, otherwise each new set of parameters would add to them.
  Util::RemoveObjectsAndClearList(infoItems);
  for (const auto& mode : parameters.As<TooltipPopupParameters>().gameModeItems) {
    infoItems.push_back(infoTemplate.Instantiate(*infoParent));
    // Reads the data through the set-up screen's own item, so those items must still exist at this
    // point.
    infoItems.back()->Init(*mode->Data());
  }
}

}  // namespace ludo
