#pragma once

#include <google/protobuf/message.h>

#include <stdexcept>
#include <string>

#include "engine/assets/codecs.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Something in a template that a `ProfabHolder` can set for its instance.
class IProfabSetting {
 public:
  /// The name by which holders and code find it.
  virtual const std::string& ID() const = 0;
  /// The message that it accepts.
  virtual const google::protobuf::Descriptor* DataType() const = 0;
  /// Throws for a message of another type.
  virtual void SetData(const google::protobuf::Message& data) = 0;
  /// Restores what its target showed when the setting was last enabled.
  virtual void SetDefault() = 0;
  /// Validates the fields of an override while the holder's file is read. Throws `SourceError`.
  virtual void CheckData(const YamlNode& /*fields*/, AssetReader& /*reader*/) const {}

 protected:
  ~IProfabSetting() = default;
};

/// The base of all settings. Each sits on the object whose component it sets, and has an id:
///
///     TextProfabSetting: {id: Caption}
template <class T>
class ProfabSettingBase : public SceneComponent, public IProfabSetting {
 public:
  void Describe(Fields& fields) override { fields.Add("id", id_); }

  const std::string& ID() const final { return id_; }
  const google::protobuf::Descriptor* DataType() const final { return T::descriptor(); }

  void SetData(const google::protobuf::Message& data) final {
    const T* typed = dynamic_cast<const T*>(&data);
    if (!typed) throw std::invalid_argument("[ProfabSettingBase] Data is incorrect type!");
    if (!hasDefault_) Capture();
    Apply(*typed);
  }

  void SetDefault() final {
    if (!hasDefault_) Capture();
    ApplyDefault();
  }

 protected:
  /// Called whenever it is enabled, and before data that arrives earlier than that.
  virtual void CaptureDefault() {}
  virtual void Apply(const T& data) = 0;
  virtual void ApplyDefault() = 0;

  // A class that overrides this calls it too.
  void OnEnabled() override { Capture(); }

 private:
  void Capture() {
    CaptureDefault();
    hasDefault_ = true;
  }

  std::string id_;
  bool hasDefault_ = false;
};

}  // namespace game
