// Draws the scene with OpenGL.
#pragma once
#include <memory>
#include <string>

#include "engine/opengl.h"
#include "engine/painter.h"

// Fits the design area into the middle of a screen or window.
struct Fit {
  Fit(int width, int height);
  float zoom;
  float left, bottom;   // whole numbers, so that letters stay sharp
  Vec2 beside() const;  // how much of the scene fits beside the design area on each side
};

class Renderer {
 public:
  // Needs a current OpenGL context.
  Renderer();
  ~Renderer();

  void setPixels(int width, int height);
  float zoom() const { return Fit(width, height).zoom; }
  // Takes over what has changed in the scene. Returns whether it looks different from the last frame that was drawn.
  bool renew(const Node& root);
  void draw();

 private:
  bool uploadPictures();
  void uploadList();

  DrawList list, next;
  bool isNew = true, moves = false;
  int width = 0, height = 0, layers = 0;
  unsigned program = 0, texture = 0, vertices = 0, indices = 0, array = 0;
  std::size_t quads = 0;  // number of quads that the index buffer is large enough for
  int timeUniform = -1, leastAlphaUniform = -1, areaUniform = -1;
};

// Saves the picture that has been drawn.
bool writePixels(const std::string& png, int width, int height);

// Draws into a picture, without a display.
class Canvas {
 public:
  // Returns nullptr if the machine has no OpenGL; the log says why.
  static std::unique_ptr<Canvas> create(int width, int height, OpenGl = systemsOpenGl());
  ~Canvas();

  void draw(Node& root) {
    renderer->renew(root);
    renderer->draw();
  }
  void finish();  // waits until everything is drawn
  bool save(const std::string& png) const;

 private:
  Canvas(int width, int height, std::unique_ptr<HiddenWindow> window);
  unsigned attach(unsigned place, unsigned format, int samples) const;  // adds a new buffer to the bound frame buffer
  int width, height;
  std::unique_ptr<HiddenWindow> window;
  unsigned frame = 0;
  std::unique_ptr<Renderer> renderer;
};
