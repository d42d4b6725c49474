#include "screens/result/PlayerList.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Image.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/characters/Chara_ExpTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Unit.h"
#include "user/User.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages::Multi::PlayerList {

COMPONENT(BaseInfo)
COMPONENT(SelfInfo)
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
    f("scoreScales_", scoreScales_);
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
    score_->NumericText()->setFontScale(elemInfo.Score < 100'000 ? scoreScales_.x : scoreScales_.y);
    score_->setTargetValue(0, true);
    score_->setTargetValue(elemInfo.Score);
}

engine::Subscription BaseInfo::setupTitle(base::Hash titleId) {
    title_->object()->setActive(false); // else it keeps the one of who was here before
    const std::string picture = titleId.value ? Singleton<Title_BaseTableAccessor>::Instance()->getImage(titleId) : "";
    if (picture.empty()) return {};
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Texture2D>(
               Configs::AssetPathConverter()->convertAssetBundlePath(picture), picture)
        .bindTo(*this)
        .subscribe([this](const engine::Ref<engine::Texture2D>& texture) {
            title_->setTexture(texture);
            title_->object()->setActive(bool(texture));
        });
}

// --- the player's own

void SelfInfo::fields(engine::Fields& f) {
    BaseInfo::fields(f);
    f("actressPoint_", actressPoint_);
    f("charaLvlValue_", charaLvlValue_);
    f("charaExp_", charaExp_);
    f("mlvlAnim_", mlvlAnim_);
    f("clvlAnim_", clvlAnim_);
}

template <class T>
static std::shared_ptr<T> in(const base::OrderedMap<base::Hash, std::shared_ptr<T>>& list, base::Hash id) {
    const auto* found = list.find(id);
    return found ? *found : nullptr;
}

void SelfInfo::setup(const ElemInfo& elemInfo) {
    BaseInfo::setup(elemInfo);
    const auto& result = UserStatus::Instance()->btlResult;
    const auto end = result ? result->endBattle : nullptr;
    const auto chara = elemInfo.Unit ? elemInfo.Unit->Character() : nullptr;
    if (!end || !chara) return;
    if (playerMLvlValue_ && end->before.profileData)
        playerMLvlValue_->setTargetValue(end->before.profileData.MultiLevel(), true);

    const auto apOf = [&](const EndBattleData::Propaty& side) {
        const auto actress = in(side.actressList, chara->ActressId());
        return actress ? int64_t(actress->AP()) : 0;
    };
    aAp_ = apOf(end->after);
    actressPoint_->setup(apOf(end->before), aAp_, nullptr);

    const auto before = in(end->before.characterList, chara->Id()), after = in(end->after.characterList, chara->Id());
    const auto* line = CatalogTableAccessor::lineOf(chara->Id());
    cRarity_ = line ? line->rarity : 1;
    cLvl_ = before ? before->LvData().Lv() : 1;
    lastLvl_ = after ? after->LvData().Lv() : 1;
    lastExp_ = after ? after->LvData().Exp() : 0;
    showLevel();
    charaLvlValue_->setTargetValue(cLvl_, true);
    charaExp_->setup(before ? before->LvData().Exp() : 0, cExpMax_, [this](int) { raiseLevel(); });
}

void SelfInfo::showLevel() {
    cExpMax_ = Singleton<Chara_ExpTableAccessor>::Instance()->getExp(cRarity_, cLvl_);
    cExp_ = cLvl_ < lastLvl_ ? cExpMax_ : lastExp_;
    charaDT_ = 0;
}

void SelfInfo::raiseLevel() {
    if (cLvl_ >= lastLvl_) return; // the last bar may be full
    if (clvlAnim_) clvlAnim_->setTrigger("In");
    cLvl_++;
    charaLvlValue_->setTargetValue(cLvl_);
    charaExp_->setValue(0);
    showLevel();
}

void SelfInfo::update(float dt) {
    if (sec_ < WAIT_SEC) {
        sec_ += dt;
        return;
    }
    charaDT_ += dt;
    actressPoint_->update(dt, aAp_, std::nullopt);
    charaExp_->update(charaDT_, cExp_, cExpMax_);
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

void ScrollHolder::setup(BaseHolders::TexManager* texManager) {
    setupCore({.texMngr = texManager,
               .elementPrefab = row_,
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
