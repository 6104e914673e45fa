#include "engine/graphics/camera.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <stdexcept>
#include <utility>

#include "base/scope_exit.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/rendering.h"
#include "engine/graphics/screen.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

PixelSize GetMainCameraSize() {
  const Ref<Camera> main = Camera::Main();
  if (!main) throw std::logic_error("[Camera] There is no main camera.");
  return main->GetPixelSize();
}

}  // namespace

Ref<Camera> Camera::Main() {
  for (Camera* camera : Rendering::Current().Cameras()) {
    if (camera->Owner().Tag() == "MainCamera") return camera;
  }
  return nullptr;
}

void Camera::Describe(Fields& fields) {
  fields.Add("fieldOfView", fieldOfView_);
  fields.Add("leastAspect", leastAspect_);
  fields.Add("orthographicSize", orthographicSize_);
  fields.Add("nearClip", nearClip_);
  fields.Add("farClip", farClip_);
  fields.Add("depth", depth_);
  fields.Add("clears", clears_);
  fields.Add("background", background_);
  fields.Add("layers", layers_);
  fields.Add("replacement", replacement_);
  fields.Add("onlyPass", onlyPass_);
}

void Camera::OnEnabled() { Rendering::Current().cameras_.push_back(this); }

void Camera::OnDisabled() { std::erase(Rendering::Current().cameras_, this); }

void Camera::SetClipDistances(float nearClip, float farClip) {
  nearClip_ = nearClip;
  farClip_ = farClip;
}

// Geometry.

PixelSize Camera::GetPixelSize() const { return target_ ? target_->Size() : CurrentScreen().Size(); }

float Camera::Aspect() const {
  const Vector2 size = Vector2(GetPixelSize()) / part_.Size();
  return size.x / size.y;
}

Vector2 Camera::HalfSizeAt(float distance) const {
  const float height = orthographicSize_ > 0 ? orthographicSize_ : distance * std::tan(glm::radians(fieldOfView_) / 2);
  const float aspect = Aspect();
  return Vector2(aspect, 1) * height * std::max(leastAspect_ / aspect, 1.0f);
}

Matrix4 Camera::ViewMatrix() const {
  const Transform& transform = GetTransform();
  return glm::translate(glm::mat4_cast(glm::conjugate(transform.Rotation())), -transform.Position());
}

Matrix4 Camera::ProjectionMatrix() const {
  const Vector2 half = HalfSizeAt(nearClip_);
  const Matrix4 whole = orthographicSize_ > 0
                            ? glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, nearClip_, farClip_)
                            : glm::frustumLH_NO(-half.x, half.x, -half.y, half.y, nearClip_, farClip_);
  Matrix4 enlargement(1);
  enlargement[0][0] = 1 / part_.width;
  enlargement[1][1] = 1 / part_.height;
  enlargement[3] = Vector4((1.0f - part_.Center() * 2.0f) / part_.Size(), 0, 1);
  return enlargement * whole;
}

Vector3 Camera::WorldToViewportPoint(Vector3 world) const {
  const Vector3 local = GetTransform().InverseTransformDirection(world - GetTransform().Position());
  const Vector2 half = HalfSizeAt(local.z);
  return {half.y == 0 ? Vector2(0.5f) : Vector2(local) / half * 0.5f + 0.5f, local.z};
}

Vector3 Camera::ViewportToWorldPoint(Vector3 viewport) const {
  const Vector3 local((Vector2(viewport) * 2.0f - 1.0f) * HalfSizeAt(viewport.z), viewport.z);
  return GetTransform().Position() + GetTransform().TransformDirection(local);
}

Vector3 Camera::ScreenToWorldPoint(Vector3 screen) const {
  return ViewportToWorldPoint(screen / Vector3(GetPixelSize(), 1));
}

Vector3 Camera::WorldToScreenPoint(Vector3 world, bool scaleForCamera) const {
  const Vector3 point = WorldToViewportPoint(world) * Vector3(GetPixelSize(), 1);
  return scaleForCamera ? RescalePixels(point, GetMainCameraSize(), CurrentScreen().Size()) : point;
}

