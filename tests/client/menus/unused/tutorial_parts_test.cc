/*
 * Builds one screen full of targets and attaches a tutorial step for each part under test, then
 * checks when hooks complete their steps, what behaviours do, which requirements are met and which
 * settings are refused. Lesson holds the app, the screen and a list of the events it hears; most
 * tests make one from a list of YAML settings. Those settings come from a table whose rows are
 * matched to the steps by position, so the table, the parts and the steps have to stay in the same
 * order. Messages pushed to the client stand for the server's, and time passes only when a test
 * runs frames or waits.
 */
#include "client/battle/effects/basic_effect.h"
#include "client/flow/screen_parts.h"
#include "client/menus/army/army_slots.h"
#include "client/menus/army/unit_library.h"
#include "client/menus/keys/forge_display.h"
#include "client/menus/tutorial/tutorial_progress.h"
#include "client/menus/tutorial/tutorial_step.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/player/units/player_army.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/unused/animate_image_fill.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "simulation/entities/entity_library.h"
#include "tests/client/client_app.h"
#include "tests/client/player/offline_player.h"

// Further parts that tutorials can be made of.

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// An effect that runs until it is stopped.
class Spark final : public SceneComponent, public IBasicEffect {
 public:
  void Play() override { isPlaying_ = true; }
  void Stop() override { isPlaying_ = false; }
  bool IsPlaying() const override { return isPlaying_; }

 private:
  // It plays from the start, so the hook has something to wait for and the Stop command has
  // something to change.
  bool isPlaying_ = true;
};

// The targets that the settings name, all children of one root. The meter starts at 0, because the
// test of the behaviours expects it not to be full before its step is shown. The text has to end
// with a line break and stay unindented at the top level, since MakeScreen appends the steps as
// further children of the same root.
constexpr char THINGS[] = R"(
RectTransform: {}
Canvas: {}
GraphicRaycaster: {}
/Meter: {RectTransform: {}, Image: {type: Filled, fillAmount: 0}, AnimateImageFill: {}}
/Spark: {Spark: {}}
/Press: {RectTransform: {}, Button: {}, UIAudio: {clickAudio: sounds/ui/page.yaml}}
/Card: {RectTransform: {}, DragHandler: {}}
/Unit: {use: menus/army/unit_entry.yaml, RectTransform: {position: [-300, -200]}}
/Slots:
  RectTransform: {}
  /Hero: {use: menus/army/slot.yaml, RectTransform: {position: [0, 200]}}
  /Taken: {use: menus/army/slot.yaml, RectTransform: {position: [150, 200]}}
  /Free: {use: menus/army/slot.yaml, RectTransform: {position: [300, 200]}}
  /Last: {use: menus/army/slot.yaml, RectTransform: {position: [450, 200]}}
/Forge: {use: menus/keys/forge.yaml}
/Course:
  RectTransform: {}
  TutorialProgress: {progressChapters: [store, event], progressText: Count, progressFill: Fill}
  /Count: {RectTransform: {}, Label: {style: fonts/text.yaml}}
  /Fill: {RectTransform: {}, Image: {type: Filled}}
)";

class Lesson;

// A row of the hook test. Settings becomes the content of a step's Part, and both functions act on
// the same Lesson, Other first.
struct Hook {
  const char* Settings;
  /// Must not complete the step.
  void (*Other)(Lesson&);
  // Has to complete the step within the second that the test waits afterwards. It may do nothing
  // if waiting is all it takes.
  void (*Awaited)(Lesson&);
};

// A row of the behaviour test. HasActed is asked before the step is activated and again
// afterwards, and the answer has to turn from false to true.
struct Behaviour {
  const char* Settings;
  bool (*HasActed)(Lesson&);
};

