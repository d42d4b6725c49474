#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Camera;
class Canvas;
}
namespace UI {
class UIImageEx;
}
namespace Common::UniversalFader {
class UniversalFader;
}

// The canvas in front of everything else: fades between pages, tips, loading effects, the frontmost windows and the
// picture that hides pages while they are built.
class Foreground : public ComponentEx {
public:
    static Foreground* Instance(); // null in scenes without one
    Common::UniversalFader::UniversalFader* UniversalFader() const { return universalFader_; }
    engine::RectTransform* FrontWindowRoot() const { return frontmostWindowRoot_; }
    engine::RectTransform* SafeAreaRect() const { return safeAreaRect_; }
    void setConcealActive(bool active);
    void setCameraEnable(bool enable); // else the game's own widget camera draws this canvas too

    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::UniversalFader::UniversalFader> universalFader_, tips_;
    engine::Ref<engine::Object> loadingEffectParent_;
    engine::Ref<::UI::UIImageEx> conceal_;
    engine::Ref<engine::RectTransform> frontmostWindowRoot_, safeAreaRect_;
    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::Canvas> canvas_;
    engine::Vector2 coveredSize_;
};
