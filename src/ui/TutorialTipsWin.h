#pragma once
#include "base/Hash.h"
#include <functional>

namespace TexClusterForImage {
class ManagerRoot;
}

namespace Common {

// Windows with a lesson. Nobody has built them yet, so they close at once.
namespace TutorialTipsWin {
struct Body {
    static void show(TexClusterForImage::ManagerRoot*, base::Hash /*tipsId*/, std::function<void()> onClose) {
        onClose();
    }
};
}
namespace SquareTipsWin {
using TutorialTipsWin::Body;
}

}
