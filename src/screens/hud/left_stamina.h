#pragma once

void offerStamina();  // asks whether the hero buys some, or says why he can't
