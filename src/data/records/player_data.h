#pragma once

#include "data/records/data.h"
#include "platform/base/math.h"

namespace ludo {

struct SkinData;
enum class EPlayerType;

// Who sits at a seat. The configuration also lists names and faces for bots in this form.
struct PlayerData : Data {
  LUDO_RECORD(PlayerData)
  EPlayerType playerType{};
  std::string playerName, avatarUrl;
  bool isAvatarEmbedded = false;

  void Init(EPlayerType type, const std::string& name, const std::string& url, bool isEmbedded);
  void ChangePlayerType(EPlayerType type) { playerType = type; }
};

// A seat of a match that is set up on this device, as the rules sandbox does.
struct LudoPlayerData : PlayerData {
  LUDO_RECORD(LudoPlayerData)
  Color color = colors::Black.WithAlpha(0);
  std::shared_ptr<SkinData> tokenSkin, diceSkin;
  std::string playerId;
  int actorNumber = -1, slotIndex = -1;

  using PlayerData::Init;
  void Init(EPlayerType type, const std::string& name, const std::string& url, bool isEmbedded, Color seatColor,
            std::shared_ptr<SkinData> token, std::shared_ptr<SkinData> dice, const std::string& playerPublicId, int actor, int slot);
  void SetColor(Color seatColor) { color = seatColor; }
};

// The seat of the person who uses this device.
struct LudoUserPlayerData : LudoPlayerData {
  LUDO_RECORD(LudoUserPlayerData)
  void Init(const std::string& name, const std::string& url, bool isEmbedded, Color seatColor, std::shared_ptr<SkinData> token,
            std::shared_ptr<SkinData> dice, const std::string& playerPublicId, int actor, int slot);
};

}  // namespace ludo
