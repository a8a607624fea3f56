// Picture files, each known by its path. Pixels are read when a picture is first drawn.
#pragma once
#include <string>
#include <string_view>

#include "engine/atlas.h"
#include "engine/geometry.h"

struct Picture {
  std::string file;
  Size size;  // design pixels
  int width, height;  // in the atlas
  mutable AtlasPlace place = {};
  bool seen = false;  // before its file may have been replaced
  mutable enum { notRead, isRead, hasCome, isBroken } state = notRead;
};

// A shipped picture by its path, or nothing when there is no such file. The result stays valid.
const Picture* findPicture(std::string_view path);

// Its place in the atlas. One of another edition counts for nothing, and will be good after loadPictures(), which reads all
// that were missed, side by side.
const AtlasPlace& placed(const Picture&);
void loadPictures();

// From now on no frame waits for a picture that has never been shown: its place stays empty until it has come, some frames
// later.
void readPicturesBesideFrames();
