#include "client/toolkit/unused/resource_image_profab_setting.h"

#include "client/content/resource_manager_service.h"
#include "engine/assets/codecs.h"

namespace game {

void ResourceImageProfabSetting::Describe(Fields& fields) {
  ProfabSettingBase::Describe(fields);
  fields.Add("imageComponent", imageComponent_);
  fields.Add("loadAsync", loadAsync_);
}

void ResourceImageProfabSetting::CancelIfLoading() {
  loading_.Stop();
  pending_.reset();
}

void ResourceImageProfabSetting::OnEnabled() {
  ProfabSettingBase::OnEnabled();
  StartPendingLoad();
}

void ResourceImageProfabSetting::Apply(const client::ResourceImageProfabSettingData& data) {
  CancelIfLoading();
  if (data.simage().empty()) return GetImage().SetSprite(nullptr);
  pending_ = data;
  StartPendingLoad();
}

void ResourceImageProfabSetting::StartPendingLoad() {
  if (pending_ && Owner().IsActive() && !loading_.IsRunning()) loading_ = Start(Load());
}

Routine ResourceImageProfabSetting::Load() {
  const auto request = Services::Get<ResourceManagerService>().LoadAsset<Sprite>(pending_->simage(), loadAsync_);
  while (!request->IsFinished()) co_await NextFrame();
  GetImage().SetSprite(request->GetAsset());
  if (pending_->ssetnativesize()) GetImage().SetNativeSize();
  pending_.reset();
}

}  // namespace game
