#include "screens/missions/login/LoginBonusSheet.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/missions/login/LoginBonusWin.h"
#include "screens/shop/CatalogDetail.h"
#include "sound/Player.h"
#include "tables/missions/Event_LoginTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include <algorithm>

namespace Common::LoginBonusWin {

COMPONENT(Body)
COMPONENT(Elem)

using base::Hash;
using InputSystem::SystemButtonListener;

// --- the sheet

void Body::fields(engine::Fields& f) {
    f("anim_", anim_, "Idle; Title?:; In!: In(animMoveNext); Out!: Out(animMoveNext)");
    f("title_", title_);
    f("comment_", comment_);
    f("heldPeriod_", heldPeriod_);
    f("banner_", banner_);
    f("itemList_", itemList_, 7);
    f("package_", package_);
    f("rotObj_", rotObj_);
    f("closeBtn_", closeBtn_);
    f("bgPIC_", bgPIC_);
    f.operation<&Body::animMoveNext>("animMoveNext", this);
}

void Body::create(TexMngr* texMngr, engine::RectTransform* parent, const Detail& detail, Looks looks, Action onClose) {
    const std::string name =
        Singleton<Event_LoginTableAccessor>::Instance()->getPrefabName(StrId::cnv(detail.EventLoginId()));
    engine::Ref<engine::RectTransform> root = parent ? parent : Pages::FramePageController::WindowRoot();
    Root::loadPrefab<Body>(name).bindTo(root.get()).subscribe([=](const engine::Ref<Body>& prefab) {
        if (prefab)
            engine::instantiate(prefab, root.get())->setup(texMngr, detail, looks, onClose);
        else
            onClose();
    });
}

void Body::setup(TexMngr* texMngr, const Detail& detail, Looks looks, Action onClose) {
    texMngr_ = texMngr;
    onClose_ = std::move(onClose);
    anim_->setFlag("Title", looks.isTitleShown);
    closeBtn_->onClick.add([this] { beginClosing(); });
    closeBtn_->setControllable(true);
    backKey_ = SystemButtonListener::create(transform(), SystemButtonListener::Priority::Normal, 0.1f);
    showTexts(detail);
    elems_ = itemList_;
    elems_.insert(elems_.end(), package_.itemList_.begin(), package_.itemList_.end());
    showDays(detail, looks.isReplay);
    isUpdate_ = true;
    if (detail.UserProgress() - 1 < int64_t(itemList_.size())) {
        isStampDue_ = !looks.isReplay;
        start(begin());
    }
}

void Body::showTexts(const Detail& detail) {
    const auto& events = *Singleton<Event_LoginTableAccessor>::Instance();
    const Hash id = StrId::cnv(detail.EventLoginId());
    title_->setText(Configs::getMessageStr(events.getTitle(id)));
    comment_->setText(Configs::getMessageStr(events.getMessage(id)));
    constexpr int64_t Year = 365 * 24 * 60 * 60;
    const bool isForGood = detail.EndAt() - detail.StartAt() > Year; // nobody waits for that day
    if (heldPeriod_) heldPeriod_->object()->setActive(!isForGood);
    if (heldPeriod_ && !isForGood) {
        const base::DateTime start = Timer::Statics::uts2JPTime(detail.StartAt()),
                             end = Timer::Statics::uts2JPTime(detail.EndAt());
        heldPeriod_->setText(base::format(Configs::getMessageStr("EVENT_LOGIN_MSG_HOLD_PERIOD_LBL"), start.year(),
                                          start.month(), start.day(), end.year(), end.month(), end.day(), start.hour(),
                                          start.minute(), end.hour(), end.minute()));
    }
    if (banner_) {
        if (!banner_->IsInitiaized()) banner_->setup(texMngr_);
        banner_->load(events.getBanner(id), events.getBanner(id));
    }
}

void Body::showDays(const Detail& detail, bool isReplay) {
    const auto contents = detail.BonusContents();
    const int count = int(itemList_.size()), filled = contents ? int(contents.size()) : 0;
    for (int i = 0; i < count; i++) {
        Elem& day = *itemList_[size_t(i)];
        if (i >= filled || contents[size_t(i)].Rewards().empty()) {
            day.setup();
            continue;
        }
        const auto content = contents[size_t(i)];
        if (rotObj_ && content.Rewards().size() > 1) rotObj_->setLocalAngles({0, 0, -360.f / float(count) * float(i)});
        day.setup(texMngr_, content, {detail.UserProgress(), i, isReplay}, package_);
    }
}

// --- it comes and goes

engine::Routine Body::ioAnim(std::string trigger) {
    animMoveNext_ = false;
    anim_->setTrigger(trigger);
    co_await engine::until([this] { return animMoveNext_; });
}

engine::Routine Body::begin() {
    co_await ioAnim("In");
    co_await engine::seconds(1);
    for (const auto& elem : elems_) elem->effect();
    co_await engine::seconds(0.5f); // a stamp takes so long
    isStampDue_ = false;
}

void Body::beginClosing() {
    if (!std::exchange(isUpdate_, false)) return;
    closeBtn_->setControllable(false);
    for (const auto& day : itemList_) day->effectClose();
    start(end());
}

engine::Routine Body::end() {
    co_await ioAnim("Out");
    const Action onClose = std::exchange(onClose_, nullptr);
    if (onClose) onClose();
    if (engine::Object* own = object()) engine::destroyNow(own);
}

// --- a look at what a day brings

void Body::eachUpdate() {
    if (!isUpdate_) return;
    if (backKey_->IsEscapeKeyTapped(false) || (!isStampDue_ && backKey_->IsNextKeyTapped()))
        return closeBtn_->forcePress();
    closeInput_.update(bgPIC_ && bgPIC_->IsPointerInside());
    if (closeInput_.IsLastTapped && closeInput_.LastTappedParam.isShortTap) return beginClosing();
    fInput_.update(std::ranges::any_of(elems_, [](const auto& elem) { return elem->IsPointerInside(); }));
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) {
        Sound::Player::playSE("button_positive");
        openDetailOfTouched();
    } else if (fInput_.IsLastDragged && fInput_.LastDraggedParam.isCompHoldFirst) {
        openDetailOfTouched();
    }
}

