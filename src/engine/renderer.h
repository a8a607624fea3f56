// Draws the scene with OpenGL ES 3.
#pragma once
#include <memory>
#include <string>

#include "engine/painter.h"

class Renderer {
 public:
  // For a context that is current.
  Renderer();
  ~Renderer();

  // The design area is fitted into the middle of so many pixels.
  void setPixels(int width, int height);
  void draw(Node& root);

 private:
  void collect(Node& root);
  void upload();

  DrawList list;
  std::uint32_t edition = 0;
  int width = 0, height = 0, layers = 0;
  unsigned program = 0, texture = 0, vertices = 0, indices = 0, array = 0;
  std::size_t quads = 0;  // that the index buffer serves
  int timeUniform = -1, leastAlphaUniform = -1, areaUniform = -1;
};

// Draws without a display, by software, and keeps the picture.
class Canvas {
 public:
  // Nothing when the machine can't draw; the log says why.
  static std::unique_ptr<Canvas> create(int width, int height);
  ~Canvas();

  void draw(Node& root) { renderer->draw(root); }
  void finish();  // waits until everything is drawn
  bool save(const std::string& png) const;

 private:
  Canvas(int width, int height);
  int width, height;
  std::unique_ptr<Renderer> renderer;
};
