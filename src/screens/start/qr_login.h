#pragma once

// Signs the player in on another device, whose screen shows a QR code.
void scanQrCode();
