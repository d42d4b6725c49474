/*
 * Keeps the picture behind the sub pages in step with the page on show. Each update compares the
 * wanted prefab name with the current one; a change goes through resetBgName, which hides the old
 * picture, and beginLoadBg loads the next once bg_ is empty.
 */
#include "ui/pages/SubPageBg.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "ui/pages/SubPage.h"

namespace Common::PageLayout {

using Diagnostics::Error;

COMPONENT(SubPageBg)
COMPONENT(SubPageBgManager)

void SubPageBgManager::update(SubPageBase* currentPage) {
    if (isDestroyed()) return Error::stop("");
    const std::string wanted = currentPage ? currentPage->statics().BgPrefabName() : "";
    if (wanted != bgName_)
        resetBgName(wanted);
    else if (currentPage)
        currentPage->setBg(bg_);
    if (isFadingOut_ && !bg_) {
        isFadingOut_ = false;
        beginLoadBg();
    }
}

void SubPageBgManager::resetBgName(const std::string& name) {
    bgName_ = name;
    // With the handle of a load for the former name still set, beginLoadBg would stop at its
    // guard. A second change during the fade replaces bgName_, so the last name wins.
    bgLoadingHandle_ = nullptr;
    isFadingOut_ = bg_;
    if (!bg_) return beginLoadBg();
    bg_->hide(false);
}

void SubPageBgManager::beginLoadBg() {
    if (bgName_.empty()) return;
    if (bg_ || bgLoadingHandle_) return Error::stop("");
    auto load = SceneResources::loadAsync<engine::Object>(bgName_);
    if (!load) return Error::stop("there is no background " + bgName_);
    engine::track<engine::Ref<engine::Object>>(
        bgLoadingHandle_, load->bindTo(*this), [this](const engine::Ref<engine::Object>& prefab) {
            bgLoadingHandle_ = nullptr;
            if (!prefab) return;
            bg_ = engine::instantiate(prefab.get(), transform())->get<SubPageBg>();
            if (bg_) bg_->show(false);
        });
}

}
