/*
 * Types, taps, pastes and composes text in an input field and checks its text, caret, selection
 * and events. FieldApp builds the screen around one field, whose settings a test passes in as
 * YAML, and records the events in order as strings. Input arrives through the scripted player or
 * is posted directly to Input, whose TextCaret() is set while a field is being edited. Many tests
 * type a "|" afterwards, which marks the caret or replaces the selection.
 */
#include "engine/widgets/input_field.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/input/event_system.h"
#include "engine/text/unicode.h"
#include "tests/engine/input/touch_app.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr KeyModifiers WITH_SHIFT{.Shift = true}, WITH_CONTROL{.Control = true};

/// A field whose text has 200 pixels around the screen's centre. A digit is 11.6 wide.
class FieldApp : public TouchApp {
 public:
  // The settings in fields are pasted into the InputField's braces, so they must be entries
  // separated by commas, such as "characterLimit: 5".
  explicit FieldApp(const std::string& fields = "", Draws draws = Draws::Never)
      : TouchApp(R"(
Image: {color: "#3A3468"}
/Field:
  RectTransform: {size: [228, 60]}
  Image: {sprite: ui/text_field.svg}
  InputField: {label: Text, placeholder: Hint, )" +
                     fields + R"(}
  /Text: {RectTransform: {anchors: Fill, size: [-28, -12]}, Label: {align: Left}}
  /Hint: {RectTransform: {anchors: Fill, size: [-28, -12]}, Label: {align: Left, text: Your name}}
)",
                 {}, draws),
        Field(Get<InputField>("Field")),
        Shown(Get<Label>("Text")) {
    Field.EditStarted.Subscribe(this, [this] { events_.push_back("start"); });
    Field.ValueChanged.Subscribe(this, [this](const std::string& text) { events_.push_back("change " + text); });
    Field.EditEnded.Subscribe(this, [this](const std::string& text) { events_.push_back("end " + text); });
    Field.Submitted.Subscribe(this, [this](const std::string& text) { events_.push_back("submit " + text); });
  }
  // Members die before the base class. The scene has to go first, while events_ still exists,
  // because the field's handlers write to it.
  ~FieldApp() override { Root->DestroyImmediate(); }

  std::vector<std::string> TakeEvents() { return std::exchange(events_, {}); }
  // The caret counts characters, not bytes: 3 is the end of "にほん", which takes nine bytes in
  // UTF-8.
  void Compose(const std::string& text, int caret) {
    Input::Current().Post(CompositionEvent{text, caret});
    Frames(1);
  }
  // A fraction lands inside a digit: 1.7 is x = 239.7, nearer to the gap after the second digit
  // than to the one after the first.
  static Vector2 AfterDigits(float count) { return {220 + 11.6f * count, 180}; }

  InputField& Field;
  Label& Shown;

 private:
  std::vector<std::string> events_;
};

// Hides its object as soon as the selection leaves it, before handlers that come later on the same
// object have had their turn.
class ClosesOnDeselect final : public SceneComponent, public IDeselectHandler {
  void OnDeselect(BaseEventData&) override { Owner().SetActive(false); }
};

TEST(InputFieldTest, LosesTheFocusWhenAnEarlierHandlerHidesIt) {
  FieldApp app;
  const Ref<SceneObject> object = SceneObject::Create<RectTransform>("Other", app.Root.Get());
  // It must be added before the InputField, or the field would hear of the deselection first and
  // the test would prove nothing.
  object->AddComponent<ClosesOnDeselect>();
  const Ref<InputField> field = object->AddComponent<InputField>();
  field->Select();
  app.Frames(1);
  ASSERT_TRUE(Input::Current().TextCaret());
  EventSystem::Current().SetSelected(nullptr);
  EXPECT_FALSE(field->IsFocused());
  EXPECT_FALSE(Input::Current().TextCaret());
}

