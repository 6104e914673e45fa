/*
 * Waits until the owner has no atomic behaviour left, then records its disposal for the current
 * time.
 */
#include "simulation/units/cleanup_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {

void CleanupComponent::Update() {
  if (HasAtomicBehaviour(Owner())) return;
  Recorder()->Record(Recorder()->CurrentTime(), [entity = Owner()] { entity->Dispose(); });
}

}  // namespace game
