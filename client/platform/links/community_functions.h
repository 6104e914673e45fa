//     CommunityFunctions: {facebookLinks: links.yaml}     # buttons call RatePressed, LikePressed and InvitePressed
#pragma once

#include "client/platform/links/facebook_links.h"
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
  Ref<FacebookLinks> facebookLinks_;
};

}  // namespace game