TEST(InputFieldTest, TellsOfStartChangeEndAndSubmit) {
  FieldApp app;
  EXPECT_TRUE(app.Player.Sees("Hint"));
  app.Player.Tap("Field");
  app.Player.Type("<b>");
  EXPECT_FALSE(app.Get<Label>("Hint").IsEnabled());
  // All three characters are shown, so typed text is not read as markup.
  EXPECT_EQ(app.Shown.CharacterCount(), 3);
  app.Player.PressKey(Key::Left);
  app.Player.PressKey(Key::Enter);
  EXPECT_THAT(app.TakeEvents(), ElementsAre("start", "change <b>", "end <b>", "submit <b>"));

  // None of these ways submits. Hiding has to come last, since the loop makes the field
  // interactable again but not active.
  const std::function<void()> ways[] = {[&] { app.Player.PressBack(); }, [&] { app.Player.Tap(Vector2(10, 10)); },
                                        [&] { app.Field.SetInteractable(false); },
                                        [&] { app.Field.Owner().SetActive(false); }};
  for (const auto& end : ways) {
    app.Field.SetInteractable(true);
    app.Player.Tap("Field");
    end();
    EXPECT_THAT(app.TakeEvents(), ElementsAre("start", "end <b>"));
    // The back press is used up by the field, so the rest of the game does not see it.
    EXPECT_FALSE(app.Field.IsFocused() || Input::Current().TextCaret() || Input::Current().WasBackPressed());
  }
}

TEST(InputFieldTest, KeysEditWholeCharacters) {
  using Stroke = std::pair<Key, KeyModifiers>;
  using enum Key;
  // "|" is typed at the end, and shows where the caret or the selection was.
  const struct {
    // Characters are what a reader sees as one: the accented e, the family and each flag are
    // several code points, yet one key press passes or deletes them whole.
    const char* Text;
    // Control stops at the ends of words: in "one two three" it goes to the end of "one", and the
    // next step selects " two". Control with Alt is no shortcut, as AltGr arrives that way on some
    // systems. Copying with nothing selected keeps the clipboard, hence "abab".
    std::vector<Stroke> Keys;
    // In Hebrew the end of the text is on the left, so Right steps back over the last letter.
    const char* Result;
  } cases[] = {
      {"ae\u0301👨‍👩‍👧", {{Left, {}}, {Backspace, {}}}, "a|👨‍👩‍👧"},
      {"🇩🇪🇫🇷", {{Home, {}}, {Backspace, {}}, {Left, {}}, {Delete, {}}}, "|🇫🇷"},
      {"abc", {{Left, WITH_SHIFT}, {Left, WITH_SHIFT}}, "a|"},
      {"abc", {{Home, WITH_SHIFT}, {Right, {}}, {Right, {}}, {Delete, {}}}, "abc|"},
      {"one two  ", {{Backspace, WITH_CONTROL}}, "one |"},
      {"one two three", {{Home, {}}, {Right, WITH_CONTROL}, {Right, {true, true}}}, "one| three"},
      {"ab", {{A, WITH_CONTROL}, {C, WITH_CONTROL}, {End, {}}, {C, WITH_CONTROL}, {V, WITH_CONTROL}}, "abab|"},
      {"ab", {{Left, WITH_SHIFT}, {X, WITH_CONTROL}, {Up, {}}, {V, WITH_CONTROL}}, "b|a"},
      {"ab", {{A, {.Control = true, .Alt = true}}}, "ab|"},
      {"אבג", {{Right, {}}}, "אב|ג"},
  };
  FieldApp app;
  app.Player.Tap("Field");
  for (const auto& each : cases) {
    app.Field.SetText("");
    app.Player.Type(each.Text);
    for (const auto& [key, modifiers] : each.Keys) app.Player.PressKey(key, modifiers);
    app.Player.Type("|");
    EXPECT_EQ(app.Field.Text(), each.Result);
  }
}

TEST(InputFieldTest, FingersPlaceTheCaretAndSelect) {
  FieldApp app;
  const auto markAfter = [&](const std::function<void()>& gesture) {
    app.Field.SetText("123456 890");
    // The pause keeps the taps of one gesture from joining those of the previous one into a double
    // tap.
    app.Player.Wait(1);
    gesture();
    app.Player.Type("|");
    return app.Field.Text();
  };
  EXPECT_EQ(markAfter([&] { app.Player.Tap(app.AfterDigits(1.7f)); }), "12|3456 890");
  // The drag selects "2345", which the typed mark replaces.
  EXPECT_EQ(markAfter([&] { app.Player.Drag(app.AfterDigits(5), app.AfterDigits(1)); }), "1|6 890");
  // A second tap in the same place selects the word.
  EXPECT_EQ(markAfter([&] {
              app.Player.Tap(app.AfterDigits(5.8f));
              app.Player.Tap(app.AfterDigits(5.8f));
            }),
            "| 890");
  EXPECT_EQ(markAfter([&] {
              app.Player.Tap(app.AfterDigits(1));
              // No release follows, so this gesture must stay the last one. The tap far beyond the
              // text extends the selection from 1 to the end.
              Input::Current().Post(KeyEvent{Key::LeftShift, KeyAction::Down, WITH_SHIFT});
              app.Player.Tap(app.AfterDigits(15));
            }),
            "1|");
}

