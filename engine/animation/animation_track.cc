#include "engine/animation/animation_track.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <tuple>
#include <utility>

#include "base/text.h"
#include "engine/animation/animator_controller.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/rotations.h"
#include "engine/scene/joints.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

/// The value of the last key that the time has reached, or else of the first.
float HeldValue(const Curve& curve, float time) {
  const auto next = std::ranges::upper_bound(curve.Keys, time, {}, &Curve::Key::Time);
  return (next == curve.Keys.begin() ? next : next - 1)->Value;
}

const Fields::Field* FindFieldWithoutClass(std::string_view name) {
  if (name == "active") return ClassInfo::Of<SceneObject>().GetFields().FindField(name);
  if (name == "enabled") return nullptr;
  const Fields::Field* field = ClassInfo::Of<Transform>().GetFields().FindField(name);
  return field ? field : ClassInfo::Of<RectTransform>().GetFields().FindField(name);
}

TrackKind GetTrackKind(const Fields::Field& field, const ClassInfo* type) {
  if (field.Name == (type ? "enabled" : "active")) return TrackKind::Switch;
  if (field.Is<bool>()) return TrackKind::Flag;
  if (field.Is<Quaternion>()) return TrackKind::Rotation;
  return CountFloats(field) > 0 ? TrackKind::Numbers : TrackKind::Stepped;
}

/// Reads one entry of an object's map, such as `Label.color.a: [0, 1]`.
class TrackReader {
 public:
  TrackReader(const YamlNode& entry, const TrackSettings& settings, AssetReader& reader)
      : entry_(entry), settings_(settings), reader_(reader) {}

  AnimationTrack Read(const std::string& objectPath) {
    if (objectPath != ".") {
      for (const std::string_view name : Split(objectPath, '/')) track_.Path.emplace_back(name);
    }
    track_.Description = fmt::format("{}: '{}' of '{}'", entry_.Source.ToString(), entry_.Key, objectPath);
    std::vector<std::string_view> words = Split(entry_.Key, '.');
    if (words.size() > 1 && entry_.Key[0] >= 'A' && entry_.Key[0] <= 'Z') {
      ReadClass(words[0]);
      words.erase(words.begin());
    }
    if (words.empty() || words.size() > 2) entry_.Fail("a track is named like 'Class.field' or 'Class.field.x'");
    ReadField(words[0]);
    if (words.size() == 2) ReadCoordinate(words[1]);
    for (size_t i = 0; i < track_.Curves.size(); ++i) {
      if (track_.Coordinates >> i & 1) track_.Curves[i] = ReadCurve(i);
    }
    return std::move(track_);
  }

 private:
  void ReadClass(std::string_view key) {
    const std::string_view name = key.substr(0, key.find('#'));
    const ClassRegistry::Entry* type = reader_.Classes().Find(name);
    if (name != key) track_.ComponentNumber = ParseNumber<int>(key.substr(name.size() + 1)).value_or(0);
    if (!type || type->Is == ClassRegistry::Kind::Asset || track_.ComponentNumber < 1) {
      entry_.Fail(fmt::format("there is no component '{}'", key));
    }
    if (type->Is == ClassRegistry::Kind::Component) track_.Class = type->Class;
  }

  void ReadField(std::string_view name) {
    track_.Field = track_.Class ? track_.Class->GetFields().FindField(name) : FindFieldWithoutClass(name);
    if (!track_.Field) {
      const std::string owner = track_.Class ? track_.Class->GetFields().ClassName() : "a transform";
      entry_.Fail(fmt::format("{} has no field '{}'", owner, name));
    }
    if (track_.Field->Is<Ref<AnimatorController>>()) entry_.Fail("a running animator can't get another controller");
    track_.Kind = GetTrackKind(*track_.Field, track_.Class);
    count_ = track_.Kind == TrackKind::Rotation ? 3 : std::max(CountFloats(*track_.Field), 1);
    track_.Coordinates = static_cast<uint8_t>((1 << count_) - 1);
    if (!settings_.IsRelative || track_.Class) return;
    if (name == "position" || name == "rotation") track_.Relation = AnimationTrack::Mode::Add;
    if (name == "scale") track_.Relation = AnimationTrack::Mode::Multiply;
  }

