/*
 * Shows the parts of the story as a row of pages to flip through, with ways to the frontier and to
 * the event beside it. preLoadingProcess asks the server for story and event parts at once and
 * keeps them in the static backableData_g; setup needs that list, because resetupList builds the
 * row from it. Focus changes come back from the holder to set pageIndex_ and the arrow buttons,
 * and each element fades and hides its image by how far it is in view. The chosen part is saved,
 * so that the next visit opens on it.
 */
#include "screens/quest/lists/StoryTop.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/Suppression.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/quest/lists/Guide.h"
#include "screens/quest/lists/Sorted.h"
#include "sound/Player.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::StoryTop {

using base::Hash;
using base::Value;
using Mode = Common::Suppression::Mode;

// --- a part

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(const WebApi::Decoder::CommonQuestPartInfoType& part) : id(StrId::cnv(part.PartId())) {
    const auto& parts = *Singleton<Story_Quest_PartTableAccessor>::Instance();
    title = Configs::getMessageStr(parts.getName(id));
    desc = Configs::getMessageStr(parts.getDesc(id));
    sortPriority = parts.getSortPriority(id);
    titleIndex = parts.getTitleIndex(id);
    iconName_ = parts.getIcon(id);
    const int64_t status = part.Status();
    // Checked before the cast, since the status comes from the server. A 2 is taken as it is; a 4
    // or a -1 is warned of and shown as Played.
    const bool isKnown = status >= 0 && status <= 3;
    if (!isKnown) Diagnostics::Error::warn("invalid status:" + std::to_string(status));
    playStatus = isKnown ? PlayStatus(status) : PlayStatus::Played;
}

void Elem::fields(engine::Fields& f) {
    ElementCore::fields(f);
    f("title_", title_);
    f("ttlIndexLbl_", ttlIndexLbl_);
    f("desc_", desc_);
    f("playStatusRoot_", playStatusRoot_, 4);
    f("animRoot_", animRoot_);
    f("canvasGroup_", canvasGroup_);
    f("showImgVisRateMin_", showImgVisRateMin_);
    f("pvrRate_", pvrRate_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& entry) {
    ElementBase::reset(parent, entry);
    const auto info = Info();
    title_->setText(info->title);
    // Two digits at least: 7 becomes 07, 12 stays 12.
    ttlIndexLbl_->setText((info->titleIndex < 10 ? "0" : "") + std::to_string(info->titleIndex));
    desc_->setText(info->desc);
    for (size_t i = 0; i < playStatusRoot_.size(); i++) playStatusRoot_[i]->setActive(int(i) == int(info->playStatus));
    // An element that is set up again for another part would otherwise start with the scale its
    // last one had.
    animScale_ = 1;
}

void Elem::update(float dt) {
    ElementBase::update(dt);
    // Held, it jumps to the held scale; let go, its distance from 1 shrinks by a rate that depends
    // on dt. From 0.9 a rate of 0.5 gives 1 - 0.1 * 0.5 = 0.95, so the speed doesn't hang on the
    // frame rate.
    animScale_ =
        IsHolded() ? HOLDED_SCALE : 1 + (animScale_ - 1) * PMath::Statics::calcRateByHalfLife(HOLD_FADE_HL, dt);
    animRoot_->setLocalScale({animScale_, animScale_, animScale_});
}

void Elem::setPotisionVisRate(float rate) {
    // Stored before the call below, because setVisibleImage compares visRate_ with the minimum.
    const float before = std::exchange(visRate_, rate);
    // Acts just when the rate crosses the minimum: with 0.3, going from 0.2 to 0.4 sets the image
    // anew, going from 0.4 to 0.5 doesn't. Without a parent there is no holder to ask whether
    // images are wanted.
    if ((before < showImgVisRateMin_) != (rate < showImgVisRateMin_) && Parent())
        setVisibleImage(static_cast<ScrollHolder*>(Parent())->VisibleImage());
    // pvrRate_ makes the element reach full opacity before it is wholly in view: with 2, a rate of
    // 0.4 gives 0.8, and from 0.5 on the clamp holds it at 1.
    canvasGroup_->setAlpha(std::clamp(rate * pvrRate_, 0.f, 1.f));
}

// Both must agree, so a holder that turns its images on doesn't bring up those of elements that
// are hardly in view.
void Elem::setVisibleImage(bool visible) { ElementBase::setVisibleImage(visible && showImgVisRateMin_ < visRate_); }

void ScrollHolder::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("elementPrefab_", elementPrefab_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, Told onTapped,
                         std::function<void(Hash id)> onFocusChange) {
    setupCore(texMngr, elementPrefab_, nullptr, std::move(onTapped));
    onFocusChange_ = std::move(onFocusChange);
}

void ScrollHolder::push(const Info& info) {
    // Puts the highest priority first. Into 30, 20, 10 a new 20 passes the 10 and stops behind the
    // old 20, which gives 30, 20, 20, 10.
    pushSorted(*this, info, [](const ElemInfo& a, const ElemInfo& b) { return a.sortPriority < b.sortPriority; });
}

void ScrollHolder::onFocusChanged(Sub::UI::FastScrollHolder::InnerElemData& from,
                                  Sub::UI::FastScrollHolder::InnerElemData& to) {
    HolderBase::onFocusChanged(from, to);
    if (onFocusChange_) onFocusChange_(infoOf(&to)->id);
}

}

