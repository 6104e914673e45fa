/*
 * Pins down how a transform turns its stored message into the values it returns, and back. The
 * message holds angles in degrees, while Rotation and SetRotation use radians. The tests fill a
 * transform through MergeFrom or the setters, then compare the getters with StoredForm, since the
 * two can differ.
 */
#include "simulation/physics/transform_component.h"

#include <gmock/gmock.h>

#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

constexpr Fixed DEGREE = Fixed::FromRaw(74961312);

core::TransformComponent Stored(const Fixed3& degrees, const Fixed3& scale) {
  core::TransformComponent stored;
  *stored.mutable_srotation() = ToStored(degrees);
  *stored.mutable_sscale() = ToStored(scale);
  return stored;
}

TEST(TransformComponent, ConvertsAnglesByOneProductEachWay) {
  TransformComponent transform;
  // 90 degrees become 90 * 74961312 = 6746518080 raw, so the expected value carries the rounding
  // of that one factor.
  transform.MergeFrom(Stored({1, 90, 0}, Fixed3::One));
  EXPECT_EQ(transform.Rotation(), Fixed3(DEGREE, Fixed::FromRaw(6746518080), 0));
  transform.SetRotation({DEGREE, Fixed::PiOver2, 0});
  // The way back isn't an exact inverse: DEGREE returns as 4294966854 raw, 442 below the
  // 4294967296 that stand for 1.
  EXPECT_EQ(ToFixed(transform.StoredForm().srotation()),
            Fixed3(Fixed::FromRaw(4294966854), Fixed::FromRaw(386547061137), 0));
}

TEST(TransformComponent, HasAScaleOnEachAxis) {
  TransformComponent transform;
  transform.MergeFrom(Stored(Fixed3::Zero, {0, 2, -1}));
  const Fixed3 scale = {Fixed::SmallNumber, 2, Fixed::SmallNumber};
  EXPECT_EQ(transform.Scale(), scale);
  // SetScale stores 0 and -1 as given. The two-argument Set below then stores the scale with its
  // lower limit applied, so the raw values are gone.
  transform.SetScale({0, 2, -1});
  EXPECT_EQ(ToFixed(transform.StoredForm().sscale()), Fixed3(0, 2, -1));
  transform.Set(Fixed3::One, Fixed3::Zero);
  EXPECT_EQ(ToFixed(transform.StoredForm().sscale()), scale);
}

TEST(TransformComponent, TellsOnceOfEachChange) {
  struct Listener {
    int changes = 0;
    void OnChanged(Component*) { ++changes; }
  } listener;
  TransformComponent transform;
  transform.Changed.Add<&Listener::OnChanged>(&listener);
  const std::function<void()> changes[] = {
      [&] { transform.SetPosition(Fixed3::One); },
      [&] { transform.SetPosition(Fixed3::One); },  // the same position raises Changed too
      [&] { transform.SetRotation(Fixed3::One); },
      [&] { transform.SetScale(Fixed3::One); },
      [&] { transform.SetForward(Fixed3::Right); },
      [&] { transform.Set(Fixed3::Zero, Fixed3::Zero); },
      [&] { transform.Set(Fixed3::Zero, Fixed3::Zero, Fixed3::One); },
  };
  int expected = 0;
  for (const auto& change : changes) {
    change();
    EXPECT_EQ(listener.changes, ++expected);
  }
  transform.Clone()->Dispose();
  // A clone must not take the listeners along, or this change would push the count above expected.
  static_cast<TransformComponent&>(*transform.Clone()).SetPosition(Fixed3::One);
  EXPECT_EQ(listener.changes, expected);
}

TEST(TransformComponent, KeepsWhatIsMissingApartFromZero) {
  TransformComponent transform;
  EXPECT_EQ(transform.Matrix(), FixedMatrix4x3::Identity);
  EXPECT_EQ(transform.StoredForm().ByteSizeLong(), 0u);
  transform.MergeFrom(Stored(Fixed3::Zero, Fixed3::Zero));
  const auto clone = transform.Clone();
  const core::TransformComponent stored = static_cast<TransformComponent&>(*clone).StoredForm();
  // The merged message had no position, and the clone must keep it absent, while a rotation of
  // zero stays present.
  EXPECT_FALSE(stored.has_sposition());
  EXPECT_TRUE(stored.has_srotation());
  EXPECT_TRUE(stored.has_sscale());
}

TEST(TransformComponent, FacesADirection) {
  TransformComponent transform;
  transform.Set({5, 6, 7}, Fixed3::Zero, {1, 2, 3});
  // The directions have length 1, as 0.6 and 0.8 do together, because Forward is compared with
  // them directly.
  for (const Fixed3& direction : {Fixed3::Left, Fixed3::Back, Fixed3(Fixed(0.6), 0, Fixed(0.8))}) {
    transform.SetForward(direction);
    EXPECT_LT((transform.Forward() - direction).Magnitude(), Fixed(0.01)) << direction.ToString();
    EXPECT_EQ(transform.Position(), Fixed3(5, 6, 7));
    EXPECT_EQ(transform.Scale(), Fixed3(1, 2, 3));
  }
}

}  // namespace
}  // namespace game
