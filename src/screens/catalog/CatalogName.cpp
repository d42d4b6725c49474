/*
 * Shows the name of a catalog entry, for some characters with a picture beside it, and keeps it
 * transparent until that picture has loaded. Handler makes a Body from its template, remembers
 * what is to be shown and passes it on once the body and the texture manager are both there, in
 * whichever order they come. Body looks up text and picture, works out its size and starts hidden.
 * Handler::eachUpdate() then drives the fading and takes over the size.
 */
#include "screens/catalog/CatalogName.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/characters/Chara_AnotherTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/text/OutlineEx.h"
#include "ui/text/UITextEx.h"

namespace Common::CatalogName {

COMPONENT(Body)
COMPONENT(Handler)

using base::Hash;

// --- the label

void Body::OutlineParam::fields(engine::Fields& f) {
    f("enabled_", enabled_);
    f("width_", width_);
    f("color_", color_);
}
void Body::ShadowParam::fields(engine::Fields& f) {
    f("enabled_", enabled_);
    f("color_", color_);
    f("pos_", pos_);
}
void Body::fields(engine::Fields& f) {
    f("nameLbl_", nameLbl_);
    f("anoImg_", anoImg_);
    f("margin_", margin_);
    f("rootCG_", rootCG_);
    f("scalingRoot_", scalingRoot_);
    f("fadeInACrv_", fadeInACrv_);
    f("fadeInTLen_", fadeInTLen_);
    f("loadingImg_", loadingImg_);
    f("outlines_", outlines_);
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, const Look& look) {
    texMngr_ = texMngr;
    withFadeIn_ = look.withFadeIn;
    withLoadingMk_ = look.withLoadingMk;
    scale_ = look.scale;
    for (const auto& outline : outlines_) {
        // The same component carries outline and shadow, so it stays on when only the shadow is
        // wanted; the outline number of 0 then leaves the outline out.
        outline->setEnabled(look.outline.enabled_ || look.shadow.enabled_);
        outline->setOutlineNum(look.outline.enabled_ ? 8 : 0);
        outline->setOutlineWidth(look.outline.width_);
        outline->setOutlineColor(look.outline.color_);
        outline->setWithShadow(look.shadow.enabled_);
        outline->setShadowColor(look.shadow.color_);
        outline->setShadowPos(look.shadow.pos_);
    }
    scalingRoot_->setLocalScale({scale_, scale_, scale_});
    nameLbl_->setColour(look.color);
    anoImg_->RawImage()->setColour(look.color);
    rootCG_->setAlpha(0);
    // Set directly, because setVisible() does nothing when the state stays the same, and the
    // loading mark below must follow the new look on a second setup too.
    curVis_ = false;
    if (loadingImg_) loadingImg_->object()->setActive(withLoadingMk_);
}

std::string Body::getName() const { return nameLbl_->engine::Text::text(); }

// An id that the table lacks gives an empty name. Only characters are asked for another version.
void Body::setName(Hash catId) {
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(catId);
    const bool isCharacter = line && line->category == CatalogTableAccessor::Category::Character;
    setNameCore(line ? Configs::getMessageStr(line->getName()) : "",
                isCharacter ? Hash(Singleton<Chara_BaseTableAccessor>::Instance()->getAnotherId(catId)) : Hash());
}

void Body::setNameCore(const std::string& text, Hash anotherId) {
    nameLbl_->setText(text);
    float width = 0;
    std::string image;
    if (anotherId != Hash()) image = Singleton<Chara_AnotherTableAccessor>::Instance()->getImage(anotherId);
    // update() reads this state: an inactive picture is nothing to wait for, so a name alone
    // appears at the next update.
    anoImg_->object()->setActive(!image.empty());
    if (!image.empty()) {
        // Set up at its first use, with the manager that setup() stored.
        if (!anoImg_->IsInitiaized()) anoImg_->setup(texMngr_);
        anoImg_->load(image, image);
        const float own = float(Singleton<Chara_AnotherTableAccessor>::Instance()->getImgWidth(anotherId));
        anoImg_->rectTransform()->setWidth(own);
        width = own + margin_;
    }
    // With a picture 40 wide, a margin of 8 and a text of 100, the unscaled width is 148; at a
    // scale of 0.5 resize() makes that 74.
    baseSize_ = {width + nameLbl_->calcPreferredSize().x, rectTransform()->size().y};
    resize();
    // Hides a label that was showing, so that update() brings it back with a new fade when the
    // picture is complete.
    setVisible(false);
}

void Body::setScale(float scale) {
    scale_ = scale;
    resize();
}

void Body::resize() {
    scalingRoot_->setLocalScale({scale_, scale_, scale_});
    rectTransform()->setSize(baseSize_ * scale_);
}

void Body::setVisible(bool visible) {
    if (visible == curVis_) return;
    curVis_ = visible;
    visTimeCnt_ = 0;
    rootCG_->setAlpha(0);
    if (loadingImg_) loadingImg_->object()->setActive(!visible && withLoadingMk_);
}

void Body::update() {
    const bool isThere =
        !anoImg_->object()->isActive() || anoImg_->CurrentState() == TexClusterForImage::HandlerState::Complete;
    // Counted before setVisible(), which puts it back to 0 on a change, so a fade starts at
    // exactly 0.
    visTimeCnt_ += Timer::Statics::fixedDeltaT(2, false);
    setVisible(isThere);
    // With a length of 0.5, the curve is read at 0.5 when 0.25 has passed; after the full length
    // alpha stays 1.
    const bool isFading = withFadeIn_ && visTimeCnt_ <= fadeInTLen_;
    rootCG_->setAlpha(!curVis_ ? 0 : isFading ? fadeInACrv_.evaluate(visTimeCnt_ / fadeInTLen_) : 1);
}

// --- where it stands

void Handler::fields(engine::Fields& f) {
    f("bodyTmpl_", bodyTmpl_);
    f("withFadeIn_", withFadeIn_);
    f("withLoadingMk_", withLoadingMk_);
    f("scale_", scale_);
    f("color_", color_);
    f("outlinePrm_", outlinePrm_);
    f("shadowPrm_", shadowPrm_);
}

void Handler::created() {
    if (!bodyTmpl_) return;
    body_ = engine::instantiate(bodyTmpl_.get(), transform());
    body_->object()->setActive(true);
    if (texMngr_) setupCore();
}

void Handler::setup(TexClusterForImage::ManagerRoot* texMngr) {
    texMngr_ = texMngr;
    if (body_) setupCore();
}

// Runs when the later of created() and setup() comes, and again at a repeated setup(). The look
// goes first because a name may need the texture manager. At most one of id and text is set, as
// each setter clears the other.
void Handler::setupCore() {
    body_->setup(texMngr_, {withFadeIn_, withLoadingMk_, scale_, color_, outlinePrm_, shadowPrm_});
    if (catId_ != Hash()) body_->setName(catId_);
    if (directStr_) body_->setDirect(*directStr_);
}

void Handler::setName(Hash catId) {
    if (catId == catId_) return;
    catId_ = catId;
    directStr_ = {};
    if (body_) body_->setName(catId);
}

void Handler::setDirect(const std::string& text) {
    // An unset directStr_ equals no string, so even an empty text gets through the first time.
    if (text == directStr_ && catId_ == Hash()) return;
    catId_ = {};
    directStr_ = text;
    if (body_) body_->setDirect(text);
}

void Handler::setScale(float scale) {
    scale_ = scale;
    if (body_) body_->setScale(scale);
}

void Handler::eachUpdate() {
    if (!body_) return;
    body_->update();
    rectTransform()->setSize(body_->rectTransform()->size());
}

}
