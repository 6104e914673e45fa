#include "client/battle/view/base_interpolator.h"

#include "base/log.h"
#include "client/battle/view/game_view.h"
#include "engine/math/scalars.h"

namespace game {

void IGameItemInterpolator::Update(Fixed time, const std::shared_ptr<const GameItem>& item) {
  if (!item) {
    const std::string_view name = shownType_.name;
    return Log::Error("[BaseInterpolator<{0}>] Unable to update with a item!", name.substr(name.rfind('.') + 1));
  }
  isSettled_ = false;
  currentTime_ = time;
  if (item != currentItem_) UpdateItem(item);

  const ComponentSnapshot* after = nullptr;
  if (!snapshots_.empty()) {
    const GameItem::Neighbours around = GameItem::GetBeforeAfter(snapshots_, time);
    if (around.before && around.before != taken_) SetLastKnownState(*around.before);
    after = around.after;
  }
  isSettled_ = !after && (!active_ || showsOnlyChanges_);
  if (!active_ || (isSettled_ && isShown_)) return;
  isShown_ = !after;
  if (!after) return Show(*lastKnownValue_);
  hasNewValues_ = std::exchange(next_, after) != after;
  const auto span = static_cast<float>(after->Time - lastKnownTime_);
  const float delta = span > 0 ? Clamp01(static_cast<float>(time - lastKnownTime_) / span) : 0;
  Show(*lastKnownValue_, *after->ComponentValue, delta);
}

void IGameItemInterpolator::Refresh() {
  isShown_ = false;
  if (currentItem_) Update(currentTime_, currentItem_);
}

void IGameItemInterpolator::UpdateItem(const std::shared_ptr<const GameItem>& item) {
  // The view rarely shows the very end of a frame, where most snapshots are.
  const ComponentSnapshot* last = GameItem::GetBeforeAfter(snapshots_, Fixed::MaxValue).before;
  if (last && last != taken_) SetLastKnownState(*last);
  // The value held until this frame began, however old its snapshot is. Otherwise a unit that has stood still would
  // start with a jump.
  lastKnownTime_ = currentTime_ - view_.TimeSinceFrameStart();
  currentItem_ = item;
  snapshots_ = item->Snapshots(shownType_);
  taken_ = next_ = nullptr;
}

void IGameItemInterpolator::SetLastKnownState(const ComponentSnapshot& snapshot) {
  taken_ = &snapshot;
  next_ = nullptr;
  isShown_ = false;
  lastKnownTime_ = snapshot.Time;
  lastKnownValue_ = snapshot.ComponentValue;
  const bool isFinal = snapshot.SnapshotType == ComponentSnapshot::Type::Final;
  if (isFinal && active_) {
    active_ = false;  // first, because a handler may refresh this interpolator
    Show(*lastKnownValue_);
    OnDeactivate();
    Deactivated.Raise(*this);
  } else if (!isFinal && !active_) {
    active_ = true;
    OnActivate();
    Activated.Raise(*this);
  }
}

}  // namespace game
