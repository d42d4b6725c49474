#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Object.h"
#include <unordered_map>

namespace PageCommon {

// Finds objects of a stage by their names, or by the hashes of these, as scripts name them.
class NodeManager : public ComponentEx {
public:
    using Node = engine::Ref<engine::Object>;
    using Map = std::unordered_map<base::Hash, Node>;

    void setupCore(); // once
    bool IsSetuped() const { return isSetuped_; }
    engine::Object* find(std::string_view name) const { return find(base::hashName(name)); }
    engine::Object* find(base::Hash id) const; // null where there is none
    const Map& Nodes() const { return nodeMap_; }

    void addNode(engine::Object* node);       // whoever has the name already keeps it
    void addNode(const NodeManager* manager); // its nodes replace those of their names
    void remNode(const engine::Object* node);
    void remNode(const NodeManager* manager);

    void started() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<Node> node_;
    std::vector<engine::Ref<NodeManager>> additionals_;
    Map nodeMap_;
    bool isSetuped_ = false;
};

}
