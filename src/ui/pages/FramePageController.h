#pragma once
#include "base/Hash.h"
#include "ui/Foreground.h"

namespace Pages {

// Leads from one page to another. Nobody has built it yet: the way leads nowhere.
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
