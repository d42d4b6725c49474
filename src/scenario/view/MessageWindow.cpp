/*
 * Drives a dialogue window. created() indexes the balloons by name hash, initialize() ties the
 * text player to onWriting(), and setting() picks the balloon and fills in teller, speed and
 * scale. Pages then arrive at onWriting(), which measures the text, sizes the balloon around it
 * and reports where the window should go. currntBalloon_, setting_ and getAutoPos_ carry the
 * choices of setting() over to those later calls, so no balloon is fitted before setting() has
 * run.
 */
#include "scenario/view/MessageWindow.h"
#include "app/Configs.h"
#include "base/Regex.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Text.h"
#include "scenario/view/SelifBalloon.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/scenario/NpcTableAccessor.h"
#include "ui/text/StoryRubyPlayer.h"
#include "ui/text/StoryTextPlayer.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(MessageWindow)

using engine::Vector2, engine::Vector3;

void MessageWindow::fields(engine::Fields& f) {
    f("base_", base_);
    f("balloonBase_", balloonBase_);
    f("balloon_", balloon_);
    f("defaltBalloonName_", defaltBalloonName_);
    f("message_", message_);
    f("storyText_", storyText_);
    f("effectiveText_", effectiveText_);
    f("textAnimator_", textAnimator_);
    f("tellerName_", tellerName_);
    f("tellerNameBase_", tellerNameBase_);
    f("tellerPlate_", tellerPlate_);
    f("anim_", anim_, "0!: Open");
    f("visCG_", visCG_);
}

void MessageWindow::created() {
    balloonList_ = {};
    // Null entries are skipped. Two balloons with the same name hash are an error, because
    // setting() looks them up by that hash and could reach only one.
    for (const auto& balloon : balloon_)
        if (balloon && !balloonList_.add(balloon->NameHash(), balloon))
            return Diagnostics::Error::stop("同名の吹き出しが設定されています。");
}

void MessageWindow::initialize(TexClusterForImage::ManagerRoot*, EffectiveText::KeyWait processNextWait,
                               EffectiveText::Test next, bool defaultActive) {
    const auto writing = engine::whileAlive(*this, [this](const std::string& body) { onWriting(body); });
    if (effectiveText_) {
        // With a story text, pages are reported through storyText_->onWriting, set below. Without
        // one, the plain text takes the callback itself, so a page isn't reported twice.
        if (storyText_)
            effectiveText_->setup(storyText_, textAnimator_, std::move(processNextWait), std::move(next));
        else if (auto* plain = dynamic_cast<EffectiveTextEx*>(effectiveText_.get()))
            plain->setup(message_, textAnimator_, std::move(processNextWait), std::move(next), writing);
        effectiveText_->setAutoTextClear(false);
    }
    if (base_) base_->setActive(defaultActive);
    if (textAnimator_) textAnimator_->setSpeed(MESSAGE_SPEED_DEFAULT);
    if (storyText_) storyText_->onWriting = writing;
}

void MessageWindow::setting(const Setting& setting, bool userAnim, GetAutoPos getAutoPos) {
    setting_ = setting;
    isStray_ = setting.isStray;
    if (visCG_) visCG_->setAlpha(setting.isMessageVisible ? 1 : 0);
    if (!balloonList_.empty()) {
        for (const auto& balloon : balloon_)
            if (balloon) balloon->reset();
        // An unknown style falls back to the balloon named in defaltBalloonName_. If that is
        // missing too, currntBalloon_ becomes null, and onWriting() and the icon setters leave
        // everything as it is.
        const auto* wanted = balloonList_.find(setting.balloonStyle);
        if (!wanted) wanted = balloonList_.find(base::hashName(defaltBalloonName_));
        currntBalloon_ = wanted ? *wanted : nullptr;
        if (currntBalloon_) currntBalloon_->setup(setting.balloonTaill);
    }
    const std::string teller = tellerName(setting.tellerId, setting.tellerType);
    if (tellerName_) tellerName_->setText(teller);
    // The plate needs a name as well as the setting's consent: an id of 0, or one in neither
    // table, gives an empty name and hides it.
    if (tellerNameBase_) tellerNameBase_->setActive(!teller.empty() && setting.isTellerVisible);
    if (textAnimator_) {
        textAnimator_->setEnabled(userAnim);
        textAnimator_->setSpeed(setting.messageSpeed);
        if (UI::StoryRubyPlayer* ruby = storyText_ ? storyText_->Ruby() : nullptr) {
            ruby->setRubyAnim(userAnim);
            ruby->setBodyShowSpeed(setting.messageSpeed);
        }
    }
    // The font size is a scale on x and y, so 1 shows the text at its own size.
    if (message_) message_->transform()->setLocalScale({setting.fontSize, setting.fontSize, 1});
    getAutoPos_ = std::move(getAutoPos);
}

