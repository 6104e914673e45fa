/*
 * Stores the latest components of one entity and drives the interpolators that show them.
 * `SetToGameItem` takes in an observed record, stores its components, and then unsettles or
 * creates the interpolators concerned. `Update` follows with the view's time and calls those that
 * aren't settled, until the record expires and they are told so. Interpolators can be added or
 * disposed while the list is being walked, so the walks go through `Visit`, which finds the place
 * again after each call.
 */
#include "client/battle/view/game_view_item.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/interpolator_types.h"
#include "engine/core/clock.h"
#include "engine/core/guard.h"
#include "simulation/abilities/capabilities.h"

namespace game {

GameViewItem::GameViewItem(std::string id, GameView& view)
    : ID(std::move(id)), TimeCreated(Time().RealTime()), view_(view) {}

// Can't be compared with `TimeCreated`, which runs on another clock. Empty before the first record
// and as long as the entity has no end time.
std::optional<float> GameViewItem::TimeRemoved() const {
  if (!gameItem_ || !gameItem_->EndTime) return std::nullopt;
  return static_cast<float>(*gameItem_->EndTime);
}

bool GameViewItem::Initialized() const {
  return std::ranges::all_of(interpolators_, [](const Shown& shown) { return shown.Interpolator->Initialized(); });
}

// Hands out a share in the component, which outlives later frames. The pointer from `Find` points
// into the list itself, and adding or erasing a component can invalidate it.
GameViewItem::SharedComponent GameViewItem::GetComponent(const ComponentType& type) const {
  const SharedComponent* found = Find(type);
  return found ? *found : nullptr;
}

// An exact match wins wherever it stands, so the search can't stop at the first derived class.
// Asked for B, the list [D1, B] gives B, while [D1, D2], both derived from B, gives D1. Both lists
// must keep the same order, because an index found in one is used in the other.
const GameViewItem::SharedComponent* GameViewItem::Find(const ComponentType& type) const {
  const SharedComponent* derived = nullptr;
  for (size_t i = 0; i < activeTypes_.size(); ++i) {
    if (activeTypes_[i] == &type) return &activeComponents_[i];
    if (!derived && activeTypes_[i]->Is(type)) derived = &activeComponents_[i];
  }
  return derived;
}

IGameItemInterpolator* GameViewItem::GetInterpolator(const ComponentType& type) {
  const InterpolatorTypes::Factory create = view_.interpolatorTypes_.Find(type);
  if (!create) return nullptr;
  for (const Shown& shown : interpolators_) {
    if (shown.Type == &type) return shown.Interpolator.get();
  }
  return &AddInterpolator(create(view_, *this));
}

IGameItemInterpolator& GameViewItem::AddInterpolator(Owned<IGameItemInterpolator> interpolator) {
  Wake();
  IGameItemInterpolator& added = *interpolator;
  // Inserting before the first lower priority keeps equals in order of arrival: a new 20 among 30,
  // 20, 10 goes just before the 10.
  const auto isLower = [&](const Shown& other) { return other.Interpolator->Priority() < added.Priority(); };
  interpolators_.insert(std::ranges::find_if(interpolators_, isLower),
                        Shown{std::move(interpolator), &added.ShownType()});
  // No `Update` reaches the interpolators of an inactive item, so a newcomer is told at once.
  if (!active_) added.OnItemExpired();
  view_.OnInterpolatorAdded(added);
  InterpolatorAdded.Raise(added);
  return added;
}

/// Runs the action on the interpolator at that place. Returns its new place, because the action may add interpolators,
/// or dispose the item. An error in one interpolator doesn't hold up the others.
template <class Action>
size_t GameViewItem::Visit(size_t place, const Action& action) {
  IGameItemInterpolator* interpolator = interpolators_[place].Interpolator.get();
  // An action that adds an interpolator in front moves this one back. From place 2 it is found
  // again at 3, and the caller's loop goes on with 4 instead of running it twice. If the action
  // disposed the item, the list is empty, the place lies past its end, and the loop stops.
  Guard(interpolator, ID, [&] { action(*interpolator); });
  while (place < interpolators_.size() && interpolators_[place].Interpolator.get() != interpolator) ++place;
  return place;
}

template <class Action>
void GameViewItem::ForEachInterpolator(const Action& action) {
  for (size_t i = 0; i < interpolators_.size(); ++i) i = Visit(i, action);
}

void GameViewItem::SetToGameItem(const std::shared_ptr<const GameItem>& item) {
  gameItem_ = item;
  // Must come before `Wake`, which ignores inactive items.
  active_ = true;
  Wake();
  if (activeTypes_.empty()) {  // its first record, which has most of what it will ever have
    activeTypes_.reserve(item->SnapshotCount());
    activeComponents_.reserve(item->SnapshotCount());
  }
  // All components are stored before the second pass makes interpolators, because their
  // constructors may look at other components of the item.
  item->LastSnapshots([&](const ComponentSnapshot& snapshot) { TakeComponent(snapshot, item->EndTime.has_value()); });
  item->LastSnapshots([&](const ComponentSnapshot& snapshot) {
    const ComponentType& type = snapshot.ComponentValue->Type();
    bool isShown = false;
    for (Shown& shown : interpolators_) {
      if (shown.Type != &type) continue;
      shown.IsSettled = false;
      isShown = true;
    }
    if (!isShown) GetInterpolator(type);
  });
}

void GameViewItem::Wake() {
  // The flag is touched only while the item is active, so a call before the first record doesn't
  // block a later one. It also keeps the item from being listed twice.
  if (active_ && !std::exchange(isAwake_, true)) view_.awakeItems_.push_back(this);
}

void GameViewItem::TakeComponent(const ComponentSnapshot& snapshot, bool isRemoved) {
  const SharedComponent& component = snapshot.ComponentValue;
  const auto* hideable = ComponentAs<IHideableComponent>(component.get());
  if (hideable && hideable->ShouldBeHidden()) return;

  const auto type = std::ranges::find(activeTypes_, &component->Type());
  const auto current = activeComponents_.begin() + (type - activeTypes_.begin());
  const bool isKnown = type != activeTypes_.end();
  // A final snapshot takes the component away while the entity lives on, but keeps it if the
  // entity itself is leaving. Listeners are told in both cases. One for an unknown class is
  // ignored.
  if (snapshot.SnapshotType == ComponentSnapshot::Type::Final) {
    if (!isKnown) return;
    if (isRemoved) {
      *current = component;  // its last state, of which the interpolators keep the same copy
    } else {
      activeComponents_.erase(current);
      activeTypes_.erase(type);
    }
    ComponentRemoved.RaiseGuarded("ComponentRemoved", component);
  } else if (isKnown) {
    *current = component;
  } else {
    // Stored before the signal, so that listeners already find it on the item. Replacing a known
    // component raises no signal.
    activeComponents_.push_back(component);
    activeTypes_.push_back(&component->Type());
    ComponentAdded.RaiseGuarded("ComponentAdded", component);
  }
}

bool GameViewItem::Update(Fixed time) {
  if (!gameItem_) {
    Log::Error("[GameViewItem] Unable to preform update (on: '{0}') without having a 'gameItem' assigned", ID);
  }
  // `active_` is set only together with `gameItem_`, so an item without a record ends here, before
  // the record is used.
  if (!active_) return false;
  for (size_t i = 0; i < interpolators_.size(); ++i) {
    // The last record goes to all. Otherwise some would keep an older one in memory until the match ends.
    if (interpolators_[i].IsSettled && !gameItem_->EndTime) continue;
    i = Visit(i, [&](IGameItemInterpolator& interpolator) { interpolator.Update(time, gameItem_); });
    // The place is past the end if the update disposed the item.
    if (i < interpolators_.size()) interpolators_[i].IsSettled = interpolators_[i].Interpolator->IsSettled();
  }
  if (!gameItem_->ExpiredAt(time)) {
    // A known end keeps the item awake even when all have settled, because its expiry must still
    // be handled. Without one, a settled item can rest until `Wake`.
    return gameItem_->EndTime || !std::ranges::all_of(interpolators_, &Shown::IsSettled);
  }
  // Cleared first, so that an interpolator added during the expiry can't wake the item again.
  active_ = false;
  ForEachInterpolator([](IGameItemInterpolator& interpolator) { interpolator.OnItemExpired(); });
  // Tens of thousands of explosions and projectiles stay until a long match ends.
  interpolators_.shrink_to_fit();
  activeComponents_.shrink_to_fit();
  activeTypes_.shrink_to_fit();
  return false;
}

void GameViewItem::PreviewCommand(const GameCommand& command) {
  ForEachInterpolator([&](IGameItemInterpolator& interpolator) { interpolator.PreviewCommand(command); });
}

void GameViewItem::Dispose() {
  ForEachInterpolator([](IGameItemInterpolator& interpolator) { interpolator.Dispose(); });
  // The view gets references, so it must be told before the list is cleared and the interpolators
  // are freed.
  for (const Shown& shown : interpolators_) view_.OnInterpolatorRemoved(*shown.Interpolator);
  interpolators_.clear();
  if (view_.SelectedItem() == this) view_.DeselectItem(true);
}

}  // namespace game
