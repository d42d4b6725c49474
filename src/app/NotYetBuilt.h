#pragma once
#include "base/Hash.h"
#include "engine/Component.h"
#include "engine/Stream.h"
#include "ui/Foreground.h"
#include <functional>

// What the game root calls of rooms that nobody has built yet: it does nothing, and whatever calls back does so at
// once. Who builds one takes its lines out of here.
namespace Common {

namespace VexilHeader {
struct Root {
    static inline bool IsVisible = false;
};
}

namespace ConnectionStatus::Overlay {
struct Handler {
    static void show(bool) {}
    static void hide(bool) {}
};
}

namespace GemShopWin {
struct Body {
    static inline bool IsReprocceingPurchasing = false;
    static void setReprocceingPurchasing(bool on) { IsReprocceingPurchasing = on; }
};
}

namespace Avatar {
struct MirelAvatar {
    static inline bool IsUnloadBattleModeDisableObjectMeshData = false;
};
}

}

namespace Pages {
// Leads from one page to another.
struct FramePageController {
    static void transGachaPage(base::Hash, bool) {}
    static void transQuestPage(bool, bool) {}
    static void transConfigPage() {}
    static engine::RectTransform* WindowRoot() { // of the pages' windows
        auto* foreground = Foreground::Instance();
        return foreground ? foreground->FrontWindowRoot() : nullptr;
    }
};
}

namespace Scenario::Home {
struct HomeStageManager {
    static void destroy() {}
};
}

namespace Sub::Fx {
struct InputEffect {
    static void setEnable(bool) {}
};
}

// Mini games. Nobody has built one, so each ends as soon as it begins.
namespace Shooting {
struct Shooting {
    static inline bool isPlayed = false; // to its end
    static inline int score = 0;
    static void create(std::function<void()> onFinish, std::function<void()>) { onFinish(); }
};
}
namespace Defense {
struct Defense {
    static void create(std::function<void()> onFinish, std::function<void()>) { onFinish(); }
};
}

namespace TexClusterForImage {
// Keeps the pictures of widgets.
class ManagerRoot {
public:
    explicit ManagerRoot(int64_t cacheLimit) : cacheLimit_(cacheLimit) {}
    int64_t CacheLimit() const { return cacheLimit_; } // in texels
    void update() {}
    void unloadUnused() {}
    void Dispose() {}

private:
    int64_t cacheLimit_;
};
}
