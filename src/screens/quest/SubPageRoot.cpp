/*
 * Opens the sub pages of the quest page and ties them together through callbacks. A show method
 * checks where needed that its mode is in service, hands the page its ids and gives it callbacks
 * that lead on to the next sub page, so a player's choice runs from a top list through chapters
 * and sections to a briefing or a battle room. Setup picks the first sub page and can write the
 * history that the way back walks, whose entries are reopened through one table of functions. The
 * map and the story background follow the sub pages.
 */
#include "screens/quest/SubPageRoot.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "core/Diagnostics.h"
#include "engine/animation/Animator.h"
#include "net/webapi/records/CommonPlayer.h"
#include "screens/festa/ChapterList.h"
#include "screens/festa/EpisodeList.h"
#include "screens/festa/FestaTop.h"
#include "screens/frontier/FrontierMap.h"
#include "screens/quest/BootupPage.h"
#include "screens/quest/briefing/StoryBriefing.h"
#include "screens/quest/lists/ChapterList.h"
#include "screens/quest/lists/EventSecList.h"
#include "screens/quest/lists/Guide.h"
#include "screens/quest/lists/StorySecList.h"
#include "screens/quest/lists/StoryTop.h"
#include "screens/quest/lists/UpdateSecList.h"
#include "screens/quest/lists/UpdateTop.h"
#include "screens/quest/map/COPView.h"
#include "screens/room/RoomListWin.h"
#include "screens/room/RoomMainPage.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "ui/covers/TransitionFade.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop {

COMPONENT(SubPageRoot)

using base::Hash;
using Diagnostics::Error;
using Fade = Common::UniversalFader::TransitionFade;
using State = COPView::Info::State;
namespace Briefing = SubPages::StoryBriefing;

void SubPageRoot::fields(engine::Fields& f) {
    SubPageRootBaseT::fields(f);
    f("copView_", copView_);
    f("storyBgAnim_", storyBgAnim_);
}

BootupPage* SubPageRoot::ParentPage() const { return dynamic_cast<BootupPage*>(SubPageRootBase::ParentPage()); }

// It stands here because the cast needs SubPageRoot as a complete type. It gives null under
// another kind of root.
SubPageRoot* SubPages::ISubPageBase::Parent() const { return dynamic_cast<SubPageRoot*>(parent_.get()); }

// --- the first sub page, and the way back from it

// Where the last battle's section stands, for who comes from a battle without having been here.
static std::pair<Hash, Hash> placeOfLastBattle(const QuestType& type) {
    // Gives part and chapter, both empty unless the last result holds a QuestNmlInfo.
    const auto& result = UserStatus::Instance()->btlResult;
    const auto* quest = result ? std::get_if<BattleStartSetting::QuestNmlInfo>(&result->questInfo) : nullptr;
    if (!quest) return {};
    const auto sections = type.SecTbl();
    return {sections->getPartId(quest->secId), sections->getChapterId(quest->secId)};
}

