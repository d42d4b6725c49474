/*
 * Finds a model's nodes by name through two parallel lists, where entry i of one names entry i of
 * the other.
 */
#include "battle/enemies/EnemyBody.h"
#include "engine/Transform.h"

namespace Common {

COMPONENT(EnemyBody)

engine::Transform* EnemyBody::getNode(const std::string& nodeId) const {
    // Stops at the shorter list, so an entry without a partner is skipped; of equal names the
    // first wins.
    for (size_t i = 0; i < std::min(enemyCollectNode_.size(), enemyCollectNodeName_.size()); ++i)
        if (enemyCollectNodeName_[i] == nodeId) return enemyCollectNode_[i];
    return nullptr;
}

void EnemyBody::fields(engine::Fields& f) {
    f("enemyCollectNode_", enemyCollectNode_);
    f("enemyCollectNodeName_", enemyCollectNodeName_);
}

}
