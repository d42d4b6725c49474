/*
 * Plays the intro to a gacha result, in which pins for the prizes appear first as bodies in the
 * world and then as bodies on the page. Root::play starts the animation and hands the results to
 * PinRoot, which has each PinNode choose its look. The animEv methods then show pins, swap their
 * bodies and play sounds. Root::update passes each frame on to the pins and calls end once the
 * animator reaches End; end hides the pins and runs the completion callback.
 */
#include "screens/gacha/movie/Intro.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "sound/Player.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop::SubPages::Movie::Intro {

COMPONENT(PinNode3DBody)
COMPONENT(PinNode2DBody)
COMPONENT(PinNode)
COMPONENT(PinRoot)
COMPONENT(Root)

static int rarityOf(const ResultInfo& result) { return CatalogTableAccessor::rarityOf(result.prizeInfo.mainCat.cId); }

// --- a pin

void PinNode3DBody::fields(engine::Fields& f) { f("anim_", anim_, "Panel"); }
void PinNode3DBody::update() {
    // While the object is inactive the animator isn't touched; visible keeps the wish until an
    // update finds it active.
    if (object()->isActiveInHierarchy()) anim_->setFlag("Visible", visible);
}

void PinNode2DBody::fields(engine::Fields& f) {
    f("anim_", anim_, "Panel; _AnimEv_PlayChgFxSE");
    f("chgFxSe_", chgFxSe_);
    f.operation<&PinNode2DBody::_AnimEv_PlayChgFxSE>("_AnimEv_PlayChgFxSE", this);
}
void PinNode2DBody::update() {
    if (object()->isActiveInHierarchy()) anim_->setFlag("Visible", visible);
}
void PinNode2DBody::_AnimEv_PlayChgFxSE() {
    constexpr double ShortestGap = 0.5;
    const double now = engine::Time::unscaledTime();
    // The gap counts from the last sound that was played: after one at 10.0, a call at 10.3 is
    // dropped and one at 10.5 is heard. A negative time means that none has been played yet.
    if (lastChgFxSeTime_ >= 0 && now - lastChgFxSeTime_ < ShortestGap) return;
    lastChgFxSeTime_ = now;
    Sound::Player::playSE(chgFxSe_);
}

void PinNode::setup(const ResultInfo* result, int chance) {
    hasPrize_ = result;
    if (!result) return;
    // Only the last digit of chance counts. For rarity 3, digits 0 to 3 give Rare, 4 and 5
    // HiddenRare, the rest Normal; for rarity 4, 0 to 2 give Rare, 3 to 8 HiddenRare, and 9
    // Normal. So 4827 means Normal for rarity 3 but HiddenRare for rarity 4. Other rarities stay
    // Normal.
    const int rarity = rarityOf(*result), r = chance % 10;
    VisMode = VisModeT::Normal;
    if (rarity == 3) VisMode = r <= 3 ? VisModeT::Rare : r <= 5 ? VisModeT::HiddenRare : VisModeT::Normal;
    if (rarity == 4) VisMode = r <= 2 ? VisModeT::Rare : r <= 8 ? VisModeT::HiddenRare : VisModeT::Normal;
}

void PinNode::setVisible(bool visible, const Parts& parts, const ::UI::RectTransTransformer& toOverlay,
                         const engine::Camera& camera) {
    if (visible == visible_ || !hasPrize_) return;
    visible_ = visible;
    if (!body3D_) {
        // The bodies are made when the pin is first shown and then kept. VisMode is the index into
        // both template lists, so their order has to match the enum.
        const size_t look = size_t(VisMode);
        if (look >= parts.template3D.size() || look >= parts.template2D.size()) return;
        body3D_ = engine::instantiate(parts.template3D[look].get(), transform());
        body2D_ = engine::instantiate(parts.template2D[look].get(), parts.root2D);
        body3D_->object()->setActive(true);
        body2D_->object()->setActive(true);
        // Taken once; update projects this point, so the 2D body doesn't follow a node that moves
        // later.
        wPos3D_ = transform()->position();
    }
    body3D_->visible = visible;
    body2D_->visible = false;
    // Places the 2D body and passes the flags on at once instead of at the next PinRoot::update.
    update(toOverlay, camera);
}

void PinNode::call2DShowTiming() {
    if (!visible_ || !body3D_) return;
    body3D_->visible = false;
    body2D_->visible = true;
}

