#pragma once

namespace ludo {

// Whether it is a mark that sits on another letter, an accent by itself, or a pictogram: Unicode's categories Mn, Sk and So.
bool IsMarkOrSymbol(char32_t character);

}  // namespace ludo
