/*
 * Builds the objects that the presentation shows and gathers the parts of the lobby that it moves.
 * Build first takes the lobby parts, then creates the effects at the city, the name, the medal and
 * the chest, and keeps references through which the steps switch them. The name gets its text and
 * colours only later, when the carousel has reached the city.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "lobby/cities/alpha_controller.h"
#include "lobby/cities/city_ornaments.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_unlock_key_tooltip.h"
#include "lobby/cities/room_unlock_listeners.h"
#include "lobby/cities/room_unlock_tool_tip.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/navigation/navigation_bar.h"

namespace ludo {

RoomUnlockToolTip& RoomUnlockToolTip::Build(LobbyMainView& view, NavigationBar& navigationBar) {
  SceneObject& object = theme::Fill(*view.cityOverlay, "RoomUnlock");
  object.SetActive(false);
  return object.Add<RoomUnlockToolTip>([&](RoomUnlockToolTip& unlock) {
    unlock.TakeLobbyParts(view, navigationBar);
    // This is the same focus that the carousel builds its cells on, so the fireworks, the
    // explosion and the key meet the arrived city at any screen height.
    SceneObject& city = RoomSelection::BuildFocus(object, "AtCity");
    unlock.fXRoomUnlokedFireworks = ornaments::Fireworks(city, ornaments::Rounds::Endless);
    unlock.fXRoomUnlokedExplosion = ornaments::Effect(city, "explosion", {0, -20});
    unlock.keysTooltops = RoomUnlockKeyTooltip::Build(city).Object();
    unlock.BuildRoomName();

    unlock.fXTooltipShow = ornaments::Effect(object, "medal_pop");
    SceneObject& tooltip = theme::Box(object, "IconTooltip");
    SceneObject& body = theme::Box(tooltip, "Body");
    ornaments::Effect(body, "trail").SetName("Trail");
    // The steps get this listener and the animator from the object in `progressIconTooltip`, so
    // both have to sit on the outer box and not on "Body".
    tooltip.Add<RoomUnlockRoomIconTooltipAnimationListener>([&](auto& listener) { listener.icon = ornaments::Medal(body, 260); });
    theme::Animate(tooltip, "cities/tooltip");
    unlock.progressIconTooltip = tooltip;

    SceneObject& chest = theme::Box(object, "Chest");
    // Anchored to the middle of the lower edge and moved 390 units down, so the chest's origin
    // lies below that edge.
    chest.Rect().Place({0.5F, 0}, {0, 0}, {0, -390});
    SceneObject& flier = theme::Box(chest, "Body");
    lights::Rays(flier, theme::Gold.WithAlpha(0.8F), 760);
    ornaments::Effect(flier, "trail").SetName("Trail");
    // The chest that leaves the screen here looks like the one that then drops into the dialog.
    const std::string& skin = DataManager::Instance()->configData->defaultChestSkinName;
    theme::Icon(flier, "Picture", "chests/" + skin + "_closed", 420);
    theme::Animate(chest, "cities/chest");
    unlock.chestTooltip = chest;
  });
}

void RoomUnlockToolTip::TakeLobbyParts(LobbyMainView& view, NavigationBar& navigationBar) {
  constexpr Vec2 Up{0, 420}, Down{0, -640};
  lobbyMainView = view;
  roomSelection = view.roomSelection;
  // SlidePanelsOut and Restore both go through this list, so another control that should make room
  // for the city only has to be added here with its way. The start is left out, because the slide
  // records it.
  panels = {{view.topPanel, Up},
            {view.leaderBoardButton->Object(), {-420, 0}},
            {navigationBar.Object(), Down},
            {view.playButton->Object(), Down},
            {view.playToUnlockButton->Object(), Down},
            {view.friendsAndLocalButton->Object(), Down},
            {view.privateLocalButton->Object(), Down}};
  // The curve starts slowly: after 0.6 of the time it is at 0.16. The slide applies each share to
  // the way that is left, so even such small shares add up over the frames.
  uIHidingMoveCurve = AnimationCurve::Through({{0, 0}, {0.6F, 0.16F}, {1, 1}});
  findButton = view.cityInfoButton->Object();
  progressBarBounce = view.nextRoomBounce;
  progressBar = view.nextRoomBounce->Object();
  // The listener registers on its own object, so it is added to the one that holds the bar's
  // animator.
  progressBar->Add<RoomUnlockProgressBarAnimationListener>();
  progressBarText = view.roomUnlockProgressBarText->Object();
  progressBarIcon = view.nextRoomIcon->Object();
  progressBarSlider = view.roomUnlockProgressBar;
}

void RoomUnlockToolTip::BuildRoomName() {
  roomName = theme::Fill(Object(), "RoomName");
  Label& news = Localized(theme::Shrinking(theme::Heading(*roomName, "News", "", 88), 48), "newCityUnlocked");
  news.color = theme::Gold;
  news.Object().Rect().Place({0.5F, 1}, {1000, 140}, {0, 120});
  const ornaments::Ribbon ribbon = ornaments::NameRibbon(*roomName);
  ribbon.object.Rect().SetAnchors({0.5F, 0}, {0.5F, 0});
  ribbon.object.Rect().SetAnchoredPosition({0, -50});
  roomNameText = ribbon.name;
  // Tails and cloth are kept apart because CarouselArrived gives them different theme colours, the
  // passive one and the active one.
  roomNameTails = ribbon.tails;
  roomNameCloth = ribbon.cloth;
  roomName->Add<AlphaController>([&](AlphaController& fade) {
    fade.graphics = {news, ribbon.tails, ribbon.cloth, ribbon.shine, ribbon.name};
  });
  theme::Animate(*roomName, "cities/name");
}

}  // namespace ludo
