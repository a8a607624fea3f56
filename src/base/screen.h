// All that a screen needs, in one header.
#pragma once
#include "base/colours.h"
#include "base/connection.h"
#include "base/local_data.h"
#include "base/page.h"
#include "base/per_login.h"
#include "base/row.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/edit.h"
