//     CommunityFunctions: {facebookLinks: links.yaml}     # buttons call RatePressed, LikePressed and InvitePressed
//
// It also has `unavailable`, a wired event for when the device opens nothing, as on a desktop.
#pragma once

#include "client/platform/links/facebook_links.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// What the buttons do that lead out of the game: to its page in the store, to its page on the social network, and to
/// the system's share sheet.
class CommunityFunctions final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void RatePressed();
  void LikePressed();
  void InvitePressed();

 private:
  void ReportFailure(bool hasOpened);

  Ref<FacebookLinks> facebookLinks_;
  WiredEvent<> unavailable_;
};

}  // namespace game
