#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

namespace ludo {

// The seeds of random stories: a few in an ordinary run. For a longer search: LUDO_STORIES=500 LUDO_FIRST_STORY=1000.
inline auto StorySeeds(int usualCount = 4) {
  const auto number = [](const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; };
  const int first = number("LUDO_FIRST_STORY", 1);
  return testing::Range(first, first + number("LUDO_STORIES", usualCount));
}

}  // namespace ludo
