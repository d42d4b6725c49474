/*
 * Loads the template of a category and runs the stage that belongs to it. Handler swaps one Base
 * for another when the template name changes; Base owns the stage builder and a state machine that
 * it ticks from update(). The machine waits a moment with the door closed, builds the stage for
 * the current entry, then idles with the door open until the manager has another entry, which
 * sends it back to the start. Until show() has been called, update() of a Base does nothing.
 */
#include "screens/gacha/view/CategoryRoot.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/Statics.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/machine/Screen.h"
#include "screens/gacha/view/GachaView.h"
#include "screens/gacha/view/MonitorUI.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/RectTransTransformer.h"
#include "ui/windows/WebViewManager.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

COMPONENT(Handler)

constexpr float BeginDelay = 0.7f, ReloadDelay = 0.2f;

// --- the loader

void Handler::fields(engine::Fields& f) {
    f("root_", root_);
    f("blackCurtain_", blackCurtain_);
}

void Handler::setup(GachaView::Main* parent, TexClusterForImage::ManagerRoot* texMngr) {
    parent_ = parent;
    texMngr_ = texMngr;
}

void Handler::load(const std::string& templateName) {
    if (templateName == templateNameNext_) return;
    // Cleared so that a change from A to B and back to A before the next update still reloads A.
    // Otherwise both names would match and the old body would stay, with followCurEntry already
    // off.
    templateNameCur_.clear();
    templateNameNext_ = templateName;
    if (body_) body_->followCurEntry = false;
}

void Handler::update(float dt) {
    if (templateNameCur_ != templateNameNext_) loadNext();
    if (body_) body_->update(dt);
}

void Handler::loadNext() {
    if (body_) engine::destroyNow(body_->object());
    blackCurtain_->setActive(true);
    body_ = nullptr;
    // Set before the load starts, so update() doesn't begin it anew on the next frame, not even
    // after a failure.
    templateNameCur_ = templateNameNext_;
    auto loaded = SceneResources::loadAsync<engine::Object>(templateNameCur_)
                      .value_or(engine::Stream<engine::Ref<engine::Object>>::value(nullptr));
    engine::track<engine::Ref<engine::Object>>(
        loadingHdl_, loaded.bindTo(*this), [this](const engine::Ref<engine::Object>& prefab) {
            auto* base = prefab ? prefab->get<Base>() : nullptr;
            if (!base) return Diagnostics::Error::stop("there is no gacha view " + templateNameCur_);
            body_ = engine::instantiate(base, root_.get());
            body_->show(parent_.get(), texMngr_);
            blackCurtain_->setActive(false);
        });
}

// --- what all categories share

void Base::fields(engine::Fields& f) {
    f("gachaDetailBtn_", gachaDetailBtn_);
    f("monitorUI_", monitorUI_);
    f("stageArea_", stageArea_);
    f("stageVpRect_", stageVpRect_);
}

const std::shared_ptr<GachaManager>& Base::GachaMngr() const { return GachaView::Main::GachaMngr(); }
MonitorUI::Base* Base::Monitor() const { return monitorUI_; }

void Base::show(GachaView::Main* parent, TexManager* texMngr) {
    Parent = parent;
    texMngr_ = texMngr;
    stageBldr_.release();
    gachaDetailBtn_->onClick.add([this] { onClickDetail(); });
    monitorUI_->setup(this, texMngr);
    entryInfo_ = GachaMngr()->Current;
    // Comes last: the constructor asks the subclass for its states and moves to the first one,
    // which closes the door of monitorUI_.
    stateMachine_ = std::make_unique<StateMachine>(*this);
}

engine::Rect Base::StageVpRect() const {
    if (!stageArea_) return stageVpRect_;
    const ::UI::RectTransTransformer toScreen(stageArea_.get());
    if (!toScreen.IsEnable()) return stageVpRect_;
    const engine::Rect area = stageArea_->rect();
    const engine::Vector2 low = toScreen.localToScreen({area.x, area.y}),
                          high = toScreen.localToScreen({area.x + area.width, area.y + area.height});
    const float width = float(engine::Screen::width()), height = float(engine::Screen::height());
    // Fractions of the screen: on 1000 by 2000, an area from (100, 500) to (900, 1500) gives {0.1,
    // 0.25, 0.8, 0.5}.
    return {low.x / width, low.y / height, (high.x - low.x) / width, (high.y - low.y) / height};
}

void Base::update(float dt) {
    if (!stateMachine_) return;
    stateMachine_->tick(Timer::Statics::fixedDeltaT(2, false));
    // Asked again after the tick, since releaseStage() drops the machine and could have been
    // called within it.
    if (!stateMachine_ || !GachaMngr()->Current) return;
    monitorUI_->update(dt);
    stageBldr_.update(dt, StageVpRect());
    if (stageBldr_.Stage()) stageBldr_.Stage()->setCameraShift(StageCamShift());
}

void Base::createStage(std::shared_ptr<UserData::Chara> chara, std::function<void()> onComplete) {
    // Lets go of the previous load first, so that without a character both IsLoadingNow() and
    // IsLoaded() are false on return. In that case onComplete isn't called.
    loadingHbl_ = nullptr;
    if (stageBldr_.Stage()) stageBldr_.release();
    if (!chara) return;
    engine::track<engine::Unit>(loadingHbl_,
                                stageBldr_.createStage(entryInfo_->stageName, chara, StageVpRect()).bindTo(*this),
                                [onComplete](engine::Unit) {
                                    if (onComplete) onComplete();
                                });
}