void PinNode::update(const ::UI::RectTransTransformer& toOverlay, const engine::Camera& camera) {
    if (!body3D_) return;
    // The 2D body of a hidden pin stays where it was, but the flags below still have to reach the
    // animators, or the pin would not be told to disappear.
    if (visible_) {
        const engine::Vector3 screen = camera.worldToScreen(wPos3D_);
        const engine::Vector2 place = toOverlay.screenToLocal({screen.x, screen.y});
        body2D_->transform()->setLocalPosition({place.x, place.y, 0});
    }
    body3D_->update();
    body2D_->update();
}

// --- all pins

void PinRoot::fields(engine::Fields& f) {
    f("template3D_", template3D_, 3);
    f("template2D_", template2D_, 3);
    f("cam3D_", cam3D_);
    f("root2D_", root2D_);
    f("nodes_", nodes_, 10);
}

void PinRoot::setup(const std::vector<ResultInfo>& results) {
    // The intro stands in the world, but its lights lie on the page.
    for (engine::Transform* above = transform()->parent(); above && !rtt_; above = above->parent())
        if (above->isRect()) {
            // The nearest rect above becomes the parent. Filling rtt_ ends the loop and also skips
            // it in later setups, so root2D_ is moved only once.
            root2D_->setParent(above, false);
            rtt_.emplace(root2D_.get());
        }
    // Without a rect above, rtt_ stays empty, and show and update then do nothing.
    if (!rtt_) return;
    // Nodes beyond the results get null and show no pin; results beyond the nodes are left without
    // one.
    for (size_t i = 0; i < nodes_.size(); i++)
        nodes_[i]->setup(i < results.size() ? &results[i] : nullptr, engine::Random::range(0, 10000));
}

void PinRoot::show(int index, bool visible) {
    if (index >= 0 && index < int(nodes_.size()) && rtt_)
        nodes_[size_t(index)]->setVisible(visible, {template3D_, template2D_, root2D_.get()}, *rtt_, *cam3D_);
}
void PinRoot::hide() {
    for (int i = 0; i < int(nodes_.size()); i++) show(i, false);
}
void PinRoot::call2DShowTiming() {
    for (const auto& node : nodes_) node->call2DShowTiming();
}
void PinRoot::update() {
    if (!rtt_) return;
    for (const auto& node : nodes_) node->update(*rtt_, *cam3D_);
}

// --- the intro

void Root::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Begin?: Main(animEvPlayTadaSE@0.5) > End");
    f("pins_", pins_);
    f("viceFxTemplate_", viceFxTemplate_);
    f.operation<&Root::animEvShowPin>("animEvShowPin", this);
    f.operation<&Root::animEvShowPin2D>("animEvShowPin2D", this);
    f.operation<&Root::animEvPlayTadaSE>("animEvPlayTadaSE", this);
    f.operation<&Root::animEvZrkkFx>("animEvZrkkFx", this);
}

void Root::play(ResultInfos results, std::function<void()> onComplete, bool withViceFx) {
    mainAnim_->setFlag("Begin", true);
    IsPlayEnded = false;
    onComplete_ = std::move(onComplete);
    results_ = std::move(results);
    // The results are dereferenced without a check, so play needs them whenever there are pins.
    if (pins_) pins_->setup(*results_);
    if (withViceFx && viceFxTemplate_) {
        zrkkFx_ = engine::instantiate(viceFxTemplate_.get(), transform());
        zrkkFx_->object()->setActive(true);
    }
}

void Root::end() {
    if (pins_) pins_->hide();
    if (zrkkFx_) engine::destroyNow(zrkkFx_->object());
    mainAnim_->setFlag("Begin", true);
    // Puts all layers at End, so that this also works before the animation has run out.
    // IsPlayEnded then keeps update from calling end again.
    for (int layer = 0; layer < mainAnim_->layerCount(); layer++) mainAnim_->play("End", layer);
    IsPlayEnded = true;
    // onComplete_ is emptied before the call, so it runs once for each play, and a callback that
    // starts play again keeps the new one it sets.
    if (auto complete = std::exchange(onComplete_, nullptr)) complete();
}

void Root::update() {
    if (pins_) pins_->update();
    if (!IsPlayEnded && mainAnim_->current(0).is("End")) end();
}

void Root::animEvShowPin(int index) {
    if (pins_) pins_->show(index, true);
}
void Root::animEvShowPin2D() {
    if (pins_) pins_->call2DShowTiming();
}
void Root::animEvPlayTadaSE() {
    // The first result alone decides which sound is played, whatever the rarity of the others.
    const bool isRare = results_ && !results_->empty() && rarityOf(results_->front()) >= 3;
    Sound::Player::playSE(isRare ? "p_get_character_rarity" : "p_get_character");
}
void Root::animEvZrkkFx() {
    if (zrkkFx_) zrkkFx_->setFlag("Visible", true);
}

}
