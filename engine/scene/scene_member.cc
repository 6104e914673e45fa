/*
 * Walks the objects for the searches of the header's templates. `Search` turns a range into a
 * walk, and `Query` hands each component that the caster accepts to the collector. Once that
 * returns false, the result passes up through the recursion and ends the walk.
 */
#include "engine/scene/scene_member.h"

#include "engine/scene/scene_component.h"
#include "engine/scene/scene_graph.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Both functions return whether the search goes on.
struct SceneMember::Query {
  bool LookAt(const SceneObject& object) const {
    for (SceneComponent* component : object.Components()) {
      void* cast = Wanted.Cast(component);
      if (cast && !Collect(Results, component, cast)) return false;
    }
    return true;
  }

  bool LookBelow(const SceneObject& object, Inactive inactive) const {
    // Returns true because only this branch is skipped, and its siblings still have to be
    // searched. The own flag is enough, since the walk came down through active parents.
    if (inactive == Inactive::Skip && !object.IsActiveSelf()) return true;
    if (!LookAt(object)) return false;
    for (const SceneObject* child : object.Children()) {
      if (!LookBelow(*child, inactive)) return false;
    }
    return true;
  }

  Caster& Wanted;
  void* Results;
  Collector Collect;
};

Transform& SceneMember::GetTransform() const { return *owner_->transform_; }

void SceneMember::Destroy(double delay) {
  // For a template, `Graph` throws.
  if (IsAlive()) owner_->Graph().DestroyLater(this, delay);
}

void SceneMember::Search(Range range, Caster& caster, void* results, Collector collect) const {
  const Query query{caster, results, collect};
  switch (range) {
    case Range::Own:
      query.LookAt(*owner_);
      break;
    case Range::ActiveBelow:
      // Nothing in a template is ever active. There, the search finds what would be active in a copy.
      if (owner_->IsActive() || owner_->IsTemplate()) query.LookBelow(*owner_, Inactive::Skip);
      break;
    case Range::Below:
      query.LookBelow(*owner_, Inactive::Include);
      break;
    case Range::Above:
      // Ends above the root, or at the first object where the collector has had enough.
      for (const SceneObject* object = owner_; object && query.LookAt(*object);) object = object->Parent();
      break;
  }
}

}  // namespace game
