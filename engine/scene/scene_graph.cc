/*
 * Runs the steps of a frame that `App` puts in order. A component that becomes enabled waits in
 * `starting_` until `StartComponents` moves it to the lists in `ticking_`, which `Tick` walks. Its
 * `listedTicks_` tell which of those lists hold it, so that it is in none twice. These lists and
 * `doomed_` hold a `Ref` to each entry, because a callback may destroy it before its turn.
 */
#include "engine/scene/scene_graph.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/core/guard.h"
#include "engine/scene/tree_copier.h"

namespace game {
namespace {

constexpr int MAX_DESTRUCTION_ROUNDS = 10;

SceneObject* FindTagged(const std::vector<SceneObject*>& objects, std::string_view tag) {
  for (SceneObject* object : objects) {
    // Nothing below an inactive object can be active, so the whole branch is skipped.
    if (!object->IsActive()) continue;
    if (object->Tag() == tag) return object;
    if (SceneObject* below = FindTagged(object->Children(), tag)) return below;
  }
  return nullptr;
}

}  // namespace

SceneGraph& CurrentScene() { return App::Current().GetScene(); }

Ref<SceneObject> SceneGraph::FindWithTag(std::string_view tag) const { return FindTagged(roots_, tag); }

SceneGraph& SceneGraph::For(const SceneObject* parent) {
  if (parent) parent->RequireAliveInCurrentScene();
  return CurrentScene();
}

void SceneGraph::OnComponentEnabled(SceneComponent* component) {
  if (component->phase_ != SceneComponent::Phase::Started) return starting_.push_back(component);
  for (size_t tick = 0; tick < ticking_.size(); ++tick) {
    // With wanted bits 0b111 and listed bits 0b010, only lists 0 and 2 get it. A component that
    // was disabled and enabled again between two ticks still has its old entry, and a second one
    // would call it twice.
    if ((component->wantedTicks_ & ~component->listedTicks_) & (1 << tick)) ticking_[tick].push_back(component);
  }
  component->listedTicks_ |= component->wantedTicks_;
}

void SceneGraph::LoadRequestedScene() {
  if (!nextScene_) return;
  // The request is taken out first, so a failed load isn't tried again every frame, and a request
  // made by a callback below stays for the next frame.
  const std::string name = *std::exchange(nextScene_, std::nullopt);
  Guard(nullptr, "LoadScene", [&] {
    const Ref<SceneObject> scene = App::Current().GetAssets().Load<SceneObject>(name);
    if (!scene) throw std::runtime_error(fmt::format("[SceneGraph] There is no scene '{}'.", name));
    // The one component allowed is the transform. Others would be lost with the scene's own root.
    // This check comes before the destruction, so that a throw leaves the old scene in place.
    if (scene->Components().size() > 1) {
      throw std::runtime_error(fmt::format("[SceneGraph] The scene '{}' has components outside its objects.", name));
    }
    DestroyRoots(Kept::Stay);
    clock_.BeginScene();

    // The scene is copied as one tree, so that its roots can refer to each other. Then that tree's own root is dropped.
    SceneObject& holder = TreeCopier(*scene, nullptr).Root();
    // Taken out of the holder first, or they would be discarded with it.
    const std::vector<SceneObject*> roots = std::exchange(holder.children_, {});
    holder.DestroyImmediate();
    std::vector<SceneComponent*> created;
    for (SceneObject* root : roots) {
      root->Enter(this, nullptr);
      root->UpdateActiveFlags(&created);
    }
    // Waits until all roots have their flags, so that the first `OnCreated` sees the final
    // activity of the last root.
    for (SceneComponent* component : created) component->Refresh();
  });
}

void SceneGraph::StartComponents() {
  for (size_t i = 0; i < starting_.size(); ++i) {  // the list may grow
    SceneComponent* component = starting_[i].Get();
    if (!component || !component->isRunning_ || component->phase_ == SceneComponent::Phase::Started) continue;
    // Set before the next call, which would otherwise put the component back into this list, and
    // the loop would never end.
    component->phase_ = SceneComponent::Phase::Started;
    OnComponentEnabled(component);
    Guard(component, "OnStart", [component] { component->OnStart(); });
  }
  starting_.clear();
}

void SceneGraph::Tick(SceneComponent::Tick tick) {
  static constexpr std::pair<void (SceneComponent::*)(), std::string_view> CALLBACKS[] = {
      {&SceneComponent::OnFixedStep, "OnFixedStep"},
      {&SceneComponent::OnFrame, "OnFrame"},
      {&SceneComponent::OnLateFrame, "OnLateFrame"},
  };
  const auto callback = CALLBACKS[tick].first;
  std::vector<Ref<SceneComponent>>& list = ticking_[tick];
  const size_t count = list.size();  // what is added meanwhile waits for the next time
  size_t kept = 0;
  for (size_t i = 0; i < count; ++i) {
    if (i + 2 < count) list[i + 2].Prefetch();  // in a battle, few are still in the cache from the last frame
    SceneComponent* component = list[i].Get();
    if (!component) continue;
    if (component->isRunning_) Guard(component, CALLBACKS[tick].second, [&] { (component->*callback)(); });
    if (component->isRunning_ && (component->wantedTicks_ & (1 << tick))) {
      if (kept != i) list[kept] = std::move(list[i]);
      ++kept;
    } else {
      // With the bit cleared, `OnComponentEnabled` can list the component again.
      component->listedTicks_ &= static_cast<uint8_t>(~(1 << tick));
    }
  }
  // If 2 of 5 entries are dropped and 1 is added meanwhile, `kept` is 3 and `count` is 5. Entries
  // 3 and 4 go, and the added one moves up to 3.
  list.erase(list.begin() + static_cast<std::ptrdiff_t>(kept), list.begin() + static_cast<std::ptrdiff_t>(count));
}

void SceneGraph::DestroyDoomed() {
  for (size_t i = 0; i < doomed_.size(); ++i) {  // the list may grow
    SceneMember* member = doomed_[i].Member.Get();
    if (!member || !IsTimeReached(clock_.GameTime(), doomed_[i].Time)) continue;
    doomed_[i].Member = nullptr;
    Guard(member, "Destroy", [member] { member->DestroyImmediate(); });
  }
  std::erase_if(doomed_, [](const Doomed& doomed) { return !doomed.Member; });
}

void SceneGraph::DestroyRoots(Kept kept) {
  const auto mustGo = [kept](const SceneObject* object) {
    return !object->Parent() && (kept == Kept::Go || !object->IsKeptAcrossScenes());
  };
  // Callbacks may make new roots, or move objects to the top. Those go in another round.
  for (int round = 0; std::ranges::any_of(roots_, mustGo); ++round) {
    // In a closing scene nothing new becomes active, so there the rounds come to an end by themselves.
    if (isOpen_ && round == MAX_DESTRUCTION_ROUNDS) {
      // What is left then stays alive beside the new scene.
      return Log::Error("[SceneGraph] Objects of the old scene keep making new ones while they are destroyed.");
    }
    for (SceneObject* root : std::vector(roots_)) {
      if (mustGo(root)) root->DestroyImmediate();
    }
  }
}

}  // namespace game
