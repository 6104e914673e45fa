// Random input and random changes to the scene, against all of the engine's systems at once. It finds the most under
// the address sanitizer. `--gtest_random_seed=N` plays other games than the usual ones.
#include <cmath>
#include <functional>
#include <iterator>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/audio/audio_manager.h"
#include "engine/input/event_system.h"
#include "engine/scene/hierarchy.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "tests/engine/sample/sample_components.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

// Spawned once and kept for all rounds, unlike the stage.
constexpr const char* MONKEY_SCENE = R"(
Lighting: {}
AudioManager: {mixer: sounds/mixer.yaml}
/Camera:
  tag: MainCamera
  Transform: {position: [0, 6, -10], rotation: [25, 0, 0]}
  Camera: {}
  ManagedAudioListener: {}
)";

// What the monkey plays with. Each round spawns it anew, as little may be left of it after 60
// steps.
constexpr const char* MONKEY_STAGE = R"(
/Hud: {use: hud/hud.yaml, /Panel: {active: true}}
/Warden: {use: models/units/warden.yaml, /Bar: {use: hud/health_bar.yaml}}
/Wolf: {use: models/units/wolf.yaml, Transform: {position: [3, 0, 0]}, /Sparkles: {use: effects/sparkles.yaml}}
/Shot: {use: effects/burning_shot.yaml, ClipPlayer: {clip: island/flight.yaml}}
/Explosions: {Repeater: {effect: effects/explosion.yaml, interval: 2}}
)";

/// Calls a function from inside the engine's callbacks. It takes no events that would keep a press from a widget.
class Tripwire final : public SceneComponent,
                       public IPointerEnterHandler,
                       public IPointerExitHandler,
                       public IInitializePotentialDragHandler,
                       public IPointerUpHandler,
                       public IBeginDragHandler,
                       public IEndDragHandler,
                       public ISelectHandler,
                       public IDeselectHandler,
                       public ICanvasGroupListener {
 public:
  // Does nothing at first, because adding the component can already call OnEnabled, before the
  // caller has had a chance to set this. An empty function would throw there.
  std::function<void()> Trip = [] {};

 private:
  void OnPointerEnter(PointerEventData&) override { Trip(); }
  void OnPointerExit(PointerEventData&) override { Trip(); }
  void OnInitializePotentialDrag(PointerEventData&) override { Trip(); }
  void OnPointerUp(PointerEventData&) override { Trip(); }
  void OnBeginDrag(PointerEventData&) override { Trip(); }
  void OnEndDrag(PointerEventData&) override { Trip(); }
  void OnSelect(BaseEventData&) override { Trip(); }
  void OnDeselect(BaseEventData&) override { Trip(); }
  void OnCanvasGroupChanged() override { Trip(); }
  void OnEnabled() override { Trip(); }
  void OnDisabled() override { Trip(); }
  void OnRectChanged() override { Trip(); }
};

class Monkey : public testing::TestWithParam<int> {
 protected:
  // The tripwires call this object, so they have to go before it does.
  void TearDown() override { ClearStage(); }

  // Forgets the stage before destroying it. The callbacks that this sets off then find no stage
  // and leave the scene alone.
  void ClearStage() {
    if (stage_) std::exchange(stage_, nullptr)->DestroyImmediate();
  }

