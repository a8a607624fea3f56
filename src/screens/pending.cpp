// What the screens offer before it is built.
#include "screens/guide.h"

void PlayGuide(int, bool) {}
