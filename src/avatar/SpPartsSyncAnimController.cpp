/*
 * Sorts the marked children of a special attack's model into melee weapons, shot weapons and the
 * rest, and steers each group through a controller of its own. SPComboObject is the mark: its mode
 * and weapon flag decide the group, and it also lists the renderers and materials of its piece.
 * The groups are made once, in the constructor, and later calls only hand on to them.
 */
#include "avatar/SpPartsSyncAnimController.h"
#include "avatar/AttachmentParts.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Common::Avatar::SPComboObject)

namespace Common::Avatar {

void SPComboObject::fields(engine::Fields& f) {
    f("mode_", mode_);
    f("isWeapon_", isWeapon_);
    f("allRenderers_", allRenderers_);
}
// Renderers named in the fields take precedence; only an empty list is filled with those found
// below this object.
void SPComboObject::loaded() {
    if (allRenderers_.empty())
        for (engine::Renderer* renderer : object()->getAllInChildren<engine::Renderer>(true))
            allRenderers_.emplace_back(renderer);
}

const std::vector<engine::Ref<engine::Material>>& SPComboObject::AllMaterials() {
    // The exchange lets only the first call gather. Renderers added after it don't bring their
    // materials into the list.
    if (!std::exchange(isListed_, true))
        for (engine::Renderer* renderer : allRenderers_)
            if (renderer)
                for (const auto& material : renderer->materials()) allMaterials_.push_back(material);
    return allMaterials_;
}

template <class T>
static std::vector<T> ofAll(const AttachmentParts& parts, auto list) {
    // Children that are null or have no SPComboObject add nothing. The result is a copy, in the
    // order of the children.
    std::vector<T> all;
    for (engine::Transform* child : parts.ChildrenTemplate())
        if (auto* object = child ? child->get<SPComboObject>() : nullptr)
            for (const T& one : list(*object)) all.push_back(one);
    return all;
}
std::vector<engine::Ref<engine::Renderer>> SPComboObject::getAllRenderer(const AttachmentParts& spParts) {
    return ofAll<engine::Ref<engine::Renderer>>(spParts, [](SPComboObject& o) { return o.AllRenderers(); });
}
std::vector<engine::Ref<engine::Material>> SPComboObject::getAllMaterial(const AttachmentParts& spParts) {
    return ofAll<engine::Ref<engine::Material>>(spParts, [](SPComboObject& o) { return o.AllMaterials(); });
}

// Compares bits: All is 255, so it contains both Melee (1) and Shot (2), while Melee and Shot
// share none.
static bool has(SPComboObject::TargetMode mode, SPComboObject::TargetMode wanted) { return int(mode) & int(wanted); }

// `weapon`: of which combo; All: what is no weapon.
static PartsSyncAnimController::Targets targetsOf(const AttachmentParts& part, SPComboObject::TargetMode weapon) {
    // A weapon of mode Shot goes only to the Shot list, and one of mode All to both weapon lists.
    // For pieces that are no weapons the mode doesn't matter. Children without the mark are in no
    // list and so are never steered.
    PartsSyncAnimController::Targets targets;
    for (engine::Transform* child : part.ChildrenTemplate())
        if (const auto* object = child ? child->get<SPComboObject>() : nullptr)
            if (weapon == SPComboObject::TargetMode::All ? !object->IsWeapon()
                                                         : object->IsWeapon() && has(object->Mode(), weapon))
                targets.emplace_back(child);
    return targets;
}

SpPartsSyncAnimController::SpPartsSyncAnimController(const AttachmentParts& part)
    : meleeWepPartsMng_(targetsOf(part, TargetMode::Melee), WeaponPartsSyncAnimController::Category::SPShort),
      shotWepPartsMng_(targetsOf(part, TargetMode::Shot), WeaponPartsSyncAnimController::Category::SPLong),
      optPartsMng_(targetsOf(part, TargetMode::All), OptionPartsSyncAnimController::Category::None) {}

void SpPartsSyncAnimController::setActiveAll(bool active) {
    meleeWepPartsMng_.setActive(active);
    shotWepPartsMng_.setActive(active);
    optPartsMng_.setActive(active);
}
// For what is no weapon the mode is ignored and the whole group switches. For weapons, All
// switches both groups and Melee leaves the shot weapons as they are.
void SpPartsSyncAnimController::setActive(TargetMode mode, bool isWeapon, bool active) {
    if (!isWeapon) return optPartsMng_.setActive(active);
    if (has(mode, TargetMode::Melee)) meleeWepPartsMng_.setActive(active);
    if (has(mode, TargetMode::Shot)) shotWepPartsMng_.setActive(active);
}
void SpPartsSyncAnimController::request(const std::string& avatarState, float transDuration, float fixedTime) {
    meleeWepPartsMng_.request(avatarState, transDuration, fixedTime);
    shotWepPartsMng_.request(avatarState, transDuration, fixedTime);
    optPartsMng_.request(avatarState, transDuration, fixedTime);
}
// Clears all three groups together, as request also addresses them together.
void SpPartsSyncAnimController::clearCache() {
    meleeWepPartsMng_.clearAnim();
    shotWepPartsMng_.clearAnim();
    optPartsMng_.clearAnim();
}

}