WorldRay Camera::ScreenPointToRay(Vector2 screen, bool scaleForCamera) const {
  if (scaleForCamera) screen = RescalePixels({screen, 0}, CurrentScreen().Size(), GetMainCameraSize());
  const Vector2 slope = (screen / Vector2(GetPixelSize()) * 2.0f - 1.0f) * (HalfSizeAt(1) - HalfSizeAt(0));
  return {ScreenToWorldPoint({screen, nearClip_}),
          GetTransform().TransformDirection(glm::normalize(Vector3(slope, 1)))};
}

// Rendering.

template <class Interface>
Interface* Camera::FindNext(size_t* index) const {
  const std::vector<SceneComponent*>& components = Owner().Components();
  while (*index < components.size()) {
    SceneComponent* component = components[(*index)++];
    void* found = component->IsActiveAndEnabled() ? Caster::To<Interface>().Cast(component) : nullptr;
    if (found) return static_cast<Interface*>(found);
  }
  return nullptr;
}

void Camera::CallHooks(void (ICameraHooks::*hook)(Camera&), std::string_view name) {
  size_t index = 0;
  while (ICameraHooks* hooks = FindNext<ICameraHooks>(&index)) Guard(this, name, [&] { (hooks->*hook)(*this); });
}

void Camera::Render() {
  if (isRendering_) throw std::logic_error(fmt::format("[Camera] {} is rendering already.", DebugName()));
  Rendering& rendering = Rendering::Current();
  if (!rendering.isDrawingFrame_ && !rendering.currentCamera_) App::Current().LayingOut.RaiseGuarded("LayingOut");
  Graphics& graphics = Graphics::Current();
  Camera*& current = rendering.currentCamera_;
  const ScopeExit restore([&, camera = current, target = Ref(&graphics.GetTarget()), view = graphics.View(),
                           projection = graphics.Projection()] {
    isRendering_ = false;
    current = camera;
    graphics.SetTarget(target.Get());
    graphics.SetView(view, projection);
  });
  isRendering_ = true;
  current = this;
  graphics.SetTarget(target_.Get());
  CallHooks(&ICameraHooks::OnBeforeRender, "OnBeforeRender");

  RenderTarget& destination = target_ ? *target_ : graphics.ScreenTarget();
  if (size_t index = 0; FindNext<IImageEffect>(&index)) {
    DrawWithEffects(graphics, destination);
  } else {
    DrawScene(graphics, destination);
  }
}

void Camera::DrawScene(Graphics& graphics, RenderTarget& target) {
  graphics.SetTarget(&target);
  if (clears_ != Clears::Nothing) graphics.Clear(clears_ == Clears::Color ? std::optional(background_) : std::nullopt);
  list_.Begin(*this);
  const std::vector<Drawable*>& drawables = Rendering::Current().Drawables();
  const LayerMask layers{layers_.Bits & ~LayerMask::Only(HIDDEN_LAYER).Bits};
  for (size_t i = 0; i < drawables.size(); ++i) {
    if (i + 4 < drawables.size()) __builtin_prefetch(drawables[i + 4]);
    Drawable* drawable = drawables[i];
    if (layers.Contains(drawable->Owner().Layer())) Guard(drawable, "drawing", [&] { drawable->AddDrawCalls(list_); });
  }
  Rendering::Current().AddingBatches.RaiseGuarded("AddingBatches", list_);
  graphics.SetView(ViewMatrix(), ProjectionMatrix());
  list_.Draw(graphics);
  CallHooks(&ICameraHooks::OnAfterRender, "OnAfterRender");
}

void Camera::DrawWithEffects(Graphics& graphics, RenderTarget& destination) {
  RenderTarget* source = &graphics.Borrow({{destination.Size()}, true, destination.GetTargetSpec().Samples});
  const ScopeExit giveBack([&] { graphics.GiveBack(*source); });
  if (clears_ != Clears::Color) {
    graphics.SetTarget(source);
    graphics.Clear(std::nullopt);
    graphics.Blit(&destination, source);
  }
  DrawScene(graphics, *source);

  size_t index = 0;
  IImageEffect* effect = FindNext<IImageEffect>(&index);
  if (!effect) graphics.Blit(source, &destination);  // a hook has switched it off
  while (effect) {
    IImageEffect* next = FindNext<IImageEffect>(&index);
    RenderTarget* result = next ? &graphics.Borrow({{destination.Size()}}) : &destination;
    Guard(this, "OnImageFinished", [&] { effect->OnImageFinished(*source, *result); });
    if (next) graphics.GiveBack(*std::exchange(source, result));
    effect = next;
  }
}

}  // namespace game
