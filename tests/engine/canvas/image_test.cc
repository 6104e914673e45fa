/*
 * Checks the meshes that images build, the sizes they ask of layouts and the pixels they draw from
 * parts of a texture. Meshes are turned into strings, one per quad, so that a failing case shows
 * its numbers. The layout and drawing tests run frames between changes, because sizes set by a
 * fitter are read after a frame.
 */
#include "engine/canvas/image.h"

#include <gmock/gmock.h>

#include <string>

#include "engine/canvas/raw_image.h"
#include "tests/engine/canvas/canvas_app.h"

namespace game {
namespace {

/// Each quad as "left bottom right top: and the same of its texture coordinates".
std::vector<std::string> DescribeQuads(const CanvasMesh& mesh) {
  std::vector<std::string> quads;
  for (size_t i = 0; i < mesh.Vertices.size(); i += 4) {
    // Four vertices make a quad, and the first and third are opposite corners, which is enough to
    // describe it.
    const CanvasVertex &a = mesh.Vertices[i], &b = mesh.Vertices[i + 2];
    // Adding 0 turns a negative zero into a plain one, which would otherwise print as "-0".
    quads.push_back(fmt::format("{:g} {:g} {:g} {:g}: {:g} {:g} {:g} {:g}", a.Position.x + 0, a.Position.y + 0,
                                b.Position.x, b.Position.y, a.Uv.x, a.Uv.y, b.Uv.x, b.Uv.y));
  }
  return quads;
}

TEST(ImageTest, MakesItsQuads) {
  struct Case {
    std::string Size, Fields;
    std::vector<std::string> Quads;
  };
  // The ribbon is 128 x 48, with borders of 32 on the left and the right.
  const Case cases[] = {
      {"[200, 50]", "type: Simple", {"0 0 200 50: 0 0 1 1"}},
      {"[200, 24]", "type: Simple, preserveAspect: true", {"0 0 64 24: 0 0 1 1"}},
      {"[200, 50]",
       "borderScale: 0.5",
       {"0 0 16 50: 0 0 0.25 1", "16 0 184 50: 0.25 0 0.75 1", "184 0 200 50: 0.75 0 1 1"}},
      {"[20, 50]", "", {"0 0 10 50: 0 0 0.25 1", "10 0 20 50: 0.75 0 1 1"}},
      {"[200, 50]", "type: Filled, fillAmount: 0.5", {"0 0 32 50: 0 0 0.25 1", "32 0 100 50: 0.25 0 0.5 1"}},
      {"[200, 50]", "type: Filled, fillAmount: 0.08, fillOrigin: 1", {"184 0 200 50: 0.875 0 1 1"}},
      {"[64, 40]",
       "type: Filled, fillAmount: 0.25, fillMethod: Vertical",
       {"0 0 32 10: 0 0 0.25 0.25", "32 0 64 10: 0.75 0 1 0.25"}},
      {"[200, 50]", "type: Filled, fillAmount: 0", {}},
      {"[-200, 50]", "", {}},
  };
  // A border takes 32 / 128 = 0.25 of the texture. At width 20 both borders do not fit, so each
  // shrinks to 10 and the middle goes. Filling cuts the finished quads: 0.08 of 200 leaves 16,
  // half of the right border, so its texture coordinates start at 0.875.
  for (const Case& test : cases) {
    // With pivot 0 the lower left corner is the local origin, so the expected quads count from 0.
    CanvasApp app(fmt::format("/It: {{RectTransform: {{pivot: 0, size: {}}}, Image: {{sprite: ui/ribbon.svg, {}}}}}",
                              test.Size, test.Fields));
    EXPECT_EQ(DescribeQuads(app.Get("It").GetMesh()), test.Quads) << test.Fields;
  }
}

TEST(ImageTest, AsksLayoutsForItsSpriteOrItsBorder) {
  CanvasApp app(R"(
/It:
  RectTransform: {}
  Image: {sprite: ui/panel.svg, borderScale: 0.5}
  ContentSizeFitter: {width: Preferred, height: Preferred}
/Loose: {RectTransform: {anchors: Fill}, Image: {sprite: ui/ribbon.svg}}
)");
  Image& image = app.Get("It");
  app.Frames(1);
  EXPECT_EQ(GetRectTransform(image).Size(), Vector2(26));
  image.SetSprite(app->GetAssets().Load<Sprite>("coin"));
  app.Frames(1);
  EXPECT_EQ(GetRectTransform(image).Size(), Vector2(64));
  const int64_t layouts = CanvasUpdater::Current().LayoutCount();
  // The fill changes what is drawn but not the preferred size, so neither the setter nor an
  // animated field may cause another layout.
  image.SetFillAmount(0.5f);
  image.OnFieldsAnimated();
  app.Frames(1);
  EXPECT_EQ(CanvasUpdater::Current().LayoutCount(), layouts);

  app.Get("Loose").SetNativeSize();
  // The anchors stretch this rectangle with its parent, yet its final size must be that of the
  // sprite.
  EXPECT_EQ(app.Get<RectTransform>("Loose").Size(), Vector2(128, 48));
}

TEST(ImageTest, ShowsPartsOfATextureUntilThatIsDestroyed) {
  CanvasApp app(R"(
/Cut: {RectTransform: {size: 100, position: [-100, 0]}, Image: {}}
/Raw: {RectTransform: {size: 100, position: [100, 0]}, RawImage: {uvRect: [0, 0, 0.5, 1]}}
)");
  Picture picture({8, 2}, {255, 0, 0, 255});
  for (int i = 0; i < 4; ++i) picture.At(6 + i % 2, i / 2) = {0, 255, 0, 255};
  Owned<Texture> texture = CreateAsset<Texture>();
  texture->Reset(picture);
  const Owned<Sprite> half = Sprite::Cut(*texture, {4, 0, 4, 2});
  // The second cut counts from the corner of the first: 4 + 2 = 6, the first green column.
  const Owned<Sprite> green = Sprite::Cut(*half, {2, 0, 2, 2});
  // Columns 3 to 5 would pass the end of the sprite, which is 4 wide.
  EXPECT_THROW(Sprite::Cut(*half, {3, 0, 2, 2}), std::invalid_argument);
  app.Get("Cut").SetSprite(green.get());
  RawImage& raw = app.Get<RawImage>("Raw");
  raw.SetTexture(texture.get());
  EXPECT_THAT(app.PixelAt(-150, 0), IsColor(0x00FF00));
  // The left half of the texture is red throughout; the whole of it would end in green here.
  EXPECT_THAT(app.PixelAt(149, 0), IsColor(0xFF0000));
  // Both images draw from the same texture, so they must share one call.
  EXPECT_EQ(app.DrawCalls(), 1);
  raw.SetNativeSize();
  EXPECT_EQ(GetRectTransform(raw).Size(), Vector2(4, 2));

  app.Frames(1);
  // The sprites cut from the texture are still held here, but they must not keep it drawable.
  texture.reset();
  EXPECT_EQ(app.DrawCalls(), 0);
}

}  // namespace
}  // namespace game
