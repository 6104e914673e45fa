#include "engine/scene/hierarchy.h"

#include <gmock/gmock.h>

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/codecs.h"
#include "engine/scene/managed_components.h"
#include "tests/engine/probe.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

class IWorker {
 protected:
  virtual ~IWorker() = default;
};
class Worker final : public SceneComponent, public IWorker {};
class Boss : public SceneComponent {};
class WorkingBoss final : public Boss, public IWorker {};

/// A mesh of size 2.
class CubeMesh final : public SceneComponent, public IMeshBounds {
 public:
  Bounds WorldBounds() const override { return {GetTransform().Position() - 1.0f, GetTransform().Position() + 1.0f}; }
};

void RegisterHierarchyClasses(AppOptions& options) {
  RegisterProbe(options);
  options.Classes.Register<Worker>();
  options.Classes.Register<Boss>();
  options.Classes.Register<WorkingBoss>();
  options.Classes.Register<CubeMesh>();
}

template <class T>
std::string OwnerNames(const std::vector<Ref<T>>& members) {
  std::string names;
  for (const Ref<T>& member : members) names += member.template As<SceneMember>()->Owner().Name();
  return names;
}

TEST(Hierarchy, ListsChildrenDepthFirst) {
  TestApp app({{"Root.yaml", "{/A: {active: false, /B: {/C: {}}, /D: {}}, /E: {}}"}});
  const Ref<SceneObject> root = app.Spawn("Root");
  EXPECT_EQ(OwnerNames(GetChildren(root.Get())), "AE");
  EXPECT_EQ(OwnerNames(GetAllChildren(root.Get())), "ABCDE");
  EXPECT_EQ(OwnerNames(GetChildren(nullptr)) + OwnerNames(GetAllChildren(nullptr)), "");
}

TEST(Hierarchy, DestroysChildrenFromTheLastToTheFirst) {
  TestApp app({{"Root.yaml", "{/A: {Probe: {}}, /B: {Probe: {}}}"}}, RegisterHierarchyClasses);
  const Ref<SceneObject> root = app.Spawn("Root");
  DestroyChildren(*root);
  EXPECT_EQ(root->Children().size(), 2u);
  app.Frames(1);
  EXPECT_THAT(ProbeLog::Take(), testing::EndsWith("B.disabled B.destroyed A.disabled A.destroyed"));
}

TEST(Hierarchy, DestroysChildrenAtOnceWhileTheirCallbacksChangeTheList) {
  TestApp app({{"Root.yaml", "{/First: {}, /Rescued: {}, /Victim: {}, /Last: {Probe: {}}}"}}, RegisterHierarchyClasses);
  const Ref<SceneObject> root = app.Spawn("Root");
  const Ref<SceneObject> rescued = root->FindChild("Rescued");
  ProbeLog::Current().Hook = [&](SceneComponent&, std::string_view moment) {
    if (moment != "destroyed") return;
    root->FindChild("Victim")->DestroyImmediate();
    rescued->SetParent(nullptr);
    SceneObject::Create("New", root.Get());
  };
  DestroyChildrenImmediate(*root);
  EXPECT_EQ(OwnerNames(GetChildren(root.Get())), "New");
  EXPECT_TRUE(rescued);
}

TEST(Hierarchy, RequiresAComponentOnlyOnce) {
  TestApp app({}, RegisterHierarchyClasses);
  SceneObject& object = *SceneObject::Create("Object");
  const Ref<Worker> added = RequireComponent<Worker>(object);
  EXPECT_TRUE(added);
  EXPECT_EQ(RequireComponent<Worker>(object), added);
}

TEST(Hierarchy, CopiesAndResetsALocalPlacement) {
  TestApp app({{"Root.yaml", R"(
Transform: {position: [5, 0, 0]}
/Source: {Transform: {position: [1, 2, 3], rotation: [0, 90, 0], scale: 2}}
)"}});
  const Ref<SceneObject> root = app.Spawn("Root");
  const Transform& source = root->FindChild("Source")->GetTransform();
  Transform& target = SceneObject::Create("Target")->GetTransform();
  CopyTransform(source, target);
  EXPECT_EQ(target.LocalToWorld(), source.LocalToWorld());
  Reset(target);
  EXPECT_EQ(target.LocalToWorld(), root->GetTransform().LocalToWorld());
}

TEST(Hierarchy, BoundsReachFromTheObjectToTheMeshesBelowIt) {
  TestApp app({{"Root.yaml", R"(
Transform: {position: [10, 0, 0]}
CubeMesh: {}
/Arm:
  /Hand: {active: false, Transform: {position: [5, 5, 0]}, CubeMesh: {}}
)"}},
              RegisterHierarchyClasses);
  const Ref<SceneObject> root = app.Spawn("Root");
  EXPECT_EQ(GetBounds(*root), (Bounds{{10, 0, -1}, {16, 6, 1}}));
  EXPECT_EQ(GetBounds(*root->FindChild("Arm/Hand")), (Bounds{{15, 5, 0}, {15, 5, 0}}));
}

TEST(ManagedComponents, EndAtNestedManagers) {
  TestApp app({{"R.yaml", R"(
WorkingBoss: {}
Worker: {}
/A: {Worker: {}, /B: {Worker: {}}}
/C: {Worker: {}, WorkingBoss: {}, /D: {Worker: {}}}
/E: {Boss: {}, /F: {Worker: {}}}
/G: {active: false, /H: {Worker: {}}}
)"}},
              RegisterHierarchyClasses);
  const Ref<SceneObject> root = app.Spawn("R");
  const WorkingBoss& boss = *root->GetComponent<WorkingBoss>();
  EXPECT_EQ(OwnerNames(GetManagedComponentsInChildren<IWorker, Boss>(boss)), "RABC");
  EXPECT_EQ(OwnerNames(GetManagedComponentsInChildren<IWorker, Boss>(boss, Inactive::Include)), "RABCH");
  EXPECT_EQ(OwnerNames(GetManagedComponentsInChildren<IWorker>(boss)), "RABCF");
  EXPECT_EQ(OwnerNames(GetManagedComponentsInChildren<Worker>(boss)), "RABF");
}

}  // namespace
}  // namespace game
