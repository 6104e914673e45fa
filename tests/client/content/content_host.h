#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/md5.h"
#include "client/content/resource_manager_service.h"
#include "client/content/set_up.h"
#include "schemas/content_manifest.pb.h"
#include "tests/engine/test_app.h"

namespace game {

/// Serves files and their manifest from memory. A body takes two frames, half in each.
class MemoryContentHost final : public IHttpClient {
 public:
  static constexpr std::string_view ROOT = "http://host/42/";

  std::string Manifest() const {
    MasterConfiguration manifest;
    for (const auto& [url, bytes] : Files) {
      MasterConfigurationItem& item = *manifest.add_items();
      item.set_name(url);
      item.set_url(url);
      item.set_checksum(ToMD5(bytes));
      item.set_size(static_cast<int>(bytes.size()));
    }
    return manifest.SerializeAsString();
  }

  void Update() override {
    for (const std::weak_ptr<HttpRequest>& weak : std::exchange(requests_, {})) {
      const std::shared_ptr<HttpRequest> request = weak.lock();
      if (!request) continue;
      const std::string path = request->Url().substr(ROOT.size());
      const std::string name = path.substr(0, path.find('?'));
      const std::string body = name == MANIFEST_FILE ? Manifest() : Files.at(name);
      if (request->Status() == 0) {
        request->ReceiveHeader(Status, std::ssize(body));
        request->ReceiveData(body.substr(0, body.size() / 2));
        if (!request->IsDone()) requests_.push_back(weak);
      } else if (name == Broken) {
        request->Fail(HttpError::Network, "cut");
      } else {
        request->ReceiveData(body.substr(body.size() / 2));
        request->Complete();
      }
    }
  }

  std::map<std::string, std::string> Files;
  int Status = 200;
  std::string Broken;  // the file whose download breaks off
  std::vector<std::string> Asked;

 private:
  void Send(std::weak_ptr<HttpRequest> request) override {
    if (!request.lock()->Url().starts_with(ROOT)) return request.lock()->Fail(HttpError::Network, "Unknown host");
    Asked.push_back(request.lock()->Url().substr(ROOT.size()));
    requests_.push_back(std::move(request));
  }

  std::vector<std::weak_ptr<HttpRequest>> requests_;
};

/// A client with the services for content, and a host to fetch it from.
class ContentApp : public TestApp {
 public:
  explicit ContentApp(AssetFiles assets = {}, const Setup& setup = {})
      : TestApp(assets,
                [&](AppOptions& options) {
                  options.Device.Replacements.Http = std::make_shared<MemoryContentHost>();
                  SetUpContent(options);
                  if (setup) setup(options);
                }),
        Host(static_cast<MemoryContentHost&>((*this)->GetDevice().Http())) {}

  static ResourceManagerService& Resources() { return Services::Get<ResourceManagerService>(); }

  /// Runs the loader for ten seconds at most, and returns whether it finished.
  bool LoadContent() {
    Host.Asked.clear();
    Resources().Load(
        std::string(MemoryContentHost::ROOT).append(MANIFEST_FILE), this, [] {},
        [this](const LoadProgress& progress) { Progress.push_back(progress); });
    for (int i = 0; i < 100 && !Resources().MasterLoaded(); ++i) Frames(1, 0.1);
    return Resources().MasterLoaded();
  }

  MemoryContentHost& Host;
  std::vector<LoadProgress> Progress;
};

}  // namespace game
