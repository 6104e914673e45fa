#include "master_data/value_check.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "simulation/entities/any_utils.h"
#include "simulation/entities/type_cache.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

struct Limits {
  Fixed Min;
  Fixed Max;
  bool IsRequired = false;  // a missing value would count as 0
};

// The square of a length above 46,340 overflows `Fixed`, and its root then throws. The rules add and multiply these
// values before they measure a length, so each must stay far below that. The battlefield is 85 wide.
constexpr Limits ANY_NUMBER = {-1'000'000, 1'000'000};
constexpr Limits DISTANCE = {0, 1000};
constexpr Limits POSITION = {-200, 200};
constexpr Limits BODY_RADIUS = {0, 20};
constexpr Limits OFFSET = {-50, 50};
constexpr Limits WALKING_SPEED = {0, 50};
constexpr Limits PROJECTILE_SPEED = {2, 200, true};
constexpr Limits SPEED_FACTOR = {0, 10};
constexpr Limits SPAWN_COUNT = {0, 100};  // more at once would stall a frame

/// By "Message.field", or by "field" for all messages that have it. A vector's limits hold for each coordinate.
const std::map<std::string_view, Limits> LIMITS = {
    {"sAttackRange", DISTANCE},
    {"sDamageRadius", DISTANCE},
    {"sMaxDistance", {1, DISTANCE.Max, true}},
    {"sMaxPairDistance", DISTANCE},
    {"sMaxRadius", {0, POSITION.Max}},
    {"sMaxRange", DISTANCE},
    {"sMinDistance", DISTANCE},
    {"sMinRadius", {0, POSITION.Max}},
    {"sMinRange", DISTANCE},
    {"sRange", {-DISTANCE.Max, DISTANCE.Max}},
    {"sSize", DISTANCE},
    {"sTriggerRange", DISTANCE},
    {"AreaTargetterComponent.sRadius", DISTANCE},
    {"sPosition", POSITION},
    {"sScale", {0, 10}},
    {"sRadius", BODY_RADIUS},
    {"sWeight", {0, 10'000}},
    {"sAimOffset", OFFSET},
    {"sCenter", OFFSET},
    {"SDeploymentOffsets", OFFSET},
    {"sHeight", OFFSET},
    {"sOffset", OFFSET},
    {"sProjectileOffset", OFFSET},
    {"sProjectileOffsetHigh", OFFSET},
    {"sRotationPivot", OFFSET},
    {"sSpawnEntityOffset", OFFSET},
    {"sSpawnOffset", OFFSET},
    {"sTrajectoryEndHeight", OFFSET},
    {"sTrajectoryHeight", OFFSET},
    {"sTrajectoryOffset", OFFSET},
    {"DeployCooldownComponent.sCooldown", {0, 1000}},
    {"sSpeed", WALKING_SPEED},
    {"sProjectileSpeed", PROJECTILE_SPEED},
    {"sTrajectorySpeed", PROJECTILE_SPEED},
    {"sProjectileGravity", {-100, 100}},
    {"sMaxFlightTime", {0, 60}},
    {"sVelocityMultiplierOnHit", {-1, 1}},
    {"sBurningSpeedScale", SPEED_FACTOR},
    {"RageComponent.sModifier", SPEED_FACTOR},
    {"sSpeedScale", SPEED_FACTOR},
    {"TimeModifierComponent.sModifier", SPEED_FACTOR},
    {"overrideFactionID", {-1, 7}},  // each side takes a player or a bot
    {"amount", SPAWN_COUNT},
    {"burstSize", SPAWN_COUNT},
    {"DeployAmount", SPAWN_COUNT},  // each is a card on the screen
    {"projectileCount", SPAWN_COUNT},
    {"sShots", SPAWN_COUNT},
};

std::optional<Limits> FindLimits(const FieldDescriptor* field) {
  auto found = LIMITS.find(field->containing_type()->name() + "." + field->name());
  if (found == LIMITS.end()) found = LIMITS.find(field->name());
  return found == LIMITS.end() ? std::nullopt : std::optional(found->second);
}

/// Walks through all fields of a document, those of packed components included.
class ValueCheck {
 public:
  struct Position {
    std::string Entry;  // for the text of findings, such as "'archer', Game.Core.HealthComponent"
    std::string Place;  // of the entry
    std::string Field;  // the path from there on

    Position Enter(const std::string& step) const { return {Entry, Place, Field.empty() ? step : Field + "." + step}; }
    Position BeginEntry(std::string entry) const { return {std::move(entry), Place + "." + Field, ""}; }
  };

  explicit ValueCheck(const std::string& document) : check_(document) {}

  const std::vector<DataFinding>& Findings() const { return check_.Findings(); }

  void CheckMessage(const Message& message, Position at) {
    const google::protobuf::Descriptor* type = message.GetDescriptor();
    if (const FieldDescriptor* id = type->FindFieldByName("uID")) {
      at = at.BeginEntry(fmt::format("{}{}'{}'", at.Entry, at.Entry.empty() ? "" : ": ",
                                     message.GetReflection()->GetString(message, id)));
    }
    for (int i = 0; i < type->field_count(); ++i) CheckField(message, type->field(i), at);
  }

 private:
  void CheckField(const Message& message, const FieldDescriptor* field, const Position& parent) {
    const google::protobuf::Reflection* reflection = message.GetReflection();
    const std::optional<Limits> limits = FindLimits(field);
    const bool isList = field->is_repeated();
    const int count = isList ? reflection->FieldSize(message, field) : reflection->HasField(message, field);
    if (count == 0 && limits && limits->IsRequired) Fail(parent.Enter(field->name()), "is missing");
    for (int i = 0; i < count; ++i) {
      const Position at = parent.Enter(isList ? fmt::format("{}[{}]", field->name(), i) : field->name());
      if (field->message_type()) {
        CheckValue(isList ? reflection->GetRepeatedMessage(message, field, i) : reflection->GetMessage(message, field),
                   limits.value_or(ANY_NUMBER), at);
      } else if (limits && field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) {
        CheckNumbers({isList ? reflection->GetRepeatedInt32(message, field, i) : reflection->GetInt32(message, field)},
                     *limits, at);
      }
    }
  }

  void CheckValue(const Message& value, const Limits& limits, const Position& at) {
    if (const auto* number = dynamic_cast<const core::SFixed*>(&value)) {
      CheckNumbers({ToFixed(*number)}, limits, at);
    } else if (const auto* vector = dynamic_cast<const core::SFixed3*>(&value)) {
      CheckNumbers({ToFixed(vector->x()), ToFixed(vector->y()), ToFixed(vector->z())}, limits, at);
    } else if (const auto* packed = dynamic_cast<const google::protobuf::Any*>(&value)) {
      CheckComponent(*packed, at);
    } else {
      CheckMessage(value, at);
    }
  }

  void CheckNumbers(std::initializer_list<Fixed> numbers, const Limits& limits, const Position& at) {
    if (std::min(numbers) >= limits.Min && std::max(numbers) <= limits.Max) return;
    Fail(at, fmt::format("must be between {} and {}", limits.Min.ToString("0.##"), limits.Max.ToString("0.##")));
  }

  void CheckComponent(const google::protobuf::Any& packed, const Position& at) {
    try {
      const ComponentType* type = TypeCache::GetPacked(packed);
      if (!type) return Fail(at, fmt::format("'{}' is no component", AnyUtils::GetTypeName(packed.type_url())));
      CheckMessage(*AnyUtils::Get(packed), at.BeginEntry(fmt::format("{}, {}", at.Entry, type->name)));
    } catch (const std::runtime_error& error) {
      Fail(at, error.what());  // an unknown type, or damaged bytes
    }
  }

  void Fail(const Position& at, const std::string& problem) {
    check_.SetEntry(at.Entry, at.Place);
    check_.Require(false, at.Field, problem);
  }

  DataCheck check_;
};

}  // namespace

std::vector<DataFinding> CheckValues(const std::string& name, const Message& document) {
  ValueCheck check(name);
  check.CheckMessage(document, {"", name, ""});
  return check.Findings();
}

}  // namespace game
