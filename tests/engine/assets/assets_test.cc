/*
 * Checks the life of assets in a running app: how names find them, how requests finish in later
 * frames, when unused ones are freed, and how bundles add and remove them. Gadgets and palettes
 * serve as assets because they can refer to each other, which makes cycles and dangling references
 * easy to build. Requests and unloading need frames to finish, so the tests run some before they
 * look at the result.
 */
#include "engine/assets/assets.h"

#include <gmock/gmock.h>

#include "tests/engine/assets/gadgets.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

TEST(Assets, AreLoadedOnceByAnyFormOfTheirName) {
  TestApp app({{"ui/card.yaml", "Gadget: {number: 1}"}, {"notes/terms.txt", "Be nice."}}, RegisterGadgets);
  Assets& assets = app->GetAssets();
  const Ref<Gadget> card = assets.Load<Gadget>("ui/card.yaml");
  for (const char* name : {"ui/card", "card.yaml", "card"}) EXPECT_EQ(assets.Load<Gadget>(name), card) << name;
  // Neither part of a name, nor a wrong folder, nor a path that leads out and back in is a match.
  // These give null, while a match of the wrong class throws.
  for (const char* name : {"ui/car", "notes/card", "../assets/ui/card.yaml", ""}) {
    EXPECT_FALSE(assets.Load<Gadget>(name)) << name;
  }
  EXPECT_THROW(assets.Load<Palette>("card"), std::runtime_error);
  EXPECT_EQ(assets.Load<TextAsset>("notes/terms")->Text, "Be nice.");
}

TEST(Assets, FinishRequestsInLaterFramesEvenIfTheyFail) {
  // The files refer to each other, but only bad.yaml has a mistake, the unknown field x. One error
  // is expected, though both files are read.
  TestApp app(
      {{"good.yaml", "Gadget: {peer: bad.yaml}"}, {"bad.yaml", "Gadget: {peer: good.yaml, x: 1}"}, {"a.txt", ""}},
      RegisterGadgets);
  const auto text = app->GetAssets().Packaged().LoadAsync("a");
  const auto bad = app->GetAssets().Packaged().LoadAsync("bad");
  EXPECT_FALSE(text->IsDone);
  app.Frames(2);
  EXPECT_TRUE(text->Result.As<TextAsset>());
  EXPECT_TRUE(bad->IsDone && !bad->Result);
  EXPECT_EQ(app.TakeErrors().size(), 1);
  // It was read for the broken one, and mustn't stay behind with an empty reference.
  EXPECT_THROW(app.Spawn("good"), SourceError);
}

TEST(Assets, AreFreedWhenOnlyUnusedAssetsReferToThem) {
  TestApp app({{"screen.yaml", "Gadget: {palette: colors.yaml}"},
               {"colors.yaml", "Palette: {sample: sample.yaml}"},
               {"sample.yaml", "{/Part: {Gadget: {palette: colors.yaml, peer: .}}}"}},
              RegisterGadgets);
  Assets& assets = app->GetAssets();
  // A Ref would keep an asset, so the test leaves a mark that a fresh load lacks.
  const auto isMarked = [&](const char* name) { return assets.Load<SceneObject>(name)->Layer() == 1; };
  const auto unload = [&] {
    const auto request = assets.UnloadUnused();
    app.Frames(1);
    EXPECT_TRUE(request->IsDone);
  };
  const Ref<SceneObject> screen = app.Spawn("screen");
  for (const char* name : {"screen", "sample"}) assets.Load<SceneObject>(name)->SetLayer(1);
  unload();
  // The spawned copy doesn't hold on to the template it came from, so "screen" is loaded afresh
  // and has no mark. "sample" survives because the copy refers to the palette, and the palette to
  // it.
  EXPECT_FALSE(isMarked("screen"));
  EXPECT_TRUE(isMarked("sample"));

  // A Ref to a component inside the template is enough to keep the whole cycle of sample.yaml and
  // colors.yaml once the screen is gone. Without it they refer only to each other and are freed.
  Ref<Gadget> part = assets.Load<SceneObject>("sample")->GetComponentInChildren<Gadget>();
  screen->DestroyImmediate();
  unload();
  EXPECT_TRUE(part->Colors);
  part = nullptr;
  unload();
  EXPECT_FALSE(isMarked("sample"));
}

std::string Pack(AssetFiles files) {
  const TemporaryFolder folder;
  for (const auto& [name, text] : files) folder.Write(name, text);
  // The folder lives only until the return, so the bundle has to be a complete string by then.
  return PackBundle(IndexFolder(folder.Path()));
}

TEST(Bundles, OpenAtAnOffsetAndTakeTheirAssetsAlongWhenUnloaded) {
  TestApp app({{"unit.yaml", "Gadget: {number: 3}"}}, RegisterGadgets);
  const std::string colors = Pack({{"colors.yaml", "Palette: {}"}});
  // A blank in a name and a text of bare line breaks could both be confused with the layout of a
  // bundle's index.
  const std::string units = Pack({{"a b.txt", "\n\n"}, {"units/knight.yaml", R"(
use: unit.yaml
Gadget: {palette: colors.yaml})"}});
  const auto file = app.Folder().Write("expansion", colors + units + "more");
  const Ref<Bundle> unitBundle = app->GetAssets().OpenBundle(file, colors.size());
  // The palette is in the other bundle, which isn't open yet. The same load succeeds below, so the
  // failure isn't remembered.
  EXPECT_THROW(unitBundle->Load<Gadget>("knight.yaml"), SourceError);
  const Ref<Bundle> colorBundle = app->GetAssets().OpenBundle(file);

  const Ref<Gadget> original = unitBundle->Load<Gadget>("knight.yaml");
  const Ref<Gadget> knight = Instantiate(*original);
  const auto late = unitBundle->LoadAsync("knight");
  unitBundle->Unload();
  app.Frames(1);
  // Unloading empties references to the bundle's assets and leaves a pending request without a
  // result. The copy in the scene lives on, but loses its palette once that bundle goes too.
  EXPECT_FALSE(original || unitBundle || late->Result);
  EXPECT_EQ(knight->Number, 3);
  EXPECT_TRUE(knight->Colors);
  colorBundle->Unload();
  EXPECT_FALSE(knight->Colors);
}

TEST(Bundles, AreRefusedIfAnyPartIsMissing) {
  const TemporaryFolder folder;
  const std::string whole = Pack({{"a.txt", "first"}, {"b.txt", "second"}});
  for (size_t size = 0; size < whole.size(); ++size) {
    EXPECT_THROW(IndexBundleFile(folder.Write("cut", whole.substr(0, size)), 0), std::runtime_error) << size;
  }
  // The size is the largest that 64 bits hold, so adding any position to it would wrap around and
  // could look like a place inside the file.
  EXPECT_THROW(IndexBundleFile(folder.Write("huge", "siege bundle 1\n18446744073709551615 a\n\nx"), 0),
               std::runtime_error);
  EXPECT_THROW(IndexBundleFile(folder.Write("whole", whole), 1000), std::runtime_error);
  EXPECT_THROW(IndexBundleFile(folder.Path() / "missing", 0), std::runtime_error);
}

}  // namespace
}  // namespace game
