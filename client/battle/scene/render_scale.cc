#include "client/battle/scene/render_scale.h"

#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/raw_image.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"

namespace game {

void GameCameraRenderTextureHandler::Describe(Fields& fields) { fields.Add("gameCamera", gameCamera_); }

void GameCameraRenderTextureHandler::OnFrame() {
  ApplyDebugOverrides();
  if (curRenderScaling_.x >= 1 && curRenderScaling_.y >= 1 && curAntiAlias_ <= 1) return ReleaseTexture();

  // In every frame, because a window can be resized. The same spec again costs nothing.
  const PixelSize size = glm::max(PixelSize(Vector2(CurrentScreen().Size()) * curRenderScaling_), 1);
  if (!renderTexture_) renderTexture_ = CreateAsset<RenderTarget>();
  renderTexture_->Configure({.Texture = {.Size = size}, .HasDepth = true, .Samples = curAntiAlias_});
  gameCamera_->SetTarget(renderTexture_.get());
}

void GameCameraRenderTextureHandler::ApplyDebugOverrides() {
  const DebugScreenRender& wanted = App::Current().Global<DebugScreenRender>();
  if (wanted.Scaling == -1 && wanted.AntiAliasing == -1) return;
  if (!Services::Get<PlayerDataService>().IsDebugUser()) return;
  if (wanted.Scaling != -1) curRenderScaling_ = Vector2(wanted.Scaling);
  if (wanted.AntiAliasing != -1) curAntiAlias_ = wanted.AntiAliasing;
}

void GameCameraRenderTextureHandler::ReleaseTexture() {
  if (renderTexture_ && gameCamera_) gameCamera_->SetTarget(nullptr);
  renderTexture_.reset();
}

void GameRenderTexture::Describe(Fields& fields) {
  fields.Add("image", image_);
  fields.Add("ownCamera", ownCamera_);
}

void GameRenderTexture::OnStart() { gameCamera_ = Camera::Main(); }

void GameRenderTexture::OnLateFrame() {
  RenderTarget* target = gameCamera_ ? gameCamera_->GetTarget().Get() : nullptr;
  image_->SetEnabled(target != nullptr);
  image_->SetTexture(target);
  ownCamera_->SetEnabled(target != nullptr);
}

}  // namespace game
