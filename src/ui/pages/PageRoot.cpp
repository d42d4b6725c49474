#include "ui/pages/PageRoot.h"
#include "engine/RectTransform.h"
#include "ui/pages/UIController.h"

namespace Pages {

COMPONENT(PageRoot)

PageRoot* PageRoot::create(engine::Transform* parent, const OpenParamPtr&) {
    PageBase* bootup = PageBase::create(PageType::BootupPage);
    return create(PageBase::create(PageType::FramePage, {bootup}), parent, nullptr);
}

PageRoot* PageRoot::create(PageBase* framePage, engine::Transform* parent, const OpenParamPtr& openParam) {
    auto* root = static_cast<PageRoot*>(PageBase::create(PageType::PageRoot, {framePage}, parent));
    root->coreSetup({}, openParam);
    return root;
}

void PageRoot::setup() {
    allPageRoots_g.push_back(this);
    rectTransform()->stretch();
    uiController_ = object()->add<Pages::UIController>();
    uiController_->setup(this);
}

void PageRoot::destroyed() { std::erase(allPageRoots_g, this); }

}
