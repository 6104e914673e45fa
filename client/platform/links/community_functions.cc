#include "client/platform/links/community_functions.h"

#include "client/content/resource_manager_service.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/platform/links/link_opener.h"

namespace game {

void CommunityFunctions::Describe(Fields& fields) {
  fields.Add("facebookLinks", facebookLinks_);
  fields.Add("RatePressed", &CommunityFunctions::RatePressed);
  fields.Add("LikePressed", &CommunityFunctions::LikePressed);
  fields.Add("InvitePressed", &CommunityFunctions::InvitePressed);
}

void CommunityFunctions::RatePressed() {
  CurrentDevice().System().OpenLink(
      ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>()->GetAppStoreUrl());
}

void CommunityFunctions::LikePressed() { LinkOpener::TryOpenLink(facebookLinks_->Links()); }

void CommunityFunctions::InvitePressed() {
  const Translations& texts = App::Current().GetTranslations();
  CurrentDevice().System().Share(texts.Translate("invite_optional_title").value_or(""),
                                 texts.Translate("invite_message").value_or(""));
}

}  // namespace game
