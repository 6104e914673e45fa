#include "client/menus/alliance/badge_displays.h"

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
}

void AllianceBadgeListEntryDisplay::OnDataChanged() {
  Owner().SetActive(data_ != nullptr);
  target_->SetEnabled(false);
  if (!data_) return;
  for (const BadgeCloth& cloth : clothColors_) {
    if (cloth_ && cloth.Badge == data_->id()) cloth_->SetColor(cloth.Tint);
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
  GetComponent<AllianceBadgeListEntryDisplay>()->SetData(
      data_ ? Services::Get<AllianceService>().GetBadgeById(data_->badge()) : nullptr);
}

}  // namespace game