/// A screen full of things, and a step for each part of the tutorial that is tested.
class Lesson {
 public:
  // The order matters: Spark is registered before a screen that uses it is spawned, the messages
  // arrive before the screen opens, and Events listens before Open, so that it also has what parts
  // fire while the screen comes up.
  explicit Lesson(const std::vector<std::string>& parts)
      : App({{"lesson.yaml", MakeScreen(parts)}, {"arrow.yaml", "RectTransform: {pivot: [0, 0.5], size: [100, 20]}"}},
            {.Drawing = Draws::Never, .Register = [](const Registries& all) {
               OfflineConnection::Register(all);
               all.Classes.Register<Spark>();
             }}) {
    Push<dtos::inventory::EventProgress>(msgtypes::EventProgress);
    // With -1 as the highest played, the requirement with zozizIndex 1 isn't met, while the one
    // without settings is.
    Push<dtos::inventory::CampaignProgress>(
        msgtypes::CampaignProgress, "unlockedCampaigns: [{id: 0, Difficulties: {0: {highestPlayedZoziz: -1}}}]");
    Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance);
    Push<dtos::inventory::Units>(msgtypes::Units);
    Push<dtos::inventory::Armies>(msgtypes::Armies);
    Push<dtos::inventory::Forges>(msgtypes::Forges);
    Push<dtos::inventory::ProgressKeys>(msgtypes::ProgressKeys);
    Push<dtos::account::ClientData>(msgtypes::ClientData);
    // Only the name is kept, so tests can compare Events with plain strings and count repetitions.
    channel_->EventFired.Subscribe(&Tutorial, [this](const std::string& name, auto&) { Events.push_back(name); });
    // A null list is recorded as "closed all". Otherwise only the first id is, so [army_menu]
    // becomes "closed army_menu".
    Tutorial.ActiveTutorialsClosed.Subscribe(
        &Tutorial, [this](const auto* steps) { Events.push_back("closed " + (steps ? *steps->begin() : "all")); });
    Open();
  }

  // Can be called again: the old screen is destroyed first, and Events keeps what it has heard so
  // far.
  void Open() {
    if (Screen) Screen->DestroyImmediate();
    Screen = App.Spawn("lesson.yaml");
    // The senders get the channel before the first frames run, or events fired in those frames
    // would be missed.
    for (const auto& sender : Screen->GetComponentsInChildren<IEventSender>()) sender->RegisterEventChannel(channel_);
    App.Frames(2);
  }
  // The name is a path below the root. The object and its component have to exist, because nothing
  // here checks for null.
  template <class Component>
  Component& Get(const char* name) {
    return *Screen->FindChild(name)->GetComponent<Component>();
  }
  // Tests rely on getting the steps in the order in which MakeScreen wrote them.
  std::vector<Ref<TutorialStep>> Steps() const { return Screen->GetComponentsInChildren<TutorialStep>(); }
  /// The object of the part whose step is on the screen.
  SceneObject& Part() {
    // Takes the first active step, so this is only useful while one step is shown at a time.
    // Before an activation it throws.
    for (const auto& step : Steps()) {
      if (step->IsActiveOnscreen()) return *step->Owner().FindChild("Part");
    }
    throw std::logic_error("No step is on the screen");
  }
  std::string Count() { return Screen->FindChild("Course/Count")->GetComponent<Label>()->Text(); }

  // Members are initialised in the order of their declaration, and the player is built from the
  // app, so the app has to stay first.
  ClientApp App;
  ScriptedPlayer Player{*App};
  TutorialService& Tutorial = Services::Get<TutorialService>();
  Ref<SceneObject> Screen;
  std::vector<std::string> Events;

 private:
  static std::string MakeScreen(const std::vector<std::string>& parts) {
    std::string screen = THINGS;
    for (size_t i = 0; i < parts.size(); ++i) {
      // Doubled braces are literal ones for fmt. For i = 0 and the part "TutorialHookMouseUp: {}"
      // the line is "/Step#0: {TutorialStep: {stepID: any}, /Part: {TutorialHookMouseUp: {}}}". A
      // part therefore has to be valid inside the braces of a flow mapping.
      screen += fmt::format("/Step#{}: {{TutorialStep: {{stepID: any}}, /Part: {{{}}}}}\n", i, parts[i]);
    }
    return screen;
  }

  std::shared_ptr<EventChannel> channel_ = std::make_shared<EventChannel>();
};

// The time counts from this call: with 60 seconds the key is still being made when the test looks,
// with 0 it is finished at once.
Shared<Forge> MakeForge(int seconds) {
  dtos::inventory::Forge forge;
  forge.set_keyid("embers_alpha");
  forge.set_timeout(seconds);
  return std::make_shared<Forge>(Forge{forge, Time().UtcNow()});
}

// Keeps the order of the rows, so that row i describes step i.
template <class Table>
std::vector<std::string> ListSettings(const Table& table) {
  std::vector<std::string> settings;
  for (const auto& each : table) settings.emplace_back(each.Settings);
  return settings;
}

