/*
 * Plays scripted fingers, mouse and keys on a small screen and compares the order in which objects
 * receive events. The Notes components implement the handler interfaces and write each call into
 * one journal shared through the app; a test acts through the player, then takes the text and
 * compares it whole, so a missing, extra or misplaced event fails it. The journal also keeps the
 * last data of each event and can run a reaction inside a handler, which lets tests throw or
 * destroy objects there.
 */
#include "engine/input/event_system.h"

#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/canvas/rect_transform.h"
#include "engine/input/send_event.h"
#include "tests/engine/input/touch_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// The events so far, such as "Card.down", and what to do at each.
struct EventJournal {
  std::string Text;
  // Copies by entry, such as "Card.down", so a test can read the data after the event is over.
  std::map<std::string, PointerEventData> Last;
  std::map<std::string, std::function<void()>> Reactions;
};

class EventWriter : public SceneComponent {
 protected:
  void Note(const std::string& event, const PointerEventData& data = {}) {
    EventJournal& journal = App::Current().Global<EventJournal>();
    const std::string entry = Owner().Name() + "." + event;
    const std::string word = entry + (data.IsCancelled ? "(cancelled) " : " ");
    // Consecutive drags of one object are written once, so the text does not depend on how many
    // steps a move takes.
    if (event != "drag" || !journal.Text.ends_with(word)) journal.Text += word;
    journal.Last[entry] = data;
    // Comes last, since the reaction may throw or destroy this very component. The entry is
    // already written by then, and nothing of the object is used afterwards.
    if (journal.Reactions.contains(entry)) journal.Reactions[entry]();
  }
};

class NotesHover final : public EventWriter, public IPointerEnterHandler, public IPointerExitHandler {
  void OnPointerEnter(PointerEventData&) override { Note("enter"); }
  void OnPointerExit(PointerEventData&) override { Note("exit"); }
};

class NotesPress final : public EventWriter, public IPointerDownHandler, public IPointerUpHandler {
  void OnPointerDown(PointerEventData& event) override { Note("down", event); }
  void OnPointerUp(PointerEventData& event) override { Note("up", event); }
};

class NotesClick final : public EventWriter, public IPointerClickHandler, public IDropHandler, public IScrollHandler {
  void OnPointerClick(PointerEventData& event) override { Note("click", event); }
  void OnDrop(PointerEventData& event) override { Note("drop", event); }
  void OnScroll(PointerEventData& event) override { Note("scroll", event); }
};

class NotesDrag final : public EventWriter,
                        public IInitializePotentialDragHandler,
                        public IBeginDragHandler,
                        public IDragHandler,
                        public IEndDragHandler {
  void OnInitializePotentialDrag(PointerEventData& event) override { Note("init", event); }
  void OnBeginDrag(PointerEventData& event) override { Note("begin", event); }
  void OnDrag(PointerEventData& event) override { Note("drag", event); }
  void OnEndDrag(PointerEventData& event) override { Note("end", event); }
};

class NotesKeys final : public EventWriter,
                        public ISelectHandler,
                        public IDeselectHandler,
                        public IKeyHandler,
                        public ISubmitHandler,
                        public ICancelHandler,
                        public ITextHandler {
  void OnSelect(BaseEventData&) override { Note("select"); }
  void OnDeselect(BaseEventData&) override { Note("deselect"); }
  // With Shift the key counts as used, which must keep Enter from becoming a submit.
  void OnKey(KeyEventData& event) override { event.IsUsed = event.Modifiers.Shift; }
  void OnSubmit(BaseEventData&) override { Note("submit"); }
  void OnCancel(BaseEventData&) override { Note("cancel"); }
  void OnText(TextEventData& event) override { Note("text:" + event.Text); }
  void OnComposition(TextEventData& event) override { Note("composing:" + event.Text); }
};

// Later objects lie in front, so World at the top of the list is behind the others. Card covers 50
// to 150 on both axes, Slot begins at x = 250 and List at 450. Face, Grip and Row are what a
// finger hits first; what they do not handle is left to their parents. World, Slot and List lack
// some handlers on purpose of the tests, so their silence in the journal does not mean that they
// were missed.
constexpr const char* EVENT_SCREEN = R"(
/World:
  RectTransform: {anchors: Fill}
  RaycastArea: {}
  NotesPress: {}
  NotesDrag: {}
