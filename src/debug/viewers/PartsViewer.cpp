/*
 * Loads one part at a time, shows it under the viewer's root, and offers lists to play its states
 * and hide its pieces. A choice in a list goes to PartsViewer::load(), which blanks the other
 * lists and follows the builder's load(). The builder releases the old part, takes copies from the
 * cache, hangs attachments on the joints of gear and fills activeProcess_ with named switches.
 * Only when that is done does the viewer ask it for states and keys, from which the animation and
 * switch lists are made anew.
 */
#include "debug/viewers/PartsViewer.h"
#include "avatar/AttachmentParts.h"
#include "avatar/BlendingParts.h"
#include "core/Singleton.h"
#include "debug/viewers/ViewerTables.h"
#include "engine/Transform.h"
#include "gfx/bodies/RelocatedSkinMeshBinder.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"

COMPONENT(Sandbox::MirelViewer::PartsBuilder)
COMPONENT(Sandbox::MirelViewer::PartsViewer)

namespace Sandbox::MirelViewer {

using Common::Avatar::AttachmentParts, Common::Avatar::AvatarAssetsCache, Common::Avatar::BlendingParts;
using engine::Gui, engine::Rect, engine::Transform;
using Done = engine::Stream<engine::Unit>;
using Binder = Core::Mesh::RelocatedSkinMeshBinder;

static AvatarAssetsCache& cache() { return *Singleton<AvatarAssetsCache>::Instance(); }

// --- the builder

void PartsBuilder::fields(engine::Fields& f) { f("skeleton_", skeleton_); }

Done PartsBuilder::load(const std::string& id, Transform* parent) {
    if (!root_) root_ = engine::Object::create("parts");
    // An id in this table is gear and needs the skeleton; any other is loaded as an attachment
    // that stands alone.
    const bool isGear = Singleton<AvatarpartsTableAccessor>::Instance()->containsKey(id);
    root_->transform()->setParent(parent, false);
    root_->transform()->setLocalPosition({0, isGear ? 0 : 0.8f, 0}); // all of it before the camera
    // Nothing in here runs until somebody subscribes, whereas the root has been placed already.
    // The old part is released just before the new one is fetched.
    return Done::defer([=, this] {
        release();
        return isGear ? loadGear(id) : loadAttachments({id}).map([this](engine::Unit) {
            for (const Attachment& part : attachParts_) {
                part->Template()->setActive(true);
                // Without gear each child gets a switch of its own, under its name.
                for (Transform* child : part->ChildrenTemplate())
                    activeProcess_.emplace_back(child->name(), [child = engine::Ref<Transform>(child)](bool on) {
                        if (child) child->object()->setActive(on);
                    });
            }
        });
    });
}

Done PartsBuilder::loadGear(const std::string& id) {
    // The order counts: from here on blendParts_[0] is taken as the skeleton and blendParts_[1] as
    // the gear.
    const AvatarAssetsCache::Names parts{skeleton_, id};
    return cache().loadAllParts(parts).flatMap([=, this](const AvatarAssetsCache::Ptrs<BlendingParts>& loaded) {
        for (const auto& part : loaded) {
            blendParts_.push_back(std::make_shared<BlendingParts>(*part));
            blendParts_.back()->Template()->transform()->setParent(root_->transform(), false);
        }
        // Own copies have been made by now, so what was loaded from the cache is given back, name
        // by name.
        for (const std::string& part : parts) cache().release(part);
        mount(*blendParts_[1]);
        const auto hung = Singleton<AvatarpartsTableAccessor>::Instance()->getAttachID(id).toArray();
        // hang() has to wait for the attachments, since it goes through attachParts_. If the gear
        // has none, loadAttachments() completes at once and hang() still adds its four switches.
        return loadAttachments(hung).map([this](engine::Unit) { hang(); });
    });
}

Done PartsBuilder::loadAttachments(const std::vector<std::string>& ids) {
    if (ids.empty()) return engine::unit();
    return cache().loadAllAttachmentParts(ids).map([=, this](const AvatarAssetsCache::Ptrs<AttachmentParts>& loaded) {
        for (const auto& part : loaded)
            attachParts_.push_back(std::make_shared<AttachmentParts>(*part, root_->transform()));
        for (const std::string& name : cache().createAttachPartsName(ids)) cache().release(name);
    });
}

// Of the body only the joints are there.
void PartsBuilder::mount(const BlendingParts& gear) {
    engine::Object* body = blendParts_[0]->Template();
    for (const auto& skin : blendParts_[0]->SkinMesh()->Skins()) skin->object()->setActive(false);
    auto parts = std::make_shared<Binder::Parts>();
    parts->set(gear.Id, std::make_shared<Binder::ExtensionPart>(gear.SkinMesh()));
    auto* binder = body->get<Binder>();
    binder->reconfigure(body, parts);
    binder->deoptimize();
    // A leg puts the joint at a height of 0.5, other gear at -0.35. A skeleton without this joint
    // is left as it is.
    const bool isLeg = gear.Category() == BlendingParts::CategoryName::Leg;
    if (engine::Object* center = body->findDeep("center"))
        center->transform()->setLocalPosition({0, isLeg ? 0.5f : -0.35f, 0});
}

void PartsBuilder::hang() {
    engine::Object* body = blendParts_[0]->Template();
    // A piece goes to the joint that bears its own name; without such a joint it stays where it
    // was. Its place on the joint is reset, while its scale is kept.
    for (const Attachment& part : attachParts_)
        for (Transform* child : part->ChildrenTemplate())
            if (engine::Object* joint = body->findDeep(child->name())) {
                child->setParent(joint->transform(), false);
                child->setLocal({}, {}, child->localScale());
            }
    const auto isVernier = [](const Attachment& part) { return part->Category() == "vernier"; };
    // Two switches split the attachments between them: one for the category vernier, one for all
    // the rest.
    for (const bool verniers : {true, false})
        activeProcess_.emplace_back(verniers ? "vernier" : "option", [=, this](bool on) {
            for (const Attachment& part : attachParts_)
                if (isVernier(part) == verniers) part->setActive(on);
        });
    activeProcess_.emplace_back("left", [this](bool on) { setSideActive('L', on); });
    activeProcess_.emplace_back("right", [this](bool on) { setSideActive('R', on); });
}

void PartsBuilder::setSideActive(char side, bool on) {
    // The # at index 4 is replaced by the side: L gives Arm_L_1_shoulder and Leg_L_1_thigh. A
    // scale of 0 makes the joint and what hangs below it vanish, and 1 brings it back.
    for (const std::string joint : {"Arm_#_1_shoulder", "Leg_#_1_thigh"}) {
        std::string name = joint;
        name[4] = side;
        if (engine::Object* node = blendParts_[0]->Template()->findDeep(name))
            node->transform()->setLocalScale(engine::Vector3(1, 1, 1) * float(on));
    }
}

std::vector<std::string> PartsBuilder::PartsKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, action] : activeProcess_) keys.push_back(key);
    return keys;
}
void PartsBuilder::setActiveParts(const std::string& key, bool on) {
    // The search goes on after a hit, so entries that share a name are switched together.
    for (const auto& [name, action] : activeProcess_)
        if (name == key) action(on);
}
void PartsBuilder::playAnimAttach(const std::string& state) {
    for (const Attachment& part : attachParts_) part->playAnim(state, 0, 0);
}
bool PartsBuilder::hasAnimState(int layer, const std::string& state) const {
    for (const Attachment& part : attachParts_)
        for (engine::Animator* animator : part->getAnimes())
            if (animator && animator->hasState(state, layer)) return true;
    return false;
}

