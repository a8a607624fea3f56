// What a hero has hunted while his player was away.
#pragma once

class Player;
void claimHangUp(Player&);
