// The column of buttons at the right edge of the role panel and of growth pages, each of which opens another feature. A page only
// needs a list for them in its layout:
//   g_fillRoleAttrBtnList_RoleAttr(list(23699));
#pragma once

class ListView;

// Shows the features that are open to the hero. With `lockWhenFew`, the column doesn't scroll while all buttons fit.
void g_fillRoleAttrBtnList_RoleAttr(ListView column, bool lockWhenFew = false);
