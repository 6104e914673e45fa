#include "client/battle/effects/post/post_processing.h"

#include "client/battle/effects/post/bloom.h"
#include "client/battle/effects/post/helper_cameras.h"
#include "client/battle/effects/post/post_processing_rt.h"
#include "client/battle/scene/scene_description.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/graphics/graphics.h"
#include "tests/client/battle/effects/effect_app.h"

namespace game {

namespace {

/// A camera that sees a white square of 16 pixels in the middle of a dark grey picture.
constexpr const char* SQUARE_SCENE = R"(
/Eye:
  Transform: {position: [0, 0, -5]}
  Camera: {orthographicSize: 4, background: "#404040"}
/Square:
  LineRenderer: {material: white.yaml, points: [[-0.5, 0, 0], [0.5, 0, 0]], startWidth: 1, endWidth: 1}
)";

class PostEffects : public testing::Test {
 protected:
  void Show(const std::string& changes, bool hasPostEffects = true) {
    app.emplace(
        AssetFiles{
            {"white.yaml", "Material: {shader: shaders/effect.shader}"},
            {"glass.yaml", "Material: {shader: shaders/frosted_glass.shader}"},
            {"red.svg",
             R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="2"><rect width="2" height="2" fill="red"/></svg>)"},
            {"square.yaml", SQUARE_SCENE},
            {"scene.yaml", "use: square.yaml\n" + changes}},
        Draws::ForPictures);
    Choose(hasPostEffects);
  }
  void Choose(bool hasPostEffects) {
    PostEffectsSetting& setting = GameSettings::Get<PostEffectsSetting>();
    setting.SetCurrentStep(hasPostEffects);
    setting.Apply();
    app->Frames(2);
  }
  Color32 BesideSquare() { return app->TakePicture().At(74, 64); }

  std::optional<EffectApp> app;
};

constexpr const char* BLOOMING_CAMERA = R"(
/Eye:
  PostProcessing:
    postProcessingRT: battle/effects/post/shaders.yaml
    brightnessContrastLUT: battle/effects/post/glow.svg
    blurResolution: 32
    bloomIntensity: 1
    vignette: red.svg
    vignetteAmount: 0.5
)";

TEST_F(PostEffects, FollowTheSettingInBothDirections) {
  Show(BLOOMING_CAMERA, false);
  EXPECT_THAT(BesideSquare(), IsColor(0x404040));
  Choose(true);
  EXPECT_GT(BesideSquare().r, 0x58);
  EXPECT_THAT(app->TakePicture().At(4, 4), IsColor(0x402020)) << "grey doesn't bloom";
  Choose(false);
  EXPECT_THAT(BesideSquare(), IsColor(0x402020)) << "the final pass goes on";
  Choose(true);
  EXPECT_GT(BesideSquare().r, 0x58);

  app->Root->FindChild("Square")->SetActive(false);
  app->Frames(5);
  for (int turn = 0; turn < 2; ++turn) EXPECT_THAT(BesideSquare(), IsColor(0x402020)) << "no glow of an old picture";
}

TEST_F(PostEffects, LeaveAScaledTargetToItsOwner) {
  Show(BLOOMING_CAMERA);
  const Owned<RenderTarget> target = CreateAsset<RenderTarget>();
  target->Configure({{PixelSize(64)}, true, 4});
  app->Get<Camera>().SetTarget(target.get());
  app->TakePicture();
  EXPECT_EQ(app->Get<Camera>().GetTarget().Get(), target.get());
  EXPECT_GT(Graphics::Current().ReadPixels(*target).At(37, 32).r, 0x58);
}

TEST_F(PostEffects, ShowThePlainPictureWithoutTheirShaders) {
  Show("/Eye: {PostProcessing: {}}");
  EXPECT_THAT(BesideSquare(), IsColor(0x404040));
  EXPECT_FALSE(app->Get<PostProcessing>().IsEnabled());
}

