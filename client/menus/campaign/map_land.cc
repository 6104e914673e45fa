/*
 * Turns the land of a campaign map into a still picture, a few parts per frame, and shows it in a
 * `RawImage`. `ShowPicture` and `TakePictureAhead` both go through `TakePicture`, which makes the
 * scene, lets `ConqueredLand` mark the sieges that are won, and draws it. The result is kept in
 * one app-wide `LastLand`, so a picture taken ahead by an earlier screen can be used by the map.
 * `Change` draws a second picture and fades it in over the first.
 */
#include "client/menus/campaign/map_land.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/core/clock.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/screen.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/hierarchy.h"

namespace game {

namespace {

/// The last picture, because players often leave a map and come back to it.
struct LastLand {
  std::string Scene;
  int Conquered = -1;
  Vector2 Size{0};
  std::shared_ptr<RenderTarget> Picture;
};

// Lets a second caller that wants the same picture wait for the first one rather than draw it
// again.
struct LandUnderWay {
  LastLand Wanted;
  std::weak_ptr<bool> Taker;  // expires when its picture is taken or given up
};

// Alpha is ignored. Three channels that are each 0.005 off add up to 0.015 and match; at 0.01 each
// they make 0.03 and don't.
bool IsSameColor(const Color& a, const Color& b) {
  return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 0.02f;
}

/// The parts are made for 60 frames a second. Longer frames have room for more.
int CountPartsPerFrame() {
  // At 30 frames a second this gives 2 parts, at 60 one. At 120 the division gives 0, which is
  // raised to 1. A rate of 0 or less gives 1 too.
  const int rate = CurrentScreen().TargetFrameRate();
  return rate > 0 ? std::max(60 / rate, 1) : 1;
}

/// It becomes the `LastLand`, unless that is the same.
Routine TakePicture(std::shared_ptr<PhotographedScene> scene, int conquered, Vector2 size) {
  LastLand next{scene->Template()->Name(), conquered, size, nullptr};
  const auto isWanted = [&next](const LastLand& other) {
    return other.Scene == next.Scene && other.Conquered == next.Conquered && other.Size == next.Size;
  };
  // The screen before may be at it already, and stays until this one is ready.
  LandUnderWay& underWay = App::Current().Global<LandUnderWay>();
  while (isWanted(underWay.Wanted) && !underWay.Taker.expired()) co_await NextFrame();
  // Whoever was waited for may have finished this very picture.
  const LastLand& last = App::Current().Global<LastLand>();
  if (last.Picture && isWanted(last)) co_return;
  // Lives as long as this routine. When the routine ends or is destroyed, the weak pointer expires
  // and those who wait go on.
  const auto taker = std::make_shared<bool>();
  underWay = {next, taker};

  const int partsPerFrame = CountPartsPerFrame();
  int parts = 0;
  // A scene that was made for an earlier picture has no parts left, and goes straight on to
  // drawing.
  while (scene->MakeNextPart()) {
    if (++parts % partsPerFrame == 0) co_await NextFrame();
  }
  // Only after all parts are made, because `MakeNextPart` switches parts on and could bring back
  // an army that `Show` has hidden.
  if (const auto land = scene->Root()->GetComponent<ConqueredLand>()) land->Show(conquered);
  next.Picture = CreateAsset<RenderTarget>();
  next.Picture->Configure({.Texture = {.Size = glm::max(PixelSize(size), PixelSize(1))}});
  while (Graphics::Current().IsDrawing() && scene->DrawNextPart(*next.Picture)) {
    if (++parts % partsPerFrame == 0) co_await NextFrame();
  }
  // Stored only at the end, so nobody finds a half-drawn picture here.
  App::Current().Global<LastLand>() = std::move(next);
}

}  // namespace

void ConqueredLand::Describe(Fields& fields) {
  fields.Add("sieges", sieges_);
  fields.Add("army", army_);
  fields.Add("camps", camps_);
}

void ConqueredLand::Show(int conquered) {
  for (size_t i = 0; i < sieges_.size(); ++i) {
    // With 2 sieges won, those at 0 and 1 change colour. With -1 none does.
    if (static_cast<int>(i) >= conquered) continue;
    for (const Ref<ModelRenderer>& model : sieges_[i]->GetComponentsInChildren<ModelRenderer>(Inactive::Include)) {
      if (IsSameColor(model->TeamColor(), ENEMY_COLOR)) model->SetTeamColor(OWN_COLOR);
    }
  }
  // -1 wraps to the largest value and so fails the comparison, as does the count once every siege
  // is won: the army is hidden, and `camps_` is not read past its end.
  const auto next = static_cast<size_t>(conquered);
  army_->SetActive(next < camps_.size());
  if (army_->IsActiveSelf()) army_->SetParent(camps_[next].Get());
}

Routine MapLand::TakePictureAhead(std::string map, int conquered, float scale) {
  const std::shared_ptr<const AssetRequest> load = App::Current().GetAssets().Packaged().LoadAsync(map);
  while (!load->IsDone) co_await NextFrame();
  const Ref<SceneObject> root = load->Result.As<SceneObject>();
  const Ref<MapLand> land = root ? root->GetComponentInChildren<MapLand>(Inactive::Include) : nullptr;
  if (!land) co_return;
  // `TakePicture` compares sizes exactly, so this one has to equal what `ShowPicture` works out
  // later. A root of 1920 by 1080 at a scale of 0.5 asks for 960 by 540.
  Routine picture = TakePicture(std::make_shared<PhotographedScene>(land->scene_), conquered,
                                root->GetComponent<RectTransform>()->SizeDelta() * scale);
  co_await picture;
}

void MapLand::Describe(Fields& fields) {
  fields.Add("scene", scene_);
  fields.Add("later", later_);
}

Routine MapLand::ShowPicture(Ref<RawImage> image, int conquered) {
  if (!instance_) instance_ = std::make_shared<PhotographedScene>(scene_);
  const Vector2 size = GetRectTransform(*image).Size() * FindCanvas(*this)->ScaleFactor();
  // A reference to the global, so after `TakePicture` it stands for the new picture.
  const LastLand& last = App::Current().Global<LastLand>();
  const auto showLast = [&] {
    // The image gets a bare pointer. Without this share the texture would go as soon as `LastLand`
    // is replaced, while it is still on screen.
    pictures_.push_back(last.Picture);
    image->SetTexture(last.Picture.get());
  };
  // After the window has changed, the former picture does until one of the right size is there.
  const bool isThere = last.Picture && last.Scene == scene_->Name() && last.Conquered == conquered;
  if (isThere) showLast();
  image->SetEnabled(isThere);  // without a picture it would be white
  Routine picture = TakePicture(instance_, conquered, size);
  co_await picture;
  showLast();
  image->SetEnabled(true);
}

// Waits for the first picture, because both are drawn from the same `instance_`, which counts its
// finished rows.
Routine MapLand::Change(int conquered) {
  while (showing_.IsRunning()) co_await NextFrame();
  Routine picture = ShowPicture(later_, conquered);
  co_await picture;
  const Ref<CanvasGroup> group = later_->GetComponent<CanvasGroup>();
  for (float alpha = 0; alpha < 1; alpha += Time().DeltaTime() / FADE_DURATION) {
    group->SetAlpha(alpha);
    co_await NextFrame();
  }
  // The loop ends before it ever sets 1.
  group->SetAlpha(1);
}

}  // namespace game
