/*
 * Creates devices in temporary folders and checks what a later device in the same folder finds
 * there. Devices save in Update and when they end, so many tests use short-lived ones to write or
 * read. The remaining tests set environment variables for their scope and check the folders,
 * language and region derived from them.
 */
#include "engine/device/device.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/files.h"
#include "base/log.h"
#include "tests/engine/device/scoped_variable.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

TEST(Device, CreatesNothingUntilSomethingIsWritten) {
  const TemporaryFolder folder;
  // The device lives just for this statement, so its end is covered too. Not even the folder
  // "phone" may appear.
  Device(DeviceOptions::InFolder(folder.Path() / "phone", {})).Update();
  EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
}

TEST(Device, SavesInItsUpdateAndWhenItEndsAndSharesNothingWithAnother) {
  const TemporaryFolder folder;
  const auto options = DeviceOptions::InFolder(folder.Path() / "first", {});
  std::string id;
  {
    Device device(options);
    id = device.Id();
    device.Update();
    // A second device reads the id while the first is still open, so Update must have saved it.
    // The volume is set after that Update and depends on the save at the end of the scope.
    EXPECT_EQ(Device(options).Id(), id);
    device.Settings().SetInt("volume", 3);
  }
  EXPECT_EQ(Device(options).Settings().GetInt("volume"), 3);
  EXPECT_NE(Device(DeviceOptions::InFolder(folder.Path() / "second", {})).Id(), id);
}

TEST(Device, KeepsTheAccountTokenWhenItsSettingsAreDamaged) {
  const TemporaryFolder folder;
  const LogRedirect quiet([](LogType, const std::string&) {});
  const auto options = DeviceOptions::InFolder(folder.Path(), {});
  Device(options).Credentials().Set("token", "secret");
  Device(options).Settings().SetInt("volume", 3);
  // Each file in the settings folder is overwritten, so the token survives only if it can be read
  // from elsewhere.
  for (const auto& file : ListFiles(options.Folders.Settings)) WriteFile(file, "damaged");

  Device device(options);
  EXPECT_EQ(device.Settings().Origin(), StoreOrigin::Damaged);
  EXPECT_EQ(device.Credentials().Get("token"), "secret");
}

TEST(Device, DrivesAReplacementForHttp) {
  class EchoingClient final : public IHttpClient {
    // The client keeps a weak reference, which leaves the request to its caller. The answer comes
    // in Update, so the test has to hold the request until then.
    void Send(std::weak_ptr<HttpRequest> request) override { request_ = std::move(request); }
    void Update() override {
      const auto request = request_.lock();
      request->ReceiveHeader(200, -1);
      request->ReceiveData(request->Url());
      request->Complete();
    }
    std::weak_ptr<HttpRequest> request_;
  };
  const TemporaryFolder folder;
  auto options = DeviceOptions::InFolder(folder.Path(), {});
  options.Replacements.Http = std::make_shared<EchoingClient>();
  Device device(options);
  const auto request = device.Http().Get("echo");
  device.Update();
  EXPECT_EQ(request->Body(), "echo");
}

TEST(DeviceOptions, FollowTheXdgVariablesUnlessTheyAreRelative) {
  const ScopedVariable home("HOME", "/ann");
  const ScopedVariable config("XDG_CONFIG_HOME", "/elsewhere");
  // A relative path is ignored like a missing one, and the default below HOME takes its place.
  const ScopedVariable data("XDG_DATA_HOME", "relative");
  const ScopedVariable cache("XDG_CACHE_HOME", nullptr);
  const DeviceFolders folders = DeviceOptions::ForDesktop("siege", "", {}).Folders;
  EXPECT_EQ(folders.Settings, "/elsewhere/siege/device");
  EXPECT_EQ(folders.Persistent, "/ann/.local/share/siege/device");
  EXPECT_EQ(folders.Cache, "/ann/.cache/siege/device");
}

TEST(DeviceOptions, GiveEveryNameAFolderOfItsOwnInsideTheApplications) {
  const ScopedVariable data("XDG_DATA_HOME", "/data");
  std::set<std::filesystem::path> folders;
  // Escaping the slash but not the percent sign would give "a/b" and "a%2Fb" one folder, and
  // replacing it by an underscore would do so for "a/b" and "a_b".
  for (const char* name : {"", ".", "..", "/etc", "a/../../b", "a/b", "a%2Fb", "a_b"}) {
    const auto folder = DeviceOptions::ForDesktop("siege", name, {}).Folders.Persistent.lexically_normal();
    EXPECT_EQ(folder.parent_path(), "/data/siege") << name;
    EXPECT_TRUE(folders.insert(folder).second) << name;
  }
}

TEST(DeviceFacts, TakeLanguageAndRegionFromTheLocale) {
  // An empty LC_ALL counts as unset and LC_MESSAGES is removed, so LANG decides whatever the
  // machine's own locale is.
  const ScopedVariable all("LC_ALL", "");
  const ScopedVariable messages("LC_MESSAGES", nullptr);
  for (const auto& [locale, expected] :
       {std::pair("de_AT.UTF-8", "de/AT"), {"ca_ES@valencia", "ca/ES"}, {"eo", "eo/"}, {"C.UTF-8", "/"}, {"", "/"}}) {
    const ScopedVariable language("LANG", locale);
    const DeviceFacts facts = DeviceFacts::OfDesktop();
    EXPECT_EQ(facts.Language + "/" + facts.Region, expected);
  }
}

// A count in KiB or pages instead of bytes would normally stay below this bound of 1 MiB.
TEST(DeviceFacts, IncludeTheMemoryInUse) { EXPECT_GT(UsedMemoryBytes(), 1 << 20); }

}  // namespace
}  // namespace game
