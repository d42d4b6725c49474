// Scenes that hand over to the rest of the game: lessons, the player's name, movies, mini games.
#include "app/Configs.h"
#include "app/Game.h"
#include "assets/AssetDataBase.h"
#include "assets/AssetPathConverterBase.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/Movie.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "screens/home/profile/TextEntry.h"
#include "screens/minigames/MiniGame.h"
#include "ui/covers/LoadingEffect.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Scenario {

using base::hashName;
using Movie = Common::Movie::Player;
using Diagnostics::Error;
using engine::nextFrame, engine::Routine, engine::Unit;
using Sub::UI::SimpleWindow::SimpleDialog;

// --- her name

using Entry = Pages::Frame::HomeTop::CfgMenu::TextEntry::Body;

static engine::Stream<std::string> enterName(engine::Ref<engine::RectTransform> parent) {
    return RxEx::makeFromCB<std::string>([parent](const std::function<void(std::string)>& entered) {
        Entry::createForTutorial(parent, Entry::Mode::Name, "", entered);
    });
}

static engine::Stream<Unit> tell(engine::Ref<engine::RectTransform> parent, const char* key) {
    return RxEx::makeFromCB([parent, key](const std::function<void()>& read) {
        SimpleDialog::createOk(parent, "", Configs::getMessageStr(key), [read](SimpleDialog*) { return read(), true; });
    });
}

// Until the server has taken one.
static Routine askName(engine::Ref<engine::RectTransform> parent) {
    for (bool isTaken = false; !isTaken;) {
        const std::string name = co_await enterName(parent);
        if (Entry::isBlank(name)) {
            co_await tell(parent, "SYSTEM_MSG_EMPTY_CHANGE_NAME");
            continue;
        }
        const auto call = WebApi::Caller::api_user_set_name({{"new_name", name}});
        const auto answer =
            co_await Common::LoadingEffect::playWithStream(call, Common::LoadingEffect::Type::Connecting, 0).run();
        isTaken = answer && answer->Result().Status() == 0;
        if (!isTaken) {
            co_await tell(parent, "SYSTEM_MSG_ERROR_CHANGE_NAME");
            continue;
        }
        const auto profile = answer->Result().Profile();
        UserStatus::Instance()->userData.setName(profile ? profile.Name().value_or(name) : name);
    }
    if (!Lessons::hasLearned("name_given")) UserStatus::Instance()->tutorialData.finishFlag("name_given");
    co_yield base::Value(UserStatus::Instance()->userData.Name());
}

// --- a movie

Routine ScriptFunctions::playMovie(Player p, std::string id) {
    const auto game = Game::Instance();
    if (!game) co_return;
    const auto* paths = Configs::AssetPathConverter();
    const auto lists = Singleton<IO::AssetDataBase>::Instance();
    if (lists->IsValid() && !lists->getParam(paths->convertPath(id, "", false))) { // the loader would ask for ever
        Error::warn("there is no film " + id);
        co_return;
    }
    const std::string path = paths->convertPath(id, "", true);
    engine::track<Unit>(p->movieDisp_, Movie::loadAndPlay(path, game->transform()).finally([] { Movie::delete_(); }),
                        {}, [](std::exception_ptr) {}); // without it the story goes on
    if (auto* area = Movie::getInsideChecker()) p->inputChecker_.map_.set(hashName(path), area);
    while (p->movieDisp_) {
        if (!Movie::IsPause() && p->takeClick()) {
            Movie::pause(true);
            const bool isSkipped =
                co_await SimpleDialog::ask({.text = Configs::getMessageStr("SYSTEM_MSG_SKIP_MOVIE"),
                                            .parent = game->rectTransform(),
                                            .isFinal = true}); // what leads on in stories skips no film
            if (isSkipped) break;
            Movie::pause(false);
        }
        co_await nextFrame();
    }
    p->movieDisp_ = nullptr;
    p->inputChecker_.map_.erase(hashName(path));
}

// --- for scripts

static void beginMiniGame(ScenarioPlayer& player, engine::Object& made) {
    auto* game = made.get<MiniGame::Base>();
    if (!game) return Error::stop("setupMiniGameMiniGameの取得に失敗。");
    game->setup(&player);
    player.awaitGame(true);
}

void ScriptFunctions::bindGame(Binder& binder, Player p) {
    binder.bindSA("isTutorial", [] { return ScrArg::ret(Lessons::isLearning()); });
    binder.bindSA("isTutorialFinished", [](const ScrArg& flag) {
        return ScrArg::ret(UserStatus::Instance()->tutorialData.isFinishedFlag(text(flag)));
    });
    binder.bindSAE("openSetUserNameWindow", [p] {
        const auto* layout = p->Layouter();
        return askName(!layout ? nullptr : layout->WindowRoot() ? layout->WindowRoot() : layout->IgnoreSafeAreaRoot());
    });
    binder.bindSAE("playMovie", [p](ScrArg movie) { return playMovie(p, text(movie)); });
    binder.bindSAE("setupMiniGame", [p](ScrArg handle, ScrArg name, ScrArg node) {
        return untilEnded([=](Ended ended) {
            p->createObjectBase({.handle = id(handle),
                                 .templateName = text(name),
                                 .node = id(node),
                                 .type = ScenarioPlayer::ObjType::MiniGame,
                                 .created = [p](engine::Object& made) { beginMiniGame(*p, made); },
                                 .over = std::move(ended)});
        });
    });
    binder.bindSA("deleteMiniGame", [p](const ScrArg& handle) {
        const auto* own = p->otherModels_.find(id(handle));
        if (!own) return;
        if (auto* game = (*own)->Obj ? (*own)->Obj->get<MiniGame::Base>() : nullptr) game->delete_();
        p->destroyObject(id(handle));
        p->awaitGame(false);
    });
}

}
