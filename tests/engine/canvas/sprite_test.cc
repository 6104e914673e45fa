/*
 * Follows SVG files through the asset build to pixels on the screen, and checks what the atlas
 * does with the sprites drawn there. The first tests take border and repetition from attributes of
 * the root element. The atlas tests use pictures of known colours, so that single pixels tell
 * which sprite was drawn, while draw calls and the atlas generation show what pixels can't.
 */
#include "engine/canvas/sprite.h"

#include <gmock/gmock.h>

#include <string>
#include <utility>
#include <vector>

#include "engine/canvas/raw_image.h"
#include "tests/engine/canvas/canvas_app.h"

namespace game {
namespace {

/// 8 x 4, with a red upper half on the left and a half transparent green lower half on the right.
std::string WriteSvg(const std::string& attributes) {
  return R"(<svg xmlns="http://www.w3.org/2000/svg"
  width="8" height="4" )" +
         attributes + R"(>
  <rect width="4" height="2" fill="#f00" data-note="not ours"/><rect x="4" y="2" width="4" height="2" fill="#0f0" opacity=".5"/>
</svg>)";
}

TEST(SpriteTest, IsBuiltAtDoubleSizeAndServesAsATexture) {
  // A leading dash, a space and a semicolon would be read as an option or split the name if it
  // reached a command line unquoted.
  ScreenApp app({{"-a b;c.svg", WriteSvg("data-border='1 0.5 3 2'")}});
  const Ref<Sprite> sprite = app->GetAssets().Load<Sprite>("-a b;c");
  EXPECT_EQ(sprite->Size(), PixelSize(16, 8));
  EXPECT_EQ(sprite->NativeSize(), Vector2(8, 4));
  EXPECT_EQ(sprite->Border(), (SpriteBorder{1, 0.5f, 3, 2}));

  const Owned<RenderTarget> target = CreateAsset<RenderTarget>();
  target->Configure({{sprite->Size()}});
  Graphics::Current().Blit(sprite.Get(), target.get());
  const Picture picture = Graphics::Current().ReadPixels(*target);
  // Rows count from the bottom and the picture is doubled, so (1, 6) lies in the red upper left.
  // Green at half opacity reads as 255 * 0.5, about 0x80.
  EXPECT_THAT(picture.At(1, 6), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(14, 1), IsColor(0x008000));
}

TEST(SpriteTest, AMistakeNamesItsFileAndLine) {
  const std::pair<std::string, std::string> cases[] = {
      {WriteSvg("data-border='1 2 3'"), "bad.svg:2: data-border takes 1, 2 or 4 numbers"},
      {WriteSvg("data-border='wide'"), "bad.svg:2: data-border takes"},
      {WriteSvg("data-border='3'"), "bad.svg:2: data-border is larger than the picture"},
      {WriteSvg("data-repeats='yes'"), "bad.svg:2: data-repeats is true or false"},
      {WriteSvg("data-border='1' data-boarder='1'"), "bad.svg:2: a sprite has no attribute 'data-boarder'"},
      {"<svg xmlns='http://www.w3.org/2000/svg'>\n<g>\n</svg>", "bad.svg:3: rsvg-convert failed"},
      {"", "bad.svg:1: rsvg-convert failed"},
  };
  for (const auto& [svg, mistake] : cases) {
    const TemporaryFolder folder;
    folder.Write("in/bad.svg", svg);
    EXPECT_THAT(BuildAssets(folder.Path() / "in", folder.Path() / "out", ClassRegistry()),
                testing::ElementsAre(testing::HasSubstr(mistake)));
  }
}

