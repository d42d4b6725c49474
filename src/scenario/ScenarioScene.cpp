// What a scene consists of: the layout before it, the stage with its nodes, and choices.
#include "app/Game.h"
#include "core/Singleton.h"
#include "engine/widgets/Text.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/ScenarioNode.h"
#include "scenario/stage/TheaterStage.h"
#include "scenario/view/CommandSelector.h"
#include "scenario/view/MessageWindow.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "scenario/view/ScenarioLog.h"
#include "scenario/view/Toggle.h"
#include "sound/Player.h"
#include "tables/scenario/Scenario_PartsTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

using base::hashName;
using engine::nextFrame, engine::Routine;
using Template = engine::Ref<engine::Object>;

// --- nodes

engine::Object* ScenarioPlayer::findNode(base::Hash name) const {
    // Looks in three places, and the first hit wins: the message windows of this layout, then the
    // linked parent with its own windows, parents and nodes, and last the nodes registered here.
    // So a parent's node hides one of the same name in this player, while this player's windows
    // hide the parent's.
    if (layout_.cmpt)
        if (const auto* window = layout_.cmpt->MessageWindows().find(name); window && *window)
            return (*window)->object();
    if (const ScenarioPlayer* parent = linkedParent())
        if (engine::Object* node = parent->findNode(name)) return node;
    const auto own = nodeMap_.find(name);
    return own == nodeMap_.end() ? nullptr : own->second.get();
}

// A node with a ScenarioNode stands for the leaf of its chain; a plain object is its own leaf, and
// null stays null.
engine::Object* ScenarioPlayer::leafOf(engine::Object* node) {
    const auto* chain = node ? node->get<PageCommon::ScenarioNode>() : nullptr;
    return chain ? chain->Leaf().object() : node;
}

void ScenarioPlayer::addNode(engine::Object* node) {
    if (!node) return;
    // The first object of a name keeps it: a later one takes over only when the entry is empty.
    // Nodes of layouts and stages are entered with insert_or_assign instead and replace what is
    // there.
    auto& known = nodeMap_[hashName(node->name())];
    if (!known) known = node;
}

engine::Object* ScenarioPlayer::findRootSystem(const std::string& name) const {
    if (name.empty()) return nullptr;
    // Copies of a prefab carry "(Clone)" after its name, so "Stage01" finds both "Stage01" and
    // "Stage01(Clone)".
    const auto isIt = [&](const engine::Object* object) {
        return object && (object->name() == name || object->name() == name + "(Clone)");
    };
    if (const MirelLayoutComponents* layout = layout_.cmpt) {
        const engine::RectTransform *full = layout->IgnoreSafeAreaRoot(), *safe = layout->InSafeAreaRoot();
        // The layout's own name, that of its root outside the safe area and that of this root's
        // parent all lead to the same object, the root. A layout without one answers with itself,
        // but just to its own name.
        if (isIt(layout->object()) || (full && (isIt(full->object()) || isIt(full->object()->parent()))))
            return full ? full->object() : layout->object();
        if (safe && isIt(safe->object())) return safe->object();
    }
    if (theater_.stage && isIt(theater_.stage->object())) return theater_.stage->object();
    for (auto& [id, handle] : otherModels_)
        if (handle->Type == ObjType::MiniGame && isIt(handle->Obj)) return handle->Obj;
    return nullptr;
}

// --- handles

std::shared_ptr<Character::Avatar> ScenarioPlayer::getLinkedAvatarModels(base::Hash handle) const {
    // The parent is asked first, and it asks its own parent before itself, so where a handle
    // exists in several linked players, the outermost one wins.
    if (const ScenarioPlayer* parent = linkedParent())
        if (auto avatar = parent->getLinkedAvatarModels(handle)) return avatar;
    const auto* own = avatarModels_.find(handle);
    return own ? *own : nullptr;
}

std::shared_ptr<Character::AnyObject> ScenarioPlayer::getLinkedOtherModels(base::Hash handle) const {
    if (const ScenarioPlayer* parent = linkedParent())
        if (auto object = parent->getLinkedOtherModels(handle)) return object;
    const auto* own = otherModels_.find(handle);
    return own ? *own : nullptr;
}

