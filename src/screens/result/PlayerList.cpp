#include "screens/result/PlayerList.h"
#include "assets/SceneResources.h"
#include "core/Singleton.h"
#include "engine/Image.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/Title_BaseTableAccessor.h"
#include "ui/CountUpFx.h"
#include "ui/UITextEx.h"
#include "user/Unit.h"
#include "user/User.h"

namespace Pages::Frame::StageResult::SubPages::Multi::PlayerList {

COMPONENT(BaseInfo)
COMPONENT(Elem)
COMPONENT(ScrollHolder)

// --- what a row shows

void BaseInfo::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("memberId_", memberId_);
    f("name_", name_);
    f("charaIcon_", charaIcon_);
    f("title_", title_);
    f("playerMLvlValue_", playerMLvlValue_);
    f("score_", score_);
}

void BaseInfo::setActive(bool active) { obj_->setActive(active); }

void BaseInfo::setupIcon(BaseHolders::TexManager* texManager) { charaIcon_->setup(texManager); }

void BaseInfo::setup(const ElemInfo& elemInfo) {
    if (!elemInfo.User || !elemInfo.Unit || !elemInfo.Unit->Character()) return;
    if (memberId_) memberId_->setTargetValue(elemInfo.MemberNum + 1, true);
    name_->setText(elemInfo.User->Name().value_or(""));
    charaIcon_->load(elemInfo.Unit->Character()->Id());
    titleDisp_ = setupTitle(elemInfo.User->Title());
    if (playerMLvlValue_) playerMLvlValue_->setTargetValue(elemInfo.User->MultiLevel(), true);
    if (!score_) return;
    score_->setTargetValue(0, true);
    score_->setTargetValue(elemInfo.Score);
}

engine::Subscription BaseInfo::setupTitle(base::Hash titleId) {
    title_->setEnabled(false); // else it keeps the one of who was here before
    const std::string picture = titleId.value ? Singleton<Title_BaseTableAccessor>::Instance()->getImage(titleId) : "";
    if (picture.empty()) return {};
    const auto load = SceneResources::loadAsync<engine::Texture2D>(picture);
    if (!load) return {};
    return load->bindTo(*this).subscribe([this](const engine::Ref<engine::Texture2D>& texture) {
        title_->setTexture(texture);
        title_->setEnabled(bool(texture));
    });
}

// --- the list

void Elem::fields(engine::Fields& f) {
    BaseHolders::Elem<ElemInfo>::fields(f);
    f("other_", other_);
}

void Elem::firstInitialize(BaseHolders::SlidableDirectionType slidableDirection,
                           BaseHolders::TexManager* texClusterManager) {
    BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texClusterManager);
    other_->setupIcon(texClusterManager);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& info) {
    BaseHolders::Elem<ElemInfo>::reset(parent, info);
    other_->setActive(true);
    other_->setup(*Info());
}

void ScrollHolder::fields(engine::Fields& f) {
    ScrollHolderSingle::fields(f);
    f("elementTemplate_", elementTemplate_);
}

void ScrollHolder::setup(BaseHolders::TexManager* texManager) {
    setupCore({.texMngr = texManager,
               .elementPrefab = elementTemplate_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .defaultElementWidth = 124,
               .maxLineCount = 1,
               .minLineCount = 1,
               .holdingMode = BaseHolders::HoldingModeType::NoChange,
               .slidableDirection = BaseHolders::SlidableDirectionType::BothUpDown});
}

void ScrollHolder::push(const Info& info) {
    BaseHolders::InnerElemData* before = nullptr;
    for (auto* each = firstElemData(); each && infoOf(each)->MemberNum <= info->MemberNum; each = each->NextElem())
        before = each;
    pushAfter(before, info);
}

}
