/*
 * Builds the panel that the race dialogs share and recolours it for a race theme. Build creates
 * the widgets with pictures of one race as a first look and returns references to them, and Dress
 * later replaces whatever depends on the theme. Dress reads those references without checking
 * them, so it needs a frame that came from Build.
 */
#include "lobby/race/race_frame.h"

#include "core/localisation/localize.h"
#include "core/theme/lights.h"
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "platform/ui/mask.h"

namespace ludo {

namespace {

void AddRibbon(RaceFrame& frame) {
  SceneObject& ribbon = theme::Box(*frame.panel, "Ribbon");
  // Hangs from the panel's top edge and rises 66 above it, so it must be a child of the panel and
  // not of the masked inside.
  ribbon.Rect().Place({0.5F, 1}, {800, 140}, {0, 66});
  frame.eventRibbonMid = theme::Picture(ribbon, "Middle", "race/drone_race_ribbon_mid");
  frame.eventRibbonMid->Object().Rect().Stretch({126, 126, 0, 0});
  frame.eventRibbonLeft = theme::Picture(ribbon, "Left", "race/drone_race_ribbon");
  frame.eventRibbonLeft->Object().Rect().SetAnchoredPosition({-335, 0});
  frame.eventRibbonRight = theme::Picture(ribbon, "Right", "race/drone_race_ribbon");
  frame.eventRibbonRight->Object().Rect().SetAnchoredPosition({335, 0});
  // The right end is the left one mirrored, which is why Dress gives both the same sprite.
  frame.eventRibbonRight->Object().SetLocalScale({-1, 1});
  frame.title = theme::Shrinking(theme::Heading(ribbon, "Title", "", 56), 34);
  frame.title->Object().Rect().Stretch({96, 96, 6, 36});
}

}  // namespace

RaceFrame RaceFrame::Build(SceneObject& dialog, float height) {
  RaceFrame frame;
  frame.container = theme::Fill(dialog, "Container");
  theme::Darken(*frame.container);
  SceneObject& panel = theme::Box(*frame.container, "Panel", {1000, height});
  panel.Rect().SetAnchoredPosition({0, -20});
  panel.Add<PopIn>();
  frame.panel = panel;
  theme::Shadow(panel);
  theme::Backing(panel, "ui/panel");

  SceneObject& inside = theme::Box(panel, "Inside");
  inside.Rect().Stretch({20, 20, 20, 26});
  // Clips the ground, the gradient and the scenery to round corners, so that they don't stick out
  // of the panel's border.
  inside.Add<Mask>().cornerRadius = 36;
  frame.eventBg = theme::Paint(theme::Fill(inside, "Ground"));
  frame.gradient = theme::Backing(inside, "race/fade_tint");
  frame.scenery = theme::Picture(inside, "Scenery", "race/drone_race_scenery");
  // The panel is 1000 wide and the inside is inset by 20 on both sides, so 960 fills it exactly.
  // Adjust this when either number changes.
  frame.scenery->Object().Rect().Place({0.5F, 1}, {960, SceneryHeight});

  SceneObject& emblem = theme::Box(frame.scenery->Object(), "Emblem");
  emblem.Rect().SetAnchoredPosition({0, -14});
  lights::Glow(emblem, colors::White.WithAlpha(0.5F), {380, 380});
  frame.bannerImg = theme::Icon(emblem, "Banner", "race/drone_race", 220);
  theme::Animate(frame.bannerImg->Object(), "race/item_bob");

  AddRibbon(frame);
  frame.closeButton = theme::CloseButton(panel);
  // Found by its type and not by its name, so a further image in the close button could be picked
  // up instead.
  frame.closeIcon = frame.closeButton->Object().GetInChildren<Image>();
  return frame;
}

// Const because the references stay the same, though the widgets behind them change. It can be
// called again for another theme, as each call overwrites the same set of properties.
void RaceFrame::Dress(const RaceTheme& look) const {
  title->SetText(Localize::GetText(std::string(look.titleKey)));
  title->SetOutlineColor(look.titleOutline);
  eventBg->color = look.eventBg;
  gradient->color = look.gradient;
  scenery->SetSprite(look.Scenery());
  bannerImg->SetSprite(look.Item());
  eventRibbonLeft->SetSprite(look.Ribbon());
  eventRibbonRight->SetSprite(look.Ribbon());
  eventRibbonMid->SetSprite(look.RibbonMid());
  closeIcon->SetSprite(look.CloseIcon());
}

}  // namespace ludo
