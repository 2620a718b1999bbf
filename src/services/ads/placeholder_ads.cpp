/*
 * Draws placeholder ads from the game's own interface pieces. Play opens a sheet, builds the
 * picture, counter and buttons on it, and leaves the rest to the countdown component, which
 * reports to Finish through onClosed whether the ad ran its full time. The banner takes a separate
 * path: BannerChanged discards the old strip and, if a banner should be seen, builds a new one
 * from the current settings.
 */
#include "services/ads/placeholder_ads.h"

#include <cmath>

#include "core/theme/theme.h"
#include "core/ui/back_key.h"
#include "core/ui/system_sheet.h"
#include "platform/loop/time.h"
#include "platform/object/build.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

// Counts a full-screen placeholder down, and closes it.
class PlaceholderAdCountdown : public Component {
 public:
  bool isRewarded = false;
  Callback<void(bool wasWatchedToTheEnd)> onClosed;
  Ref<SceneObject> rays, running, collect;
  Ref<Label> seconds;
  Ref<Slider> progress;

  // Runs the first update at once, so the pieces and isRewarded must be set before this is called.
  void OnCreate() override { OnUpdate(); }

  void OnUpdate() override {
    const double passed = Time::UnscaledNow() - startedAt;
    rays->SetLocalRotation(static_cast<float>(passed) * -14);
    progress->SetValue(static_cast<float>(passed / PlaceholderAds::CountdownSeconds));
    // Rounded up, so the counter starts at 5, shows 1 with 0.8 seconds left and reaches 0 just as
    // the collect button replaces it.
    seconds->SetText(std::to_string(static_cast<int>(std::ceil(PlaceholderAds::CountdownSeconds - passed))));
    running->SetActive(!IsOver());
    collect->SetActive(IsOver());
    if (IsOver() && !isRewarded) Close();
  }

  // Both buttons lead here too: the cross pressed after 3 seconds passes false, a press after 5 or
  // more passes true.
  void Close() {
    Object().Destroy();
    std::exchange(onClosed, nullptr)(IsOver());
  }

 private:
  bool IsOver() const { return Time::UnscaledNow() - startedAt >= PlaceholderAds::CountdownSeconds; }

  double startedAt = Time::UnscaledNow();
};

Image& PlainFill(SceneObject& parent, Color color) {
  Image& fill = theme::Fill(parent, "Fill").Add<Image>();
  fill.SetSprite(Image::Plain());
  fill.color = color;
  return fill;
}

void BuildPlaceholderAd(SceneObject& sheet, PlaceholderAdCountdown& ad) {
  using namespace theme;
  const auto at = [](auto& piece, float y) -> auto& {
    piece.Object().Rect().SetAnchoredPosition({0, y});
    return piece;
  };
  PlainFill(sheet, Color::Hex(0x14182E));
  at(Picture(sheet, "Glow", "ui/glow_tint", {1300, 1300}), 240).color = Color::Hex(0x7A4BE0, 0.55F);
  Image& rays = at(Picture(sheet, "Rays", "ui/rays_tint", {1000, 1000}), 240);
  rays.color = colors::White.WithAlpha(0.16F);
  ad.rays = rays.Object();
  at(Picture(sheet, "Icon", "ui/video_ad", {300, 300}), 240).preserveAspect = true;
  at(Heading(sheet, "Title", "Your ad here", 88), -90);
  Label& note = at(Text(sheet, "Note", "A placeholder: no advertiser is connected.", 40), -200);
  note.Object().Rect().SetSize({940, 70});
  note.color = Color::Hex(0xB9C2E8);

  // Seconds, bar and hint share this parent, so OnUpdate hides all three with one switch when the
  // collect button appears in their place.
  ad.running = Fill(sheet, "Running");
  ad.seconds = at(Heading(*ad.running, "Seconds", "", 96), -380);
  ad.progress = at(Progress(*ad.running, "Progress", Tone::Gold, {640, 44}), -490);
  Label& hint =
      at(Text(*ad.running, "Hint", ad.isRewarded ? "Watch to the end to earn your reward" : "The game goes on in a moment"), -570);
  hint.Object().Rect().SetSize({940, 70});
  hint.color = colors::White;
  Button& collect = at(TextButton(sheet, "CollectAdReward", Tone::Green, "Collect reward", {620, 140}), -440);
  collect.onClick.Add({&ad, &PlaceholderAdCountdown::Close});
  collect.Object().Add<BackKey>();
  ad.collect = collect.Object();

  SceneObject& safe = Fill(sheet, "Safe");
  safe.Add<SafeArea>();
  Button& close = RoundButton(safe, "CloseAd", Tone::Grey, "close", 96);
  close.Object().Rect().Place({1, 1}, {96, 96}, {-40, -40});
  close.onClick.Add({&ad, &PlaceholderAdCountdown::Close});
}

