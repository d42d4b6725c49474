/*
 * Shows players to follow, first those the server recommends, later those found by a name. Both
 * requests go through fill(), which empties the holder, puts up the loading mark and fills the
 * holder from the answer; the mark doubles as the lock against a second request. A chosen entry
 * opens FollowDetailWindow under the same parent, and its onClose refreshes the list.
 * NameSearchWindow gathers the name and hands it back through its callback.
 */
#include "screens/room/AddFollowWindow.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "screens/room/FollowDetailWindow.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::FollowWin {

COMPONENT(AddFollowWindow)
COMPONENT(NameSearchWindow)

using Sub::UI::SimpleWindow::SimpleWindow;

void AddFollowWindow::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("searchBtn_", searchBtn_);
    f("changeInfoBtn_", changeInfoBtn_);
    f("closeBtn_", closeBtn_);
}

void AddFollowWindow::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent,
                             std::function<void()> closeAction) {
    SimpleWindow::create<AddFollowWindow>(
        parent, "AddFollowWindow",
        {.size = engine::Vector2{741, 1082},
         .backButtonCallback = SimpleWindow::closing(),
         .showCloseButton = false,
         .showBodyFrame = false},
        [=, parent = engine::Ref<engine::RectTransform>(parent)](AddFollowWindow* body) {
            body->setup(texMngr, parent.get(), closeAction);
        });
}

void AddFollowWindow::setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* detailParent,
                            std::function<void()> closeAction) {
    // The click handlers run long after this call, so they capture the parent as a Ref and not as
    // the bare pointer.
    const engine::Ref<engine::RectTransform> parent(detailParent);
    holder_->setup(texMngr, [=, this](const ScrollHolder::Info& info) {
        FollowDetailWindow::create(texMngr, parent.get(), info, {.onClose = [list = holder_] {
                                       if (list) list->refresh();
                                   }});
    });
    resetRecommendUser();
    // The name window is a separate one under the same parent, so its answer is tied to the life
    // of this window.
    searchBtn_->onClick.add([=, this] {
        NameSearchWindow::create(parent.get(), "",
                                 engine::whileAlive(*this, [this](const std::string& name) { resetSearchUser(name); }));
    });
    changeInfoBtn_->onClick.add([this] { holder_->changeMode(); });
    closeBtn_->onClick.add([=, this] {
        close(nullptr, false);
        if (closeAction) closeAction();
    });
}

void AddFollowWindow::resetRecommendUser() {
    // The wait comes before the request, so the loading mark stands for at least one second
    // however quick the answer is. Unscaled time keeps the wait the same when the game's time is
    // slowed or stopped.
    fill(engine::timer(WAIT_MIN_SEC_LOADING, engine::Clock::Unscaled).flatMap([](int64_t) {
        return WebApi::Caller::api_user_get_recommend_users();
    }));
}

void AddFollowWindow::resetSearchUser(const std::string& name) {
    fill(WebApi::Caller::api_user_find_by_name({{"name", name}}));
}

template <class Answer>
void AddFollowWindow::fill(const engine::Stream<Answer>& call) {
    // A set handle means that a request is under way. A second one is then dropped, not queued,
    // and the list goes on waiting for the first.
    if (iconHandle_) return;
    holder_->removeAll();
    iconHandle_ = showLoading(LoadingEffect::Type::Connecting);
    call.bindTo(*this).subscribe([this](const Answer& answer) {
        holder_->setDataBack(answer.Result().OtherUsers());
        // Letting go of the mark also opens fill() for the next request.
        iconHandle_ = nullptr;
    });
}

// --- a name

void NameSearchWindow::fields(engine::Fields& f) {
    f("entry_", entry_);
    f("submitBtn_", submitBtn_);
    f("cancelBtn_", cancelBtn_);
}

void NameSearchWindow::create(engine::RectTransform* parent, const std::string& name, Submit submit) {
    SimpleWindow::create<NameSearchWindow>(parent, "NameSearchWindow",
                                           {.size = engine::Vector2{678, 320},
                                            .backButtonCallback = SimpleWindow::closing(),
                                            .showCloseButton = false,
                                            .showBodyFrame = false},
                                           [=](NameSearchWindow* body) { body->setup(name, submit); });
}

void NameSearchWindow::setup(const std::string& name, const Submit& submit) {
    entry_->CharacterLimit(Singleton<DefinesTableAccessor>::Instance()->playerNameMaxLength);
    entry_->setText(name);
    engine::oneFrame().bindTo(*this).subscribe([this](const engine::Unit&) { entry_->forcus(); });
    // With an empty entry nothing is sent and the window stays open. Otherwise the callback gets
    // the text before the window closes.
    submitBtn_->onClick.add([=, this] {
        if (entry_->Text().empty()) return;
        submit(entry_->Text());
        close(nullptr, false);
    });
    cancelBtn_->onClick.add([this] { close(); });
    confirmBy(submitBtn_);
}

}
