#pragma once

#include <optional>

#include "client/toolkit/profabs/profab_setting.h"
#include "engine/canvas/image.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

/// Loads a sprite by name into an image, while its own object is active. Without data, the image has no sprite.
///
///     ResourceImageProfabSetting: {id: Icon, imageComponent: Picture, loadAsync: true}     # by default its own image
class ResourceImageProfabSetting final : public ProfabSettingBase<client::ResourceImageProfabSettingData> {
 public:
  void Describe(Fields& fields) override;

  /// Also forgets a load that waits for the object to become active.
  void CancelIfLoading();

 private:
  void OnEnabled() override;
  void Apply(const client::ResourceImageProfabSettingData& data) override;
  void ApplyDefault() override { Apply({}); }
  void StartPendingLoad();
  Routine Load();
  Image& GetImage() const { return imageComponent_ ? *imageComponent_ : *GetComponent<Image>(); }

  Ref<Image> imageComponent_;
  bool loadAsync_ = false;

  /// Kept until the sprite is shown, because deactivating the object stops the routine.
  std::optional<client::ResourceImageProfabSettingData> pending_;
  RoutineHandle loading_;
};

}  // namespace game
