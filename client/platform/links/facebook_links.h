//     FacebookLinks: {nativeLink: "app://page/1", browserLink: "https://example.org/page"}
#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/codecs.h"

namespace game {

/// The game's page on the social network.
class FacebookLinks final : public Asset {
 public:
  void Describe(Fields& fields) override {
    fields.Add("nativeLink", NativeLink);
    fields.Add("browserLink", BrowserLink);
  }

  /// For `LinkOpener`: the network's own application comes first.
  std::vector<std::string> Links() const { return {NativeLink, BrowserLink}; }

  std::string NativeLink;
  std::string BrowserLink;
};

}  // namespace game
