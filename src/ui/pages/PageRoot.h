#pragma once
#include "ui/pages/PageBase.h"

namespace Pages {

class UIController;

// The top of the tree of pages, below which all screens outside of battles lie.
class PageRoot : public PageBase {
public:
    // With the frame page and the page that opens the first screen. Nobody gets the parameter.
    static PageRoot* create(engine::Transform* parent, const OpenParamPtr& openParam = nullptr);
    static PageRoot* create(PageBase* framePage, engine::Transform* parent, const OpenParamPtr& openParam);
    static const std::vector<engine::Ref<PageRoot>>& AllPageRoots() { return allPageRoots_g; } // the oldest first

    Pages::UIController* UIController() const { return uiController_; }

    void setup() override;
    PageBase* removeBranch() override { return this; }
    void destroyed() override;

private:
    engine::Ref<Pages::UIController> uiController_;
    static inline std::vector<engine::Ref<PageRoot>> allPageRoots_g;
};

}
