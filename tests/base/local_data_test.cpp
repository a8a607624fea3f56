/*
 * Checks the values that a client keeps in files: those under 0 belong to the device, those under
 * 1 to the character set by setLocalDataOwner. The tests read the files themselves as well as the
 * loaded values, because saving has to respect changes by another client, outlast a disk that
 * refuses to write, and leave broken files for inspection.
 */
#include "base/local_data.h"

#include <gmock/gmock.h>

#include "base/client.h"
#include "own_files.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Optional;

TEST(LocalData, BelongToTheDeviceOrToOneCharacter) {
  OwnFiles files;
  EXPECT_EQ(Load_Local_Data(0, "account"), "");
  EXPECT_EQ(Load_Local_Data(1, "isClick3V3"), "");
  Save_Local_Data(0, "account", "阿龙\xFF");
  setLocalDataOwner(7);
  Save_Local_Data(1, "isClick3V3", "1");
  setLocalDataOwner(8);
  EXPECT_EQ(Load_Local_Data(1, "isClick3V3"), "");
  setLocalDataOwner(7);
  EXPECT_EQ(Load_Local_Data(1, "isClick3V3"), "1");
  EXPECT_EQ(Load_Local_Data(1, "account"), "");
  // Owner 0 is nobody: values of a character then load as empty.
  setLocalDataOwner(0);
  EXPECT_EQ(Load_Local_Data(1, "isClick3V3"), "");
  EXPECT_THAT(readSaved("device.json"), Optional(HasSubstr("阿龙")));
  EXPECT_THAT(files.problems, IsEmpty());
}

TEST(LocalData, TwoClientsOnOneDeviceKeepEachOthers) {
  OwnFiles files;
  Save_Local_Data(0, "volume", "5");
  files.write("saved/device.json", R"({"volume": "5", "account": "阿龙"})");  // the other client has changed the file
  // Saving must join the new value to what the file holds now, or the other client's account would
  // be lost.
  Save_Local_Data(0, "volume", "7");
  EXPECT_EQ(Load_Local_Data(0, "account"), "阿龙");
  EXPECT_THAT(readSaved("device.json"), Optional(HasSubstr("阿龙")));
  EXPECT_EQ(Load_Local_Data(0, "volume"), "7");
  files.write("saved/device.json", R"({"token": "theirs"})");
  // The first token stands: the one in the file is returned, not the one offered.
  EXPECT_EQ(keepFirst("token", "ours"), "theirs");
}

TEST(LocalData, WaitForRoomOnTheDisk) {
  OwnFiles files;
  Save_Local_Data(0, "volume", "5");
  const std::string inTheWay = files.folder + "/saved/unfinished";
  std::filesystem::remove_all(inTheWay);
  // A file in place of the folder makes every write fail. Values are then kept in memory, but
  // keepFirst returns nothing, as it can't promise that its value will last.
  files.write("saved/unfinished", "");
  Save_Local_Data(0, "zone", "12");
  EXPECT_EQ(keepFirst("token", "lost"), "");
  Save_Local_Data(0, "volume", "7");
  EXPECT_EQ(Load_Local_Data(0, "zone"), "12");
  setLocalDataOwner(7);
  Save_Local_Data(1, "isClick3V3", "1");
  std::filesystem::remove(inTheWay);
  // Leaving the character tries his file again; the device's values wait until clientEnds().
  setLocalDataOwner(0);
  EXPECT_THAT(readSaved("characters/7.json"), Optional(HasSubstr("isClick3V3"))) << "he has left";
  clientEnds();
  EXPECT_THAT(readSaved("device.json"), Optional(AllOf(HasSubstr("12"), HasSubstr("7"))));
  EXPECT_EQ(keepFirst("token", "secret"), "secret");
  EXPECT_THAT(readSaved("device.json"), Optional(AllOf(HasSubstr("secret"), HasSubstr("12"), HasSubstr("7"))));
  // One for each of the four attempts while the way was blocked.
  EXPECT_EQ(files.problems.size(), 4u);
}

TEST(LocalData, BrokenFilesAreKeptAside) {
  OwnFiles files;
  // Cut off, no object, a value that is no text, and empty.
  for (const char* broken : {"{\"a\": \"1\"", "[1]", "{\"a\": {}}", ""}) {
    files.write("saved/characters/5.json", broken);
    setLocalDataOwner(5);
    EXPECT_EQ(Load_Local_Data(1, "a"), "");
    Save_Local_Data(1, "a", "2");
    // Setting the same owner again reads the file anew, which shows that "2" was really written.
    setLocalDataOwner(5);
    EXPECT_EQ(Load_Local_Data(1, "a"), "2") << broken;
  }
  EXPECT_THAT(readSaved("characters/5.json.broken1"), Optional(std::string("{\"a\": \"1\"")));
  EXPECT_EQ(files.problems.size(), 4u);
}

}  // namespace
