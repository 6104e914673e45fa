#include "client/toolkit/stored_values.h"

#include <cstdint>

namespace game {

Color ToColor(const client::SColor* stored) {
  return stored ? ToColor(Color32::Unpack(static_cast<uint32_t>(stored->rawcolor()))) : WHITE;
}

client::SColor ToStored(Color color) {
  client::SColor stored;
  stored.set_rawcolor(static_cast<int32_t>(ToColor32(color).Pack()));
  return stored;
}

Vector2 ToVector2(const client::FVector2& stored) { return {stored.x(), stored.y()}; }

client::FVector2 ToStored(Vector2 vector) {
  // Protobuf would write a negative zero, and equal vectors would then have different bytes.
  client::FVector2 stored;
  if (vector.x != 0) stored.set_x(vector.x);
  if (vector.y != 0) stored.set_y(vector.y);
  return stored;
}

}  // namespace game
