#pragma once
#include "core/ComponentEx.h"
#include "core/ServiceLocator.h"
#include "gfx/Fader.h"

namespace Pages {

// The base of all pages.
class PageBase : public ComponentEx {
public:
    // What covers the screen while one page replaces another.
    static inline std::function<::Fx::IFader*()> faderGetter_g = []() -> ::Fx::IFader* {
        return ServiceLocator<::Fx::Fader>::Instance().get();
    };
};

}
