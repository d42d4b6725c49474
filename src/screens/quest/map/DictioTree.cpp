#include "screens/quest/map/DictioTree.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "screens/quest/map/COPView.h"
#include "sound/Player.h"
#include "tables/quest/Dictio_DataTableAccessor.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/motion/RichLoopAnim.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::DictioTree {

COMPONENT(TreeElem)
COMPONENT(TreeElemPool)
COMPONENT(Root)

// --- a label

void TreeElem::fields(engine::Fields& f) {
    f("title_", title_);
    f("desc_", desc_);
    f("ptrInsideChecker_", ptrInsideChecker_);
    f("anim_", anim_);
}

void TreeElem::reset(base::Hash id) {
    if (id != base::Hash()) {
        const auto& words = *Singleton<Dictio_DataTableAccessor>::Instance();
        title_->setText(Configs::getMessageStr(words.getName(id)));
        desc_->setText(Configs::getMessageStr(words.getShortDesc(id)));
        desc_->setWraps(false);
        desc_->forceFitRect(true, true);
        desc_->setWraps(true);
    }
    anim_->play("Hidden");
    isVisible_ = false;
}

void TreeElem::show() {
    anim_->play("FadeIn");
    isVisible_ = true;
}
void TreeElem::hide() {
    anim_->play("FadeOut");
    isVisible_ = false;
}
bool TreeElem::IsPointerInside() const { return ptrInsideChecker_->IsPointerInsideLast(); }

void TreeElemPool::fields(engine::Fields& f) { f("elemPrefab_", elemPrefab_); }

TreeElem* TreeElemPool::get(base::Hash id) {
    TreeElem* elem = nullptr;
    if (free_.empty()) {
        elem = engine::instantiate(elemPrefab_.get(), transform());
    } else {
        elem = free_.back();
        free_.pop_back();
    }
    elem->object()->setActive(true);
    elem->reset(id);
    return elem;
}

void TreeElemPool::release(TreeElem* elem) {
    elem->reset({});
    elem->object()->setActive(false);
    free_.emplace_back(elem);
}

// --- the layer

void Root::fields(engine::Fields& f) {
    f("elemPool_", elemPool_);
    f("showAnim_", showAnim_);
    f("hideAnim_", hideAnim_);
    f("ptrInsideChecker_", ptrInsideChecker_);
    f("showSeName_", showSeName_);
    f("hideSeName_", hideSeName_);
}

void Root::setVisible(bool visible) {
    isVisible_ = visible;
    if (showAnim_) showAnim_->setEnabled(visible);
    if (hideAnim_) hideAnim_->setEnabled(!visible);
    removeAll();
}

void Root::show(const COPView::Map& map, engine::Camera& camera) {
    setVisible(true);
    camera_ = &camera;
    for (const COPView::Map::Pin& pin : map.PinList())
        pinPacks_.push_back({pin.transform, elemPool_->get(base::hashName(pin.id))});
    rtt_.reset(elemPool_->rectTransform());
}

void Root::hide() { setVisible(false); }

void Root::removeAll() {
    for (const PinPack& pack : pinPacks_)
        if (pack.elem) elemPool_->release(pack.elem);
    pinPacks_.clear();
}

// A tap opens the first closed label under the finger, and closes all others.
void Root::update() {
    fingerInput_.update(isVisible_ && ptrInsideChecker_->IsPointerInsideLast());
    if (!camera_) return;
    const bool isTapped = fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap;
    const engine::Rect view = camera_->pixelRect();
    bool mayOpen = true, isClosed = false;
    for (const PinPack& pack : pinPacks_) {
        if (!pack.pinTrans || !pack.elem) continue;
        const engine::Vector3 screen = camera_->worldToScreen(pack.pinTrans->position());
        const engine::Vector2 local = rtt_.screenToLocal({screen.x, screen.y});
        pack.elem->transform()->setLocalPosition({local.x, local.y, 0});
        const bool isInView = screen.x >= view.x && screen.x <= view.x + view.width && screen.y >= view.y &&
                              screen.y <= view.y + view.height;
        if (pack.elem->Visible() && !isInView) pack.elem->hide();
        if (!isTapped) continue;
        const bool isOpening = mayOpen && !pack.elem->Visible() && pack.elem->IsPointerInside();
        if (pack.elem->Visible()) {
            pack.elem->hide();
            isClosed = true;
        }
        if (!isOpening) continue;
        pack.elem->show();
        mayOpen = false;
    }
    if (!mayOpen)
        ::Sound::Player::playSE(showSeName_);
    else if (isClosed)
        ::Sound::Player::playSE(hideSeName_);
}

}
