#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}

namespace Common::Avatar {

class AvatarSetting;

// On an accessory: what moves, and what shows at home only.
class AccessoryDataCluster : public ComponentEx {
public:
    void setMode(const AvatarSetting& setting);
    void loaded() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> homeOnlyObjs_;
    std::vector<engine::Ref<engine::Animator>> anims_;
};

}
