#include "client/battle/scene/render_scale.h"

#include <vector>

#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/raw_image.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

constexpr float BEHIND_ALL_SCENES = -100;

}  // namespace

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

void GameRenderTexture::OnLateFrame() { Show(gameCamera_ ? gameCamera_->GetTarget().Get() : nullptr); }

void GameRenderTexture::Show(RenderTarget* picture) {
  image_->SetEnabled(picture != nullptr);
  image_->SetTexture(picture);
  ownCamera_->SetEnabled(picture != nullptr);
}

void GameRenderTexture::OnTransitionStateChanged(OpenState state) {
  if (state != OpenState::Closing) return;
  if (gameCamera_) KeepLastPicture();
  SetEnabled(false);
  for (SceneObject* other : std::vector(Owner().Parent()->Children())) {
    if (other == &Owner()) continue;
    other->SetActive(false);
    other->Destroy();
  }
}

void GameRenderTexture::KeepLastPicture() {
  lastPicture_ = CreateAsset<RenderTarget>();
  lastPicture_->Configure({{CurrentScreen().Size()}, true});
  gameCamera_->SetTarget(lastPicture_.get());
  gameCamera_->Render();
  Show(lastPicture_.get());
  ownCamera_->SetDepth(BEHIND_ALL_SCENES);
}

}  // namespace game
