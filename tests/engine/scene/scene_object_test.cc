#include "engine/scene/scene_object.h"

#include <gmock/gmock.h>

#include "engine/assets/codecs.h"
#include "engine/math/rotations.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

template <class T>
class ILabelled {
 public:
  virtual T Label() const = 0;

 protected:
  ~ILabelled() = default;
};

class Sign : public SceneComponent, public ILabelled<std::string> {
 public:
  void Describe(Fields& fields) override { fields.Add("label", label_); }
  std::string Label() const override { return label_; }

 private:
  std::string label_;
};

class BigSign final : public Sign {};

template <class T>
std::string Labels(const std::vector<Ref<T>>& found) {
  std::string labels;
  for (const Ref<T>& sign : found) labels += sign->Label();
  return labels;
}

template <class T>
std::string Labels(const Ref<T>& found) {
  return found ? found->Label() : "";
}

TEST(SceneObject, FindsComponentsByClassAndInterface) {
  TestApp app({{"Root.yaml", R"(
Sign: {label: a}
BigSign: {label: b, enabled: false}
/Left:
  /Deep: {BigSign: {label: c}}
/Hidden:
  active: false
  Sign: {label: d}
  /Inner: {Sign: {label: e}}
/Right: {Sign: {label: f}}
)"}},
              [](AppOptions& options) {
                options.Classes.Register<Sign>();
                options.Classes.Register<BigSign>();
              });
  using Any = ILabelled<std::string>;
  const SceneObject& root = *app.Spawn("Root");
  const SceneObject& left = *root.FindChild("Left");
  const SceneObject& inner = *root.FindChild("Hidden/Inner");
  root.FindDescendant("Right")->Destroy();  // it is still found in this frame

  const std::pair<std::string, std::string> rows[] = {
      {Labels(root.GetComponent<Any>()), "a"},
      {Labels(root.GetComponent<BigSign>()), "b"},
      {Labels(root.GetComponents<Sign>()), "ab"},
      {Labels(left.GetComponent<Any>()), ""},
      {Labels(root.GetComponentsInChildren<Any>()), "abcf"},
      {Labels(root.GetComponentsInChildren<Any>(Inactive::Include)), "abcdef"},
      {Labels(root.GetComponentsInChildren<BigSign>()), "bc"},
      {Labels(left.GetComponentInChildren<Any>()), "c"},
      {Labels(inner.GetComponentInChildren<Any>()), ""},
      {Labels(inner.GetComponentInChildren<Any>(Inactive::Include)), "e"},
      {Labels(left.GetComponentInParents<Any>()), "a"},
      {Labels(inner.GetComponentInParents<BigSign>()), "b"},
      {Labels(inner.GetComponentsInParents<Any>()), "edab"},
      {Labels(inner.GetTransform().GetComponent<Any>()), "e"},
      {Labels(CurrentScene().FindComponents<Any>()), "abcf"},
      {Labels(app->GetAssets().Load<SceneObject>("Root")->GetComponentsInChildren<Any>()), "abcf"},
  };
  for (const auto& row : rows) EXPECT_EQ(row.first, row.second) << "row " << &row - rows;
  EXPECT_FALSE(root.GetComponent<ILabelled<int>>());
  EXPECT_FALSE(root.FindChild("Deep"));
}

TEST(SceneObject, OrdersItsChildrenAndRefusesWhatWouldBreakTheTree) {
  TestApp app({{"Root.yaml", "{/A: , /B: , /C: }"}});
  const Ref<SceneObject> root = app.Spawn("Root");
  root->FindChild("C")->SetSiblingIndex(0);
  root->FindChild("A")->SetAsLastSibling();
  EXPECT_EQ(root->Children()[0]->Name() + root->Children()[1]->Name(), "CB");
  EXPECT_EQ(root->FindChild("A")->SiblingIndex(), 2);

  SceneObject* original = app->GetAssets().Load<SceneObject>("Root").Get();
  EXPECT_THROW(root->SetParent(root->Children()[0]), std::logic_error);
  EXPECT_THROW(root->SetParent(original), std::logic_error);
  EXPECT_THROW(original->Destroy(), std::logic_error);
  EXPECT_THROW(original->GetTransform().SetEnabled(false), std::logic_error);
  EXPECT_THROW(root->GetTransform().DestroyImmediate(), std::logic_error);
  const TestApp other;
  EXPECT_THROW(root->DestroyImmediate(), std::logic_error);
}

MATCHER_P3(IsAt, x, y, z, "") { return glm::distance(arg, Vector3(x, y, z)) < 1e-4f; }

TEST(Transform, FollowsItsParentsAndKeepsEitherPlacement) {
  TestApp app({{"Arm.yaml", R"(
Transform: {position: [10, 0, 0], rotation: [0, 90, 0], scale: 2}
/Elbow:
  /Hand: {Transform: {position: [0, 0, 1]}}
)"}});
  const Ref<SceneObject> arm = app.Spawn("Arm");
  Transform& hand = arm->FindDescendant("Hand")->GetTransform();
  EXPECT_THAT(hand.Position(), IsAt(12, 0, 0));
  EXPECT_THAT(hand.TransformPoint({1, 1, 0}), IsAt(12, 2, -2));
  EXPECT_THAT(hand.InverseTransformPoint({12, 2, -2}), IsAt(1, 1, 0));

  const uint32_t movesAtFirst = hand.MoveCount();
  arm->GetTransform().SetLocalPosition({10, 0, 0});
  EXPECT_EQ(hand.MoveCount(), movesAtFirst);
  for (int reader = 0; reader < 3; ++reader) {
    const uint32_t moves = hand.MoveCount();
    arm->GetTransform().SetLocalPosition({0, 6, 0});
    if (reader == 2) hand.Owner().Parent()->GetTransform().Position();  // who looks at another one changes nothing
    arm->GetTransform().SetLocalPosition({0, 5, 0});
    EXPECT_NE(hand.MoveCount(), moves);
    EXPECT_EQ(hand.MoveCount(), hand.MoveCount());
  }
  EXPECT_THAT(hand.Position(), IsAt(2, 5, 0));
  EXPECT_THAT(Instantiate(hand.Owner(), {2, 5, 2}, NO_ROTATION, arm.Get())->GetTransform().LocalPosition(),
              IsAt(-1, 0, 1));

  hand.Owner().SetParent(nullptr, Keep::World);
  EXPECT_THAT(hand.LocalPosition(), IsAt(2, 5, 0));
  EXPECT_THAT(hand.Forward(), IsAt(1, 0, 0));
  EXPECT_THAT(hand.LocalScale(), IsAt(2, 2, 2));
  hand.Owner().SetParent(arm.Get());
  EXPECT_THAT(hand.Position(), IsAt(0, 15, -4));
  hand.LookAt({0, 15, 10});
  EXPECT_THAT(hand.Forward(), IsAt(0, 0, 1));

  arm->GetTransform().SetLocalScale({0, 0, 0});
  hand.SetPosition({1, 2, 3});
  EXPECT_THAT(hand.LocalPosition(), IsAt(0, 0, 0));
}

}  // namespace
}  // namespace game
