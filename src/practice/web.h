// Answers of the web services in the practice world.
#pragma once
#include <functional>
#include <string>

#include "engine/http.h"

// Answers a path, but only in the practice world. There, the path is the whole address. A client of a real operator who doesn't
// offer the service asks for it in the same way, but may not be told of invented players.
struct Service {
  Service(const std::string& path, std::function<std::string(const HttpRequest&)> answer);
};