const ScenarioPlayer::Vectors* ScenarioPlayer::getLinkedVariationList(base::Hash id) const {
    if (const ScenarioPlayer* parent = linkedParent())
        if (const Vectors* list = parent->getLinkedVariationList(id)) return list;
    const auto own = variationList_.find(id);
    return own == variationList_.end() ? nullptr : &own->second;
}

void ScenarioPlayer::setLinkedVariationList(base::Hash id, engine::Vector3 vector, bool isClear) {
    if (ScenarioPlayer* parent = linkedParent()) return parent->setLinkedVariationList(id, vector, true);
    Vectors& list = variationList_[id];
    if (isClear) list.clear();
    list.push_back(vector);
}

// Recurses to the outermost player, so linked players share one set of values: what a child's
// script writes here, its parent's sees as well.
ScenarioPlayer::ScriptTmpInfo& ScenarioPlayer::getLinkedTmpInfo() {
    ScenarioPlayer* parent = linkedParent();
    return parent ? parent->getLinkedTmpInfo() : tmpInfo_;
}

// --- the layout

void ScenarioPlayer::setupWindow(MessageWindow& window) {
    // The window can call back after the player has gone. The callbacks then give an empty routine
    // and no click instead of reaching into it.
    const engine::Ref<ScenarioPlayer> self = this;
    window.initialize(
        TexManager(), [self] { return self ? self->processNextWait() : Routine(); },
        [self] { return self && self->takeClick(); }, false);
}

void ScenarioPlayer::setupLayoutComponent() {
    MirelLayoutComponents* layout = layout_.cmpt;
    if (!layout) return;
    const engine::Ref<ScenarioPlayer> self = this;
    if (layout->Collider()) inputChecker_.map_.set(hashName(layout->name()), layout->Collider());
    // Clones have to be made before the next loop, which then initializes them together with the
    // layout's other windows. Counts set after this have no effect on this layout.
    for (auto& [name, count] : layout_.mwCloneCount) layout->cloneMegWnd(name, count);
    for (auto& [id, window] : layout->MessageWindows()) setupWindow(*window);
    if ((commandSelector_ = layout->CommandSelector())) {
        commandSelector_->setup(layout->SelectorTitle());
        commandSelector_->setLayout(::Script::CommandSelector::Layout::Vertical);
    }
    if (auto* button = layout->SkipButton()) button->onClick.add([self] { self->skip(); });
    if (Toggle* toggle = layout->LogToggle()) {
        if ((log_ = layout->LogObject())) log_->initialize(TexManager());
        // The toggle is set to off and the log closed by hand before the listener is added, so
        // that setting up a layout neither plays the sound nor goes through the listener.
        toggle->IsOn(false);
        closeLog();
        toggle->onValueChange([self](bool isOn) {
            Sound::Player::playSE("se_0001");
            isOn ? self->openLog() : self->closeLog();
        });
    }
    // A layout's nodes replace earlier ones of the same id, and setupStage below does likewise
    // with the stage's nodes, so the stage wins where both have an id.
    for (auto& [id, node] : layout->Nodes()) nodeMap_.insert_or_assign(id, node);
    if (layout->Stage()) {
        if (theater_.stage) theater_.destroy();
        theater_.stage = layout->Stage();
    }
    setupStage();
}

void ScenarioPlayer::setupStage() {
    if (!theater_.stage) return;
    if (engine::Transform* parent = StageParent()) theater_.stage->transform()->setParent(parent, false);
    theater_.stage->setup(this);
    for (auto& [id, node] : theater_.stage->Nodes()) nodeMap_.insert_or_assign(id, node);
    theater_.stage->object()->setActive(true);
}

// The back key closes the backlog.
void ScenarioPlayer::Layout::update() {
    if (!cmpt || !cmpt->SysBtnLsnr() || !cmpt->LogToggle() || !cmpt->LogToggle()->IsOn()) return;
    if (cmpt->SysBtnLsnr()->IsEscapeKeyTapped(false)) cmpt->LogToggle()->IsOn(false);
}

