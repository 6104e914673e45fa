/*
 * Keeps the list of toggles that have joined, and lets a toggle ask who else is on or switch the
 * rest off through their own SetOn.
 */
#include "engine/widgets/toggle_group.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "engine/widgets/toggle.h"

namespace game {

void ToggleGroup::Describe(Fields& fields) { fields.Add("allowSwitchOff", allowsSwitchOff_); }

Toggle* ToggleGroup::FindToggleThatIsOn(const Toggle* except) const {
  for (const Ref<Toggle>& toggle : toggles_) {
    if (toggle && toggle->IsOn() && toggle.Get() != except) return toggle.Get();
  }
  return nullptr;
}

void ToggleGroup::Add(Toggle* toggle) {
  // Empty references are dropped and a listed toggle isn't added twice, so SetOn can call this
  // each time.
  std::erase_if(toggles_, [](const Ref<Toggle>& member) { return !member; });
  if (std::ranges::find(toggles_, toggle, &Ref<Toggle>::Get) == toggles_.end()) toggles_.emplace_back(toggle);
}

void ToggleGroup::Remove(const Toggle* toggle) {
  std::erase_if(toggles_, [&](const Ref<Toggle>& member) { return member.Get() == toggle; });
}

void ToggleGroup::SwitchOffOthers(const Toggle& chosen) {
  // Handlers may change the group, or choose another toggle.
  for (const Ref<Toggle>& toggle : std::vector(toggles_)) {
    // Asked again before each toggle: once a handler has switched the chosen one off, the rest
    // stay as they are.
    if (!toggle || toggle.Get() == &chosen || !chosen.IsOn()) continue;
    Guard(toggle.Get(), "switching off", [&] { toggle->SetOn(false); });
  }
}

}  // namespace game
