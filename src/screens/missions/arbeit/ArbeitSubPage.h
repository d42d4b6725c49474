#pragma once
#include "ui/pages/SubPage.h"

namespace UserData {
class ArbeitData;
}

namespace Common::Arbeit::Window::SubPages {

// What the pages of side jobs have in common: they change neither music nor title.
class SubPageCore : public PageLayout::SubPageBase {
public:
    virtual bool IsVisibleBackBtn() const { return true; }
};

template <class Impl, class PreLoaded = engine::Unit, class Core = SubPageCore>
using SubPageBaseT = PageLayout::SubPageBaseT<Impl, engine::Unit, PreLoaded, Core>;

UserData::ArbeitData& data(); // the player's

}
