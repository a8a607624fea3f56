// The jade hall in the New Year's hub: chests that open when the players of all servers have collected enough jade, and a lottery
// for ingots.
#pragma once

void GetJinYuData_ByPhp();  // asks the operator's web service how much jade was collected, and who has won