void PartsBuilder::release() {
    // The actions go first, since they refer to the parts. exchange() empties each list before its
    // parts are disposed of, so a second call, such as the one from destroyed(), finds nothing
    // left to do.
    activeProcess_.clear();
    for (const auto& part : std::exchange(attachParts_, {})) part->Dispose();
    for (const auto& part : std::exchange(blendParts_, {})) part->Dispose();
}

// --- the viewer

void PartsViewer::fields(engine::Fields& f) {
    ViewerElem::fields(f);
    f("builder_", builder_);
}

void PartsViewer::setup(MirelViewer& parent) {
    ViewerElem::setup(parent);
    // Nothing loads until a choice is made, so the flag, which starts as true, is cleared.
    loading_ = false;
    std::map<std::string, std::vector<NamedElem>> all;
    for (const char* table : {"avatarAttachment", "avatarParts"})
        for (const auto& [id, row] : ViewerTables::read(table)) {
            all[row.category].emplace_back(id, row.name);
            // An id that is in both tables ends up with its name from avatarParts, which is read
            // last.
            idNameMap_[id] = row.name;
        }
    const struct {
        Rect place;
        const char *title, *category;
        PartsType type;
    } lists[] = {{{10, 260, 180, 200}, "上半身", "2", PartsType::Arm},
                 {{10, 480, 180, 200}, "下半身", "3", PartsType::Leg},
                 {{350, 10, 140, 200}, "近距離武器", "shortWeapon", PartsType::Other},
                 {{500, 10, 140, 200}, "遠距離武器", "longWeapon", PartsType::Other},
                 {{650, 10, 140, 200}, "アクセサリー", "accessory", PartsType::Other}};
    for (const auto& each : lists) {
        auto& elements = all[each.category];
        // The blank element must be at the front, because the list takes its first element as the
        // starting value. A category without rows gets a list of just this one.
        elements.insert(elements.begin(), NamedElem("", "")); // nothing is chosen at first
        lists_.push_back(
            list(each.place, each.title, elements, {.useSurch = true, .showCurrent = each.type == PartsType::Other}));
        guiCollider_.add(each.title, each.place);
        choices_.add(lists_.back()->onChangedAsObservable().subscribe(
            [this, type = each.type](const std::string& id) { load(id, type); }));
    }
    guiCollider_.add("ActiveSetting", {200, 10, 140, 200});
    guiCollider_.add("Animation", {950, 10, 140, 500});
}

