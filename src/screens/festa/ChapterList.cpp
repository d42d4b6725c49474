#include "screens/festa/ChapterList.h"
#include "app/Configs.h"
#include "app/Suppression.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/Festa.h"
#include "net/webapi/records/Festa.h"
#include "screens/quest/lists/Guide.h"
#include "screens/quest/lists/Sorted.h"
#include "sound/Player.h"
#include "tables/festa/FestaTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"

namespace Pages::Frame::QuestTop::SubPages::FestaChapList {

using base::Hash;
using engine::Stream, engine::Unit;
using Festas = Singleton<FestaTableAccessor>;

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using Common::PageLayout::BaseHolders::HoldingModeType;
using HeaderType = ElemInfo::HeaderType;

// --- what can be played

ElemInfo::ElemInfo(HeaderType type)
    : ElemInfoBase(type == HeaderType::Frontier, type == HeaderType::Multi), headerType(type) {}

ElemInfo::ElemInfo(const QuestType* type, Hash wayTo, std::string banner, bool isFrontier)
    : ElemInfoBase(isFrontier, false), isStory(!isFrontier) {
    questType = type;
    id = wayTo;
    sortPriority = -1;
    playStatus = PlayStatus::Played;
    spriteName_ = std::move(banner);
}

std::shared_ptr<ElemInfo> ElemInfo::make4Story(Hash fesId) {
    return std::shared_ptr<ElemInfo>(
        new ElemInfo(QuestType::SingleQuest(), {}, Festas::Instance()->getStoryBanner(fesId), false));
}

std::shared_ptr<ElemInfo> ElemInfo::make4MainFro(Hash fesId) {
    const std::shared_ptr<ElemInfo> info(new ElemInfo(QuestType::FrontierQuest(), base::hashName("fro_std_001"),
                                                      Festas::Instance()->getMainFroBanner(fesId), true));
    if (!Lessons::isAtFrontier("fro_finish")) info->playStatus = PlayStatus::Lock;
    return info;
}

int ElemInfo::getCatSortIdx() const {
    switch (headerType) {
    case HeaderType::Story: return 0;
    case HeaderType::Single: return 2;
    case HeaderType::Frontier: return 5;
    case HeaderType::Multi: return 10;
    case HeaderType::None: break;
    }
    return isMulti ? 11 : isFrontire ? 6 : isStory ? 1 : 3;
}

// --- rows

void Elem::fields(engine::Fields& f) {
    ElemCore::fields(f);
    f("body_", body_);
    f("headerSgl_", headerSgl_);
    f("headerFro_", headerFro_);
    f("headerMlt_", headerMlt_);
    f("headerStory_", headerStory_);
    f("headerH_", headerH_);
    f("bodyH_", bodyH_);
}

void Elem::firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           Common::PageLayout::BaseHolders::TexManager* texManager) {
    ElemCore::firstInitialize(slidableDirection, texManager);
    body_->firstInitialize(texManager);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    const auto info = std::static_pointer_cast<ElemInfo>(entry);
    const HeaderType header = info->headerType;
    body_->object()->setActive(header == HeaderType::None);
    if (header == HeaderType::None) body_->reset(info);
    headerSgl_->setActive(header == HeaderType::Single);
    headerFro_->setActive(header == HeaderType::Frontier);
    headerMlt_->setActive(header == HeaderType::Multi);
    headerStory_->setActive(header == HeaderType::Story);
    rectTransform()->setHeight(header == HeaderType::None ? bodyH_ : headerH_);
    ElemCore::reset(parent, entry);
}

HoldingModeType Elem::HoldingMode() const { return isHeader() ? HoldingModeType::NoChange : ElemCore::HoldingMode(); }

void Elem::setVisibleImage(bool visible) {
    ElemCore::setVisibleImage(visible);
    if (!isHeader()) body_->setVisibleImage(visible);
}

void ScrollHolder::push(const Info& info) {
    pushSorted(*this, info, [](const auto& a, const auto& b) {
        const int kind = a.getCatSortIdx(), other = b.getCatSortIdx();
        return kind > other || (kind == other && a.sortPriority > b.sortPriority);
    });
}

}