// Shows the first sub page and then can put the pages that would lead to it into the history, so
// that going back passes through them although the player didn't open them. A case fills way with
// the path from the top down to the page shown; where way stays empty, the history is left as
// showing the page made it.
void SubPageRoot::setup(BootupPage& parentPage, const BootupPageOpenParam& param, TexManager* texManager) {
    setupCore(parentPage, texManager);
    const SubPageTypes storyWay{typeid(SubPages::StoryTop::Main), typeid(SubPages::StoryChapList::Main),
                                typeid(SubPages::StorySecList::Main)};
    SubPageTypes way;
    auto [part, chapter] = std::pair(param.partId, param.chapId);
    switch (param.firstPage) {
    case FirstPageType::StoryTop:
        showStoryTop(true);
        way = {typeid(SubPages::StoryTop::Main)};
        break;
    case FirstPageType::StorySecList:
        // The last battle is asked only when neither the caller nor the list itself has a place.
        // If it has none either, nothing is shown here and the story top below takes over.
        if (part == Hash() && !SubPages::StorySecList::Main::hasChapter()) {
            std::tie(part, chapter) = placeOfLastBattle(*QuestType::SingleQuest());
            // The chapter list gets the part too, as going back from the sections leads there.
            SubPages::StoryChapList::Main::preSetup(part);
            if (part == Hash()) break;
        }
        showStorySecList(part, chapter, true);
        way = storyWay;
        break;
    case FirstPageType::EventChapList:
        showEventChapList(part, true);
        way = {typeid(SubPages::StoryTop::Main), typeid(SubPages::EventChapList::Main)};
        break;
    case FirstPageType::EventSecList:
        if (part == Hash() && !SubPages::EventSecList::Main::hasChapter())
            std::tie(part, chapter) = placeOfLastBattle(*QuestType::SingleEvent());
        showEventSecList(part, chapter, true);
        SubPages::EventChapList::Main::preSetup(part);
        way = {typeid(SubPages::StoryTop::Main), typeid(SubPages::EventChapList::Main),
               typeid(SubPages::EventSecList::Main)};
        break;
    case FirstPageType::UpdateTop: showUpdateTop(true); break;
    case FirstPageType::StoryBriefing:
        Error::warn("the briefing comes after its section");
        forceSetBackFade();
        showStoryBriefing(nullptr);
        way = storyWay;
        way.emplace_back(typeid(Briefing::Main));
        break;
    case FirstPageType::FrontierMap:
        showFrontierMap(nullptr, {}, {}, true, param.fromBtl);
        way = {typeid(SubPages::StoryTop::Main), typeid(SubPages::EventChapList::Main),
               typeid(SubPages::FrontierMap::Main)};
        break;
    case FirstPageType::FestaTop: showFestaTop(part, true); break;
    default: Error::warn("no quest page begins with this");
    }
    // A show method whose mode is out of service returns without a page, which leaves the history
    // empty. The story top has no such check and so can stand in; way is dropped because it
    // describes the page that did not open.
    if (subpageHistory_.empty() && param.firstPage != FirstPageType::StoryBriefing) { // out of service, or unknown
        showStoryTop(true);
        way.clear();
    }
    if (!way.empty() && param.recycleHistory) recycleAndRemakeHistory(way);
    markForceReload(false);
    if (param.isViewReward) showBattleRewards(parentPage);
}

// Chains what follows a battle: the reward windows, in one lesson a wait and the change to the
// home page, and at the end the step to a newly opened chapter. Without a result that holds
// endBattle nothing happens.
void SubPageRoot::showBattleRewards(BootupPage& page) {
    const auto& result = UserStatus::Instance()->btlResult;
    if (!result || !result->endBattle) return;
    const auto& won = result->endBattle->stgMisReward;
    auto all = page.showRewards({.rewards = result->endBattle->clearRewardList,
                                 .showGPWin = true,
                                 .showReview = true,
                                 .hasMissions = won && !won->rewards.empty()});
    if (Lessons::isAt("main_armamentEnhance"))
        if (auto* mask = SubPages::Guide::Mask::Instance())
            all = all.flatMap(mask->blockWaitSt(0.1, [] { FramePageController::transHomePage(false); }));
    // The new chapter id is copied now, since the callback runs later and the result may have
    // changed by then. The current sub page is looked up only at that time, and goOn is called
    // just when it is the story's section list. bindTo ties the callback to this root, which it
    // uses.
    all.bindTo(*this).subscribe([this, opened = result->endBattle->newChapterId](engine::Unit) {
        auto* list = dynamic_cast<SubPages::StorySecList::Main*>(currentSubPage_.get());
        if (list && opened != Hash()) list->goOn(opened);
    });
}

std::function<void()> SubPageRoot::BackFirstPageProcess() {
    return [] { FramePageController::transHomePage(false); };
}

// The way back runs through the same show methods, service checks included, but with empty ids and
// no quest type, so each page must know its place by itself. A sub page without an entry, such as
// the briefing, is not reopened from here.
SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    return {{typeid(SubPages::StoryTop::Main), [this] { showStoryTop(false); }},
            {typeid(SubPages::StoryChapList::Main), [this] { showStoryChapList({}, false); }},
            {typeid(SubPages::StorySecList::Main), [this] { showStorySecList({}, {}, false); }},
            {typeid(SubPages::EventChapList::Main), [this] { showEventChapList({}, false); }},
            {typeid(SubPages::EventSecList::Main), [this] { showEventSecList({}, {}, false); }},
            {typeid(SubPages::UpdateTop::Main), [this] { showUpdateTop(false); }},
            {typeid(SubPages::UpdateSecList::Main), [this] { showUpdateSecList(nullptr, {}, {}, false); }},
            {typeid(SubPages::FestaTop::Main), [this] { showFestaTop({}, false); }},
            {typeid(SubPages::FestaChapList::Main), [this] { showFestaChapList({}, false); }},
            {typeid(SubPages::FestaScenaList::Main), [this] { showFestaScenaList({}); }},
            {typeid(SubPages::FrontierMap::Main), [this] { showFrontierMap(nullptr, {}, {}, false, false); }}};
}

