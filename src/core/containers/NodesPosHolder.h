#pragma once
#include "core/containers/AssetHolderMap.h"
#include "engine/Component.h"
#include "engine/Math.h"

namespace Container {

// Places by name.
class AssetHolderNodes : public AssetHolderMap<engine::Vector3> {};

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
