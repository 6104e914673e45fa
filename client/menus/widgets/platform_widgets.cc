#include "client/menus/widgets/platform_widgets.h"

#include <algorithm>

#include "client/platform/current_device.h"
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

}  // namespace game
