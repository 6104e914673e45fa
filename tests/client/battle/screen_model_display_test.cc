/*
 * Checks how a unit's model is shown on a screen, with small assets from a test host in place of
 * the game's content. Each test spawns objects in the same ContentApp, runs some frames and
 * compares the names of the children that are left. The first test must fill in the catalogue and
 * load the content before it spawns the display, because the display finds its models through that
 * catalogue.
 */
#include "client/battle/unused/screen_model_display.h"

#include "client/app/client_setup.h"
#include "schemas/client/resources.pb.h"
#include "tests/client/content/content_host.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> ChildNames(const SceneObject& object) {
  std::vector<std::string> names;
  for (const SceneObject* child : object.Children()) names.push_back(child->Name());
  return names;
}

// The one string serves as the unit's ID and as its graphic. An empty string makes a unit that has
// no model to show.
Shared<Entity> MakeUnitWithGraphic(const std::string& graphic) {
  const auto unit = std::make_shared<Entity>(graphic);
  unit->AddComponent<GraphicComponent>()->SetGraphic(graphic);
  return unit;
}

class ModelsOnScreens : public testing::Test {
 protected:
  ContentApp app_{
      {{"display.yaml", "{active: false, ScreenModelDisplay: {hideIfUnavailable: true}}"},
       {"knight.yaml", "{Transform: {position: 5}, SpawnOnDestruction: {objects: [debris.yaml], lifeTime: 2}}"},
       {"wolf.yaml", "{}"},
       {"debris.yaml", "{}"}},
      [](AppOptions& options) {
        options.Classes = ClassRegistry();  // the whole client includes the classes of its content
        SetUpClient(options);
      }};
};

TEST_F(ModelsOnScreens, ShowOnlyTheLatestUnitAndLeaveNoDebris) {
  ResourceManager catalogue;
  for (const std::string name : {"knight", "wolf"}) {
    catalogue.add_items()->set_uid(name);
    catalogue.mutable_items()->rbegin()->add_variations()->add_lods()->set_url("Resources/" + name + ".yaml");
  }
  app_.Host.Files["resources.config"] = catalogue.SerializeAsString();
  ASSERT_TRUE(app_.LoadContent());
  const Ref<SceneObject> object = app_.Spawn("display");
  const Ref<ScreenModelDisplay> display = object->GetComponent<ScreenModelDisplay>();
  // Sets the units one after another with no frame between them, so that a later one overtakes the
  // loading of an earlier one. The three frames then let the last one appear.
  const auto show = [&](std::initializer_list<Shared<Entity>> units) {
    for (const Shared<Entity>& unit : units) display->SetData(unit);
    app_.Frames(3);
    return ChildNames(*object);
  };
  const Shared<Entity> knight = MakeUnitWithGraphic("knight"), wolf = MakeUnitWithGraphic("wolf");

  EXPECT_THAT(show({wolf, knight}), ElementsAre("knight"));
  const Ref<SceneObject> model = object->Children()[0];
  // The knight's own file puts it at 5, but as a model on a screen it must stand at the origin of
  // its parent.
  EXPECT_EQ(model->GetTransform().Position(), Vector3(0));
  show({knight});
  // Setting the same unit again must keep the model; this reference would be null if it had been
  // built anew.
  EXPECT_TRUE(model);
  // The knight spawns debris when it is destroyed, so a list with nothing but the wolf shows that
  // this was suppressed.
  EXPECT_THAT(show({wolf}), ElementsAre("wolf"));
  EXPECT_THAT(show({knight, MakeUnitWithGraphic("")}), IsEmpty());
  // A unit without a graphic leaves the object active and empty, while no unit at all deactivates
  // it, as hideIfUnavailable asks.
  EXPECT_TRUE(object->IsActive());
  EXPECT_THAT(show({knight, nullptr}), IsEmpty());
  EXPECT_FALSE(object->IsActive());
}

TEST_F(ModelsOnScreens, LeaveDebrisForAWhileElsewhere) {
  const Ref<SceneObject> anchor = SceneObject::Create("Anchor");
  app_.Spawn("knight", anchor.Get())->DestroyImmediate();
  ASSERT_THAT(ChildNames(*anchor), ElementsAre("debris"));
  EXPECT_EQ(anchor->Children()[0]->GetTransform().Position(), Vector3(5));
  // One frame of 2.1 s is enough to pass the debris' lifetime of 2 s.
  app_.Frames(1, 2.1);
  EXPECT_THAT(ChildNames(*anchor), IsEmpty());
  app_.Spawn("knight", anchor.Get());  // it goes with its parent, which must work too
}

}  // namespace
}  // namespace game
