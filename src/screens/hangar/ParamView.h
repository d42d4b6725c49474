/*
 * Declares a panel of figures in three layers: Body owns the data and the look settings, Line and
 * LineWithAttr draw one figure each with its change, and TopView draws gear cost and strong
 * points. Data flows downwards only, from Body's snapshots into the lines on each refresh. The
 * look settings are shared by pointer, so Body must outlive what it has set up.
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "user/CalcCharacterParameter.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace StrongWeapon {
class Handler;
}
}
namespace UI {
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}
namespace engine {
class Animator;
class CanvasGroup;
}

// What the character is worth, while the player tries gear on: the figures now, and what they have won and lost.
namespace Pages::Frame::Hanger::ParamView {

using CharaPtr = std::shared_ptr<UserData::Chara>;
using Number = engine::Ref<::UI::NumericText::CountUpFx>;

struct LineVisInfo { // over seconds since a change appeared or went
    engine::Colour posCol_{0.2f, 0.5f, 1, 1}, negCol_{1, 0.2f, 0.2f, 1};
    // The Pos curves give the label's x and the Alh curves its alpha. The In pair runs while there
    // is a difference, the Out pair once it is back at zero.
    engine::Curve rLblPosInAC_, rLblPosOutAC_, rLblAlhInAC_, rLblAlhOutAC_;
    void fields(engine::Fields& f);
};

// setup() must precede update() and forceEndAnim(), which both read visInfo_. The virtual methods
// let Body treat lines with and without an attribute alike.
class Line : public ComponentEx {
public:
    virtual void setup(const LineVisInfo* visInfo);
    virtual void reset();
    virtual void forceEndAnim();
    void update(float dt, int value, int change);
    void fields(engine::Fields& f) override;

protected:
    // The change beside a figure; LineWithAttr has a second one for its attribute.
    struct RLabel {
        Number val;
        engine::Ref<engine::Object> posMk, negMk;
        engine::Ref<engine::RectTransform> animRoot;
        engine::Ref<engine::CanvasGroup> rootCG;
        bool vis_ = false;
        // Seconds since vis_ last flipped, used as the time on the curves.
        float tCnt_ = 0;

        void fields(engine::Fields& f);
        void update(float dt, const LineVisInfo& look, int value);
        void animate(const LineVisInfo& look) const;
        void forceEndAnim(const LineVisInfo& look);
        void reset();
    };
    // Not owned; it points into the Body that called setup().
    const LineVisInfo* visInfo_ = nullptr;

private:
    Number lVal_;
    RLabel rLbl_;
};

class LineWithAttr : public Line {
public:
    void reset() override;
    void forceEndAnim() override;
    void updateAttr(float dt, int value, int change, int attribute);
    void fields(engine::Fields& f) override;

private:
    Number attrLVal_;
    RLabel attrRLbl_;
    engine::Ref<::Common::AttrIcon::Handler> attrLValIcon_;
};

// What her gear costs, and what she is good with. Each may be missing.
class TopView : public ComponentEx {
public:
    void setup(const LineVisInfo* visInfo) { visInfo_ = visInfo; }
    void setTarget(const CharaPtr& chara);
    void refresh(bool isImmediate);
    void fields(engine::Fields& f) override;

private:
    Number curCostLbl_, maxCostLbl_;
    engine::Ref<::UI::UITextEx> costSlash_;
    engine::Ref<::Common::AttrIcon::Handler> attrIcon_;
    engine::Ref<::Common::StrongWeapon::Handler> wepIcon_;
    const LineVisInfo* visInfo_ = nullptr;
    CharaPtr tgt_;
    // The id whose icons are on show, kept so that the tables are not read on each refresh.
    base::Hash lastTgtId_;
};

class Body : public ComponentEx {
public:
    void setup(const CharaPtr& chara);
    void update(float dt);
    void resetChara(const CharaPtr& chara);
    void resetSrcParam(); // what she wears now is what changes are told against
    void onChangeParam();
    void forceEndAnim();
    // Set by the owner before update(), which compares it with lastVis_ to notice the opening.
    bool visible = false;
    void fields(engine::Fields& f) override;

private:
    using Parameter = ::Common::Helper::CalcCharacterParameter;
    // Whole-number copies, detached from the character so that later gear changes cannot alter
    // them.
    struct ParamCache {
        explicit ParamCache(const Parameter& now);
        int hp, lAtk, sAtk, def, spd;
        struct Attribute {
            int index, value;
        } lAttr, sAttr;
    };
    void refreshParamCore(float dt);
    std::vector<Line*> lines() const;

    LineVisInfo lineVisInfo_;
    engine::Ref<engine::Animator> mainAnim_;
    std::vector<engine::Ref<TopView>> topView_;
    engine::Ref<Line> lineHp_, lineDef_, lineSpd_;
    engine::Ref<LineWithAttr> lineSAtk_, lineLAtk_;
    // Both are null without a character, and the lines are then left as they are. They may point
    // to the same snapshot, which is never written to.
    std::shared_ptr<const ParamCache> srcPrm_, dstPrm_;
    CharaPtr chara_;
    bool lastVis_ = false;
};

}
