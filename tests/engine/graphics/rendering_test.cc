/*
 * Draws small scenes on a 40 by 40 screen and compares single pixels with colors worked out by
 * hand. The fixture supplies shaders and materials as text, one shared square mesh and a camera; a
 * test places squares, changes one setting at a time and takes another picture. Together the tests
 * cover facing, blending, where shader values come from, what a camera selects, render targets,
 * image effects, error messages and the conversion between screen and world. The last test
 * compiles the packaged shaders instead.
 */
#include "engine/graphics/rendering.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/renderer.h"
#include "engine/math/rotations.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Each branch has a color of its own, so a pixel tells which one ran: blue by default, red and
// blue exchanged with SWAPPED, yellow in the Shadow pass. That pass is manual, so it stays out of
// a normal picture.
constexpr const char* GLASS_SHADER = R"(#pragma queue transparent
#pragma keywords SWAPPED
#pragma pass Main blend=alpha write=off
#pragma pass Shadow manual
uniform vec4 _Color = vec4(0, 0, 1, 0.5);
#ifdef VERTEX
void main() { gl_Position = _ViewProjection * _ObjectToWorld * vec4(aPosition, 1); }
#elif defined(PASS_SHADOW)
void main() { outColor = vec4(1, 1, 0, 1); }
#elif defined(SWAPPED)
void main() { outColor = _Color.bgra; }
#else
void main() { outColor = _Color; }
#endif)";

// The color is multiplied by a texture that is white unless one is set, so a plain material shows
// its color unchanged.
constexpr const char* OPAQUE_SHADER = R"(uniform vec4 _Color = vec4(1);
uniform sampler2D _MainTex = white;
VARYING vec2 vUv;
#ifdef VERTEX
void main() {
  gl_Position = _ViewProjection * _ObjectToWorld * vec4(aPosition, 1);
  vUv = aUv0.xy;
}
#else
void main() { outColor = _Color * texture(_MainTex, vUv); }
#endif)";

/// Writes down its calls, and halves or inverts the picture.
class PictureFilter final : public SceneComponent, public ICameraHooks, public IImageEffect {
 public:
  void OnBeforeRender(Camera&) override { Calls += "before "; }
  void OnAfterRender(Camera&) override { Calls += "after "; }
  void OnImageFinished(RenderTarget& source, RenderTarget& destination) override {
    Calls += "image ";
    // The material computes color * _Line.x + _Line.y: (0.5, 0) halves the picture and (-1, 1)
    // inverts it.
    Graphics::Current().Blit(&source, &destination, Filter.get());
  }

  Owned<Material> Filter;
  std::string Calls;
};

/// A camera at the origin that sees from -1 to 1 on both axes, on 40 by 40 pixels.
class RenderingTest : public testing::Test {
 protected:
  RenderingTest() {
    MeshData& data = square_->Edit();
    // The corners run clockwise as seen by a camera that looks along positive z. The other order
    // would turn the square's back to it.
    data.Positions = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
    data.Uv0 = {{0, 0, 0, 0}, {0, 1, 0, 0}, {1, 1, 0, 0}, {1, 0, 0, 0}};
    data.Indices = {0, 1, 2, 2, 3, 0};
    // Two units now span 40 pixels, so one unit is 20 pixels and a square covers 20 by 20.
    camera_->SetOrthographicSize(1);
  }

  Ref<MeshRenderer> AddSquare(const char* material, Vector3 position) {
    const Ref<MeshRenderer> renderer = SceneObject::Create("Square")->AddComponent<MeshRenderer>();
    // The renderer gets a plain pointer, while the fixture keeps the mesh. Editing square_
    // therefore affects each square that a test adds.
    renderer->SetMesh(square_.get());
    renderer->SetSharedMaterial(app_->GetAssets().Load<Material>(material));
    renderer->GetTransform().SetPosition(position);
    return renderer;
  }
  // Takes a new picture at each call, so a change made between two calls shows. Pixel (20, 20)
  // touches the middle of the screen from the upper right.
  Color32 CenterPixel() { return app_.TakePicture().At(20, 20); }

