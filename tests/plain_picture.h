// Returns the content of a PNG file with a picture of one colour.
#pragma once
#include <SDL_image.h>

#include <string>

inline std::string plainPicture(int width, int height) {
  std::string file(1 << 16, '\0');
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
  SDL_RWops* const memory = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
  IMG_SavePNG_RW(surface, memory, 0);
  file.resize(static_cast<std::size_t>(SDL_RWtell(memory)));
  SDL_RWclose(memory);
  SDL_FreeSurface(surface);
  return file;
}
