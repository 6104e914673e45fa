#pragma once

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"

namespace game {

/// Ends its entity as soon as nothing on it is at work any more.
class CleanupComponent final : public ComponentOf<CleanupComponent, core::CleanupComponent>, public IRecordable {
 public:
  void Update() override;
};

}  // namespace game