  ScreenApp app_{{{"glass.shader", GLASS_SHADER},
                  {"glass.yaml", "Material: {shader: glass.shader}"},
                  {"opaque.shader", OPAQUE_SHADER},
                  {"red.yaml", "Material: {shader: opaque.shader, properties: {_Color: '#FF0000'}}"},
                  {"white.yaml", "Material: {shader: opaque.shader}"},
                  {"filter.shader", R"(#include "shaders/cover.glsl"
                                       #pragma pass Main test=off
                                       uniform sampler2D _MainTex = white;
                                       uniform vec2 _Line = vec2(1, 0);
                                       #ifdef FRAGMENT
                                       void main() { outColor = texture(_MainTex, vUv) * _Line.x + _Line.y; }
                                       #endif)"},
                  {"bad.shader", "// A comment.\n#include \"bad.glsl\"\nvoid main() {}"},
                  {"bad.glsl", "\nfloat fine;\n\nfloat wrong = missing;"},
                  {"bad.yaml", "Material: {shader: bad.shader}"}},
                 {40, 40}};
  // Declared after app_, so it is created once the app runs and released before the app goes.
  Owned<Mesh> square_ = CreateAsset<Mesh>();
  Ref<Camera> camera_ = SceneObject::Create("Camera")->AddComponent<Camera>();
};

TEST_F(RenderingTest, ShowsFrontFacesWithRightToTheRightAndUpAtTheTop) {
  const Ref<MeshRenderer> square = AddSquare("white", {0.5f, 0.5f, 5});
  Picture stripes({1, 2}, {255, 0, 0, 255});
  // Row 0 is the bottom one: red below, green above.
  stripes.At(0, 1) = {0, 255, 0, 255};
  const Owned<Texture> texture = CreateAsset<Texture>();
  // Passing through PNG and back also proves that the rows keep their order on the way.
  texture->Reset(DecodePng(EncodePng(stripes)), TextureSpec::Filter::Nearest);
  square->Values().SetTexture(MAIN_TEXTURE, texture.get());
  for (const float scale : {1.0f, -1.0f}) {
    // A negative scale reverses the winding of the corners, yet the front must stay visible.
    square->GetTransform().SetLocalScale({scale, 1, 1});
    const Picture picture = app_.TakePicture();
    // The square covers pixels 20 to 40 on both axes. The first two samples lie in its lower and
    // upper half, the others left of it and below it.
    EXPECT_THAT((std::vector{picture.At(30, 25), picture.At(30, 35), picture.At(10, 30), picture.At(30, 10)}),
                ElementsAre(IsColor(0xFF0000), IsColor(0x00FF00), IsColor(0), IsColor(0)));
  }
  square->GetTransform().SetEulerAngles({0, 180, 0});
  // A half turn shows the back, which is not drawn.
  EXPECT_THAT(app_.TakePicture().At(30, 25), IsColor(0));
}

TEST_F(RenderingTest, BlendsFromFarToNearInFrontOfWhatIsOpaque) {
  const Ref<MeshRenderer> near = AddSquare("glass", {0, 0, 2});
  AddSquare("glass", {0, 0, 3})->Values().SetColor(MAIN_COLOR, {0, 1, 0, 0.5f});
  AddSquare("glass", {0, 0, 9})->Values().SetColor(MAIN_COLOR, WHITE);
  AddSquare("red", {0, 0, 4});
  AddSquare("white", {0, 0, 5});
  // Red is covered half by green, (0.5, 0.5, 0), then half by blue, (0.25, 0.25, 0.5). The white
  // glass at 9 and the white square at 5 are hidden behind red.
  EXPECT_THAT(CenterPixel(), IsColor(0x404080));
  near->SetSortingOrder(-1);
  // The lower order draws blue before green although it is nearer: (0.5, 0, 0.5), then (0.25, 0.5,
  // 0.25).
  EXPECT_THAT(CenterPixel(), IsColor(0x408040));
}

TEST_F(RenderingTest, TakesValuesFromTheRendererThenTheMaterialThenTheGlobalsThenTheShader) {
  const Ref<MeshRenderer> square = AddSquare("glass", {0, 0, 2});
  // Blue with alpha 0.5 over black. Nothing has set the color yet, so it is the default in the
  // shader. Each step below sets a source that outranks the one before.
  EXPECT_THAT(CenterPixel(), IsColor(0x000080));
  Graphics::Current().Globals().SetColor(MAIN_COLOR, {0, 1, 0, 1});
  EXPECT_THAT(CenterPixel(), IsColor(0x00FF00));
  square->OwnMaterial().Values().SetColor(MAIN_COLOR, {1, 1, 0, 1});
  EXPECT_THAT(CenterPixel(), IsColor(0xFFFF00));
  // OwnMaterial gave the square a material of its own, so the shared one must still report the
  // shader's color, and not the global green either.
  EXPECT_EQ(square->SharedMaterial()->GetColor(MAIN_COLOR), (Color{0, 0, 1, 0.5f}));
  square->Values().SetColor(MAIN_COLOR, {1, 0, 0, 1});
  EXPECT_THAT(CenterPixel(), IsColor(0xFF0000));
  Graphics::Current().Globals().SetKeyword("SWAPPED", true);
  // The keyword swaps red and blue in the shader, so red from the renderer comes out blue.
  EXPECT_THAT(CenterPixel(), IsColor(0x0000FF));
}

TEST_F(RenderingTest, DrawsOnlyWhatTheCameraAsksFor) {
  AddSquare("glass", {0, 0, 2});
  AddSquare("red", {0, 0, 1})->Owner().SetLayer(EFFECTS_LAYER);
  // Spans x from 1.1 to 2.1, just past the view's edge at 1, so it must not cost a draw call.
  AddSquare("red", {1.6f, 0, 1});
  camera_->SetLayers(LayerMask::Only(DEFAULT_LAYER));
  EXPECT_THAT(CenterPixel(), IsColor(0x000080));
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 1);
  camera_->SetOnlyPass("Shadow");
  EXPECT_THAT(CenterPixel(), IsColor(0xFFFF00));
  camera_->SetOnlyPass("");
  // The replacement draws the glass square with the opaque white material; the red one in front is
  // still on a layer the camera leaves out.
  camera_->SetReplacement(app_->GetAssets().Load<Material>("white"));
  EXPECT_THAT(CenterPixel(), IsColor(0xFFFFFF));
}

