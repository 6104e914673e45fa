// Checks the graphics, showcases and stories of all units that a player can own against the game data.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/files.h"
#include "client/content/resource_manager_service.h"
#include "client/player/units/unit_lookups.h"
#include "client/toolkit/fixed_conversions.h"
#include "client/units/components_display.h"
#include "engine/animation/clip_player.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/instantiate.h"
#include "schemas/abilities.pb.h"
#include "simulation/abilities/ability_units.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/combat/add_components_attack_component.h"
#include "simulation/combat/animation_component.h"
#include "simulation/combat/melee_unit_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/entities/type_cache.h"
#include "simulation/navigation/jump_component.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/name_components.h"
#include "tests/client/client_app.h"
#include "tests/engine/animation/missing_targets.h"
#include "tests/project_folders.h"

namespace game {
namespace {

// Loads the blueprint library anew for each test and keeps in `units_` the blueprints with an
// `InventoryUnitComponent`, which the tests take for the units that a player can own. The entries
// of `units_` are plain pointers to what `library_` hands out, so the library has to be held for
// as long as they are used.
class UnitGraphics : public testing::Test {
 protected:
  UnitGraphics() {
    const auto request = Services::Get<ResourceManagerService>().LoadBlueprints();
    // Runs frames until the request is finished, but 100 at most, so that this loop ends even if
    // the load does not.
    for (int i = 0; i < 100 && !request->IsFinished(); ++i) app_.Frames(1);
    library_ = request->GetAsset();
    size_t position = 0;
    // `position` is the cursor of the walk: `Next` moves it on, and a null result ends the loop.
    while (const Entity* blueprint = library_->Next(&position)) {
      if (blueprint->HasComponent<InventoryUnitComponent>()) units_.push_back(blueprint);
    }
    // Without a unit, the loops of the tests below would check nothing and still pass.
    EXPECT_THAT(units_, testing::Not(testing::IsEmpty()));
  }

  // Each call makes another instance, so what a test does to one graphic doesn't touch the next
  // one of the same name.
  Ref<SceneObject> Show(const std::string& name) { return Instantiate(*app_->GetAssets().Load<SceneObject>(name)); }

