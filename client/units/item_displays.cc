#include "client/units/item_displays.h"

#include "base/log.h"
#include "client/content/resource_manager_service.h"
#include "client/toolkit/resources/resource_image_display.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/units/house_displays.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void CatalystDisplay::Describe(Fields& fields) {
  BaseUnitComponentDisplay::Describe(fields);
  fields.Add("houseStyleDisplay", houseStyleDisplay_);
  fields.Add("catalystIcon", catalystIcon_);
  fields.Add("catalystName", catalystName_);
  fields.Add("SetTint", &CatalystDisplay::SetTint);
}

bool CatalystDisplay::TryDisplayData(const CatalystComponent&) {
  if (houseStyleDisplay_) houseStyleDisplay_->SetData(data_);
  return (!catalystIcon_ || ShowIcon()) && (!catalystName_ || ShowName());
}

bool CatalystDisplay::ShowIcon() {
  const std::string icon = GetIcon(data_.get());
  if (icon.empty()) {
    Log::Warning("[CatalystDisplay] wanted to display Catalyst's icon but the Catalyst didn't have one!");
    return false;
  }
  Services::Get<ResourceManagerService>().LoadAsset<Sprite>(icon)->Finished(
      this, [this, catalyst = data_](const Ref<Sprite>& sprite) {
        if (catalyst == data_) catalystIcon_->SetSprite(sprite);
      });
  return true;
}

bool CatalystDisplay::ShowName() {
  const std::string name = GetName(data_.get());
  if (name.empty()) {
    Log::Warning("[CatalystDisplay] wanted to display Catalyst's name but the Catalyst didn't have one!");
    return false;
  }
  catalystName_->SetTerm(name);
  return true;
}

void PowerDisplay::Describe(Fields& fields) {
  fields.Add("powerNameText", powerNameText_);
  fields.Add("powerDescriptionText", powerDescriptionText_);
  fields.Add("powerIconDisplay", powerIconDisplay_);
}

void PowerDisplay::DisplayData(const std::string& inName, const std::string& inDescription, const std::string& inIcon) {
  if (powerNameText_) powerNameText_->SetTerm(inName);
  if (powerDescriptionText_) powerDescriptionText_->SetTerm(inDescription);
  if (powerIconDisplay_) powerIconDisplay_->DisplayData(inIcon);
}

}  // namespace game
