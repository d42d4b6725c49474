// Puts a figure together from what was loaded, in one call or over frames.
#include "avatar/AccessoryDataCluster.h"
#include "avatar/AttachmentParts.h"
#include "avatar/AvatarAnimation.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/BlendingParts.h"
#include "avatar/CustomPartsBody.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/RelocatedSkinMeshTemplateExtension.h"
#include "avatar/TemplateSkinMeshs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "gfx/bodies/SpringManagerList.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"

namespace Common::Avatar {

using engine::Object, engine::Transform;
using Container = AvatarBuilder::AvatarBuildContainer;

void Container::build() {
    // Taken out of the container first, so it builds at most once; another call finds null and
    // does nothing.
    const auto loaded = std::exchange(loaded_, nullptr);
    if (loaded && loaded->isCurrent()) loaded->builder->build(*loaded, setting_);
}

AvatarBuilder::Done Container::buildAsync() {
    const auto loaded = std::exchange(loaded_, nullptr);
    if (!loaded || !loaded->isCurrent()) return engine::unit();
    // The routine holds `loaded` and its own copy of the setting, so it doesn't depend on the
    // container while it runs. `buildProcess` takes both by value, because its frame outlives this
    // call.
    return Done::fromRoutine([loaded, setting = setting_](auto observer, engine::CancelFlag cancel) {
               return buildProcess(std::move(observer), std::move(cancel), loaded, setting);
           })
        .bindTo(*loaded->builder->avatarRoot_);
}

// --- the steps of both forms

static bool isCustom(const std::shared_ptr<AttachmentParts>& part) { return part->Category() == "customParts"; }

// Joints of the body by name. What hangs there already may repeat one.
static std::unordered_map<std::string, Transform*> jointsOf(const BlendingParts& body) {
    // The first node visited under a name wins. The map is made anew for each part, as each one
    // that is hung adds nodes to the body.
    std::unordered_map<std::string, Transform*> joints;
    body.Template()->visit(false, [&](Object& node) {
        joints.emplace(node.name(), node.transform());
        return false;
    });
    return joints;
}

BlendingParts& AvatarBuilder::body() const {
    // Throws instead of returning null, so the steps can use the body and its `Avatar()` without a
    // check.
    BlendingParts* body = part(int(BlendingParts::CategoryName::Body));
    if (!body || !body->Avatar()) throw Diagnostics::SystemError("the character has no body");
    return *body;
}

void AvatarBuilder::setupAvatarParts(const Parts& parts) {
    // The body from the last build is restored before parts are exchanged, even if it stays on
    // itself.
    if (const BlendingParts* old = part(int(BlendingParts::CategoryName::Body)); old && old->Avatar())
        old->Avatar()->restore();
    for (const auto& loaded : parts) {
        // A new part takes the place of the old one in its category, which is given back to the
        // cache and disposed of. Categories that `parts` doesn't mention keep what they have. The
        // set gets a copy, not the loaded part.
        const int category = int(loaded->Category());
        if (const auto* old = avatarPartsSet_.find(category)) {
            Singleton<AvatarAssetsCache>::Instance()->release((*old)->Id);
            (*old)->Dispose();
        }
        avatarPartsSet_.set(category, std::make_shared<BlendingParts>(*loaded));
    }
    for (const auto& [category, part] : avatarPartsSet_)
        part->Template()->transform()->setParent(avatarRoot_->transform(), false);
}

// Face and hair become part of the body.
void AvatarBuilder::setCustomPart(const std::shared_ptr<AttachmentParts>& loaded, const AvatarSetting& setting) {
    // Comes before the copy is made, so a face that is refused changes nothing on the figure.
    checkFaceParts(*loaded, setting);
    const auto joints = jointsOf(body());
    std::shared_ptr<AttachmentParts> part;
    // A part that is there from an earlier build is used again and not copied a second time.
    if (const auto* known = customPartsSet_.find(loaded->Id)) part = *known;
    if (!part) {
        part = std::make_shared<AttachmentParts>(*loaded, avatarRoot_->transform());
        customPartsSet_.set(loaded->Id, part);
    }
    // The old root bones are cleared first. Skins listed in a `CustomPartsBody` whose joint is
    // found get the body's joint below.
    if (const auto* meshes = part->Template()->get<Core::Mesh::RelocatedSkinMeshTemplate>())
        for (const auto& skin : meshes->Skins())
            if (skin && skin->Skin()) skin->Skin()->setRootBone(nullptr);
    for (Transform* child : part->ChildrenTemplate()) {
        const auto joint = child ? joints.find(child->name()) : joints.end();
        if (joint == joints.end()) continue;
        if (const auto* own = child->get<CustomPartsBody>())
            for (engine::SkinnedMeshRenderer* skin : own->skinMeshes_)
                if (skin) skin->setRootBone(joint->second);
        // What lies below the child moves to the joint, while the child itself stays in the part.
        // The list is copied because `setParent` changes the child's own.
        const std::vector<Transform*> below = child->children();
        for (size_t i = below.size(); i-- > 0;) below[i]->setParent(joint->second, false);
    }
}

void AvatarBuilder::checkFaceParts(const AttachmentParts& part, const AvatarSetting& setting) const {
    // Only battle faces are counted: with the home face set, or a template whose name doesn't
    // begin with "fce", there is nothing to check.
    if (setting.isHomeMesh(AvatarSetting::IsFaceHome) || !part.Template()->name().starts_with("fce")) return;
    int faces = 0, moving = 0;
    part.Template()->visit(true, [&](Object& node) {
        if (!node.name().ends_with("_btl")) return false;
        ++faces;
        // Adds 1 where the node has a skinned renderer. Four nodes that end in "_btl" pass and a
        // fifth is an error; of the renderers one passes and a second is an error.
        moving += node.get<engine::SkinnedMeshRenderer>() != nullptr;
        return false;
    });
    const std::string name = part.Template()->name();
    if (faces > 4) Diagnostics::Error::stop("バトル用FaceMeshの数は4つまでです : " + name);
    if (moving > 1) Diagnostics::Error::stop("バトル用FaceMeshでブレンドシェイプをして良いのは1つまでです : " + name);
}

void AvatarBuilder::bindRoots() {
    for (auto category : {BlendingParts::CategoryName::Arm, BlendingParts::CategoryName::Leg})
        if (BlendingParts* gear = part(int(category))) gear->setRootBone(body().Template());
}

bool AvatarBuilder::checkShaderOverrideFlag(const AttachmentList& parts) const {
    const auto table = Singleton<AvatarattachmentTableAccessor>::Instance();
    for (const auto& part : parts) {
        if (!table->containsKey(part->TableId()))
            throw Diagnostics::SystemError("テーブルに指定されていないアタッチパーツです : " + part->TableId());
        // One marked part decides for the whole figure. Both forms pass the full list, with face
        // and hair.
        if (table->getShaderChangeFlag(part->TableId())) return true;
    }
    return false;
}

std::vector<std::pair<int, engine::Ref<Core::Mesh::RelocatedSkinMeshTemplate>>> AvatarBuilder::meshList() const {
    std::vector<std::pair<int, engine::Ref<Core::Mesh::RelocatedSkinMeshTemplate>>> meshes;
    // Nothing is filtered: a part without a mesh goes in with a null reference beside its
    // priority.
    for (const auto& [category, part] : avatarPartsSet_) meshes.emplace_back(part->Priority(), part->SkinMesh());
    return meshes;
}

// What she has on already is counted twice now; what she takes off goes.
void AvatarBuilder::dropAttachments(const AttachmentList& wanted) {
    // With A and B on and B and C wanted, A is disposed of, B stays and gives back its second
    // count, and C is left for `setAttachment`. This has to run before the new parts are hung:
    // afterwards C would be found here too and lose the one count that it has.
    attachPartsSet_->eraseIf([&](const auto& entry) {
        const auto& [name, part] = entry;
        if (std::any_of(wanted.begin(), wanted.end(), [&](const auto& other) { return other->Id == name; })) {
            Singleton<AvatarAssetsCache>::Instance()->release(name);
            return false;
        }
        part->Dispose();
        return true;
    });
}

void AvatarBuilder::setAttachment(const std::shared_ptr<AttachmentParts>& loaded) {
    const auto joints = jointsOf(body());
    Transform* root = body().Template()->transform();
    std::shared_ptr<AttachmentParts> part;
    // A part that she wore before keeps its copy and is just hung again.
    if (const auto* known = attachPartsSet_->find(loaded->Id)) part = *known;
    if (!part) {
        part = std::make_shared<AttachmentParts>(*loaded, root);
        attachPartsSet_->set(loaded->Id, part);
    }
    for (Transform* child : part->ChildrenTemplate()) {
        const auto joint = child ? joints.find(child->name()) : joints.end();
        // A child without a joint of its name stays below the template, which the copy's
        // constructor has switched off.
        if (joint == joints.end()) continue;
        child->setParent(joint->second, false);
        // Position and rotation are cleared, so the child sits exactly on the joint. Its own scale
        // is kept.
        child->setLocal({}, {}, child->localScale());
    }
    // A new copy is under `root` already. This is for one kept from an earlier build, whose body
    // may have been replaced since.
    part->Template()->transform()->setParent(root, false);
    if (part->Category() != "spSkill") return;
    // The model of a special attack stays hidden, and the provider is told of it.
    part->setActive(false);
    avatarProvider_->setupSp(part);
}

void AvatarBuilder::dress(const Loaded& loaded, const AvatarSetting& setting) {
    // Both forms come here after the last `setAttachment`, so the set is complete when the avatar
    // gets it and when the accessories are gone through below.
    body().Avatar()->AttachParts = attachPartsSet_;
    if (auto* springs = body().Avatar()->get<SimpleSpring::SpringManagerList>()) springs->setupManagers();
    if (setting.EnableShadow() && loaded.shadowTemplate) {
        // The shadow hangs on the body's template, and the provider is given it.
        Object* shadow = engine::instantiate(loaded.shadowTemplate.get(), body().Template()->transform());
        avatarProvider_->setShadow(shadow);
    }
    for (const auto& [name, part] : *attachPartsSet_)
        if (part->Category() == "accessory")
            if (auto* cluster = part->Template()->get<AccessoryDataCluster>()) cluster->setMode(setting);
}

// Gear and jets are the same for all girls. What is marked in them takes the colour that her body has under its name.
static void colourGear(const BlendingParts& body, const auto& parts, const auto& attachments) {
    std::unordered_map<std::string, engine::Colour> hers;
    // If the body has several materials of one name, the first one's colour counts.
    for (engine::Material* material : body.SkinMesh()->AllMaterials())
        if (material) hers.emplace(engine::Renderer::nameOfOriginal(*material), material->colour());
    const auto colour = [&](const std::vector<engine::Ref<engine::Material>>& materials) {
        for (engine::Material* material : materials)
            if (material && material->number("_Hers") > 0)
                if (const auto own = hers.find(engine::Renderer::nameOfOriginal(*material)); own != hers.end())
                    material->setColour(own->second);
    };
    for (const auto& [category, part] : parts)
        if (part->SkinMesh() && part.get() != &body)
            for (engine::Renderer* renderer : RelocatedSkinMeshTemplateExtension::getRendererList(*part->SkinMesh()))
                if (renderer) colour(renderer->materials());
    for (const auto& [name, part] : attachments) colour(part->AllMaterial());
}

void AvatarBuilder::handOver(const AvatarSetting& setting) {
    colourGear(body(), avatarPartsSet_, *attachPartsSet_);
    // Special attacks and verniers keep the shaders that they were made with, and parts without a
    // `TemplateSkinMeshs` have none to set.
    for (const auto& [name, part] : *attachPartsSet_)
        if (part->Mesh() && part->Category() != "spSkill" && part->Category() != "vernier")
            part->Mesh()->setShaderAll(setting.ShaderPrefix());
    avatarProvider_->setup(avatarPartsSet_, attachPartsSet_, setting);
    body().Avatar()->AnimMng = animMng_;
}

// Both forms call this last, when all parts hang in their places.
void AvatarBuilder::giveSkeleton(const AvatarSetting& setting, const Object* humanoid) {
    engine::Animator* animator = avatarProvider_->BodyAnimator();
    if (setting.IsHumanoid()) {
        avatarProvider_->setAvatarAlpha(0); // her owner fades her in
        // If there is no template, or no animator on it, the skeleton stays as it is. The figure
        // still begins at alpha 0.
        const auto* bones = humanoid ? humanoid->get<engine::Animator>() : nullptr;
        if (bones) animator->setSkeleton(bones->skeleton());
    } else {
        // Built from the provider's object as it stands now, so parts that are to count in it must
        // be there before.
        genericAvatar_ = Core::Mesh::SkinMeshUtility::createGenericAvatar(avatarProvider_->object());
        animator->setSkeleton(genericAvatar_);
    }
}

// --- in one call

void AvatarBuilder::build(Loaded& loaded, const AvatarSetting& setting) {
    // Takes the same steps in the same order as `assemble`, without pauses or checks in between,
    // so a step added to one belongs in the other too. An exception goes straight to the caller.
    const AttachmentList& all = loaded.attachmentParts;
    setupAvatarParts(loaded.blendingParts);
    // Face and hair come before the clips and the setup of meshes, because they move nodes into
    // the body's own tree.
    for (const auto& part : all)
        if (isCustom(part)) setCustomPart(part, setting);
    MirelAvatar& avatar = *body().Avatar();
    // Without a cache `setupOverride` does nothing, and the body keeps the controller that it has.
    animMng_->setupOverride(avatar.Anim(), loaded.controller, loaded.animationClips,
                            Singleton<AvatarAssetsCache>::InstanceOrNull());
    loaded.clips.clear(); // they are hers now
    const bool overrideShaderFlag = checkShaderOverrideFlag(all);
    bindRoots();
    // What the avatar collected earlier lacks the nodes that face and hair have brought, so it
    // collects again before `setup`. Without such parts the step falls away.
    if (std::any_of(all.begin(), all.end(), isCustom)) {
        avatar.reCollect();
        avatar.reCollectDisableBone();
        avatar.RelocatedTemplate()->reRelocatedSkeltonObj();
    }
    avatar.setup(setting, meshList(), overrideShaderFlag);
    setSpringManagerActive(setting.EnablePhisycs());
    AttachmentList hung;
    // Face and hair have their place in `customPartsSet_` already and mustn't be hung a second
    // time as attachments.
    std::copy_if(all.begin(), all.end(), std::back_inserter(hung), [](const auto& part) { return !isCustom(part); });
    dropAttachments(hung);
    for (const auto& part : hung) setAttachment(part);
    dress(loaded, setting);
    handOver(setting);
    giveSkeleton(setting, loaded.humanoidAvatarTemplate);
}

// --- over frames

engine::Routine AvatarBuilder::buildProcess(engine::Observer<engine::Unit> observer, engine::CancelFlag cancel,
                                            std::shared_ptr<Loaded> loaded, AvatarSetting setting) {
    // The error is kept until it is known whether anybody still waits for this build; one from a
    // build that was cancelled or overtaken is dropped.
    std::exception_ptr error;
    try {
        co_await assemble(loaded, setting, cancel);
    } catch (...) {
        error = std::current_exception();
    }
    // There are four ways out: cancelled, it tells the observer nothing; overtaken by another
    // load, it completes without a value; built, it yields one value; failed, it clears the
    // builder and passes the error on.
    if (cancel) co_return;
    if (!loaded->isCurrent()) co_return observer.complete();
    if (!error) co_return observer.yield({});
    // Reached by a current build alone, so an overtaken one can't release what a newer load has
    // put on. She is made visible again because `assemble` hid her.
    loaded->builder->release();
    loaded->builder->setVisible(true, false, true);
    observer.fail(error);
}

// Until it is over, or the body that it works on has gone.
static engine::Routine finish(engine::StreamRun<engine::Unit> step, engine::Ref<MirelAvatar> body) {
    // Also looks at the body, so that the wait ends even if the step is never done because the
    // body was destroyed.
    co_await engine::until([&] { return step.isDone() || !body; });
    // Goes up through `assemble` to the catch in `buildProcess`.
    if (step.error()) std::rethrow_exception(step.error());
}

// Ends early where nobody wants her any more.
engine::Routine AvatarBuilder::assemble(std::shared_ptr<Loaded> loaded, AvatarSetting setting,
                                        engine::CancelFlag cancel) {
    AvatarBuilder& self = *loaded->builder;
    const AttachmentList all = loaded->attachmentParts;
    // To be asked after each wait: during any frame the caller may cancel, the root may be
    // destroyed or a newer load may begin. Going on without asking would put old parts on a new
    // figure.
    const auto isOver = [&] { return cancel || !self.avatarRoot_ || !loaded->isCurrent(); };
    self.setVisible(true, false, true);
    // Hidden until the parts are in place, so that no half-built stage shows in the frames
    // between.
    self.setVisible(false, false, true);
    self.setupAvatarParts(loaded->blendingParts);
    for (const auto& part : all) {
        if (!isCustom(part)) continue;
        // One frame for each face or hair part, which spreads the cost of copying.
        co_await engine::nextFrame();
        if (isOver()) co_return;
        self.setCustomPart(part, setting);
    }
    co_await engine::nextFrame();
    if (isOver()) co_return;
    // Held as a reference that can turn null, which is what `finish` watches.
    const engine::Ref<MirelAvatar> avatar = self.body().Avatar();
    // The clips are taken over within this call, before the pool starts, so `loaded->clips` can be
    // cleared without waiting for the result.
    const auto clips = self.animMng_->setupOverrideAsync(avatar->Anim(), loaded->controller, loaded->animationClips,
                                                         Singleton<AvatarAssetsCache>::InstanceOrNull());
    loaded->clips.clear();
    co_await finish(clips.run(), avatar);
    if (isOver()) co_return;
    const bool overrideShaderFlag = self.checkShaderOverrideFlag(all);
    self.bindRoots();
    if (std::any_of(all.begin(), all.end(), isCustom)) {
        avatar->reCollect();
        // The slow form of the step in `build`. The skeleton is relocated after it has ended, as
        // there.
        co_await finish(avatar->reCollectDisableBoneAsync().run(), avatar);
        if (isOver()) co_return;
        avatar->RelocatedTemplate()->reRelocatedSkeltonObj();
    }
    co_await finish(avatar->setupAsync(setting, self.meshList(), overrideShaderFlag).run(), avatar);
    if (isOver()) co_return;
    self.setSpringManagerActive(setting.EnablePhisycs());
    // From here on it is as in `build`, but with a frame before each attachment. If it ends early,
    // those hung so far stay in `attachPartsSet_`, and the next build starts from them.
    AttachmentList hung;
    std::copy_if(all.begin(), all.end(), std::back_inserter(hung), [](const auto& part) { return !isCustom(part); });
    self.dropAttachments(hung);
    for (const auto& part : hung) {
        co_await engine::nextFrame();
        if (isOver()) co_return;
        self.setAttachment(part);
    }
    self.dress(*loaded, setting);
    co_await engine::nextFrame();
    if (isOver()) co_return;
    self.handOver(setting);
    co_await engine::nextFrame();
    if (isOver()) co_return;
    // No frame passes between this and `giveSkeleton`, which sets a humanoid's alpha to 0, so she
    // doesn't flash up before her owner fades her in.
    self.setVisible(true, false, true);
    self.giveSkeleton(setting, loaded->humanoidAvatarTemplate);
}

void AvatarBuilder::setTextureMipMapSetting(const Parts& parts, const AttachmentList& attachments, float bias) {
    // The bias is written to the texture itself, so whatever else uses that texture gets it too.
    // Just main textures are set; materials that are null or have none are skipped.
    const auto set = [bias](const std::vector<engine::Ref<engine::Material>>& materials) {
        for (engine::Material* material : materials)
            if (engine::Texture* texture = material ? material->mainTexture() : nullptr) texture->levelBias = bias;
    };
    for (const auto& part : parts)
        if (part->SkinMesh()) set(RelocatedSkinMeshTemplateExtension::getMaterialList(*part->SkinMesh()));
    // Needs no check for a mesh, because `AllMaterial` returns an empty list where there is none.
    for (const auto& part : attachments) set(part->AllMaterial());
}

}