void PartsViewer::load(const std::string& id, PartsType type) {
    // Blank choices end here, also those that forceSelect() makes below and that come back through
    // the other lists' subscriptions.
    if (id.empty() || id == currentId_) return;
    currentId_ = id;
    currentType_ = type;
    for (const auto& other : lists_) // so that its piece can be chosen again
        if (other->value() != id) other->forceSelect("");
    setLoading(true);
    engine::track<engine::Unit>(
        loadDisposable_, builder_->load(id, root_->transform()),
        [this](engine::Unit) {
            // Both lists are built from what the builder holds now, so they can't be made before
            // its load has completed.
            setLoading(false);
            showAnimations();
            showSwitches();
        },
        [this](std::exception_ptr error) { fail(error); });
}

// Gear folds and unfolds; each of its states is one that it is in, or that it goes through.
void PartsViewer::showAnimations() {
    static constexpr std::pair<const char*, const char*> states[] = {
        {"000", "状態0へ遷移"}, {"01", "格納中"},       {"02", "展開"},         {"03", "展開中"},
        {"04", "格納"},         {"91", "バトル格納中"}, {"92", "バトル展開"},   {"93", "バトル展開中"},
        {"94", "バトル格納"},   {"100", "状態1へ遷移"}, {"101", "状態1格納中"}, {"102", "状態1展開"},
        {"103", "状態1展開中"}, {"104", "状態1格納"},   {"200", "状態2へ遷移"}, {"201", "状態2格納中"},
        {"202", "状態2展開"},   {"203", "状態2展開中"}, {"204", "状態2格納"},   {"300", "状態3へ遷移"},
        {"301", "状態3格納中"}, {"302", "状態3展開"},   {"303", "状態3展開中"}, {"304", "状態3格納"}};
    // State 01 is looked up as k01 for an arm, as l01 for a leg and as plain 01 for anything else.
    const std::string prefix = currentType_ == PartsType::Arm ? "k" : currentType_ == PartsType::Leg ? "l" : "";
    std::vector<NamedElem> all;
    for (const auto& [key, name] : states)
        if (builder_->hasAnimState(0, prefix + key)) all.emplace_back(prefix + key, name);
    const bool isEmpty = all.empty();
    // The placeholder keeps the list from being empty. isEmpty is copied into the callback below,
    // so that "none" is never played as a state.
    if (isEmpty) all.emplace_back("none", "none");
    animView_ = list({950, 10, 140, 500}, "アニメーション", all, {.showCurrent = true});
    animChange_ = animView_->onChangedAsObservable().subscribe([=, this](const std::string& state) {
        // While another part loads, the list on the screen still belongs to the old one, so its
        // choices are ignored.
        if (!isEmpty && !loading_) builder_->playAnimAttach(state);
    });
}

void PartsViewer::showSwitches() {
    const std::vector<std::string> keys = builder_->PartsKeys();
    std::vector<NamedElem> all;
    for (const std::string& key : keys) all.emplace_back(key, key);
    partsActiveListView_ = std::make_unique<GUIMultiSelectScrollWindow>(Rect{200, 10, 140, 200}, "アクティブ設定", all);
    partsActiveListView_->forceSelect(keys);
    switchChange_ =
        partsActiveListView_->onChangedAsObservable().subscribe([=, this](const std::vector<std::string>& chosen) {
            // Every key is set at each change, not just the one that was clicked: with the keys
            // left and right and only left chosen, left is switched on and right off.
            for (const std::string& key : keys) builder_->setActiveParts(key, std::ranges::count(chosen, key));
        });
}

void PartsViewer::onGUI() {
    for (const auto& each : lists_) each->onGUI(); // a choice can replace the list of animations at once
    if (animView_) animView_->onGUI();
    // The pointers are gathered anew at each call, as a choice above can have replaced animView_.
    // It is null until a part has been loaded, which showNameButton() allows for.
    std::vector<GUIElementWindow*> all{animView_.get()};
    for (const auto& each : lists_) all.push_back(each.get());
    showNameButton(all);
    Gui::box(Rect{10, 100, 180, 50}, "選択中");
    Gui::label(Rect{12, 124, 176, 24}, isNamedMenu_ ? idNameMap_[currentId_] : currentId_);
    showCameraButton({10, 160, 140, 20});
    // The switches belong to the last part that was loaded, so they stay out of reach until the
    // new one is there.
    if (!loading_ && partsActiveListView_) partsActiveListView_->onGUI();
}

}
