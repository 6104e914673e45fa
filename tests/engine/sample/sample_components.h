// The little code that the sample scene needs.
#pragma once

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/graphics/camera.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/instantiate.h"
#include "tests/engine/sample/silent_unit.h"

namespace game {

/// Makes a copy of an effect again and again.
class Repeater final : public SceneComponent {
 public:
  void Describe(Fields& fields) override {
    fields.Add("effect", effect_);
    fields.Add("interval", interval_);
  }

 private:
  void OnStart() override { Start(Repeat()); }
  Routine Repeat() {
    while (true) {
      Instantiate(*effect_, &Owner());
      co_await Seconds(interval_);
    }
  }

  Ref<SceneObject> effect_;
  float interval_ = 1;
};

class FaceCamera final : public SceneComponent {
  void OnLateFrame() override { GetTransform().SetRotation(Camera::Main()->GetTransform().Rotation()); }
};

/// Photographs a model once, and shows the picture in the image beside it.
class ModelPortrait final : public SceneComponent {
 public:
  void Describe(Fields& fields) override {
    fields.Add("model", model_);
    fields.Add("focus", focus_);
    fields.Add("height", height_);
  }

 private:
  void OnStart() override {
    const Ref<SceneObject> stage = SceneObject::Create("Stage");
    stage->SetLayer(PORTRAIT_LAYER);
    stage->GetTransform().SetEulerAngles({0, 135, 0});
    const Ref<ModelRenderer> renderer = stage->AddComponent<ModelRenderer>();
    renderer->SetCastsShadow(false);
    renderer->SetDetail(Detail::Fine);
    renderer->SetModel(model_);

    const Owned<RenderTarget> film = CreateAsset<RenderTarget>();
    film->Configure({{{156, 184}}, true, 4});
    const Ref<Camera> camera = SceneObject::Create("Camera", stage.Get())->AddComponent<Camera>();
    camera->GetTransform().SetLocalPosition({-3.5f, focus_ + 1.2f, 9});
    camera->GetTransform().LookAt({0, focus_, 0});
    camera->SetOrthographicSize(height_ / 2);
    camera->SetLayers(LayerMask::Only(PORTRAIT_LAYER));
    camera->SetBackground({});
    camera->SetTarget(film.get());
    camera->Render();

    portrait_ = Sprite::Create(Graphics::Current().ReadPixels(*film), {.PixelsPerUnit = 2});
    GetComponent<Image>()->SetSprite(portrait_.get());
    stage->DestroyImmediate();
  }

  Ref<Model> model_;
  float focus_ = 1.5f;  // metres above its feet
  float height_ = 1.9f;
  Owned<Sprite> portrait_;
};

inline void SetUpSample(AppOptions& options) {
  options.Classes.Register<FaceCamera>();
  options.Classes.Register<ModelPortrait>();
  options.Classes.Register<Repeater>();
  SilentUnit::Register(options);
  options.Scenes = {"sample.yaml"};
}

}  // namespace game
