/*
 * Declares a row of character faces and the single face it is built from. The row owns the choice
 * of who is in focus and passes it down on each update; a face holds just its own glow and the
 * time spent in its current state.
 */
#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace Core::UI {
class OutlineEx;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace engine {
class Material;
}

namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI {

// The face of a character. That of the one on the stage glows.
class FaceIcon : public ComponentEx {
public:
    // The curves choose a mix between the two colours, so their shape shows only where color0 and
    // color1 differ.
    struct EdgeAnimParam {
        engine::Colour color0 = engine::Colour::white(), color1 = engine::Colour::white();
        engine::Curve fadeInAC = engine::Curve::easeInOut(0, 0, 1, 1);
        float fadeInATLen = 0.4f;
        // Begins and ends at 1, where the fade-in curve ends, so neither the change to idle nor a
        // repeat makes the glow jump.
        engine::Curve idleAC{{{0, 1}, {0.5f, 0.4f}, {1, 1}}};
        float idleATLen = 1.2f, fadeOutHL = 0.1f;
        void fields(engine::Fields& f);
    };
    bool focused = false;
    base::Hash ActId;
    void setup(base::Hash actId, TexClusterForImage::ManagerRoot* texMngr, bool isColoured);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    enum class State { FadeIn, Idle, Hidden };
    void transition(State state);
    void fadeOut(float dt);
    void setColor(engine::Colour colour);

    engine::Ref<Core::UI::OutlineEx> edgeOutline_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> edgeBody_, body_;
    EdgeAnimParam edgeAnimParam_;
    engine::Ref<engine::Material> bodyMatNml_, bodyMatDrk_;
    State state_ = State::Hidden;
    double stateT_ = 0; // seconds in it
};

// All whom the gacha features; who is won already is dark.
class FaceIconsRoot : public ComponentEx {
public:
    struct Face {
        base::Hash actId;
        bool isHeld;
    };
    // Can be changed at any time; the next update moves the glow. An id that matches no face lets
    // them all fade.
    base::Hash focusActId;
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void show(std::vector<Face> faces);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<FaceIcon> iconTemplate_;
    float sepWidth_ = 80;
    // Not owned, and used again by every show, so it must outlive the row's use.
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    std::vector<engine::Ref<FaceIcon>> icons_;
};

}