// --- the page

COMPONENT(Main)

constexpr const char* SelectedKey = "QT_ST_SELID"; // the part that she chose last

void Main::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("toNextButton_", toNextButton_);
    f("toPrevButton_", toPrevButton_);
    f("toFrontierButton_", toFrontierButton_);
    f("toEventButton_", toEventButton_);
    f("newOpenAnim_", newOpenAnim_);
}

engine::Stream<engine::Unit> Main::StaticParameters::preLoadingProcess(const engine::Unit&) {
    if (backableData_g.partDataList && !forceReload_) return engine::Stream<engine::Unit>::value({});
    forceReload_ = false;
    const int story = QuestType::SingleQuest()->Index(), event = QuestType::SingleEvent()->Index();
    // One request with two conditions, so the answer mixes both types and is sorted out by type
    // below.
    return WebApi::Caller::api_quest_get_parts({{"conditions", Value::list({Value::map({{"quest_type", story}}),
                                                                            Value::map({{"quest_type", event}})})}})
        .map([=](const WebApi::Decoder::Api::Quest::GetParts& answer) {
            const auto& stories = *Singleton<Story_Quest_PartTableAccessor>::Instance();
            const auto& events = *Singleton<Update_Quest_PartTableAccessor>::Instance();
            auto& parts = backableData_g.partDataList.emplace();
            // Cleared with each answer, so an event part that the server no longer names doesn't
            // linger.
            backableData_g.eventPartId = {};
            for (const auto part : answer.Result().Parts()) {
                const std::string id = part.PartId().value_or("");
                // Parts that the tables lack are left out, because ElemInfo takes title, icon and
                // priority from there.
                if (part.QuestType() == story && stories.containsKey(id)) parts.push_back(part);
                // The first known event part in the server's order wins; later ones are passed
                // over.
                if (part.QuestType() == event && events.containsKey(id) && backableData_g.eventPartId == Hash())
                    backableData_g.eventPartId = StrId::cnv(id);
            }
        });
}

void Main::setup(OnPart onChangePart, OnPart onSelected, OnPart onEvent, OnPart onFrontier) {
    holder_->setup(
        texManager_,
        [onSelected](const Holder::ScrollHolder::Info& part) {
            Sound::Player::playSE("button_positive");
            AppInfo::saveString(SelectedKey, std::to_string(part->id.value));
            onSelected(part->id);
        },
        [this, onChangePart](Hash id) {
            pageIndex_ = findPageFromId(id);
            checkPageChangeBtn();
            onChangePart(id);
        });
    // A missing or unreadable entry becomes 0. An id that isn't in the list makes findPageFromId
    // fall back to the first page.
    const Hash selected{base::tryParse<uint32_t>(AppInfo::loadString(SelectedKey)).value_or(0)};
    resetupList(selected);
    // resetupList may have gone to a newly opened part or to the first one instead of the saved
    // one, so the caller is told what pageIndex_ really points to.
    const auto shown = holder_->infoOf(holder_->elemDataAt(pageIndex_));
    onChangePart(shown ? shown->id : selected);
    // The row runs from high priority to low, so the next part lies towards the front and the
    // previous one towards the end.
    toNextButton_->onClick.add([this] { holder_->snapPrev(false); });
    toPrevButton_->onClick.add([this] { holder_->snapNext(false); });
    setupWays(std::move(onEvent), std::move(onFrontier));
    guide(std::move(onSelected));
}

