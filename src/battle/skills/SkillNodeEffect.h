#pragma once
#include "engine/Ref.h"
#include <string>

class UnitBase;
namespace Common {
class EffectBody;
}
namespace engine {
class Transform;
}

namespace UnitCtrl::Skill {

// Effects of an active skill on one node of a figure: as it begins, while it lasts, and as it ends.
class SkillNodeEffect {
public:
    struct Setting {
        std::string nodeName;
        bool isNodeBase = false; // turns with the node
        float scale = 1;
        std::string inEffect, loopEffect, outEffect;
    };
    SkillNodeEffect(UnitBase* unit, Setting setting);

    bool ActiveHierarchy() const;
    void play();
    void stopWithPlayOutEffect();
    void playLoopEffect();
    void stopLoopEffect();
    void update();

private:
    void playOneShot(const std::string& effectId);
    bool hasNode() const;

    engine::Ref<UnitBase> parentUnit_;
    Setting setting_;
    engine::Ref<engine::Transform> targetNode_;
    engine::Ref<Common::EffectBody> loopEffBody_;
};

}
