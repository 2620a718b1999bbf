#pragma once

#include <algorithm>
#include <vector>

#include "platform/object/build.h"

namespace ludo {

enum class BoardBonusType;
enum class EObjectiveType;
enum class RewardType;

// --- an item on its tile ---

struct BoardRewardItemEffectColorData {
  ludo::RewardType RewardType{};
  Color StartColor, EndColor, GlowColor;
};

struct LBGameBoardItemEffectColorData {
  EObjectiveType ObjectiveType{};
  Color StartColor, EndColor, GlowColor;
};

// --- its burst when a token takes it ---

struct ItemExplosionColors {
  Color StartColor, EndColor, DotFlashColor, StarsColor, BigStarColor;
};

struct BoardRewardItemExplosionColorData : ItemExplosionColors {
  ludo::RewardType RewardType{};
};

struct BoardBonusItemExplosionColorData : ItemExplosionColors {
  ludo::BoardBonusType BoardBonusType{};
};

struct LBGameBoardItemExplosionColorData : ItemExplosionColors {
  EObjectiveType ObjectiveType{};
};

// --- the label that says what it brought ---

struct BoardRewardItemMultiplierColorData {
  int Multiplier = 1;
  Color TextColor, TextOutlineColor, BackGlowColor;
};
using LBGameBoardItenMultiplierColorData = BoardRewardItemMultiplierColorData;

// The first record with this key. Null when there is none, because other devices may send kinds of items that a table lacks.
template <class Record, class Key>
const Record* FindRecord(const std::vector<Record>& table, Key Record::*key, Key value) {
  const auto found = std::ranges::find(table, value, key);
  return found == table.end() ? nullptr : &*found;
}

// --- effects that are nothing but particles ---

using EffectTemplate = Template<SceneObject>;

struct BoardBonusItemEffectPair {
  ludo::BoardBonusType BoardBonusType{};
  EffectTemplate Effect;
};

// The effect of a bonus; empty when none is listed.
inline EffectTemplate EffectOf(const std::vector<BoardBonusItemEffectPair>& effects, BoardBonusType type) {
  const auto* pair = FindRecord(effects, &BoardBonusItemEffectPair::BoardBonusType, type);
  return pair ? pair->Effect : EffectTemplate();
}

// The effect whose index is the value of this reward or objective type; empty when the list is too short.
template <class Type>
EffectTemplate EffectAt(const std::vector<EffectTemplate>& effects, Type type) {
  const auto index = static_cast<size_t>(type);
  return index < effects.size() ? effects[index] : EffectTemplate();
}

}  // namespace ludo
