#pragma once
#include "engine/Component.h"
#include "engine/Ref.h"

namespace engine {
class Text;
}

namespace Debug {

// Beside a running game: opens all pages, sub pages and windows one after the other, and writes to the log how long
// each needs until it is drawn. `./bench pages` shows that.
class ScreenTimes : public engine::Component {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine openAll();
    engine::Ref<engine::Text> report_;
};

}
