/*
 * Checks the way from YAML text to live objects: templates that use others, references between
 * objects, events wired to operations, and the messages for mistakes. The first tests spawn files
 * in a TestApp and look at the gadgets that come out. The later ones skip the app: FindMistakes
 * writes files to a temporary folder and gives their index to CheckAssets, together with the
 * registered classes and a tiny table of terms.
 */
#include <gmock/gmock.h>

#include "engine/assets/asset_check.h"
#include "tests/engine/assets/gadgets.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::ElementsAre;

Gadget& GadgetOn(const Ref<SceneObject>& root, std::string_view path) {
  // Nothing is checked for null, so the path must lead to an object that has a Gadget.
  return *root->FindChild(path)->GetComponent<Gadget>();
}

TEST(Templates, MergeWhatTheyUseAndResolveItsReferencesInEachCopy) {
  TestApp app({{"kit/button.yaml", R"(
Gadget: {number: 1, peer: Caption, palette: colors.yaml, main: {size: [2, 3], side: Right}, parts: [{}, {}]}
/Caption: {Gadget: {number: 2}}
)"},
               {"kit/colors.yaml", R"(Palette: {colors: ["#FF003300", "#00FF00"]})"},
               {"kit/pale.yaml", "{use: colors.yaml, Palette: {sample: button.yaml}}"},
               {"menu/screen.yaml", R"(
/Yes: {use: kit/button.yaml, /Caption: }
/No:
  use: ../kit/button.yaml
  layer: 5
  Gadget: {main: {size: 4}, parts: [{peer: Yes/Caption, alpha: 0.5}], palette: kit/pale.yaml}
  Gadget#2: {number: 7, peer: kit/button.yaml}
  /Icon: {Gadget: {peer: "..:Gadget#2"}}
  /Caption: {Gadget: {number: 3}}
/Bare: {use: kit/button.yaml, Gadget: ~}
)"}},
              RegisterGadgets);
  const Ref<SceneObject> screen = app.Spawn("menu/screen");
  const Gadget& yes = GadgetOn(screen, "Yes");
  // "Caption" was written in button.yaml, but means the caption inside each copy. Yes keeps the 2
  // from the template, while No finds its own caption, where the 3 has replaced it.
  EXPECT_EQ(yes.Peer->Number, 2);
  EXPECT_EQ(yes.Parts.size(), 2);
  // Two hex digits make one channel: 33 is 51 of 255, so 0.2, and the last pair 00 is the alpha.
  // Without a fourth pair the alpha is 1.
  EXPECT_THAT(yes.Colors->Colors, ElementsAre(Color{1, 0, 0.2f, 0}, Color{0, 1, 0, 1}));

  const Gadget& no = GadgetOn(screen, "No");
  EXPECT_EQ(no.Owner().Layer(), 5);
  EXPECT_EQ(no.Peer->Number, 3);
  // The caption comes from the template and so stays in front of Icon, though the screen lists
  // Icon first.
  EXPECT_EQ(no.Peer->Owner().SiblingIndex(), 0);
  // Nested fields merge one by one: size 4 fills both numbers, while the side stays Right from the
  // button. Lists are replaced as a whole, so the button's two parts give way to one.
  EXPECT_EQ(no.Main.Size, Vector2(4));
  EXPECT_EQ(no.Main.Facing, Gadget::Side::Right);
  EXPECT_FALSE(no.Main.Alpha.IsActive);
  ASSERT_EQ(no.Parts.size(), 1);
  EXPECT_EQ(no.Parts[0].Peer, yes.Peer);
  EXPECT_EQ(no.Parts[0].Peer->Where(), "screen/Yes/Caption");
  EXPECT_TRUE(no.Parts[0].Alpha.IsActive);
  // pale.yaml gives only a sample, and its two colours come from the file it uses.
  EXPECT_EQ(no.Colors->Colors.size(), 2);

  EXPECT_FALSE(screen->FindChild("Bare")->GetComponent<Gadget>());
  // Removing the button's Gadget with "~" leaves the rest of the template, such as its caption, in
  // place.
  EXPECT_EQ(GadgetOn(screen, "Bare/Caption").Number, 2);

  const Ref<Gadget> second = GadgetOn(screen, "No/Icon").Peer;
  EXPECT_EQ(second->Number, 7);
  // A reference to a file leads to the template itself and makes no copy. The palette's sample,
  // written in another file, is therefore the very same object.
  EXPECT_TRUE(second->Peer->Owner().IsTemplate());
  EXPECT_EQ(no.Colors->Sample.Get(), &second->Peer->Owner());
}

TEST(Templates, CopyOnlyDescribedFieldsOfALiveObject) {
  TestApp app({{"pair.yaml", R"(
/Card:
  Gadget: {peer: Other, parts: [{peer: Face}]}
  /Face: {Gadget: }
/Other: {Gadget: }
)"}},
              RegisterGadgets);
  // The temporary Ref from Spawn ends with this line. The object stays, because the scene has it.
  Gadget& card = GadgetOn(app.Spawn("pair"), "Card");
  card.Number = 5;
  card.Parts[0].Undescribed = 1;
  card.Parts[0].Alpha = {true, 2, 3};
  // Subscriptions made in code must not be copied, so raising the copy's event may not reach this.
  card.Clicked.Subscribe(&app, [] { FAIL(); });

  const Ref<Gadget> copy = Instantiate(card);
  copy->Clicked.Raise();
  EXPECT_EQ(copy->Number, 5);
  // Other lies outside the copied object, so the copy shares it. Face lies inside, so the
  // reference moves to the copy's own Face, whose path starts at "Card" because the copy has no
  // parent.
  EXPECT_EQ(copy->Peer, card.Peer);
  EXPECT_EQ(copy->Parts[0].Peer->Where(), "Card/Face");
  EXPECT_EQ(copy->Parts[0].Undescribed, 0);
  EXPECT_EQ(copy->Parts[0].Alpha.Value, 2);
  EXPECT_EQ(copy->Parts[0].Alpha.OriginalValue, 0);
}

TEST(Templates, WireEventsToOperations) {
  TestApp app({{"colors.yaml", "Palette: {colors: [[0, 0, 0, 1]]}"}, {"screen.yaml", R"(
/Counter: {Gadget: {number: 1}}
/Button:
  Gadget:
    onClick:
      - {Counter.Add: 2}
      - Counter.Double
      - {Counter.Follow: Button}
      - {Counter.SetActive: false}
      - colors.yaml.Dim
    onSlide: [Counter.Add, Double, Add]
)"}},
              RegisterGadgets);
  const Ref<SceneObject> screen = app.Spawn("screen");
  Gadget& button = GadgetOn(screen, "Button");
  Gadget& counter = GadgetOn(screen, "Counter");
  button.Clicked.Subscribe(&app, [&] { counter.Number += 100; });
  button.Clicked.Raise();
  // Wired operations run in the order of the list and before subscribers: (1 + 2) * 2 + 100 = 106.
  // With the subscriber first it would be 206.
  EXPECT_EQ(counter.Number, 106);
  EXPECT_EQ(counter.Peer.Get(), &button);
  EXPECT_FALSE(counter.Owner().IsActive());
  EXPECT_TRUE(app->GetAssets().Load<Palette>("colors")->Colors.empty());

  button.Slid.Raise(4);
  // The event passes its 4 to Counter.Add, and 106 becomes 110. Double and Add name no object, so
  // they are looked up from the button itself, whose number goes from 0 to 4.
  EXPECT_EQ(counter.Number, 110);
  counter.DestroyImmediate();
  button.Slid.Raise(1);
  EXPECT_EQ(counter.Number, 110);
  // The entry for the destroyed counter is passed over and the others still run: 4 * 2 + 1 = 9.
  EXPECT_EQ(button.Number, 9);
}

std::vector<std::string> FindMistakes(AssetFiles files) {
  const TemporaryFolder folder;
  for (const auto& [name, text] : files) folder.Write(name, text);
  AppOptions options;
  RegisterGadgets(options);
  Translations translations;
  // "fight" is the one known term, so a caption with any other is a mistake.
  translations.ImportCsv("Key,English [en]\nfight,Fight!", "table");
  return CheckAssets(IndexFolder(folder.Path()), options.Classes, translations);
}

TEST(AssetCheck, NamesFileAndLineOfEachKindOfMistake) {
  const std::pair<std::string, std::string> rows[] = {
      {"Gadgte: {}", "there is no class 'Gadgte'"},
      {"Palette: {}", "'Palette' needs a file of its own"},
      {"activ: false", "SceneObject has no field 'activ'"},
      {"Gadget: {numbr: 1}", "Gadget has no field 'numbr'"},
      {"Gadget: 5", "'Gadget' expects names with values"},
      {"Gadget: {number: 1.5}", "'number' expects a number that fits"},
      {"Gadget: {parts: [{sise: 1}]}", "Gadget::Part has no field 'sise'"},
      {"Gadget: {main: {size: [1, 2, 3]}}", "'size' expects 2 numbers"},
      {"Gadget: {main: {side: Up}}", "'side' expects one of Left, Right"},
      {"Gadget: {caption: fihgt}", "there is no term 'fihgt'"},
      {"Gadget: {palette: colours.yaml}", "there is no asset 'colours.yaml'"},
      {"Gadget: {palette: x.yaml}", "'x.yaml' neither is nor has a Palette"},
      {"Gadget: {peer: Nobody}", "there is no object 'Nobody'"},
      {"Gadget: {peer: ../..}", "there is no object '../..'"},
      {"Gadget: {peer: Plain}", "'Plain' neither is nor has a Gadget"},
      {"Gadget: {peer: Twin}", "'Twin' may be 'x/Plain/Twin' or 'x/Plain/Twin'"},
      {"Gadget: {peer: Plain/Twin}", "'x/Plain' has several children named 'Twin'"},
      {"Gadget: {peer: Two}", "both Gadget on 'x/Two' and Gadget on 'x/Two' fit; choose with 'Object:Class'"},
      {"Gadget: {peer: 'Two:Gadget#3'}", "there is no component 'Gadget#3' there"},
      {"Gadget: {onClick: [Plain.Double]}", "'Plain' has no operation 'Double'"},
      {"Gadget: {onClick: [Halve]}", "neither this object nor one above it has an operation 'Halve'"},
      {"Gadget: {onClick: [{Double: 2}]}", "'Double' takes no argument"},
      {"Gadget: {onClick: [Add]}", "'Add' needs an argument that this event doesn't have; write {Add: value}"},
      {"Transform: {}, Transform#2: {}", "an object has only one transform"},
      {"/A.B: {}", "the name of an object can't be empty or contain '.', '/' or ':'"},
      {"/A: [1]", "'/A' expects names with values"},
      {"use: nothing.yaml", "there is no asset 'nothing.yaml'"},
      {"use: x.yaml", "'x.yaml' uses itself"},
      {"use: plain.yaml, Gadget: ~", "there is no 'Gadget' to remove"},
  };
  for (const auto& [line, problem] : rows) {
    const std::string text = "/Plain: {/Twin: , /Twin#2: }\n/Two: {Gadget: {caption: fight}, Gadget#2: }\n/Row: {";
    EXPECT_THAT(FindMistakes({{"plain.yaml", "{}"}, {"x.yaml", text + line + "}"}}),
                ElementsAre("x.yaml:3: " + problem));
  }
}

TEST(AssetCheck, ReportsAllMistakesOnceWhereTheyAreWritten) {
  // b.yaml is used twice, but its mistake is reported once and under its own name. a.yaml and
  // c.yaml refer to each other, so the check must also come to an end on a cycle.
  EXPECT_THAT(FindMistakes({{"a.yaml", "/One: {use: b.yaml}\n/Two: {use: b.yaml}\nGadget: {palette: c.yaml, x: 1}"},
                            {"b.yaml", "\nGadget: {y: 1}"},
                            {"c.yaml", "Palette:\n  colors: [red]\n  sample: a.yaml"}}),
              testing::UnorderedElementsAre("a.yaml:3: Gadget has no field 'x'", "b.yaml:2: Gadget has no field 'y'",
                                            "c.yaml:2: expected a colour in quotes, such as \"#2F7DFF\""));
}

}  // namespace
}  // namespace game
