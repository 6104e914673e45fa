#include "client/menus/campaign/map_land.h"

#include "base/scope_exit.h"
#include "client/menus/campaign/scene_photograph.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/core/clock.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"

namespace game {

namespace {

/// The last picture, because players often leave a map and come back to it.
struct LastLand {
  std::string Scene;
  int Conquered = -1;
  Vector2 Size{0};
  std::shared_ptr<RenderTarget> Picture;
};

bool IsSameColor(const Color& a, const Color& b) {
  return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 0.02f;
}

}  // namespace

void ConqueredLand::Describe(Fields& fields) {
  fields.Add("sieges", sieges_);
  fields.Add("army", army_);
  fields.Add("camps", camps_);
}

void ConqueredLand::Show(int conquered) {
  for (size_t i = 0; i < sieges_.size(); ++i) {
    if (static_cast<int>(i) >= conquered) continue;
    for (const Ref<ModelRenderer>& model : sieges_[i]->GetComponentsInChildren<ModelRenderer>(Inactive::Include)) {
      if (IsSameColor(model->TeamColor(), ENEMY_COLOR)) model->SetTeamColor(OWN_COLOR);
    }
  }
  const auto next = static_cast<size_t>(conquered);
  army_->SetActive(next < camps_.size());
  if (army_->IsActiveSelf()) army_->SetParent(camps_[next].Get());
}

Routine MapLand::TakePictureAhead(std::string map, float scale) {
  const std::shared_ptr<const AssetRequest> load = App::Current().GetAssets().Packaged().LoadAsync(map);
  while (!load->IsDone) co_await NextFrame();
  const Ref<SceneObject> root = load->Result.As<SceneObject>();
  const Ref<MapLand> land = root ? root->GetComponentInChildren<MapLand>(Inactive::Include) : nullptr;
  if (!land) co_return;
  const Ref<SceneObject> scene = Instantiate(*land->scene_);
  const ScopeExit remove([scene] {
    if (scene) scene->Destroy();
  });
  scene->SetActive(false);
  co_await NextFrame();
  scene->SetActive(true);
  if (const auto conquered = scene->GetComponent<ConqueredLand>()) conquered->Show(0);
  PhotographScene(*scene, PixelSize(1));  // paints the ground, which takes as long as the rest
  co_await NextFrame();
  const Vector2 size = root->GetComponent<RectTransform>()->SizeDelta() * scale;
  App::Current().Global<LastLand>() = {land->scene_->Name(), 0, size, PhotographScene(*scene, PixelSize(size))};
}

void MapLand::Describe(Fields& fields) {
  fields.Add("scene", scene_);
  fields.Add("later", later_);
}

void MapLand::TakePictureFor(RawImage& image, int conquered) {
  LastLand& last = App::Current().Global<LastLand>();
  const Vector2 size = GetRectTransform(image).Size() * FindCanvas(*this)->ScaleFactor();
  if (!last.Picture || last.Scene != scene_->Name() || last.Conquered != conquered || last.Size != size) {
    if (!instance_) instance_ = Instantiate(*scene_);
    instance_->SetActive(true);
    if (const auto land = instance_->GetComponent<ConqueredLand>()) land->Show(conquered);
    last = {scene_->Name(), conquered, size, PhotographScene(*instance_, GetRectTransform(image))};
    instance_->SetActive(false);
  }
  pictures_.push_back(last.Picture);
  image.SetTexture(last.Picture.get());
}

Routine MapLand::Change(int conquered) {
  TakePictureFor(*later_, conquered);
  const Ref<CanvasGroup> group = later_->GetComponent<CanvasGroup>();
  for (float alpha = 0; alpha < 1; alpha += Time().DeltaTime() / FADE_DURATION) {
    group->SetAlpha(alpha);
    co_await NextFrame();
  }
  group->SetAlpha(1);
}

void MapLand::Finish() {
  if (instance_) instance_->Destroy();
  instance_ = nullptr;
}

}  // namespace game
