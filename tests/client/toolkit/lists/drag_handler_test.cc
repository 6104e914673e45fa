#include "client/toolkit/lists/drag_handler.h"

#include "client/toolkit/lists/drag_group.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/layout_element.h"
#include "engine/input/input.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

struct DragJudge : Object {
  bool CanDrag(const DragHandler&) { return Allows; }

  bool Allows = true;
};

class DragHandlerTest : public testing::Test {
 protected:
  DragHandlerTest() {
    first_.StoppedDragging.Subscribe(&app_, [this](const PointerEventData* event) { stops_.push_back(event); });
  }

  void Lift(const char* name, int finger = 0) {
    app_.Player.Press(name, finger);
    app_.Player.MoveTo(Vector2(200 + 300 * finger, 600), 0.1, finger);
  }

  std::vector<bool> stops_;  // whether each had an event; first, because closing the client ends a drag
  PageApp app_{R"(
/Row:
  RectTransform: {size: [400, 100], scale: 0.5}
  HorizontalLayoutGroup: {expandWidth: true, expandHeight: true}
  DragGroup: {}
  /First:
    RectTransform: {}
    RaycastArea: {}
    CanvasGroup: {}
    LayoutElement: {}
    DragHandler: {endDragBehaviour: SnapBack}
  /Second: {RectTransform: {}, RaycastArea: {}, DragHandler: {useClone: true, endDragBehaviour: Destroy}}
)"};
  DragHandler& first_ = app_.Get<DragHandler>("First");
  DragHandler& second_ = app_.Get<DragHandler>("Second");
};

TEST_F(DragHandlerTest, FollowsTheFingerAndSnapsBack) {
  const auto corners = app_.RectOf("First").WorldCorners();
  Lift("First");
  const Vector2 lifted = app_.CornerOf("First");
  app_.Player.MoveTo(Vector2(300, 550));
  EXPECT_THAT(app_.CornerOf("First"), IsNear(lifted + Vector2(100, -50)));
  EXPECT_EQ(app_.Root->Children().back(), &first_.Owner());
  EXPECT_FALSE(GetGroupState(first_).BlocksRaycasts);

  app_.Player.Release();
  EXPECT_EQ(app_.Find("Row").Children().front(), &first_.Owner());
  for (size_t i = 0; i < 4; ++i) EXPECT_THAT(app_.RectOf("First").WorldCorners()[i], IsNear(corners[i]));
  EXPECT_TRUE(GetGroupState(first_).BlocksRaycasts);
  EXPECT_FALSE(app_.Get<LayoutElement>("First").IgnoresLayout());
  EXPECT_THAT(stops_, testing::ElementsAre(true));
}

TEST_F(DragHandlerTest, ACloneLeavesTheOriginalAloneAndObeysOnlyItsFinger) {
  const Vector2 corner = app_.CornerOf("Second");
  Lift("Second");
  app_.Player.Drag("Row/Second", Vector2(900, 100));
  ASSERT_EQ(app_.Root->Children().size(), 2u);
  EXPECT_GT(app_.Root->Children()[1]->GetTransform().Position().y, 500);
  app_.Player.Release();
  EXPECT_EQ(app_.Root->Children().size(), 1u);
  EXPECT_THAT(app_.CornerOf("Second"), IsNear(corner));
}

TEST_F(DragHandlerTest, TheGroupLimitsAndBlocksDrags) {
  const auto canDragSecond = [&] {
    Lift("Second", 1);
    const bool isDragging = second_.IsDragging();
    app_.Player.Release(1);
    return isDragging;
  };
  Lift("First");
  EXPECT_FALSE(canDragSecond());
  app_.Player.Release();
  EXPECT_TRUE(canDragSecond());
  app_.Get<DragGroup>("Row").Blocked = true;
  EXPECT_FALSE(canDragSecond());
  app_.Get<DragGroup>("Row").SetEnabled(false);
  EXPECT_TRUE(canDragSecond());
}

TEST_F(DragHandlerTest, AValidatorEndsAndRefusesDragsUntilItIsRemoved) {
  DragJudge judge;
  EXPECT_TRUE(first_.RegisterValidator<&DragJudge::CanDrag>(&judge));
  EXPECT_FALSE(first_.RegisterValidator<&DragJudge::CanDrag>(&judge));
  Lift("First");
  judge.Allows = false;
  app_.Player.MoveTo(Vector2(300, 550));
  EXPECT_FALSE(first_.IsDragging());
  app_.Player.Release();
  app_.Player.Drag("First", Vector2(200, 600));
  EXPECT_THAT(stops_, testing::ElementsAre(true));

  EXPECT_TRUE(first_.RemoveValidator<&DragJudge::CanDrag>(&judge));
  Lift("First");
  EXPECT_TRUE(first_.IsDragging());
}

TEST_F(DragHandlerTest, ADragThatNoFingerEndsStopsWithoutAnEvent) {
  const std::function<void()> endings[] = {[&] {
                                             Input::Current().Post(TouchEvent{0, TouchPhase::Cancelled, {200, 600}});
                                           },
                                           [&] { first_.Owner().SetActive(false); },
                                           [&] { app_.Root->DestroyImmediate(); }};
  for (const auto& end : endings) {
    first_.Owner().SetActive(true);
    app_.Frames(1);
    Lift("First");
    end();
    app_.Frames(1);
    app_.Player.Release();
  }
  EXPECT_THAT(stops_, testing::ElementsAre(false, false, false));
}

TEST_F(DragHandlerTest, WhatHasLostItsParentGoesToo) {
  Lift("First");
  app_.Find("Row").DestroyImmediate();
  app_.Player.Release();
  EXPECT_THAT(app_.Root->Children(), testing::IsEmpty());
}

}  // namespace
}  // namespace game