void ScenarioPlayer::Layout::destroy() {
    mwCloneCount = {};
    if (cmpt) {
        // setupStage may have moved the stage under another parent, where it wouldn't go with the
        // layout, so it is destroyed by itself.
        if (cmpt->Stage()) engine::destroy(cmpt->Stage()->object());
        engine::destroy(cmpt->object());
    }
    cmpt = nullptr;
    disp = nullptr;
}

// Hides the stage but keeps it and its names, whereas destroy below forgets them too. Either way
// the load handle is dropped, which ends the wait in createStage.
void ScenarioPlayer::Theater::deactivate() {
    if (stage) stage->object()->setActive(false);
    disp = nullptr;
}

void ScenarioPlayer::Theater::destroy() {
    stageName = stageId = {};
    if (stage) engine::destroy(stage->object());
    stage = nullptr;
    disp = nullptr;
}

void ScenarioPlayer::resetLayouter() {
    if (log_) engine::destroy(log_->object());
    log_ = nullptr;
    layout_.destroy();
    curMsgWindow_ = nullptr;
    // The selector belonged to the layout that has just been destroyed. Clearing it also ends a
    // showSelectCommand that is still waiting for a choice.
    commandSelector_ = nullptr;
    messageSetting_->reset();
    logList_.clear();
}

void ScenarioPlayer::resetModelList() {
    for (auto& [id, avatar] : std::exchange(avatarModels_, {})) avatar->destroy();
    for (auto& [id, object] : std::exchange(otherModels_, {})) object->destroy();
}

void ScenarioPlayer::destroyModels() {
    resetModelList();
    theater_.destroy();
    resetLayouter();
}

// --- made by scripts

// The component of a new copy. Null, and reported, where the template has none.
template <class T>
static T* madeFrom(const Template& source, engine::Transform* parent) {
    engine::Object* made = engine::instantiate(source.get(), parent);
    if (T* found = made->get<T>()) return found;
    Diagnostics::Error::stop("\"" + source->name() + "\" has no " + engine::ClassInfo::of<T>().name);
    engine::destroy(made);
    return nullptr;
}

Routine ScenarioPlayer::createStage(ScrArg name) {
    const std::string wanted = name.Str().value_or("");
    theater_.stageName = hashName(wanted);
    // The load's handle is also the sign for the wait below: the script goes on once it is empty,
    // be it after the load or because the theater was destroyed meanwhile.
    keepLoad<Template>(theater_.disp, loadAsset<engine::Object>(wanted), "ステージの生成に失敗",
                       [this](const Template& source) {
                           auto* stage = madeFrom<PageCommon::TheaterStage>(source, nullptr);
                           if (!stage) return;
                           // The old stage is destroyed only once the new one exists, so a
                           // template without a TheaterStage leaves the old one standing.
                           if (theater_.stage) engine::destroy(theater_.stage->object());
                           theater_.stage = stage;
                           setupStage();
                       });
    while (theater_.disp) co_await nextFrame();
}

Routine ScenarioPlayer::createLayouter(ScrArg name) {
    std::string wanted = name.Str().value_or("");
    const auto parts = Singleton<Scenario_PartsTableAccessor>::Instance();
    // A name in the parts table stands for the prefab given there; another name is taken as the
    // asset's own.
    if (parts->containsKey(wanted)) wanted = parts->getPrefab(wanted);
    keepLoad<Template>(
        layout_.disp, loadAsset<engine::Object>(wanted), "レイアウトの生成に失敗", [this](const Template& source) {
            engine::Object* parent = request_ ? request_->layouterParent.get() : nullptr;
            auto* layout = madeFrom<MirelLayoutComponents>(source, parent ? parent->transform() : RootTransform());
            if (!layout) return;
            layout->transform()->setLocalPosition({});
            layout->transform()->setLocalScale({1, 1, 1});
            if (layout_.cmpt) engine::destroy(layout_.cmpt->object());
            layout_.cmpt = layout;
            setupLayoutComponent();
        });
    while (layout_.disp) co_await nextFrame();
}

