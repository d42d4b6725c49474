#pragma once
#include "base/Hash.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

namespace Common::DetailWin {

// Who made a thing; 0: nobody is told.
void showMaker(base::Hash company, ::UI::UITextEx& name, TexClusterForImage::ImageWithTexCluster& icon,
               TexClusterForImage::ManagerRoot* texMngr);

}
