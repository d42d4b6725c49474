#pragma once
#include "core/ComponentEx.h"

namespace Common {

// On an enemy's model: nodes that its parts of the game ask for, by names that may differ from the nodes' own.
class EnemyBody : public ComponentEx {
public:
    const std::vector<engine::Ref<engine::Transform>>& getCollectNode() const { return enemyCollectNode_; }
    engine::Transform* getNode(const std::string& nodeId) const; // null where it lists none of that name

    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Transform>> enemyCollectNode_;
    std::vector<std::string> enemyCollectNodeName_;
};

}
