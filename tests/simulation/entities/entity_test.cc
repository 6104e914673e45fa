/*
 * Exercises Entity, its fallback to blueprints, and the EntityLibrary that resolves them. An
 * entity made from a stored message unpacks its components at the first query; lookups try its own
 * components first and then follow its InstanceComponent through the library. Blueprints in a
 * library are shared and refuse changes, so writes go to an entity's own copy, made by
 * RequireComponent or FlattenedCopy. Copies are taken from the stored form, which lags behind the
 * live components until WriteComponents runs.
 */
#include "simulation/entities/entity.h"

#include <gmock/gmock.h>

#include <thread>

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/physics/transform_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

core::UpgradableComponent UpgradableTo(int32_t level) {
  core::UpgradableComponent stored;
  stored.set_smaxlevel(level);
  return stored;
}

core::EntityLibrary Stored(std::initializer_list<core::Entity> entities) {
  core::EntityLibrary stored;
  // Order and duplicate ids are kept, which matters to the test that looks up an id stored twice.
  for (const core::Entity& entity : entities) *stored.add_sentities() = entity;
  return stored;
}

// The entity must have or inherit a level, as the result of the lookup is dereferenced unchecked.
int32_t LevelOf(const Entity* entity) { return entity->TryGetComponent<LevelComponent>()->Level(); }

/// The short type names of the entity's own and inherited components of type T.
template <class T>
std::vector<std::string> Shown(const Entity& entity) {
  std::vector<std::string> names;
  for (T* shown : entity.GetComponents<T>()) {
    // A T can be an interface without a type name of its own, so its component is found by casting
    // the candidates to T and comparing addresses. The name then loses its first ten characters:
    // "Game.Core.LevelComponent" becomes "LevelComponent".
    for (Component* component : entity.GetComponents<Component>()) {
      const ComponentType& type = component->Type();
      if (type.Is(component_type<T>) && ComponentCast<T>(component, type) == shown)
        names.emplace_back(type.name.substr(10));
    }
  }
  return names;
}

class EntityTrace {
 public:
  explicit EntityTrace(Entity* entity) { entity->Changed.Add<&EntityTrace::OnChanged>(this); }
  std::vector<std::string> events;

 private:
  void OnChanged(Entity* entity, EntityChange change, Component* component) {
    // Here the number of components still shown is logged, and the component argument stays
    // untouched.
    if (change == EntityChange::BeforeDestroy) {
      events.push_back("destroy " + std::to_string(Shown<Component>(*entity).size()));
      return;
    }
    events.push_back((change == EntityChange::ComponentAdded ? "added " : "removed ") +
                     std::string(component->Type().name));
    // Holds for removals too: the owner is cleared only after the handlers have run.
    EXPECT_EQ(component->Owner(), entity);
  }
};

TEST(Entity, UnpacksItsComponentsOnceAndInOrder) {
  core::Entity stored =
      StoredEntity("a", Level(3), google::protobuf::Empty(), core::SFixed(), core::TransformComponent());
  // This entry, the Empty and the SFixed yield no component. They are passed over without an
  // error, unlike the unresolvable type in IsNotWrittenWhenItCouldNotBeRead.
  stored.add_scomponents();  // without a type
  Entity entity(stored);
  // Attached after construction, the trace still sees both additions, because unpacking waits for
  // the first query. The second query adds no events, so nothing is unpacked twice.
  EntityTrace trace(&entity);
  EXPECT_EQ(entity.TryGetComponent<LevelComponent>()->Level(), 3);
  EXPECT_FALSE(entity.HasComponent<CloneComponent>());
  EXPECT_THAT(trace.events, ElementsAre("added Game.Core.LevelComponent", "added Game.Core.TransformComponent"));
}