// Characters are looked up before NPCs, so an id found in both gives the character's name. The
// tables yield a key for Configs::getMessageStr(), not the text to show.
std::string MessageWindow::tellerName(base::Hash tellerId, Setting::TellerType type) {
    if (!tellerId.value) return "";
    const bool isHandle = type == Setting::TellerType::HandleName;
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const auto npcs = Singleton<NpcTableAccessor>::Instance();
    std::string key;
    if (charas->containsKeyHash(tellerId))
        key = isHandle ? Singleton<Ex_ActressTableAccessor>::Instance()->getHandleName(charas->getExActressId(tellerId))
                       : Singleton<ActressTableAccessor>::Instance()->getName(charas->getActressId(tellerId));
    else if (npcs->containsKeyHash(tellerId))
        key = isHandle ? npcs->getHandleName(tellerId) : npcs->getName(tellerId);
    return key.empty() ? "" : Configs::getMessageStr(key);
}

void MessageWindow::setWindowActive(bool active, const std::string& animState) {
    // Both effects come before the check of base_, so they also happen without one. The cast to
    // void gives the two branches the same type.
    active ? transform()->setLast() : void(isStray_ = false);
    if (!base_) return;
    base_->setActive(active);
    if (anim_ && !animState.empty()) anim_->setTrigger(animState);
}

// --- the balloon

void MessageWindow::onWriting(const std::string& body) {
    if (!base_ || !base_->isActive() || balloon_.empty()) return;
    std::string text = body;
    const Vector2 wanted = message_ ? message_->calcPreferredSize(text) : Vector2();
    if (!currntBalloon_ || !balloonBase_) return;
    const Vector2 margin = currntBalloon_->Margin(), least = currntBalloon_->MinMargin();
    // A text of 300 x 40 with a margin of 60 x 50 and a minimum of 200 x 120 gives 360 x 120. The
    // text is then put at (30, -40), half the spare room on each axis.
    const Vector2 size{std::max(wanted.x + margin.x, least.x), std::max(wanted.y + margin.y, least.y)};
    balloonBase_->setSize(size);
    if (message_)
        message_->rectTransform()->setAnchoredPosition({(size.x - wanted.x) * 0.5f, (size.y - wanted.y) * -0.5f});
    // An empty page still resizes the balloon but doesn't move the window.
    if (setting_.autoPosition && !body.empty() && getAutoPos_)
        getAutoPos_(calcInsidePos(setting_.autoPosition->dstPos, size).xy());
}

// One side's overflow moves it in; from both sides it goes to the middle.
static float inside(float at, float half, float low, float high) {
    // With a range of -100 to 100, a half size of 30 and a position of 90, the far edge is at 120,
    // so the result is 100 - 30 = 70.
    const bool isLow = at - half < low, isHigh = high < at + half;
    return isLow && isHigh ? 0 : isLow ? low + half : isHigh ? high - half : at;
}

Vector3 MessageWindow::calcInsidePos(Vector3 pos, Vector2 size) const {
    const engine::Transform* parent = transform()->parent();
    const engine::RectTransform* area = parent ? parent->asRect() : nullptr;
    // Without a parent that has a rect there is nothing to stay within, and the position comes
    // back unchanged.
    if (!area) return pos;
    const Vector2 middle = area->localPosition().xy(), half = area->size() / 2;
    return {inside(pos.x, size.x / 2, middle.x - half.x, middle.x + half.x),
            inside(pos.y, size.y / 2, middle.y - half.y, middle.y + half.y)};
}

void MessageWindow::setNextIconActive(bool active) {
    if (currntBalloon_) currntBalloon_->setNextIconActive(active);
}
void MessageWindow::setAutoIconActive(bool active) {
    if (currntBalloon_) currntBalloon_->setAutoIconActive(active);
}
void MessageWindow::setAutoIconProgress(float rate) {
    if (currntBalloon_) currntBalloon_->setAutoIconProgress(rate);
}

// Without an animator the text counts as fully shown, so nobody waits for it.
bool MessageWindow::IsPaused() const { return !textAnimator_ || !textAnimator_->isPlaying(); }

std::string MessageWindow::convTag(const std::string& text) {
    static const base::Regex tag("<.*?>", base::Regex::DotMatchesLineBreak);
    // Ruby tags are converted first, since removing the tags alone would leave the reading next to
    // its word. The lazy pattern ends at the first closing bracket, and a tag may span lines.
    return tag.replace(UI::StoryTextPlayer::convertRubyTag(text), "");
}

}
