#pragma once

#include <memory>
#include <span>

#include "engine/core/object.h"
#include "engine/core/signal.h"
#include "simulation/match/game_command.h"
#include "simulation/match/game_item.h"

namespace game {

class GameView;
class GameViewItem;

/// Turns the snapshots of one component of one entity into what is shown at the view's time. It is active from the
/// component's first snapshot to its final one. Derive from `BaseInterpolator`.
class IGameItemInterpolator : public Object {
 public:
  Signal<IGameItemInterpolator&> Activated;
  Signal<IGameItemInterpolator&> Deactivated;

  GameView& View() const { return view_; }
  GameViewItem& ViewItem() const { return viewItem_; }
  const ComponentType& ShownType() const { return shownType_; }

  /// Higher ones are updated first in their item. Nothing may rely on the order of equal ones.
  virtual int Priority() const { return 1; }
  /// False while it waits for something that it needs, such as a graphic.
  virtual bool Initialized() const { return true; }
  /// Gets the local player's commands for its entity at once, before the simulation runs them.
  virtual void PreviewCommand(const GameCommand&) {}
  /// After the last update of an entity that has left the match. Unlike `OnDeactivate`, it is also called if the entity
  /// came and went between two displayed frames.
  virtual void OnItemExpired() {}
  /// Called when its item is disposed.
  virtual void Dispose() {}

  void Update(Fixed time, const std::shared_ptr<const GameItem>& item);
  /// Whether updates would do nothing until there is a new snapshot of its component.
  bool IsSettled() const { return isSettled_; }
  /// Repeats the last update, if there was one.
  void Refresh();

 protected:
  IGameItemInterpolator(GameView& view, GameViewItem& viewItem, const ComponentType& shownType)
      : view_(view), viewItem_(viewItem), shownType_(shownType) {}

  virtual void OnActivate() {}
  /// After the final value was shown.
  virtual void OnDeactivate() {}

  /// For the constructor of one that shows nothing but its component: `SetValue` is then called only for a new value.
  /// With hundreds of units, that is much cheaper.
  void ShowOnlyChanges() { showsOnlyChanges_ = true; }

  bool IsActive() const { return active_; }
  /// For `Interpolate`: whether one of its two values is another than in the last update.
  bool HasNewValues() const { return hasNewValues_; }
  /// The view's time in the last update.
  Fixed CurrentTime() const { return currentTime_; }
  const std::shared_ptr<const GameItem>& CurrentItem() const { return currentItem_; }
  Fixed LastKnownTime() const { return lastKnownTime_; }
  const Component* LastKnownComponent() const { return lastKnownValue_.get(); }

 private:
  virtual void Show(const Component& value) = 0;
  virtual void Show(const Component& before, const Component& after, float delta) = 0;

  void UpdateItem(const std::shared_ptr<const GameItem>& item);
  void SetLastKnownState(const ComponentSnapshot& snapshot);

  GameView& view_;
  GameViewItem& viewItem_;
  const ComponentType& shownType_;
  std::shared_ptr<const GameItem> currentItem_;
  std::span<const ComponentSnapshot> snapshots_;  // those of its class in `currentItem_`
  const ComponentSnapshot* taken_ = nullptr;      // the one of them that is the last known state
  const ComponentSnapshot* next_ = nullptr;       // the one after it, in the last update
  std::shared_ptr<const Component> lastKnownValue_;
  Fixed lastKnownTime_;
  Fixed currentTime_;
  bool active_ = false;
  bool showsOnlyChanges_ = false;
  bool isShown_ = false;  // the last known value is what was shown last
  bool isSettled_ = false;
  bool hasNewValues_ = false;
};

/// The interpolator of the component class T. One line in interpolator_types.cc gives one to every entity with a T.
///
///     class LevelInterpolator final : public BaseInterpolator<LevelComponent> {
///      public:
///       using BaseInterpolator::BaseInterpolator;
///
///      private:
///       void SetValue(const LevelComponent& value) override { level_ = value.Level(); }
///
/// The values are copies without an owner or services. One that needs a sibling asks `ViewItem()` for it once, in its
/// constructor; all interpolators of an item live equally long.
template <class T>
class BaseInterpolator : public IGameItemInterpolator {
 public:
  using ShownComponent = T;

  BaseInterpolator(GameView& view, GameViewItem& viewItem) : IGameItemInterpolator(view, viewItem, component_type<T>) {}

 protected:
  /// Null until the view's time has reached the first snapshot.
  const T* LastKnownValue() const { return static_cast<const T*>(LastKnownComponent()); }

  /// While it is active, one of these two is called in every displayed frame, but see `ShowOnlyChanges`.
  virtual void SetValue(const T& value) = 0;
  /// `delta` goes from 0 to 1.
  virtual void Interpolate(const T& before, const T& /*after*/, float /*delta*/) { SetValue(before); }

 private:
  void Show(const Component& value) final { SetValue(static_cast<const T&>(value)); }
  void Show(const Component& before, const Component& after, float delta) final {
    Interpolate(static_cast<const T&>(before), static_cast<const T&>(after), delta);
  }
};

}  // namespace game
