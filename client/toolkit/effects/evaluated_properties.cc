/*
 * Implements components that each turn one number into a scale, an opacity, a colour or a moment
 * of a clip. A caller pushes the number through SetValue, and the look changes at once, with no
 * work per frame here. Those that act on another component get it through Find.
 */
#include "client/toolkit/effects/evaluated_properties.h"

#include <cmath>

#include "engine/animation/clip_player.h"
#include "engine/animation/color_gradient.h"
#include "engine/animation/curve.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

class EvaluatedProperty : public SceneComponent, public IAnimatedProperty {
 protected:
  /// The field's target, or by default the component beside this one.
  template <class T>
  T& Find(Ref<T>& target) {
    // Keeps what it found in the field, so the search is done once. If the field is empty, the
    // object must have such a component.
    if (!target) target = GetComponent<T>();
    return *target;
  }
};

class EvaluatedScale final : public EvaluatedProperty {
  void Describe(Fields& fields) override { fields.Add("scalingCurve", curve_); }
  void SetValue(float value) override { GetTransform().SetLocalScale(Vector3(curve_.Evaluate(value))); }

  // The default peaks at scale 1 for the number 0 and falls in straight lines to 0.6 at -0.4 and
  // 0.4, so 0.2 gives 0.8.
  Curve curve_{{{-0.4f, 0.6f, 0, 1}, {0, 1, 1, -1}, {0.4f, 0.6f, -1, 0}}};
};

class EvaluatedTransparency final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("alpha", alpha_);
    fields.Add("fader", fader_);
  }
  void SetValue(float value) override { Find(fader_).SetAlpha(alpha_.Evaluate(value)); }

  Curve alpha_;
  Ref<CanvasGroup> fader_;
};

class EvaluatedImageColor final : public EvaluatedProperty {
  void Describe(Fields& fields) override {
    fields.Add("color", color_);
    fields.Add("graphic", graphic_);
  }
  void SetValue(float value) override {
    // Only exactly 1 or -1 hides the object. Any other number activates it again, which works
    // because the call comes from outside the object.
    Owner().SetActive(std::abs(value) != 1);
    Find(graphic_).SetColor(color_.Evaluate(std::abs(value)));
  }

  ColorGradient color_;
  Ref<Graphic> graphic_;
};

class EvaluatedAnimation final : public EvaluatedProperty {
  void Describe(Fields& fields) override { fields.Add("animator", animator_); }
  void SetValue(float value) override {
    ClipState* state = Find(animator_).DefaultState();
    if (!state) return;
    // The state must be enabled at full weight to show in the sample, and speed 0 keeps the clip
    // from running on from the given time.
    state->IsEnabled = true;
    state->Weight = 1;
    state->Speed = 0;
    state->SetTime(value);
    animator_->Sample();  // this frame's animation step may be over
  }

  Ref<ClipPlayer> animator_;
};

}  // namespace

void RegisterEvaluatedProperties(ClassRegistry& classes) {
  classes.Register<EvaluatedAnimation>();
  classes.Register<EvaluatedImageColor>();
  classes.Register<EvaluatedScale>();
  classes.Register<EvaluatedTransparency>();
}

}  // namespace game
