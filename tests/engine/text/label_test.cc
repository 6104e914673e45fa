#include "engine/text/label.h"

#include <gmock/gmock.h>

#include <string>

#include "engine/canvas/canvas_system.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

TEST(LabelTest, ShowsEveryStyleAndScript) {
  std::string screen = R"(
RectTransform: {}
Canvas: {}
/Back: {RectTransform: {anchors: Fill}, Image: {color: "#3A3468"}}
/Gold: {RectTransform: {anchors: TopLeft, position: [920, -20], size: [340, 140]}, Image: {sprite: ui/button_gold.svg}}
/Blue: {RectTransform: {anchors: TopLeft, position: [560, -20], size: [340, 140]}, Image: {sprite: ui/button_blue.svg}}
)";
  auto add = [&, count = 0](Rect box, const std::string& fields) mutable {
    screen += fmt::format("/L{}:\n  RectTransform: {{anchors: TopLeft, position: [{}, {}], size: [{}, {}]}}\n", ++count,
                          box.x, -box.y, box.width, box.height);
    screen += "  Label: {" + fields + "}\n";
  };
  const std::string title = "style: fonts/title.yaml, ", caption = "style: fonts/caption.yaml, ";
  add({920, 36, 340, 64}, title + "text: Versus, size: 53, outlineColor: '#5A2408', gradient: ['#FFFFFF', '#FFF0C0']");
  add({920, 100, 340, 30}, caption + "text: Win to earn 30, size: 18, outlineColor: '#5A2408'");
  add({560, 44, 340, 50},
      title + "text: Campaign, size: 37, outlineColor: '#14246A', gradient: ['#FFFFFF', '#D8ECFF']");
  add({560, 96, 340, 30}, caption + "text: 'Chapter 2: Grey Hold', size: 16, outlineColor: '#14246A'");
  add({20, 20, 520, 30}, "style: fonts/heading.yaml, text: Key Forge 1234, size: 22, align: Left");
  add({20, 55, 520, 30}, title + "text: Ashkeeper Crossbowmen Trebuchet Крепость, size: 20, align: Left");
  add({20, 90, 520, 30}, caption + "text: '12,480 <size=16>Level 5 <size=13>1h 20m <size=11>620 / 1,000', align: Left");
  add({20, 125, 520, 20}, caption + "text: Hero Squad Siege engine, size: 12, color: '#B8B0E0', align: Left");
  add({20, 160, 760, 200}, title + "text: Victory!, size: 170, gradient: ['#FFFFFF', '#FFC83A']");
  const std::string story =
      "text: 'The <b>Warden</b> shields all <color=#35E0C2>friendly squads</color> near him for 12.<size=12>5</size> "
      "seconds, and knocks down whoever stands in the way of his hammer.', ";
  add({820, 180, 440, 80}, story + "size: 18, align: TopJustified");
  add({820, 265, 440, 40}, story + "size: 14, align: TopLeft");
  add({820, 310, 300, 44}, story + "size: 18, align: TopLeft, overflow: Ellipsis");
  const std::string scripts =
      "align: Left, text: 'Ελληνικά Русский العربية לוחם ภาษาไทย हिन्दी क्षत्रिय 细胞治疗 携帯ヒーリング 광자 블레이드 "
      "Việt Ç ★ 😀', ";
  add({20, 380, 1240, 40}, scripts + "size: 16");
  add({20, 420, 1240, 40}, scripts + caption + "size: 24");
  add({20, 470, 1240, 140}, scripts + title + "size: 48");
  add({20, 620, 1240, 80}, "text: 'Sharp corners: AVWM 4kx& Ç ø', size: 80, align: Left");

  ScreenApp app({{"screen.yaml", screen}}, {1280, 720});
  app.Spawn("screen.yaml");
  app.Frames(1);
  // Down through the dot of "Victory!": its fill near the end of the gradient, its outline, its shadow, and the back.
  const Picture picture = app.TakePicture("text");
  EXPECT_THAT(picture.At(720, 720 - 315), IsColor(0xFFD25E, 12));
  EXPECT_THAT(picture.At(720, 720 - 326), IsColor(0x1B1430));
  EXPECT_THAT(picture.At(720, 720 - 339), IsColor(0x1B1430));
  EXPECT_THAT(picture.At(720, 720 - 350), IsColor(0x3A3468));
}

}  // namespace
}  // namespace game
