/*
 * Supplies the pieces from which debug elements build their screens. Each Create method puts a
 * copy of a template or a new object under the given parent, or else directly under the screen.
 * Both ways go through GetPlace, which dereferences parent_, so Activate must have run before a
 * piece is made without a parent. DeActivate clears the whole screen at once, so derived classes
 * needn't track their pieces.
 */
#include "client/developer/menu/debug_subscreen.h"

#include <fmt/format.h>

#include <utility>

#include "engine/app/app.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"

namespace game {

// The menu also calls this for screens that are not open, hence the check. The parent is the
// menu's own object and is used again, so only its children are destroyed.
void DebugSubscreen::DeActivate() {
  if (parent_) DestroyChildren(*parent_);
  parent_ = nullptr;
}

Ref<VerticalLayoutGroup> DebugSubscreen::CreateVerticalLayoutGroup(SceneObject* parent) {
  const auto group = CreateObjectWithComponent<VerticalLayoutGroup>(parent);
  group->SetSpacing(4);
  group->SetExpands(HORIZONTAL, true);
  return group;
}

Ref<HorizontalLayoutGroup> DebugSubscreen::CreateHorizontalLayoutGroup(SceneObject* parent) {
  const auto group = CreateObjectWithComponent<HorizontalLayoutGroup>(parent);
  group->SetSpacing(4);
  group->SetExpands(HORIZONTAL, true);
  return group;
}

Ref<Label> DebugSubscreen::CreateHeader(std::string_view text, SceneObject* parent) {
  const Ref<Label> label = Place("header", parent)->GetComponent<Label>();
  label->SetText(text);
  return label;
}

Ref<Label> DebugSubscreen::CreateText(std::string_view text, SceneObject* parent) {
  const Ref<Label> label = Place("text", parent)->GetComponent<Label>();
  label->SetText(text);
  return label;
}

Ref<Button> DebugSubscreen::CreateButton(std::string_view text, std::function<void()> clicked, SceneObject* parent) {
  const Ref<Button> button = Place("button", parent)->GetComponent<Button>();
  SetText(button, text);
  button->Clicked.Subscribe(this, std::move(clicked));
  return button;
}

// The first text is set before the subscription, so it isn't reported to `changed` as an edit.
// Without a callback nothing is subscribed, and the caller reads the field itself.
Ref<InputField> DebugSubscreen::CreateInput(std::string_view text, std::function<void(const std::string&)> changed,
                                            SceneObject* parent) {
  const Ref<InputField> field = Place("input", parent)->GetComponent<InputField>();
  field->SetText(text);
  if (changed) field->ValueChanged.Subscribe(this, std::move(changed));
  return field;
}

void DebugSubscreen::SetText(const Ref<Button>& button, std::string_view text) {
  button->GetComponentInChildren<Label>(Inactive::Include)->SetText(text);
}

Ref<SceneObject> DebugSubscreen::Place(std::string_view templateName, SceneObject* parent) {
  // The name "header" becomes "menus/testers/header.yaml".
  const std::string name = fmt::format("menus/testers/{}.yaml", templateName);
  return Instantiate(*App::Current().GetAssets().Load<SceneObject>(name), &GetPlace(parent));
}

Ref<SceneObject> DebugSubscreen::CreatePiece(std::string name, SceneObject* parent) {
  return SceneObject::Create<RectTransform>(std::move(name), &GetPlace(parent));
}

}  // namespace game
