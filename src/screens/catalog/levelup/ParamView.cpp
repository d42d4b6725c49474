/*
 * Works out and draws the values that the level and grade-up windows show, and animates the level
 * label, the bars and the running marks. ParamView::setup() fixes the view type and hides the
 * status groups; refresh() then computes the thing's values for two states, shows the group that
 * fits its kind and passes each value through show() to a ParamInfo row. A row gets just one value
 * and the difference, not the two states. The other components stand apart from ParamView:
 * LevelLabel moves when its owner calls update(), while Gauge and SlidingAnimCursor move in
 * eachUpdate().
 */
#include "screens/catalog/levelup/ParamView.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/CatalogName.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/marks/Attributes.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"
#include <cmath>

namespace Common::LvUpUpgWindow {

COMPONENT(ParamInfo)
COMPONENT(ParamView)
COMPONENT(LevelLabel)
COMPONENT(Gauge)
COMPONENT(SlidingAnimCursor)

using UserData::LvData;

// --- a value

void ParamInfo::fields(engine::Fields& f) {
    f("value_", value_);
    f("variation_", variation_);
    f("varAddIcon_", varAddIcon_);
    f("varUpIcon_", varUpIcon_);
    f("preParen_", preParen_);
    f("followParen_", followParen_);
}

// isAdd picks the look of the change: the add icon alone, or the up icon with the parentheses. A
// variation of 0 hides the number, both icons and the parentheses, so that only the value stays.
void ParamInfo::setup(int64_t value, int64_t variation, bool isAdd) {
    value_->setTargetValue(value, true);
    variation_->setTargetValue(variation, !isAdd);
    const bool isChanged = variation != 0;
    variation_->object()->setActive(isChanged);
    varAddIcon_->object()->setActive(isChanged && isAdd);
    varUpIcon_->object()->setActive(isChanged && !isAdd);
    for (const auto& paren : {preParen_, followParen_})
        if (paren) paren->object()->setActive(isChanged && !isAdd);
}

void ParamInfo::setValueColor(engine::Colour colour) { value_->setColor(colour); }

// --- all values

void ParamView::CharStatus::fields(engine::Fields& f) {
    f("obj", obj);
    f("lv", lv);
    f("maxlv", maxlv);
    f("hp", hp);
    f("latk", latk);
    f("satk", satk);
    f("def", def);
}
void ParamView::WepStatus::fields(engine::Fields& f) {
    f("obj", obj);
    f("lv", lv);
    f("maxlv", maxlv);
    f("latk", latk);
    f("satk", satk);
    f("atr", atr);
    f("attrIcon_", attrIcon_);
    f("attrTextColor_", attrTextColor_);
}
void ParamView::EquipStatus::fields(engine::Fields& f) {
    f("obj", obj);
    f("lv", lv);
    f("maxlv", maxlv);
    f("hp", hp);
    f("def", def);
    f("spd", spd);
}
void ParamView::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("name_", name_);
    f("charStatus_", charStatus_);
    f("wepStatus_", wepStatus_);
    f("equipStatus_", equipStatus_);
    f("noUpgHeight_", noUpgHeight_);
    f("withUpgHeight_", withUpgHeight_);
    f("upgLineRoot_", upgLineRoot_);
    f("upgIcon_", upgIcon_, 4);
    f("upgSp_", upgSp_);
    f("skillunlockIcon_", skillunlockIcon_);
}

// Call it before refresh(): the view type decides which of the two states is shown, and the groups
// hidden here stay hidden until refresh() turns one of them on.
void ParamView::setup(TexClusterForImage::ManagerRoot* texMngr, ViewType viewType, bool withUpg) {
    icon_->setup(texMngr);
    name_->setup(texMngr);
    viewType_ = viewType;
    withUpg_ = withUpg;
    if (upgLineRoot_) upgLineRoot_->setActive(withUpg);
    rectTransform()->setHeight(withUpg ? withUpgHeight_ : noUpgHeight_);
    for (const auto& group : {charStatus_.obj, wepStatus_.obj, equipStatus_.obj}) group->setActive(false);
}

