#pragma once

#include <string>

namespace ludo {

enum class EPlayerType;

// Who sits at a seat of the board. The class `Seat` derives from it.
class Player {
 public:
  Player() = default;
  Player(EPlayerType playerType, std::string playerName, bool isOwner, std::string avatarUrl, bool isAvatarEmbedded)
      : PlayerType(playerType),
        PlayerName(std::move(playerName)),
        AvatarUrl(std::move(avatarUrl)),
        IsAvatarEmbedded(isAvatarEmbedded),
        isOwner(isOwner) {}
  virtual ~Player() = default;

  // Whether it is the local user's seat.
  virtual bool IsOwner() const { return isOwner; }
  virtual void SetIsOwner(bool isUsers) { isOwner = isUsers; }

  EPlayerType PlayerType{};
  std::string PlayerName, AvatarUrl;
  bool IsAvatarEmbedded = false;

 private:
  bool isOwner = false;
};

}  // namespace ludo
