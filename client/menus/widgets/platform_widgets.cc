#include "client/menus/widgets/platform_widgets.h"

#include <algorithm>

#include "client/platform/current_device.h"
#include "client/platform/platform_names.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

struct PlatformHiding {
  bool Override = false;
};

}  // namespace

bool& HideOnPlatform::Override() { return App::Current().Global<PlatformHiding>().Override; }

void HideOnPlatform::Describe(Fields& fields) { fields.Add("platforms", platforms_); }

void HideOnPlatform::OnEnabled() {
  if (!Override() && std::ranges::count(platforms_, CurrentDevice().Facts().Platform) > 0) Owner().SetActive(false);
}

void SetSameDeviceFamilyLocalizeVars::Describe(Fields& fields) {
  fields.Add("deviceFamilyProfabHolder", deviceFamilyProfabHolder_);
  fields.Add("platformNames", platformNames_);
}

void SetSameDeviceFamilyLocalizeVars::OnStart() {
  deviceFamilyProfabHolder_->Get<TextProfabSetting>("label")->SetText(platformNames_->GetDeviceFamilyTerm().Key, false);
}

}  // namespace game
