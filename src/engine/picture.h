// Picture files by their paths. The pixels are read when a picture is first drawn.
#pragma once
#include <string>
#include <string_view>

#include "engine/atlas.h"
#include "engine/geometry.h"

struct Picture {
  std::string file;
  Size size;          // design pixels
  int width, height;  // in the atlas
  mutable AtlasPlace place = {};
  bool seen = false;  // an earlier version of this file has been drawn, so the new one must not appear late
  mutable enum { notRead, isRead, hasCome, isBroken } state = notRead;
  mutable bool isOpaque = false;  // known when it has come
};

// Finds a shipped picture by its path; nullptr if there is no such file. The result stays valid.
const Picture* findPicture(std::string_view path);

// Returns the picture's place in the atlas. If the picture isn't there (see isInAtlas), the next loadPictures() loads it,
// together with all others that are missing.
const AtlasPlace& placed(const Picture&);
void loadPictures();

// From now on, pictures are loaded in the background: a new one appears some frames later, and no frame waits for it.
void readPicturesBesideFrames();