TEST(Entity, ShowsWhatItsBlueprintsHaveAndItLacks) {
  EntityLibrary library(Stored({StoredEntity("wall", Level(1), UpgradableTo(7), core::TransformComponent()),
                                StoredEntity("tall wall", UpgradableTo(9), InstanceOf("wall"))}));
  Entity entity(StoredEntity("a", core::TransformComponent(), InstanceOf("tall wall")));
  entity.SetEntityLibrary(&library);

  // The nearest blueprint wins: the 9 of "tall wall" hides the 7 of "wall".
  EXPECT_EQ(entity.TryGetComponent<UpgradableComponent>()->MaxLevel(), 9);
  // An inherited component is the blueprint's own object and not a copy, so its Owner is the
  // blueprint.
  EXPECT_EQ(entity.TryGetComponent<LevelComponent>(), library.Get("wall")->TryGetComponent<LevelComponent>());
  EXPECT_EQ(entity.TryGetComponent<TransformComponent>()->Owner(), &entity);
  EXPECT_EQ(entity.TryGetComponent<IObservable>(),
            static_cast<IObservable*>(entity.TryGetComponent<TransformComponent>()));
  EXPECT_THAT(Shown<IObservable>(entity), ElementsAre("TransformComponent", "LevelComponent"));
  // Own components come first, then those of "tall wall", then those of "wall". A type already
  // shown hides later ones: the InstanceComponent of "tall wall" and the UpgradableComponent and
  // TransformComponent of "wall" are missing.
  EXPECT_THAT(Shown<Component>(entity),
              ElementsAre("TransformComponent", "InstanceComponent", "UpgradableComponent", "LevelComponent"));
  EXPECT_FALSE(entity.TryGetOwnComponent<LevelComponent>());

  // If the filter rejects an own component, the search continues in the blueprint. GetComponents would hide the
  // blueprint's.
  Entity other(StoredEntity("b", UpgradableTo(1), InstanceOf("wall")));
  other.SetEntityLibrary(&library);
  const auto isAbove5 = [](const UpgradableComponent* component) { return component->MaxLevel() > 5; };
  // The own maximum of 1 fails the filter, so the 7 of "wall" is returned.
  EXPECT_EQ(other.TryGetComponent<UpgradableComponent>(isAbove5)->MaxLevel(), 7);

  // Without its InstanceComponent the entity loses the whole chain at once, and just its own
  // transform remains.
  EXPECT_TRUE(entity.DestroyComponent(entity.TryGetComponent<InstanceComponent>()));
  EXPECT_THAT(Shown<Component>(entity), ElementsAre("TransformComponent"));
}

TEST(Entity, NeedsTheLibraryOnlyToFallBack) {
  Entity entity(StoredEntity("a", Level(2), InstanceOf("wall")));
  // The own level answers this query before a blueprint is needed. The transform below is not
  // among the own components, so "wall" must be resolved, which fails first for want of a library
  // and then because the library is empty.
  EXPECT_TRUE(entity.HasComponent<LevelComponent>());
  EXPECT_THAT(
      [&] { entity.HasComponent<TransformComponent>(); },
      ThrowsMessage<std::runtime_error>("[Entity] No EntityLibrary injected to resolve blueprint references from."));
  EntityLibrary library(Stored({}));
  entity.SetEntityLibrary(&library);
  EXPECT_THAT([&] { entity.HasComponent<TransformComponent>(); },
              ThrowsMessage<MissingBlueprintException>("Blueprint wall is missing"));
  entity.TryGetComponent<InstanceComponent>()->SetBlueprint("");
  EXPECT_FALSE(entity.HasComponent<TransformComponent>());
}

