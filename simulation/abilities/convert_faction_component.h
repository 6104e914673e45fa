#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/match/capabilities.h"

namespace game {

/// When it expires, moves its unit to another faction: that of the source entity if there is one, otherwise the stored
/// one.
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
