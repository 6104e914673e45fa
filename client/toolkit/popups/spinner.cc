#include "client/toolkit/popups/spinner.h"

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/scene/transform.h"

namespace game {

void Spinner::Describe(Fields& fields) {
  fields.Add("spinAxis", spinAxis_);
  fields.Add("spinSpeed", spinSpeed_);
}

void Spinner::OnFrame() {
  Vector3 axis(0);
  axis[static_cast<int>(spinAxis_)] = 1;
  const Quaternion turn = glm::angleAxis(glm::radians(spinSpeed_ * Time().DeltaTime()), axis);
  GetTransform().SetLocalRotation(glm::normalize(GetTransform().LocalRotation() * turn));
}

}  // namespace game
