#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Sprite;
}

namespace Pages {

// On the root of a page's, a part's of it or a full-screen window's template: the place that lies behind it, in place
// of the town.
class Backdrop : public ComponentEx {
public:
    engine::Sprite* Picture() const;

    void enabled() override { parentChanged(); } // what is made below its page has no other parent before
    void parentChanged() override; // a page finds the picture of all pages; a window's frame asks by itself
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Sprite> picture_;
    engine::Ref<engine::Object> shown_;
};

}