  void ReadCoordinate(std::string_view name) {
    const std::string_view letters = track_.Field->Is<Color>() ? "rgba" : "xyzw";
    const size_t index = letters.substr(0, static_cast<size_t>(count_)).find(name);
    if (count_ == 1 || name.size() != 1 || index == std::string_view::npos) {
      entry_.Fail(fmt::format("'{}' has no coordinate '{}'", track_.Field->Name, name));
    }
    track_.Coordinates = static_cast<uint8_t>(1 << index);
    count_ = 1;
  }

  bool IsConstant() const {
    if (entry_.IsMap()) return !entry_.Find("linear");
    if (!entry_.IsList()) return true;
    // A list of numbers is one vector, as in a template.
    return count_ > 1 && !entry_.Children.empty() && ParseNumber<float>(entry_.Children[0].Scalar).has_value();
  }

  Curve ReadCurve(size_t coordinate) {
    const auto read = [&](const YamlNode& value) { return ReadValue(value, coordinate); };
    if (IsConstant()) return Curve::Constant(read(entry_));
    Curve curve = ReadCurveKeys(entry_, {read, settings_.Length, settings_.IsLoop});
    if (curve.Keys.empty()) entry_.Fail("a track needs at least one key");
    return curve;
  }

  float ReadValue(const YamlNode& node, size_t coordinate) {
    if (track_.Field->Is<bool>()) return node.AsBool() ? 1 : 0;
    if (track_.Kind != TrackKind::Stepped && count_ == 1) return node.AsNumber<float>();
    // The same `position` serves both kinds of transform.
    if (!track_.Class && track_.Field->Name == "position" && node.IsList() && node.Children.size() == 2) {
      return coordinate < 2 ? node.Children[coordinate].AsNumber<float>() : 0;
    }
    const FieldType& type = track_.Kind == TrackKind::Rotation ? FIELD_TYPE<Vector3> : *track_.Field->Type;
    std::shared_ptr<void> value = type.Create();
    type.Read(node, value.get(), reader_);
    if (track_.Kind == TrackKind::Stepped) {
      track_.Steps.push_back(std::move(value));
      return static_cast<float>(track_.Steps.size() - 1);
    }
    float number = 0;
    std::memcpy(&number, static_cast<const char*>(value.get()) + coordinate * sizeof(float), sizeof(float));
    return number;
  }

  const YamlNode& entry_;
  const TrackSettings& settings_;
  AssetReader& reader_;
  AnimationTrack track_;
  int count_ = 1;  // of the numbers in one value
};

/// The coordinates of a field become one track, because the angles of a rotation only have a meaning together.
void AddOrMergeTrack(AnimationTrack track, std::vector<AnimationTrack>* tracks) {
  const auto identify = [](const AnimationTrack& t) { return std::tie(t.Path, t.Class, t.ComponentNumber, t.Field); };
  const auto same = std::ranges::find(*tracks, identify(track), identify);
  if (same == tracks->end()) return tracks->push_back(std::move(track));
  same->Coordinates |= track.Coordinates;
  same->Steps = std::move(track.Steps);
  for (size_t i = 0; i < track.Curves.size(); ++i) {
    if (track.Coordinates >> i & 1) same->Curves[i] = std::move(track.Curves[i]);
  }
}

}  // namespace

int CountFloats(const Fields::Field& field) {
  if (field.Is<float>()) return 1;
  if (field.Is<Vector2>()) return 2;
  if (field.Is<Vector3>()) return 3;
  const bool hasFour =
      field.Is<Vector4>() || field.Is<Quaternion>() || field.Is<Color>() || field.Is<Rect>() || field.Is<Anchors>();
  return hasFour ? 4 : 0;
}

