/*
 * Makes extra nodes for characters on demand and keeps them by unit and name. The first request
 * that passes the checks creates the node under this object and sets it up from the figure's own
 * nodes; later ones get the same node from the map.
 */
#include "battle/cameras/DynamicNodeManager.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "battle/cameras/DynamicNode.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "tables/avatar/Avatar_Dynamic_NodeTableAccessor.h"

COMPONENT(BattleDynamicNode::DynamicNodeManager)

namespace BattleDynamicNode {

void DynamicNodeManager::started() { ServiceLocator<DynamicNodeManager>::set(this); }

engine::Transform* DynamicNodeManager::getNode(UnitBase* unit, const std::string& nodeName) {
    if (!unit || !unit->isActress() || !Singleton<Avatar_Dynamic_NodeTableAccessor>::Instance()->containsKey(nodeName))
        return nullptr;
    const auto* avatar = unit->AvatarCtrl();
    const engine::Ref<Common::Avatar::MirelAvatar> figure =
        avatar && avatar->getProvider() ? avatar->getProvider()->Avatar() : nullptr;
    if (!figure) return nullptr; // she isn't dressed yet
    // Reached only after the checks, so a request that came too early leaves no entry and can
    // simply be repeated.
    auto& node = nodeMap_[unit->objId.Id()][nodeName];
    if (!node) {
        node = engine::Object::create(unit->objId.Id() + "_" + nodeName, transform())->add<DynamicNode>();
        // setup calls this lookup at once and doesn't keep it.
        node->setup(nodeName, [figure](const std::string& name) { return figure->getNode(name); });
    }
    return node->transform();
}

}