// What it would be worth in that state; none for what has no level.
static std::optional<LvData> levelAt(const UserData::BaseWithLvData& data, const ParamView::State& state) {
    // The kind is found by dynamic_cast because each class has its own static calculation. The
    // values come from the tables' id and the given state, not from the record's present level, so
    // states that the thing has not reached can be asked for too.
    if (dynamic_cast<const UserData::Chara*>(&data))
        return UserData::Chara::getBaseParamFromLevel(data.Id(), state.lv, state.upgCnt, 0, {});
    if (dynamic_cast<const UserData::Wep*>(&data))
        return UserData::Wep::getBaseParamFromLevel(data.Id(), state.lv, state.upgCnt, 0, {}, int16_t(state.quality));
    if (dynamic_cast<const UserData::Equip*>(&data))
        return UserData::Equip::getBaseParamFromLevel(data.Id(), state.lv, state.upgCnt, 0, {}, int16_t(state.quality));
    return {};
}

template <class Get>
void ParamView::show(const Row& row, const Levels& levels, Get get) {
    const bool isAdd = viewType_ == ViewType::Delta;
    row->setup(get(isAdd ? levels.from : levels.to), get(levels.to) - get(levels.from), isAdd);
}

void ParamView::refresh(const Data& data, const State& from, const State& to) {
    // Data is compared as a pointer. A record that was changed in place is therefore drawn anew
    // only if the states passed in differ as well.
    if (data == data_ && from == from_ && to == to_) return;
    data_ = data;
    from_ = from;
    to_ = to;
    icon_->load(data.get());
    name_->setName(data->Id());
    // Equal states need one calculation only; each difference is then 0 and the rows hide their
    // variation.
    const auto before = levelAt(*data, from), after = from == to ? before : levelAt(*data, to);
    if (!before || !after) return Diagnostics::Error::stop("");
    const Levels levels{*before, *after};
    // The highest level has no variation of its own, so it is taken from the state whose values
    // are the main ones: the present one for Delta, the reached one for Trans.
    const LvData& shown = viewType_ == ViewType::Delta ? *before : *after;

    const bool isChara = dynamic_cast<const UserData::Chara*>(data.get());
    const bool isWeapon = dynamic_cast<const UserData::Wep*>(data.get());
    charStatus_.obj->setActive(isChara);
    wepStatus_.obj->setActive(isWeapon);
    equipStatus_.obj->setActive(!isChara && !isWeapon);
    // Generic over the group, because the three status structs share no base but all have lv and
    // maxlv.
    const auto common = [&](auto& group) {
        show(group.lv, levels, [](const LvData& d) { return d.Lv(); });
        group.maxlv->setValue(shown.MaxLv());
    };
    if (isChara) {
        common(charStatus_);
        show(charStatus_.hp, levels, [](const LvData& d) { return d.Hp(); });
        show(charStatus_.latk, levels, [](const LvData& d) { return d.LAtk(); });
        show(charStatus_.satk, levels, [](const LvData& d) { return d.SAtk(); });
        show(charStatus_.def, levels, [](const LvData& d) { return d.Def(); });
    } else if (isWeapon) {
        common(wepStatus_);
        const auto* line = Singleton<Weapon_BaseTableAccessor>::Instance()->get(data->Id());
        // A weapon that the table does not know counts as not long, and so shows satk.
        showWeapon(levels, line && line->category == Weapon_BaseTableAccessor::Category::Long);
    } else {
        common(equipStatus_);
        show(equipStatus_.hp, levels, [](const LvData& d) { return d.Hp(); });
        show(equipStatus_.def, levels, [](const LvData& d) { return d.Def(); });
        show(equipStatus_.spd, levels, [](const LvData& d) { return d.Spd(); });
    }
    if (skillunlockIcon_) skillunlockIcon_->setActive(false);
    if (!withUpg_) return;
    // In Trans the steps are already made, so done equals to.upgCnt and the middle sprite does not
    // occur.
    const int done = viewType_ == ViewType::Delta ? from.upgCnt : to.upgCnt;
    // Going from 1 to 2 in Delta, icon 0 is done, icon 1 is to come and the rest are empty. The
    // loop runs over the icons, so a count above their number just fills them all.
    for (int i = 0; i < int(upgIcon_.size()); i++)
        upgIcon_[size_t(i)]->setSprite(upgSp_[i < done ? 0 : i < to.upgCnt ? 1 : 2].get());
}

