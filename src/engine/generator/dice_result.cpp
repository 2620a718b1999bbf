/*
 * Writes a die as text, with the name of its type.
 */
#include "engine/generator/dice_result.h"

#include "data/enums/match.h"

namespace ludo {

std::string DiceResult::ToString() const { return "DiceResult { Value = " + std::to_string(Value) + ", Type = " + EnumName(Type) + " }"; }

}  // namespace ludo
