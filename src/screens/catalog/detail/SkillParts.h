#pragma once
#include "engine/Math.h"
#include "screens/catalog/detail/DetailList.h"
#include "tables/skills/SkillactiveTableAccessor.h"

namespace Common::AttrIcon {
class Handler;
}
namespace Common::AttrTextColor {
class Handler;
}
namespace UI {
class UIImageEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Equip;
}

// Blocks that tell of skills.
namespace Common::DetailWin {

class SpecAddValue;

// How often a special skill can be used in a battle, with what grade-ups add; -1: without limit.
int maxUseCountOf(base::Hash skill, int spStockPer);

// The skill of a piece of equipment.
class ActiveSkill : public DetailCompenent {
public:
    static constexpr const char *DETAIL_NAME_LONG = "stk", *DETAIL_NAME_SHORT = "ctk";
    struct Raise {
        float addPct = 0, addCnt = 0;
    };
    // What passive skills add to the uses of active ones of that kind.
    static Raise getAddCounts(std::span<const base::Hash> psvSkills, const std::string& targetCat);
    struct Count {
        int base = 0, count = 0;
    };
    static Count countOf(const UserData::Equip& equip, const UserData::Chara* chara);

    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    void setAttrParameter(int index, int value);

    FramePieces frame_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<::UI::UITextEx> name_, desc_, count_;
    engine::Ref<::UI::NumericText::Root> countValue_;
    engine::Ref<SpecAddValue> countAdd_;
    engine::Ref<::UI::UITextEx> atk_;
    engine::Ref<::UI::NumericText::Root> atkValue_;
    engine::Ref<engine::Object> attrGo_;
    engine::Ref<AttrIcon::Handler> attrIcon_;
    engine::Ref<AttrTextColor::Handler> attrColor_;
    engine::Ref<::UI::NumericText::Root> attr_;
    engine::Colour addValuePlus_{0.2f, 0.6f, 0.3f, 1}, addValueMinus_{0.8f, 0.2f, 0.2f, 1};
};

class PassiveSkill : public DetailCompenent {
public:
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    FramePieces frame_;
    engine::Ref<::UI::UITextEx> name_, desc_;
};

class LockPassiveSkill : public DetailCompenent {
public:
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    FramePieces frame_;
    engine::Ref<::UI::UITextEx> unlockLv_;
};

class SkillParamElem : public ComponentEx {
public:
    using Desc = SkillactiveTableAccessor::ParamDescElem;
    void reset(const Desc* info, int maxUseCnt); // none hides it
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_;
};

// A character's special skill, large; or the skill of a piece.
class SkillBody : public DetailCompenent {
public:
    static constexpr int SP_NAME_LONG = 10;
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    struct LimitBreak { // what grade-ups have added, of how much
        engine::Ref<engine::Object> root_;
        engine::Ref<::UI::UITextEx> limit_;
        void fields(engine::Fields& f);
    };
    void showSpecial();
    void showSkill(base::Hash skill);

    engine::Ref<engine::RectTransform> frame_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> skillIcon_;
    engine::Ref<::UI::UITextEx> skillName_, skillDesc_;
    std::array<float, 2> skillNameRate_{1, 0.8f}; // of short and of long names
    engine::Ref<SkillParamElem> prm_;
    LimitBreak times_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> spIcon_;
    engine::Ref<::UI::UIImageEx> spAddImage_;
    engine::Ref<::UI::NumericText::Root> spValue_;
    LimitBreak spPer_;
};

}