void Main::resetupList(Hash id) {
    // The exchange empties newPartId, so the opening animation plays once. The new part takes the
    // place of the saved choice and is saved itself.
    if (const Hash opened = std::exchange(backableData_g.newPartId, Hash()); opened != Hash()) {
        id = opened;
        AppInfo::saveString(SelectedKey, std::to_string(id.value));
        newOpenAnim_->setTrigger("New");
    }
    holder_->removeAll();
    for (const auto& part : *backableData_g.partDataList) holder_->push(std::make_shared<Holder::ElemInfo>(part));
    pageIndex_ = findPageFromId(id);
    checkPageChangeBtn();
    // The position runs from 0 to 1: page 2 of five parts is 2 / 4 = 0.5. A single part would
    // divide by zero, hence the test.
    holder_->resetViewPos(holder_->ElemNum() > 1 ? float(pageIndex_) / float(holder_->ElemNum() - 1) : 0);
}

int Main::findPageFromId(Hash id) const {
    const auto parts = holder_->Elements();
    for (size_t i = 0; i < parts.size(); i++)
        if (parts[i]->id == id) return int(i);
    return 0;
}

void Main::checkPageChangeBtn() {
    // Each arrow hides at its end of the row. With three parts, page 0 has just toPrevButton_,
    // page 1 has both and page 2 just toNextButton_.
    toNextButton_->object()->setActive(pageIndex_ > 0);
    toPrevButton_->object()->setActive(pageIndex_ < holder_->ElemNum() - 1);
}

// --- beside the story

static bool isOpen(Mode mode) { return Common::Suppression::Instance()->isEnable(mode); }

void Main::setupWays(OnPart onEvent, OnPart onFrontier) {
    const bool knowsFrontier = !Lessons::isAtFrontier("fro_init");
    const bool knowsRooms = UserStatus::Instance()->tutorialData.isFinishedFlag("multi_unlock");
    toFrontierButton_->onClick.add([onFrontier] { onFrontier(base::hashName("fro_std_001")); });
    toEventButton_->onClick.add([onEvent] {
        // Asked again at the tap, since the state of the button was set once in setup and the mode
        // may have been closed since.
        if (SubPageRoot::checkSuppression(Mode::Event, "SYSTEM_MSG_SPR_QUE_EVENT")) onEvent(backableData_g.eventPartId);
    });
    // Knowing either one shows both buttons, while each is enabled on its own terms: with the
    // rooms unlocked but not the frontier, she sees both and can't use the frontier's.
    toFrontierButton_->object()->setActive(knowsFrontier || knowsRooms);
    toEventButton_->object()->setActive(knowsFrontier || knowsRooms);
    toFrontierButton_->setInteractable(knowsFrontier && isOpen(Mode::Frontier));
    toEventButton_->setInteractable(isOpen(Mode::Event) && backableData_g.eventPartId != Hash() && knowsRooms);

    // While the mode is open, the button is disabled just because the lesson hasn't come so far,
    // and the mask, if there is one, takes care of that. With the mode closed, a tap gives the
    // suppression message instead.
    if (isOpen(Mode::Frontier)) {
        if (auto* mask = Common::TutorialMask::Root::Instance())
            mask->setDisblBtnHitokoe(toFrontierButton_, "htk_disbtn_frontier");
    } else {
        toFrontierButton_->OnClickDisabled.add(
            [] { SubPageRoot::checkSuppression(Mode::Frontier, "SYSTEM_MSG_SPR_FRO"); });
    }
    toEventButton_->OnClickDisabled.add([] {
        // The button can be disabled for three reasons. If the mode isn't the cause, there is no
        // event part or the rooms aren't unlocked yet, and the toast answers for both.
        if (SubPageRoot::checkSuppression(Mode::Event, "SYSTEM_MSG_SPR_QUE_EVENT"))
            Common::Toast::tell("TOAST_MSG_SINGLE_EVENT_NOTING");
    });
}

void Main::guide(OnPart onSelected) {
    // The lesson about a section goes before the one about the frontier. It reads the list's
    // elements, so setup has to fill the list first. The part's id is copied, as section doesn't
    // live until the tap.
    if (const auto section = Guide::section(); section && Guide::canReach(holder_, section->partId))
        start(Guide::point(holder_, section->partId, "MAIN_QUEST_SELECT_PART",
                           [onSelected, part = section->partId] { onSelected(part); }));
    else if (Lessons::isAtFrontier("fro_open") && isOpen(Mode::Frontier))
        start(guideToFrontier(toFrontierButton_));
}

engine::Routine Main::guideToFrontier(engine::Ref<::UI::UIFlipButton> button) {
    auto* mask = Guide::Mask::Instance();
    if (!mask) co_return;
    co_await mask->blockWaitSt(1.0)({});
    co_await mask->showArrow(button.get(), "FRONTIER_ARW_40_1", true, Guide::Mask::Mode::Block);
    // Comes after the arrow has been waited for, so a guide that is cut short leaves the lesson's
    // step where it was.
    co_await mask->advanceFroTutoStep();
}

}
