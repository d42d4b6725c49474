/*
 * Declares the entries of the strip and the row list for special skills. An ElemInfo is made by
 * one of its create functions and then handed to a list, which shows it and gives it back when
 * tapped. SkillHolder makes a SkillElem for each visible skill entry, and that in turn keeps a set
 * of SkillParamElem for the parameter lines. Rows are reused for other entries, so nothing about a
 * skill may be kept in a row beyond its next reset.
 */
#pragma once
#include "screens/catalog/CatStatus.h"
#include "screens/catalog/ElemInfo.h"
#include "tables/skills/SkillactiveTableAccessor.h"

namespace Common::Gear {
class InUse;
}
namespace UI {
class UITextEx;
}
namespace UserData {
class Arma;
}

// What the strip lists. Special skills have a list of their own, which a window shows, too.
namespace Common::UI::BtmCatHolder::Holder {

// Takes over the base constructors; the create functions call them and then fill in what the kind
// of entry needs. Fields that belong to another kind keep their defaults.
struct ElemInfo : CatalogHolder::ElemInfo {
    using Status = SelectCatWin::CatStatus::Ptr;
    using ParamDesc = std::vector<SkillactiveTableAccessor::ParamDescElem>;
    using CatalogHolder::ElemInfo::ElemInfo;

    static std::shared_ptr<ElemInfo> createForChara(std::shared_ptr<UserData::Chara> chara, bool isSelected,
                                                    const Gear::InUse& inUse);
    // `tgtCharaId`: who chooses. The icon shows another wearer.
    static std::shared_ptr<ElemInfo> createForArma(std::shared_ptr<UserData::Arma> piece, Status status,
                                                   bool isSelected, base::Hash tgtCharaId, const Gear::InUse& inUse);
    static std::shared_ptr<ElemInfo> createForCostume(base::Hash id, bool isSelected); // also for accessories
    static std::shared_ptr<ElemInfo> createForPresent(base::Hash id, int64_t amount);
    static std::shared_ptr<ElemInfo> createForSkill(base::Hash id, base::Hash baseCharaId, bool isSelected);

    std::string SpriteName() const override { return spriteName_; } // of a skill
    // The same string serves as sprite and bundle name. Only createForSkill sets it, so it is
    // empty for all other kinds.
    std::string SpriteABName() const override { return spriteName_; }
    bool IsValidIcon() const override { return !SelectCatWin::CatStatus::isInvalid(status); }

    // Only createForArma replaces this, so the other kinds count as valid icons unless someone
    // sets it later.
    Status status = SelectCatWin::CatStatus::Valid::inst_g;
    ParamDesc SpSkillParamDesc;
    // Used to look up the character whose bonus goes into the use count.
    base::Hash BaseCharaId; // whose skill it would be

private:
    std::string spriteName_;
};

// A line about a skill.
class SkillParamElem : public ComponentEx {
public:
    void reset(const SkillactiveTableAccessor::ParamDescElem* info, int maxUseCnt); // none hides it
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_;
};

class SkillElem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    struct Lines { // two beside each other
        engine::Ref<SkillParamElem> prmElemTmpl_;
        engine::Ref<engine::RectTransform> prmElemsRoot_;
        // The margin is added once below all the rows, not between them.
        float prmViewElemH_ = 30, prmViewMargin_ = 8;
        // Never shrinks; elements beyond the present count are hidden.
        std::vector<engine::Ref<SkillParamElem>> prmElems_;
    };
    // Touches only the Lines it is given and no row, so a view with Lines of its own can call it
    // as well.
    static float resetParamElems(const ElemInfo& info, Lines& lines); // how high they are together
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    float calcWidth() override;

private:
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_;
    // Added to every row's height on top of the description and the parameter lines.
    float margin_ = 125;
    Lines lines_;
};

class SkillHolder : public PageLayout::BaseHolders::RowList<ElemInfo, SkillElem, PageLayout::BaseHolders::ElementTmpl> {
public:
    void setup(PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped);
    // Deleted along with pushBack, so that calling either on a SkillHolder doesn't compile;
    // HolderArea adds its entries with push.
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
};

}
