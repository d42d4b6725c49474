/*
 * Declares the parts from which the windows for levels and grade-ups build their display: rows of
 * values, the view that holds them, the label of the level aimed at, eased bars and running marks.
 * ParamView is set up once and then refreshed with a thing and one or two states, and it remembers
 * the last ones to skip equal calls. LevelLabel and Gauge need setup() with their maximum before
 * they are fed. The engine references in each class are bound by name in fields().
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace AttrTextColor {
class Handler;
}
namespace CatalogIcon {
class AutoHandler;
}
namespace CatalogName {
class Handler;
}
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIImageEx;
class UITextEx;
namespace NumericText {
class CountUpFx;
class Root;
}
}
namespace UserData {
class BaseWithLvData;
class LvData;
}
namespace engine {
class CanvasGroup;
}

// What windows for levels show of a thing.
namespace Common::LvUpUpgWindow {

// A value and how it changes.
class ParamInfo : public ComponentEx {
public:
    // variation is the signed difference, not the new value; isAdd says that it is still to come.
    void setup(int64_t value, int64_t variation, bool isAdd);
    void setValueColor(engine::Colour colour);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::CountUpFx> value_, variation_;
    engine::Ref<::UI::UIImageEx> varAddIcon_, varUpIcon_;
    engine::Ref<::UI::UITextEx> preParen_, followParen_; // may be missing
};

// Serves characters, weapons and equipment alike: each has its own group of rows, and refresh()
// leaves one of them active.
class ParamView : public ComponentEx {
public:
    enum class ViewType { Trans, Delta }; // what it has become, with the gain; what it is, with what would come
    // All that the values depend on besides the thing's id. The default comparison lets refresh()
    // notice a change in any of the three.
    struct State {
        int lv = 0, upgCnt = 0, quality = 0;
        bool operator==(const State&) const = default;
    };
    using Data = std::shared_ptr<UserData::BaseWithLvData>;

    void setup(TexClusterForImage::ManagerRoot* texMngr, ViewType viewType, bool withUpg);
    void refresh(const Data& data, const State& from, const State& to); // the same again costs nothing
    void refresh(const Data& data, const State& state) { refresh(data, state, state); }
    void fields(engine::Fields& f) override;

private:
    using Row = engine::Ref<ParamInfo>;
    using Number = engine::Ref<::UI::NumericText::Root>;
    // Holds references to values that live in refresh(), so it must not be kept beyond that call.
    struct Levels {
        const UserData::LvData& from;
        const UserData::LvData& to;
    };
    struct CharStatus {
        engine::Ref<engine::Object> obj;
        Row lv;
        Number maxlv;
        Row hp, latk, satk, def;
        void fields(engine::Fields& f);
    };
    struct WepStatus {
        engine::Ref<engine::Object> obj;
        Row lv;
        Number maxlv;
        Row latk, satk, atr;
        engine::Ref<AttrIcon::Handler> attrIcon_;
        engine::Ref<AttrTextColor::Handler> attrTextColor_;
        void fields(engine::Fields& f);
    };
    struct EquipStatus {
        engine::Ref<engine::Object> obj;
        Row lv;
        Number maxlv;
        Row hp, def, spd;
        void fields(engine::Fields& f);
    };
    // get picks one value out of LvData and is called on both states. The body is in the source
    // file, which is enough as only this class can call it.
    template <class Get>
    void show(const Row& row, const Levels& levels, Get get);
    void showWeapon(const Levels& levels, bool isLong);

    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<CatalogName::Handler> name_;
    CharStatus charStatus_;
    WepStatus wepStatus_;
    EquipStatus equipStatus_;
    float noUpgHeight_ = 400, withUpgHeight_ = 460;
    engine::Ref<engine::Object> upgLineRoot_;
    std::vector<engine::Ref<::UI::UIImageEx>> upgIcon_;
    std::array<engine::Ref<engine::Sprite>, 3> upgSp_; // done, to come, empty
    engine::Ref<engine::Object> skillunlockIcon_;

    Data data_;
    // The states drawn last, compared in refresh() together with data_.
    State from_, to_;
    ViewType viewType_ = ViewType::Delta;
    bool withUpg_ = false;
};

// The level that is aimed at. The highest one is a mark.
class LevelLabel : public ComponentEx {
public:
    struct SlideParam {
        // The times are in the unit of the dt given to update(); the lengths are shares of
        // fadeLength_, so 0.3 of the default 66 moves a label by 19.8.
        static constexpr float FI_TIME_LEN = 0.12f, FO_TIME_LEN = 0.07f, FI_POS_LEN_RATE = 0.3f, FO_POS_LEN_RATE = 0.3f;
        float offset, alpha;
        static SlideParam calcFadeInPosAlpha(float time);
        static SlideParam calcFadeOutPosAlpha(float time);
    };
    void setup(int maxLv) { maxLv_ = maxLv; }
    // Call it each frame, also when val stays the same, as the fades advance by dt.
    void update(float dt, int val);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::Root> numLbl_;
    engine::Ref<engine::CanvasGroup> numLblCG_;
    engine::Ref<::UI::UIImageEx> maxMark_;
    // timeCnt_ starts far beyond both fade times, so a label that begins below the maximum stands
    // still at once.
    float fadeLength_ = 66, timeCnt_ = 99999;
    int val_ = 1, maxLv_ = 0;
    // Empty until the first update(), which reads the resting places.
    std::optional<engine::Vector2> defPosN_, defPosM_;
};

// Bars that ease towards their values.
class Gauge : public ComponentEx {
public:
    void setup(float max);
    // The setters only move the target, and place() eases the bar there. They need setup() first:
    // until then tgtValue_ is empty and at() throws.
    void setWhite(float value) { tgtValue_.at(0) = value; }
    void setBlue(float value) { tgtValue_.at(1) = value; }
    void setBlueFrame(float value) { tgtValue_.at(2) = value; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void place(bool isImmediate);
    std::vector<engine::Ref<engine::RectTransform>> bar_;
    float easingHL_ = 0.05f, max_ = 1;
    // Both run parallel to bar_, one entry for each bar.
    std::vector<float> defPos_, tgtValue_;
};

// Marks that run along a column and fade at its ends.
class SlidingAnimCursor : public ComponentEx {
public:
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<::UI::UIImageEx>> elem_; // two at least
    float speed_ = 1;
    // Invisible at both ends and full in the middle, which hides the jump of the marks at the
    // wrap.
    engine::Curve alphaCurve_{{{0, 0}, {0.5f, 1}, {1, 0}}};
    float timeCount_ = 0;
};

}
