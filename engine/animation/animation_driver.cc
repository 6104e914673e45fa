#include "engine/animation/animation_driver.h"

#include <utility>

#include "engine/app/app.h"

namespace game {

/// The drivers of one `App`, in the order in which they were enabled.
class AnimationDriver::List final : public Object {
 public:
  List() { App::Current().Animating.Subscribe<&List::AnimateAll>(this); }

  void Add(AnimationDriver* driver) { drivers_.emplace_back(driver); }

 private:
  void AnimateAll() {
    for (size_t i = 0; i < drivers_.size(); ++i) {  // the list may grow
      if (i + 1 < drivers_.size()) drivers_[i + 1].Prefetch();
      AnimationDriver* driver = drivers_[i].Get();
      if (driver && driver->IsActiveAndEnabled()) Guard(driver, "animating", [driver] { driver->Animate(); });
    }
    std::erase_if(drivers_, [](const Ref<AnimationDriver>& driver) {
      if (driver) driver->isListed_ = driver->IsActiveAndEnabled();
      return !driver || !driver->isListed_;
    });
  }

  std::vector<Ref<AnimationDriver>> drivers_;
};

void AnimationDriver::OnEnabled() {
  if (!std::exchange(isListed_, true)) App::Current().Global<List>().Add(this);
}

}  // namespace game
