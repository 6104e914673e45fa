/*
 * Builds small canvas scenes from YAML, casts at points of the screen with RaycastCanvases and
 * compares the names of the graphics hit, topmost first. NameHits is not given the scene, so an
 * app must be alive when it is called. Within a test, later steps build on what earlier ones
 * switched off.
 */
#include "engine/canvas/hit_test.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "tests/engine/canvas/canvas_app.h"

namespace game {
namespace {

/// The names of what is hit at that distance from the middle of the screen.
std::string NameHits(float x = 0, float y = 0) {
  // The null entry must be gone after the cast: if the cast merely appended, the loop below would
  // ask a null graphic for its owner.
  std::vector<Ref<Graphic>> hits{nullptr};
  RaycastCanvases(Vector2(320 + x, 180 + y), &hits);
  std::string names;
  for (const Ref<Graphic>& hit : hits) names += (names.empty() ? "" : " ") + hit->Owner().Name();
  return names;
}

TEST(HitTestTest, FindsTargetsTopmostFirst) {
  CanvasApp app(R"(
/Back: {RectTransform: {anchors: Fill}, RaycastArea: {}}
/Panel: {RectTransform: &box {size: 100}, Image: {}, /Turned: {RectTransform: {size: [200, 10], rotation: [0, 0, 90]}, Image: {}}}
/Clear: {RectTransform: *box, Image: {color: "#00000000"}, CanvasGroup: {alpha: 0}}
/Decoration: {RectTransform: *box, Image: {raycastTarget: false}}
/Disabled: {RectTransform: *box, Image: {enabled: false}}
/Inactive: {active: false, RectTransform: *box, Image: {}}
/Shrunk: {RectTransform: {size: 100, scale: 0}, Image: {}}
)");
  EXPECT_EQ(NameHits(), "Clear Turned Panel Back");
  // Turned by 90 degrees, the 200 x 10 image reaches 100 up but 5 sideways, while Panel ends at
  // 50.
  EXPECT_EQ(NameHits(0, 90), "Turned Back");
  EXPECT_EQ(NameHits(90, 0), "Back");
  EXPECT_EQ(NameHits(900, 0), "");
}

TEST(HitTestTest, HeedsMasksGroupsAndRaycasters) {
  CanvasApp app(R"(
/Clip: {RectTransform: {size: 20}, RectMask: {}, /A: &wide {RectTransform: {size: 100}, Image: {}}}
/Shape: {RectTransform: {size: 20}, Image: {raycastTarget: false}, Mask: {}, /B: *wide}
/Group: {RectTransform: {}, CanvasGroup: {blocksRaycasts: false}, /C: {<<: *wide, CanvasGroup: {}}}
/Nested: {RectTransform: {}, Canvas: {sortingOrder: -1}, /D: *wide}
/Own: {RectTransform: {}, Canvas: {}, GraphicRaycaster: {}, /E: *wide}
)");
  EXPECT_EQ(NameHits(), "E B A D");
  // Clip and Shape reach 10 from the middle, so at 30 their masks cut off A and B, which
  // themselves reach 50.
  EXPECT_EQ(NameHits(30, 0), "E D");
  app.Get<CanvasGroup>("C").SetIgnoreParentGroups(true);
  EXPECT_EQ(NameHits(30, 0), "E C D");
  app.Root->GetComponent<GraphicRaycaster>()->SetEnabled(false);
  // D's canvas has no raycaster of its own and drops out with the root's; E's has one.
  EXPECT_EQ(NameHits(), "E");
  app.Root->GetComponent<Canvas>()->SetEnabled(false);
  EXPECT_EQ(NameHits(), "");
}

TEST(HitTestTest, AgreesWithTheOrderOfDrawingAcrossCameras) {
  ScreenApp app({{"screens.yaml", R"(
/Overlay: &screen {RectTransform: {}, Canvas: {sortingOrder: -9}, GraphicRaycaster: {}, Image: {color: "#100000"}}
/High: {Camera: {depth: 2, clears: Depth}}
/Low: {Camera: {depth: 1}}
/Near: {<<: *screen, Canvas: {mode: Camera, camera: High, planeDistance: 5}, Image: {color: "#300000"}}
/Sorted: {<<: *screen, Canvas: {mode: Camera, camera: High, sortingOrder: 1}, Image: {color: "#200000"}}
/Far: {<<: *screen, Canvas: {mode: Camera, camera: High}, Image: {color: "#400000"}}
/Below: {<<: *screen, Canvas: {mode: Camera, camera: Low, sortingOrder: 9}, Image: {color: "#500000"}}
)"}});
  const Ref<SceneObject> screens = app.Spawn("screens.yaml");
  EXPECT_EQ(NameHits(), "Overlay Sorted Near Far Below");
  // Each round checks the front colour, then hides its screen. The fourth sees Far's 0x400000 and
  // switches off its camera, High, which must end Far's hits too.
  for (uint32_t red = 0x100000; const char* name : {"Overlay", "Sorted", "Near", "High"}) {
    EXPECT_THAT(app.TakePicture().At(1, 1), IsColor(red)) << name;
    screens->FindChild(name)->SetActive(false);
    red += 0x100000;
  }
  EXPECT_EQ(NameHits(), "Below");
}

}  // namespace
}  // namespace game
