/*
 * Holds what a list row knows of a chapter or a frontier map and draws it as a banner. Two
 * constructors bring the two kinds of server records into one ElemInfoBase, and the tables add the
 * order and the picture. ElemBody::firstInitialize() has to come before reset(), which takes such
 * an entry and shows either the picture with the time left or, before the start, a label with the
 * reason for waiting. Whether it has begun is worked out from status and server clock at each call
 * and not stored.
 */
#include "screens/quest/lists/ChapterEntry.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonQuest.h"
#include "tables/frontier/FrontierTableAccessor.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/TimeG.h"

namespace Pages::Frame::QuestTop::SubPages::FestaChapList::Holder {

COMPONENT(ElemBody)

using PlayStatus = ElemInfoBase::PlayStatus;

// 0 means something else for each kind of record: New for a chapter, Lock for a frontier. 1 to 4
// are cast straight to the enum, so 2 becomes Clear and the enum's order must stay. Other numbers
// give a warning and count as Played.
static PlayStatus statusOf(int64_t status, PlayStatus first) {
    if (status == 0) return first;
    if (status >= 1 && status <= 4) return PlayStatus(status);
    Diagnostics::Error::warn("invalid status:" + std::to_string(status));
    return PlayStatus::Played;
}

ElemInfoBase::ElemInfoBase(const WebApi::Decoder::CommonQuestChapterType& chapter)
    : questType(QuestType::getFromIndex(chapter.QuestType())),
      partId(StrId::cnv(chapter.PartId())),
      id(StrId::cnv(chapter.ChapterId())),
      isMulti(questType == QuestType::MultiEvent()),
      playStatus(statusOf(chapter.Status(), PlayStatus::New)),
      expireAt(chapter.ExpireAt().value_or(0)),
      startAt(chapter.StartAt().value_or(0)),
      bannerLabel(chapter.BannerLabel().value_or("")) {
    const auto chapters = questType ? questType->ChapTbl() : nullptr;
    // An unknown quest type or one without a chapter table leaves priority 0 and no picture.
    if (!chapters) return;
    sortPriority = chapters->getSortPriority(id);
    spriteName_ = chapters->getListBanner(id);
}

ElemInfoBase::ElemInfoBase(const WebApi::Decoder::CommonFrontierType& frontier)
    : questType(QuestType::getFromIndex(frontier.QuestType())),
      id(StrId::cnv(frontier.FrontierId())),
      mapId(StrId::cnv(frontier.MapId())),
      isFrontire(true),
      playStatus(statusOf(frontier.Status(), PlayStatus::Lock)),
      expireAt(frontier.EndAt().value_or(0)),
      startAt(frontier.StartAt().value_or(0)),
      bannerLabel(frontier.BannerLabel().value_or("")) {
    const auto& frontiers = *Singleton<FrontierTableAccessor>::Instance();
    sortPriority = frontiers.getSortPriority(id);
    spriteName_ = frontiers.getBanner(id);
}

// A status of Lock or PriorNotice holds whatever the clock says. Otherwise the start time decides,
// and 0 is long past, so an entry without one has begun.
bool ElemInfoBase::IsNotStart() const {
    return playStatus == PlayStatus::Lock || playStatus == PlayStatus::PriorNotice ||
           Timer::ServerClock::CurrentUTS() < startAt;
}

std::string ElemInfoBase::startsAt(const char* messageId) const {
    const base::DateTime start = Timer::Statics::uts2JPTime(startAt);
    return base::format(Configs::getMessageStr(messageId), start.month(), start.day(), start.hour(), start.minute());
}

// --- its look

void ElemBody::fields(engine::Fields& f) {
    f("artImage_", artImage_);
    f("playStatusRoot_", playStatusRoot_, 4);
    f("duration_", duration_);
    f("durationBg_", durationBg_);
    f("notStart_", notStart_);
    f("title_", title_);
    f("startAt_", startAt_);
    f("statusNotStartIcon_", statusNotStartIcon_);
    f("statusLockedIcon_", statusLockedIcon_);
}

void ElemBody::firstInitialize(TexClusterForImage::ManagerRoot* texMngr) { artImage_->setup(texMngr); }

void ElemBody::reset(std::shared_ptr<ElemInfoBase> info) {
    elemInfo_ = std::move(info);
    const bool isNotStart = elemInfo_->IsNotStart();
    notStart_->setActive(isNotStart);
    statusNotStartIcon_->setActive(isNotStart);
    // Played is neither Lock nor PriorNotice, so this icon appears just when the start time still
    // lies ahead.
    statusLockedIcon_->setActive(isNotStart && elemInfo_->playStatus == PlayStatus::Played);
    const std::string left = isNotStart ? "" : Common::TimeG::ExpireChecker::getRemDuraStr(elemInfo_->expireAt);
    durationBg_->setActive(!left.empty());
    duration_->setText(left);
    // The index is the status itself: of the four roots 0 is New and 3 is Complete. Lock with -1
    // and PriorNotice with 4 match none.
    for (size_t i = 0; i < playStatusRoot_.size(); i++)
        playStatusRoot_[i]->setActive(!isNotStart && int(i) == int(elemInfo_->playStatus));

    const std::string label = isNotStart ? elemInfo_->bannerLabel : "";
    title_->setText(label);
    title_->object()->setActive(!label.empty());
    if (!isNotStart) {
        startAt_->setText("");
        artImage_->load(elemInfo_->SpriteName(), elemInfo_->SpriteABName());
        return;
    }
    // Frontier maps of this type get a fixed message in place of a date.
    const bool isNextMap = elemInfo_->isFrontire && elemInfo_->questType == QuestType::FrontierQuest();
    startAt_->setText(isNextMap ? Configs::getMessageStr("P_QUESTTOP_MSG_EVENT_FRONTIER_1ST_MAP_NOT_CLEARED")
                                : elemInfo_->startsAt("P_QUESTTOP_MSG_EVENT_START_AT"));
    artImage_->forceRelease();
}

// Switches notStart_ alone as the start time passes; the texts wait for the next reset().
void ElemBody::eachUpdate() {
    if (elemInfo_) notStart_->setActive(elemInfo_->IsNotStart());
}

void ElemBody::setVisibleImage(bool visible) {
    // There is no entry before the first reset().
    if (elemInfo_)
        Common::PageLayout::BaseHolders::ElemCore::setVisibleImageCore(*artImage_, elemInfo_->SpriteName(),
                                                                       elemInfo_->SpriteABName(), visible);
}

}
