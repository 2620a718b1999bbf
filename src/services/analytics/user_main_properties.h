#pragma once

#include <string>

namespace ludo {

// Tells the outside services and the error reports who the local player is. Made anew for each report, so that it is never out of date.
struct UserMainProperties {
  std::string Id;  // the public id
  std::string Level;
  std::string Name;

  // The player of this device as the player record knows them; without a record all texts are empty.
  static UserMainProperties OfPlayer();
  // "UserMainProperties { Id = 7, Level = 3, Name = Ann }"
  std::string ToString() const { return "UserMainProperties { Id = " + Id + ", Level = " + Level + ", Name = " + Name + " }"; }
  friend bool operator==(const UserMainProperties&, const UserMainProperties&) = default;
};

}  // namespace ludo