/Card:
  RectTransform: {anchors: BottomLeft, position: [50, 50], size: 100}
  NotesHover: {}
  NotesPress: {}
  NotesClick: {}
  NotesDrag: {}
  /Face: {RectTransform: {anchors: Fill}, Image: {}}
/Slot:
  RectTransform: {anchors: BottomLeft, position: [250, 50], size: 100}
  Image: {}
  NotesClick: {}
  NotesKeys: {}
  /Grip: {RectTransform: {anchors: TopLeft, size: 20}, Image: {}, NotesPress: {}}
/List:
  RectTransform: {anchors: BottomLeft, position: [450, 50], size: 100}
  NotesDrag: {}
  /Row: {RectTransform: {anchors: Fill}, Image: {}, NotesPress: {}, NotesClick: {}}
)";

class EventSystemTest : public testing::Test {
 protected:
  // Returns the text and empties it, so each check sees what happened since the last one. Last and
  // Reactions stay.
  std::string TakeEvents() { return std::exchange(journal_.Text, ""); }

  // The YAML names these classes, so they have to be registered with the app.
  TouchApp app_{EVENT_SCREEN, [](AppOptions& options) {
                  options.Classes.Register<NotesHover>();
                  options.Classes.Register<NotesPress>();
                  options.Classes.Register<NotesClick>();
                  options.Classes.Register<NotesDrag>();
                  options.Classes.Register<NotesKeys>();
                }};
  // Both references point into app_, so they must be declared after it.
  ScriptedPlayer& player_ = app_.Player;
  EventJournal& journal_ = app_->Global<EventJournal>();
};

TEST_F(EventSystemTest, ATapThatWobblesWithinTheThresholdClicks) {
  // From (100, 100) this is a move of about 9.2 pixels, less than the 10 at which a drag begins in
  // the next test.
  player_.Drag("Card", Vector2(106, 107));
  EXPECT_EQ(TakeEvents(), "Card.enter Card.init Card.down Card.up Card.click Card.exit ");
  const PointerEventData& click = journal_.Last["Card.click"];
  // The hit is the child under the finger, although its parent handles the click.
  EXPECT_EQ(click.Hit.Get(), &app_["Face"]);
  EXPECT_TRUE(click.IsOver(app_["Card"]));
}

TEST_F(EventSystemTest, ADragStaysWithItsObjectAndEndsWithUpThenDropThenEnd) {
  player_.Drag("Card", "Slot", 0);
  EXPECT_EQ(TakeEvents(), "Card.enter Card.init Card.down Card.exit Card.begin Card.drag Card.up Slot.drop Card.end ");
  // The way of 200 pixels is split where the drag begins: begin reports the first 10 and drag the
  // other 190, so a handler that adds up the deltas loses nothing.
  EXPECT_EQ(journal_.Last["Card.begin"].Position, Vector2(110, 100));
  EXPECT_EQ(journal_.Last["Card.begin"].Delta, Vector2(10, 0));
  EXPECT_EQ(journal_.Last["Card.drag"].Delta, Vector2(190, 0));
  EXPECT_EQ(journal_.Last["Card.end"].PressPosition, Vector2(100, 100));
  EXPECT_EQ(journal_.Last["Slot.drop"].Dragged.Get(), &app_["Card"]);

  // It ends on the card again, but 30 pixels away, so it stays a drag and must not click.
  player_.Drag("Card", Vector2(130, 100));
  EXPECT_THAT(TakeEvents(), testing::Not(HasSubstr("click")));
}

TEST_F(EventSystemTest, ADragTakesThePressFromAnObjectBelow) {
  player_.Drag("Row", Vector2(500, 130));
  // Row has the press and List the drag. Once the drag begins, Row gets its up as cancelled and no
  // click, but it can still receive the drop because the finger ends above it.
  EXPECT_EQ(TakeEvents(), "List.init Row.down Row.up(cancelled) List.begin List.drag Row.drop List.end ");
}

