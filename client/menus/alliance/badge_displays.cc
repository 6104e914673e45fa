#include "client/menus/alliance/badge_displays.h"

#include <algorithm>

#include "client/content/resource_manager_service.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"

namespace game {

void BadgeCloth::Describe(Fields& fields) {
  fields.Add("badge", Badge);
  fields.Add("color", Tint);
}

void AllianceBadgeListEntryDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("target", target_);
  fields.Add("cloth", cloth_);
  fields.Add("clothColors", clothColors_);
  fields.Add("otherClothColor", otherClothColor_);
}

void AllianceBadgeListEntryDisplay::OnDataChanged() {
  Owner().SetActive(data_ != nullptr);
  target_->SetEnabled(false);
  if (!data_) return;
  if (cloth_) {
    const auto found = std::ranges::find(clothColors_, data_->id(), &BadgeCloth::Badge);
    cloth_->SetColor(found != clothColors_.end() ? found->Tint : otherClothColor_);
  }
  Services::Get<ResourceManagerService>()
      .LoadAsset<Sprite>(data_->sicon())
      ->Finished(this, [this, badge = data_](const Ref<Sprite>& sprite) {
        if (badge != data_) return;
        target_->SetSprite(sprite);
        target_->SetEnabled(static_cast<bool>(sprite));
      });
}

void AllianceBadgeDisplay::OnDataChanged() {
  if (data_ && data_->size() == 0) return;  // it is gone, and its record empty
  GetComponent<AllianceBadgeListEntryDisplay>()->SetData(
      data_ ? Services::Get<AllianceService>().GetBadgeById(data_->badge()) : nullptr);
}

}  // namespace game