TEST(TutorialPartsTest, EachHookWaitsForOneThing) {
  // Other is a near miss where there is one: the wrong drag event, "charged" instead of "Charged",
  // a forge that still has a key, a press without the release. The hook for passing time has
  // nothing to do in either function.
  const Hook hooks[] = {
      {"TutorialHookAnimateImageFillDone: {target: Meter}", [](Lesson&) {},
       [](Lesson& lesson) { lesson.Get<AnimateImageFill>("Meter").StartAnimation(0, 1, 0.3f); }},
      {"TutorialHookBasicEffectDone: {target: Spark}", [](Lesson&) {},
       [](Lesson& lesson) { lesson.Get<Spark>("Spark").Stop(); }},
      {"TutorialHookButtonClick: {target: Press}", [](Lesson&) {},
       [](Lesson& lesson) { lesson.Get<Button>("Press").Clicked.Raise(); }},
      {"TutorialHookUnitClicked: {target: Unit}",
       [](Lesson& lesson) { lesson.Get<UnitLibraryEntryDisplay>("Unit").Events.BeganDraggingUnit.Raise(nullptr); },
       [](Lesson& lesson) { lesson.Get<UnitLibraryEntryDisplay>("Unit").Events.UnitClicked.Raise(nullptr); }},
      {"TutorialHookDragHandler: {target: Card, dragType: StoppedDragging}",
       [](Lesson& lesson) { lesson.Get<DragHandler>("Card").BeganDragging.Raise(nullptr); },
       [](Lesson& lesson) { lesson.Get<DragHandler>("Card").StoppedDragging.Raise(nullptr); }},
      {"TutorialHookKeyCrafted: {target: Forge}",
       [](Lesson& lesson) { lesson.Get<ForgeDisplay>("Forge").SetData(MakeForge(60)); },
       [](Lesson& lesson) { lesson.Get<ForgeDisplay>("Forge").SetData(MakeForge(0)); }},
      {"TutorialHookCompleteOnDestroy: {}", [](Lesson&) {}, [](Lesson& lesson) { lesson.Part().DestroyImmediate(); }},
      {"TutorialHookEventReceived: {eventNameToLookFor: Charged}",
       [](Lesson& lesson) { lesson.Part().GetComponent<IInputReceiver>()->ReceiveInput("charged", nullptr); },
       [](Lesson& lesson) { lesson.Part().GetComponent<IInputReceiver>()->ReceiveInput("Charged", nullptr); }},
      {"TutorialHookForgesUpdated: {forgesEmpty: true}",
       [](Lesson&) { Push<dtos::inventory::Forges>(msgtypes::Forges, "forges: [{id: a, keyId: embers_alpha}]"); },
       [](Lesson&) { Push<dtos::inventory::Forges>(msgtypes::Forges, "forges: [{id: a}]"); }},
      {"TutorialHookMouseUp: {}", [](Lesson& lesson) { lesson.Player.Press(Vector2(20, 20)); },
       [](Lesson& lesson) { lesson.Player.Release(); }},
      {"TutorialHookTimePassed: {timeToWait: 0.5}", [](Lesson&) {}, [](Lesson&) {}},
      {"TutorialHookTutorialProgressAnimated: {target: Course}", [](Lesson&) {},
       [](Lesson& lesson) { lesson.Get<TutorialProgress>("Course").StartAnimation(0, 1, 0.3f); }},
  };
  Lesson lesson(ListSettings(hooks));
  // The steps share one screen, and each is activated only after the one before has gone, so
  // Part() finds the right one.
  for (size_t i = 0; const auto& step : lesson.Steps()) {
    const Hook& hook = hooks[i++];
    SCOPED_TRACE(hook.Settings);
    step->Activate();
    lesson.App.Frames(2);
    hook.Other(lesson);
    lesson.App.Frames(2);
    // Proves that neither the activation nor the near miss was enough. For the hook with
    // timeToWait 0.5, the four frames so far also have to take less than half a second.
    EXPECT_TRUE(step->IsActiveOnscreen());
    hook.Awaited(lesson);
    // One second outlasts the animations of 0.3 s and the wait of 0.5 s.
    lesson.Player.Wait(1);
    EXPECT_FALSE(step->IsActiveOnscreen());
  }
  // Covers all rows, including the one that destroys its own part while the step is shown.
  EXPECT_THAT(lesson.App.TakeErrors(), testing::IsEmpty());
}

