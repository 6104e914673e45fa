// Printers for the game's values in the messages of failed tests.
#pragma once

#include <ostream>

#include "simulation/math/fixed_matrices.h"

namespace game {

inline void PrintTo(Fixed v, std::ostream* out) { *out << v.ToString() << " (raw " << v.RawValue << ")"; }
inline void PrintTo(const Fixed2& v, std::ostream* out) { *out << v.ToString(); }
inline void PrintTo(const Fixed3& v, std::ostream* out) { *out << v.ToString(); }
inline void PrintTo(const FixedMatrix3x2& m, std::ostream* out) { *out << m.ToString(); }
inline void PrintTo(const FixedMatrix4x3& m, std::ostream* out) { *out << m.ToString(); }

}  // namespace game
