/*
 * Shows single values of a character on blocks that turn over to change, and a clock with the time
 * of day. A block is first filled by init, which shows its value at once. After that the owner
 * sets prmType and calls update each frame; update notices the difference, starts a turn and swaps
 * the content while the back is in view. The clock needs no such care, as it reads the server's
 * local time on its own update.
 */
#include "screens/gacha/view/ParamBlocks.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Texture.h"
#include "math/NTweener.h"
#include "ui/UIImageEx.h"
#include "ui/text/CountdownTimer.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include <cmath>
#include <numbers>

namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI::Normal {

COMPONENT(OnePrmBlock)
COMPONENT(Clock)

// --- a value

void OnePrmBlock::fields(engine::Fields& f) {
    f("title_", title_);
    f("icon_", icon_);
    f("value_", value_);
    f("sprites_", sprites_);
    f("fadeTLen_", fadeTLen_);
    f("ttlPosWithIcon_", ttlPosWithIcon_);
    f("ttlPosNoIcon_", ttlPosNoIcon_);
}

// Both types are set alike and the count is put at its end, so the next update sees neither a
// change nor a running turn. The view is refreshed before show, which reads iconVis_.
void OnePrmBlock::init(std::shared_ptr<UserData::Chara> chara, PrmType type) {
    prmType = lastPrmType_ = type;
    chara_ = std::move(chara);
    refreshView();
    timeCnt_ = fadeTLen_;
    show(true, 1);
}

static std::pair<const char*, int> titleAndValue(const UserData::LvData& data, OnePrmBlock::PrmType type) {
    using Type = OnePrmBlock::PrmType;
    switch (type) {
    case Type::Hp: return {"P_GCH_MSG_TOP_PRMPNL_HP", data.Hp()};
    case Type::LAtk: return {"P_GCH_MSG_TOP_PRMPNL_LATK", data.LAtk()};
    case Type::SAtk: return {"P_GCH_MSG_TOP_PRMPNL_SATK", data.SAtk()};
    case Type::Def: return {"P_GCH_MSG_TOP_PRMPNL_DEF", data.Def()};
    case Type::Spd: return {"P_GCH_MSG_TOP_PRMPNL_SPD", data.Spd()};
    case Type::Cost: return {"P_GCH_MSG_TOP_PRMPNL_COST", data.Cost()};
    }
    Diagnostics::Error::warn("");
    return {"", 0};
}

void OnePrmBlock::refreshView() {
    const size_t type = size_t(prmType);
    // A type beyond the end of the list and an empty entry both mean no icon; the title then moves
    // to its other x position and keeps its y.
    engine::Sprite* sprite = type < sprites_.size() ? sprites_[type].get() : nullptr;
    iconVis_ = sprite;
    if (sprite) {
        icon_->setSprite(sprite);
        icon_->setNativeSize();
    }
    title_->rectTransform()->setAnchoredPosition(
        {iconVis_ ? ttlPosWithIcon_ : ttlPosNoIcon_, title_->rectTransform()->anchoredPosition().y});
    const auto [title, value] = titleAndValue(chara_->LvData(), prmType);
    title_->setText(Configs::getMessageStr(title));
    value_->setText(std::to_string(value));
}

// Its back is empty.
void OnePrmBlock::show(bool isFront, float height) {
    icon_->object()->setActive(isFront && iconVis_);
    title_->object()->setActive(isFront);
    value_->object()->setActive(isFront);
    transform()->setLocalScale({1, height, 1});
}

void OnePrmBlock::update(float dt) {
    constexpr float HalfTurns = 4;
    if (!chara_) return;
    // A change in the middle of a turn starts the count again from 0.
    if (std::exchange(lastPrmType_, prmType) != prmType) timeCnt_ = 0;
    if (timeCnt_ >= fadeTLen_) return;
    auto turned = [this] { return PMath::NTweener::easeInOutQuart(0, HalfTurns, timeCnt_ / fadeTLen_); };
    const float before = turned();
    timeCnt_ += dt;
    if (timeCnt_ >= fadeTLen_) {
        // A long frame can jump over the swap at half turn 1 and land at the end. The content is
        // then renewed here, and `before` prevents a second refresh if it was done already.
        if (before < 1) refreshView();
        return show(true, 1);
    }
    const float now = turned();
    if (before < 1 && now >= 1) refreshView();
    // The height is |cos(now * pi)|: 1 at 0, flat at 0.5, full again at 1. At 1, int(1.5) is odd,
    // so the back is shown and the swap goes unseen; the new value appears from 1.5 on.
    show(int(now + 0.5f) % 2 == 0, std::abs(std::cos(now * std::numbers::pi_v<float>)));
}

// --- the time

void Clock::fields(engine::Fields& f) { f("clock_", clock_); }

void Clock::setActive(bool active) {
    if (clock_) clock_->object()->setActive(active);
}

void Clock::eachUpdate() {
    if (!clock_ || !clock_->object()->isActive()) return;
    const base::DateTime now = Timer::ServerClock::CurrentLocal();
    // Seconds since midnight: 13:05:09 gives 46800 + 300 + 9 = 47109.
    clock_->setTotalSeconds(now.hour() * 3600 + now.minute() * 60 + now.second());
}

}
