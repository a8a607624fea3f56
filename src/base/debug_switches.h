// What testers switch off for a while, to find out what slows the client down or disturbs it.
#pragma once

inline bool NO_CD = false;       // skills are ready again at once
inline bool NO_ANI = false;      // frame animations are over as soon as they begin
inline bool NO_PU = false;       // other players aren't drawn
inline bool NO_BLOOD = false;    // no damage is told in numbers
inline bool NO_DMGMSG = false;   // blows aren't shown at all
inline bool NO_REMSG = false;    // no message floats by
inline bool NO_GETMSG = false;   // what the game server sends is dropped
inline bool NO_SENDMSG = false;  // it is sent nothing but heartbeats
inline bool CC_ABLE_WEATHER = false;
