/*
 * Feeds textures to shaders through the global shader values, with keywords that tell shaders
 * whether a texture can be read. One component renders and blurs a reflection, one draws a depth
 * pass ahead of its camera's own drawing, and one fills in for a missing frosted glass texture.
 * The keywords are global state, so they are switched off again when their component is destroyed
 * or disabled.
 */
#include "client/battle/unused/shader_textures.h"

#include "client/battle/effects/material_uniforms.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/graphic.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"

namespace game {

namespace {

constexpr PropertyId DEPTH_KEYWORD = "_DEPTH_RT";

}  // namespace

void PlanarReflectionController::Describe(Fields& fields) {
  fields.Add("blurDirection", blurDirection_);
  fields.Add("blurAmount", blurAmount_);
  fields.Add("blurShader", blurShader_);
  fields.Add("renderTextureHandler", renderTextureHandler_.Wanted);
}

void PlanarReflectionController::OnStart() {
  DrawIntoGlobalTexture(*GetCamera(), renderTextureHandler_.RT(), {}, "_PlanarReflection", GlobalShaderKeyword);
}

// The keyword changes along with the object, so that shaders don't go on sampling a reflection
// that is no longer drawn.
void PlanarReflectionController::SetActive(bool activate) {
  Graphics::Current().Globals().SetKeyword(GlobalShaderKeyword, activate);
  Owner().SetActive(activate);
}

void PlanarReflectionController::OnImageFinished(RenderTarget& source, RenderTarget& destination) {
  // Without a shader the image is still copied, since the destination would otherwise get nothing.
  if (!blurShader_) return Graphics::Current().Blit(&source, &destination);
  if (!blurMaterial_) blurMaterial_ = Material::Create(blurShader_);
  blurMaterial_->Values().SetFloat(MaterialUniforms::BlurAmount, blurAmount_);
  // The enum's value is the pass index, Vertical 0 and Horizontal 1, so its order must match the
  // passes in the shader.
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
  // Configured before each render, so that the texture follows the camera's current pixel size.
  depth_->Configure({{camera.GetPixelSize(), TextureSpec::Format::Depth}});

  Graphics& graphics = Graphics::Current();
  graphics.Globals().SetKeyword(DEPTH_KEYWORD, false);  // nothing may read the texture while it is drawn
  graphics.SetTarget(depth_.get());
  graphics.Clear(std::nullopt);
  list_.Begin(camera);
  for (Drawable* drawable : Rendering::Current().Drawables()) {
    // The same layer filter as the camera's keeps objects that it doesn't show out of the depth.
    if (camera.Layers().Contains(drawable->Owner().Layer())) drawable->AddDrawCalls(list_);
  }
  graphics.SetView(camera.ViewMatrix(), camera.ProjectionMatrix());
  list_.Draw(graphics);

  // The depth pass has changed the current target, so the camera's own is put back before it
  // draws. The keyword returns only once the texture is bound.
  graphics.SetTarget(camera.GetTarget().Get());
  graphics.Globals().SetTexture(DEPTH_TEXTURE, depth_.get());
  graphics.Globals().SetKeyword(DEPTH_KEYWORD, true);
}

void FrostedGlassReplacementTexture::Describe(Fields& fields) {
  fields.Add("replacementTexture", replacementTexture_);
  fields.Add("applyRule", applyRule_);
}

void FrostedGlassReplacementTexture::OnFrame() {
  // A texture that is already set globally wins. In `ChildrenOnly` mode this component doesn't set
  // the global one, so the children are gone through again each frame while it is missing.
  if (!Graphics::Current().Globals().GetTexture(MaterialUniforms::FrostedGlassTexture)) SetTexture(replacementTexture_);
}

void FrostedGlassReplacementTexture::SetTexture(const Ref<Texture>& texture) {
  if (applyRule_ == ApplyRule::Globally) {
    return Graphics::Current().Globals().SetTexture(MaterialUniforms::FrostedGlassTexture, texture);
  }
  for (const Ref<Graphic>& graphic : GetComponentsInChildren<Graphic>(Inactive::Include)) {
    const Material& material = graphic->GetMaterial();
    // Graphics that already have the clone are passed over, so a repeated call only picks up new
    // ones. All share one clone, copied from the first graphic whose material has the property,
    // which leaves the original material unchanged.
    if (&material == materialClone_.get() || !material.HasProperty(MaterialUniforms::FrostedGlassTexture)) continue;
    if (!materialClone_) materialClone_ = material.Copy();
    graphic->SetSharedMaterial(materialClone_.get());
  }
  if (materialClone_) materialClone_->Values().SetTexture(MaterialUniforms::FrostedGlassTexture, texture);
}

}  // namespace game
