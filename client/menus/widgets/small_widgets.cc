#include "client/menus/widgets/small_widgets.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log.h"
#include "client/platform/current_device.h"
#include "client/platform/platform_names.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

/// Empty if there is no such tip.
std::string GetTipTerm(int tipNumber) {
  const std::string term = fmt::format("Tips/tip_generic_{0}", tipNumber);
  return App::Current().GetTranslations().Translate(term) ? term : "";
}

struct PlatformHiding {
  bool Override = false;
};

}  // namespace

void TipDisplay::Describe(Fields& fields) {
  fields.Add("target", target_);
  fields.Add("DisplayNextTip", &TipDisplay::DisplayNextTip);
}

void TipDisplay::DisplayNextTip() {
  const int number = DeviceSettings().GetInt(TIP_COUNTER_KEY);
  const std::string term = GetTipTerm(number);
  DeviceSettings().SetInt(TIP_COUNTER_KEY, term.empty() ? 0 : number + 1);
  (target_ ? target_ : GetComponent<DynamicLocalize>())->SetTerm(term.empty() ? GetTipTerm(0) : term);
}

void OpenUrl::Describe(Fields& fields) {
  fields.Add("Type", type_);
  fields.Add("Url", url_);
  fields.Add("DoOpenUrl", &OpenUrl::DoOpenUrl);
}

void OpenUrl::DoOpenUrl() { CurrentDevice().System().OpenLink(url_); }

void OpenUrl::OnStart() {
  if (type_ == OpenUrlType::OnStart) DoOpenUrl();
}

void OpenUrl::OnDestroyed() {
  if (type_ == OpenUrlType::OnDestroy) DoOpenUrl();
}

void LinkIsActive::Describe(Fields& fields) { fields.Add("target", target_); }

void LinkIsActive::UpdateTarget() {
  if (target_) target_->SetActive(Owner().IsActiveSelf());
}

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

void PlaySoundEffectOnStart::OnCreated() {
  Log::Warning("[EffectPlayer] {} is still trying to use EffectPlayer class", Owner().Name());
}

}  // namespace game
