#include "ui/motion/SimpleFadeIORoot.h"
#include "engine/RectTransform.h"

namespace Common::PageLayout {

COMPONENT(SimpleFadeIORoot)

void SimpleFadeIORoot::fields(engine::Fields& f) {
    f("fInLen_", fInLen_);
    f("fOutLen_", fOutLen_);
    f("fInTLen_", fInTLen_);
    f("fOutTLen_", fOutTLen_);
    f("fInChg_", fInChg_);
    f("fOutChg_", fOutChg_);
    f("fadeDir_", fadeDir_);
    f("fInSrcScl_", fInSrcScl_);
    f("fOutDstScl_", fOutDstScl_);
    f("useMask_", useMask_);
    f("animRoot_", animRoot_);
}

void SimpleFadeIORoot::show(bool isImmediate, bool fadeDirection) {
    Visible = true;
    showCore(isImmediate, fadeDirection, fInChg_);
}

void SimpleFadeIORoot::hide(bool isImmediate, bool fadeDirSign) {
    Visible = false;
    hideCore(isImmediate, fadeDirSign, fOutChg_);
}

}
