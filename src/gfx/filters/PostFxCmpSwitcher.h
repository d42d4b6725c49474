#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Texture;
}
namespace Fx {
class PostFxLUT;
}

namespace Common {

// Beside a camera's post effects: switches each of them by how much of such work the graphics setting allows.
class PostFxCmpSwitcher : public ComponentEx {
public:
    enum class TargetType { Component = 0, SceneObject = 1 };

    void applyAll();
    void setFillterRate(float fr);
    void setFillterRateAnimatedOverride(float fr); // only switches off

    void enabled() override { applyAll(); }
    void started() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct TargetInfo {
        TargetType targetType = TargetType::Component;
        engine::Ref<engine::Component> targetComponent;
        engine::Ref<engine::Object> targetSceneObject;
        float minQualityRate = 0, maxQualityRate = 0; // from here on, but below that

        bool isOn() const;
        void set(bool on);
        void fields(engine::Fields& f);
    };
    std::vector<TargetInfo> targets_;
    bool isAnimatedOverride_ = false; // an animation may switch on what the setting forbids: every frame undoes it
};
ENUM_NAMES(PostFxCmpSwitcher::TargetType, {"Component", 0}, {"SceneObject", 1})

}

namespace Common::Fx {

// Gives the colour grading its texture.
class LutTexDirtyLoader : public ComponentEx {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Texture> tex_;
    engine::Ref<::Fx::PostFxLUT> fx_;
};

}
