#pragma once

#include "engine/core/object.h"
#include "engine/core/routine.h"

namespace game {

class InputField;
class SceneObject;

/// Lifts a panel by that share of the canvas's height while the player types into a field of it. A phone's keyboard
/// would cover the field. Goes on until the component that started it ends.
Routine MakeRoomForKeyboard(Ref<SceneObject> panel, Ref<InputField> field, float share);

}  // namespace game