// --- the page

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    SubPageBaseT::fields(f);
    f("banner_", banner_);
    f("holder_", holder_);
}

std::string Main::StaticParameters::BgmName() const { return Festas::Instance()->getBgm(backableData_g.fesId); }

Stream<Unit> Main::StaticParameters::preLoadingProcess(const PreLoadingPrm& wanted) {
    if (wanted.fesId != Hash()) backableData_g = {wanted.fesId, {}, {}};
    if (backableData_g.chapters && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    return WebApi::Caller::api_festa_get_chapters(
               {{"festa_id", Festas::Instance()->getKeyFromHash(backableData_g.fesId).value_or("")}})
        .map([](const WebApi::Decoder::Api::Festa::GetChapters& answer) {
            backableData_g.chapters = answer.Result().Chapters();
            backableData_g.frontier = answer.Result().Frontieres();
        });
}

void Main::setup(Ways ways) {
    ways_ = std::move(ways);
    const std::string picture = Festas::Instance()->getTopBanner(backableData_g.fesId);
    banner_->setup(texManager_);
    banner_->load(picture, picture);
    holder_->setup(texManager_, [this](const Holder::ScrollHolder::Info& info) { onTapped(*info); });
    resetupList(0);
}

void Main::resetupList(float viewPos) {
    using Holder::ElemInfo;
    using HeaderType = ElemInfo::HeaderType;
    using Mode = Common::Suppression::Mode;
    const Hash id = backableData_g.fesId;
    const auto pushHeader = [this](HeaderType type) { holder_->push(std::make_shared<ElemInfo>(type)); };
    holder_->removeAll();
    bool hasSingle = false, hasMulti = false;
    if (backableData_g.chapters)
        for (const auto chapter : backableData_g.chapters) {
            holder_->push(std::make_shared<ElemInfo>(chapter));
            hasSingle |= chapter.QuestType() == QuestType::SingleEvent()->Index();
            hasMulti |= chapter.QuestType() == QuestType::MultiEvent()->Index();
        }
    if (hasSingle) pushHeader(HeaderType::Single);
    if (hasMulti) pushHeader(HeaderType::Multi);
    if (!Festas::Instance()->getStoryBanner(id).empty()) {
        holder_->push(ElemInfo::make4Story(id));
        pushHeader(HeaderType::Story);
    }
    if (Common::Suppression::Instance()->isEnable(Mode::Frontier)) {
        const int before = holder_->ElemNum();
        if (backableData_g.frontier)
            for (const auto frontier : backableData_g.frontier) holder_->push(std::make_shared<ElemInfo>(frontier));
        if (!Festas::Instance()->getMainFroBanner(id).empty() && !Lessons::isAtFrontier("fro_init"))
            holder_->push(ElemInfo::make4MainFro(id));
        if (holder_->ElemNum() > before) pushHeader(HeaderType::Frontier);
    }
    if (holder_->ElemNum() > 0) return holder_->resetViewPos(viewPos);
    Sub::UI::SimpleWindow::SimpleDialog::tell(
        {.text = Configs::getMessageStr("P_QUESTTOP_MSG_EVENT_LIST_EMPTY"), .mayGoBack = false}, ways_.back);
}

void Main::onTapped(const Holder::ElemInfo& info) const {
    if (info.headerType != Holder::ElemInfo::HeaderType::None) return;
    Sound::Player::playSE("button_positive");
    if (Common::TimeG::ExpireChecker::isExpire(info.expireAt))
        return Common::TimeG::ExpireChecker::openEndedDiag(ways_.back);
    const bool isMainFrontier = info.isFrontire && info.questType == QuestType::FrontierQuest();
    if (info.IsNotStart())
        return Common::Toast::tell(isMainFrontier ? "P_QUESTTOP_MSG_EVENT_FRONTIER_1ST_MAP_NOT_CLEARED"
                                                  : "P_QUESTTOP_MSG_EVENT_NOT_START");
    if (info.isFrontire)
        (isMainFrontier ? ways_.storyFrontier : ways_.eventFrontier)(info.id);
    else if (info.isMulti)
        ways_.multi(info.partId, info.id);
    else if (info.isStory)
        ways_.story();
    else
        ways_.quest(info.partId, info.id);
}

}