SceneObject* AnimationTrack::FindObject(const SceneObject& root) const {
  if (Path.empty()) return &root.Owner();
  const auto child = std::ranges::find(root.Children(), Path[0], &SceneObject::Name);
  SceneObject* object = child != root.Children().end() ? *child : root.FindDescendant(Path[0]).Get();
  for (size_t i = 1; i < Path.size() && object; ++i) object = object->FindChild(Path[i]).Get();
  return object;
}

AnimationTrack::Target AnimationTrack::FindTarget(const SceneObject& root, std::span<const Ref<IJoints>> models) const {
  const Fields& ofTransform = ClassInfo::Of<Transform>().GetFields();
  const bool movesObject = !Class && Kind != TrackKind::Switch && ofTransform.FindField(Field->Name);
  SceneObject* object = nullptr;
  if (movesObject && Path.size() == 1 && std::ranges::count(root.Children(), Path[0], &SceneObject::Name) == 0) {
    for (const Ref<IJoints>& model : models) {
      if (!model) continue;
      if (Placement* joint = model->FindJointPlacement(Path[0])) {
        void* address = Field->Name == "position" ? static_cast<void*>(&joint->Position)
                        : Field->Name == "scale"  ? static_cast<void*>(&joint->Scale)
                                                  : static_cast<void*>(&joint->Rotation);
        return {static_cast<SceneMember*>(model.Target()), ofTransform.FindField(Field->Name), address, true};
      }
      // The joint may be an object already. The next model's joint of that name isn't meant then.
      object = model->FindJoint(Path[0]).Get();
      if (object) break;
    }
  }

  if (!object) object = FindObject(root);
  if (!object) return {};
  // Looked up again, because the two kinds of transform keep their fields in different places.
  const auto getTarget = [this](SceneMember* member) -> Target {
    const Fields::Field* field = member->Class().GetFields().FindField(Field->Name);
    return field ? Target{member, field, field->In(static_cast<DescribedObject*>(member))} : Target{};
  };
  if (!Class) return Kind == TrackKind::Switch ? getTarget(object) : getTarget(&object->GetTransform());
  int number = ComponentNumber;
  for (SceneComponent* component : object->Components()) {
    if (&component->Class() == Class && --number == 0) return getTarget(component);
  }
  return {};
}

Vector4 AnimationTrack::Evaluate(float time, const Vector4& rest) const {
  if (Kind == TrackKind::Flag || Kind == TrackKind::Switch) return Vector4(HeldValue(Curves[0], time));
  Vector4 value(0);
  if (Kind == TrackKind::Rotation && Relation == Mode::Replace && Coordinates != 0b111) {
    value = Vector4(ToEulerAngles(std::bit_cast<Quaternion>(rest)), 0);
  }
  for (int i = 0; i < 4; ++i) {
    if (Coordinates >> i & 1) value[i] = Curves[static_cast<size_t>(i)].Evaluate(time);
  }
  if (Kind == TrackKind::Rotation) {
    const Quaternion turn = FromEulerAngles(value);
    return std::bit_cast<Vector4>(Relation == Mode::Replace ? turn : std::bit_cast<Quaternion>(rest) * turn);
  }
  return Relation == Mode::Add ? rest + value : Relation == Mode::Multiply ? rest * value : value;
}

const void* AnimationTrack::EvaluateStep(float time) const {
  return Steps[static_cast<size_t>(HeldValue(Curves[0], time))].get();
}

float AnimationTrack::EndTime() const { return std::ranges::max_element(Curves, {}, &Curve::EndTime)->EndTime(); }

std::vector<AnimationTrack> ReadTracks(const YamlNode& node, const TrackSettings& settings, AssetReader& reader) {
  std::vector<AnimationTrack> tracks;
  for (const YamlNode& object : node.AsMap()) {
    for (const YamlNode& entry : object.AsMap()) {
      if (entry.IsNull()) continue;
      reader.Try([&] { AddOrMergeTrack(TrackReader(entry, settings, reader).Read(object.Key), &tracks); });
    }
  }
  return tracks;
}

}  // namespace game