  ClientApp app_;
  std::shared_ptr<const EntityLibrary> library_;
  std::vector<const Entity*> units_;
};

// Collects the clips that a unit's attacks name, from whichever of the five components it has; the
// others are skipped. The result is a set, because a clip may stand in several lists and needs
// just one check. A unit without such components gives an empty set.
std::set<std::string> GetAttackAnimations(const Entity& unit) {
  std::set<std::string> names;
  const auto add = [&](const auto& list) { names.insert(list.begin(), list.end()); };
  // A generic lambda, because the two weapon components are different types that merely store
  // lists with the same names. The same goes for `addAbility`.
  const auto addWeapon = [&](const auto* weapon) {
    if (!weapon) return;
    add(weapon->Stored().regularattackanimations());
    add(weapon->Stored().criticalattackanimations());
  };
  const auto addAbility = [&](const auto* ability) {
    if (ability) add(ability->Stored().attackanimations());
  };
  addWeapon(unit.TryGetComponent<MeleeUnitComponent>());
  addWeapon(unit.TryGetComponent<RangedUnitComponent>());
  addAbility(unit.TryGetComponent<SupportUnitAttackComponent>());
  addAbility(unit.TryGetComponent<AddComponentsAttackComponent>());
  addAbility(unit.TryGetComponent<SpawnTriggerUnitComponent>());
  return names;
}

TEST_F(UnitGraphics, HaveEveryClipThatTheSimulationPlaysAndAttackInItsTime) {
  for (const Entity* unit : units_) {
    SCOPED_TRACE(*GetGraphic(unit));
    const Ref<SceneObject> graphic = Show(*GetGraphic(unit));
    const Ref<ClipPlayer> player = graphic->GetComponentInChildren<ClipPlayer>();
    ASSERT_TRUE(player);
    EXPECT_THAT(FindMissingAnimationTargets(*graphic), testing::IsEmpty());

    // Each unit needs "death", and its components decide on the rest. One that both walks and
    // jumps needs 1 + 3 + 4 = 8 clips.
    std::vector<std::string> clips = {"death"};
    if (unit->HasComponent<NavigationAgentComponent>()) clips.insert(clips.end(), {"idle", "move", "stunned"});
    if (unit->HasComponent<JumpComponent>()) clips.insert(clips.end(), {"jump", "fly_up", "fly_down", "land"});
    for (const std::string& clip : clips) EXPECT_TRUE(player->HasClip(clip)) << clip;

    for (const std::string& attack : GetAttackAnimations(*unit)) {
      // This one is an assertion, unlike the check of the clips above, because the state of that
      // clip is dereferenced two lines further down.
      ASSERT_TRUE(player->HasClip(attack)) << attack;
      const Fixed duration = ToFixed(unit->TryGetComponent<AnimationComponent>()->GetAnimation(attack)->sduration());
      // The simulation times an attack by its own data and not by the clip, so the two lengths
      // have to agree to 0.01. For a stored duration of 1.2, a clip of 1.195 passes and one of
      // 1.22 fails.
      EXPECT_NEAR(player->FindState(attack)->Length(), static_cast<float>(duration), 0.01f) << attack;
    }
  }
}

TEST_F(UnitGraphics, EachHasACheapModelOfItsOwnWhichItsShowcaseShowsToo) {
  // Models are compared by address: two units that load the same model asset collide here, while
  // two assets with equal meshes would not.
  std::set<const Model*> models;
  for (const Entity* unit : units_) {
    SCOPED_TRACE(*GetGraphic(unit));
    const Ref<Model> model = Show(*GetGraphic(unit))->GetComponentInChildren<ModelRenderer>()->GetModel();
    EXPECT_TRUE(models.insert(&*model).second) << "Another unit has the same model.";
    // Three indices make a triangle, so the coarse mesh of a hero may have up to 3600 indices and
    // that of another unit up to 2550.
    EXPECT_LE(model->GetMesh(Detail::Coarse).Data().Indices.size() / 3, IsHero(unit) ? 1200u : 850u);

    const Ref<SceneObject> showcase = Show(GetGachaModel(unit));
    // The showcase must refer to the very model of the unit's graphic; a copy of it under another
    // name fails.
    EXPECT_EQ(showcase->GetComponentInChildren<ModelRenderer>()->GetModel(), model);
    EXPECT_THAT(FindMissingAnimationTargets(*showcase), testing::IsEmpty());
  }
}

// The inspector frames a model by that size, and plays its first clip besides the default one.
TEST_F(UnitGraphics, ShowcasesHaveTheSizeOfTheirDataAndAnActionThatIsHeard) {
  for (const Entity* unit : units_) {
    SCOPED_TRACE(GetGachaModel(unit));
    const Ref<SceneObject> showcase = Show(GetGachaModel(unit));
    const Ref<ClipPlayer> player = showcase->GetComponentInChildren<ClipPlayer>();
    // The two states are the default one and the action, which is expected at the back. A third
    // state would leave open which one the next line looks at, so the test stops here.
    ASSERT_EQ(player->States().size(), 2u);
    // A clip with at least one event passes for one that is heard. What the event plays is not
    // looked at.
    EXPECT_THAT(player->States().back().Clip()->Events(), testing::Not(testing::IsEmpty()));

    // The vertices are measured in world space as the player poses them, so a frame has to run
    // first.
    app_.Frames(1);
    const Ref<ModelRenderer> model = showcase->GetComponentInChildren<ModelRenderer>();
    // Grows from zero to the largest values found, so vertices below the ground don't count, and
    // depth is left out. Vertices at (-0.8, 1.5) and (0.6, 2) give (0.8, 2). As x is measured from
    // the world's origin, the showcase has to stand there.
    Vector2 size{0};  // from the middle to the side, and from the ground to the top
    for (size_t i = 0; i < model->SurfaceMesh()->Data().Positions.size(); ++i) {
      const Vector3 vertex = model->VertexInWorld(i);
      size = glm::max(size, Vector2(std::abs(vertex.x), vertex.y));
    }
    // Extents are half sizes. The x of `size` is half a width already and is compared as it is,
    // but its y is a whole height, hence the factor 2: an extent of 1 asks for a height between
    // 1.7 and 2.3.
    const Vector3 extents = ToVector3(unit->TryGetComponent<GachaModelComponent>()->ModelExtents());
    EXPECT_NEAR(size.x, extents.x, 0.7f);
    EXPECT_NEAR(size.y, 2 * extents.y, 0.3f);
    // Takes the showcase away at once, so that they don't pile up in the scene from unit to unit.
    showcase->DestroyImmediate();
  }
}

TEST_F(UnitGraphics, EachHasAStoryOfItsOwnWithAChapterForEveryRank) {
  const Translations::Table& terms = App::Current().GetTranslations().Terms();
  std::set<std::string> stories;
  for (const Entity* unit : units_) {
    const std::string path = GetLorePath(unit).value();
    EXPECT_TRUE(stories.insert(path).second) << path;
    // A hero with five rank-ups needs exactly six chapters, any other unit exactly one. The
    // requirements are asked for only if the unit is a hero.
    EXPECT_EQ(GetLoreChaptersCount(unit), 1 + (IsHero(unit) ? GetRankUpRequirements(unit)->size() : 0))
        << "lore.csv needs a chapter, and one more for each rank of a hero: " << path << "0_text";
    std::vector<std::string> wanted = {path + "title", path + "summary"};
    // Help is optional, but a unit that has the component needs both terms, built from the base of
    // its name.
    if (unit->HasComponent<UnitHelpComponent>()) {
      const std::string help = GetNameBase(unit).value() + "_help_";
      wanted.insert(wanted.end(), {help + "title", help + "text_0"});
    }
    for (const std::string& term : wanted) EXPECT_TRUE(terms.contains(term)) << term;
  }
  // This goes through the whole table and not just the terms of the stories: no term of the game
  // may have an empty text in any of its languages.
  for (const auto& [term, texts] : terms) EXPECT_THAT(texts, testing::Not(testing::Contains(""))) << term;
}

// Takes the effects from the schema instead of a list kept here, so a new message for a status
// effect is checked without a change to this test.
TEST(StatusEffects, EachHasALook) {
  const std::string looks = ReadFile(SourceFolder() / "content/assets/battle/effects/status.yaml");
  // The unit itself fades, and those who degenerate are shown by their health bar alone.
  const std::set<std::string> withoutOne = {"InvisiblityComponent", "HealthDegenerationComponent"};
  // `StunnedComponent` only serves to reach the descriptor of the file that declares it, whose
  // messages are then gone through.
  const google::protobuf::FileDescriptor& abilities = *core::StunnedComponent::descriptor()->file();
  int effects = 0;
  for (int i = 0; i < abilities.message_type_count(); ++i) {
    const std::string& name = abilities.message_type(i)->name();
    const ComponentType* type = TypeCache::Get("Game.Core." + name);
    // The schema file also holds messages that are no status effects, and a message may have no
    // registered type at all. Both are passed over and not counted.
    if (!type || !type->Is(component_type<BaseStatusEffect>)) continue;
    ++effects;
    // Compares "has no line" with "is an exception", so it fails both ways: for an effect that
    // lacks its line, and for an exception that has one. The line is searched as exact text, so a
    // different spacing in status.yaml counts as missing.
    EXPECT_EQ(looks.find("{type: Game.Core." + name + "}") == std::string::npos, withoutOne.contains(name))
        << name << " needs a line in status.yaml, or nobody sees it.";
  }
  // Guards against a loop that finds next to nothing, for example after the messages have moved to
  // another file.
  EXPECT_GT(effects, 10);
}

// A missing one has to be added to the lists in `components_display.cc`.
TEST_F(UnitGraphics, TheInspectorListsAllThatTheirComponentsTellOfThemselves) {
  const Ref<SceneObject> object = SceneObject::Create("Inspector");
  const Ref<UnitInspectComponentsDisplay> inspector = object->AddComponent<UnitInspectComponentsDisplay>();
  // A `ComponentStat` is a variant whose alternatives all derive from `ComponentStatBase`, so one
  // visitor that takes the base reads the name of each.
  const auto nameOf = [](const ComponentStat& stat) {
    return std::visit([](const ComponentStatBase& any) { return any.NameTerm; }, stat);
  };
  for (const Entity* unit : units_) {
    // A multiset, because two components may each have a row of the same name, and then the
    // inspector has to list both.
    std::multiset<std::string> listed;
    for (const ComponentStat& stat : inspector->GetStatsForEntity(*unit)) listed.insert(nameOf(stat));
    for (const Component* component : unit->GetComponents<Component>()) {
      const auto* described = ComponentAs<IComponentDescription>(component);
      if (!described || ComponentAs<BaseStatusEffect>(component)) continue;
      for (const ComponentStat& stat : described->GetDescription(1, -1).ComponentStats) {
        const std::string name = nameOf(stat);
        if (name.empty()) continue;  // it stands for another blueprint's components
        const auto found = listed.find(name);
        EXPECT_TRUE(found != listed.end()) << unit->UID() << ": " << component->Type().name << ", " << name;
        // Erasing by iterator uses up a single row, where erasing by name would remove all equal
        // ones. If two components tell of the same stat and the inspector lists it once, the
        // second finds nothing and fails. Rows left over at the end are accepted.
        if (found != listed.end()) listed.erase(found);
      }
    }
  }
}

/// The rows that a component can fill on a unit's screen, each with its explanation. For an effect that it gives to
/// others, that is the name again, because the effect's own rows explain it.
std::map<std::string, std::string> GetRows(const Component& component) {
  std::map<std::string, std::string> rows;
  const auto* described = ComponentAs<IComponentDescription>(&component);
  if (!described) return rows;
  for (const ComponentStat& stat : described->GetDescription(1, -1).ComponentStats) {
    if (const auto* given = std::get_if<ComponentStatComponent>(&stat)) {
      // A given component may give others in turn, so this recurses. The nested call has already
      // dropped the rows without a meaning of their own, so an effect that has only such rows
      // comes back empty and gets no name row either.
      const std::map<std::string, std::string> more = GetRows(*given->Value);
      if (!more.empty()) rows[GetNameTerm(*given->Value)] = GetNameTerm(*given->Value);
      rows.insert(more.begin(), more.end());
    } else {
      std::visit([&](const ComponentStatBase& row) { rows[row.NameTerm] = row.DescriptionTerm; }, stat);
    }
  }
  rows.erase("");                           // another blueprint's rows stand there
  rows.erase("Components/stat_component");  // the effect's own row says it
  return rows;
}

TEST_F(UnitGraphics, EachStatHasANameAnIconAndAnExplanation) {
  const Translations::Table& terms = App::Current().GetTranslations().Terms();
  const Ref<StatStyleLibrary> styles = app_->GetAssets().Load<StatStyleLibrary>("styles/stats.yaml");
  // Gathers what is missing instead of failing at once: many blueprints share a stat, and the set
  // names each gap a single time in one message.
  std::set<std::string> missing;
  size_t position = 0;
  // Walks through the whole library and not just `units_`, since other blueprints have components
  // with rows too.
  while (const Entity* blueprint = library_->Next(&position)) {
    for (const Component* component : blueprint->GetComponents<Component>()) {
      for (const auto& [name, explanation] : GetRows(*component)) {
        if (!styles->GetEntry(name)) missing.insert("an icon in styles/stats.yaml for " + name);
        if (!terms.contains(name)) missing.insert("a text in unit_screen.csv for " + name);
        if (!terms.contains(explanation)) missing.insert("an explanation in unit_screen.csv for " + name);
      }
    }
  }
  EXPECT_THAT(missing, testing::IsEmpty());
}

}  // namespace
}  // namespace game
