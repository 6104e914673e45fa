/*
 * Checks that a CleanupComponent stays on its entity while another component is an
 * IAtomicBehaviour, and removes itself in an update after the last of them is gone.
 */
#include "simulation/units/cleanup_component.h"

#include <gmock/gmock.h>

#include "simulation/match/recorder.h"
#include "simulation/units/unit_markers.h"
#include "tests/components.h"

namespace game {
namespace {

class Work final : public TestComponent<Work>, public IAtomicBehaviour {};

TEST(CleanupComponent, WaitsForTheLastWork) {
  RegisterTestComponent<Work>();
  Entity storm("storm");
  auto* cleanup = storm.AddComponent<CleanupComponent>();
  auto* work = storm.AddComponent<Work>();
  Recorder recorder(1);
  // Work isn't registered, so the recorder updates the cleanup alone.
  recorder.Register(cleanup);
  recorder.Update();
  EXPECT_TRUE(storm.HasComponent<CleanupComponent>());

  storm.DestroyComponent(work);
  recorder.Update();
  EXPECT_FALSE(storm.HasComponent<CleanupComponent>());
}

}  // namespace
}  // namespace game
