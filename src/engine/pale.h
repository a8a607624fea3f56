// The look of buttons that wait for an answer (Node::setWaiting). Most answers come so fast that the button would only flicker.
#pragma once
#include "engine/node.h"

void waitBegins(Node&);
bool looksPale(const Node& waiting);  // whether it has waited for so long that the player should see it
