#include "client/toolkit/resources/resource_image_display.h"

#include <utility>

#include "client/content/resource_manager_service.h"
#include "client/toolkit/effects/menu_transition_controller.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"

namespace game {

void ResourceImageDisplay::Describe(Fields& fields) { fields.Add("DisplayData", &ResourceImageDisplay::DisplayData); }

void ResourceImageDisplay::DisplayData(std::string resourceID) {
  loading_.Stop();
  pendingID_ = std::move(resourceID);
  if (!pendingID_.empty() && Owner().IsActive()) loading_ = Start(LoadSprite());
}

// Routines don't run on an inactive object, so a sprite that was asked for then is loaded now.
void ResourceImageDisplay::OnEnabled() { DisplayData(pendingID_); }

Routine ResourceImageDisplay::LoadSprite() {
  // One in each frame while its screen is being prepared. Later, a gap would be seen.
  const auto transition = GetComponentInParents<MenuTransitionController>();
  const auto request =
      Services::Get<ResourceManagerService>().LoadAsset<Sprite>(pendingID_, transition && transition->IsPreparing());
  while (!request->IsFinished()) co_await NextFrame();
  pendingID_.clear();
  GetComponent<Image>()->SetSprite(request->GetAsset());
}

}  // namespace game
