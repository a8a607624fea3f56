// Draws the scene with OpenGL.
#pragma once
#include <memory>
#include <string>

#include "engine/opengl.h"
#include "engine/painter.h"

// The design area's place in the middle of a screen or window.
struct Fit {
  Fit(int width, int height);
  float zoom;
  float left, bottom;  // whole, so that letters stay sharp
};

class Renderer {
 public:
  // For a context that is current.
  Renderer();
  ~Renderer();

  void setPixels(int width, int height);
  float zoom() const { return Fit(width, height).zoom; }
  void draw(Node& root);

 private:
  void uploadPictures();
  void uploadList();

  DrawList list;
  int width = 0, height = 0, layers = 0;
  unsigned program = 0, texture = 0, vertices = 0, indices = 0, array = 0;
  std::size_t quads = 0;  // that the index buffer serves
  int timeUniform = -1, leastAlphaUniform = -1, areaUniform = -1;
};

// Writes what has been drawn, as wide and high as it is, into a file.
bool writePixels(const std::string& png, int width, int height);

// Draws without a display, and keeps the picture.
class Canvas {
 public:
  // Nothing when the machine can't draw; the log says why.
  static std::unique_ptr<Canvas> create(int width, int height, OpenGl = systemsOpenGl());
  ~Canvas();

  void draw(Node& root) { renderer->draw(root); }
  void finish();  // waits until everything is drawn
  bool save(const std::string& png) const;

 private:
  Canvas(int width, int height, std::unique_ptr<HiddenWindow> window);
  unsigned attach(unsigned place, unsigned format, int samples) const;  // a new buffer to the frame in use
  int width, height;
  std::unique_ptr<HiddenWindow> window;
  unsigned frame = 0;
  std::unique_ptr<Renderer> renderer;
};
