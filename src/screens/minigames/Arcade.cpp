#include "screens/minigames/Arcade.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "engine/drawing/Camera.h"
#include "scenario/Loads.h"
#include "sound/Player.h"

namespace Scenario::MiniGame {

static void call(Arcade::Callback& callback) {
    if (const auto once = std::exchange(callback, nullptr)) once();
}

static void showPages(bool isShown) {
    const auto game = Game::Instance();
    if (game && game->UICamera()) game->UICamera()->object()->setActive(isShown);
}

static void silence() {
    Sound::Player::stopAllSE();
    Sound::Player::stopBGM(0);
}

engine::Subscription Arcade::load(const std::string& asset, std::function<bool(const engine::Object&)> hasGame,
                                  Callback onFinish, Callback onRequest) {
    if (isExist_) {
        call(onRequest);
        call(onFinish);
        return {};
    }
    isExist_ = true;
    onFinish_ = std::move(onFinish);
    onRequest_ = std::move(onRequest);
    return loadAsset<engine::Object>(asset)
        .finally([this] {
            if (!isThere_) isExist_ = false; // also when nobody waits for it any more
        })
        .subscribe(
            [this, asset, hasGame](const engine::Ref<engine::Object>& source) {
                if (source && hasGame(*engine::instantiate(source.get()))) return;
                Diagnostics::Error::stop("the game " + asset + " can't be made");
                giveUp();
            },
            [this, asset](std::exception_ptr error) {
                reportFailure(("the game " + asset + " can't be loaded").c_str(), error);
                giveUp();
            });
}
void Arcade::giveUp() {
    isExist_ = false;
    call(onFinish_);
}

void Arcade::begin() {
    isThere_ = true;
    showPages(false);
    silence();
}
void Arcade::tellRequest() { call(onRequest_); }
void Arcade::end() {
    isThere_ = isExist_ = false;
    silence();
    showPages(true);
    onRequest_ = nullptr;
    call(onFinish_);
}

}
