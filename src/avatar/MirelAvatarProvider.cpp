// What a figure is made of: parts, materials, renderers.
#include "avatar/MirelAvatarProvider.h"
#include "avatar/AttachmentParts.h"
#include "avatar/BlendingParts.h"
#include "avatar/MirelAvatar.h"
#include "avatar/RelocatedSkinMeshTemplateExtension.h"
#include "avatar/SpPartsSyncAnimController.h"
#include "avatar/TemplateSkinMeshs.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "base/Text.h"
#include "engine/drawing/Gpu.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include <algorithm>

COMPONENT(Common::Avatar::MirelAvatarProvider)

namespace Common::Avatar {

using Provider = MirelAvatarProvider;
using Extension = RelocatedSkinMeshTemplateExtension;

Provider::MirelAvatarProvider() = default;
Provider::~MirelAvatarProvider() = default;

// The avatar belongs to the body part. Without one, the getters for animator and node give null
// and the scales give one, which changes nothing when multiplied.
MirelAvatar* Provider::Avatar() const { return body_ ? body_->Avatar() : nullptr; }
engine::Animator* Provider::BodyAnimator() const { return Avatar() ? Avatar()->Anim() : nullptr; }
engine::Object* Provider::getNodeObject(const std::string& name) const {
    const engine::Transform* node = Avatar() ? Avatar()->getCollectNode(name) : nullptr;
    return node ? node->object() : nullptr;
}
engine::Vector3 Provider::getAvatarRootScale() const {
    return Avatar() ? Avatar()->RootScale() : engine::Vector3::one();
}
engine::Vector3 Provider::getAvatarFaceScale() const {
    return Avatar() ? Avatar()->FaceScale() : engine::Vector3::one();
}
// The order is body, arm, leg, but missing parts are left out, so a place in the list doesn't tell
// which part it is.
Provider::BlendList Provider::blendParts() const {
    BlendList all;
    for (const auto& part : {body_, arm_, leg_})
        if (part) all.push_back(part);
    return all;
}
// Goes by the shader names that collectMaterials noted, so an id it hasn't seen gives false and a
// shader changed later isn't noticed.
bool Provider::isMatcapMaterial(int instanceId) const {
    const auto found = materialShaderInfo_.find(instanceId);
    return found != materialShaderInfo_.end() && found->second.find("Matcap") != std::string::npos;
}

// The order matters. Parts and attachments go into their lists first, as collectMaterials and
// collectRenderers read those. setupHome needs the renderers, and sets queues that
// collectMaterials would put back to -1. attaches must not be null, though it may be empty.
void Provider::setup(Parts parts, std::shared_ptr<Attachments> attaches, const AvatarSetting& setting) {
    clear();
    currentSetting_ = setting;
    const auto part = [&](BlendingParts::CategoryName category) {
        const auto* found = parts.find(int(category));
        return found ? *found : nullptr;
    };
    body_ = part(BlendingParts::CategoryName::Body);
    arm_ = part(BlendingParts::CategoryName::Arm);
    leg_ = part(BlendingParts::CategoryName::Leg);
    attaches_ = std::move(attaches);
    // The category's text picks the list; an attachment of another category stays in attaches_
    // alone.
    const std::pair<const char*, AttachmentList*> lists[] = {
        {"shortWeapon", &shortWeaponList_}, {"longWeapon", &longWeaponList_}, {"spSkill", &spAttackList_},
        {"accessory", &accessoryList_},     {"armAttach", &armAttachList_},   {"legAttach", &legAttachList_},
        {"vernier", &vernierList_}};
    for (const auto& [id, attachment] : *attaches_)
        for (const auto& [category, list] : lists)
            if (attachment->Category() == category) list->push_back(attachment);

    spObjExcludeSpComboList_.clear();
    spComboList_.clear();
    for (const auto& model : spAttackList_) {
        if (TemplateSkinMeshs* mesh = model->Mesh()) {
            // Assigned, not added to: of several models the last one with a mesh fills these two
            // lists. The common lists get the materials and renderers of each model later.
            spModelMaterialList_ = mesh->AllMaterial();
            spModelRendererList_ = mesh->getAllRenderers();
        }
        model->setActive(false);
        spComboList_.push_back(std::make_unique<SpPartsSyncAnimController>(*model));
        for (engine::Transform* child : model->ChildrenTemplate())
            if (child && !child->get<SPComboObject>()) spObjExcludeSpComboList_.emplace_back(child->object());
    }
    collectMaterials();
    collectRenderers();
    // clear() leaves the controllers, so they go here. setupBattle only appends, and where it
    // isn't called these lists stay empty.
    shortWep_.clear();
    longWep_.clear();
    for (auto* options : {&armOpt_, &legOpt_, &vernierOpt_}) options->clear();
    using Setting = AvatarSetting;
    if (setting.isHomeMesh(Setting::IsBodyHome)) setupHome();
    if (setting.isLoad(Setting::ArmOpt | Setting::LegOpt | Setting::ArmVer | Setting::LegVer | Setting::LongWep |
                       Setting::ShortWep))
        setupBattle();
    setEnableAllAccessoryAnim(setting.AcsMode() != Setting::AccessoryMode::Organization);
    isSetup_ = true;
}

// Lets go of the shared parts too, which live on only where someone else holds them. setup calls
// this first, so the attachment lists it appends to start empty.
void Provider::clear() {
    cheekColor_ = nullptr;
    currentSetting_ = {};
    body_ = arm_ = leg_ = nullptr;
    attaches_ = nullptr;
    for (AttachmentList* list : {&shortWeaponList_, &longWeaponList_, &spAttackList_, &accessoryList_, &armAttachList_,
                                 &legAttachList_, &vernierList_})
        list->clear();
    for (Materials* list :
         {&bodyMaterialList_, &armMaterialList_, &legMaterialList_, &allMaterialList_, &allSkinMaterialList_,
          &shortWeaponMaterialList_, &longWeaponMaterialList_, &accessoryMaterialList_, &spModelMaterialList_})
        list->clear();
    for (Renderers* list :
         {&allRendererList_, &bodyRendererList_, &armRendererList_, &legRendererList_, &spModelRendererList_})
        list->clear();
    materialShaderInfo_.clear();
}

// Adds one controller for each part; a second call without emptying the lists would give each part
// two.
void Provider::setupBattle() {
    const auto options = [](auto& list, const AttachmentList& parts, OptionPartsSyncAnimController::Category category) {
        for (const auto& part : parts) list.push_back(std::make_unique<OptionPartsSyncAnimController>(*part, category));
    };
    using Weapon = WeaponPartsSyncAnimController::Category;
    using Option = OptionPartsSyncAnimController::Category;
    for (const auto& part : shortWeaponList_)
        shortWep_.push_back(std::make_unique<ShortWeaponPartsSyncAnimController>(*part, Weapon::Short));
    for (const auto& part : longWeaponList_)
        longWep_.push_back(std::make_unique<LongWeaponPartsSyncAnimController>(*part, Weapon::Long));
    options(armOpt_, armAttachList_, Option::Arm);
    options(legOpt_, legAttachList_, Option::Leg);
    options(vernierOpt_, vernierList_, Option::Vernier);
}

void Provider::setEnableAllAccessoryAnim(bool flag) {
    for (const auto& accessory : accessoryList_)
        for (engine::Animator* animator : accessory->getAnimes())
            if (animator) animator->setEnabled(flag);
}

// --- materials and renderers

template <class List>
static void append(List& to, const List& more) {
    // The two must be different lists, as a vector can't insert a range of itself. Duplicates are
    // kept.
    to.insert(to.end(), more.begin(), more.end());
}

template <class List>
static void appendNew(List& to, const List& more) {
    // The search covers entries just added as well, so duplicates within the second list drop out
    // too. The order stays.
    for (const auto& each : more)
        if (std::ranges::find(to, each) == to.end()) to.push_back(each);
}

// Her hair from home, which a fighter has for eyes that come near (`CloseUpHead`): it isn't among what her arms and
// legs are bound to.
static Provider::Renderers homeHair(const BlendingParts* body) {
    // Case counts for the ending but not for the hair: "Mesh_Hair_hom" is taken, "mesh_hair_HOM"
    // isn't. Without a body the list is empty.
    Provider::Renderers hair;
    if (const auto* meshes = body ? body->SkinMesh() : nullptr)
        for (const auto& skin : meshes->Skins())
            if (skin && skin->name().ends_with("_hom") && base::toLower(skin->name()).find("hair") != std::string::npos)
                hair.emplace_back(skin->Skin());
    return hair;
}

void Provider::collectMaterials() {
    allSkinMaterialList_.clear();
    allMaterialList_.clear();
    materialShaderInfo_.clear();
    const auto know = [this](auto&& info) { materialShaderInfo_.merge(info); }; // the first name counts
    const auto take = [&](const std::shared_ptr<BlendingParts>& part, Materials& list) {
        // Emptied before the check, so a missing part leaves nothing behind from an earlier
        // collection.
        list.clear();
        if (!part || !part->SkinMesh()) return;
        list = Extension::getMaterialList(*part->SkinMesh());
        know(Extension::getMaterialShaderInfo(*part->SkinMesh()));
    };
    take(body_, bodyMaterialList_);
    take(leg_, legMaterialList_);
    take(arm_, armMaterialList_);
    const auto collect = [&](const AttachmentList& parts, Materials& list) {
        if (parts.empty()) return;
        list.clear();
        for (const auto& part : parts)
            if (part->Mesh()) {
                append(list, part->AllMaterial());
                know(part->Mesh()->getMaterialShaderInfo());
            }
    };
    collect(shortWeaponList_, shortWeaponMaterialList_);
    collect(longWeaponList_, longWeaponMaterialList_);
    collect(accessoryList_, accessoryMaterialList_);
    for (const Materials* list : {&bodyMaterialList_, &legMaterialList_, &armMaterialList_})
        append(allSkinMaterialList_, *list);
    for (const Materials* list :
         {&allSkinMaterialList_, &shortWeaponMaterialList_, &longWeaponMaterialList_, &accessoryMaterialList_})
        append(allMaterialList_, *list);
    for (const auto& part : legAttachList_) append(allMaterialList_, part->AllMaterial());
    for (const auto& part : armAttachList_) {
        if (part->Mesh()) know(part->Mesh()->getMaterialShaderInfo());
        append(allMaterialList_, part->AllMaterial());
    }
    for (const auto& model : spAttackList_) append(allMaterialList_, SPComboObject::getAllMaterial(*model));
    homeFaceMtl_.clear();
    if (const auto* meshes = body_ ? body_->SkinMesh() : nullptr) {
        // Face meshes join the common list, while skins of the home face go into homeFaceMtl_,
        // which eachMaterial doesn't walk through.
        for (engine::MeshRenderer* mesh : meshes->Meshes())
            if (mesh && mesh->name().find("face") != std::string::npos) append(allMaterialList_, mesh->materials());
        for (engine::SkinnedMeshRenderer* skin : meshes->OtherSkins())
            if (skin && skin->name().find("face") != std::string::npos && skin->name().find("hom") != std::string::npos)
                append(homeFaceMtl_, skin->materials());
    }
    // The hair's materials may already have come with the body; appendNew keeps them from being
    // listed twice.
    for (engine::Renderer* hair : homeHair(body_.get()))
        if (hair) appendNew(allMaterialList_, hair->materials());
    // Gives the queues one common value before setupHome numbers them; run after it, this would
    // undo that order.
    eachMaterial([](engine::Material& material) { material.setQueue(-1); });
}

// Attachments count with the arm or leg they belong to. take replaces a list, so add has to follow
// it, and both must be done before the lists are joined.
void Provider::collectRenderers() {
    const auto take = [](const std::shared_ptr<BlendingParts>& part, Renderers& list) {
        list = part && part->SkinMesh() ? Extension::getRendererList(*part->SkinMesh()) : Renderers();
    };
    const auto add = [](Renderers& list, const AttachmentList& parts) {
        for (const auto& part : parts)
            if (part->Mesh()) append(list, part->Mesh()->getAllRenderers());
    };
    take(body_, bodyRendererList_);
    take(arm_, armRendererList_);
    take(leg_, legRendererList_);
    add(armRendererList_, armAttachList_);
    add(legRendererList_, legAttachList_);
    allRendererList_ = bodyRendererList_;
    append(allRendererList_, armRendererList_);
    append(allRendererList_, legRendererList_);
    for (const AttachmentList* list : {&shortWeaponList_, &longWeaponList_, &accessoryList_})
        add(allRendererList_, *list);
    for (const auto& model : spAttackList_) append(allRendererList_, SPComboObject::getAllRenderer(*model));
    // Comes last because it is compared with the whole list, where the hair may already stand.
    appendNew(allRendererList_, homeHair(body_.get()));
}

// A part matches anywhere in the name, in any case, and the first row wins: "Mesh_Hair_Hom" gives
// 3010. "modify" counts only at the start and when no row matches. setupHome adds each material's
// place to this number, so the steps of 10 leave room for ten: an eleventh hair material would get
// 3020, where the face begins.
int Provider::getHomeQueueIndex(const std::string& nodeName) {
    const std::string name = base::toLower(nodeName);
    static constexpr std::pair<const char*, int> queues[] = {
        {"hair_hom", 3010}, {"face_hom", 3020}, {"skirt_hom", 3030}, {"body_hom", 3040}, {"alpha_hom", 3100}};
    for (const auto& [part, queue] : queues)
        if (name.find(part) != std::string::npos) return queue;
    return name.starts_with("modify") ? 3050 : 3000;
}

// At home what can be seen through is drawn in a fixed order. Materials whose names end in a digit go by that.
void Provider::setupHome() {
    for (engine::Renderer* renderer : allRendererList_) {
        if (!renderer) continue;
        const int base = getHomeQueueIndex(renderer->name());
        std::vector<std::pair<int, engine::Material*>> sorted;
        for (engine::Material* material : renderer->materials()) {
            if (!material) continue;
            std::string name = engine::Renderer::nameOfOriginal(*material);
            while (name.ends_with(' ')) name.pop_back();
            const int place = int(sorted.size());
            // The key is the last character followed by the place in two digits. "m2", "m1" and
            // "lace" give 200, 101 and, as "e02" is no number, the plain place 2. Sorted, that is
            // lace, m1, m2, and on a body_hom renderer they get 3040, 3041 and 3042.
            const std::string key = name.empty() ? "" : base::format("{0}{1:D2}", name.substr(name.size() - 1), place);
            sorted.emplace_back(base::tryParse<int>(key).value_or(place), material);
        }
        std::stable_sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
        // A material shared by several renderers keeps the queue from the last of them.
        for (size_t i = 0; i < sorted.size(); ++i) sorted[i].second->setQueue(base + int(i));
    }
    if (!engine::gpu::deviceName().starts_with("PowerVR")) return;
    eachMaterial([](engine::Material& material) {
        // Compares only the start of the name, so the shader that setupNobiParam puts in counts as
        // well. shader() needs no check here, since eachMaterial passes over materials without
        // one.
        if (!material.shader()->name().starts_with("Mirel/Mirel_Toon_Line_01") ||
            !material.hasProperty("_OffsetFactor"))
            return;
        material.setNumber("_OffsetFactor", -0.1f);
        material.setNumber("_OffsetUnit", -1);
    });
}

// Walks through allMaterialList_, so collectMaterials must have run before. A material listed
// twice is visited twice, so an action has to bear repeating.
void Provider::eachMaterial(auto&& action) const {
    for (engine::Material* material : allMaterialList_)
        if (material && material->shader()) action(*material);
}

}