TEST_F(PostEffects, FrostedGlassShowsTheBlurredSceneOrElseItsReplacement) {
  Show(BLOOMING_CAMERA + std::string(R"(
/Screen:
  RectTransform: {}
  Canvas: {}
  FrostedGlassReplacementTexture: {replacementTexture: red.svg}
  /Glass: {RectTransform: {anchors: Fill}, Image: {material: glass.yaml}, FrostedGlass: {}}
)"));
  const Color32 blurred = app->TakePicture().At(64, 64);
  EXPECT_THAT(blurred.g, testing::AllOf(testing::Gt(0x41), testing::Lt(0x80)));
  Choose(false);
  EXPECT_THAT(BesideSquare(), IsColor(0xFF0000));
}

TEST_F(PostEffects, FrostedGlassIsMadeOnlyWhileItIsShownAndIsHiddenWithoutThem) {
  Show(BLOOMING_CAMERA + std::string(R"(
/Screen:
  RectTransform: {}
  Canvas: {}
  /Glass: {RectTransform: {anchors: Fill}, Image: {material: glass.yaml, color: "#00FF00"}, FrostedGlass: {}}
)"));
  const auto isMade = [] { return !!Graphics::Current().Globals().GetTexture("_FrostedGlassTexture"); };
  EXPECT_EQ(app->TakePicture().At(64, 64).r, 0);
  EXPECT_TRUE(isMade());
  app->Root->FindDescendant("Glass")->SetActive(false);
  EXPECT_GT(app->TakePicture().At(64, 64).r, 0x40);
  EXPECT_FALSE(isMade());
  app->Root->FindDescendant("Glass")->SetActive(true);
  Choose(false);
  EXPECT_GT(app->TakePicture().At(64, 64).r, 0x40);
}

TEST_F(PostEffects, TheTopCameraShowsTheSharedTargetAtTheScreensSize) {
  Show(R"(
/Eye: {CameraTargetReplacer: {postProcessingRT: battle/effects/post/shaders.yaml}}
/Low: {Camera: {depth: 1, layers: [9], clears: Depth}, ScreenQuadRenderer: {postProcessingRT: battle/effects/post/shaders.yaml}}
/Top:
  Camera: {depth: 2, layers: [9], clears: Depth}
  ScreenQuadRenderer: {postProcessingRT: battle/effects/post/shaders.yaml, shader: shaders/copy.shader}
)");
  EXPECT_THAT(app->TakePicture().At(64, 64), IsColor(0xFFFFFF));
  for (const auto& [screen, target] : {std::pair(130, 128), std::pair(160, 160)}) {
    CurrentScreen().SetResolution({screen, 128});
    app->Frames(1);
    EXPECT_EQ(app->Get<Camera>().GetPixelSize().x, target);
  }
}

TEST_F(PostEffects, ADistortingObjectPushesPixelsAndIsntSeenItself) {
  Show(R"(
/Eye:
  DistortCullingMask: {}
  PostProcessing: {postProcessingRT: battle/effects/post/shaders.yaml, distortCamera: Distortion, bloomIntensity: 0}
  /Distortion:
    Camera: {orthographicSize: 4, depth: -1, layers: [30]}
    DistortController: {renderTextureHandler: {resolutionType: Relative, width: 0.5, deviceScreenRatio: true}}
/Heat:
  DistortCullingMask: {}
  LineRenderer: {material: white.yaml, points: [[0, 0, 0], [2, 0, 0]], startWidth: 2, endWidth: 2, color: "#008000"}
)");
  EXPECT_EQ(app->Get<Camera>("Distortion").GetPixelSize(), PixelSize(64));
  const Picture picture = app->TakePicture();
  EXPECT_THAT(picture.At(75, 64), IsColor(0xFFFFFF));
  EXPECT_THAT(picture.At(85, 64), IsColor(0x404040));
  app->Get<PostProcessing>().SetDistortEnabled(false);
  EXPECT_THAT(BesideSquare(), IsColor(0x404040));
}

TEST_F(PostEffects, AReflectionIsBlurredAlongOneAxis) {
  Show(R"(
/Eye:
  RenderDepthBuffer: {}
  PlanarReflectionController:
    {renderTextureHandler: {width: 128, height: 128}, blurShader: shaders/box_blur.shader, blurAmount: 3, blurDirection: Horizontal}
)");
  app->TakePicture();
  const Picture reflection = Graphics::Current().ReadPixels(*app->Get<Camera>().GetTarget());
  EXPECT_GT(reflection.At(74, 64).r, 0x40);
  EXPECT_EQ(reflection.At(64, 74).r, 0);

  const Properties& globals = Graphics::Current().Globals();
  EXPECT_EQ(globals.GetTexture("_CameraDepthTexture")->Size(), PixelSize(128));
  app->Root->DestroyImmediate();
  EXPECT_FALSE(globals.HasKeyword("_PLANAR_REFLECTION") || globals.HasKeyword("_DEPTH_RT"));
}

TEST_F(PostEffects, ASceneGivesTheMainCameraItsBloomIfThePlayerWantsIt) {
  Show("/Eye: {tag: MainCamera}\nSceneDescription: {bloomSettings: {radius: 2, shader: shaders/bloom.shader}}");
  app->Get<SceneDescription>().UpdateSettings();
  EXPECT_EQ(app->Get<Bloom>().Settings().Radius, 2);
  Choose(false);
  app->Get<SceneDescription>().UpdateSettings();
  EXPECT_FALSE(app->Root->GetComponentInChildren<Bloom>());
}

TEST_F(PostEffects, BloomGlowsInEveryModeAndQuality) {
  Show("/Eye: {Bloom: {data: {treshold: 0.5, radius: 5, shader: shaders/bloom.shader}}}");
  Bloom& bloom = app->Get<Bloom>();
  Bloom::SettingsContainer settings = bloom.Settings();
  for (int variant = 0; variant < 6; ++variant) {
    settings.Mode = static_cast<Bloom::Mode>(variant % 3);
    settings.AntiFlicker = variant >= 3;
    settings.HighQuality = variant % 2;
    bloom.SetSettings(settings);
    const Picture picture = app->TakePicture();
    EXPECT_GT(picture.At(74, 64).b, std::max<int>(picture.At(74, 64).r, 0x60)) << variant;
    EXPECT_THAT(picture.At(0, 0), IsColor(0x404040, 8)) << variant;
  }

  bloom.SetSettings({});
  EXPECT_THAT(BesideSquare(), IsColor(0x404040)) << "without a shader";
  EXPECT_EQ(bloom.PlanPyramid(1080).IterationCount, 5);
  EXPECT_NEAR(bloom.PlanPyramid(1080).SampleScale, 0.577, 1e-3);
}

}  // namespace

}  // namespace game
