// What the banners tell while the server looks for an opponent. menus/versus/news/ has them.
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Adds a banner about the event to the `TeaserBox` beside it, if there is one that the player can enter.
///
///     EventNews: {banner: event.yaml}
class EventNews final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;

  Ref<SceneObject> banner_;
};

/// Gives the `UnitOfferDisplay` beside it what the store offers.
class StoreNews final : public SceneComponent {
 private:
  void OnStart() override;
  void ShowOffer();
};

}  // namespace game
