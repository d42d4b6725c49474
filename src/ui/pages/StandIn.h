#pragma once
#include "ui/pages/PageBase.h"

namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UITextEx;
}

namespace Pages {

// The page in the place of each one that nobody has built yet. It names itself, and leads on: to the other pages, and
// by the ways that features have told.
class StandIn : public PageBase {
public:
    // Opens what no page leads to yet. It stands in the feature's own .cpp, and goes when a page leads there.
    //
    //     static const StandIn::Way story{"Story", [] { … }};
    struct Way {
        Way(std::string name, std::function<void()> open);
    };
    using Ways = std::vector<std::pair<std::string, std::function<void()>>>;
    static Ways ways(); // to all pages, then those that features have told

    void setup() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> panel_, wayPrefab_;
    engine::Ref<::UI::UITextEx> title_;
    engine::Ref<engine::RectTransform> ways_;
    engine::Ref<InputSystem::SystemButtonListener> systemButtonListener_;
};

}
