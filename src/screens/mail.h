// Letters to the player.
#pragma once
#include "engine/ref.h"

NodeRef UI_mailMain();
