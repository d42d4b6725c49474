/*
 * Builds the tree of pages and exchanges its branches. trans has coreTrans make the new branch and
 * put it in its place, then runs coreSetup over it, with the UIController cleared before and
 * refreshed after. transOrRestart turns a failure of this into a report and a restart, and
 * transWithFading covers the screen first. parentPage_ and childPages_ repeat what the transforms
 * say, so whoever moves a page must change both.
 */
#include "ui/pages/PageBase.h"
#include "app/GameRestarter.h"
#include "assets/SceneResources.h"
#include "core/ServiceLocator.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/machine/Device.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include "ui/covers/Fader.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/PageTypes.h"
#include "ui/pages/UIController.h"

namespace Pages {

using engine::Object;
using engine::Ref;

std::function<::Fx::IFader*()> PageBase::faderGetter_g = []() -> ::Fx::IFader* {
    return ServiceLocator<::Fx::Fader>::Instance().get();
};

std::vector<const engine::ClassInfo* (*)()> PageBase::Requires::list() {
    return engine::Needs<UI::UIGraphicPointerInsideChecker>::list();
}

Pages::PageRoot* PageBase::PageRoot() {
    return static_cast<Pages::PageRoot*>(searchTargetPageVertically(PageType::PageRoot));
}

// The search begins with this page itself, and ends in null if neither it nor a page above has the
// type.
PageBase* PageBase::searchTargetPageVertically(PageType type) {
    PageBase* page = this;
    while (page && page->type_ != type) page = page->parentPage_;
    return page;
}

// --- making pages

static Object* makeObject(PageType type) {
    const std::string name = prefabNameOf(type);
    // Only the root is put together in code; the other types need a template under their name and
    // throw without it.
    if (type == PageType::PageRoot) {
        Object* root = Object::createRect(name);
        root->add<PageRoot>();
        return root;
    }
    Ref<Object> prefab = SceneResources::load<Object>(name);
    if (!prefab) throw std::runtime_error("プレハブの読み込みに失敗しました");
    Object* object = engine::instantiate(prefab.get());
    object->setName(name);
    return object;
}

// Makes the page but doesn't set it up: setup() waits for coreSetup, when the whole branch stands.
// Both throws come before the children are moved, so after a failure they are still the caller's.
PageBase* PageBase::create(PageType type, const Children& children, engine::Transform* parent) {
    Object* object = makeObject(type);
    auto* page = object->get<PageBase>();
    if (!page) {
        // Nobody else knows the new object yet, so it has to go before the throw.
        engine::destroyNow(object);
        throw std::runtime_error("the template " + prefabNameOf(type) + " has no page");
    }
    page->type_ = type;
    page->childPages_ = children;
    for (const Ref<PageBase>& child : children) {
        child->parentPage_ = page;
        child->transform()->setParent(page->transform(), false);
    }
    page->transform()->setParent(parent, false);
    return page;
}

PageBase* PageBase::addChild(PageBase& parent, PageBase* child) {
    parent.childPages_.push_back(child);
    child->parentPage_ = &parent;
    child->transform()->setParent(parent.transform(), false);
    return child;
}

// Its successor takes its place in the tree, and its children go with it.
PageBase* PageBase::replace(PageType type, const Children& children) {
    // Made before the old page is destroyed: if create throws, the old tree is still whole.
    PageBase* page = create(type, children, transform()->parent());
    if (parentPage_) {
        page->parentPage_ = parentPage_;
        std::replace(parentPage_->childPages_.begin(), parentPage_->childPages_.end(), Ref<PageBase>(this),
                     Ref<PageBase>(page));
    }
    // This destroys the page whose method is running, so only locals may be used from here on.
    engine::destroyNow(object());
    return page;
}

// Climbs on as long as a parent is left without children: with its only leaf a branch goes too.
// Returns the first page above that still has children, or null when the climb reaches a page
// without a parent, which is itself kept.
PageBase* PageBase::removeBranch() {
    PageBase* parent = parentPage_;
    if (!parent) return nullptr;
    std::erase(parent->childPages_, this);
    engine::destroyNow(object());
    return parent->childPages_.empty() ? parent->removeBranch() : parent;
}

void PageBase::addBackGround(const std::string& textureName) {
    Ref<engine::Texture2D> texture = SceneResources::load<engine::Texture2D>(textureName);
    if (!texture) return;
    Object* bg = Object::createRect("bg", transform());
    bg->add<engine::RawImage>()->setTexture(texture);
    // First among its siblings, so that it is drawn behind the pages below this one.
    bg->transform()->setFirst();
    bg->rect()->stretch();
}

// --- from one page to another

static PageBase::Children childrenOf(const Ref<PageBase>& child) {
    return child ? PageBase::Children{child} : PageBase::Children();
}

// Replaces as little as it can. Say a root has the branches Left and Right, and this page is a
// leaf of Left. For another leaf of Left only the leaf is exchanged. For a leaf of Right the
// search climbs to Left, whose parent is above the new leaf, and Right with its leaf takes the
// place of Left. With addMode nothing is removed, and the new branch is added beside what is
// there.
PageBase::Change PageBase::coreTrans(PageType target, bool addMode) {
    const PageType leaf = defaultLeafOf(target);

    // Which page makes room: the one on the way to the leaf where the way leaves what is there already …
    PageBase* old = this;
    while (isAbove(old->type_, leaf)) {
        const Children& children = old->childPages_;
        auto isOnWay = [&](const Ref<PageBase>& child) { return child->type_ == leaf || isAbove(child->type_, leaf); };
        auto next = std::find_if(children.begin(), children.end(), isOnWay);
        // No child lies on the way, so the first one has to make room; as it isn't above the leaf,
        // the loop ends with it.
        if (next == children.end()) next = children.begin();
        if (next == children.end()) throw std::runtime_error("the page " + old->name() + " has no child to replace");
        old = *next;
    }
    // … or else one of those above.
    while (old->parentPage_ && !isAbove(old->parentPage_->type_, leaf)) old = old->parentPage_;
    PageBase* parent = old->parentPage_;
    if (!parent) throw std::runtime_error("the page " + old->name() + " is in no tree");

    Ref<PageBase> top;
    try {
        PageType type = leaf;
        // Built from the leaf upwards, since create wants the children ready. It stops below
        // parent, which stays.
        for (; parentOf(type) != parent->type_; type = parentOf(type)) top = create(type, childrenOf(top));
        top = addMode ? addChild(*parent, create(type, childrenOf(top))) : old->replace(type, childrenOf(top));
    } catch (...) {
        // The part made so far hangs in no tree yet and would be left over.
        if (top) engine::destroyNow(top->object());
        throw;
    }
    PageBase* newLeaf = top;
    while (!newLeaf->childPages_.empty()) newLeaf = newLeaf->childPages_.front();
    return {newLeaf->searchTargetPageVertically(target), top};
}

PageBase* PageBase::trans(PageType target, bool addMode, const OpenParamPtr& openParam) {
    const PageType from = type_; // this page may go with the change
    Change change = coreTrans(target, addMode);
    Pages::PageRoot* root = change.target->PageRoot();
    Ref<Pages::UIController> controller = root ? root->UIController() : nullptr;
    if (controller) controller->clear();
    change.changedRoot->coreSetup(from, openParam);
    if (controller) controller->refresh();
    // With addMode the old page stays open, and the state of the events is left to it.
    if (auto* events = engine::EventSystem::current(); events && !addMode) events->reset();
    return change.target;
}

void PageBase::coreSetup(std::optional<PageType> beforePage, const OpenParamPtr& openParam) {
    startTime_ = engine::device().localNow();
    beforePage_ = beforePage;
    // A copy, because the setup of a child may change childPages_ while the loop runs.
    const Children children = childPages_;
    // Children come first, so a parent's setup() finds them set up, while a child can't count on
    // the openParam_ of its parent yet.
    for (const Ref<PageBase>& child : children) child->coreSetup(beforePage, openParam);
    openParam_ = openParam;
    setup();
}

void PageBase::transWithFading(PageType target, const OpenParamPtr& openParam, float seconds) {
    // Shared with the fader's callback, which may run long after this function has returned.
    auto isCovered = std::make_shared<bool>(false);
    ::Fx::IFader* fader = faderGetter_g();
    if (fader)
        fader->play(true, seconds, [isCovered] { *isCovered = true; });
    else
        *isCovered = true;
    Ref<PageBase> self = this;
    // The wait ends as well when this page is destroyed, and then nothing is opened.
    engine::untilTrue([=] { return *isCovered || !self; }).subscribe([=](engine::Unit) {
        if (self) self->transOrRestart(target, openParam);
    });
}

void PageBase::transOrRestart(PageType target, const OpenParamPtr& openParam) {
    try {
        trans(target, false, openParam);
    } catch (...) {
        // trans may have destroyed this page before it threw, so only the argument is used here
        // and no member.
        engine::reportCurrent("opening the page " + prefabNameOf(target));
        ServiceLocator<GameRestarter>::Instance()->notifyForce("");
    }
}

}
