#pragma once

// Takes the hero to where a daily task of this type is done, and closes the list of tasks.
void OpenFunctionPanelByID(int type);
