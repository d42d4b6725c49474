/*
 * Declares the count window and the filter window of the exchange shop. Both are opened through a
 * static create and answer through callbacks, so they know nothing of the page that opened them.
 */
#pragma once
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/shop/exchange/Offer.h"
#include "ui/controls/StepCount.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}

// The two small windows of the exchange shop.
namespace Common::ItemShop::CatalogList {

// How many times to take an offer.
namespace BulkWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnSubmit = std::function<void(int count)>;
    // most is the upper limit handed to the counter; the caller has to work it out from balance,
    // stock and room.
    static void create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, int64_t most,
                       const Offer& offer, OnSubmit onSubmit);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, int64_t most, const Offer& offer, OnSubmit onSubmit);

    engine::Ref<CatalogIcon::AutoHandler> itemIcon_;
    engine::Ref<::UI::UITextEx> itemName_, limitedMsg_;
    // Holds the chosen count; it needs setup with the limit first and then an update from
    // eachUpdate.
    UI::StepCount count_;
    engine::Ref<::UI::NumericText::Root> exchangeNum_, needValue_, haveNum_;
    engine::Ref<ResourceIcon::Handler> resourceIcon_;
    engine::Ref<engine::Object> limitedMsgRoot_;
    engine::Ref<::UI::UIButtonEx> cancelBtn_, submitBtn_;
    // Cost of a single exchange in the offer's material, not the total.
    int64_t effect_ = 0;
};

}

// Whose things to show.
namespace FilterWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    // current is the filter in force, or empty for none. onSubmit receives the tapped candidate,
    // onReset stands for no filter, and either may be left empty.
    struct Choice {
        std::vector<base::Hash> candidates;
        base::Hash current;
        std::function<void(base::Hash id)> onSubmit;
        std::function<void()> onReset;
    };
    // parent may be null.
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, const Choice& choice);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, const Choice& choice);
    engine::Ref<CatalogHolder::ScrollHolder_Old> charaHolder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, resetBtn_;
};

}

}