// Both attack rows are filled, but only the one that fits the weapon's range is left visible.
void ParamView::showWeapon(const Levels& levels, bool isLong) {
    WepStatus& s = wepStatus_;
    show(s.latk, levels, [](const LvData& d) { return d.LAtk(); });
    show(s.satk, levels, [](const LvData& d) { return d.SAtk(); });
    s.latk->object()->setActive(isLong);
    s.satk->object()->setActive(!isLong);
    using Attributes = Helper::CalcCharacterParameter::AttrParam;
    const auto strongest = [isLong](const LvData& data) {
        const Attributes attributes(&data, nullptr);
        return isLong ? attributes.infoL : attributes.infoS;
    };
    const auto from = strongest(levels.from), to = strongest(levels.to);
    // Index 0 means no attribute. The starting state decides on the icon, the colour and whether
    // the row shows at all, in both views; the target state gives only its value.
    const bool isAdd = viewType_ == ViewType::Delta, hasAttribute = from.index != 0;
    s.atr->object()->setActive(hasAttribute);
    s.attrIcon_->setIdx(hasAttribute ? from.index : -1);
    s.atr->setup((isAdd ? from : to).value, to.value - from.value, isAdd);
    if (hasAttribute) s.atr->setValueColor(s.attrTextColor_->getColor(from.index));
}

// --- the level that is aimed at

void LevelLabel::fields(engine::Fields& f) {
    f("numLbl_", numLbl_);
    f("numLblCG_", numLblCG_);
    f("maxMark_", maxMark_);
    f("fadeLength_", fadeLength_);
}

LevelLabel::SlideParam LevelLabel::SlideParam::calcFadeInPosAlpha(float time) {
    // Past its time the fade rests at its end, in place and opaque, so timeCnt_ may go on growing
    // without harm.
    if (time > FI_TIME_LEN) return {0, 1};
    const float t = time / FI_TIME_LEN;
    // The offset slows down towards 0 while alpha rises evenly. Halfway, t is 0.5 and t * (2 - t)
    // is 0.75, so the offset is -0.3 + 0.225 = -0.075 with alpha 0.5.
    return {-FI_POS_LEN_RATE + FI_POS_LEN_RATE * t * (2 - t), t};
}

LevelLabel::SlideParam LevelLabel::SlideParam::calcFadeOutPosAlpha(float time) {
    if (time > FO_TIME_LEN) return {0, 0};
    const float t = time / FO_TIME_LEN;
    // The mirror of the fade-in: it starts slowly from the resting place. Halfway the offset is
    // 0.3 * 0.25 = 0.075 with alpha 0.5.
    return {FO_POS_LEN_RATE * t * t, 1 - t};
}