TEST_F(RenderingTest, ShowsTheSmoothedPictureOfAnEarlierCamera) {
  const Owned<RenderTarget> target = CreateAsset<RenderTarget>();
  // Two by two pixels with four samples each; without the samples, a half covered pixel could not
  // come out half red.
  target->Configure({{{2, 2}, TextureSpec::Format::Color, TextureSpec::Filter::Nearest}, true, 4});
  const Ref<Camera> earlier = SceneObject::Create("Earlier")->AddComponent<Camera>();
  earlier->SetOrthographicSize(1);
  // The lower depth draws this camera first, so the target is filled before the square below shows
  // it.
  earlier->SetDepth(-1);
  earlier->SetTarget(target.get());
  earlier->GetTransform().SetPosition({100, 0, 0});
  AddSquare("red", {101, 0.5f, 2});  // half of the top right pixel
  AddSquare("white", {0, 0, 2})->Values().SetTexture(MAIN_TEXTURE, target.get());
  const Picture picture = app_.TakePicture();
  // Pixels 10 to 30 show the target, so 25 falls into its right half and 15 into its left.
  EXPECT_THAT(picture.At(25, 25), IsColor(0x800000));
  EXPECT_THAT(picture.At(15, 25), IsColor(0));
}

TEST_F(RenderingTest, ChainsImageEffectsOverTheCamerasBelow) {
  camera_->SetBackground({0, 0.5f, 1, 1});
  const Ref<Camera> upper = SceneObject::Create("Upper")->AddComponent<Camera>();
  // Keeps the colors of the camera below, so that the effects have its background to work on.
  upper->SetClears(Camera::Clears::Depth);
  Ref<PictureFilter> filter;
  for (const Vector4 line : {Vector4(0.5f, 0, 0, 0), Vector4(-1, 1, 0, 0)}) {
    filter = upper->Owner().AddComponent<PictureFilter>();
    filter->Filter = Material::Create("filter.shader");
    filter->Filter->Values().SetVector("_Line", line);
  }
  // Halved first, (0, 0.25, 0.5), then inverted, (1, 0.75, 0.5). The other order would give
  // 0x804000.
  EXPECT_THAT(CenterPixel(), IsColor(0xFFBF80));
  // filter now points to the second effect, the inverting one. Without it the halved background
  // remains.
  EXPECT_EQ(filter->Calls, "before after image ");
  filter->SetEnabled(false);
  EXPECT_THAT(CenterPixel(), IsColor(0x004080));
}

