// Picture files, each known by its path. Pixels are read when a picture is first drawn.
#pragma once
#include <string>
#include <string_view>

#include "engine/atlas.h"
#include "engine/geometry.h"

struct Picture {
  std::string file;
  Size size;  // design pixels
  mutable AtlasPlace place;
};

// A shipped picture by its path, or nothing when there is no such file. The result stays valid.
const Picture* findPicture(std::string_view path);

// Its place in the atlas. One of another edition counts for nothing: the picture's pixels aren't there, and
// will be after loadPictures(), which reads all that were missed, side by side.
const AtlasPlace& placed(const Picture&);
void loadPictures();
