#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/yaml.h"
#include "engine/animation/curve.h"
#include "engine/assets/described_object.h"
#include "engine/math/vectors.h"

namespace game {

class IJoints;
class SceneMember;
class SceneObject;

/// How the values of a field are blended and written.
enum class TrackKind : uint8_t {
  Numbers,   // one to four floats
  Rotation,  // Euler angles in the keys, a quaternion in the field
  Flag,      // a bool
  Switch,    // `active` or `enabled`, which go through their setters
  Stepped,   // anything else: it jumps from key to key
};

/// How many floats a field consists of. 0 if it isn't made of floats.
int CountFloats(const Fields::Field& field);

/// All that a clip does to one field of one object or component. animation_clip.h has the format.
struct AnimationTrack {
  /// What the keys do to the value that the field has at rest.
  enum class Mode : uint8_t { Replace, Add, Multiply };

  /// The field that it changes.
  struct Target {
    SceneMember* Member = nullptr;  // the object or component that has the field; null if there is none
    const Fields::Field* Type = nullptr;
    void* Address = nullptr;
    bool IsJoint = false;  // the address changes when the joint becomes an object
  };

  /// The object with that path below the root, or null.
  SceneObject* FindObject(const SceneObject& root) const;
  /// Joints of these models, which are on the root or below it, are moved without becoming objects.
  Target FindTarget(const SceneObject& root, std::span<const Ref<IJoints>> models) const;

  /// The value at a time, unless it is stepped. A rotation is a quaternion's four floats, and a bool is 0 or 1.
  Vector4 Evaluate(float time, const Vector4& rest) const;
  /// The value of a stepped track, of the field's own type.
  const void* EvaluateStep(float time) const;
  float EndTime() const;

  std::vector<std::string> Path;     // empty for the root
  const ClassInfo* Class = nullptr;  // null for the object and its transform
  int ComponentNumber = 1;
  const Fields::Field* Field = nullptr;
  TrackKind Kind = TrackKind::Numbers;
  Mode Relation = Mode::Replace;
  uint8_t Coordinates = 0;  // a bit for each curve that is in use
  /// Where values jump, the first curve only gives the times of the keys; for a stepped track, with indices of `Steps`.
  std::array<Curve, 4> Curves;
  std::vector<std::shared_ptr<void>> Steps;
  std::string Description;  // "file:line: 'legA' Transform.rotation", for messages
};

/// What the tracks need to know of their clip.
struct TrackSettings {
  float Length = 0;  // 0 if the clip doesn't give one
  bool IsLoop = false;
  bool IsRelative = false;
};

/// Reads a map of objects, each with a map of fields.
std::vector<AnimationTrack> ReadTracks(const YamlNode& node, const TrackSettings& settings, AssetReader& reader);

}  // namespace game
