#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>

#include "client/battle/runner/view_faction.h"
#include "client/battle/view/game_view_item.h"
#include "engine/scene/scene_object.h"

namespace game {

class GameConfig;
class GameController;
class GameModel;
class IReadOnlyEntitySet;
class InterpolatorTypes;
template <class T>
class LoadRequest;

/// What is shown of a match: an item for each entity, and a clock that plays the last observed frame from its start to
/// its end and then waits for the next. It never reads the running simulation, only snapshots.
///
/// "In order" means in the order in which the view first saw the entities.
class GameView final : public Object {
 public:
  /// For every command of the local player, as soon as it is given.
  Signal<const GameCommand&> CommandReceived;

  /// The view's clock stands still. Items are updated all the same.
  bool Paused = true;

  /// All arguments must outlive the view.
  GameView(const GameConfig& config, std::vector<IViewFaction*> factions, int32_t localPlayerID,
           game::GameController& controller, const IReadOnlyEntitySet& entities);

  const GameConfig& Config() const { return config_; }
  game::GameController& GameController() const { return controller_; }
  /// The blueprints.
  const IReadOnlyEntitySet& Entities() const { return entities_; }
  /// The parent of the entities' objects. It stays at the origin.
  SceneObject* Container() const { return container_.Get(); }

  int32_t LocalPlayerID() const { return localPlayerID_; }
  IViewFaction* LocalPlayer() const { return GetFaction(localPlayerID_); }
  /// Null for a faction that is no player's.
  IViewFaction* GetFaction(int32_t factionIdentifier) const;

  /// In the match's seconds.
  Fixed Time() const { return frameStartTime_ + frameTime_; }
  Fixed TimeSinceFrameStart() const { return frameTime_; }
  Fixed FrameProgress() const { return Fixed::InverseLerp(Time(), frameStartTime_, frameStartTime_ + frameDuration_); }
  /// Whether the clock has reached the end of the frame, and waits for the next.
  bool IsHalted() const { return halted_; }
  /// Whether the update that is running is for a frame that nobody sees, such as those after a broken connection.
  bool IsCatchingUp() const { return isCatchingUp_; }
  /// Whether everything that is in the match is ready to be shown.
  bool Initialized() const;

  /// One request for all entities with that graphic. The resource manager would serve them one in each frame, even from
  /// memory. Null for an unknown name, which must not hold up the match.
  LoadRequest<Ref<SceneObject>>* LoadGraphic(const std::string& uid);

  // Items. Keep them and their interpolators in `Ref`s.

  /// Null if there is none.
  GameViewItem* GetViewItem(std::string_view id) const;
  /// In order. This includes all that have left the match, so it gets slow for use in every frame.
  std::vector<GameViewItem*> GetViewItems(const std::function<bool(const GameViewItem&)>& predicate = {}) const;
  /// Each item's first interpolator that is a T, in order. The cost depends only on how many there are.
  template <class T>
  std::vector<T*> GetInterpolators(const std::function<bool(const T&)>& predicate = {}) const {
    std::vector<T*> found;
    const auto isT = [](IGameItemInterpolator* interpolator) { return dynamic_cast<T*>(interpolator) != nullptr; };
    for (const GameViewItem* item : GetItemsWith(isT)) {
      T* interpolator = item->TryGetInterpolator<T>();
      if (!predicate || predicate(*interpolator)) found.push_back(interpolator);
    }
    return found;
  }
  /// Calls back now for those that exist, and later for each new one of exactly that class, while the owner lives.
  template <class T>
  void OnInterpolatorsAdded(Object* owner, const std::function<void(T&)>& callback) {
    if (!callback) return;
    const std::vector<T*> existing = GetInterpolators<T>();
    classes_[typeid(T)].Added.Subscribe(
        owner, [callback](IGameItemInterpolator& interpolator) { callback(dynamic_cast<T&>(interpolator)); });
    for (T* interpolator : existing) callback(*interpolator);
  }

