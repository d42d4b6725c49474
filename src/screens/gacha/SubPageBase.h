#pragma once
#include "screens/gacha/GachaManager.h"
#include "ui/pages/SubPage.h"

namespace Pages::Frame::GachaTop {

class SubPageRoot;

namespace SubPages {

// All sub pages of the gacha page: each says which gacha the header shows while it is open.
class SubPageCore : public Common::PageLayout::SubPageBase {
public:
    SubPageRoot* Parent() const;
    virtual GachaManager::EntryPtr HeaderElemInfo() const { return nullptr; } // none: no header

protected:
    bool update(float dt) override;
};

template <class Impl, class LoadPrm = engine::Unit, class PreLoaded = engine::Unit>
using SubPageBaseT = Common::PageLayout::SubPageBaseT<Impl, LoadPrm, PreLoaded, SubPageCore>;

}

}
