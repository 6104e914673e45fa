#include "client/menus/unused/open_url.h"

#include "client/platform/current_device.h"
#include "engine/assets/codecs.h"

namespace game {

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

}  // namespace game