  // The stage is assigned at the very end, so the tripwires do nothing while the loop is still
  // adding them and subscribing to events.
  void SetStage() {
    ClearStage();
    const Ref<SceneObject> stage = app_.Spawn("stage.yaml");
    for (const Ref<SceneObject>& object : GetAllChildren(stage.Get())) {
      if (const auto portrait = object->GetComponent<ModelPortrait>()) portrait->DestroyImmediate();  // they are slow
      // Takes any arguments, so that it fits events with and without a value. It holds a reference
      // to the object that turns null when the object is destroyed, which Meddle checks for.
      const auto trip = [this, object](const auto&...) {
        if (stage_ && OneIn(8)) Meddle(OneIn(2) ? object : PickObject());
      };
      // Widgets and lists get one in any case, since input reaches them most. Of the other
      // objects, about one in eight does.
      if (object->GetComponent<Selectable>() || object->GetComponent<ScrollView>() || OneIn(8)) {
        object->AddComponent<Tripwire>()->Trip = trip;
      }
      if (const auto button = object->GetComponent<Button>()) button->Clicked.Subscribe(&app_, trip);
      if (const auto toggle = object->GetComponent<Toggle>()) toggle->ValueChanged.Subscribe(&app_, trip);
      if (const auto slider = object->GetComponent<Slider>()) slider->ValueChanged.Subscribe(&app_, trip);
      if (const auto list = object->GetComponent<ScrollView>()) list->ValueChanged.Subscribe(&app_, trip);
      if (const auto field = object->GetComponent<InputField>()) field->ValueChanged.Subscribe(&app_, trip);
    }
    stage_ = stage;
  }

  // One random frame of play. Input is posted first, so the frame that follows has to deal with it
  // together with the changes made to the scene.
  void Step() {
    // Up to two events, and the count is drawn only once, before the loop.
    for (size_t i = chance_.Index(3); i > 0; --i) MoveFinger();
    if (OneIn(3)) UseKeyboard();
    if (OneIn(10)) Input::Current().Post(WheelEvent{{0, chance_.Between(-3, 3)}});
    if (OneIn(4)) Meddle(PickObject());
    if (OneIn(20)) AudioManager::Play(app_->GetAssets().Load<AudioAsset>("sounds/ui/reward.yaml"), PickTransform());
    // At least 1 pixel in each direction, up to 400 by 300.
    if (OneIn(60)) CurrentScreen().SetNativeSize({1 + chance_.Index(400), 1 + chance_.Index(300)});
    // The scale is 0, 1 or 2, so time may stand still or run at double speed.
    if (OneIn(60)) Time().SetTimeScale(static_cast<float>(chance_.Index(3)));
    // A pause ends after two steps on average, while one begins in only one of a hundred. Most
    // steps therefore run unpaused.
    if (OneIn(app_->IsPaused() ? 2 : 100)) app_->SetPaused(!app_->IsPaused());
    if (OneIn(40)) app_->GetAssets().UnloadUnused();
    // Now and then a frame takes no time at all or 3 seconds. The rest take 0.02.
    app_->Frame(OneIn(30) ? 3.0 * static_cast<double>(chance_.Index(2)) : 0.02);
    if (OneIn(100)) app_.TakePicture();
  }

  /// Lifts all fingers, and checks that nothing is left pressed or broken.
  void ExpectRest() {
    app_->SetPaused(false);
    for (int finger = MOUSE_FINGER; finger < FINGERS; ++finger) {
      Input::Current().Post(TouchEvent{finger, TouchPhase::Ended});
    }
    // Gives releases, routines and delayed destruction some frames to finish before the checks.
    app_.Frames(20);
    EXPECT_THAT(Input::Current().Touches(), testing::IsEmpty());
    bool isEditing = false;
    for (const Ref<SceneObject>& object : GetAllChildren(stage_.Get())) {
      const auto widget = object->GetComponent<Selectable>();
      const auto list = object->GetComponent<ScrollView>();
      const auto field = object->GetComponent<InputField>();
      EXPECT_FALSE(widget && widget->GetState() == Selectable::State::Pressed) << object->Path();
      EXPECT_FALSE(list && list->IsDragging()) << object->Path();
      // A field may keep its focus after the fingers are gone, but only as the selected object.
      EXPECT_FALSE(field && field->IsFocused() && !field->IsSelected()) << object->Path();
      // A single infinite or undefined number in the position, rotation or scale of the object or
      // its parents makes this length infinite or undefined too.
      ASSERT_TRUE(std::isfinite(glm::length(object->GetTransform().TransformPoint(Vector3(1))))) << object->Path();
      isEditing |= field && field->IsFocused();
    }
    // A caret may remain only while some field is being edited.
    EXPECT_TRUE(isEditing || !Input::Current().TextCaret());
    EXPECT_THAT(app_.TakeErrors(), testing::IsEmpty());
  }

