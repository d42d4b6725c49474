/*
 * Runs the banner strip of the home menu, from reading a banner's table row to opening the page a
 * tap leads to. Holder's setup stores the end times under hashed banner ids, push adds the pages,
 * and resetViewPos then writes the first date label without a fade. After that each change of
 * focus is reported to the owner and fades between two labels. A tap ends in transPage, which
 * chooses the destination by the banner's type.
 */
#include "screens/home/menu/BannerList.h"
#include "core/Singleton.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "math/NTween.h"
#include "sound/Player.h"
#include "tables/home/BannerTableAccessor.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/WebViewManager.h"
#include "user/Lessons.h"

namespace Sub::UI::FastScrollHolder {
ENUM_NAMES(HolderBase::ScrollDirectionType, {"Horizontal", 0}, {"Vertical", 1})
}

namespace Pages::Frame::HomeTop::Menu::BannerList {

using base::Hash, base::hashName;

COMPONENT(Elem)
COMPONENT(Holder)

// --- a banner

ElemInfo::ElemInfo(Hash id) : id(id) {
    // The type is cast from the table's number without a check. A number that is none of the
    // enum's matches no case in transPage, so a tap on such a banner only plays the sound.
    const auto table = Singleton<BannerTableAccessor>::Instance();
    type = Mode(table->getType(id));
    webviewId = table->getWebviewId(id);
    value = table->getValue(id);
    spriteName_ = table->getResource(id);
}

void Elem::fields(engine::Fields& f) {
    ElementCore::fields(f);
    f("rootCG_", rootCG_);
}
void Elem::setPotisionVisRate(float rate) {
    ElementBase::setPotisionVisRate(rate);
    if (rootCG_) rootCG_->setAlpha(rate);
}

// --- until when

void Holder::ExpireAt::fields(engine::Fields& f) {
    f("dateCG_", dateCG_, 2);
    f("date_", date_, 2);
    f("none_", none_, 2);
}

void Holder::ExpireAt::setup(const Records& bannerList) {
    // A banner that has dropped out of the list mustn't leave its old end time behind.
    map_.clear();
    // A banner without an end is stored as 0 rather than left out, so setLabel still asks
    // getRemDuraStr about it, and the text that comes back decides.
    if (bannerList)
        for (const auto banner : bannerList)
            map_[hashName(banner.BannerId().value_or(""))] = banner.EndAt().value_or(0);
    // The empty id gives an empty text, so the labels go off and the none_ images come on until a
    // banner is in focus.
    for (int i = 0; i < int(date_.size()); ++i) setLabel(i, {});
    isFront_ = true;
}

// The caller must keep idx below date_.size(). Only none_ is checked here, as it may hold fewer
// entries.
void Holder::ExpireAt::setLabel(int idx, Hash id) {
    const auto end = map_.find(id);
    const std::string text =
        id.value && end != map_.end() ? Common::TimeG::ExpireChecker::getRemDuraStr(end->second) : "";
    if (const auto& label = date_[size_t(idx)]) {
        label->object()->setActive(!text.empty());
        if (!text.empty()) label->setText(text);
    }
    if (size_t(idx) < none_.size() && none_[size_t(idx)]) none_[size_t(idx)]->object()->setActive(text.empty());
}

// The label in front gets the share and the other one the rest: at 0.25 they stand at 0.25 and
// 0.75. With fewer than two groups there is nothing to fade between.
void Holder::ExpireAt::setAlpha(float front) const {
    if (dateCG_.size() < 2) return;
    dateCG_[isFront_ ? 0 : 1]->setAlpha(front);
    dateCG_[isFront_ ? 1 : 0]->setAlpha(1 - front);
}

// With reverse the labels change roles before the text is written. If label 0 was in front, label
// 1 gets the new text and fades in while label 0 goes out with its old text. Without reverse the
// front label is rewritten in place.
void Holder::switchDate(Hash id, bool reverse, bool immediate) {
    if (expireAt_.date_.size() < 2) return;
    if (reverse) expireAt_.isFront_ = !expireAt_.isFront_;
    expireAt_.setLabel(expireAt_.isFront_ ? 0 : 1, id);
    // Drops a fade still under way, which would otherwise go on setting alphas after an immediate
    // switch.
    dateFade_ = nullptr;
    if (immediate) return expireAt_.setAlpha(1);
    engine::track<float>(dateFade_,
                         PMath::NTween::tweenAsObservable(0.25f, 0, 1, PMath::NTweener::easeInOut).bindTo(*this),
                         [this](float share) { expireAt_.setAlpha(share); });
}

// --- the list

void Holder::fields(engine::Fields& f) {
    HolderCore::fields(f);
    f("elementPrefab_", elementPrefab_);
    f("scrollDirection_", scrollDirection_);
    f("toNextButton_", toNextButton_);
    f("toPrevButton_", toPrevButton_);
    f("useSnapBtn_", useSnapBtn_);
    f("expireAt_", expireAt_);
}

void Holder::created() {
    HolderCore::created();
    if (toNextButton_) toNextButton_->onClick.add([this] { snapPrev(false); }); // it runs from right to left
    if (toPrevButton_) toPrevButton_->onClick.add([this] { snapNext(false); });
}

// Call it before resetViewPos, which looks its banner up in the map that is filled here.
void Holder::setup(TexClusterForImage::ManagerRoot* texMngr, const Records& bannerList,
                   std::function<void(Hash)> onBannerChange) {
    onBannerChange_ = std::move(onBannerChange);
    setupCore(texMngr, elementPrefab_, nullptr, [](const Info& info) { transPage(*info); });
    expireAt_.setup(bannerList);
}

// The base is named outright because Holder's own pushBack throws.
void Holder::push(Info info) { HolderBaseT::pushBack(info); }

// At 1 or more the label belongs to the last page, below that to the current one. In an empty list
// there is no info, and the label stays as it is.
void Holder::resetViewPos(float posRate) {
    HolderBase::resetViewPos(posRate);
    // Before its first frame it doesn't know where its pages are.
    if (const Info info = posRate >= 1 ? infoOf(lastElemData()) : CurrentPageInfo()) switchDate(info->id, false, true);
}

void Holder::eachUpdate() {
    HolderCore::eachUpdate();
    // Decided anew in each update, so the arrows appear once a second page has been pushed.
    for (const auto& arrow : {toNextButton_, toPrevButton_})
        if (arrow) arrow->object()->setActive(useSnapBtn_ && ElemNum() > 1);
}

void Holder::onFocusChanged(Sub::UI::PagingScrollHolder::InnerElemData& src,
                            Sub::UI::PagingScrollHolder::InnerElemData& dst) {
    // The base class hears of the change only while isHoldingNow_ is set, but the owner and the
    // date label follow each change.
    if (isHoldingNow_) HolderCore::onFocusChanged(src, dst);
    const Hash id = infoOf(&dst)->id;
    if (onBannerChange_) onBannerChange_(id);
    switchDate(id, true, false);
}

// --- where it leads

static void openQuests(Frame::QuestTop::FirstPageType first, Hash partId, Hash chapId) {
    using Mode = Common::Suppression::Mode;
    // For a chapter list partId carries the banner's value and chapId stays empty. For a section
    // list both are filled.
    auto param = std::make_shared<Frame::QuestTop::BootupPageOpenParam>();
    param->firstPage = first;
    param->partId = partId;
    param->chapId = chapId;
    FramePageController::manualTrans(PageType::QuestTopPage, {Mode::Quest, Mode::Event},
                                     FramePageController::Trans::StoryQuest, param,
                                     {"SYSTEM_MSG_SPR_QUE_SGL", "SYSTEM_MSG_SPR_QUE_EVENT"});
}

void Holder::transPage(const ElemInfo& info) {
    using First = Frame::QuestTop::FirstPageType;
    ::Sound::Player::playSE("button_positive");
    // What the value names depends on the type: a part for GotoEvSglChapList, a chapter for
    // GotoEvSglSecList. An empty text becomes the empty id and isn't hashed.
    const Hash value = info.value.empty() ? Hash() : hashName(info.value);
    switch (info.type) {
    case ElemInfo::OpenURL: return WebView::Manager::create(info.webviewId, nullptr);
    case ElemInfo::GotoEvSglChapList:
        // Until the lesson is learned the banner opens its web page instead of the event quests.
        if (!Lessons::hasLearned("multi_unlock")) return WebView::Manager::create(info.webviewId, nullptr);
        return openQuests(First::EventChapList, value, {});
    case ElemInfo::GotoEvSglSecList:
        if (!Lessons::hasLearned("multi_unlock")) return WebView::Manager::create(info.webviewId, nullptr);
        // The banner names only the chapter, so its part is looked up in the chapter table.
        return openQuests(First::EventSecList,
                          Singleton<Update_Quest_ChapterTableAccessor>::Instance()->getPartId(value), value);
    case ElemInfo::GotoStory:
    case ElemInfo::GotoSingle:
    case ElemInfo::GotoFrontier: FramePageController::transQuestPage(false, false); return;
    case ElemInfo::GotoMulti: FramePageController::transQuestPage(true, false); return;
    // Rows that still carry one of the OLD_ types open the same page as GotoGacha.
    case ElemInfo::GotoGacha:
    case ElemInfo::OLD_GotoAcsGacha:
    case ElemInfo::OLD_GotoCosGacha:
    case ElemInfo::OLD_GotoSsnGacha: FramePageController::transGachaPage(value, true); return;
    }
}

}
