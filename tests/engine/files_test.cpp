#include "engine/files.h"

#include <gmock/gmock.h>

#include <cstdio>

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
  addSearchPath(files.folder + "/operator");
  EXPECT_THAT(readFile("图.txt"), Optional(std::string("ours")));
  EXPECT_EQ(findFile("operator"), "");  // a folder
  EXPECT_FALSE(readFile("missing.txt"));
}

TEST(Files, UpdatesLieOverPacksAndThoseOverTheClientsOwn) {
  OwnFiles files;
  for (const char* folder : {"", "pack/", "update/", "newer/"}) files.write(folder + std::string("a"), folder);
  files.write("pack/b", "pack");
  files.write("b", "client");
  addUpdates(files.folder + "/update");
  EXPECT_THAT(readFile("b"), Optional(std::string("client")));
  addPacks(files.folder + "/pack");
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
  for (const char* path : {"../secret", "a/../../secret", "/etc/passwd", "..", "", "./../secret"}) {
    EXPECT_FALSE(readSaved(path)) << path;
    EXPECT_FALSE(save(path, "overwritten")) << path;
    setAside(path);
  }
  EXPECT_FALSE(fileExists("../" + files.folder.substr(files.folder.rfind('/') + 1) + "/secret"));
  EXPECT_THAT(readFile("secret"), Optional(std::string("s")));
}

TEST(Files, SavingReplacesAllOrNothing) {
  OwnFiles files;
  EXPECT_TRUE(save("deep/er/file", "first"));
  EXPECT_TRUE(save("deep/er/file", std::string("sec\0nd", 6)));
  EXPECT_THAT(readSaved("deep/er/file"), Optional(std::string("sec\0nd", 6)));

  // The new content can't be written here, for a folder stands in its way.
  std::filesystem::create_directories(files.folder + "/saved/deep/er/file.new/full");
  EXPECT_FALSE(save("deep/er/file", "third"));
  EXPECT_THAT(readSaved("deep/er/file"), Optional(std::string("sec\0nd", 6)));
  EXPECT_EQ(files.problems.size(), 1u);
}

TEST(Files, WhatIsSetAsideIsNeverOverwritten) {
  OwnFiles files;
  for (const char* content : {"one", "two"}) {
    save("data.json", content);
    setAside("data.json");
    EXPECT_FALSE(readSaved("data.json"));
  }
  EXPECT_THAT(readSaved("data.json.broken1"), Optional(std::string("one")));
  EXPECT_THAT(readSaved("data.json.broken2"), Optional(std::string("two")));
}

TEST(Files, AreClaimedByOneClientAtATime) {
  OwnFiles files;
  std::shared_ptr<void> first = claimSaved("deep/lock");
  EXPECT_TRUE(first);
  EXPECT_FALSE(claimSaved("deep/lock"));
  EXPECT_TRUE(claimSaved("deep/other"));
  std::FILE* const browser = popen("cat", "w");  // opened meanwhile, and still there
  first.reset();
  EXPECT_TRUE(claimSaved("deep/lock"));
  pclose(browser);

  files.write("saved/file", "nothing can be kept below it");
  EXPECT_TRUE(claimSaved("file/lock"));
}

}  // namespace
