#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/routine_scheduler.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

namespace game {

/// All scene objects of one `App`, and the lists from which their components are called.
class SceneGraph {
 public:
  /// `scenes` are the names of the assets that `LoadScene` knows by number.
  SceneGraph(Clock& clock, std::vector<std::string> scenes)
      : clock_(clock), routines_(clock), scenes_(std::move(scenes)) {}

  /// Replaces the scene at the start of the next frame; the last request counts. All roots that aren't kept across
  /// scenes are destroyed before anything of the new scene is created. If the scene can't be loaded, that is logged and
  /// the old one stays. A scene is a template whose children become the roots.
  void LoadScene(std::string assetName) { nextScene_ = std::move(assetName); }
  void LoadScene(size_t index) { LoadScene(scenes_.at(index)); }

  /// The live list. Copy it if a loop may add, move or destroy objects.
  const std::vector<SceneObject*>& Roots() const { return roots_; }
  /// The first active object with that tag, or none.
  Ref<SceneObject> FindWithTag(std::string_view tag) const;
  /// Searches all active objects.
  template <class T>
  std::vector<Ref<T>> FindComponents() const {
    std::vector<Ref<T>> all;
    for (const SceneObject* root : roots_) {
      for (Ref<T>& found : root->GetComponentsInChildren<T>()) all.push_back(std::move(found));
    }
    return all;
  }

 private:
  friend class App;
  friend class SceneComponent;
  friend class SceneMember;
  friend class SceneObject;
  friend class TreeCopier;

  struct Doomed {
    Ref<SceneMember> Member;
    double Time;
  };

  /// The current `App`'s scene. Throws unless the parent is null or a living object of it.
  static SceneGraph& For(const SceneObject* parent);

  RoutineScheduler& Routines() { return routines_; }
  /// False once the `App` is closing. Nothing new becomes active then, so callbacks can't keep the scene alive.
  bool IsOpen() const { return isOpen_; }
  void OnComponentEnabled(SceneComponent* component);
  void DestroyLater(SceneMember* member, double delay) { doomed_.push_back({member, clock_.GameTime() + delay}); }

  // The steps of a frame, which `App` puts in order.

  void LoadRequestedScene();
  void StartComponents();
  void Tick(SceneComponent::Tick tick);
  void DestroyDoomed();
  enum class Kept { Stay, Go };
  void DestroyRoots(Kept kept);

  Clock& clock_;
  RoutineScheduler routines_;
  std::vector<std::string> scenes_;
  std::optional<std::string> nextScene_;
  std::vector<SceneObject*> roots_;
  std::vector<Ref<SceneComponent>> starting_;
  /// In the order of starting. An entry that is no longer wanted is dropped when its turn comes.
  std::array<std::vector<Ref<SceneComponent>>, SceneComponent::TICK_COUNT> ticking_;
  std::vector<Doomed> doomed_;
  bool isOpen_ = true;
};

/// The scene of the current `App`.
SceneGraph& CurrentScene();

}  // namespace game
