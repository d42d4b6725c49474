#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include <unordered_map>

namespace Container {

// Places by name, as a data asset holds them.
class AssetHolderNodes : public engine::Target {
public:
    engine::Vector3 operator[](const std::string& key) const; // zero for a name that it doesn't hold
    bool tryGetValue(const std::string& key, engine::Vector3& ret) const;
    void loaded();
    void fields(engine::Fields& f);

private:
    std::vector<std::string> keys_;
    std::vector<engine::Vector3> values_;
    std::unordered_map<std::string, engine::Vector3> cachedMap_;
};

// Tells where the named nodes of its object lie, without a search.
class NodesPosHolder : public engine::Component {
public:
    AssetHolderNodes* NodesContainer() const { return nodeContainer_; }
    engine::Vector3 operator[](const std::string& key) const { return (*nodeContainer_)[key]; }
    bool tryGetValue(const std::string& key, engine::Vector3& pos) const {
        return nodeContainer_->tryGetValue(key, pos);
    }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<AssetHolderNodes> nodeContainer_;
};

}
