/*
 * Checks the protocol's descriptions themselves, without any connection. The messages are found
 * through the .proto files in the source folder and looked up among the descriptors that are
 * linked into the test. Each test then walks over them and compares their options: the command
 * pairs, the way of sending, and the keys of list entries.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "base/messages.h"
#include "proto/command.pb.h"

namespace {

using google::protobuf::Descriptor;

// Every message of the protocol that isn't nested in another.
std::vector<const Descriptor*> messages() {
  std::vector<const Descriptor*> messages;
  for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/../proto")) {
    if (file.path().extension() != ".proto") continue;
    const std::string name = "proto/" + file.path().filename().string();
    const auto* const descriptor = google::protobuf::DescriptorPool::generated_pool()->FindFileByName(name);
    // A file that isn't linked into the test yields null. It is reported here, and the loop below
    // skips it.
    EXPECT_TRUE(descriptor) << name;
    for (int i = 0; descriptor && i < descriptor->message_type_count(); ++i) messages.push_back(descriptor->message_type(i));
  }
  return messages;
}

TEST(Protocol, EveryMessageHasAPairOfItsOwnOrIsPartOfOthers) {
  std::map<std::pair<Direction, Command>, std::string> owners;
  std::set<const Descriptor*> parts, alone;
  for (const Descriptor* message : messages()) {
    // For a field that holds no message this inserts null, which does no harm, because the set is
    // only asked about real messages.
    for (int i = 0; i < message->field_count(); ++i) parts.insert(message->field(i)->message_type());
    alone.insert(message);
    for (const Direction direction : {Direction::toServer, Direction::toClient}) {
      const auto& option = direction == Direction::toServer ? to_server : to_client;
      if (!message->options().HasExtension(option)) continue;
      const Command command = commandOf(message, direction);
      EXPECT_EQ(message->options().GetExtension(option), std::to_string(command.main) + "/" + std::to_string(command.sub));
      // The direction is part of the key, so the same two numbers may serve once to the server and
      // once to the client.
      const auto [owner, fresh] = owners.try_emplace({direction, command}, message->full_name());
      EXPECT_TRUE(fresh) << message->full_name() << " takes the pair of " << owner->second;
      alone.erase(message);
    }
  }
  // Keeps the test from passing when hardly any message has been found.
  EXPECT_GT(owners.size(), 10u);
  for (const Descriptor* message : alone) EXPECT_TRUE(parts.contains(message)) << message->full_name() << " has no pair";
}

TEST(Protocol, EachMessageToTheServerIsSentInAKnownWay) {
  for (const Descriptor* message : messages()) {
    const bool isSent = message->options().HasExtension(to_server);
    EXPECT_TRUE(isSent || !message->options().HasExtension(sent_as)) << message->full_name();
    const SentAs kind = sentAs(message);
    // Order is what a message without the option gets, so writing it out counts as a mistake, too.
    EXPECT_EQ(message->options().HasExtension(sent_as), kind != SentAs::order) << message->full_name();
    const bool asks = message->name().starts_with("Query") && commandOf(message, Direction::toServer) != Command{2, 540};
    if (isSent && asks) {
      EXPECT_THAT(kind, testing::AnyOf(SentAs::question, SentAs::free)) << message->full_name();
    }
  }
}

TEST(Protocol, EntriesAreKnownByANumberOfTheirs) {
  int lists = 0;
  // A std::function, because the lambda calls itself for nested messages.
  const std::function<void(const Descriptor*)> check = [&](const Descriptor* message) {
    for (int i = 0; i < message->nested_type_count(); ++i) check(message->nested_type(i));
    for (int i = 0; i < message->field_count(); ++i) {
      const auto* const field = message->field(i);
      if (!field->options().HasExtension(known_by)) continue;
      ++lists;
      const auto* const key = field->message_type()->FindFieldByName(field->options().GetExtension(known_by));
      // Leaves only this call of the lambda, so the other messages are still checked.
      ASSERT_TRUE(key) << field->full_name();
      EXPECT_THAT(key->cpp_type(), testing::AnyOf(key->CPPTYPE_INT32, key->CPPTYPE_INT64)) << field->full_name();
    }
  };
  for (const Descriptor* message : messages()) check(message);
  EXPECT_GT(lists, 10);
}

}  // namespace
