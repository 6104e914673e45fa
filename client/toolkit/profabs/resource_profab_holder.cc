/*
 * Being enabled logs the owner's name at once and requests the template by its ID. The template's
 * own name is known only when that load finishes, so it comes in a second log.
 */
#include "client/toolkit/profabs/resource_profab_holder.h"

#include "base/log.h"
#include "client/content/resource_manager_service.h"
#include "engine/assets/codecs.h"

namespace game {

void ResourceProfabHolder::Describe(Fields& fields) { fields.Add("profabID", profabID_); }

void ResourceProfabHolder::OnEnabled() {
  Log::Error("[ResourceProfabHolder] The resources version is deprecated. {}", Owner().Name());
  const auto request = Services::Get<ResourceManagerService>().LoadAsset<SceneObject>(profabID_);
  request->Finished(this, [](const Ref<SceneObject>& loaded) {
    Log::Error("[ResourceProfabHolder] Convert to a normal ProfabHolder. Template-name: {}", loaded->Name());
  });
}

}  // namespace game