// Repeating, clamping at the edge and reading vUv as 0 to 1 across the sprite would each go wrong
// with coordinates inside a shared texture.
TEST(SpriteTest, LeavesTheAtlasWhereItsOwnCoordinatesAreNeeded) {
  ScreenApp app({{"tile.svg", WriteSvg("data-repeats='true'")},
                 {"plain.svg", WriteSvg("")},
                 {"uv.shader", R"(#include "shaders/canvas.glsl"
#pragma pass Main cull=off
#ifdef FRAGMENT
void main() { outColor = vec4(vUv.xy, 0, 1); }
#endif)"},
                 {"uv.yaml", "Material: {shader: uv.shader, properties: {NO_ATLAS: true}}"},
                 {"screen.yaml", R"(
RectTransform: {}
Canvas: {}
/Tiled: {RectTransform: {anchors: BottomLeft, size: [160, 40]}, RawImage: {texture: tile.svg, uvRect: [0, 0, 2, 1]}}
/Held: {RectTransform: {anchors: TopLeft, size: [160, 40]}, RawImage: {texture: plain.svg, uvRect: [0, 0, 2, 1]}}
/Shaded: {RectTransform: {size: 200}, Image: {material: uv.yaml}}
)"}});
  app.Spawn("screen.yaml");
  const Picture picture = app.TakePicture();
  // With uvRect doubling the width, x = 100 of 160 is u = 1.25. Tiled wraps to 0.25, in the red
  // left half, while Held stays at its right edge, which is green at the bottom.
  EXPECT_THAT(picture.At(100, 30), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(100, 330), IsColor(0x008000));
  // Shaded covers 220 to 420 by 80 to 280, so this point has u = 0.75 and v = 0.25, which gives
  // 0xC0 and 0x40.
  EXPECT_THAT(picture.At(370, 130), IsColor(0xC04000));
}

TEST(SpriteAtlasTest, ASmallSpriteIsAveragedAndNeighboursDoNotBleed) {
  CanvasApp app(R"(
/Small: {RectTransform: {size: 9, position: [-100.5, 0.5]}, Image: {}}
/Large: {RectTransform: {size: 100}, Image: {}}
)");
  Picture stripes({64, 64}, {0, 0, 0, 255});
  // One column in four is red, so the average is 255 / 4, about 0x40. Sampling single texels would
  // give full red or black.
  for (size_t i = 0; i < stripes.Pixels.size(); i += 4) stripes.Pixels[i].r = 255;
  const Owned<Sprite> striped = Sprite::Create(stripes), blue = Sprite::Create(Picture({2, 2}, {0, 0, 255, 255}));
  app.Get("Small").SetSprite(striped.get());
  app.Get("Large").SetSprite(blue.get());
  const Picture picture = app.TakePicture();
  for (int x = 215; x < 224; ++x) EXPECT_THAT(picture.At(x, 180), IsColor(0x400000));
  // These are opposite corners of the large square. Its 2 x 2 picture is stretched fiftyfold, so
  // filtering would pull in an atlas neighbour here first.
  EXPECT_THAT(picture.At(270, 130), IsColor(0x0000FF));
  EXPECT_THAT(picture.At(369, 229), IsColor(0x0000FF));
}

TEST(SpriteAtlasTest, MakesRoomWhenSpritesComeAndGo) {
  CanvasApp app(R"(
/Stays: {RectTransform: {size: 64, position: [-280, 0]}, Image: {sprite: ui/shapes/circle.svg}}
/Changes: {RectTransform: {size: 400}, Image: {}}
)");
  for (uint8_t red = 0; red < 40; ++red) {
    // Each sprite ends with its pass, and the next differs by just 1 in red. The comparison below
    // is therefore exact, or a stale picture would go unnoticed.
    const Owned<Sprite> sprite = Sprite::Create(Picture({500, 500}, {red, 0, 0, 255}));
    app.Get("Changes").SetSprite(sprite.get());
    const Picture picture = app.TakePicture();
    ASSERT_THAT(picture.At(320, 180), IsColor(uint32_t{red} << 16, 0));
    ASSERT_THAT(picture.At(40, 180), IsColor(0xFFFFFF));
    ASSERT_EQ(app.DrawCalls(), 1);
  }
}

TEST(SpriteAtlasTest, SpritesThatNeverFitAreDrawnOnTheirOwn) {
  CanvasApp app("/First: {RectTransform: {size: 400}, Image: {}}");
  // Keeping the sprites alive denies the atlas the room it could win back from freed ones.
  std::vector<Owned<Sprite>> sprites;
  Ref<Image> last;
  for (uint8_t red = 1; red <= 18; ++red) {
    last = Instantiate(app.Get("First").Owner(), app.Root.Get())->GetComponent<Image>();
    last->SetSprite(sprites.emplace_back(Sprite::Create(Picture({500, 500}, {red, 0, 0, 255}))).get());
  }
  EXPECT_THAT(app.PixelAt(0, 0), IsColor(0x120000, 0));
  const uint32_t generation = CanvasSystem::Current().Atlas().Generation();
  // The tint changes what is drawn but not the set of sprites, so those that don't fit mustn't
  // make the atlas start over.
  last->SetTint({1, 0, 0, 1});
  app.Frames(1);
  EXPECT_EQ(CanvasSystem::Current().Atlas().Generation(), generation);
}

TEST(SpriteTest, AllOfTheInterfaceIsOneDrawCallOnEveryScreen) {
  CanvasApp app(R"(
CanvasScaler: {}
Image: {color: "#B8608C"}
/Grid:
  RectTransform: {anchors: Fill, size: -16}
  GridLayoutGroup: {cellSize: [134, 92], spacing: 6}
)");
  SceneObject* grid = app.Root->FindChild("Grid").Get();
  for (const auto& [name, file] : app->GetAssets().Packaged().Files()) {
    if (!name.starts_with("ui/") || !name.ends_with(".svg")) continue;
    const Ref<Sprite> sprite = app->GetAssets().Load<Sprite>(name);
    if (sprite->Size().x > 200) continue;  // a picture, of which a screen shows only a few
    const Ref<SceneObject> cell = SceneObject::Create<RectTransform>(name, grid);
    for (const bool isSmall : {false, true}) {
      const Ref<Image> image = SceneObject::Create<RectTransform>("Image", cell.Get())->AddComponent<Image>();
      image->SetSprite(sprite);
      image->SetPreserveAspect(true);
      image->SetBorderScale(isSmall ? 0.45f : 1);
      GetRectTransform(*image).SetSizeDelta(isSmall ? Vector2(24) : Vector2(108, 80));
      // In a cell 134 wide the large image spans -67 to 41 and the small one 43 to 67, so they
      // don't overlap.
      GetRectTransform(*image).SetAnchoredPosition({isSmall ? 55 : -13, 0});
    }
  }
  for (const PixelSize size : {PixelSize(1280, 720), PixelSize(2340, 1080), PixelSize(1024, 768)}) {
    CurrentScreen().SetNativeSize(size);
    app.TakePicture(fmt::format("sprites_{}x{}", size.x, size.y));
    EXPECT_EQ(app.DrawCalls(), 2) << "the sprites, and a background that reads no texture";
  }
}

}  // namespace
}  // namespace game
