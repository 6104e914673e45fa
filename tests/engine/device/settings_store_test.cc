/*
 * Saves settings and credentials, damages or blocks their files, and checks what a newly created
 * store reads back. The fixture keeps the file in a temporary folder and collects the log, as
 * several tests also check how often something is reported. Interrupted writes are real: a child
 * process is killed once its file reaches a size limit. The credentials test adds a second copy
 * that has to repair the first.
 */
#include "engine/device/settings_store.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <climits>
#include <cmath>
#include <csignal>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "base/files.h"
#include "base/log.h"
#include "engine/device/protected_storage.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

class SettingsFile : public testing::Test {
 protected:
  void SaveName(const std::string& name) {
    SettingsStore store(file_);
    store.SetString("name", name);
    ASSERT_TRUE(store.Save());
  }

  /// The process gets SIGKILL in the middle of the write that takes a file beyond this size.
  static void DieAfterWriting(rlim_t bytes) {
    // SIGKILL can't be caught, so no destructor or handler in the process gets to tidy up the
    // half-written file.
    std::signal(SIGXFSZ, [](int) { std::raise(SIGKILL); });
    // The hard limit is lowered too, which an ordinary process can't undo, so this belongs in the
    // child process of EXPECT_EXIT.
    const rlimit limit{bytes, bytes};
    setrlimit(RLIMIT_FSIZE, &limit);
  }

  TemporaryFolder folder_;
  std::filesystem::path file_ = folder_.Path() / "config" / "settings";
  std::vector<std::string> log_;
  // Declared after the log it writes to, and so destroyed before it.
  LogRedirect redirect_{[this](LogType, const std::string& text) { log_.push_back(text); }};
};

TEST_F(SettingsFile, KeepsAnyValueExactly) {
  // The text resembles an escape sequence, a line break and a checksum line, so a format that
  // doesn't escape its own syntax would misread it.
  std::string allBytes = "%41\nchecksum ";
  for (int byte = 0; byte < 256; ++byte) allBytes += static_cast<char>(byte);
  SettingsStore written(file_);
  written.SetString(allBytes, allBytes);
  written.SetString("", "");
  written.SetInt("checksum", INT_MIN);
  written.SetFloat("third", 1.0f / 3);
  written.SetFloat("infinite", -INFINITY);
  written.SetFloat("nan", NAN);
  written.SetInt("retyped", 1);
  written.SetString("retyped", "text");
  written.SetInt("deleted", 1);
  written.Save();
  written.Delete("deleted");
  written.Save();

  const SettingsStore read(file_);
  EXPECT_EQ(read.Origin(), StoreOrigin::Loaded);
  EXPECT_EQ(read.GetString(allBytes), allBytes);
  // An empty value under an empty key is still present, so the fallback isn't used. The retyped
  // key below does fall back, since it now holds text.
  EXPECT_EQ(read.GetString("", "fallback"), "");
  EXPECT_EQ(read.GetInt("checksum"), INT_MIN);
  EXPECT_EQ(read.GetFloat("third"), 1.0f / 3);
  EXPECT_EQ(read.GetFloat("infinite"), -INFINITY);
  EXPECT_TRUE(std::isnan(read.GetFloat("nan")));
  EXPECT_EQ(read.GetInt("retyped", 7), 7);
  EXPECT_FALSE(read.Has("deleted"));
}

TEST_F(SettingsFile, SurvivesAProcessThatIsKilledWhileItWrites) {
  // The value alone has 10000 bytes and the key comes on top, so even the largest limit strikes
  // before the file is complete.
  for (const rlim_t bytes : {0u, 1u, 5000u, 10000u}) {
    const std::string name = std::to_string(bytes);
    SaveName(name);  // over what the last killed process left behind
    EXPECT_EXIT((DieAfterWriting(bytes), SaveName(std::string(10000, 'x'))), testing::KilledBySignal(SIGKILL), "");
    EXPECT_EQ(SettingsStore(file_).GetString("name"), name);
  }
  // What a killed process leaves behind is no damage to the settings, so it isn't worth a message.
  EXPECT_THAT(log_, testing::IsEmpty());
}

