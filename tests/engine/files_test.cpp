/*
 * Exercises finding, saving, moving, claiming and setting aside files through free functions,
 * which share the search paths and the writable folder as global state. Each test therefore begins
 * with an OwnFiles, whose folder it fills and whose list of problems it can check. What a game
 * would save lies in "saved" below that folder, and content that is still being written in
 * "saved/unfinished". Two tests need a second process: they start this program again for a
 * disabled test, which plays the other client.
 */
#include "engine/files.h"

#include <gmock/gmock.h>
#ifndef _WIN32
#include <unistd.h>
#endif

#include <atomic>
#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/large_files.h"
#include "own_files.h"

namespace {

using testing::Optional;

TEST(Files, AreFoundInTheFirstFolderThatHasThem) {
  OwnFiles files;
  files.write("operator/图.txt", "theirs");
  files.write("图.txt", "ours");
  files.write("only.txt", "ours");
  EXPECT_THAT(readFile("图.txt"), Optional(std::string("ours")));
  // Both folders now hold the file, and the one that was searched before still wins.
  addSearchPath(files.folder + "/operator");
  EXPECT_THAT(readFile("图.txt"), Optional(std::string("ours")));
  EXPECT_EQ(findFile("operator"), "");  // it is a folder
  EXPECT_FALSE(readFile("missing.txt"));
}

TEST(Files, UpdatesLieOverPacksAndThoseOverTheClientsOwn) {
  OwnFiles files;
  // The content of "a" is the prefix of its folder, so that what is read tells which copy was
  // found.
  for (const char* folder : {"", "pack/", "update/", "newer/"}) files.write(folder + std::string("a"), folder);
  files.write("pack/b", "pack");
  files.write("b", "client");
  addUpdates(files.folder + "/update");
  EXPECT_THAT(readFile("b"), Optional(std::string("client")));
  addPacks(files.folder + "/pack");
  // The plain folder is added last and still comes last for "a" and "b": the kind of a folder
  // decides, not the order of these calls. Among updates, the later one wins.
  addSearchPath(files.folder);
  EXPECT_THAT(readFile("a"), Optional(std::string("update/")));
  EXPECT_THAT(readFile("b"), Optional(std::string("pack")));
  addUpdates(files.folder + "/newer");
  EXPECT_THAT(readFile("a"), Optional(std::string("newer/")));
}

TEST(Files, NeverLeadOutOfTheirFolder) {
  OwnFiles files;
  files.write("secret", "s");
  setWritableFolder(files.folder + "/saved");
  save("a", "x");
  // The paths climb out at once, by way of the file "a" that was just saved, from the root, or
  // after a harmless "./". The empty path and ".." name no file at all.
  for (const char* path : {"../secret", "a/../../secret", "/etc/passwd", "..", "", "./../secret"}) {
    EXPECT_FALSE(readSaved(path)) << path;
    EXPECT_FALSE(save(path, "overwritten")) << path;
    // It returns nothing to check. That it left the secret in its place is seen at the end, where
    // the file is read under its old name.
    setAside(path);
  }
  // Leaves the folder and comes back by its name, for example "../x/secret" for a folder "/tmp/x".
  // The file exists there, so only a rule against climbing gives false.
  EXPECT_FALSE(fileExists("../" + files.folder.substr(files.folder.rfind('/') + 1) + "/secret"));
  EXPECT_THAT(readFile("secret"), Optional(std::string("s")));
}

TEST(Files, SavingReplacesAllOrNothing) {
  OwnFiles files;
  EXPECT_TRUE(save("deep/er/file", "first"));
  // The length has to be given, because a string made from the literal alone would end at its zero
  // byte.
  EXPECT_TRUE(save("deep/er/file", std::string("sec\0nd", 6)));
  EXPECT_THAT(readSaved("deep/er/file"), Optional(std::string("sec\0nd", 6)));

  // The new content can't be written, because a file has the name of the folder that it needs.
  std::filesystem::remove_all(files.folder + "/saved/unfinished");
  files.write("saved/unfinished", "");
  EXPECT_FALSE(save("deep/er/file", "third"));
  EXPECT_THAT(readSaved("deep/er/file"), Optional(std::string("sec\0nd", 6)));
  // The failed save is reported once, and the old content stays readable.
  EXPECT_EQ(files.problems.size(), 1u);
}

TEST(Files, AreKeptUnderChineseNames) {
  OwnFiles files;
  setWritableFolder(files.folder + "/存档");
  EXPECT_TRUE(save("角色/一", "first"));
  // The first save creates the file and the second replaces it, so both ways have to cope with the
  // names.
  EXPECT_TRUE(save("角色/一", "second"));
  EXPECT_TRUE(moveSaved("角色", "更新"));
  EXPECT_THAT(readSaved("更新/一"), Optional(std::string("second")));
  // No slash is added here, so writableFolder() has to end with one, although it was set without.
  addUpdates(writableFolder() + "更新");
  EXPECT_THAT(readFile("一"), Optional(std::string("second")));
  EXPECT_TRUE(claimSaved("更新/锁"));
  setAside("更新/一");
  EXPECT_TRUE(readSaved("更新/一.broken1"));
  // The bytes are no valid UTF-8, since 0xBD can't begin a character. The answer has to be a plain
  // no and not an exception.
  EXPECT_FALSE(fileExists("\xBD\xA3.png"));  // GBK, from an operator's table
}

TEST(Files, AreSavedAndMovedOnceWhatHoldsThemUpIsGone) {
  OwnFiles files;
  const auto holdUp = [&](const std::string& name) {
    // Puts a folder where the file belongs. As it isn't empty, no file can be renamed over it
    // until the thread has removed it.
    files.write("saved/" + name + "/in the way", "");
    // The path is copied into the thread, which outlives this call. The caller keeps the returned
    // thread, and its destructor waits for the end.
    return std::jthread([place = files.folder + "/saved/" + name] {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
      std::filesystem::remove_all(place);
    });
  };
  for (const char* content : {"first", "second"}) {
    const std::jthread other = holdUp("file");
    EXPECT_TRUE(save("file", content));
    EXPECT_THAT(readSaved("file"), Optional(std::string(content)));
    // Makes room for the next round, which needs a folder of this name again.
    std::filesystem::remove(files.folder + "/saved/file");
  }
  save("fresh/map", "new");
  // Here the obstacle lies inside the target, so the move has to merge "fresh" into a folder
  // "maps" that already exists.
  const std::jthread other = holdUp("maps/map");
  EXPECT_TRUE(moveSaved("fresh", "maps"));
  EXPECT_THAT(readSaved("maps/map"), Optional(std::string("new")));
  EXPECT_THAT(files.problems, testing::IsEmpty());
}

// For two clients on one device that save the same file again and again.
void saveOften() {
  for (int round = 0; round < 100; ++round) {
    // The lengths run from 1000 to 29913 letters and then start again, so long content is also
    // followed by short. Whoever reads a part of it misses the "end".
    EXPECT_TRUE(save("shared", std::string(1000 + 997 * (round % 30), 'x') + "end"));
    EXPECT_TRUE(readSaved("shared").value_or("").ends_with("end"));
    std::this_thread::sleep_for(std::chrono::milliseconds(3));  // on Windows, readers keep writers out
  }
}
// Its prefix keeps it out of ordinary runs. The next test starts it by name in a second process.
TEST(Files, DISABLED_OfAnotherClient) {
  OwnFiles files;
  saveOften();
}
TEST(Files, AreWholeWhoeverSavesThem) {
  OwnFiles files;
  std::atomic<bool> ended = false;
  // Declared after what it uses, so that it is joined before the flag and the files are destroyed.
  // The flag is set only when the other process has ended, and until then this one goes on saving.
  const std::jthread other([&] {
    EXPECT_TRUE(files.runElsewhere("*OfAnotherClient"));
    ended = true;
  });
  // On Windows, a program inherits the files that are open when it is started, and keeps them open as long as it runs.
  while (!ended && !readSaved("shared")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  while (!ended) saveOften();
  EXPECT_THAT(files.problems, testing::IsEmpty());
  // Neither client may leave a half-written file behind.
  EXPECT_TRUE(std::filesystem::is_empty(files.folder + "/saved/unfinished"));
}

// Each round continues from the number that the other client has saved.
void count() {
  // Works on the content that it is handed, not on a number read earlier, so that an increment of
  // the other client isn't lost. Without a file it starts from 0 and gives "1".
  const auto oneMore = [](const std::optional<std::string>& before) {
    return std::to_string(std::stoi(before.value_or("0")) + 1);
  };
  // A change that returns false is tried again, so that each round adds exactly one.
  for (int round = 0; round < 200; ++round)
    while (!changeSaved("count", oneMore)) std::this_thread::yield();
}
TEST(Files, DISABLED_CountedOn) {
  OwnFiles files;
  count();
}
TEST(Files, LoseNothingThatTwoClientsChange) {
  OwnFiles files;
  // The test waits for the first number of the other process before it counts, so that both are at
  // work together.
  std::jthread other([&] { EXPECT_TRUE(files.runElsewhere("*CountedOn")); });
  while (!readSaved("count")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  count();
  // The other client may still be counting, so the sum of 200 and 200 is certain only after this.
  other.join();
  EXPECT_THAT(readSaved("count"), Optional(std::string("400")));
}

TEST(Files, OfAClientThatEndedWhileItSavedDontPileUp) {
  OwnFiles files;
  files.write("saved/unfinished/1", "half");
  files.write("saved/unfinished/2", "another client's, who is at it");
  // Age tells a leftover from work in progress: the next save removes the file of two hours ago
  // and keeps the fresh one.
  std::filesystem::last_write_time(files.folder + "/saved/unfinished/1",
                                   std::filesystem::file_time_type::clock::now() - std::chrono::hours(2));
  save("file", "content");
  EXPECT_FALSE(readSaved("unfinished/1"));
  EXPECT_TRUE(readSaved("unfinished/2"));
}

TEST(Files, WhatIsSetAsideIsNeverOverwritten) {
  OwnFiles files;
  for (const char* content : {"one", "two"}) {
    save("data.json", content);
    // Takes the first free number, so the second file becomes "broken2" and doesn't replace
    // "broken1".
    setAside("data.json");
    EXPECT_FALSE(readSaved("data.json"));
  }
  EXPECT_THAT(readSaved("data.json.broken1"), Optional(std::string("one")));
  EXPECT_THAT(readSaved("data.json.broken2"), Optional(std::string("two")));
}

#ifndef _WIN32
TEST(Files, AreFoundBesideAFolderThatCantBeOpened) {
  OwnFiles files;
  // Puts the same three files below a folder that is searched and below one that is moved. The
  // closed folder lies between two open ones, so stopping at it would lose "z".
  for (const char* name : {"a/one.xml", "closed/two.xml", "z/three.xml"})
    for (const char* folder : {"layouts/", "saved/fresh/"}) files.write(folder + std::string(name), "");
  const std::string closed[] = {files.folder + "/layouts/closed", files.folder + "/saved/fresh/closed"};
  for (const std::string& folder : closed) std::filesystem::permissions(folder, std::filesystem::perms::none);
  const uid_t player = geteuid();
  ASSERT_EQ(seteuid(player == 0 ? 65534 : player), 0);  // root may open every folder
  EXPECT_THAT(filesBelow("layouts", ".xml"), testing::ElementsAre("layouts/a/one.xml", "layouts/z/three.xml"));
  EXPECT_FALSE(moveSaved("fresh", "maps"));
  EXPECT_EQ(files.problems.size(), 1u);
  // The earlier user has to be back before the permissions are restored, because only the owner or
  // root may change them.
  ASSERT_EQ(seteuid(player), 0);
  for (const std::string& folder : closed) std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  // The second attempt has to complete the move, whatever the first one has already moved.
  EXPECT_TRUE(moveSaved("fresh", "maps"));
  for (const char* name : {"maps/a/one.xml", "maps/closed/two.xml", "maps/z/three.xml"}) EXPECT_TRUE(readSaved(name)) << name;
}

// On Windows, the folder belongs to the player alone.
TEST(Files, AreReadByThePlayerAlone) {
  OwnFiles files;
  save("file", "a token");
  const std::filesystem::perms others = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
  EXPECT_EQ(std::filesystem::status(files.folder + "/saved/file").permissions() & others, std::filesystem::perms::none);
}
#endif

TEST(Files, AreClaimedByOneClientAtATime) {
  OwnFiles files;
  // The claim lasts as long as this pointer, and it also keeps out a second claim from the same
  // process.
  std::shared_ptr<void> first = claimSaved("deep/lock");
  EXPECT_TRUE(first);
  EXPECT_FALSE(claimSaved("deep/lock"));
  EXPECT_TRUE(claimSaved("deep/other"));
  // It was started while the file was open, and still runs. Windows has no "cat".
  std::FILE* const browser = popen("cat || cmd", "w");
  // The child waits for input until pclose(), so it is alive while the lock is claimed again. Its
  // copy of the open file mustn't keep the claim.
  first.reset();
  EXPECT_TRUE(claimSaved("deep/lock"));
  pclose(browser);

  files.write("saved/file", "nothing can be kept below it");
  // The lock can't be created below a file, and the claim is granted all the same.
  EXPECT_TRUE(claimSaved("file/lock"));
}

}  // namespace