TEST(Entity, TellsWhatIsAddedAndRemoved) {
  Entity entity("a");
  EntityTrace trace(&entity);
  // The callback runs when the component is attached and can be found, but before Changed is
  // raised. Setup done in it is therefore complete by the time listeners hear of the component.
  auto* level = entity.AddComponent<LevelComponent>([&](LevelComponent* added) {
    EXPECT_EQ(added->Owner(), &entity);
    EXPECT_EQ(entity.TryGetComponent<LevelComponent>(), added);
    EXPECT_THAT(trace.events, IsEmpty());
  });
  Component* copy = entity.AddComponentClone(*level);
  EXPECT_TRUE(entity.DestroyComponent(level));
  // The pointer is still read after the component was destroyed, so the object must outlive its
  // removal. Destroying it again returns false and raises no event.
  EXPECT_EQ(level->Owner(), nullptr);
  EXPECT_FALSE(entity.DestroyComponent(level));
  EXPECT_EQ(entity.TryGetComponent<LevelComponent>(), copy);
  // Disposal raises one event while the clone is still attached, hence "destroy 1", and no
  // separate removal for the clone.
  entity.Dispose();
  EXPECT_FALSE(entity.HasComponent<LevelComponent>());
  EXPECT_THAT(trace.events, ElementsAre("added Game.Core.LevelComponent", "added Game.Core.LevelComponent",
                                        "removed Game.Core.LevelComponent", "destroy 1"));
}

TEST(Entity, TakesOneBlueprintOnly) {
  Entity entity("a");
  entity.AddComponent<InstanceComponent>();
  EXPECT_THAT(
      [&] { entity.AddComponent<InstanceComponent>(); },
      ThrowsMessage<std::runtime_error>("[Entity] There is allready a blueprint registered, only one is allowed"));
}

TEST(Entity, StoresChangesOnlyWhenWritten) {
  Entity entity(StoredEntity("a", Level(3)));
  entity.TryGetComponent<LevelComponent>()->SetLevel(8);
  entity.AddComponent<TransformComponent>()->SetPosition(Fixed3::One);
  // The clone is built from the stored form, so it has level 3 and not the 8 set above. After
  // WriteComponents the copy has both the 8 and the new transform. Clone also gives a new id,
  // whereas Copy keeps "a".
  const auto stale = entity.Clone();
  entity.WriteComponents();
  const auto written = entity.Copy();
  EXPECT_EQ(stale->TryGetComponent<LevelComponent>()->Level(), 3);
  EXPECT_EQ(stale->UID().size(), 36u);
  EXPECT_NE(stale->UID(), NewEntityId());
  EXPECT_EQ(written->UID(), "a");
  EXPECT_EQ(written->TryGetComponent<LevelComponent>()->Level(), 8);
  EXPECT_EQ(GetPosition(written.get()), Fixed3::One);
}

TEST(Entity, FlattensWhatItShows) {
  EntityLibrary library(Stored({StoredEntity("wall", Level(1), UpgradableTo(7))}));
  Entity placed(StoredEntity("placed", core::TransformComponent(), InstanceOf("wall")));
  placed.SetEntityLibrary(&library);
  // Flattening turns inherited components into own ones, leaves out the InstanceComponent and
  // appends a CloneComponent that names the source. The second copy is taken from "0" but still
  // names "placed", because an existing origin is kept.
  const auto first = placed.FlattenedCopy("0");
  const auto second = first->FlattenedCopy("1");
  EXPECT_THAT(Shown<Component>(*first),
              ElementsAre("TransformComponent", "LevelComponent", "UpgradableComponent", "CloneComponent"));
  EXPECT_EQ(first->TryGetComponent<CloneComponent>()->OriginalEntityUID(), "placed");
  EXPECT_EQ(second->TryGetComponent<CloneComponent>()->OriginalEntityUID(), "placed")
      << "of two origins the first counts";

  // The three are independent from here on: "0" changes to 5, while "placed" still reads the 1 of
  // "wall" and "1" has its own 1.
  RequireComponent<LevelComponent>(first.get())->SetLevel(5);
  EXPECT_EQ(LevelOf(&placed), 1);
  EXPECT_EQ(LevelOf(second.get()), 1);
}

