#pragma once
#include "ui/pages/PageBase.h"

// The shape of the tree of pages, which is always the same.
namespace Pages {

int pageCount();                       // they are numbered from 0 on
PageType parentOf(PageType type);      // the root's is itself
PageType defaultLeafOf(PageType type); // where one gets who goes there
bool isAbove(PageType type, PageType other);
std::string prefabNameOf(PageType type); // "Pages_Frame_Config_MainPage"

}
