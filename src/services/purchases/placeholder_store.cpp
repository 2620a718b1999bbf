/*
 * Sells the configuration's packs through a local store and builds the sheet on which the player
 * picks how a purchase ends. The constructor gives the base class a function that turns a product
 * id into an offer, and `Ask` opens the sheet for one product. Each button on it closes the sheet
 * and passes its own outcome to `Settle`.
 */
#include "services/purchases/placeholder_store.h"

#include "core/theme/theme.h"
#include "core/ui/back_key.h"
#include "core/ui/system_sheet.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "platform/ui/canvas.h"
#include "services/util/util.h"

namespace ludo {
namespace {

std::shared_ptr<CurrencyData> PackSoldAs(const std::string& productId) { return DataManager::Instance()->configData->FindPack(productId); }

// An id without a pack gives no offer. Otherwise the title is the formatted amount followed by the
// kind, and a type other than coin or gem falls back on its enum name.
std::optional<LocalPurchaseStore::Offer> OfferOfPack(const std::string& productId) {
  const auto pack = PackSoldAs(productId);
  if (!pack) return std::nullopt;
  const std::string kind = pack->type == RewardType::Coin ? "coins" : pack->type == RewardType::Gem ? "gems" : EnumName(pack->type);
  return LocalPurchaseStore::Offer{Util::NumberToFormattedTextWithSpace(pack->value) + " " + kind, pack->Price};
}

// The panel that rises from the lower edge, with the product on it.
SceneObject& BuildStorePanel(SceneObject& sheet, const StoreProduct& product) {
  using namespace theme;
  constexpr float belowScreen = 80;  // hides the lower corners
  Backing(sheet, "ui/vignette_deep");
  SceneObject& panel = Box(sheet, "Panel");
  // The panel is 80 taller than what shows and sits 80 lower. With a bottom margin of 40 it is
  // 1080 high, of which 1000 is on the screen.
  panel.Rect().Place({0.5F, 0}, {1040, 960 + belowScreen + Canvas::SafeMargins().bottom}, {0, -belowScreen});
  Backing(panel, "ui/panel");
  Text(panel, "Title", "Test store", 56).Object().Rect().Place({0.5F, 1}, {900, 84}, {0, -36});
  Label& note = Text(panel, "Note", "A stand-in: it takes no money.", 36);
  note.color = InkSoft;
  note.Object().Rect().Place({0.5F, 1}, {900, 56}, {0, -116});

  SceneObject& line = Box(panel, "Product");
  line.Rect().Place({0.5F, 1}, {920, 230}, {0, -200});
  Backing(line, "ui/panel_inset");
  Image& icon = Picture(line, "Icon", "ui/shop");
  icon.preserveAspect = true;
  icon.Object().Rect().Place({0, 0.5F}, {230, 190}, {30, 0});
  // A product whose pack can't be found keeps the shop picture set above.
  if (const auto pack = PackSoldAs(product.definition.Id)) Util::ShowPicture(icon, pack->iconUrl, pack->isRewardIconEmbedded);
  Label& name = Shrinking(Text(line, "Name", product.title, 58));
  name.SetAnchor(TextAnchor::MiddleLeft);
  name.Object().Rect().Place({0, 0.5F}, {590, 84}, {296, 36});
  Label& price = Text(line, "Price", Util::PriceText(product.localizedPrice) + " " + product.isoCurrencyCode, 44);
  price.color = InkSoft;
  price.SetAnchor(TextAnchor::MiddleLeft);
  price.Object().Rect().Place({0, 0.5F}, {590, 66}, {296, -40});
  return panel;
}

}  // namespace

PlaceholderStore::PlaceholderStore() { catalogue = &OfferOfPack; }

void PlaceholderStore::Ask(const StoreProduct& product) {
  SceneObject& sheet = SystemSheet::Open("StoreSheet");
  SceneObject& panel = BuildStorePanel(sheet, product);
  // The click handler outlives this call, so it copies the outcome and holds the sheet through a
  // `Ref` instead of the local reference.
  const auto offer = [&](Button& button, Vec2 place, Outcome end) {
    button.Object().Rect().Place({0.5F, 1}, button.Object().Rect().Size(), place);
    button.onClick.Add({this, [this, end, open = Ref<SceneObject>(sheet)] {
                          // A second tap may arrive while the sheet is already going away. Without
                          // this check, one purchase would be settled twice.
                          if (!open || open->IsDying()) return;
                          open->Destroy();
                          Settle(end);
                        }});
  };
  offer(theme::TextButton(panel, "StorePay", Tone::Green, "Buy", {920, 144}), {0, -470}, Outcome::Paid);
  offer(theme::TextButton(panel, "StorePayLater", Tone::Blue, "Buy, deliver at the next start", {920, 112}), {0, -642},
        Outcome::PaidForNextStart);
  // This button and the next share a row: each is 448 wide and 236 off the centre, which leaves a
  // gap of 24 and lines their outer edges up with the 920 of the buttons above.
  offer(theme::TextButton(panel, "StoreDecline", Tone::Red, "Let it fail", {448, 112}), {-236, -782}, Outcome::Declined);
  Button& cancel = theme::TextButton(panel, "StoreCancel", Tone::Grey, "Cancel", {448, 112});
  cancel.Object().Add<BackKey>();
  offer(cancel, {236, -782}, Outcome::Cancelled);
}

}  // namespace ludo
