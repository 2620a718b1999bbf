/*
 * Gives the shop's screens their common texts, colours and glow. The colours of rarities and the
 * name of the city are read from DataManager at each call, so its data must be loaded first.
 */
#include "screens/shop/shop_parts.h"

#include <cmath>
#include <cstdio>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "services/util/util.h"

namespace ludo {

namespace shop {

std::string HexText(Color color) {
  // Clamping keeps each value within two hex digits. A share of 0.5 gives 127.5, which rounds to
  // 128 and is written as 80.
  const auto byte = [](float share) { return static_cast<unsigned>(std::lround(Clamp01(share) * 255)); };
  // Eight digits and the closing zero.
  char text[9];
  std::snprintf(text, sizeof text, "%02X%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
  return text;
}

Color RarityColor(Rarity rarity) { return DataManager::Instance()->configData->rarityColorMap.Get(rarity); }

std::string PriceOf(const ChestData& chest) {
  return chest.price > 0 ? Util::NumberToFormattedTextWithSpace(chest.price) : std::string(LocalizationService::Free);
}

std::string OriginOfChests() {
  const auto& city = DataManager::Instance()->Profile().lastUnlockedRoom;
  // A player without an unlocked city gets an empty text.
  return city ? FormatText(LocalizationService::From, {city->roomDisplayName}) : "";
}

SceneObject& Halo(SceneObject& parent, float size, Color color, Vec2 offset) {
  SceneObject& halo = theme::Hang(theme::Box(parent, "Halo"), {size, size}, offset);
  // With the pivot in the centre, the offset places the middle of the halo.
  halo.Rect().SetPivot({0.5F, 0.5F});
  theme::Picture(halo, "Glow", "ui/glow_tint", {size, size}).color = color;
  theme::Picture(halo, "Rays", "ui/rays_tint", {size, size}).color = color;
  theme::Animate(halo, "shop/halo");
  return halo;
}

}  // namespace shop

}  // namespace ludo
