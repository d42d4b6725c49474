#pragma once
#include "base/Hash.h"
#include "ui/pages/SubPage.h"

namespace Pages::Frame::QuestTop {

class SubPageRoot;

// What the map behind the sub pages is to show.
namespace COPView {
struct Info {
    enum class State { None, Ignore, Part, Chapter }; // Ignore: it stays as it is
    base::Hash partId;
    State state = State::None;
};
}

namespace SubPages {

// All sub pages of the quest page.
class ISubPageBase : public Common::PageLayout::SubPageBase {
public:
    SubPageRoot* Parent() const;
    virtual COPView::Info COPVInfo() const { return {}; }
    virtual bool VisStoryBG() const { return true; } // the story's background lies behind it
};

template <class Impl, class LoadPrm = engine::Unit, class PreLoaded = engine::Unit>
using SubPageBaseT = Common::PageLayout::SubPageBaseT<Impl, LoadPrm, PreLoaded, ISubPageBase>;

}

}
