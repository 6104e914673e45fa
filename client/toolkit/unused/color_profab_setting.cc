/*
 * Recolours whatever coloured component sits on the setting's object. Capturing, applying and
 * restoring make the same choice, a `Graphic` first and an `IColorizable` otherwise, so the
 * default goes back to where it was read. One of the two must be present.
 */
#include "client/toolkit/unused/color_profab_setting.h"

#include "client/toolkit/effects/colorizable.h"
#include "client/toolkit/stored_values.h"
#include "engine/canvas/graphic.h"

namespace game {

void ColorProfabSetting::SetColor(Color color) {
  const Ref<Graphic> graphic = GetComponent<Graphic>();
  graphic ? graphic->SetColor(color) : GetComponent<IColorizable>()->SetCurrentColor(color);
}

void ColorProfabSetting::CaptureDefault() {
  const Ref<Graphic> graphic = GetComponent<Graphic>();
  defaultColor_ = graphic ? graphic->GetColor() : GetComponent<IColorizable>()->CurrentColor();
}

// An unset message field reads as a default message in protobuf, so a missing colour is passed on
// as null to keep it distinct from a real one.
void ColorProfabSetting::Apply(const client::ColorProfabSettingData& data) {
  SetColor(ToColor(data.has_color() ? &data.color() : nullptr));
}

}  // namespace game
