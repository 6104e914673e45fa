#include "client/toolkit/profabs/profab.h"

#include "client/toolkit/profabs/profab_holder.h"
#include "engine/scene/hierarchy.h"

namespace game {
namespace {

void ApplySettingDataRecursive(const SceneObject& root, const Profab::GetData& getData, bool includeChildren) {
  for (const Ref<IProfabSetting>& setting : root.GetComponents<IProfabSetting>()) {
    if (!setting) continue;
    const std::unique_ptr<google::protobuf::Message> data = getData(setting->ID(), setting->DataType());
    data ? setting->SetData(*data) : setting->SetDefault();
  }
  if (!includeChildren) return;
  for (const Ref<SceneObject>& child : GetChildren(&root)) {
    if (child) ApplySettingDataRecursive(*child, getData, !child->GetComponent<ProfabHolder>());
  }
}

}  // namespace

std::vector<ProfabSettingReference> Profab::GetSettingReferences() const {
  std::vector<ProfabSettingReference> references;
  VisitSettings([&](const std::string& id, const Ref<IProfabSetting>& setting) {
    references.push_back({id, setting});
    return true;
  });
  return references;
}

void Profab::ApplySettingData(const GetData& getData) const { ApplySettingDataRecursive(Owner(), getData, true); }

bool Profab::VisitSettings(const SceneObject& object, const Visitor& visit) {
  for (const Ref<IProfabSetting>& setting : object.GetComponents<IProfabSetting>()) {
    if (!visit(setting->ID(), setting)) return false;
  }
  for (const SceneObject* child : object.Children()) {
    if (const Ref<ProfabHolder> holder = child->GetComponent<ProfabHolder>()) {
      for (const ProfabSettingReference& exposed : holder->GetExposedSettings()) {
        if (!visit(exposed.ID, exposed.Setting)) return false;
      }
    }
    if (!VisitSettings(*child, visit)) return false;
  }
  return true;
}

}  // namespace game
