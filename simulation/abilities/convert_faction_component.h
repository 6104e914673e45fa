#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/match/capabilities.h"

namespace game {

/// Takes its unit to another side when its time is over: to that of the entity from which it comes, if there is one.
class ConvertFactionComponent final
    : public ComponentOf<ConvertFactionComponent, core::ConvertFactionComponent, ExpiringComponent>,
      public IFactionManagerInteractor,
      public ISourceEntityObserver {
 public:
  Fixed Duration() const override;
  void SetSourceEntity(Entity* source) override;

 private:
  void OnExpired() override;
};

}  // namespace game
