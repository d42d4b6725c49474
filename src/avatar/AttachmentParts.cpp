/*
 * Wraps a loaded model and makes the copies of it that figures wear. The copying constructor
 * instantiates the template, lists its children and collects their animators; others then move
 * those children to joints of a body. From then on the children are reached through the list and
 * not through the template, which is why showing, detaching and destroying go through
 * `childrenTemplate_`. Calls that play something pass through `eachAnimator`.
 */
#include "avatar/AttachmentParts.h"
#include "avatar/LiveCameraUIObject.h"
#include "avatar/TemplateSkinMeshs.h"
#include "base/Convert.h"
#include "core/Singleton.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/Transform.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"

namespace Common::Avatar {

using engine::Transform;

// Takes the object as it is, without a copy; it must not be null. The id up to the first slash is
// the key for the table: "abc/def" gives "abc", and an id without a slash is used whole.
AttachmentParts::AttachmentParts(const std::string& keyName, std::string templateName, engine::Object* loaded)
    : DisposableAssetBase(keyName),
      tableId_(keyName.substr(0, keyName.find('/'))),
      templateName_(std::move(templateName)),
      template_(loaded),
      mesh_(loaded->get<TemplateSkinMeshs>()) {
    const auto table = Singleton<AvatarattachmentTableAccessor>::Instance();
    name_ = table->getName(tableId_);
    category_ = table->getCategoryType(tableId_);
    setChildren();
    // Type 1 picks the states numbered in the nineties. The last name in each list is `close`, so
    // start, open and end get 92 to 94 and close gets 91.
    const bool isUnique = base::toInteger<int>(table->getAnimationType(tableId_)) == 1;
    if (category_ == "armAttach")
        skillStates_ =
            isUnique ? SkillStates{true, "k92", "k93", "k94", "k91"} : SkillStates{false, "k02", "k03", "k04", "k01"};
    if (category_ == "legAttach")
        skillStates_ =
            isUnique ? SkillStates{true, "l92", "l93", "l94", "l91"} : SkillStates{false, "l02", "l03", "l04", "l01"};
}

// `template_` is declared before `mesh_`, so the mesh is looked up in the new instance and not in
// the original's.
AttachmentParts::AttachmentParts(const AttachmentParts& original, Transform* parent)
    : DisposableAssetBase(original.Id),
      tableId_(original.tableId_),
      name_(original.name_),
      templateName_(original.templateName_),
      category_(original.category_),
      isOriginalTemplate_(false),
      template_(engine::instantiate(original.template_.get(), parent)),
      mesh_(template_->get<TemplateSkinMeshs>()),
      skillStates_(original.skillStates_) {
    setChildren();
    setAnimatorsFromChildren();
    defaultRotation_ = template_->transform()->localRotation();
    defaultPosition_ = template_->transform()->localPosition();
    template_->setActive(false);
}

void AttachmentParts::Dispose() {
    anims_.clear();
    mesh_ = nullptr;
    // The loaded original destroys nothing here; a copy owns its instance.
    if (isOriginalTemplate_) return;
    // Children that hang on joints no longer go down with the template, so they are destroyed one
    // by one. Those still below it go with it.
    for (Transform* child : std::exchange(childrenTemplate_, {}))
        if (child && template_ && child->parent() != template_->transform()) engine::destroy(child->object());
    if (template_) engine::destroy(std::exchange(template_, nullptr));
}

const std::vector<engine::Ref<engine::Material>>& AttachmentParts::AllMaterial() const {
    // The result is a reference, so a part without meshes needs an empty list that outlives the
    // call.
    static const std::vector<engine::Ref<engine::Material>> none;
    return mesh_ ? mesh_->AllMaterial() : none;
}

void AttachmentParts::init() {
    // Returns to the place noted when the copy was made; the scale stays as it is now.
    template_->transform()->setLocal(defaultPosition_, defaultRotation_, template_->transform()->localScale());
}
void AttachmentParts::setChildren() {
    // Reads the template's present children. Called after they have moved to joints, it would lose
    // track of them, and `Dispose` with it.
    childrenTemplate_.clear();
    for (Transform* child : template_->transform()->children())
        if (!child->get<LiveCameraUIObject>()) childrenTemplate_.emplace_back(child);
}
void AttachmentParts::setAnimatorsFromChildren() {
    anims_.clear();
    for (Transform* child : childrenTemplate_)
        if (auto* animator = child->get<engine::Animator>()) anims_.emplace_back(animator);
}

// --- its animators

void AttachmentParts::eachAnimator(auto&& action) {
    for (engine::Animator* animator : anims_)
        if (animator) action(*animator);
}
void AttachmentParts::setAnimSpeed(float speed) {
    eachAnimator([&](engine::Animator& a) { a.speed = speed; });
}
void AttachmentParts::playAnim(engine::NameId state, int layer, float time) {
    eachAnimator([&](engine::Animator& a) { Anim::AnimatorExtension::playInFixedTime(a, state, layer, time); });
}
void AttachmentParts::playCrossFadeAnim(engine::NameId state, float transitionDuration, float fixedTime) {
    eachAnimator([&](engine::Animator& a) {
        Anim::AnimatorExtension::crossFadeInFixedTime(a, state, transitionDuration, 0, fixedTime);
    });
}
void AttachmentParts::setMoveBlendTreeParameter(float x, float y) {
    eachAnimator([&](engine::Animator& a) {
        a.setFloat("DirectionX", x);
        a.setFloat("DirectionY", y);
    });
}
void AttachmentParts::setTrigger(const std::string& name) {
    eachAnimator([&](engine::Animator& a) {
        // The animator is switched on before the trigger reaches it, and it stays on.
        a.setEnabled(true);
        a.setTrigger(name);
    });
}
void AttachmentParts::resetTrigger(const std::string& name) {
    eachAnimator([&](engine::Animator& a) {
        a.setEnabled(true);
        a.resetTrigger(name);
    });
}

void AttachmentParts::setActive(bool active) {
    for (Transform* child : childrenTemplate_)
        if (child) child->object()->setActive(active);
}
void AttachmentParts::resetParent() {
    // The list is kept, so `Dispose` still finds the children.
    for (Transform* child : childrenTemplate_)
        if (child) child->setParent(nullptr);
}

}
