#include "client/toolkit/lists/pooled_scroll_rect.h"

#include <map>

#include "engine/canvas/layout_element.h"
#include "engine/canvas/linear_layout_group.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

/// The list reaches from y = 160 to 560, and has 8 of padding and 5 of spacing.
class PooledScrollRectTest : public testing::Test {
 protected:
  PooledScrollRectTest() {
    list_.CreateItemCallback = [this](int index, Ref<SceneObject> pooled) -> Ref<SceneObject> {
      ++questions_;
      if (index < first_ || index >= count_) return nullptr;
      const Ref<SceneObject> row = pooled ? pooled : app_.Spawn("other.yaml");
      row->SetName(std::to_string(index));
      row->GetComponent<LayoutElement>()->SetPreferred({0, Height(index)});
      return row;
    };
  }

  float Height(int index) const { return heightScale_ * static_cast<float>(30 + index % 3 * 20); }

  /// The top edges of the live items, by their indices.
  std::map<int, float> Tops() const {
    std::map<int, float> tops;
    for (const SceneObject* row : app_.Find("Items").Children()) {
      if (row->IsActive()) tops[std::stoi(row->Name())] = GetRectTransform(*row).WorldCorners()[1].y;
    }
    return tops;
  }

  /// How far the list is scrolled down.
  float Scrolled() const {
    const auto [index, top] = *Tops().begin();
    float scrolled = top - 552;
    for (int i = 0; i < index; ++i) scrolled += Height(i) + 5;
    return scrolled;
  }

  PageApp app_{"/List: {use: kit/pooled_list.yaml}", "RectTransform: {}\nLayoutElement: {}"};
  PooledScrollRect& list_ = app_.Get<PooledScrollRect>("List");
  int first_ = 0, count_ = 1000, questions_ = 0;
  float heightScale_ = 1;
};

TEST_F(PooledScrollRectTest, ItemsStickToTheFingerWhileTheyComeAndGo) {
  app_.Player.Press(Vector2(640, 200));
  app_.Player.MoveTo(Vector2(640, 300));
  const float start = Scrolled();
  for (const float y : {397.f, 710.f, 1000.f, 1333.f, 1200.f, 850.f, 500.f, 300.f}) {
    app_.Player.MoveTo(Vector2(640, y), 0);
    EXPECT_NEAR(Scrolled(), start + y - 300, 0.05) << y;
    EXPECT_LE(Tops().size(), 10u);
  }
  EXPECT_LE(app_.Find("Items").Children().size(), 17u);
}

TEST_F(PooledScrollRectTest, TheWheelScrollsEvenlyToTheEndAndBack) {
  count_ = 30;
  for (int notch = 1; notch <= 10; ++notch) {
    app_.Player.TurnWheel("List", {0, -1});
    EXPECT_NEAR(Scrolled(), 60 * notch, 0.05);
  }
  for (int i = 0; i < 15; ++i) app_.Player.TurnWheel("List", {0, -1});
  EXPECT_NEAR(Tops().at(29) - Height(29), 168, 0.05);
  for (int i = 0; i < 25; ++i) app_.Player.TurnWheel("List", {0, 1});
  EXPECT_NEAR(Tops().at(0), 552, 0.05);
}

TEST_F(PooledScrollRectTest, AFlingGoesAsFarAtAnyFrameRate) {
  std::vector<float> shares;
  for (const double frameTime : {1.0 / 120, 1.0 / 20}) {
    list_.ForceToBottom(100);
    app_.Player.Fling(Vector2(640, 200), Vector2(640, 500));
    const float start = Scrolled(), speed = list_.Velocity().y;
    app_.Frames(static_cast<int>(4 / frameTime), frameTime);
    shares.push_back((Scrolled() - start) / speed);
  }
  EXPECT_NEAR(shares[0], shares[1], shares[0] / 100);
}

TEST_F(PooledScrollRectTest, AsksForMoreOnlyWhenItIsToldTo) {
  count_ = 0;
  app_.Frames(3);
  EXPECT_EQ(questions_, 1);
  count_ = 2;
  app_.Frames(1);
  EXPECT_THAT(Tops(), testing::IsEmpty());
  list_.CheckForNewItems();
  app_.Frames(1);
  EXPECT_EQ(Tops().size(), 2u);
}

TEST_F(PooledScrollRectTest, JumpsToTheBottom) {
  list_.ForceToBottom(999);
  EXPECT_NEAR(Tops().at(999) - Height(999), 168, 0.05);
  EXPECT_GE(Tops().begin()->second, 560);

  // A list that fits, and an index past its end.
  count_ = 3;
  for (const int index : {2, 7, -1}) {
    list_.ForceToBottom(index);
    EXPECT_EQ(Tops().size(), 3u) << index;
    EXPECT_NEAR(Tops().at(0), 552, 0.05) << index;
  }
}

TEST_F(PooledScrollRectTest, ClearEndsADrag) {
  app_.Player.Press("List");
  app_.Player.MoveTo(Vector2(640, 500));
  ASSERT_TRUE(list_.IsDragging());
  list_.Clear();
  EXPECT_FALSE(list_.IsDragging());
  EXPECT_THAT(Tops(), testing::IsEmpty());
}

TEST_F(PooledScrollRectTest, AMissingItemAtTheTopEndsTheListOnlyThere) {
  first_ = 498;
  list_.ForceToBottom(500);
  app_.Frames(60);
  EXPECT_EQ(Tops().begin()->first, 498);
  EXPECT_GT(Tops().rbegin()->first, 503);
}

TEST_F(PooledScrollRectTest, ItemsWithoutHeightDontFreezeIt) {
  heightScale_ = 0;
  count_ = 1'000'000;
  app_.Get<VerticalLayoutGroup>("Items").SetSpacing(0);
  app_.Frames(3);
  EXPECT_LT(questions_, 1000);
}

}  // namespace
}  // namespace game
