#pragma once

#include "match/board/token_accent_launcher.h"
#include "match/board/token_effects.h"
#include "match/board/token_figure.h"
#include "match/board/token_holder.h"
#include "match_ui/player_info_provider.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

class LudoBoardPart;

// One token of a seat: its picture in the seat's colour, the place on which it stands, and which tokens there it covers. Its board part
// makes it, hidden in the yard; `TokenMovementController` decides where it goes and `TokenEffects` carries it there.
class Token : public BoardComponent {
 public:
  static constexpr int FrontSortingValue = 200;
  static constexpr float TargetYardScale = 1.56F;  // size of the rings around a token that can be chosen in the yard of the simple board

  // The layers from back to front: shadow, picture, and the same picture as light.
  Ref<SpriteRenderer> tokenBackground, tokenImage, tokenImageAdditive;
  Ref<SpriteRenderer> coloredPart;  // the layer that takes a plain colour
  float componentBorderOffset = 0.04F;

  int Id = 0;  // number of the token within its seat
  IPlayerInfoProvider* Player = nullptr;
  Ref<LudoBoardPart> BoardPart;
  Ref<ludo::TokenHolder> TokenHolder;  // where it stands or is going to
  Vec2 SizeWithBorders;                // the room that the token takes on a shared place
  float TokenHeight = 0;
  int GeneralOverlapIndex = 0;  // row of its seat on shared places: 1 at the back, 4 in front
  int CurrentOverlapIndex = 0;  // rank among all tokens on its place; higher ones cover lower ones

  TokenEffects& Effects() const { return *effects; }
  TokenFigure& Figure() const { return *figure; }

  Vec2 ComponentSizeCoef() const override { return {0.7F, 0.784F}; }
  void Generate(const BoardSettingsPtr& ludoBoardSettings) override;
  // Binds the token to its seat and shows it in the seat's skin. If the skin has no picture for the seat's colour, the token keeps its
  // picture.
  void InitPlayer(IPlayerInfoProvider& player, std::shared_ptr<const SkinData> tokenSkin);

  // Makes `holder` the token's place and moves the token there. The caller updates the token lists of both places. `onComplete` is called
  // once: if `time` is 0, before this function returns. A negative `time` means the time for one tile.
  void MoveToTile(ludo::TokenHolder& holder, const ludo::TokenHolder* oldHolder, float time, Callback<void()> onComplete);
  // Puts the token at this point of its place at once. With `TokenPace::Animated`, its figure slides there.
  void ChangePositonInTile(Vec2 position, TokenPace pace);
  bool IsInYard() const;
  bool IsInHome() const;
  // Lays the token on top of the other tokens on its place.
  void SetCurrentPlayingToken();

  // --- while the player may choose it ---
  void MoveToFront();
  void StartActiveAnimation(bool isSimpleBoard);
  void EndActiveAnimation();
  void SetActiveAnimationScale(float scale) { figure->ringsScale = scale; }

  void ActivateAccent(float accentStartDelay) { accentLauncher->Activate(accentStartDelay); }
  // Turns the token over, and calls back when that is done.
  void ActivateCaptureAnimation(float delay, Callback<void()> onAnimationEnd);
  void ActivateCapturedAnimation(Color shakeColor) { accentLauncher->CapturedTokenAnimation(shakeColor); }

  // --- depth ---
  int SpriteLayersCount() const { return 3; }
  void ChangeDept(int deptOffset, SortingLayer sortingLayer);
  void ResetDept() { ChangeDept(0, SortingLayer::Default); }
  int Dept() const { return dept; }

  // Stops the token's motions where they are. Their callbacks are not called.
  void StopTokenRoutines();
  void Hide();

  Vec2 GetTokenSize() const;
  Vec2 GetPositionForPointing() const override;
  // How far a point of the world lies from the figure as it was drawn last; 0 on it.
  float DistanceTo(Vec2 worldPoint) const;
  // The numbers of the seat that owns the token; 0 and -1 without a seat.
  int OwnerActorNumber() const { return Player ? Player->GetActorNumber() : 0; }
  int OwnerSlotIndex() const { return Player ? Player->GetSlotIndex() : -1; }

  void OnCreate() override;
  void InitView() override;
  void InitViewSprite() override;

 private:
  Ref<TokenEffects> effects;
  Ref<TokenFigure> figure;
  Ref<TokenAccentLauncher> accentLauncher;
  std::shared_ptr<const SkinData> skin;
  int dept = 0;
  int currentSortingOrder = 0;  // the depth to which the token returns when it is no longer in front
  bool activated = false;       // whether the token has been brought to the front
};

}  // namespace ludo