TEST(TutorialPartsTest, EachBehaviourActsOnceItsStepIsShown) {
  // The course lists two chapters, store and event, so finishing store makes its text "1/2".
  const Behaviour behaviours[] = {
      {"TutorialBehaviourFireEvent: {eventName: ShowArmy}",
       [](Lesson& lesson) { return std::ranges::count(lesson.Events, "ShowArmy") == 1; }},
      {"TutorialBehaviourAnimateImageFill: {target: Meter, animationDuration: 0.5}",
       [](Lesson& lesson) { return lesson.Get<Image>("Meter").FillAmount() == 1; }},
      {"TutorialBehaviourCommandBasicEffect: {target: Spark, command: Stop}",
       [](Lesson& lesson) { return !lesson.Get<Spark>("Spark").IsPlaying(); }},
      {"TutorialBehaviourSetTutorialProgress: {target: Course, doneChapterId: store}",
       [](Lesson& lesson) { return lesson.Count() == "1/2"; }},
      {"TutorialBehaviourDeactivateSteps: {stepsIdsToDeactivate: [army_menu]}",
       [](Lesson& lesson) { return std::ranges::count(lesson.Events, "closed army_menu") == 1; }},
      {"TutorialBehaviourReturnToMain: {}", [](Lesson& lesson) { return lesson.Tutorial.IsReturningToMainMenu(); }},
  };
  Lesson lesson(ListSettings(behaviours));
  for (size_t i = 0; const auto& step : lesson.Steps()) {
    const Behaviour& behaviour = behaviours[i++];
    // Asked first, so that a state which was there all along can't pass for the work of the
    // behaviour.
    EXPECT_FALSE(behaviour.HasActed(lesson)) << behaviour.Settings;
    step->Activate();
    // Leaves room for the meter, which takes 0.5 s to fill.
    lesson.Player.Wait(1.2);
    EXPECT_TRUE(behaviour.HasActed(lesson)) << behaviour.Settings;
    // These steps aren't expected to complete by themselves, so each is taken away before the next
    // one comes.
    step->Deactivate();
  }
}

TEST(TutorialPartsTest, AnArrowLeadsFromAUnitToTheFirstFreeSlotThatTakesIt) {
  // The arrow's pivot is in the middle of its left edge and it is 100 wide, so its local points
  // (0, 0) and (100, 0) are its two ends.
  Lesson lesson(
      {"TutorialBehaviourDragAnimation: {sourceTarget: Unit, destinationTarget: Slots, "
       "templateToInstantiate: arrow.yaml}"});
  Push<dtos::inventory::Units>(msgtypes::Units, "units: [{id: raiders}, {id: wolves}, {id: monks}]");
  // The four slots match Hero, Taken, Free and Last in that order. Hero is empty too, but its rule
  // is HERO, so the arrow has to pass over it as well as over the slot with the wolves.
  const auto army = std::make_shared<PlayerArmy>(server::FromYaml<dtos::inventory::Army>(
      "slots: [{slotRule: HERO}, {unitId: wolves, slotRule: SQUAD}, {slotRule: SQUAD}, {slotRule: SQUAD}]"));
  const std::vector<Ref<ArmySlotDisplay>> slots =
      lesson.Screen->FindChild("Slots")->GetComponentsInChildren<ArmySlotDisplay>();
  // Each display gets the same army and its own index, which is what ties a child's name to a
  // slot.
  for (size_t i = 0; i < slots.size(); ++i) slots[i]->SetData({army, i});
  const EntityLibrary& units = *Services::Get<PlayerDataService>().Blueprints();
  lesson.Get<UnitLibraryEntryDisplay>("Unit").SetData({std::shared_ptr<void>(), units.Get("raiders")});

  // Looks everything up anew, because the arrow has to follow changes of the army while its step
  // stays active.
  const auto expectArrowTo = [&](const char* slot) {
    lesson.App.Frames(2);
    const Transform& arrow = lesson.Screen->FindChild("arrow")->GetTransform();
    const Vector3 start = lesson.Screen->FindChild("Unit")->GetTransform().Position();
    const Vector3 end = lesson.Screen->FindChild("Slots")->FindChild(slot)->GetTransform().Position();
    EXPECT_LT(glm::distance(arrow.TransformPoint({0, 0, 0}), start), 1);
    // From (-300, -200) to Free at (300, 200) it is about 721 units, far more than the arrow's own
    // 100, so its transform has to stretch it as well as turn it.
    EXPECT_LT(glm::distance(arrow.TransformPoint({100, 0, 0}), end), 1) << slot;
  };
  lesson.Steps().front()->Activate();
  expectArrowTo("Free");
  // Fills slot 2 through the shared army, without another SetData. The next empty SQUAD slot is
  // number 3, Last.
  army->Slots()[2].Equip(units.Get("monks"));
  expectArrowTo("Last");
  lesson.Steps().front()->Deactivate();
  // The copy of the template has to go along with the step.
  EXPECT_FALSE(lesson.Screen->FindChild("arrow"));
}

