#pragma once

#include <functional>
#include <string_view>

#include "client/developer/menu/debug_element.h"
#include "engine/assets/class_registry.h"
#include "engine/canvas/linear_layout_group.h"
#include "engine/scene/scene_object.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"

namespace game {

/// The base of elements that build their screen from plain pieces, whenever it is opened:
///
///     void Activate(SceneObject& parent) override {
///       DebugSubscreen::Activate(parent);
///       CreateHeader("Season");
///       const Ref<HorizontalLayoutGroup> row = CreateHorizontalLayoutGroup();
///       for (int season : {1, 2}) CreateButton(fmt::format("{}", season), [=] { Start(season); }, &row->Owner());
///     }
///
/// A piece without a parent comes next in the screen. The templates of the pieces are in menus/testers/.
class DebugSubscreen : public IDebugElement {
 public:
  int Priority() const override { return 1; }
  bool HasScreen() const final { return true; }
  bool AutoScroll() const override { return true; }

  /// A class that overrides these calls them too: this one first, and the other last.
  void Activate(SceneObject& parent) override { parent_ = &parent; }
  void DeActivate() override;

 protected:
  /// The screen, while it is open.
  const Ref<SceneObject>& Parent() const { return parent_; }

  /// A new object with that component.
  template <class T>
  Ref<T> CreateObjectWithComponent(SceneObject* parent = nullptr) {
    return CreatePiece(GetClassName(typeid(T)), parent)->template AddComponent<T>();
  }
  Ref<VerticalLayoutGroup> CreateVerticalLayoutGroup(SceneObject* parent = nullptr);
  /// Its children share its width.
  Ref<HorizontalLayoutGroup> CreateHorizontalLayoutGroup(SceneObject* parent = nullptr);

  Ref<Label> CreateHeader(std::string_view text, SceneObject* parent = nullptr);
  /// Smaller, and as long as it needs to be.
  Ref<Label> CreateText(std::string_view text, SceneObject* parent = nullptr);
  Ref<Button> CreateButton(std::string_view text, std::function<void()> clicked, SceneObject* parent = nullptr);
  Ref<InputField> CreateInput(std::string_view text, std::function<void(const std::string&)> changed = {},
                              SceneObject* parent = nullptr);
  /// A copy of a template.
  Ref<SceneObject> Place(std::string_view templateName, SceneObject* parent = nullptr);

  static void SetText(const Ref<Button>& button, std::string_view text);

 private:
  Ref<SceneObject> CreatePiece(std::string name, SceneObject* parent);
  SceneObject& GetPlace(SceneObject* parent) const { return parent ? *parent : *parent_; }

  Ref<SceneObject> parent_;
};

}  // namespace game
