// The help texts of the pages, by number.
#pragma once
#include "base/tables.h"

inline const Table mydb_shuoming_tbl{"shuoming"};
