// A client before the sign-in, with web services whose answers the test defines.
#pragma once
#include <gmock/gmock.h>

#include <map>

#include "base/bridge.h"
#include "base/local_data.h"
#include "base/settings.h"
#include "client.h"
#include "engine/http.h"
#include "screens/start.h"
#include "state/server_list.h"
#include "state/session.h"

class StartClient : public Client {
 protected:
  StartClient() {
    UtiltityTool = {};
    UtiltityTool.accountWebApi = "https://accounts.test/api/";
    UtiltityTool.statisticsService = "https://statistics.test/";
    answerLocally("http", [this](const HttpRequest& request) {
      requests.push_back(request.url + (request.body.empty() ? "" : " " + request.body));
      for (const auto& [part, answer] : answers)
        if (request.url.find(part) != std::string::npos) return answer;
      return std::string();
    });
    answers["serverlist"] = "7,practice,7000,青云,1;8,practice,7000,沧海,4;9,practice,7000,流光,3";
  }

  template <class Device>
  Device& use(Platform platform) {
    UtiltityTool.targetPlatform = platform;
    UtiltityTool.sdk = "tolvek";
    auto own = std::make_unique<Device>();
    Device& device = *own;
    setBridge(std::move(own));
    return device;
  }

  std::map<std::string, std::string> answers;  // answers to requests, by a part of their address
  std::vector<std::string> requests;           // address and body of each request
};
