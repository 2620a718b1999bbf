#pragma once

#include <memory>
#include <string>

#include "platform/draw/sprite.h"

namespace ludo {

class PlayerPanelBase;
struct SkinData;
enum class EPlayerType;

// What the match display and the chat read of a seat.
class IPlayerInfoProvider {
 public:
  virtual ~IPlayerInfoProvider() = default;
  virtual bool GetIsInitialized() = 0;
  virtual bool GetIsOwner() = 0;
  virtual bool GetIsRerollEnabled() = 0;
  virtual bool GetIsAvatarEmbedded() = 0;
  virtual bool GetIsHomeOpen() = 0;
  virtual std::string GetAvatarUrl() = 0;
  virtual std::string GetPlayerName() = 0;
  virtual EPlayerType GetPlayerType() = 0;
  virtual Color GetPlayerColor() = 0;
  virtual SpritePtr GetColoredAvatarFrame() = 0;
  virtual SpritePtr GetColoredDiceChooseBackground() = 0;
  virtual int GetPlayerBoardPartIndex() = 0;
  virtual int GetActorNumber() = 0;
  virtual int GetSlotIndex() = 0;
  virtual int GetPlayerActionNumber() = 0;
  virtual int GetPlayerDiceRollNumber() = 0;
  virtual int GetPlace() = 0;
  virtual int GetGoldenDiceRollsCount() = 0;
  virtual int GetGoldenDiceRollsInTurnCount() = 0;
  virtual int GetRerollPrice() = 0;
  virtual std::shared_ptr<SkinData> GetPlayerDiceSkin() = 0;
  // Length of the turn timer in seconds.
  virtual float GetPlayerTurnTime() = 0;
};

// A seat that has a panel in the match display, and that the user can mute. It lasts as long as the scene.
class IShownSeat : public IPlayerInfoProvider {
 public:
  virtual const std::string& GetUserId() = 0;
  virtual bool GetIsLeft() = 0;
  virtual bool GetIsMuted() = 0;
  virtual void Mute() = 0;
  virtual void Unmute() = 0;
  // Gives the seat its panel. From then on, the seat answers the panel's buttons.
  virtual void SetPlayerPanel(PlayerPanelBase& panel) = 0;
};

}  // namespace ludo
