/*
 * Tests how curves and color gradients are read from their YAML forms and evaluated. Each case
 * goes through ReadRamps, which loads a one-file asset in an app of its own, so parsing and
 * evaluation are checked together.
 */
#include "engine/animation/curve.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/animation/color_gradient.h"
#include "engine/assets/codecs.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

struct Ramps final : Asset {
  void Describe(Fields& fields) override {
    fields.Add("curve", Line);
    fields.Add("gradient", Colors);
  }

  Curve Line;
  ColorGradient Colors;
};

// The class must be registered for the asset's "Ramps" key to be understood. The results are
// copied out because the app ends with this function. Keys that can't be read throw a SourceError.
std::pair<Curve, ColorGradient> ReadRamps(const std::string& fields) {
  TestApp app({{"ramps.yaml", "Ramps: {" + fields + "}"}},
              [](AppOptions& options) { options.Classes.Register<Ramps>(); });
  const Ref<Ramps> ramps = app->GetAssets().Load<Ramps>("ramps.yaml");
  return {ramps->Line, ramps->Colors};
}

TEST(CurveTest, EvaluatesEachFormOfKeys) {
  // Bare numbers are spread evenly over 0 to 1, so the 5 in [0, 5, 2] sits at 0.5. Plain pairs are
  // smoothed: at 0.25 the factor is 0.1875 - 0.03125 = 0.15625, and times 32 that is 5. Of two
  // keys at the same time, the later one counts from that time on.
  const struct {
    std::string Keys;
    float Time, Value;
  } cases[] = {
      {"[]", 1, 0},
      {"7", -3, 7},
      {"[[1, 2], [3, 6]]", -5, 2},
      {"[[1, 2], [3, 6]]", 9, 6},
      {"[[0, 0], [1, 32]]", 0.25f, 5},  // 3t² - 2t³
      {"{linear: [[0, 0], [1, 32]]}", 0.25f, 8},
      {"[[0, 0, linear], [2, 8, linear], [3, 0]]", 0.5f, 2},
      {"[[0, 0, 0, 0], [2, 4, 4, 0]]", 1.5f, 2.25f},  // t²
      {"[[0, 1], [1, 1], [1, 5]]", 0.99f, 1},
      {"[[0, 1], [1, 1], [1, 5]]", 1, 5},
      {"[0, 5, 2]", 0.5f, 5},
  };
  for (const auto& [keys, time, value] : cases) {
    EXPECT_NEAR(ReadRamps("curve: " + keys).first.Evaluate(time), value, 1e-5) << keys << " at " << time;
  }
}

TEST(CurveTest, SmoothKeysDontOvershoot) {
  // A steep rise followed by a nearly flat stretch would tempt a smooth curve to swing above 10
  // and come back, so each sample may not exceed the next.
  const Curve curve = ReadRamps("curve: [[0, 0], [0.05, 9], [0.9, 10], [1, 10]]").first;
  for (int i = 0; i < 100; ++i) {
    const float time = static_cast<float>(i) / 100;
    EXPECT_LE(curve.Evaluate(time), curve.Evaluate(time + 0.01f) + 1e-5f) << time;
  }
}

TEST(CurveTest, RefusesBadKeys) {
  for (const std::string fields : {"curve: [[1, 0], [0, 1]]", "curve: [[0, 1, 2]]", "curve: [0, [1, 1]]",
                                   "curve: [[0, 1], 1]", R"(gradient: [[1, "#000000"], [0, "#FFFFFF"]])"}) {
    EXPECT_THROW(ReadRamps(fields), SourceError) << fields;
  }
}

TEST(ColorGradientTest, BlendsBetweenItsKeysAndHoldsItsEnds) {
  // Eight digits end with alpha, so 0.75 lies halfway between opaque red and transparent yellow.
  // With keys at 0.5 and 1, the time 0.625 is a quarter of the way.
  const struct {
    std::string Keys;
    float Time;
    Color Value;
  } cases[] = {
      {"[]", 0, WHITE},
      {R"("#FF0000")", 0.5f, {1, 0, 0, 1}},
      {R"(["#000000", "#FF0000", "#FFFF0000"])", 0.75f, {1, 0.5f, 0, 0.5f}},
      {R"([[0.5, "#000000"], [1, [1, 0, 0, 1]]])", 0, {0, 0, 0, 1}},
      {R"([[0.5, "#000000"], [1, [1, 0, 0, 1]]])", 0.625f, {0.25f, 0, 0, 1}},
      {R"([[0.5, "#000000"], [1, [1, 0, 0, 1]]])", 2, {1, 0, 0, 1}},
  };
  for (const auto& [keys, time, value] : cases) {
    EXPECT_EQ(ReadRamps("gradient: " + keys).second.Evaluate(time), value) << keys << " at " << time;
  }
}

}  // namespace
}  // namespace game
