/*
 * Shows a centred row of character faces and lets the one in focus glow. The row's setup must come
 * first, as show hands the texture manager on to the icons it creates. Each frame the row's update
 * compares every icon with focusActId, sets its focused flag and then advances it. The icon turns
 * that flag into a small state machine: hidden, fading in, then pulsing until the focus leaves.
 */
#include "screens/gacha/view/FaceIcons.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Material.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/Statics.h"
#include "tables/characters/ActressTableAccessor.h"
#include "ui/text/OutlineEx.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI {

COMPONENT(FaceIcon)
COMPONENT(FaceIconsRoot)

using base::Hash;

// --- a face

void FaceIcon::EdgeAnimParam::fields(engine::Fields& f) {
    f("color0", color0);
    f("color1", color1);
    f("fadeInAC", fadeInAC);
    f("fadeInATLen", fadeInATLen);
    f("idleAC", idleAC);
    f("idleATLen", idleATLen);
    f("fadeOutHL", fadeOutHL);
}

void FaceIcon::fields(engine::Fields& f) {
    f("edgeOutline_", edgeOutline_);
    f("edgeBody_", edgeBody_);
    f("edgeAnimParam_", edgeAnimParam_);
    f("body_", body_);
    f("bodyMatNml_", bodyMatNml_);
    f("bodyMatDrk_", bodyMatDrk_);
}

// Loads the same picture twice, once for the face and once for the glowing edge behind its own
// colour. The material alone makes a face normal or dark.
void FaceIcon::setup(Hash actId, TexClusterForImage::ManagerRoot* texMngr, bool isColoured) {
    ActId = actId;
    const std::string icon = Singleton<ActressTableAccessor>::Instance()->getMiniIcon(actId);
    body_->setup(texMngr);
    body_->RawImage()->setMaterial(isColoured ? bodyMatNml_.get() : bodyMatDrk_.get());
    body_->load(icon, icon);
    edgeBody_->setup(texMngr);
    edgeBody_->load(icon, icon);
}

// Losing the focus leads to Hidden from either lit state, so a fade-in can be cut short. While
// hidden and unfocused, the fade-out goes on every frame.
void FaceIcon::update(float dt) {
    const EdgeAnimParam& look = edgeAnimParam_;
    stateT_ += dt;
    if (!focused && state_ != State::Hidden) return transition(State::Hidden);
    switch (state_) {
    case State::Hidden: return focused ? transition(State::FadeIn) : fadeOut(dt);
    case State::FadeIn:
        if (stateT_ > look.fadeInATLen) return transition(State::Idle);
        return setColor(
            engine::lerp(look.color0, look.color1, look.fadeInAC.evaluate(float(stateT_) / look.fadeInATLen)));
    // The idle time is wrapped into 0 to 1 to repeat the curve: with a length of 1.2, 1.5 seconds
    // give 1.25, which reads the curve at 0.25.
    case State::Idle:
        return setColor(
            engine::lerp(look.color0, look.color1,
                         look.idleAC.evaluate(float(PMath::Statics::wrap(stateT_ / look.idleATLen, 0., 1.)))));
    }
}

// Runs update at once with no time passed, so the new state colours the edge in the same frame.
// The clock restarts at 0 and any time beyond the end of the old state is dropped.
void FaceIcon::transition(State state) {
    state_ = state;
    stateT_ = 0;
    update(0);
}

// Starts from the colour the outline has now, so a glow cut off halfway fades from there without a
// jump. The rate is the weight of the present colour: at 0.5 it moves halfway to the transparent
// color0.
void FaceIcon::fadeOut(float dt) {
    engine::Colour target = edgeAnimParam_.color0;
    target.a = 0;
    setColor(engine::lerp(target, edgeOutline_->OutlineColor(),
                          PMath::Statics::calcRateByHalfLife(edgeAnimParam_.fadeOutHL, dt)));
}

void FaceIcon::setColor(engine::Colour colour) {
    // Until its picture is loaded the edge stays invisible. The state clock runs on meanwhile, so
    // a late picture may appear in the middle of the fade-in.
    if (edgeBody_->CurrentState() != TexClusterForImage::HandlerState::Complete) colour = {0, 0, 0, 0};
    edgeBody_->RawImage()->setColour(colour);
    edgeOutline_->setOutlineColor(colour);
}

// --- the row

void FaceIconsRoot::fields(engine::Fields& f) {
    f("iconTemplate_", iconTemplate_);
    f("sepWidth_", sepWidth_);
}

void FaceIconsRoot::setup(TexClusterForImage::ManagerRoot* texMngr) {
    texMngr_ = texMngr;
    icons_.clear();
}

void FaceIconsRoot::show(std::vector<Face> faces) {
    for (const auto& icon : icons_) engine::destroy(icon->object());
    icons_.clear();
    // Faces of equal priority keep the order in which the caller gave them.
    std::ranges::stable_sort(faces, {}, [](const Face& face) {
        return Singleton<ActressTableAccessor>::Instance()->getSortPriority(face.actId);
    });
    // Index of the centre, which may lie between two faces: with a width of 80, three faces stand
    // at -80, 0 and 80, two at -40 and 40.
    const float middle = float(faces.size() - 1) / 2;
    for (const Face& face : faces) {
        FaceIcon* icon = engine::instantiate(iconTemplate_.get(), transform());
        icon->object()->setActive(true);
        icon->setup(face.actId, texMngr_, !face.isHeld);
        // The size of icons_ serves as the index of this face, so the icon must be added after it
        // is placed.
        icon->rectTransform()->setAnchoredPosition({sepWidth_ * (float(icons_.size()) - middle), 0});
        icons_.push_back(icon);
    }
}

void FaceIconsRoot::update(float dt) {
    for (const auto& icon : icons_) {
        icon->focused = icon->ActId == focusActId;
        icon->update(dt);
    }
}

}