void LevelLabel::update(float dt, int val) {
    // Only a step onto the highest level or away from it restarts the fades. Going from 5 to 6
    // below it changes the number with no movement.
    const bool isSwitched = val != val_ && (val == maxLv_ || val_ == maxLv_);
    timeCnt_ = isSwitched ? 0 : timeCnt_ + dt;
    val_ = val;
    // The resting places are read once, before the first offset is applied. Reading them on later
    // calls would add the offsets up and let the label drift.
    if (!defPosN_) {
        defPosN_ = numLbl_->rectTransform()->anchoredPosition();
        defPosM_ = maxMark_->rectTransform()->anchoredPosition();
    }
    const bool isMost = val_ == maxLv_;
    const SlideParam in = SlideParam::calcFadeInPosAlpha(timeCnt_), out = SlideParam::calcFadeOutPosAlpha(timeCnt_);
    const SlideParam &number = isMost ? out : in, &mark = isMost ? in : out;
    // On the highest level the number is on its way out, so it shows the level below. With a
    // maximum of 80, 79 fades out while the mark fades in.
    numLbl_->setValue(isMost ? val_ - 1 : val_);
    numLblCG_->setAlpha(number.alpha);
    maxMark_->setColour({1, 1, 1, mark.alpha});
    numLbl_->rectTransform()->setAnchoredPosition(*defPosN_ + engine::Vector2{0, number.offset * fadeLength_});
    maxMark_->rectTransform()->setAnchoredPosition(*defPosM_ + engine::Vector2{0, mark.offset * fadeLength_});
}

// --- bars

void Gauge::fields(engine::Fields& f) {
    f("bar_", bar_, 3);
    f("easingHL_", easingHL_);
}

// Sets all targets to 0 and puts the bars there at once, so values have to be set after this call.
// The x offsets are kept because place() writes them back each time.
void Gauge::setup(float max) {
    max_ = max;
    tgtValue_.assign(bar_.size(), 0);
    defPos_.clear();
    for (const auto& bar : bar_) defPos_.push_back(bar->anchoredPosition().x);
    place(true);
}

void Gauge::eachUpdate() { place(false); }

void Gauge::place(bool isImmediate) {
    // The share of the remaining distance that is left after this frame; 0 makes the bars jump to
    // their targets.
    const float kept =
        isImmediate ? 0 : PMath::Statics::calcRateByHalfLife(easingHL_, Timer::Statics::fixedDeltaT(2, false));
    for (size_t i = 0; i < tgtValue_.size(); i++) {
        // A maximum of 0 or less gives an empty bar instead of a division by zero, and 150 of 100
        // is held at 1.
        const float rate = max_ > 0 ? std::clamp(tgtValue_[i] / max_, 0.f, 1.f) : 0;
        // The bar's own anchor serves as the memory of where it is. At 0.2 with a target of 0.6
        // and kept at 0.5, it moves to 0.4.
        const float x = rate + (bar_[i]->anchorMax().x - rate) * kept;
        // Both anchors get the same point, so the bar is shifted along its parent and not
        // stretched.
        bar_[i]->setAnchors({x, 0.5f}, {x, 0.5f});
        bar_[i]->setAnchoredPosition({defPos_[i], 0});
    }
}

// --- running marks

void SlidingAnimCursor::fields(engine::Fields& f) {
    f("elem_", elem_, 3);
    f("speed_", speed_);
    f("alphaCurve_", alphaCurve_);
}

void SlidingAnimCursor::eachUpdate() {
    // With a single mark, n - 1 below would be 0.
    if (elem_.size() < 2) return;
    timeCount_ += Timer::Statics::fixedDeltaT(2, false) * speed_;
    // Keeps the count from -0.5 up to 0.5, so 0.6 becomes -0.4. At the wrap each mark falls back
    // by one place, onto the spot its predecessor has just reached, and the row seems to run on
    // without end.
    timeCount_ -= std::floor(timeCount_ + 0.5f);
    const float n = float(elem_.size());
    for (size_t i = 0; i < elem_.size(); i++) {
        // With three marks and a count of 0.4, the last one has at = 2.4, so y = 1.2, a little
        // past the column's end, and its alpha is read at 2.9 / 3, about 0.97. The wrap thus
        // happens where the default curve is near 0.
        const float at = float(i) + timeCount_, y = at / (n - 1);
        elem_[i]->rectTransform()->setAnchors({0.5f, y}, {0.5f, y});
        elem_[i]->rectTransform()->setAnchoredPosition({});
        elem_[i]->setColour({1, 1, 1, alphaCurve_.evaluate((at + 0.5f) / n)});
    }
}

}
