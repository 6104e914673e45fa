#include "client/battle/effects/post/helper_cameras.h"

#include "client/battle/effects/material_uniforms.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "engine/graphics/screen.h"

namespace game {

namespace {

constexpr PropertyId DISTORT_KEYWORD = "_DISTORT_RT";
/// Red and green of a half mean no push.
constexpr Color NO_DISTORTION = {0.5f, 0.5f, 0, 0};

}  // namespace

void DrawIntoGlobalTexture(Camera& camera, RenderTarget* target, Color background, PropertyId name,
                           PropertyId keyword) {
  camera.SetTarget(target);
  camera.SetClears(Camera::Clears::Color);
  camera.SetBackground(background);
  Graphics::Current().Globals().SetTexture(name, target);
  Graphics::Current().Globals().SetKeyword(keyword, target != nullptr);
}

void RenderTextureHandler::Settings::Describe(Fields& fields) {
  fields.Add("resolutionType", ResolutionType);
  fields.Add("deviceScreenRatio", DeviceScreenRatio);
  fields.Add("width", Width);
  fields.Add("height", Height);
  fields.Add("depth", Depth);
}

RenderTarget* RenderTextureHandler::RT() {
  if (Wanted.Width == 0 || Wanted.Height == 0) return nullptr;

  const Vector2 screen = CurrentScreen().Size();
  Vector2 size(Wanted.Width, Wanted.Height);
  if (Wanted.ResolutionType == EResolutionType::Relative) size = glm::min(size * screen, screen);
  if (Wanted.DeviceScreenRatio) size.y = size.x * screen.y / screen.x;
  if (!renderTexture_) renderTexture_ = CreateAsset<RenderTarget>();
  renderTexture_->Configure({.Texture = {.Size = glm::max(PixelSize(size), 1)}, .HasDepth = Wanted.Depth > 0});
  return renderTexture_.get();
}

void DistortController::Describe(Fields& fields) {
  fields.Add("replacementShader", replacementShader_);
  fields.Add("renderTextureHandler", renderTextureHandler_.Wanted);
}

void DistortController::OnStart() {
  DrawIntoGlobalTexture(*GetCamera(), renderTextureHandler_.RT(), NO_DISTORTION, "_DistortMask", DISTORT_KEYWORD);
  // The mask lies over the whole picture, so it has to follow when a window gets another shape. Each call of `RT` fits
  // it to the screen.
  Rendering::Current().FrameBeginning.Subscribe(this, [this] { renderTextureHandler_.RT(); });
  if (!replacementShader_) return;
  replacement_ = Material::Create(replacementShader_);
  GetCamera()->SetReplacement(replacement_.get());
}

void DistortController::SetActive(bool activate) {
  Graphics::Current().Globals().SetKeyword(DISTORT_KEYWORD, activate);
  Owner().SetActive(activate);
}

void DistortController::OnDestroyed() {
  Graphics::Current().Globals().SetKeyword(DISTORT_KEYWORD, false);
  renderTextureHandler_.Clear();  // which also gives the camera the screen again
}

void DistortCullingMask::OnCreated() {
  if (!GetCamera()) return Owner().SetLayer(DISTORT_MASK_LAYER);
  LayerMask layers = GetCamera()->Layers();
  layers.Bits &= ~(1u << DISTORT_MASK_LAYER);
  GetCamera()->SetLayers(layers);
}

}  // namespace game
