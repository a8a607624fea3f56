// Buttons that use up a thing of some kind, whichever stack it lies in.
#pragma once

bool useOneOf(int baseId);  // false: the bag holds none that can still be used
