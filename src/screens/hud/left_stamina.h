#pragma once

void offerStamina();  // asks the player whether to buy stamina, or says why the hero can't
