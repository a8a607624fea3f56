// Finds the messages that describe the hero's state. The comment of stUserSelPlayer in login.proto lists them.
#pragma once
#include <google/protobuf/descriptor.h>
#include <gtest/gtest.h>

#include "proto/command.pb.h"

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <string>
#include <vector>

inline std::string readAll(const std::string& path) {
  std::ifstream file(path);
  EXPECT_TRUE(file) << path;
  return {std::istreambuf_iterator(file), {}};
}
// Returns the comment above a message in its .proto file.
inline std::string commentOn(const google::protobuf::Descriptor* message) {
  const std::string contract = readAll(RESOURCES "/../" + std::string(message->file()->name()));
  const std::size_t end = contract.find("\nmessage " + std::string(message->name()) + " {");
  EXPECT_NE(end, contract.npos) << message->name();
  std::size_t begin = end;
  for (std::size_t line = contract.rfind('\n', end - 1); contract.compare(line, 3, "\n//") == 0;
       line = contract.rfind('\n', line - 1))
    begin = line;
  return std::regex_replace(contract.substr(begin, end - begin), std::regex("\n// "), " ");
}

// Returns all messages that are sent in one direction.
inline std::vector<const google::protobuf::Descriptor*> messagesWith(const auto& pair) {
  const google::protobuf::DescriptorPool& pool = *google::protobuf::DescriptorPool::generated_pool();
  std::set<std::string> files;
  for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/../proto"))
    files.insert(file.path().filename().string());
  std::vector<const google::protobuf::Descriptor*> messages;
  for (const std::string& file : files) {
    const google::protobuf::FileDescriptor* const described = pool.FindFileByName("proto/" + file);
    for (int i = 0; described && i < described->message_type_count(); ++i)
      if (described->message_type(i)->options().HasExtension(pair)) messages.push_back(described->message_type(i));
  }
  return messages;
}
inline std::vector<const google::protobuf::Descriptor*> messagesToClient() { return messagesWith(to_client); }

// Returns all messages with the hero's state. Chat messages are left out, because they come from others.
inline std::vector<const google::protobuf::Descriptor*> recordsOfTheHero() {
  const std::string list =
      commentOn(google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("login.stUserSelPlayer"));
  std::vector<const google::protobuf::Descriptor*> records = messagesToClient();
  std::erase_if(records, [&list](const google::protobuf::Descriptor* kind) {
    return list.find(" " + std::string(kind->name())) == list.npos || kind->name() == "ChatMessage";
  });
  return records;
}
// Returns those of them that aren't always whole.
inline std::vector<const google::protobuf::Descriptor*> recordsToldInParts() {
  std::vector<const google::protobuf::Descriptor*> records = recordsOfTheHero();
  std::erase_if(
      records, [](const google::protobuf::Descriptor* kind) { return commentOn(kind).find("lways whole") != std::string::npos; });
  return records;
}
