#include "client/battle/effects/post/helper_cameras.h"

#include "client/battle/effects/material_uniforms.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "engine/graphics/screen.h"

namespace game {

namespace {

constexpr PropertyId DISTORT_KEYWORD = "_DISTORT_RT";
constexpr PropertyId DEPTH_KEYWORD = "_DEPTH_RT";
/// Red and green of a half mean no push.
constexpr Color NO_DISTORTION = {0.5f, 0.5f, 0, 0};

void DrawIntoGlobalTexture(Camera& camera, RenderTarget* target, Color background, PropertyId name,
                           PropertyId keyword) {
  camera.SetTarget(target);
  camera.SetClears(Camera::Clears::Color);
  camera.SetBackground(background);
  Graphics::Current().Globals().SetTexture(name, target);
  Graphics::Current().Globals().SetKeyword(keyword, target != nullptr);
}

}  // namespace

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

void PlanarReflectionController::Describe(Fields& fields) {
  fields.Add("blurDirection", blurDirection_);
  fields.Add("blurAmount", blurAmount_);
  fields.Add("blurShader", blurShader_);
  fields.Add("renderTextureHandler", renderTextureHandler_.Wanted);
}

void PlanarReflectionController::OnStart() {
  DrawIntoGlobalTexture(*GetCamera(), renderTextureHandler_.RT(), {}, "_PlanarReflection", GlobalShaderKeyword);
}

void PlanarReflectionController::SetActive(bool activate) {
  Graphics::Current().Globals().SetKeyword(GlobalShaderKeyword, activate);
  Owner().SetActive(activate);
}

void PlanarReflectionController::OnImageFinished(RenderTarget& source, RenderTarget& destination) {
  if (!blurShader_) return Graphics::Current().Blit(&source, &destination);
  if (!blurMaterial_) blurMaterial_ = Material::Create(blurShader_);
  blurMaterial_->Values().SetFloat(MaterialUniforms::BlurAmount, blurAmount_);
  Graphics::Current().Blit(&source, &destination, blurMaterial_.get(), static_cast<int>(blurDirection_));
}

void PlanarReflectionController::OnDestroyed() {
  Graphics::Current().Globals().SetKeyword(GlobalShaderKeyword, false);
  renderTextureHandler_.Clear();
}

void RenderDepthBuffer::OnEnabled() { Graphics::Current().Globals().SetKeyword(DEPTH_KEYWORD, true); }

void RenderDepthBuffer::OnDisabled() {
  Graphics::Current().Globals().SetKeyword(DEPTH_KEYWORD, false);
  depth_.reset();
}

void RenderDepthBuffer::OnBeforeRender(Camera& camera) {
  constexpr PropertyId DEPTH_TEXTURE = "_CameraDepthTexture";
  if (!depth_) depth_ = CreateAsset<RenderTarget>();
  depth_->Configure({{camera.GetPixelSize(), TextureSpec::Format::Depth}});

  Graphics& graphics = Graphics::Current();
  graphics.Globals().SetKeyword(DEPTH_KEYWORD, false);  // nothing may read the texture while it is drawn
  graphics.SetTarget(depth_.get());
  graphics.Clear(std::nullopt);
  list_.Begin(camera);
  for (Drawable* drawable : Rendering::Current().Drawables()) {
    if (camera.Layers().Contains(drawable->Owner().Layer())) drawable->AddDrawCalls(list_);
  }
  graphics.SetView(camera.ViewMatrix(), camera.ProjectionMatrix());
  list_.Draw(graphics);

  graphics.SetTarget(camera.GetTarget().Get());
  graphics.Globals().SetTexture(DEPTH_TEXTURE, depth_.get());
  graphics.Globals().SetKeyword(DEPTH_KEYWORD, true);
}

}  // namespace game
