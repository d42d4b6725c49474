/*
 * Moves the player through the side job window: project list, confirmation or change, task list
 * and results. Body places the window and hands over to SubPageRoot, whose show methods open a
 * page and give it callbacks that lead on from there. Where a tapped project leads depends on
 * progressData in the player's shared data, which startProject() updates from the server's answer.
 * The page history is corrected by hand in some places, so that going back does not lead to a page
 * that no longer applies.
 */
#include "screens/missions/arbeit/ArbeitWindow.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Arbeit.h"
#include "net/webapi/records/Arbeit.h"
#include "screens/missions/arbeit/ProjectPages.h"
#include "screens/missions/arbeit/ResultPages.h"
#include "screens/missions/arbeit/TaskListPage.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/PageFooter.h"
#include "user/UserStatus.h"

namespace Common::Arbeit::Window {

COMPONENT(Body)
COMPONENT(SubPageRoot)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
namespace Answer = WebApi::Decoder::Api::Arbeit;

UserData::ArbeitData& SubPages::data() { return UserStatus::Instance()->arbeitData; }

void Body::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

void Body::create(TexManager* texManager, std::function<void()> onClose, engine::RectTransform* parent) {
    SimpleWindow::create<Body>(parent ? parent : Pages::FramePageController::WindowRoot(), "ArbeitWindow",
                               {.size = engine::Vector2{640, 540},
                                .backButtonCallback = SimpleWindow::closing(std::move(onClose)),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [texManager](Body* body) { body->setup(texManager); });
}

void Body::setup(TexManager* texManager) {
    subPageRoot_->setup(SubPageRoot::FirstPageType::PrjList, texManager, [this] { close(nullptr, false); });
}

// --- the way

void SubPageRoot::setup(FirstPageType firstPageType, TexManager* texManager, std::function<void()> onFirstPageBack) {
    texManager_ = texManager;
    onBackFirstPage_ = std::move(onFirstPageBack);
    if (footer_)
        footer_->setup([this] {
            // Looked up at the tap, so the press goes to the page shown then, and is ignored while
            // there is no page.
            if (currentSubPage_) currentSubPage_->onTappedBackBtn();
        });
    switch (firstPageType) {
    case FirstPageType::ResultTask:
        // The task list is put into the history though it was not shown, so that backOneSubPage(1)
        // on the result has a page to return to.
        forceRemakeHistory({typeid(SubPages::TaskList::Main)});
        showResultTask();
        return;
    case FirstPageType::TaskList: showTaskList(true); return;
    // An unknown value is reported and then treated as PrjList.
    default: Diagnostics::Error::warn(""); [[fallthrough]];
    case FirstPageType::PrjList: showPrjList(true);
    }
}

SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    return {{typeid(SubPages::PrjList::Main), [this] { showPrjList(false); }},
            {typeid(SubPages::TaskList::Main), [this] { showTaskList(false); }}};
}

void SubPageRoot::update() {
    // Without a page of this kind the cast gives null and the footer stays as it was.
    auto* page = dynamic_cast<SubPages::SubPageCore*>(currentSubPage_.get());
    if (page) FooterVis(page->IsVisibleBackBtn());
}

void SubPageRoot::showPrjList(bool isFirstPage) {
    SubPages::PrjList::Main::showPage(
        *this, {.onSetup = [this](auto& page) { page.setup(texManager_, [this](Hash id) { onPrjSelect(id); }); },
                .withFade = !isFirstPage});
}

void SubPageRoot::onPrjSelect(Hash prjId) {
    // An empty hash means that no project runs. With A running, a tap on A opens its tasks and a
    // tap on B the change page; with none running, either leads to the confirmation.
    const Hash running = SubPages::data().progressData.PrjId();
    if (running == Hash()) return showPrjCnf(prjId);
    running == prjId ? showTaskList(false) : showPrjChange(prjId);
}

void SubPageRoot::showPrjCnf(Hash prjId) {
    SubPages::PrjCnf::Main::showPage(*this, {.onSetup = [=, this](auto& page) {
        page.setup(texManager_, prjId, [this](Hash id) { startProject(id, false); });
    }});
}
// Differs from showPrjCnf() in the true it passes on, which has the running project aborted first.
void SubPageRoot::showPrjChange(Hash prjId) {
    SubPages::PrjChange::Main::showPage(*this, {.onSetup = [=, this](auto& page) {
        page.setup(texManager_, prjId, [this](Hash id) { startProject(id, true); });
    }});
}

void SubPageRoot::showTaskList(bool isFirstPage) {
    SubPages::TaskList::Main::showPage(*this, {.onSetup =
                                                   [this](auto& page) {
                                                       page.setup(texManager_, {.task = [this] { showResultTask(); },
                                                                                .mid = [this] { showResultMid(); },
                                                                                .comp = [this] { showResultComp(); }});
                                                   },
                                               .withFade = !isFirstPage});
}

void SubPageRoot::showResultTask() {
    SubPages::ResultTask::Main::showPage(*this, {.onSetup = [this](auto& page, const auto& answer) {
        page.setup(texManager_, answer, [this] { backOneSubPage(1); });
    }});
}
void SubPageRoot::showResultMid() {
    SubPages::ResultMid::Main::showPage(*this, {.onSetup = [this](auto& page, const auto& answer) {
        page.setup(texManager_, answer, [this] { backOneSubPage(1); });
    }});
}
void SubPageRoot::showResultComp() {
    const Hash prjId = SubPages::data().progressData.PrjId(); // the answer may end it
    SubPages::ResultComp::Main::showPage(*this, {.onSetup = [=, this](auto& page, const auto& answer) {
        // After this page the history is cut down to the project list, so that going back does not
        // lead into the completed project.
        page.setup(texManager_, prjId, answer, [this] {
            showPrjList(false);
            forceRemakeHistory({typeid(SubPages::PrjList::Main)});
        });
    }});
}

// --- a project begins

void SubPageRoot::startProject(Hash prjId, bool isChange) {
    auto mark = showLoading(LoadingEffect::Type::Connecting);
    // Holds copies of the mark, the id and a Ref, since with isChange it runs after this method
    // has returned, once the abort is answered.
    auto begin = [=, self = engine::Ref<SubPageRoot>(this)] {
        // The server is sent the table's key, not the hash; a hash without a key gives an empty
        // string.
        const std::string key = Singleton<Arbeit_ProjectTableAccessor>::Instance()->getKeyFromHash(prjId).value_or("");
        WebApi::Caller::api_arbeit_start_project(
            {{"arbeit_project_id", key}}, [mark, self](const Answer::StartProject& answer) {
                const auto result = answer.Result();
                // Resources are passed default-built, as just inventory and progress are taken
                // from this answer.
                UserStatus::Instance()->updateUserParams(result.Inventory(), WebApi::Decoder::CommonResourceType(),
                                                         WebApi::Decoder::CommonMaxResourceType());
                // Done before self is tested, so that the player's data names the new project even
                // if this window has gone meanwhile.
                SubPages::data().progressData.update(result.ArbeitProgress());
                mark->end();
                if (!self) return;
                self->subpageHistory_.pop_back(); // who goes back wasn't asked again
                self->showTaskList(false);
            });
    };
    if (!isChange) return begin();
    WebApi::Caller::api_arbeit_abort_project({}, [begin](const Answer::AbortProject&) { begin(); });
}

}
