// Displays of an alliance. They follow what the service hears of it, so they never grow old.
#pragma once

#include <string>
#include <string_view>

#include "client/flow/screen_parts.h"
#include "client/player/alliances/alliance_directory.h"
#include "client/toolkit/displays/compound_display.h"

namespace game {

class DynamicLocalize;
class Label;

/// The base of what shows one fact about an alliance.
class BaseAllianceObjectDisplay : public BaseObjectDisplay<Shared<AllianceInfo>> {
 protected:
  // A class that overrides this calls it too.
  void OnCreated() override;
  /// Draws `data_`, which is an alliance that exists.
  virtual void UpdateVisuals() = 0;

 private:
  void OnDataChanged() final;
  void OnAllianceInfoUpdated(const Shared<AllianceInfo>& info);
};

/// Hands an alliance to the displays below it. A screen about one alliance derives from it, and says which.
///
///     BaseAllianceCompoundObjectDisplay: {}
class BaseAllianceCompoundObjectDisplay : public CompoundObjectDisplay<Shared<AllianceInfo>>, public IEventSender {
 protected:
  /// Shows that alliance from now on. If its record has yet to come, "Spinner" and "SpinnerClose" tell the flow.
  void ShowAlliance(const std::string& allianceId);

  // A class that overrides these calls them too.
  void OnCreated() override;
  void OnDataChanged() override;
  /// After each new record.
  virtual void OnAllianceInfoChanged() {}

 private:
  void OnAllianceInfoUpdated(const Shared<AllianceInfo>& info);
  Routine AwaitRecord();

  std::string allianceId_;
};

/// The name, in capitals.
///
///     AllianceNameDisplay: {allianceName: Name}
class AllianceNameDisplay final : public BaseAllianceObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void UpdateVisuals() override;

  Ref<Label> allianceName_;
};

///     AllianceDescriptionDisplay: {allianceDescription: Description}
class AllianceDescriptionDisplay final : public BaseAllianceObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void UpdateVisuals() override;

  Ref<Label> allianceDescription_;
};

/// "24/30"
///
///     AllianceMemberCountDisplay: {memberCount: Amount}
class AllianceMemberCountDisplay final : public BaseAllianceObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void UpdateVisuals() override;

  Ref<Label> memberCount_;
};

/// Whether anybody can join. Nothing records how active an alliance is.
///
///     AllianceActivityAndTypeDisplay: {allianceType: Type}
class AllianceActivityAndTypeDisplay final : public BaseAllianceObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void UpdateVisuals() override;

  Ref<DynamicLocalize> allianceType_;
};

/// All labels are optional.
///
///     AllianceStatsDisplay:
///       memberCount: Members
///       score: Score                  # the ratings of all members together
///       requiredScore: Rating
///       location: Place               # a DynamicLocalize
///       allianceTag: Tag
class AllianceStatsDisplay final : public BaseAllianceObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void UpdateVisuals() override;

  Ref<Label> memberCount_;
  Ref<Label> score_;
  Ref<Label> requiredScore_;
  Ref<DynamicLocalize> location_;
  Ref<Label> allianceTag_;
};

/// Makes the button unusable where the player can't join, and lets it tell why. See `SetDisabledReason`.
///
///     AllianceJoinButtonDisplay: {joinButton: Join}
class AllianceJoinButtonDisplay final : public BaseAllianceObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void UpdateVisuals() override;

  Ref<SceneObject> joinButton_;
};

/// An unusable button that tells why when it is tapped. An empty term makes it usable. The object has a `Button`, and
/// below it a `Tooltip`, as in menus/alliance/reason.yaml.
void SetDisabledReason(SceneObject& button, std::string_view term);

}  // namespace game
