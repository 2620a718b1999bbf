#pragma once

namespace ludo {

// From now on each line of the log begins with the date and time in UTC: for programs that run for long.
void ShowTimeInLog();

}  // namespace ludo
