/*
 * Keeps the outline of the placed rectangles as steps from left to right, and tries the left edge
 * of each step as the place for a new one.
 */
#include "packer.h"

#include <algorithm>
#include <climits>

std::optional<Packer::Place> Packer::Add(int width, int height) {
  int bestTop = INT_MAX, bestY = 0;
  size_t best = 0;
  for (size_t i = 0; i < skyline.size() && skyline[i].x + width <= pageSize; i++) {
    int y = 0;
    for (size_t j = i; j < skyline.size() && skyline[j].x < skyline[i].x + width; j++) y = std::max(y, skyline[j].y);
    // Only a smaller end replaces the best one, so equal ends go to the leftmost step.
    if (y + height <= pageSize && y + height < bestTop) bestTop = y + height, bestY = y, best = i;
  }
  if (bestTop == INT_MAX) return std::nullopt;

  const int x = skyline[best].x, right = x + width;
  used.width = std::max(used.width, right);
  used.height = std::max(used.height, bestTop);
  std::vector<Step> next(skyline.begin(), skyline.begin() + static_cast<ptrdiff_t>(best));
  // On an empty page of 512, a rectangle of 100 by 50 turns {0, 0, 512} into {0, 50, 100} and
  // {100, 0, 412}.
  next.push_back({x, bestTop, width});
  for (size_t i = best; i < skyline.size(); i++) {
    const int end = skyline[i].x + skyline[i].width;
    if (end > right) next.push_back({std::max(skyline[i].x, right), skyline[i].y, end - std::max(skyline[i].x, right)});
  }
  skyline = std::move(next);
  return Place{x, bestY};
}