// The depth is the number of sub pages to go up: 1 from a section list reaches its chapters, 2 the
// top list.
void SubPageRoot::backReloading(int depth) {
    markForceReload(false);
    backOneSubPage(depth);
}

void SubPageRoot::showPageCore(Show show) {
    show.onSetup = [this, onSetup = std::move(show.onSetup)](SubPages::ISubPageBase::SubPageBase& page,
                                                             const void* preLoaded) {
        auto* questPage = dynamic_cast<SubPages::ISubPageBase*>(&page);
        // The map is set before the page's own setup, because that may set it again, as the story
        // top does for a part; the other way round this would overwrite it. A page of another base
        // class leaves the map alone.
        if (copView_ && questPage) copView_->setup(questPage->COPVInfo());
        if (onSetup) onSetup(page, preLoaded);
    };
    SubPageRootBaseT::showPageCore(std::move(show));
}

void SubPageRoot::update() {
    SubPageRootBaseT::update();
    const auto wantsStory = [](const auto& page) {
        auto* questPage = dynamic_cast<SubPages::ISubPageBase*>(page.get());
        return questPage && questPage->VisStoryBG();
    };
    // The page before counts too, so the background does not vanish at once when a page that wants
    // it gives way to one that does not. A null page counts as not wanting it.
    if (currentSubPage_ && storyBgAnim_)
        storyBgAnim_->setFlag("Visible", wantsStory(currentSubPage_) || wantsStory(lastSubPage_));
    if (copView_) copView_->update();
}

// True means the mode may be used. Otherwise the player gets a toast, with the record's message
// or, if that is missing or empty, the text for defMsgId, and the caller must return without
// opening its page.
bool SubPageRoot::checkSuppression(Mode mode, const std::string& defMsgId) {
    const auto suppression = Common::Suppression::Instance();
    if (suppression->isEnable(mode)) return true;
    const auto* record = suppression->getParam(mode);
    const std::string message = record ? record->Message().value_or("") : "";
    Common::Toast::Root::show(Common::Toast::Mode::Normal, message.empty() ? Configs::getMessageStr(defMsgId) : message,
                              false);
    return false;
}

// --- the story

template <class Page, class OnSetup>
static typename Page::Show firstOr(bool isFirstPage, OnSetup onSetup) {
    // A first page is loaded afresh and, once loaded, opens the fade that lies over the whole
    // screen, so it brings no fade of its own. A later page uses its own fade and leaves that one
    // alone.
    if (isFirstPage) Page::markForceReload();
    typename Page::Show show;
    show.onSetup = std::move(onSetup);
    if (isFirstPage) show.onLoaded = &Fade::openUnivFade;
    show.withFade = !isFirstPage;
    return show;
}

void SubPageRoot::showStoryTop(bool isFirstPage) {
    using SubPages::StoryTop::Main;
    // There is no service check here: this list stands in when others are closed, and each of the
    // lists and maps it leads to makes its own check.
    Main::showPage(*this, firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup(
            [this](Hash id) {
                if (copView_) copView_->setup({id, State::Part});
            },
            [this](Hash id) { showStoryChapList(id, false); }, [this](Hash id) { showEventChapList(id, false); },
            [this](Hash id) { showFrontierMap(QuestType::FrontierQuest(), id, {}, false, false); });
    }));
}

void SubPageRoot::showStoryChapList(Hash partId, bool isFirstPage) {
    using SubPages::StoryChapList::Main;
    if (!checkSuppression(Mode::Quest, "SYSTEM_MSG_SPR_QUE_SGL")) return;
    // This comes after the check, so a refused call leaves the list's place as it was, and before
    // showPage, so that the page finds it.
    Main::preSetup(partId);
    Main::showPage(*this, firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup([this](Hash part, Hash chapter) { showStorySecList(part, chapter, false); },
                   [this](Hash part, Hash id) { showFrontierMap(QuestType::FrontierStory(), id, part, false, false); });
    }));
}