  // Selection. A blocker counts once for each registration, and no longer when it is destroyed.

  GameViewItem* SelectedItem() const { return selectedItem_.Get(); }
  void SelectItem(GameViewItem* item, bool force = false);
  void DeselectItem(bool force = false);
  void RegisterSelectBlocker(Object* blocker) { selectBlockers_.emplace_back(blocker); }
  void UnregisterSelectBlocker(Object* blocker);
  void RegisterDeselectBlocker(Object* blocker) { deselectBlockers_.emplace_back(blocker); }
  void UnregisterDeselectBlocker(Object* blocker);

  // For whoever runs the match.

  /// Takes over an observed frame. The model must be idle or parked.
  void Sync(GameModel& model, const ObjectStateBuffer& state);
  /// Once in every displayed frame.
  void Update();
  /// Shows a command of the local player before the simulation has run it.
  void CommandFired(const GameCommand& command);
  void Dispose();

 private:
  friend GameViewItem;

  struct InterpolatorClass {
    std::vector<IGameItemInterpolator*> Instances;
    Signal<IGameItemInterpolator&> Added;
  };
  /// A deployment of the local player in the frame that is being shown.
  struct Deployment {
    std::string EntityID;
    Fixed FrameProgress;
  };

  void SyncFactions(const GameModel& model);
  void ReadDeployments(const ObjectStateBuffer& state);
  bool IsLocalPreview(const GameItem& record);
  GameViewItem& Attach(const std::shared_ptr<const GameItem>& record);
  GameViewItem& FindOrMakeItem(const GameItem& record);
  void UpdateItems();
  void ShowPreview(const core::PreviewDeployCommand& command);
  void RemoveDeployedPreviews(Fixed progress);
  void DestroyPreview(const std::string& entityId);
  void DestroyBurntOutExplosions();
  void Destroy(GameViewItem* item);
  void OnInterpolatorAdded(IGameItemInterpolator& interpolator);
  void OnInterpolatorRemoved(IGameItemInterpolator& interpolator);
  std::vector<const GameViewItem*> GetItemsWith(bool (*isWanted)(IGameItemInterpolator*)) const;

  const GameConfig& config_;
  std::vector<IViewFaction*> factions_;
  int32_t localPlayerID_;
  game::GameController& controller_;
  const IReadOnlyEntitySet& entities_;
  const InterpolatorTypes& interpolatorTypes_;
  Ref<SceneObject> container_;
  std::map<std::string, std::shared_ptr<LoadRequest<Ref<SceneObject>>>> graphics_;

  std::vector<Owned<GameViewItem>> viewItems_;  // in order
  std::unordered_map<std::string_view, GameViewItem*> itemsById_;
  std::vector<GameViewItem*> itemsByNumber_;  // the number is that of the records; null if there is none
  std::vector<GameViewItem*> activeItems_;    // those that haven't expired
  std::vector<GameViewItem*> awakeItems_;     // those that updates may change; null for one that was just destroyed
  std::vector<GameViewItem*> explosions_;     // those that have left the match
  int64_t itemsCreated_ = 0;
  std::map<std::type_index, InterpolatorClass> classes_;

  std::vector<std::string> locallyPreviewedEntityIds_;
  std::unordered_set<std::string> hiddenEntityIds_;  // the simulation's entities for those previews
  std::vector<Deployment> deployments_;

  Fixed frameStartTime_;
  Fixed frameDuration_;
  Fixed frameTime_;  // below 0 from when a frame is observed until the clock's next step
  bool halted_ = false;
  bool isFrameShown_ = true;
  bool isCatchingUp_ = false;
  bool isDisposed_ = false;

  Ref<GameViewItem> selectedItem_;
  std::vector<Ref<Object>> selectBlockers_;
  std::vector<Ref<Object>> deselectBlockers_;
};

}  // namespace game
