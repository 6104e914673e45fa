#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/battle/view/base_interpolator.h"

namespace game {

/// One entity as the view knows it: its latest components, and the interpolators that show it. It stays until the match
/// ends, even when its entity is gone; only explosions and the local player's previews go earlier.
class GameViewItem final : public Object {
 public:
  using SharedComponent = std::shared_ptr<const Component>;

  /// Raised when a frame is observed, so a little before the view's time reaches the change.
  Signal<const SharedComponent&> ComponentAdded;
  Signal<const SharedComponent&> ComponentRemoved;
  Signal<IGameItemInterpolator&> InterpolatorAdded;

  const std::string ID;
  /// In real time.
  const double TimeCreated;

  GameViewItem(std::string id, GameView& view);

  GameView& View() const { return view_; }
  /// When its entity left the match, in the match's seconds.
  std::optional<float> TimeRemoved() const;
  bool Initialized() const;
  std::string DebugName() const override { return "GameViewItem " + ID; }

  // The components as of the end of the last observed frame, one of each class. A removed entity keeps its last ones.
  // A pointer is valid until the next frame is observed; keep the `SharedComponent` for longer.

  const std::vector<SharedComponent>& Components() const { return activeComponents_; }
  /// By its class, a base class or an interface. Null if there is none.
  template <class T>
  const T* GetComponent() const {
    const SharedComponent* found = Find(component_type<T>);
    return found ? ComponentAs<T>(found->get()) : nullptr;
  }
  SharedComponent GetComponent(const ComponentType& type) const;
  template <class T>
  bool HasComponent() const {
    return HasComponent(component_type<T>);
  }
  bool HasComponent(const ComponentType& type) const { return Find(type) != nullptr; }

  /// Its interpolator of class T, which is made if there is none yet.
  template <class T>
  T& GetInterpolator() {
    if (T* existing = TryGetInterpolator<T>()) return *existing;
    return static_cast<T&>(AddInterpolator(MakeOwned<T>(view_, *this)));
  }
  /// The same by the class of the component. Null if that has no interpolator.
  IGameItemInterpolator* GetInterpolator(const ComponentType& type);
  /// The first that is a T, which may be an interface. Null if there is none.
  template <class T>
  T* TryGetInterpolator() const {
    for (const Shown& shown : interpolators_) {
      if (T* found = Cast<T>(shown.Interpolator.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> TryGetInterpolators() const {
    std::vector<T*> all;
    for (const Shown& shown : interpolators_) {
      if (T* found = Cast<T>(shown.Interpolator.get())) all.push_back(found);
    }
    return all;
  }

  // For the view.

  void SetToGameItem(const std::shared_ptr<const GameItem>& item);
  /// The interpolators get one last update when the entity has left the match, and then none. Returns whether there is
  /// more to do before the next record.
  bool Update(Fixed time);
  void Prefetch() const { __builtin_prefetch(&interpolators_); }
  void PreviewCommand(const GameCommand& command);
  void Dispose();

 private:
  friend class GameView;

  /// With hundreds of units, it saves much time to touch only the interpolators that have something to do.
  struct Shown {
    Owned<IGameItemInterpolator> Interpolator;
    const ComponentType* Type;
    bool IsSettled = false;
  };

  template <class T>
  static T* Cast(IGameItemInterpolator* interpolator) {
    if constexpr (requires { typename T::ShownComponent; }) {  // much faster than a cast that fails
      if (&interpolator->ShownType() != &component_type<typename T::ShownComponent>) return nullptr;
    }
    return dynamic_cast<T*>(interpolator);
  }

  const SharedComponent* Find(const ComponentType& type) const;
  void TakeComponent(const ComponentSnapshot& snapshot, bool isRemoved);
  void Wake();
  IGameItemInterpolator& AddInterpolator(Owned<IGameItemInterpolator> interpolator);
  template <class Action>
  size_t Visit(size_t place, const Action& action);
  template <class Action>
  void ForEachInterpolator(const Action& action);

  GameView& view_;
  std::shared_ptr<const GameItem> gameItem_;
  std::vector<Shown> interpolators_;  // by falling priority
  bool active_ = false;               // it has got a record, and hasn't expired
  bool isAwake_ = false;              // it is on the view's list of items to update
  std::vector<SharedComponent> activeComponents_;
  std::vector<const ComponentType*> activeTypes_;  // of each of them, so that a search reads only this list
  int64_t order_ = 0;                              // its place in the view's order
};

}  // namespace game
