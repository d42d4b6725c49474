#pragma once
#include "engine/Component.h"

namespace engine {
class Text;
}

namespace Pages {

namespace Frame {
// The page on which the tree of pages begins.
class BootupPage {
public:
    enum class Page { Tutorial, Home, Quest, BattleStarting, Party, Actress, Gacha, Multi, Result, ResultMulti };
    static inline Page startPage_g = Page::Home;
};
}

// The tree of pages. So far it tells which page it would open, with a button for each way to another one.
class PageRoot : public engine::Component {
public:
    static engine::Ref<PageRoot> create(engine::Transform* parent);

    void created() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Text> page_;
    engine::Ref<engine::Object> ways_; // its buttons are named after the pages
};

}
