// Switches for testers, who turn parts of the client off to find out what slows it down.
#pragma once

inline bool NO_CD = false;       // skills have no cool-down
inline bool NO_ANI = false;      // frame animations end as soon as they begin
inline bool NO_PU = false;       // other players aren't drawn
inline bool NO_BLOOD = false;    // no damage numbers
inline bool NO_DMGMSG = false;   // blows aren't shown at all
inline bool NO_REMSG = false;    // no floating messages
inline bool NO_GETMSG = false;   // messages of the game server are dropped
inline bool NO_SENDMSG = false;  // only heartbeats are sent to the game server
inline bool CC_ABLE_WEATHER = false;
