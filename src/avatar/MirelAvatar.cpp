/*
 * Assembles a character from a skeleton and a list of mesh parts, and switches her between home
 * and battle looks. loaded indexes the nodes by name and sorts those with a mode's suffix into
 * lists. setup or setupAsync then binds the parts, shows one variant of body, face and hair by
 * those lists, filters parts of the same name, and prepares the face and lips. These steps share
 * the lists, setting_ and meshesList_, so collecting has to come before setup.
 */
#include "avatar/MirelAvatar.h"
#include "avatar/FaceAnimationManager.h"
#include "avatar/HomeMoveAnimationController.h"
#include "avatar/MirelAvatarLipSyncPlayer.h"
#include "avatar/RelocatedSkinMeshTemplateExtension.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/TransformHelper.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshBinder.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "tables/avatar/AvatarcollectnodelistTableAccessor.h"

COMPONENT(Common::Avatar::MirelAvatar)

namespace Common::Avatar {

using engine::Object, engine::Transform;

static constexpr const char* FaceRootPath =
    "center/Body_1_hip/Body_2_waist/Body_3_bust/Body_4_neck/Body_5_head/Face_root";

MirelAvatar::MirelAvatar() : btlFaceObs_(std::make_unique<BattleFaceObserver>()) {}
// Here the classes that the header only declares are complete, as the unique_ptr members need to
// delete them.
MirelAvatar::~MirelAvatar() = default;

void MirelAvatar::fields(engine::Fields& f) {
    f("weightHead_", weightHead_);
    f("weightBody_", weightBody_);
    f("weighteye_", weighteye_);
    f("weightClamp_", weightClamp_);
}
void MirelAvatar::loaded() {
    if (object()->isTemplate()) return; // what it refers to would stay for ever; each copy collects its own
    reCollect();
    reCollectDisableBone();
}
void MirelAvatar::destroyed() {
    if (lipSyncPlayer_) lipSyncPlayer_->clear();
    lipSyncPlayer_ = nullptr;
}

const std::map<std::string, std::string>& MirelAvatar::boneNames() {
    static const std::map<std::string, std::string> names = [] {
        std::map<std::string, std::string> all{{"Neck", "Body_4_neck"},          {"Head", "Body_5_head"},
                                               {"LeftEye", "Hair_side_L_1_hom"}, {"RightEye", "Hair_side_R_1_hom"},
                                               {"Hips", "Body_1_hip"},           {"Spine", "Body_2_waist"},
                                               {"Chest", "Body_3_bust"}};
        static constexpr const char* limbs[][2] = {{"Shoulder", "Arm_{}_1_shoulder"}, {"UpperArm", "Arm_{}_2_arm"},
                                                   {"LowerArm", "Arm_{}_3_forearm"},  {"Hand", "Arm_{}_4_hand"},
                                                   {"UpperLeg", "Leg_{}_1_thigh"},    {"LowerLeg", "Leg_{}_2_shin"},
                                                   {"Foot", "Leg_{}_3_foot"}};
        static constexpr const char* fingers[][4] = {{"Thumb", "A1", "A2_hom", "A3_hom"},
                                                     {"Index", "B1", "B2", "B3_hom"},
                                                     {"Middle", "C1_hom", "C2_hom", "C3_hom"},
                                                     {"Ring", "D1", "D2", "D3_hom"},
                                                     {"Little", "E1_hom", "E2_hom", "E3_hom"}};
        // Gives LeftHand the node Arm_L_4_hand and, with spaces in the bone's name, Left Index
        // Proximal the node Finger_L_B1.
        for (const std::string side : {"Left", "Right"}) {
            const std::string letter = side.substr(0, 1);
            for (const auto& [bone, node] : limbs) {
                std::string name = node;
                all[side + bone] = name.replace(name.find("{}"), 2, letter);
            }
            for (const auto& finger : fingers)
                for (int joint = 1; joint <= 3; ++joint)
                    all[side + " " + finger[0] +
                        (joint == 1   ? " Proximal"
                         : joint == 2 ? " Intermediate"
                                      : " Distal")] = "Finger_" + letter + "_" + finger[joint];
        }
        return all;
    }();
    return names;
}

// --- what she is made of

void MirelAvatar::reCollect() {
    binder_ = get<Core::Mesh::RelocatedSkinMeshBinder>();
    template_ = get<Template>();
    animator_ = get<engine::Animator>();
    rootScale_ = transform()->localScale();
    // Without that node the scale stays what it was.
    if (const Transform* face = transform()->find(FaceRootPath)) faceScale_ = face->localScale();
    nodeMap_.clear();
    Core::TransformHelper::iterateHierarchyBF(transform(), [this](Transform& node) {
        // Breadth first, and emplace keeps the first entry, so of nodes with the same name the one
        // nearest to the root is found. The root goes by a fixed name, whatever its object is
        // called.
        nodeMap_.emplace(&node == transform() ? "chr_root" : node.name(), &node);
    });
    // The list of the table's nodes is out of date too; the next getCollectNode makes it anew.
    isCollected_ = false;
}

Transform* MirelAvatar::getNode(const std::string& name) const {
    const auto node = nodeMap_.find(name);
    return node == nodeMap_.end() ? nullptr : node->second.get();
}

void MirelAvatar::collectNodes() const {
    // Set even when nothing is found, so the table is not searched again before the next
    // reCollect.
    isCollected_ = true;
    avatarCollectNode_.clear();
    const auto table = Singleton<AvatarcollectnodelistTableAccessor>::Instance();
    for (const std::string& name : table->Keys())
        if (Transform* node = table->getCollectFlag(name) ? getNode(name) : nullptr)
            avatarCollectNode_.emplace_back(node);
}
Transform* MirelAvatar::getCollectNode(const std::string& name) const {
    if (!isCollected_) collectNodes();
    for (Transform* node : avatarCollectNode_)
        if (node && node->name() == name) return node;
    return nullptr;
}

namespace {

// The order counts: variantOf adds 0 to 2 to a body's value, and the lists are chosen by the value
// less 1.
enum class Variant { None, BtlBody, BtlFace, BtlHair, HomeBody, HomeFace, HomeHair };

Variant variantOf(const std::string& name) {
    const bool isHome = name.ends_with("_hom");
    if (!isHome && !name.ends_with("_btl")) return Variant::None;
    // The face's prefix wins over "hair" in the name, and whatever is neither counts as body.
    // mesh_face_01_hom gives 1, and HomeBody + 1 is HomeFace; Hair_side_L_1_hom gives 2, HomeHair.
    const int kind = name.starts_with("mesh_face_") ? 1 : base::toLower(name).find("hair") != std::string::npos ? 2 : 0;
    return Variant(int(isHome ? Variant::HomeBody : Variant::BtlBody) + kind);
}

}

void MirelAvatar::reCollectDisableBone() {
    // What the observer holds came from the old lists.
    btlFaceObs_->clear();
    btl_ = home_ = {};
    object()->visit(false, [this](Object& node) {
        // HomeFace is 5, so 4 here: from 3 up it is home, and 4 % 3 = 1 is the face.
        const int variant = int(variantOf(node.name())) - 1;
        if (variant < 0) return false;
        Variants& all = variant < 3 ? btl_ : home_;
        (variant % 3 == 0 ? all.body : variant % 3 == 1 ? all.face : all.hair).emplace_back(&node);
        return false;
    });
}

// The names are sorted on another thread, the objects stay here.
MirelAvatar::Done MirelAvatar::reCollectDisableBoneAsync() {
    btlFaceObs_->clear();
    // Shared, since the stream's last step uses it after this method has returned; names[i]
    // belongs to the i-th node.
    auto nodes = std::make_shared<Objects>();
    std::vector<std::string> names;
    object()->visit(false, [&](Object& node) {
        nodes->emplace_back(&node);
        names.push_back(node.name());
        return false;
    });
    return engine::Stream<std::vector<Variant>>::onPool([names] {
               std::vector<Variant> variants;
               for (const std::string& name : names) variants.push_back(variantOf(name));
               return variants;
           })
        .bindTo(*this)
        .map([this, nodes](const std::vector<Variant>& variants) {
            // The old lists hold until the result is here; a setup in between would show and hide
            // by them.
            btl_ = home_ = {};
            // In the order of Variant, without None.
            Objects* lists[] = {&btl_.body, &btl_.face, &btl_.hair, &home_.body, &home_.face, &home_.hair};
            for (size_t i = 0; i < variants.size(); ++i)
                if (variants[i] != Variant::None) lists[int(variants[i]) - 1]->push_back((*nodes)[i]);
        });
}

// --- set up

void MirelAvatar::begin(const AvatarSetting& setting, Meshes meshesList) {
    // setModelModeCore takes an empty meshesList_ as the sign that nothing is set up, so an empty
    // list can't be accepted here.
    if (meshesList.empty()) throw Diagnostics::SystemError("メッシュリストがnull");
    setting_ = setting;
    meshesList_ = std::move(meshesList);
    auto parts = std::make_shared<Core::Mesh::RelocatedSkinMeshBinder::Parts>();
    for (const auto& [priority, part] : meshesList_)
        if (part)
            parts->set(part->name(), std::make_shared<Core::Mesh::RelocatedSkinMeshBinder::ExtensionPart>(
                                         Core::Mesh::RelocatedSkinMeshBinder::ExtensionPart{part}));
    // Binder and template come from reCollect and must both be there.
    binder_->reconfigure(template_->object(), parts);
    // Takes the weapons' scales as they are at this moment, so no battle motion may have changed
    // them yet.
    resetter_ = std::make_unique<AvatarWriteDefaultResetter>(object(), setting_);
}

void MirelAvatar::setup(const AvatarSetting& setting, Meshes meshesList, bool overrideShaderFlag) {
    begin(setting, std::move(meshesList));
    setModelMode(setting_, overrideShaderFlag);
    resetFace();
    if (setting_.isHomeMesh(AvatarSetting::IsFaceHome)) setupLips();
}

MirelAvatar::Done MirelAvatar::setupAsync(const AvatarSetting& setting, Meshes meshesList, bool overrideShaderFlag) {
    // begin runs within this call, so its exception has to be turned into the stream's error; the
    // rest belongs to the deferred part.
    try {
        begin(setting, std::move(meshesList));
    } catch (const std::exception&) {
        return Done::error(std::current_exception());
    }
    return Done::defer([this, overrideShaderFlag] {
               return setModelModeAsync(setting_, overrideShaderFlag).map([this](const engine::Unit&) {
                   resetFace();
                   if (setting_.isHomeMesh(AvatarSetting::IsFaceHome)) setupLips();
               });
           })
        .bindTo(*this);
}

void MirelAvatar::resetFace() {
    if (faceMng_) faceMng_->clear();
    setBlendShapeTarget();
}
void MirelAvatar::setupLips() {
    // Returns before touching the player, so an earlier one stays.
    if (!face_) return Diagnostics::Error::stop("face is null");
    if (lipSyncPlayer_) lipSyncPlayer_->clear();
    lipSyncPlayer_ = std::make_unique<MirelAvatarLipSyncPlayer>();
    lipSyncPlayer_->setup(face_);
}

void MirelAvatar::hide(const Objects& objects) const {
    for (Object* object : objects) {
        if (!object) continue;
        // Takes both the setting and the static flag. The shared mesh itself is destroyed, so
        // turning the object on again doesn't bring it back.
        if (setting_.IsDisableMeshUnload() && IsUnloadBattleModeDisableObjectMeshData) {
            if (const auto* filter = object->get<engine::MeshFilter>(); filter && filter->sharedMesh())
                engine::destroy(filter->sharedMesh());
            if (const auto* skin = object->get<engine::SkinnedMeshRenderer>(); skin && skin->sharedMesh())
                engine::destroy(skin->sharedMesh());
        }
        object->setActive(false);
    }
}
void MirelAvatar::show(const Objects& home, const Objects& battle, bool isHome) const {
    // Unused home objects go through hide and may lose their meshes; battle ones are merely turned
    // off further down and keep theirs for a later change of mode.
    if (!isHome) hide(home);
    for (Object* object : isHome ? home : battle)
        if (object) object->setActive(true);
    if (isHome)
        for (Object* object : battle)
            if (object) object->setActive(false);
}

void MirelAvatar::setModelModeCore(bool overrideShaderFlag) {
    if (meshesList_.empty()) throw Diagnostics::SystemError("setupMirelAvatarを呼び出す前にモデルモードは変更できない");
    // An earlier call may have turned some off, and setSharedPartsfilltering regards active ones
    // alone, so the choice starts with the parts' skins turned on.
    for (const auto& [priority, part] : meshesList_)
        if (part)
            for (const auto& skin : part->Skins())
                if (skin) skin->object()->setActive(true);
    // Stays empty until deoptimize or deoptimizeAsync delivers the renderers.
    skinList_.clear();
    show(home_.body, btl_.body, setting_.isHomeMesh(AvatarSetting::IsBodyHome));
    if (setting_.isHomeMesh(AvatarSetting::IsFaceHome)) {
        // The renderer goes off as well as the object, which show turns off below, so activating
        // the object alone doesn't bring the battle face back.
        for (Object* face : btl_.face)
            if (auto* renderer = face ? face->get<engine::Renderer>() : nullptr) renderer->setEnabled(false);
    } else {
        for (Object* face : btl_.face)
            if (face) btlFaceObs_->addFaceObject(face);
    }
    show(home_.face, btl_.face, setting_.isHomeMesh(AvatarSetting::IsFaceHome));
    show(home_.hair, btl_.hair, setting_.isHomeMesh(AvatarSetting::IsHairHome));
    // Comes after the variants are chosen: a mesh that the mode has turned off must not displace
    // one that shows.
    setSharedPartsfilltering(meshesList_);
    // Disabled templates are left out and get no shader here.
    for (const auto& [name, part] : *binder_->ExtensionParts())
        if (part->partTemplate && part->partTemplate->isEnabled())
            RelocatedSkinMeshTemplateExtension::setShader(*part->partTemplate, setting_.ShaderPrefix(),
                                                          overrideShaderFlag);
    // Made anew with each change of mode, with a top speed that fits her present scale.
    moveCtrl_ = std::make_unique<HomeMoveAnimationController>(*this);
}

void MirelAvatar::setModelMode(const AvatarSetting&, bool overrideShaderFlag) {
    setModelModeCore(overrideShaderFlag);
    skinList_ = binder_->deoptimize();
}
MirelAvatar::Done MirelAvatar::setModelModeAsync(const AvatarSetting&, bool overrideShaderFlag) {
    setModelModeCore(overrideShaderFlag);
    // The variants and shaders have changed by now; only the list of renderers waits for the
    // stream.
    return binder_->deoptimizeAsync().map([this](const Skins& skins) { skinList_ = skins; }).bindTo(*this);
}

// Gear takes the place of what the body has under the same name.
void MirelAvatar::setSharedPartsfilltering(const Meshes& meshes) {
    // Skins of one name from parts with priorities 5 and 10 form a group; the one of 5 stays and
    // the other is turned off.
    std::map<std::string, std::vector<std::pair<int, Object*>>> groups;
    for (const auto& [priority, part] : meshes)
        if (part)
            for (const auto& skin : part->Skins())
                if (skin && skin->object()->isActive()) groups[skin->name()].emplace_back(priority, skin->object());
    for (auto& [name, group] : groups) {
        // Stable, so that of equal priorities the one earlier in the list stays.
        std::stable_sort(group.begin(), group.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
        for (size_t i = 1; i < group.size(); ++i) group[i].second->setActive(false);
    }
}

void MirelAvatar::restore() {
    if (binder_) binder_->resotre();
}

void MirelAvatar::resetAnimator() {
    if (animator_) {
        Anim::AnimatorExtension::stop(*animator_);
        animator_->setController(nullptr);
        // At once rather than later, because another animator is added to the same object right
        // after.
        engine::destroyNow(animator_);
    }
    animator_ = object()->add<engine::Animator>();
}

}