TEST_F(EventSystemTest, AClickNeedsTheFingerToLandAndLiftOnTheObjectItself) {
  player_.Drag("Slot", "Row");
  // Grip takes the press but has no click handler, and the click must not pass to Slot, which did
  // not get the press.
  player_.Tap("Grip");
  EXPECT_EQ(TakeEvents(), "Grip.down Grip.up ");

  player_.Press("Slot");
  player_.MoveTo("Row");
  // Slot handles no drag, so leaving and coming back does not spoil the click.
  player_.MoveTo("Slot");
  player_.Release();
  EXPECT_EQ(TakeEvents(), "Slot.click ");
}

TEST_F(EventSystemTest, ATapClicksWhatShrinksUnderTheFingerButNotWhatIsCovered) {
  const Vector2 edge(147, 100);
  player_.Press(edge);
  // Scaled around its middle, the card would end at x = 145, so the finger at 147 is no longer on
  // it. Nothing else took its place in front, and the click still counts.
  app_["Card"].GetTransform().SetLocalScale(Vector3(0.9f));
  app_.Frames(1);
  player_.Release();
  EXPECT_EQ(TakeEvents(), "Card.enter Card.init Card.down Card.up Card.click Card.exit ");

  app_["Card"].GetTransform().SetLocalScale(Vector3(1));
  player_.Press(edge);
  // World now covers the card. The card still gets its up, as it had the press, but no click.
  app_["World"].SetAsLastSibling();
  player_.Release();
  EXPECT_EQ(TakeEvents(), "Card.enter Card.init Card.down Card.exit Card.up ");
}

TEST_F(EventSystemTest, EachFingerHasItsOwnDragButTwoOnOneObjectClickOnce) {
  player_.Drag({{"Card", Vector2(100, 140)}, {Vector2(300, 300), Vector2(400, 300)}});
  EXPECT_EQ(journal_.Last["Card.end"].PointerId, 0);
  EXPECT_EQ(journal_.Last["World.end"].PointerId, 1);
  EXPECT_EQ(journal_.Last["World.end"].Position, Vector2(400, 300));

  // Throws away the events of the two drags, so that the next text holds the double tap alone.
  TakeEvents();
  player_.Drag({{"Slot", "Slot"}, {"Slot", "Slot"}});
  // Both fingers press and lift on Slot, but it hears of one click.
  EXPECT_EQ(TakeEvents(), "Slot.click ");
}

TEST_F(EventSystemTest, TheMouseHoversAndScrolls) {
  player_.TurnWheel("Card", {0, -2});
  EXPECT_EQ(TakeEvents(), "Card.enter Card.scroll Card.exit ");
  EXPECT_EQ(journal_.Last["Card.scroll"].ScrollDelta, Vector2(0, -2));

  player_.Press("Card", MOUSE_FINGER);
  player_.Release(MOUSE_FINGER);
  // Unlike a finger, the mouse remains over the card after the release, so there is no exit yet.
  EXPECT_EQ(TakeEvents(), "Card.enter Card.init Card.down Card.up Card.click ");
  // The card moves away from under a resting mouse; the next frame has to notice that without any
  // mouse event.
  GetRectTransform(app_["Card"]).SetAnchoredPosition({50, 200});
  app_.Frames(1);
  EXPECT_EQ(TakeEvents(), "Card.exit ");
}

TEST_F(EventSystemTest, AnInterruptionCancelsWithoutClickOrDrop) {
  const std::function<void()> interruptions[] = {
      [&] { app_->SetFocus(false); },
      [&] {
        app_->SetPaused(true);
        app_->SetPaused(false);
      },
      [&] {
        // The size is not set back, so a case added after this one would run on the smaller
        // screen.
        app_->GetScreen().SetNativeSize({800, 600});
      },
  };
  for (const std::function<void()>& interrupt : interruptions) {
    player_.Press("Card");
    player_.MoveTo("Slot");
    player_.Press("Row", 1);
    // Drops the events of the set-up: one finger drags the card above Slot and another holds Row.
    TakeEvents();
    interrupt();
    player_.Release();
    // The finger lifts after its press was cancelled, so this must not count as a release.
    EXPECT_FALSE(Input::Current().WasPrimaryReleased());
    player_.Release(1);
    player_.Wait(0.1);
    // Both presses end as cancelled, once each, and the later lifts add nothing: no drop on Slot
    // and no click on Row.
    EXPECT_EQ(TakeEvents(), "Card.up(cancelled) Card.end(cancelled) Row.up(cancelled) ");
  }
}