TEST_F(SettingsFile, IsSetAsideWhenDamagedWithoutOverwritingEarlierOnes) {
  SaveName("Ann");
  const std::string intact = ReadFile(file_);
  std::string flipped = intact;
  // Flipping this bit turns A (0x41) into C (0x43). "Cnn" is a plausible name, so just a check of
  // the content can tell.
  flipped[intact.find("Ann")] ^= 2;
  const std::vector<std::string> damaged = {"", flipped, intact.substr(0, intact.find('\n') + 1),
                                            intact.substr(0, intact.size() - 2), std::string(intact.size(), '\0')};
  for (const std::string& bytes : damaged) {
    WriteFile(file_, bytes);
    SettingsStore store(file_);
    EXPECT_EQ(store.Origin(), StoreOrigin::Damaged);
    EXPECT_FALSE(store.Has("name"));
    store.SetString("name", "Bob");
    EXPECT_TRUE(store.Save());
  }
  std::vector<std::string> setAside;
  for (const auto& file : ListFiles(folder_.Path())) {
    if (file != file_) setAside.push_back(ReadFile(file));
  }
  // This also compares the order: ListFiles has to return the files in the order in which they
  // were set aside.
  EXPECT_EQ(setAside, damaged);
  EXPECT_EQ(SettingsStore(file_).GetString("name"), "Bob");
}

TEST_F(SettingsFile, IsLeftAloneWhenItCannotBeRead) {
  // Permissions wouldn't stop the root user, but a link to itself does.
  std::filesystem::create_directories(file_.parent_path());
  std::filesystem::create_symlink(file_, file_);
  SettingsStore store(file_);
  store.SetInt("volume", 3);
  // A file that can't be read may still hold good settings, so Save refuses to replace it. Changes
  // stay available in memory.
  EXPECT_EQ(store.Origin(), StoreOrigin::Unreadable);
  EXPECT_FALSE(store.Save());
  EXPECT_EQ(store.GetInt("volume"), 3);
  EXPECT_TRUE(std::filesystem::is_symlink(file_));
}

TEST_F(SettingsFile, ThatCannotBeWrittenIsNotTriedInEveryFrame) {
  SettingsStore store(file_);
  // The store is created first and finds no file, so it is the saving that fails.
  const std::filesystem::path obstacle = folder_.Write("config", "a file where the folder should be");
  for (int frame = 0; frame < 3; ++frame) {
    store.SetInt("volume", 3);
    store.SaveNewChanges();
  }
  EXPECT_THAT(log_, testing::SizeIs(1));

  std::filesystem::remove(obstacle);
  // An explicit Save tries again after a failure, whereas SaveNewChanges made one attempt for the
  // three frames.
  EXPECT_TRUE(store.Save());
  EXPECT_EQ(SettingsStore(file_).GetInt("volume"), 3);
}

TEST_F(SettingsFile, OfCredentialsIsWrittenAtOnceForTheOwnerOnlyAndNeverLogged) {
  // Reusing this file as it is would pass its wider permissions on to the credentials.
  folder_.Write("config/settings.tmp", "left behind, and readable for everyone");
  ProtectedStorage storage(file_);
  EXPECT_TRUE(storage.Set("token", "secret"));
  EXPECT_EQ(ProtectedStorage(file_).Get("token"), "secret");

  const std::filesystem::path copy = file_.string() + ".copy";
  const std::function<void()> accidents[] = {
      [&] { WriteFile(file_, ReadFile(file_) + "damage"); },
      [&] { std::filesystem::remove(file_); },
      [&] { WriteFile(copy, ""); },
      [&] { std::filesystem::remove(copy); },
  };
  // After each accident one of the two files is intact. Opening the storage must read the token
  // from it and restore the other, or the next accident would hit the last good one.
  for (const auto& accident : accidents) {
    accident();
    EXPECT_EQ(ProtectedStorage(file_).Get("token"), "secret");
    EXPECT_EQ(ReadFile(file_), ReadFile(copy));
  }
  EXPECT_TRUE(storage.Delete("token"));
  EXPECT_FALSE(ProtectedStorage(file_).Has("token"));

  // A limit of 20 bytes interrupts the write, so a partial file remains whose permissions count as
  // well.
  EXPECT_EXIT((DieAfterWriting(20), storage.Set("token", "another")), testing::KilledBySignal(SIGKILL), "");
  const auto files = ListFiles(folder_.Path());
  EXPECT_THAT(files, testing::SizeIs(4));  // the current, its copy, the damaged and the half-written one
  for (const auto& file : files) {
    using enum std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(file).permissions(), owner_read | owner_write) << file;
  }
  // Of the four accidents just the damaged file is reported; a missing file or a bad copy is
  // repaired silently.
  EXPECT_THAT(log_, testing::ElementsAre(testing::Not(testing::HasSubstr("secret"))));
}

}  // namespace
}  // namespace game