  ScreenApp app_{{{"scene.yaml", MONKEY_SCENE}, {"stage.yaml", MONKEY_STAGE}},
                 {320, 180},
                 Draws::ForPictures,
                 [](AppOptions& options) {
                   SetUpSample(options);
                   // Takes the sample's classes and settings but none of its scenes, so that only
                   // what the test spawns is there.
                   options.Scenes.clear();
                   options.Audio = AudioTarget::Buffer;
                 }};

 private:
  static constexpr int FINGERS = 2;

  // True once in that many calls on average, and always for a count of 1.
  bool OneIn(size_t count) { return chance_.Index(count) == 0; }
  template <class List>
  auto Pick(const List& list) {
    using Item = std::remove_cvref_t<decltype(list[0])>;
    // Returns a copy, which stays valid when the list changes. For an empty list that is a default
    // value: a null reference, or a touch that nobody made.
    return std::empty(list) ? Item{} : list[chance_.Index(std::size(list))];
  }
  /// Often one that the player is using.
  Ref<SceneObject> PickObject() {
    // Can be null, as can the parent below, so callers have to check the result.
    if (OneIn(8)) return EventSystem::Current().Selected();
    SceneObject* touched = EventSystem::Current().FindObjectAt(Pick(Input::Current().Touches()).Position);
    const Ref<SceneObject> object = touched && OneIn(3) ? touched : Pick(GetAllChildren(stage_.Get()));
    // Sometimes goes up to the parent, to hit whole groups, but never to the stage itself.
    return object && OneIn(3) && object->Parent() != stage_.Get() ? object->Parent() : object;
  }
  // The pointer is only good until the scene changes next, so it has to be used right away.
  Transform* PickTransform() {
    const Ref<SceneObject> object = PickObject();
    return object ? &object->GetTransform() : nullptr;
  }

  void MoveFinger() {
    const int finger = MOUSE_FINGER + static_cast<int>(chance_.Index(FINGERS + 1));
    if (const Touch* touch = Input::Current().FindTouch(finger)) {
      // Of the events for a finger that is down, two thirds move it, 1 in 24 cancels the touch,
      // and the remaining 7 in 24 lift it.
      const TouchPhase phase = !OneIn(3) ? TouchPhase::Moved : OneIn(8) ? TouchPhase::Cancelled : TouchPhase::Ended;
      // Half of them stay in place, so that many presses end on the widget where they began. The
      // others go up to 30 pixels each way.
      const Vector2 way = OneIn(2) ? Vector2(0) : Vector2(chance_.Between(-30, 30), chance_.Between(-30, 30));
      Input::Current().Post(TouchEvent{finger, phase, touch->Position + way});
    } else if (const Ref<Selectable> widget = Pick(CurrentScene().FindComponents<Selectable>())) {
      // Starts in the middle of a random widget, since a random place on the screen would often
      // hit nothing. One in four only moves there without pressing.
      const Vector2 middle = widget->GetTransform().TransformPoint({GetRectTransform(*widget).GetRect().Center(), 0});
      Input::Current().Post(TouchEvent{finger, OneIn(4) ? TouchPhase::Moved : TouchPhase::Began, middle});
    }
  }