void Base::changeModel(std::shared_ptr<UserData::Chara> chara, bool waitEndAnim, std::function<void()> onComplete) {
    loadingHbl_ = nullptr;
    // Changes the model on the stage that stands; unlike createStage(), it doesn't release the
    // builder.
    engine::track<StageBuilder::AvatarPtr>(loadingHbl_, stageBldr_.createModel(chara, waitEndAnim).bindTo(*this),
                                           [onComplete](const StageBuilder::AvatarPtr&) {
                                               if (onComplete) onComplete();
                                           });
}

void Base::refreshMonitor() { monitorUI_->show(*GachaMngr()); }

void Base::releaseStage() {
    loadingHbl_ = nullptr;
    stageBldr_.release();
    stateMachine_ = nullptr;
}

void Base::onClickDetail() {
    const GachaManager::EntryPtr entry = GachaMngr()->Current;
    // Without a current gacha the entry is taken for an exchange, whose page reads the key from
    // another parameter.
    const char* path =
        GachaMngr()->CurGacha() ? "/web/gacha/detail3?gacha_id=" : "/web/gacha/exchange_detail?gexch_id=";
    WebView::Manager::create(path + gachaKeyOf(*entry), entry->Name(), nullptr);
}

std::string Base::getGachaPlayWarnMsg(CostType costType) const {
    const auto& groups = *Singleton<Gacha_GroupTableAccessor>::Instance();
    const base::Hash id = GachaMngr()->Current->id;
    return costType == CostType::Gem ? groups.getWarnGem(id) : groups.getWarnItem(id);
}

std::unique_ptr<Base::StateMachine::StateWaitModel> Base::getStateWaitModel(StateMachine::StateCheckGacha& parent) {
    return std::make_unique<StateMachine::StateWaitModel>(parent);
}

// --- its states

using Machine = Base::StateMachine;

Machine::StateMachine(Base& target)
    : SimpleMachine(target),
      stateIdle_(target.getStateIdle(stateCheckGacha_)),
      stateWaitModel_(target.getStateWaitModel(stateCheckGacha_)) {
    transition(stateWaitBeginLoadStage_);
}

void Machine::StateWaitBeginLoadStage::handle(const Event& event) {
    event.to(*this, &StateWaitBeginLoadStage::onEnter, &StateWaitBeginLoadStage::onTick);
}
void Machine::StateWaitBeginLoadStage::onEnter(const SignalEnter&) {
    Tgt().monitorUI_->doorIsOpen = false;
    timeCnt_ = 0;
}
void Machine::StateWaitBeginLoadStage::onTick(const SignalTick& signal) {
    if ((timeCnt_ += signal.DeltaT) >= BeginDelay) transition(Root().stateWaitStage_);
}

void Machine::StateWaitStage::handle(const Event& event) {
    event.to(*this, &StateWaitStage::onEnter, &StateWaitStage::onTick);
}
void Machine::StateWaitStage::onEnter(const SignalEnter&) {
    // Shuffled on entering, before load() asks for the first character. A reload from onTick()
    // doesn't come through here.
    if (auto gacha = Tgt().GachaMngr()->CurGacha()) Container::Statics::shuffle(gacha->pickupList);
    load();
}
void Machine::StateWaitStage::load() {
    tCnt_ = 0;
    hasFailed_ = false;
    // Set before FirstChara() is called, because Featuring reads the pickup from entryInfo_. The
    // ticks also compare it with the current entry to notice a change.
    Tgt().entryInfo_ = Tgt().GachaMngr()->Current;
    Tgt().createStage(Tgt().FirstChara(), [target = engine::Ref<Base>(&Tgt())] {
        if (target) target->refreshMonitor();
    });
}
void Machine::StateWaitStage::onTick(const SignalTick& signal) {
    Base& target = Tgt();
    // load() sets tCnt_ back to 0, so when the entry changes quickly, a new load starts at most
    // once per 0.2 and takes the entry that is current by then.
    if (target.followCurEntry && tCnt_ >= ReloadDelay && target.entryInfo_ != target.GachaMngr()->Current)
        return load();
    if (!target.IsLoadingNow() && !hasFailed_) {
        if (target.IsLoaded()) return transition(Root().Idle());
        // The load is over without a stage. If there is a character to show, this stops the checks
        // until load() runs again; if there is none, the state goes on waiting.
        hasFailed_ = target.FirstChara() != nullptr; // it was tried
    }
    tCnt_ += signal.DeltaT;
}

void Machine::StateCheckGacha::handle(const Event& event) {
    event.to(*this, &StateCheckGacha::onEnter, &StateCheckGacha::onTick);
}
void Machine::StateCheckGacha::onEnter(const SignalEnter&) {
    Tgt().monitorUI_->doorIsOpen = true;
    tCnt_ = 0;
}
void Machine::StateCheckGacha::onTick(const SignalTick& signal) {
    tCnt_ += signal.DeltaT;
    // tCnt_ counts from entering, so the door stays open for at least 0.2 before another entry can
    // close it.
    if (Tgt().followCurEntry && tCnt_ >= ReloadDelay && Tgt().entryInfo_ != Tgt().GachaMngr()->Current)
        transition(Root().stateWaitBeginLoadStage_);
}

void Machine::StateIdle::handle(const Event& event) { event.to(*this, &StateIdle::onEnter, &StateIdle::onTick); }
void Machine::StateIdle::onTick(const SignalTick& signal) {
    // Added before tick(), so tick() sees a time that includes this frame.
    timeCnt_ += signal.DeltaT;
    tick();
}

}
