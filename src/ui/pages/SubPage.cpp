#include "ui/pages/SubPage.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "sound/Player.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/SubPageBg.h"
#include "ui/pages/VexilHeader.h"

namespace Common::PageLayout {

using engine::Unit;
using ::Sound::Player;

// --- what holds for a class

static std::unordered_map<std::type_index, SubPageStatics& (*)()>& allStatics() {
    static std::unordered_map<std::type_index, SubPageStatics& (*)()> all;
    return all;
}

SubPageStatics::Entry::Entry(std::type_index type, SubPageStatics& (*statics)()) : statics(statics) {
    allStatics()[type] = statics;
}

SubPageStatics* SubPageStatics::of(std::type_index type) {
    auto it = allStatics().find(type);
    return it == allStatics().end() ? nullptr : &it->second();
}

std::string SubPageStatics::Title() const {
    auto header = VexilHeader::Root::Instance();
    return header ? header->Title() : "";
}

std::string SubPageStatics::nmlTitle(const std::string& type) {
    return Configs::getMessageStr("SYSTEM_MSG_AH_TTL_" + type);
}

// --- a page

std::vector<const engine::ClassInfo* (*)()> SubPageBase::Requires::list() {
    return engine::Needs<InputSystem::SystemButtonListener>::list();
}

// Nothing keeps its content from being pressed until it is shown: that follows at once.
void SubPageBase::created() { systemButtonListener_ = get<InputSystem::SystemButtonListener>(); }

void SubPageBase::show(SubPageRootBase& parent, bool isImmediate, bool fadeDirection, std::function<void()> onBack) {
    showCore(isImmediate, fadeDirection, 0);
    parent_ = &parent;
    onBack_ = std::move(onBack);
}

void SubPageBase::eachUpdate() {
    FadeIORootBase::eachUpdate();
    update(Timer::Statics::fixedDeltaT(2, false));
}

bool SubPageBase::update(float) {
    if (isDestroyed()) return false;
    if (systemButtonListener_ && systemButtonListener_->IsEscapeKeyTapped(true)) onTappedBackBtn();
    // Not while it slides in: a second press was meant for the page before.
    if (!isDestroyed() && CurrentFadingState() == FadingState::Idle && confirmBtn_ &&
        systemButtonListener_->IsConfirmKeyTapped())
        confirmBtn_->forcePress();
    return !isDestroyed() && CurrentFadingState() != FadingState::FadeOut &&
           CurrentFadingState() != FadingState::Hidden;
}

void SubPageBase::confirmBy(::UI::UIButtonEx* button) { confirmBtn_ = button; }

void SubPageBase::onTappedBackBtn() {
    if (!onTappedBackBtnCore()) return;
    if (systemButtonListener_ && systemButtonListener_->IsEscapeKeyTapped(false)) Player::playSE("button_negative");
    onBackProcess();
}

void SubPageBase::onBackProcess() {
    if (auto onBack = onBack_) onBack();
}

void SubPageBase::setBg(SubPageBg* bg) {
    if (bg_ == bg) return;
    const bool isFirst = !bg_;
    bg_ = bg;
    if (isFirst && bg) onSetupBg(*bg);
}

// --- music

static bool isSameMusic(const std::string& a, const std::string& b) {
    const auto& music = *Singleton<MusicTableAccessor>::Instance();
    const base::Hash idA = base::hashName(a), idB = base::hashName(b);
    return music.getFileName(idA) == music.getFileName(idB) &&
           music.getAssetBundleFile(idA) == music.getAssetBundleFile(idB) &&
           music.getCueSheetName(idA) == music.getCueSheetName(idB);
}

void SubPageBase::playBgmWithFade(const std::string& bgmId, std::function<void()> onComplete) {
    auto play = [bgmId] {
        if (!bgmId.empty()) Player::playBGM(bgmId, nullptr, false);
    };
    const bool isChanging = isFadingBgmNow();
    if (!Player::IsBgmPlaying() && !isChanging) {
        play();
        if (onComplete) onComplete();
        return;
    }
    const std::string now = Player::BgmId();
    if (!isChanging && !now.empty() && !bgmId.empty() && isSameMusic(now, bgmId)) {
        if (onComplete) onComplete();
        return;
    }
    if (!Player::IsBgmFading()) Player::stopBGM(0.5f);
    const auto& roots = Pages::PageRoot::AllPageRoots();
    auto silence = engine::untilTrue([] { return !Player::IsBgmFading(); });
    if (!roots.empty()) silence = silence.bindTo(roots.front()->object());
    engine::track<Unit>(bgmFadeHdl_g, silence, [play, onComplete](Unit) {
        if (!Player::IsBgmPlaying()) play();
        bgmFadeHdl_g = nullptr;
        if (onComplete) onComplete();
    });
}

engine::Stream<Unit> SubPageBase::playBgmWithFadeStream(const std::string& bgmId) {
    return engine::Stream<Unit>::create([bgmId](engine::Observer<Unit> observer) {
        playBgmWithFade(bgmId, [observer] { observer.yield({}); });
        return engine::Subscription();
    });
}

}
