// The jade hall: chests that open as the players of all servers gather jade, and a pool of ingots for the
// lucky ones. Its page stands in the hub of the New Year.
#pragma once

void GetJinYuData_ByPhp();  // asks how much jade there is, and who has won
