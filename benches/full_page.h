// Shared by the benchmarks of screens and of drawing: a client with a layout named "bench", which is a full page.
#pragma once
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "engine/files.h"
#include "engine/painter.h"
#include "engine/stage.h"
#include "screens/start.h"

inline void start() {
  static const bool started = [] {
    // 1,750 widgets: panels, buttons, images and texts
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "client_bench";
    std::filesystem::create_directories(folder / "layouts");
    std::ofstream file(folder / "layouts/bench.xml");
    file << "<layouts><layout name=\"bench\"><grid columns=\"25\" gap=\"2\">\n";
    for (int i = 0; i < 350; ++i)
      file << "<image piece=\"inset\" w=\"50\" h=\"40\"><button tag=\"" << i
           << "\" w=\"40\" h=\"30\"/><image piece=\"dot\" right=\"0\" top=\"0\" w=\"12\" h=\"12\"/>"
              "<text size=\"12\" w=\"48\" h=\"16\" top=\"0\">等级</text><text size=\"12\" w=\"48\" h=\"16\" bottom=\"0\">"
           << 1000 + i << "</text></image>\n";
    file << "</grid></layout></layouts>\n";
    file.close();
    setWritableFolder(folder / "saved");
    startClient({folder, RESOURCES, BUILT_RESOURCES});
    return true;
  }();
  benchmark::DoNotOptimize(started);
}