Routine ScenarioPlayer::showSelectCommand() {
    if (!commandSelector_) co_return;
    commandSelector_->show();
    std::vector<std::string> names;
    for (int i = 0; i < commandSelector_->SelectCount(); ++i) {
        const auto* button = commandSelector_->getButton(i);
        const auto* text = button ? button->object()->getInChildren<engine::Text>(true) : nullptr;
        // A button without text still adds an entry, to keep index and id aligned: with "Yes",
        // none and "No" the list is {"Yes", "", "No"}, and id 2 finds "No".
        names.push_back(text ? text->text() : "");
    }
    while (commandSelector_ && !commandSelector_->IsSelected()) co_await nextFrame();
    if (!commandSelector_) co_return;
    const int chosen = commandSelector_->SelectedId();
    // The sign is tested before the cast, since -1 would become a huge size_t. An id outside the
    // list skips the log but is still given to the script.
    if (chosen >= 0 && size_t(chosen) < names.size() && curMsgWindow_)
        addLog(names[size_t(chosen)], messageSetting_->msgSetting, false);
    co_yield base::Value(int32_t(chosen));
}

// --- waits

static Routine waitTap(engine::Ref<ScenarioPlayer> player, std::function<bool()> isTapped) {
    while (player && !isTapped()) co_await nextFrame();
}

// True where a tap came first. With the backlog open nobody taps.
static Routine waitSecOrTap(float sec, std::function<bool()> isTapped) {
    // Zero or fewer seconds yield false at once, without asking for a tap.
    bool wasTapped = false;
    if (sec > 0) {
        // The timer is stepped by hand, not awaited, so that a tap can be looked for in each
        // frame. The tap is read after the step and wins if both fall into one frame: the script
        // gets true.
        Routine timer = ScenarioPlayer::waitSec(sec, nullptr);
        for (bool isLate = false;; co_await nextFrame()) {
            isLate = !timer.step();
            wasTapped = isTapped();
            if (wasTapped || isLate) break;
        }
    }
    co_yield base::Value(wasTapped);
}

static Routine waitLoads(engine::Ref<ScenarioPlayer> player) {
    // A missing player ends the wait, so waitParentAsync returns at once where there is no parent.
    // The lambda refers to the routine's own parameter, which lives as long as the wait.
    co_await engine::until([&] { return !player || !player->isLoading(); });
}

void ScriptFunctions::bindScene(Binder& binder, Player p) {
    binder.bindSA("setSelectTitle", [p](const ScrArg& title) {
        if (p->commandSelector_) p->commandSelector_->setTitle(p->shownText(text(title), *p->messageSetting_));
    });
    binder.bindSA("addSelectCommand", [p](const ScrArg& name) {
        if (p->commandSelector_) p->commandSelector_->addCommand(p->shownText(text(name), *p->messageSetting_));
    });
    binder.bindSAE("showSelectCommand", [p] { return p->showSelectCommand(); });
    binder.bindSAE("createStage", [p](ScrArg name) { return p->createStage(name); });
    binder.bindSAE("createLayouter", [p](ScrArg name) { return p->createLayouter(name); });
    // Just notes the count; setupLayoutComponent makes the clones. So scripts have to call this
    // before createLayouter, and again after the layout was destroyed, as that clears the counts.
    binder.bindSA("addMessageWindow", [p](const ScrArg& count) { p->layout_.mwCloneCount.set("", count.I32()); });
    binder.bindSA("addMessageWindow", [p](const ScrArg& target, const ScrArg& count) {
        p->layout_.mwCloneCount.set(text(target), count.I32());
    });
    binder.bindSA("closeMessageWindow", [p] { p->closeMsgWin(); });
    binder.bindSA("closeTargetMessageWindow", [p](const ScrArg& window) { p->closeMsgWin(id(window)); });
    binder.bindSA("closeStayMessageWindow", [p] { p->closeStrayMsgWin(); });

    binder.bindSAE("waitTap", [p] { return waitTap(p, [p] { return p->takeClick(); }); });
    binder.bindSAE("waitSecOrTap", [p](ScrArg seconds) {
        return waitSecOrTap(seconds.F(), [p] { return !p->isLogShown() && p->takeClick(); });
    });
    binder.bindSAE("waitAsync", [p] { return waitLoads(p); });
    binder.bindSAE("waitParentAsync", [p] { return waitLoads(p->linkedParent()); });
    binder.bindSA("setTapSkipEnabled", [p](const ScrArg& enabled) { p->tapSkipEnabled_ = enabled.Bool(); });
}

}
