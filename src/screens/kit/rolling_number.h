// A number that counts up or down to its new value in less than a second.
#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "base/text.h"
#include "engine/label.h"
#include "engine/timer.h"

[[nodiscard]] Timer rollNumber(Ref<Label>, std::int64_t from, std::int64_t to, std::function<void()> atEnd = {},
                               std::function<std::string(double)> words = numberText);
