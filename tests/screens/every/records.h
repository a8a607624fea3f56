// Which messages tell how something stands: the contract lists them where a hero comes into the world.
#pragma once
#include <google/protobuf/descriptor.h>
#include <gtest/gtest.h>

#include "proto/command.pb.h"

#include <fstream>
#include <regex>
#include <string>
#include <vector>

inline std::string readAll(const std::string& path) {
  std::ifstream file(path);
  EXPECT_TRUE(file) << path;
  return {std::istreambuf_iterator(file), {}};
}
// The lines above it in its .proto file.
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

// All but those that are always whole.
inline std::vector<const google::protobuf::Descriptor*> recordsToldInParts() {
  const google::protobuf::DescriptorPool& pool = *google::protobuf::DescriptorPool::generated_pool();
  const std::string list = commentOn(pool.FindMessageTypeByName("login.stUserSelPlayer"));
  std::vector<const google::protobuf::Descriptor*> records;
  for (const char* file : {"abyss", "achievements", "activities", "clan", "contests", "dragon_ridge", "draws",
                           "dungeons", "equipment", "events", "festivals", "fight", "friends", "games", "guild", "logic", "lottery",
                           "mail", "pavilion", "pet", "quests", "shop", "sieges", "wheels"}) {
    const auto* described = pool.FindFileByName("proto/" + std::string(file) + ".proto");
    for (int i = 0; i < described->message_type_count(); ++i) {
      const google::protobuf::Descriptor* kind = described->message_type(i);
      const bool isRecord = kind->options().HasExtension(to_client) && list.find(" " + std::string(kind->name())) != list.npos && kind->name() != "ChatMessage";
      if (isRecord && commentOn(kind).find("lways whole") == std::string::npos) records.push_back(kind);
    }
  }
  return records;
}