void SubPageRoot::showStorySecList(Hash partId, Hash chapterId, bool isFirstPage) {
    using SubPages::StorySecList::Main;
    if (!checkSuppression(Mode::Quest, "SYSTEM_MSG_SPR_QUE_SGL")) return;
    Main::preSetup(partId, chapterId);
    Main::showPage(*this, firstOr<Main>(isFirstPage, [this](Main& page) {
        // The part still open is read when the second callback runs, not when the page is set up,
        // and serves as the old part.
        page.setup(
            [this](const SubPages::Section& section, Difficulty difficulty) {
                showStoryBriefing(Briefing::OpenParamQuest::create(QuestType::SingleQuest(), section, difficulty));
            },
            [this](Hash newPart, Hash newChapter) { gotoNewStoryChap(Main::partId(), newPart, newChapter); });
    }));
}

// To the list in which the player sees what has opened.
void SubPageRoot::gotoNewStoryChap(Hash oldPartId, Hash newPartId, Hash newChapId) {
    // A new chapter of the same part is one step up, in the chapter list; a new part is two steps
    // up, in the story top. The mark is set before going back, so that the list finds it when it
    // is opened again.
    const bool isSamePart = oldPartId == newPartId;
    if (isSamePart)
        SubPages::StoryChapList::Main::setNewChapOpen(newChapId);
    else
        SubPages::StoryTop::Main::setNewPartOpen(newPartId);
    backReloading(isSamePart ? 1 : 2);
}

void SubPageRoot::gotoNewEventChap(Hash newChapId) {
    SubPages::EventChapList::Main::setNewChapOpen(newChapId);
    backReloading(1);
}

void SubPageRoot::showStoryBriefing(const OpenParamPtr& openPrm) {
    using Briefing::Main;
    // The parameter is null when setup begins with the briefing. The lists and the map that
    // otherwise lead here have made the service check already.
    Main::preSetup(openPrm);
    Main::showPage(
        *this, {.onSetup = [](Main& page) { page.setup([] { FramePageController::transQuestPage(false, false); }); }});
}

// --- events

void SubPageRoot::showEventChapList(Hash partId, bool isFirstPage) {
    using SubPages::EventChapList::Main;
    if (!checkSuppression(Mode::Event, "SYSTEM_MSG_SPR_QUE_EVENT")) return;
    Main::preSetup(partId);
    Main::showPage(*this, firstOr<Main>(isFirstPage, [this](Main& page) {
        // Parts of events are chosen in the story top, so the way to them is one step from here
        // and two from the section list.
        page.setup({.onSelectedQuest = [this](Hash part, Hash chapter) { showEventSecList(part, chapter, false); },
                    .onSelectedFrontier =
                        [this](Hash id) { showFrontierMap(QuestType::FrontierEvent(), id, {}, false, false); },
                    .backToPartList = [this] { backReloading(1); }});
    }));
}

void SubPageRoot::showEventSecList(Hash partId, Hash chapterId, bool isFirstPage) {
    using SubPages::EventSecList::Main;
    if (!checkSuppression(Mode::Event, "SYSTEM_MSG_SPR_QUE_EVENT")) return;
    auto show = firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup({.onSelected =
                        [this](const SubPages::Section& section, Difficulty difficulty) {
                            showStoryBriefing(
                                Briefing::OpenParamQuest::create(QuestType::SingleEvent(), section, difficulty));
                        },
                    .backToPartList = [this] { backReloading(2); },
                    .backToChapList = [this](Hash newChapter) { gotoNewEventChap(newChapter); }});
    });
    show.loadPrm = {partId, chapterId};
    Main::showPage(*this, std::move(show));
}

// --- together

void SubPageRoot::showUpdateTop(bool isFirstPage) {
    using SubPages::UpdateTop::Main;
    // Like the story top, this opens without a check; the multi mode is tested when a section list
    // is entered.
    Main::showPage(*this, firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup(
            [this](const QuestType* type, Hash part, Hash chapter) { showUpdateSecList(type, part, chapter, false); });
    }));
}

void SubPageRoot::showUpdateSecList(const QuestType* questType, Hash partId, Hash chapterId, bool isFirstPage) {
    using SubPages::UpdateSecList::Main;
    if (!checkSuppression(Mode::Multi, "SYSTEM_MSG_SPR_QUE_MLT")) return;
    auto show = firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup(
            [this](const QuestType* type, Hash section, int64_t expireAt) { openRoomList(*type, section, expireAt); },
            [this] { backReloading(1); });
    });
    show.loadPrm = {questType, partId, chapterId};
    Main::showPage(*this, std::move(show));
}

