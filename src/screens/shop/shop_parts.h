#pragma once

#include <string>

#include "core/theme/theme.h"
#include "data/records/rewards.h"

namespace ludo {

enum class Rarity;

// What the shop's screens share.
namespace shop {

// "RRGGBBAA", for the markup of texts.
std::string HexText(Color color);
Color RarityColor(Rarity rarity);
// A chest's price in gems, or "Free".
std::string PriceOf(const ChestData& chest);
// Where a chest comes from: "From" and the name of the player's last city.
std::string OriginOfChests();

// Slowly turning rays over a soft light, to stand behind a treasure. `offset` is the position of its middle, counted from the middle of the
// parent's upper edge.
SceneObject& Halo(SceneObject& parent, float size, Color color, Vec2 offset);

}  // namespace shop

}  // namespace ludo
