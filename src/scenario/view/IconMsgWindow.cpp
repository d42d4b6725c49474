/*
 * Adds a speaker's picture to the message window in two ways. IconMsgWindow hands each setting to
 * an Icon, keeps the subscription, and on each update turns that icon's load state into white
 * noise. HitokoeMsgWindow drives a clustered image itself and remembers the last sprite name, so
 * as to load only on a change. Each override calls the base first, except where the window's state
 * must be read before the base changes it.
 */
#include "scenario/view/IconMsgWindow.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Text.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "scenario/view/Icon.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/NpcTableAccessor.h"

namespace Scenario {

COMPONENT(CustomMsgWindow)
COMPONENT(BattleMsgWindow)
COMPONENT(HitokoeMsgWindow)

// --- with a portrait

void IconMsgWindow::fields(engine::Fields& f) {
    MessageWindow::fields(f);
    f("icon_", icon_);
}

void IconMsgWindow::setting(const Setting& setting, bool userAnim, GetAutoPos getAutoPos) {
    MessageWindow::setting(setting, userAnim, std::move(getAutoPos));
    // Drops the load of the line before, so that its portrait cannot arrive late and cover the new
    // speaker's.
    loadDisp_ = nullptr;
    if (icon_) loadDisp_ = icon_->setup(setting.tellerId, setting.isTellerVisible).subscribe();
}

void IconMsgWindow::noizeAnim(bool enabled) {
    if (icon_ && icon_->Anim()) icon_->Anim()->setTrigger(enabled ? "Noise" : "Default");
}

void IconMsgWindow::eachUpdate() {
    // The flag is written only while the icon is active in the hierarchy, and is worked out afresh
    // each time, so nothing has to clear it when the load ends.
    if (icon_ && icon_->Anim() && icon_->object()->isActiveInHierarchy())
        icon_->Anim()->setFlag("WhiteNoise", icon_->State() != Icon::LoadState::Complete);
}

void CustomMsgWindow::fields(engine::Fields& f) {
    IconMsgWindow::fields(f);
    f("calcTextPos_", calcTextPos_);
}

void CustomMsgWindow::onWriting(const std::string& body) {
    if (calcTextPos_) IconMsgWindow::onWriting(body);
}

// --- hints

void HitokoeMsgWindow::fields(engine::Fields& f) {
    MessageWindow::fields(f);
    f("icon_", icon_);
}

void HitokoeMsgWindow::initialize(TexClusterForImage::ManagerRoot* texManager, EffectiveText::KeyWait processNextWait,
                                  EffectiveText::Test next, bool defaultActive) {
    MessageWindow::initialize(texManager, std::move(processNextWait), std::move(next), defaultActive);
    // The image gets its manager here, before setting asks it to load; icon_ must be assigned, as
    // it is not tested.
    icon_->setup(texManager);
}

void HitokoeMsgWindow::setting(const Setting& setting, bool userAnim, GetAutoPos getAutoPos) {
    MessageWindow::setting(setting, userAnim, std::move(getAutoPos));
    if (textAnimator_) textAnimator_->setProgress(0);
    if (!setting.tellerId.value) return; // the picture stays
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const std::string name = charas->containsKeyHash(setting.tellerId)
                                 ? charas->getIcon2(setting.tellerId)
                                 : Singleton<NpcTableAccessor>::Instance()->getIcon(setting.tellerId);
    // exchange stores the new name and returns the old one: a speaker with picture a after one
    // with a loads nothing, then b loads once.
    if (std::exchange(spriteName_, name) != name) icon_->load(name, name);
}

void HitokoeMsgWindow::setWindowActive(bool active, const std::string& animState) {
    // Read before the base call, which may switch base_. An open window does not pass animState
    // on, so the next line does not ask for the opening motion again; closing still passes it.
    const bool isOpen = active && base_ && base_->isActive();
    MessageWindow::setWindowActive(active, isOpen ? "" : animState);
}

}
