#pragma once

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"

namespace game {

/// Disposes its entity as soon as the entity has no IAtomicBehaviour component left.
class CleanupComponent final : public ComponentOf<CleanupComponent, core::CleanupComponent>, public IRecordable {
 public:
  void Update() override;
};

}  // namespace game
