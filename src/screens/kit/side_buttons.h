// The column of buttons at the right edge of the role panel and of the pages that make the hero stronger.
// Each opens another feature; a page keeps but a list for them in its layout:
//   g_fillRoleAttrBtnList_RoleAttr(list(23699));
#pragma once

class ListView;

// Shows the features that the hero can use by now. Where told to, a short column doesn't scroll.
void g_fillRoleAttrBtnList_RoleAttr(ListView column, bool lockWhenFew = false);
