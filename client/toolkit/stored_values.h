// The engine's colours and vectors in the form in which messages hold them.
#pragma once

#include "engine/math/color.h"
#include "engine/math/vectors.h"
#include "schemas/client/stored_values.pb.h"

namespace game {

/// A missing colour is opaque white, while an empty message is transparent black. So pass null for a field that isn't
/// set: `ToColor(data.has_color() ? &data.color() : nullptr)`.
Color ToColor(const client::SColor* stored);
client::SColor ToStored(Color color);

Vector2 ToVector2(const client::FVector2& stored);
client::FVector2 ToStored(Vector2 vector);

}  // namespace game