TEST(InputFieldTest, AdmitsOnlyWhatItsRulesAllow) {
  // The limit counts an emoji as two, so it fits after "abc" but not after "abcd". An e whose
  // accent does not fit is left out altogether. A line break turns into one space, a control
  // character is dropped, and an invalid byte becomes U+FFFD.
  const std::pair<std::string, const char*> cases[] = {
      {"abcdefg", "abcde"},
      {"abcd😀", "abcd"},
      {"abc😀d", "abc😀"},
      {"abcde\u0301", "abcd"},
      {"a\r\nb\x01\xFF", "a b\uFFFD"},
      {std::string(100'000, 'a'), "aaaaa"},
  };
  FieldApp app("characterLimit: 5");
  app.Player.Tap("Field");
  for (const auto& [pasted, admitted] : cases) {
    Input::Current().SetClipboardText(pasted);
    // The paste replaces the selection, so the limit must apply to the text without it. Otherwise
    // a full field would admit nothing.
    app.Player.PressKey(Key::A, WITH_CONTROL);
    app.Player.PressKey(Key::V, WITH_CONTROL);
    EXPECT_EQ(app.Field.Text(), admitted);
  }

  app.Field.SetText("");
  // Returning 0 rejects a character, and any other value is inserted in its place. The test for
  // offset 0 must come first, as there is no character before it to look at.
  app.Field.SetValidator([](const std::string& text, size_t offset, char32_t added) {
    return added == ' ' ? (offset == 0 || text[offset - 1] == '_' ? 0 : U'_') : added;
  });
  app.Field.SetKeyboard(InputField::Keyboard::Ascii);
  app.Player.Type(" a  é b");
  // The first space is rejected at offset 0, the next becomes "_", and those after it are rejected
  // because they follow "_". The é fails the Ascii keyboard.
  EXPECT_EQ(app.Field.Text(), "a_b");
  app.Field.SetText(" é    too long");
  // Text set from code passes by the validator and the keyboard, but is still cut to five
  // characters.
  EXPECT_EQ(app.Field.Text(), " é   ");
}

TEST(InputFieldTest, AHandlerCanCorrectTheTextWithoutMovingTheCaret) {
  FieldApp app("text: XÉ");
  app.Field.ValueChanged.Subscribe(
      &app, [&](const std::string& text) { app.Field.SetText(ToUpperCase(text.substr(text.find_first_not_of(' ')))); });
  app.Player.Tap("Field");
  app.Player.PressKey(Key::Home);
  for (const char* typed : {" ", "ß", "a"}) app.Player.Type(typed);
  // The caret keeps its distance from the end. The stripped space leaves it before "XÉ", and "ß"
  // becomes "SS" with the caret behind both, so the "a" lands there.
  EXPECT_EQ(app.Field.Text(), "SSAXÉ");
  EXPECT_EQ(app.TakeEvents().back(), "change SSAXÉ");
}

TEST(InputFieldTest, AFieldForAsciiKeepsWhatAPhoneStillComposes) {
  FieldApp app("keyboard: Ascii");
  app.Player.Tap("Field");
  app.Compose("Q8é", 3);
  app.Player.Tap(Vector2(10, 10));
  // Ending the edit takes over the composition, and only then is the é filtered out.
  EXPECT_EQ(app.Field.Text(), "Q8");
}

TEST(InputFieldTest, ShowsACompositionUntilItIsFinished) {
  FieldApp app("text: ab");
  app.Player.Tap("Field");
  app.Player.PressKey(Key::Left);
  app.Compose("にほ", 1);
  const float caret = Input::Current().TextCaret()->x;
  app.Compose("にほん", 3);
  // The caret moves from behind the first character to behind the third, 20 pixels for each.
  EXPECT_NEAR(Input::Current().TextCaret()->x - caret, 40, 0.1);
  // While a composition is open these keys belong to it: nothing is deleted, and the edit goes on.
  app.Player.PressKey(Key::Backspace);
  app.Player.PressKey(Key::Enter);
  EXPECT_EQ(app.Shown.Text(), "aにほんb");
  app.Player.Type("日本");
  app.Compose("ご", 1);
  // An empty composition cancels the open one. The text never changed, so no event is sent.
  app.Compose("", 0);
  EXPECT_EQ(app.Shown.Text(), "a日本b");
  app.Compose("광", 1);
  app.Player.Tap(Vector2(10, 10));
  EXPECT_THAT(app.TakeEvents(), ElementsAre("start", "change a日本b", "change a日本광b", "end a日本광b"));
}

TEST(InputFieldTest, ScrollsLongTextAndCutsItAtTheEdge) {
  FieldApp app("selectionColor: '#FF0000'", Draws::ForPictures);
  app.Player.Tap("Field");
  app.Player.Type("0123456789012345678901234567890123456789");
  // Forty digits take 464 pixels, so the text scrolls until the caret stands at the right edge.
  EXPECT_NEAR(Input::Current().TextCaret()->x, 420, 0.1);
  EXPECT_THAT(app.TakePicture().At(420, 188), IsColor(0xFFFFFF, 30));
  app.Player.Wait(0.6);
  EXPECT_THAT(app.TakePicture().At(420, 190), testing::Not(IsColor(0xFFFFFF, 100)));

  // The press lands before the last three digits. Holding the finger beyond the left edge scrolls
  // back to the start, which selects the other 37.
  app.Player.Press(Vector2(420 - 3 * 11.6f, 180));
  app.Player.MoveTo(Vector2(200, 180));
  app.Player.Wait(2);
  app.Player.Release();
  const Picture picture = app.TakePicture("input_field");
  EXPECT_THAT(picture.At(410, 190), IsColor(0xFF0000));
  // Scrolled to its start, the text would run on to x = 684 if it were not cut at the edge.
  for (int x = 440; x < 640; ++x) ASSERT_THAT(picture.At(x, 180), IsColor(0x3A3468));
  app.Player.PressKey(Key::Delete);
  EXPECT_EQ(app.Field.Text(), "789");
  EXPECT_NEAR(Input::Current().TextCaret()->x, 220, 0.1);
}

TEST(InputFieldTest, EditsSeveralLines) {
  FieldApp app("multiLine: true", Draws::ForPictures);
  app.Player.Tap("Field");
  app.Player.Type("1234567890 1234567890\n1");
  app.Player.PressKey(Key::Enter);
  app.Player.Type("12345");
  // The first line is too wide and wraps, which makes four rows where two fit. The caret sits at
  // the bottom edge.
  EXPECT_NEAR(Input::Current().TextCaret()->y, 180 - 24, 0.1);
  // The way up leads through the row with a single "1", but the column of 5 is remembered, so the
  // "^" lands after "12345".
  for (int i = 0; i < 3; ++i) app.Player.PressKey(Key::Up);
  EXPECT_NEAR(Input::Current().TextCaret()->Max().y, 180 + 24, 0.1);
  app.Player.Type("^");
  app.Player.PressKey(Key::Down);
  // End goes to the end of the wrapped row and not of the whole text, so the "$" replaces "7890".
  app.Player.PressKey(Key::End, WITH_SHIFT);
  app.TakePicture("input_field_lines");
  app.Player.Type("$");
  // Enter alone adds a line here, so submitting takes Control.
  app.Player.PressKey(Key::Enter, WITH_CONTROL);
  EXPECT_EQ(app.TakeEvents().back(), "submit 12345^67890 123456$\n1\n12345");
}

TEST(InputFieldTest, SurvivesBeingDestroyedByItsHandlers) {
  for (int event = 0; event < 4; ++event) {
    FieldApp app;
    // The generic parameters let one handler serve events with and without arguments.
    const auto destroy = [object = Ref<SceneObject>(&app["Field"])](auto&&...) {
      if (object) object->DestroyImmediate();
    };
    if (event == 0) app.Field.EditStarted.Subscribe(&app, destroy);
    if (event == 1) app.Field.ValueChanged.Subscribe(&app, destroy);
    if (event == 2) app.Field.EditEnded.Subscribe(&app, destroy);
    if (event == 3) app.Shown.TextChanged.Subscribe(&app, destroy);
    // The same steps run in every round, although the field may be gone after the first. Field and
    // Shown dangle from then on, which is why the check looks the field up by name.
    app.Player.Tap("Field");
    Input::Current().Post(TextEvent{"a"});
    app.Player.PressKey(Key::Enter);
    EXPECT_FALSE(app.Root->FindChild("Field") || Input::Current().TextCaret()) << event;
  }
}

}  // namespace
}  // namespace game
