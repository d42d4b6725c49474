#pragma once
#include "base/Hash.h"
#include "engine/drawing/Texture.h"
#include "engine/files/DataAsset.h"
#include <unordered_map>

namespace BattleUI {

// Icons by the hashes of their names. They lie on one texture, so that a row of them is one mesh.
class AtlasSettings : public engine::DataAsset {
public:
    engine::Sprite* get(base::Hash name) const; // null: there is none

    void loaded() override;
    void fields(engine::Fields& f) override;

private:
    struct Icon {
        void fields(engine::Fields& f);
        std::string name;
        engine::Ref<engine::Sprite> sprite;
    };
    std::vector<Icon> icons_;
    std::unordered_map<base::Hash, engine::Ref<engine::Sprite>> dic_;
};

}