TEST(Entity, WritesIntoAnOwnCopyOfABlueprintsComponent) {
  EntityLibrary library(Stored({StoredEntity("wall", Level(1), core::TransformComponent())}));
  Entity placed(StoredEntity("placed", InstanceOf("wall")));
  placed.SetEntityLibrary(&library);
  // The level is merely inherited, so RequireComponent first gives the entity a copy of its own.
  // Writing to what TryGetComponent returns would hit the shared blueprint, which throws as shown
  // below.
  RequireComponent<LevelComponent>(&placed)->SetLevel(4);
  EXPECT_EQ(LevelOf(&placed), 4);
  EXPECT_EQ(LevelOf(library.Get("wall")), 1);
  EXPECT_THROW(library.Get("wall")->TryGetComponent<LevelComponent>()->SetLevel(9), std::logic_error);
  // Blueprints are closed to new components as well as to new values.
  EXPECT_THROW(library.Get("wall")->AddComponent<TransformComponent>(), std::logic_error);
  EXPECT_THROW(SetPosition(library.Get("wall"), Fixed3::One), std::logic_error);
}

TEST(Entity, IsNotWrittenWhenItCouldNotBeRead) {
  core::Entity stored = StoredEntity("a", Level(3), Level(4), Level(5));
  stored.mutable_scomponents(1)->set_type_url("type.googleapis.com/game.core.Missing");
  Entity entity(stored);
  // Unpacking stops at the second component: level 3 is already attached, level 5 is never read.
  // Later lookups work with what is there and do not throw again.
  EXPECT_THAT([&] { entity.ParseInitialize(); },
              ThrowsMessage<std::runtime_error>("[AnyUtils] No descriptor found for: game.core.Missing"));
  EXPECT_EQ(LevelOf(&entity), 3) << "what was read before stays";
  EXPECT_THROW(entity.WriteComponents(), std::logic_error) << "the third component would be lost";
  EXPECT_THROW(entity.FlattenedCopy("b"), std::logic_error);
}

TEST(Entity, MayGainComponentsBeforeAndDuringALoop) {
  Entity entity("a");
  // The range is taken while the entity is empty and looks at the components anew when a loop
  // begins. A loop visits just those present at its start: the passes see 1, 2 and 4 levels and
  // leave 2, 4 and 8.
  const auto levels = entity.GetComponents<LevelComponent>();
  entity.AddComponent<LevelComponent>();
  for (const int expected : {1, 2, 4}) {
    int visited = 0;
    for (const LevelComponent* level : levels) {
      // Ends the test if a loop also visits the clones it adds, as it would then never finish.
      ASSERT_LE(++visited, expected);
      entity.AddComponentClone(*level);
    }
    EXPECT_EQ(visited, expected);
  }
}

TEST(Entity, RefusesChangesWhileSomebodyGoesThroughIt) {
  Entity entity(StoredEntity("a", Level(3), Level(4)));
  // Adding during a loop is allowed, but removing an own component that the loop is going through
  // throws.
  EXPECT_THROW(for (LevelComponent* component
                    : entity.GetComponents<LevelComponent>()) entity.DestroyComponent(component);
               , std::logic_error);
}

TEST(Entity, MayLoseItsBlueprintWhileSomebodyGoesThroughIt) {
  EntityLibrary library(Stored({StoredEntity("wall", Level(1), UpgradableTo(7))}));
  Entity entity(StoredEntity("a", InstanceOf("wall")));
  entity.SetEntityLibrary(&library);
  int shown = 0;
  for (const Component* component : entity.GetComponents<Component>()) {
    ++shown;
    // The loop shows the InstanceComponent, then the two components of "wall". At the first of
    // those the reference is destroyed, yet the loop goes on to the second. There the lookup finds
    // nothing, so DestroyComponent is called with null and has to accept it.
    if (component->Owner() != &entity) entity.DestroyComponent(entity.TryGetOwnComponent<InstanceComponent>());
  }
  EXPECT_EQ(shown, 3);
}

/// Destroys another component when it is disposed, as an expired effect can.
class Parasite final : public TestComponent<Parasite> {
 public:
  void Dispose() override {
    ++disposals;
    // Owner can be null once the component is detached, so the host is looked up only while there
    // is one.
    if (Entity* owner = Owner()) {
      if (auto* host = owner->TryGetComponent<LevelComponent>()) owner->DestroyComponent(host);
    }
  }
  int disposals = 0;
};