TEST(TutorialPartsTest, PopupsWaitForTheirReason) {
  Lesson lesson({"TutorialBehaviourFirstLeaguePopup: {eventName: FirstLeague}", "TutorialBehaviourFirstFullArmy: {}"});
  // The steps aren't active yet, so inactive objects are included. No menu tells these parts that
  // they can be used, so the test does.
  for (const auto& trigger : lesson.Screen->GetComponentsInChildren<IInteractivityObserver>(Inactive::Include)) {
    trigger->IsInteractive = true;
  }
  // The result isn't used. The call is there to have the service running before the league data
  // arrives.
  Services::Get<LeagueService>();
  const auto steps = lesson.Steps();
  for (const auto& step : steps) step->Activate();
  lesson.App.Frames(2);
  // Neither reason exists yet: there is no league, and no army is full.
  EXPECT_THAT(lesson.Events, IsEmpty());
  Push<dtos::league::Player>(msgtypes::LeaguePlayerData, "{league: first}");
  lesson.App.Frames(2);
  EXPECT_THAT(lesson.Events, ElementsAre("FirstLeague"));
  // A single slot with a unit in it makes a full army. ElementsAre below also proves that the
  // first popup hasn't fired again.
  Push<dtos::inventory::Armies>(msgtypes::Armies, "armies: [{id: a, slots: [{slotRule: HERO, unitId: warden}]}]");
  lesson.App.Frames(2);
  EXPECT_THAT(lesson.Events, ElementsAre("FirstLeague", "FullArmy"));
  for (const auto& step : steps) EXPECT_FALSE(step->IsActiveOnscreen());
}

TEST(TutorialPartsTest, RequirementsFollowTheCourse) {
  // The second value tells whether the requirement is met. No step is activated, because a
  // requirement is asked before its step is shown.
  const std::pair<const char*, bool> requirements[] = {
      {"TutorialRequirementCampaignProgress: {}", true},
      {"TutorialRequirementCampaignProgress: {zozizIndex: 1}", false},
      {"TutorialRequirementStepStatus: {requiredTutorialStepStates: [{stepID: army_menu}]}", true},
      {"TutorialRequirementStepStatus: {requiredTutorialStepStates: [{stepID: army_menu, isDone: true}]}", false},
  };
  std::vector<std::string> parts;
  for (const auto& each : requirements) parts.emplace_back(each.first);
  Lesson lesson(parts);
  for (size_t i = 0; const auto& step : lesson.Steps()) {
    EXPECT_EQ(step->IsRequirementsMet(), requirements[i].second) << requirements[i].first;
    ++i;
  }
}

TEST(TutorialPartsTest, RequirementsRefuseWhatTheyCantAskFor) {
  // Each file is a single component, so neither a screen nor the game's content is needed. In
  // YAML, ~ is null: the first two settings accept it but refuse false, the third accepts false
  // but refuses ~.
  ClientApp app({{"unlocked.yaml", "TutorialRequirementEventsStatus: {eventsAreUnlocked: false}"},
                 {"ongoing.yaml", "TutorialRequirementEventsStatus: {hasOngoingEvent: false}"},
                 {"done.yaml", "TutorialRequirementZozizStatus: {zozizDone: ~}"}},
                {.Drawing = Draws::Never, .LoadsContent = false});
  const std::pair<const char*, const char*> mistakes[] = {
      {"unlocked.yaml", "'eventsAreUnlocked' expects true, or ~"},
      {"ongoing.yaml", "'hasOngoingEvent' expects true, or ~"},
      {"done.yaml", "'zozizDone' expects true or false"},
  };
  for (const auto& [file, problem] : mistakes) {
    // The mistake has to come up while spawning. Only part of the message is compared.
    EXPECT_THAT([&] { app.Spawn(file); }, testing::ThrowsMessage<SourceError>(testing::HasSubstr(problem)));
  }
}

TEST(TutorialPartsTest, TheWayToRankedMatchesIsExplainedFirst) {
  // Nothing is activated here: both events were fired while the constructor opened the screen. The
  // first part lists a chapter that hasn't been done and fires Explanation, the second lists none
  // and fires Default.
  Lesson lesson({"TutorialPvpScreen: {chaptersToShowExplanation: [versus], explanationTipId: versus}",
                 "TutorialPvpScreen: {chaptersToShowExplanation: [], explanationTipId: versus}"});
  EXPECT_THAT(lesson.Events, ElementsAre("Explanation", "Default"));
}

}  // namespace
}  // namespace game