void Body::openDetailOfTouched() {
    fInput_.reset();
    const auto touched = std::ranges::find_if(elems_, [](const auto& elem) { return elem->WasPointerInside(); });
    if (touched == elems_.end() || (*touched)->Id == Hash()) return;
    for (const auto& elem : elems_) elem->showParticles(false);
    showDetailWin(**touched, engine::whileAlive(*this, [this] {
        for (const auto& elem : elems_) elem->showParticles(true);
    }));
}

void Body::showDetailWin(Elem& elem, Action onClose) {
    const auto& frames = FullscreenWindow::RootFrame::AllRoots();
    auto* parent = frames.empty() ? Pages::FramePageController::WindowRoot()
                                  : static_cast<engine::RectTransform*>(frames.front()->rectTransform()->parent());
    CatalogDetail::show(parent, texMngr_, {elem.Id, int(elem.Level)}, std::move(onClose));
    elem.resetButton();
}

// --- a day

void Elem::TglObj::fields(engine::Fields& f) {
    f("mode_", mode_);
    f("obj_", obj_);
}

void Elem::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("anim_", anim_, "Idle; Trans#:; Status#:; Close!:");
    f("icon_", icon_);
    f("insideChecker_", insideChecker_);
    f("btn_", btn_);
    f("packageObj_", packageObj_);
    f("day_", day_);
    f("tglObj_", tglObj_);
    f("particleRoot_", particleRoot_);
    f.operation<&Elem::iconEffect>("iconEffect", this);
    f.operation<&Elem::animInnerEffect>("animInnerEffect", this);
    f.operation<&Elem::animMoveNext>("animMoveNext", this);
}

void Elem::setup() {
    Id = {};
    Amount = 0;
    obj_->setActive(false);
    statusId_ = 0;
    inner_.clear();
    setupMode(Mode::None);
}

void Elem::setup(Body::TexMngr* texMngr, const WebApi::Decoder::CommonEventLoginContentsType& content, const Day& day,
                 const Body::Package& package) {
    constexpr int64_t Rich = 1;
    const auto rewards = content.Rewards();
    const bool isPackage = rewards.size() > 1;
    obj_->setActive(true);
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
    if (btn_) btn_->object()->setActive(!isPackage);
    if (packageObj_) packageObj_->setActive(isPackage);
    inner_.clear();
    if (isPackage) {
        Id = {};
        Level = Amount = 0;
        inner_ = package.itemList_;
        for (size_t i = 0; i < inner_.size(); i++)
            i < rewards.size() ? inner_[i]->setupInner(texMngr, rewards[i], day) : inner_[i]->setup();
    } else {
        Level = rewards[0].Level().value_or(1);
        load(texMngr, rewards[0]);
    }
    if (day_) day_->setText(base::format(Configs::getMessageStr("EVENT_LOGIN_MSG_DAY_LBL"), day.idx + 1));
    setupMode(isPackage ? Mode::Package : content.FeatureType() == Rich ? Mode::Rich : Mode::Normal);
    setupStatus(day);
}

void Elem::setupInner(Body::TexMngr* texMngr, const Reward& reward, const Day& day) {
    obj_->setActive(true);
    inner_.clear();
    load(texMngr, reward);
    setupMode(Mode::Innner);
    setupStatus(day);
}

void Elem::load(Body::TexMngr* texMngr, const Reward& reward) {
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
    Id = StrId::cnv(reward.CatalogId());
    Amount = reward.Amount();
    icon_->load(Id, Amount);
}

void Elem::setupStatus(const Day& day) {
    constexpr int Stamped = 10, Later = 20, Earlier = 30, StampedBefore = 40;
    const int64_t own = day.idx + 1;
    if (own == day.progress)
        statusId_ = day.isReplay ? StampedBefore : Stamped;
    else
        statusId_ = own > day.progress ? Later : Earlier;
    if (icon_->Body) icon_->Body->isValid = statusId_ != Earlier;
    if (statusId_ == Earlier) anim_->setInteger("Status", statusId_); // it needs no effect
}

void Elem::setupMode(Mode mode) {
    static constexpr int transIds[] = {10, 100, 200, 300, 400};
    for (const TglObj& each : tglObj_)
        if (each.obj_) each.obj_->setActive(each.mode_ == mode);
    transId_ = transIds[size_t(mode)];
}

void Elem::effect() {
    anim_->setInteger("Trans", transId_);
    anim_->setInteger("Status", statusId_);
}
void Elem::effectClose() { anim_->setTrigger("Close"); }
void Elem::iconEffect() {
    if (icon_->Body) icon_->Body->isValid = false;
}
void Elem::animInnerEffect(int index) {
    if (index >= 0 && index < int(inner_.size())) inner_[size_t(index)]->effect();
}

void Elem::showParticles(bool visible) {
    for (const auto& particles : particleRoot_)
        if (particles) particles->setActive(visible);
}

void Elem::resetButton() {
    if (!btn_ || !btn_->object()->isActive()) return;
    btn_->object()->setActive(false);
    btn_->object()->setActive(true);
}

bool Elem::IsPointerInside() const { return insideChecker_ && insideChecker_->IsPointerInside(); }
bool Elem::WasPointerInside() const { return insideChecker_ && insideChecker_->IsPointerInsideLast(); }

}