TEST_F(EventSystemTest, AHandlerThatThrowsIsLoggedAndInputGoesOn) {
  journal_.Reactions["Row.down"] = [] { throw std::runtime_error("broken"); };
  player_.Tap("Row");
  EXPECT_EQ(TakeEvents(), "List.init Row.down Row.up Row.click ");
  // The log has to hold the message and the path of the object. Up and click still reach Row after
  // the failure.
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(testing::AllOf(HasSubstr("broken"), HasSubstr("List/Row"))));
}

TEST_F(EventSystemTest, AHandlerMayDestroyWhatTheFingerIsOn) {
  // The original serves as a template and is switched off, so that the finger meets the copy.
  app_["Card"].SetActive(false);
  for (const std::string event : {"enter", "init", "down", "begin", "drag", "exit", "up", "end"}) {
    const Ref<SceneObject> copy = Instantiate(app_["Card"], app_.Root.Get());
    // Named before it is activated, since the reactions look for "Copy".
    copy->SetName("Copy");
    copy->SetActive(true);
    journal_.Reactions = {{"Copy." + event, [&] { copy->DestroyImmediate(); }}};
    player_.Drag("Copy", "Slot");
    // After its destruction the copy must not get another event. For "up" this also means that
    // Slot gets no drop, which would otherwise come next.
    EXPECT_THAT(TakeEvents(), testing::EndsWith("Copy." + event + " "));
  }
}

TEST_F(EventSystemTest, KeysAndTextGoToTheSelectedObject) {
  EventSystem::Current().SetSelected(&app_["Slot"]);
  player_.PressKey(Key::Enter);
  // OnKey uses this one up, so the journal shows a single submit.
  player_.PressKey(Key::Enter, {.Shift = true});
  player_.PressBack();
  Input::Current().StartTextEntry({});
  // Text still being composed arrives apart from the finished text that follows.
  Input::Current().Post(CompositionEvent{"ni"});
  player_.Type("你");
  // Grip is a child of Slot, so the tap leaves Slot selected. The tap on Row outside takes the
  // selection away, and the last Enter reaches nobody.
  player_.Tap("Grip");
  player_.Tap("Row");
  player_.PressKey(Key::Enter);
  EXPECT_EQ(TakeEvents(),
            "Slot.select Slot.submit Slot.cancel Slot.composing:ni Slot.text:你 Grip.down Grip.up "
            "Slot.deselect List.init Row.down Row.up Row.click ");
}

TEST_F(EventSystemTest, ACoveredObjectIsNotSubmitted) {
  EventSystem::Current().SetSelected(&app_["Slot"]);
  app_["World"].SetAsLastSibling();
  player_.PressKey(Key::Enter);
  // The selection itself remains, as no deselect is written.
  EXPECT_EQ(TakeEvents(), "Slot.select ");
}

struct PickEvent : BaseEventData {
  int Receivers = 0;
};
class IPickHandler {
 public:
  virtual void OnPicked(PickEvent& event) = 0;

 protected:
  // Protected and not virtual, so a handler cannot be deleted through this interface.
  ~IPickHandler() = default;
};
class PickCounter final : public SceneComponent, public IPickHandler {
  void OnPicked(PickEvent& event) override { ++event.Receivers; }
};

TEST_F(EventSystemTest, AnEventOfTheGameReachesAllEnabledHandlersOfTheNearestObjectThatHasAny) {
  PickEvent event;
  // Nothing on the way up handles the event yet, so the result is false and the count stays 0.
  EXPECT_FALSE(SendEventUpwards(&app_["Face"], &IPickHandler::OnPicked, event));
  app_["Face"].AddComponent<PickCounter>()->SetEnabled(false);
  app_["Card"].AddComponent<PickCounter>();
  app_["Card"].AddComponent<PickCounter>();
  app_.Root->AddComponent<PickCounter>();
  EXPECT_TRUE(SendEventUpwards(&app_["Face"], &IPickHandler::OnPicked, event));
  // Face is passed over because its handler is disabled. Card is the nearest with enabled ones and
  // both are called; the root above it is not reached, or the count would be 3.
  EXPECT_EQ(event.Receivers, 2);
}

}  // namespace
}  // namespace game
