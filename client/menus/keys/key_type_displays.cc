/*
 * Presents whole types of keys: one display gives a type its icon and name, and a popup lists
 * several types with the houses that go with them. The popup's input handler stores the houses in
 * houses_, builds their icons, and leaves it to the label's post-processor to add their names to
 * the text.
 */
#include "client/menus/keys/key_type_displays.h"

#include "client/menus/keys/key_displays.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/scene/hierarchy.h"

namespace game {

void KeyTypeDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("keyIcon", keyIcon_);
  fields.Add("keyName", keyName_);
}

void KeyTypeDisplay::OnDataChanged() {
  keyIcon_->SetSprite(styles_->GetIcon(data_));
  // A type without a picture shows only its name. The sprite is set first because the enabled
  // state is read back from it.
  keyIcon_->SetEnabled(static_cast<bool>(keyIcon_->GetSprite()));
  keyName_->SetTerm(KeyStyle::GetName(data_).Key);
}

void KeyInfoPopup::Describe(Fields& fields) {
  fields.Add("houseStyles", houseStyles_);
  fields.Add("housesContainer", housesContainer_);
  fields.Add("houseTemplate", houseTemplate_);
  fields.Add("keyHousesLabel", keyHousesLabel_);
  fields.Add("keyHousesPve", keyHousesPve_);
  fields.Add("keyHousesPvp", keyHousesPvp_);
  fields.Add("keyCollectionDisplay", keyCollectionDisplay_);
}

void KeyInfoPopup::OnCreated() {
  keyHousesLabel_->AddPostProcessor(
      this, [this](const std::string& text) { return AppendHouses(text); }, true);
}

std::string KeyInfoPopup::AppendHouses(const std::string& text) const {
  std::string result = text;
  // With houses A and B, "Units of" becomes "Units of A, B"; with none the text stays as it is.
  // Each house needs an entry in houseStyles_, and a name without a translation appears as its
  // key.
  for (const core::House house : houses_) {
    const std::string& name = houseStyles_->GetEntry(house)->HouseNameTerm.Key;
    result += (house == houses_.front() ? " " : ", ") + App::Current().GetTranslations().Translate(name).value_or(name);
  }
  return result;
}

void KeyInfoPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  const bool pvp = eventData->Get(KEY_INFO_PVP_KEY);
  houses_ = houseStyles_->GetHouses(pvp);
  // Icons of an earlier input are removed, or they would stand beside the new ones.
  DestroyChildrenImmediate(*housesContainer_);
  for (const core::House house : houses_) {
    const Ref<SceneObject> icon = AddHouseIcon(*houseTemplate_, *housesContainer_, *houseStyles_->GetEntry(house));
    if (const Ref<Tooltip> tooltip = icon->GetComponentInChildren<Tooltip>()) {
      tooltip->InputBlocked = true;
      tooltip->SetRaycastTarget(false);
    }
  }
  keyHousesLabel_->SetTerm((pvp ? keyHousesPvp_ : keyHousesPve_).Key);
  // Comes after houses_ is filled, since the post-processor reads that list.
  keyHousesLabel_->Localize();
  if (const List<core::KeyType> types = eventData->Get(KEY_INFO_DATA_KEY)) keyCollectionDisplay_->SetData(types);
}

}  // namespace game
