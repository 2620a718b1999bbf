#pragma once

#include <string>

#include "core/theme/theme.h"
#include "data/records/rewards.h"

namespace ludo {

// What the shop's screens share.
namespace shop {

// "RRGGBBAA", for the markup of texts.
std::string HexText(Color color);
Color RarityColor(Rarity rarity);
// A chest's price in gems, or "Free".
std::string PriceOf(const ChestData& chest);
// "From" and the player's last city.
std::string OriginOfChests();

// Lets a label read colour tags.
Label& WithMarkup(Label& label);
// Slowly turning rays over a soft light, to stand behind a treasure, with its middle so far from that of the parent's upper edge.
SceneObject& Halo(SceneObject& parent, float size, Color color, Vec2 offset);
// A picture that is fitted into a square, whatever is shown in it later.
Image& Icon(SceneObject& parent, std::string name, std::string_view sprite, float size);

// Hangs a widget from the middle of its parent's upper edge; `offset.y` goes down.
template <class T>
T& Hang(T& widget, Vec2 size, Vec2 offset) {
  if constexpr (std::is_same_v<T, SceneObject>)
    widget.Rect().Place({0.5F, 1}, size, {offset.x, -offset.y});
  else
    Hang(widget.Object(), size, offset);
  return widget;
}

}  // namespace shop

}  // namespace ludo