TEST(Entity, ComponentsStayReadableAfterTheirEnd) {
  RegisterTestComponent<Parasite>();
  Entity entity(StoredEntity("a", Level(3)));
  auto* level = entity.TryGetComponent<LevelComponent>();
  // The parasite sits between two components, so during disposal it destroys one that comes before
  // it while another still follows.
  auto* parasite = entity.AddComponent<Parasite>();
  entity.AddComponent<TransformComponent>();
  entity.Dispose();
  // A second disposal must do no harm, and the level must still be readable after both. How often
  // the parasite is disposed is left open, so the test asks for at least once.
  entity.Dispose();
  EXPECT_EQ(level->Level(), 3);
  EXPECT_GE(parasite->disposals, 1);
}

TEST(EntityLibrary, NamesWhatIsWrongWithADocument) {
  // The library unpacks its entities on construction, so a bad component shows up at load time,
  // and the message names the entity that has it.
  core::Entity bad = StoredEntity("knight", Level(1), Level(2));
  bad.mutable_scomponents(1)->set_type_url("type.googleapis.com/game.core.Missing");
  EXPECT_THAT(
      [&] {
        EntityLibrary(Stored({StoredEntity("good", Level(1)), bad}));
      },
      ThrowsMessage<std::runtime_error>(
          HasSubstr("entities: 'knight': [AnyUtils] No descriptor found for: game.core.Missing")));
  EXPECT_THAT(
      [] {
        // A lookup that follows blueprints from "a" to "b" and back would never end, so the
        // constructor rejects the circle.
        EntityLibrary(Stored({StoredEntity("a", InstanceOf("b")), StoredEntity("b", InstanceOf("a"))}));
      },
      ThrowsMessage<std::runtime_error>(HasSubstr("leads back to itself")));
}

TEST(EntityLibrary, FindsTheLastOfAnId) {
  EntityLibrary library(
      Stored({StoredEntity("a", Level(1)), StoredEntity("", Level(2), InstanceOf("")), StoredEntity("a", Level(3))}));
  // The later "a" wins the lookup by id, but both stay in Members, which therefore counts three.
  EXPECT_EQ(LevelOf(library.Get("a")), 3);
  EXPECT_EQ(LevelOf(library.Get("")), 2);
  EXPECT_EQ(library.Get("b"), nullptr);
  EXPECT_EQ(library.Members().size(), 3u);
  // A copy is a different object and still counts as contained, while a flattened copy with the
  // same id does not. Contains thus goes by neither the address nor the id alone.
  EXPECT_TRUE(library.Contains(library.Get("a")->Copy().get()));
  EXPECT_FALSE(library.Contains(library.Get("a")->FlattenedCopy("a").get()));
}

TEST(EntityLibraryThreads, ShareBlueprints) {
  EntityLibrary library(Stored({StoredEntity("wall", Level(1), core::TransformComponent()),
                                StoredEntity("tower", UpgradableTo(7), InstanceOf("wall"))}));
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([&library, thread] {
      // The threads have sets of their own but register the same blueprint objects, so
      // registering, reading and flattening must all tolerate concurrent use.
      EntitySet match(true);
      for (Entity* blueprint : library) match.Register(blueprint);
      for (int i = 0; i < 200; ++i) {
        const auto copy = match.Get("tower")->FlattenedCopy(std::to_string(i));
        // The threads write levels 2 to 5, never the 1 of the blueprint, so a write that reached
        // the shared component would show up in the check of "tower" below.
        RequireComponent<LevelComponent>(copy.get())->SetLevel(thread + 2);
        SetPosition(copy.get(), Fixed3::One * thread);
        EXPECT_EQ(LevelOf(copy.get()), thread + 2);
        EXPECT_EQ(LevelOf(match.Get("tower")), 1);
      }
      // Each set is disposed while other threads may still be reading, so this must leave the
      // blueprints alive.
      match.Dispose();
    });
  }
  // The threads hold a reference to the library and must end before it goes out of scope.
  for (std::thread& thread : threads) thread.join();
}

}  // namespace
}  // namespace game
