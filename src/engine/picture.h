// Picture files, each known by its path. Pixels are read when a picture is first drawn.
#pragma once
#include <string>
#include <string_view>

#include "engine/atlas.h"
#include "engine/geometry.h"

struct Picture {
  std::string file;
  Size size;        // design pixels
  float zoom = 1;  // pixels of the file to a design pixel
  mutable AtlasPlace place;
};

// A shipped picture by its path, or nothing when there is no such file. The result stays valid.
const Picture* findPicture(std::string_view path);