TEST_F(RenderingTest, NamesFileAndLineOfAShaderThatDoesNotCompileOnce) {
  AddSquare("bad", {0, 0, 1});
  AddSquare("red", {0, 0, 2});
  CenterPixel();
  // The broken square in front draws nothing and leaves the red one visible. Two pictures were
  // taken, but the error may appear once.
  EXPECT_THAT(CenterPixel(), IsColor(0xFF0000));
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("bad.glsl:4: ")));
}

TEST_F(RenderingTest, RefusesAMeshWhoseIndicesLeadNowhere) {
  // Four corners have the indices 0 to 3. One bad index refuses the whole mesh, not just its
  // triangle.
  square_->Edit().Indices.back() = 4;
  AddSquare("red", {0, 0, 2});
  EXPECT_THAT(CenterPixel(), IsColor(0));
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("[Mesh]")));
}

TEST_F(RenderingTest, ConvertsPointsAsItDrawsThem) {
  app_->GetScreen().SetNativeSize({80, 40});
  camera_->Owner().SetTag("MainCamera");
  camera_->GetTransform().SetPosition({3, 10, -4});
  camera_->GetTransform().SetEulerAngles({40, 29, 0});
  const Ref<MeshRenderer> square = AddSquare("red", {0, 0, 0});
  // Turned like the camera, the square faces it squarely wherever it is placed.
  square->GetTransform().SetRotation(camera_->GetTransform().Rotation());
  for (const float size : {0.0f, 3.0f}) {
    camera_->SetOrthographicSize(size);
    const Vector3 world = camera_->ScreenToWorldPoint({70, 8, 7});
    square->GetTransform().SetPosition(world);
    EXPECT_THAT(app_.TakePicture().At(70, 8), IsColor(0xFF0000));
    EXPECT_THAT(camera_->WorldToScreenPoint(world), IsNear(Vector3(70, 8, 7)));

    const Owned<RenderTarget> half = CreateAsset<RenderTarget>();
    half->Configure({{{40, 20}}});
    camera_->SetTarget(half.get());
    // The target has half the screen's size, so pixels halve while the depth stays 7. Passing true
    // asks for screen pixels instead.
    EXPECT_THAT(camera_->WorldToScreenPoint(world), IsNear(Vector3(35, 4, 7)));
    EXPECT_THAT(camera_->WorldToScreenPoint(world, true), IsNear(Vector3(70, 8, 7)));
    const WorldRay ray = camera_->ScreenPointToRay({70, 8}, true);
    // The ray through the pixel has to meet the level plane at the height of the point in that
    // very point.
    EXPECT_THAT(ray.IntersectPlane(world, WORLD_UP).value(), IsNear(world));
  }
}

TEST(Shaders, OfTheGameCompileInEveryPassWithEveryKeyword) {
  ScreenApp app;
  Bundle& assets = app->GetAssets().Packaged();
  for (const auto& [name, range] : assets.Files()) {
    if (!name.ends_with(".shader")) continue;
    const Ref<Shader> shader = assets.Load<Shader>(name);
    for (int pass = 0; pass < std::ssize(shader->Passes()); ++pass) {
      // Each bit of the mask switches one keyword, so two keywords give the masks 0 to 3. Each
      // further keyword doubles the programs to compile.
      for (uint32_t mask = 0; mask < 1u << shader->Keywords().size(); ++mask) {
        EXPECT_TRUE(shader->GetProgram(*CurrentScreen().Processor(), pass, mask));
      }
    }
  }
}

}  // namespace
}  // namespace game