void SubPageRoot::openRoomList(const QuestType& questType, Hash sectionId, int64_t expireAt) {
    // The window answers later, when this root may be gone, so each callback tests self before it
    // touches the root.
    const engine::Ref<SubPageRoot> self(this);
    const auto enter = [self](const WebApi::Decoder::CommonLobbyType& lobby) {
        if (self) self->transBattleRoom(lobby);
    };
    Common::RoomListWin::Body::show(Game::TexManager(), {.questType = &questType,
                                                         .sectionId = sectionId,
                                                         .expireAt = expireAt,
                                                         .onJoin = enter,
                                                         .onRandomJoin = enter,
                                                         .onCreateRoom =
                                                             [self](const auto& lobby, const auto& setting) {
                                                                 // A room the player creates also carries its
                                                                 // setting; one that is joined goes through
                                                                 // transBattleRoom without it.
                                                                 auto param = BattleRoom::MainPageOpenParam::of(lobby);
                                                                 param->roomSetting = setting;
                                                                 if (self)
                                                                     self->ParentPage()->transWithFading(
                                                                         PageType::BattleRoom_MainPage, param, 0.25f);
                                                             },
                                                         .onGoTop =
                                                             [self] {
                                                                 if (self) self->showUpdateTop(true);
                                                             }});
}

void SubPageRoot::transBattleRoom(const WebApi::Decoder::CommonLobbyType& lobby) {
    ParentPage()->transWithFading(PageType::BattleRoom_MainPage, BattleRoom::MainPageOpenParam::of(lobby), 0.25f);
}

// --- festa and frontier

void SubPageRoot::showFestaTop(Hash fesId, bool isFirstPage) {
    using SubPages::FestaTop::Main;
    auto show = firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup([this](Hash id) { showFestaChapList(id, false); }, [this](Hash id) { showFestaScenaList(id); });
    });
    show.loadPrm = {fesId};
    show.onLoaded = nullptr; // it uncovers the screen once its street is there
    Main::showPage(*this, std::move(show));
}

void SubPageRoot::showFestaChapList(Hash fesId, bool isFirstPage) {
    using SubPages::FestaChapList::Main;
    // Neither this list nor the festa top checks for service. The section lists and the frontier
    // map they lead to do that themselves.
    auto show = firstOr<Main>(isFirstPage, [this](Main& page) {
        page.setup(
            {.quest = [this](Hash part, Hash chapter) { showEventSecList(part, chapter, false); },
             .multi = [this](Hash part,
                             Hash chapter) { showUpdateSecList(QuestType::MultiEvent(), part, chapter, false); },
             .storyFrontier = [this](Hash id) { showFrontierMap(QuestType::FrontierQuest(), id, {}, false, false); },
             .eventFrontier = [this](Hash id) { showFrontierMap(QuestType::FrontierEvent(), id, {}, false, false); },
             .story = [this] { showStoryTop(false); },
             .back = [this] { backReloading(1); }});
    });
    show.loadPrm = {fesId};
    Main::showPage(*this, std::move(show));
}

void SubPageRoot::showFestaScenaList(Hash fesId) {
    using SubPages::FestaScenaList::Main;
    Main::showPage(*this, {.loadPrm = {fesId}, .onSetup = [](Main& page) { page.setup(); }});
}

void SubPageRoot::showFrontierMap(const QuestType* questType, Hash id, Hash partId, bool isFirstPage, bool fromBtl) {
    using SubPages::FrontierMap::Main;
    if (!checkSuppression(Mode::Frontier, "SYSTEM_MSG_SPR_FRO")) return;
    // After a battle the reload is not forced, which is where this differs from firstOr; the fade
    // follows the same rule below.
    if (isFirstPage && !fromBtl) Main::markForceReload();
    Main::Show show;
    show.loadPrm = {questType, id, partId};
    show.onSetup = [this, fromBtl](Main& page, const auto& released) {
        page.setup(released, fromBtl,
                   {.toBattle = [this](const auto& hex) { showStoryBriefing(hex); },
                    .back = [this] { backReloading(1); },
                    .toNewChapter =
                        [this](const QuestType* type, Hash part, Hash chapter) {
                            if (type == QuestType::FrontierEvent()) return gotoNewEventChap(chapter);
                            // The part handed in is the old one. The new chapter's part comes from
                            // the story's chapter table, which is the one FrontierStory uses.
                            const Hash newPart = QuestType::FrontierStory()->ChapTbl()->getPartId(chapter);
                            gotoNewStoryChap(part, newPart, chapter);
                        }});
    };
    if (isFirstPage) show.onLoaded = &Fade::openUnivFade;
    show.withFade = !isFirstPage;
    Main::showPage(*this, std::move(show));
}

}
