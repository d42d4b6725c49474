/*
 * Swaps a fighter's battle face and hair for those of home and back again. Opening gathers the
 * nodes to swap by their names, "_btl" and "_hom", and the two lists keep them until closing
 * undoes just those.
 */
#include "avatar/CloseUpHead.h"
#include "avatar/AttachmentParts.h"
#include "avatar/MirelAvatar.h"
#include "base/Text.h"
#include "engine/drawing/Material.h"

namespace Common::Avatar {

// The battle's meshes only stop being drawn, since who switches one of its faces on chooses it.
void CloseUpHead::show(MirelAvatar* avatar, bool isClose) {
    // A filled ofBattle_ means that the close-up is on, so asking for the present state again does
    // nothing.
    if (!avatar || MirelAvatar::IsUnloadBattleModeDisableObjectMeshData || isClose == !ofBattle_.empty()) return;
    if (isClose) {
        avatar->object()->visit(true, [this](engine::Object& node) {
            const std::string& name = node.name();
            if (!name.starts_with("mesh_face_") && base::toLower(name).find("hair") == std::string::npos) return false;
            // Only nodes that were off are noted, so closing can't switch off one that was already
            // on.
            if (name.ends_with("_hom") && !node.isActive()) ofHome_.emplace_back(&node);
            if (auto* mesh = node.get<engine::Renderer>(); mesh && name.ends_with("_btl") && mesh->isActiveAndEnabled())
                ofBattle_.emplace_back(&node);
            return false;
        });
        // Without a counterpart on both sides nothing is swapped, or the head would vanish or show
        // twice.
        if (ofHome_.empty()) ofBattle_.clear();
        if (ofBattle_.empty()) return ofHome_.clear();
    }
    for (engine::Object* node : ofHome_)
        if (node) node->setActive(isClose);
    for (engine::Object* node : ofBattle_)
        if (auto* mesh = node ? node->get<engine::Renderer>() : nullptr) mesh->setEnabled(!isClose);
    if (isClose) return MirelAvatar::setSharedPartsfilltering(avatar->MesheList());
    ofHome_.clear();
    ofBattle_.clear();
}

}
