/*
 * After the delay, loads the listed assets strictly one after another and keeps a reference to
 * each result, which is what holds them in memory.
 */
#include "client/toolkit/resources/asset_preloader.h"

#include <memory>

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void AssetPreloader::Describe(Fields& fields) {
  fields.Add("screens", screens_);
  fields.Add("delay", delay_);
  fields.Add("assets", assets_);
}

Routine AssetPreloader::Load() {
  co_await Seconds(delay_);
  for (const std::string& name : assets_) {
    // The next request starts only when this one is done, so a slow asset delays those behind it.
    const std::shared_ptr<const AssetRequest> load = App::Current().GetAssets().Packaged().LoadAsync(name);
    while (!load->IsDone) co_await NextFrame();
    if (!load->Result) Log::Error("[AssetPreloader] There is no asset '{}'", name);
    loaded_.push_back(load->Result);
  }
}

}  // namespace game
