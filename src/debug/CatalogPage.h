#pragma once
#include "core/ComponentEx.h"

namespace Common::CatalogHolder {
class ScrollHolder_Old;
class ScrollHoldersRootHandler;
}
namespace Common::UI::BtmCatHolder {
class Handler;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace UserData {
class Chara;
}

namespace Debug {

// Beside a running game: lists of what the player owns, and a button for each window that tells of it.
class CatalogPage : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine open();
    void addWays();
    void nextGirl();
    void fill(bool isChara);

    engine::Ref<UI::UITextEx> report_;
    engine::Ref<engine::Object> body_, menu_;
    engine::Ref<engine::RectTransform> place_;
    engine::Ref<UI::UIButtonEx> button_;
    engine::Ref<Common::CatalogHolder::ScrollHoldersRootHandler> list_;
    engine::Ref<Common::CatalogHolder::ScrollHolder_Old> grid_;
    engine::Ref<Common::UI::BtmCatHolder::Handler> strip_;
    std::shared_ptr<UserData::Chara> her_; // whom the windows are about
};

}
