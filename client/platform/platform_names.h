//     PlatformNames:                  # all are terms
//       nativeAccountGooglePlay: platform_google_play
//       nativeAccountGameCenter: platform_game_center
//       deviceFamilyAndroid: platform_android
//       deviceFamilyIos: platform_ios
#pragma once

#include "client/platform/current_device.h"
#include "engine/assets/asset.h"
#include "engine/assets/codecs.h"

namespace game {

/// What texts call the platform's game services and its devices. A desktop uses the names of Android.
class PlatformNames final : public Asset {
 public:
  void Describe(Fields& fields) override {
    fields.Add("nativeAccountGooglePlay", nativeAccountGooglePlay_);
    fields.Add("nativeAccountGameCenter", nativeAccountGameCenter_);
    fields.Add("deviceFamilyAndroid", deviceFamilyAndroid_);
    fields.Add("deviceFamilyIos", deviceFamilyIos_);
  }

  const Term& GetNativeAccountTerm() const { return IsOnIos() ? nativeAccountGameCenter_ : nativeAccountGooglePlay_; }
  const Term& GetDeviceFamilyTerm() const { return IsOnIos() ? deviceFamilyIos_ : deviceFamilyAndroid_; }

 private:
  static bool IsOnIos() { return CurrentDevice().Facts().Platform == Platform::Ios; }

  Term nativeAccountGooglePlay_;
  Term nativeAccountGameCenter_;
  Term deviceFamilyAndroid_;
  Term deviceFamilyIos_;
};

}  // namespace game
