// A widget tree inside another one. Both may use the same tags: the outer tree finds its own widgets first.
#pragma once
#include "base/widgets.h"

inline void addPart(NodeRef host, const Widgets& part, int z = 0) {
  Node& root = part.root();
  root.isRow = true;
  host->add(Held<Node>(&root), z);
  const Size free{host->size().width - root.size().width, host->size().height - root.size().height};
  root.setCorner(free.width / 2, free.height / 2);
}