  void UseKeyboard() {
    // Among them are nothing at all, markup, a line break, a letter with a separate accent, text
    // from right to left and a byte that is not valid UTF-8.
    constexpr const char* TEXTS[] = {"", "a", "two words", "<b>", "\n", "e\u0301", "حارس", "城", "\xFF"};
    constexpr Key KEYS[] = {Key::A,    Key::V,     Key::X,  Key::Enter, Key::Escape, Key::Backspace,
                            Key::Left, Key::Right, Key::Up, Key::Home,  Key::End,    Key::Delete};
    const Ref<InputField> field = Pick(CurrentScene().FindComponents<InputField>());
    if (field && OneIn(4)) field->Select();
    if (OneIn(2)) Input::Current().Post(TextEvent{Pick(TEXTS)});
    // The number is chosen without regard to the text, so it may lie beyond the end of a short
    // one.
    if (OneIn(4)) Input::Current().Post(CompositionEvent{Pick(TEXTS), static_cast<int>(chance_.Index(4))});
    // Keys can be released that were never pressed, and repeated without a release.
    Input::Current().Post(KeyEvent{Pick(KEYS), OneIn(4) ? KeyAction::Up : KeyAction::Down, {OneIn(3), OneIn(3)}});
  }

  // Makes one random change, often from inside a callback of the object that it changes. The stage
  // itself is exempt, because the round still needs it.
  void Meddle(const Ref<SceneObject>& object) {
    if (!stage_ || !object || object == stage_ || isMeddling_) return;
    // While this is set, tripwires that go off return at the check above. When it isn't, changes
    // can nest, and the chance of one in eight in each tripwire keeps the chains short.
    isMeddling_ = OneIn(2);  // otherwise, the callbacks that this causes may meddle too
    const Ref<SceneObject> other = PickObject();
    const Ref<SceneComponent> component = Pick(object->GetComponents<SceneComponent>());
    // The functions refer to the local variables here, so they must run before this method
    // returns. One of the nine is picked, each equally likely.
    const std::function<void()> changes[] = {
        [&] { OneIn(2) ? object->Destroy() : object->DestroyImmediate(); },
        [&] { object->SetActive(!object->IsActiveSelf()); },
        [&] {
          object->SetActive(false);
          // Callbacks of the line above may have destroyed the object.
          if (object) object->SetActive(true);
        },
        [&] {
          // The transform can't be removed or switched off like other components, as the object
          // relies on having one.
          if (component.Get() == &object->GetTransform()) return;
          OneIn(2) ? component->SetEnabled(!component->IsEnabled()) : component->DestroyImmediate();
        },
        [&] { Instantiate(*object, object->Parent()); },
        [&] { object->SetSiblingIndex(chance_.Index(4)); },
        [&] { object->GetTransform().SetLocalScale(Vector3(static_cast<float>(chance_.Index(3)) - 1)); },
        [&] {
          // An object can't move into itself or into something below it, as that would close a
          // circle. Those with a rectangle stay among their kind, and so do those without.
          if (!other || other->IsInside(*object) || !FindRectTransform(*other) != !FindRectTransform(*object)) return;
          object->SetParent(other.Get(), OneIn(2) ? Keep::Local : Keep::World);
        },
        [&] { RequireComponent<CanvasGroup>(*object)->SetInteractable(OneIn(2)); },
    };
    Guard(object.Get(), "meddling", Pick(changes));
    isMeddling_ = false;
  }

  // Each game has a seed of its own: with a random seed of 2 they are 200, 201 and 202, so runs
  // with different seeds don't repeat each other's games.
  Chance chance_{static_cast<uint32_t>(GTEST_FLAG_GET(random_seed) * 100 + GetParam())};
  // Null while a stage is being set up or cleared, which is what keeps the tripwires quiet then.
  Ref<SceneObject> stage_;
  bool isMeddling_ = false;
};

TEST_P(Monkey, BreaksNothing) {
  app_.Spawn("scene.yaml");
  // Stops after the first round that fails, as later errors would probably only follow from it.
  for (int round = 0; round < 4 && !HasFailure(); ++round) {
    SetStage();
    for (int step = 0; step < 60; ++step) Step();
    ExpectRest();
  }
}

INSTANTIATE_TEST_SUITE_P(, Monkey, testing::Range(0, 3));

}  // namespace
}  // namespace game
