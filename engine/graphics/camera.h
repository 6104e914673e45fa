#pragma once

#include <cstdint>
#include <string>

#include "engine/graphics/draw_list.h"
#include "engine/math/rect.h"
#include "engine/math/world_ray.h"
#include "engine/scene/layers.h"

namespace game {

class Camera;

/// A component beside a camera that takes part in its rendering, while it is enabled.
class ICameraHooks {
 public:
  /// Before the camera clears. It may give the camera another target.
  virtual void OnBeforeRender(Camera&) {}
  /// After the scene, with the camera's target, view and depth buffer. Image effects come later.
  virtual void OnAfterRender(Camera&) {}

 protected:
  ~ICameraHooks() = default;
};

/// A component beside a camera that changes its finished picture, while it is enabled. Several work one after another,
/// in the order of the components.
class IImageEffect {
 public:
  /// Has to cover all of the destination, usually with `Graphics::Blit`.
  virtual void OnImageFinished(RenderTarget& source, RenderTarget& destination) = 0;

 protected:
  ~IImageEffect() = default;
};

/// Draws the scene as seen along its object's forward axis, in every frame while it is enabled.
class Camera final : public SceneComponent {
 public:
  enum class Clears { Color, Depth, Nothing };
  friend constexpr const char* EnumNames(Clears) { return "Color Depth Nothing"; }

  /// The first enabled camera whose object has the tag "MainCamera", or none.
  static Ref<Camera> Main();

  void Describe(Fields& fields) override;

  /// From the bottom edge to the top edge, in degrees. A target that is narrower than `leastAspect` shows as much from
  /// left to right as one of that shape would, and more above and below.
  float FieldOfView() const { return fieldOfView_; }
  void SetFieldOfView(float degrees) { fieldOfView_ = degrees; }
  /// Half the height that it sees without perspective, or 0 for a camera with perspective.
  float OrthographicSize() const { return orthographicSize_; }
  void SetOrthographicSize(float size) { orthographicSize_ = size; }
  float NearClip() const { return nearClip_; }
  float FarClip() const { return farClip_; }
  void SetClipDistances(float nearClip, float farClip);

  /// Cameras with a higher depth draw later.
  float Depth() const { return depth_; }
  void SetDepth(float depth) { depth_ = depth; }
  void SetClears(Clears clears) { clears_ = clears; }
  Color Background() const { return background_; }
  void SetBackground(Color color) { background_ = color; }
  LayerMask Layers() const { return layers_; }
  void SetLayers(LayerMask layers) { layers_ = layers; }

  /// None is the screen.
  const Ref<RenderTarget>& GetTarget() const { return target_; }
  void SetTarget(Ref<RenderTarget> target) { target_ = std::move(target); }
  /// The part of its view that fills the target, from 0 to 1 along both axes. It lets a large picture be drawn in
  /// pieces.
  void SetPart(const Rect& part) { part_ = part; }
  /// A material that it draws everything with, or none.
  const Ref<Material>& Replacement() const { return replacement_; }
  void SetReplacement(Ref<Material> material) { replacement_ = std::move(material); }
  /// If not empty, it draws only the passes of that name, as for a shadow map.
  const std::string& OnlyPass() const { return onlyPass_; }
  void SetOnlyPass(std::string name) { onlyPass_ = std::move(name); }

  /// Of its target.
  PixelSize GetPixelSize() const;
  /// Of its whole view.
  float Aspect() const;
  /// Half the width and the height of what it sees at that distance.
  Vector2 HalfSizeAt(float distance) const;
  Matrix4 ViewMatrix() const;
  Matrix4 ProjectionMatrix() const;

  // Viewport points go from (0, 0) at the bottom left to (1, 1), and screen points are in its target's pixels. In both,
  // z is the distance along its forward axis.

  Vector3 WorldToViewportPoint(Vector3 world) const;
  Vector3 ViewportToWorldPoint(Vector3 viewport) const;
  Vector3 ScreenToWorldPoint(Vector3 screen) const;
  /// With `scaleForCamera`, screen points are in the screen's pixels even if the main camera draws into a smaller
  /// target. That throws if there is no main camera.
  Vector3 WorldToScreenPoint(Vector3 world, bool scaleForCamera = false) const;
  /// The ray starts at the near clip distance.
  WorldRay ScreenPointToRay(Vector2 screen, bool scaleForCamera = false) const;

  /// Draws now, even if it is disabled, with all canvases up to date. The target and the view of `Graphics` stay.
  void Render();

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  /// The next enabled component of its object with that interface, from an index on, which it moves past that one.
  template <class Interface>
  Interface* FindNext(size_t* index) const;
  void CallHooks(void (ICameraHooks::*hook)(Camera&), std::string_view name);
  void DrawScene(Graphics& graphics, RenderTarget& target);
  void DrawWithEffects(Graphics& graphics, RenderTarget& destination);

  float fieldOfView_ = 60;
  float leastAspect_ = 0;
  float orthographicSize_ = 0;
  float nearClip_ = 0.3f;
  float farClip_ = 1000;
  float depth_ = 0;
  Clears clears_ = Clears::Color;
  Color background_{0, 0, 0, 1};
  LayerMask layers_;
  Ref<RenderTarget> target_;
  Rect part_{0, 0, 1, 1};
  Ref<Material> replacement_;
  std::string onlyPass_;
  DrawList list_;
  bool isRendering_ = false;
};

}  // namespace game