void BuildPlaceholderBanner(SceneObject& strip, Color background) {
  using namespace theme;
  PlainFill(strip, background);
  SceneObject& row = Row(strip, "Row", {1000, 100}, 28).Object();
  Picture(row, "Icon", "ui/video_ad", {88, 88}).preserveAspect = true;
  Heading(row, "Title", "Your ad here", 44).Object().Rect().SetSize({380, 80});
  Label& note = Text(row, "Note", "placeholder banner", 32);
  note.Object().Rect().SetSize({300, 80});
  note.color = Color::Hex(0xB9C2E8);
}

// The point of the screen, from 0 to 1, at which a banner hangs.
Vec2 AnchorOfBanner(EBannerArea area) {
  // Indexed by the value of EBannerArea, so the order must follow the enum: three at the top, then
  // centre, left and right, then three at the bottom. A y of 1 is the top edge.
  constexpr Vec2 anchors[] = {{0, 1}, {0.5F, 1}, {1, 1}, {0.5F, 0.5F}, {0, 0.5F}, {1, 0.5F}, {0, 0}, {0.5F, 0}, {1, 0}};
  return anchors[static_cast<size_t>(area)];
}

}  // namespace

void PlaceholderAds::Play(AdKind kind) {
  SceneObject& sheet = SystemSheet::Open("PlaceholderAd");
  Build([&] {
    sheet.Add<PlaceholderAdCountdown>([&](PlaceholderAdCountdown& ad) {
      // Set before the building starts, because the hint's wording depends on it.
      ad.isRewarded = kind == AdKind::Rewarded;
      ad.onClosed = {this, [this](bool wasWatchedToTheEnd) { Finish(wasWatchedToTheEnd); }};
      BuildPlaceholderAd(sheet, ad);
    });
  });
}

void PlaceholderAds::BannerChanged() {
  if (bannerCanvas) std::exchange(bannerCanvas, nullptr)->Destroy();
  if (!IsBannerSeen()) return;
  Canvas& canvas = Canvas::New(Scenes::Kept(), "PlaceholderBanner");
  canvas.sortingLayer = SortingLayer::Highlight_UI;
  canvas.sortingOrder = SystemSheet::SortingOrder - 1;
  bannerCanvas = canvas.Object();
  SceneObject& safe = theme::Fill(canvas.Object(), "Safe");
  safe.Add<SafeArea>();

  // Turns density-independent units into canvas units by way of pixels: at a density of 3 and 1.5
  // pixels per canvas unit, a height of 50 becomes 100.
  const float unit = ScreenDensity() / Canvas::PixelsPerUnit();
  const Vec2 anchor = AnchorOfBanner(banner->Area.value_or(EBannerArea::TopLeft));
  // A free position counts downwards from the top left corner, while canvas y grows upwards, hence
  // the minus: with a unit of 2, (10, 20) becomes (20, -40). A named area needs no offset.
  const Vec2 offset = banner->Area ? Vec2{} : banner->Position.value_or(Vec2{}) * Vec2{unit, -unit};
  SceneObject& strip = theme::Box(safe, "Banner");
  strip.Rect().Place(anchor, Vec2{banner->Width.value_or(0), BannerLayout("").height} * unit, offset);
  // Without a set width the strip has just been placed with width 0; anchors at both sides stretch
  // it across its parent.
  if (!banner->Width) strip.Rect().SetAnchors({0, anchor.y}, {1, anchor.y});
  BuildPlaceholderBanner(strip, banner->BackgroundColor.value_or(Color::Hex(0x14182E)));
}

}  // namespace ludo
