#include "client/menus/widgets/tip_display.h"

#include <fmt/format.h>

#include "client/platform/current_device.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

/// Empty if there is no such tip.
std::string GetTipTerm(int tipNumber) {
  const std::string term = fmt::format("Tips/tip_generic_{0}", tipNumber);
  return App::Current().GetTranslations().Translate(term) ? term : "";
}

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

}  // namespace game
