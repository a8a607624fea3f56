// What the hero does by himself, such as drinking: if no answer comes, the player needn't know.
#pragma once

void doneByHimself();  // what has just been sent
