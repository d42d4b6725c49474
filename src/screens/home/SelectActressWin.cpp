#include "screens/home/SelectActressWin.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "screens/catalog/CatalogIcon.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/pages/FramePageController.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::SelectActressWin {

using Sub::UI::SimpleWindow::SimpleWindow;

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("charaRoot_", charaRoot_);
    f("charaPrefab_", charaPrefab_);
    f("closeBtn_", closeBtn_);
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, std::vector<base::Hash> aids, OnSubmit onSubmit) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "SelectActressWindow",
                               {.size = engine::Vector2{661, 310},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->showCharas(texMngr, aids, onSubmit); });
}

base::Hash Body::bestOf(base::Hash actressId) {
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    base::Hash best;
    int highest = -1;
    for (auto& [id, chara] : UserStatus::Instance()->characterList) {
        const auto* line = chara->ActressId() == actressId ? catalog->get(id) : nullptr;
        if (!line || line->rarity <= highest) continue;
        best = id;
        highest = line->rarity;
    }
    return best;
}

void Body::showCharas(TexClusterForImage::ManagerRoot* texMngr, const std::vector<base::Hash>& aids,
                      const OnSubmit& onSubmit) {
    for (const base::Hash actress : aids) {
        const base::Hash chara = bestOf(actress);
        if (!chara.value) {
            Diagnostics::Error::warn("couldn't find actress ID " + std::to_string(actress.value));
            continue;
        }
        auto* entry = engine::instantiate(charaPrefab_, charaRoot_);
        entry->object()->setName("charaEntry");
        entry->object()->setActive(true);
        if (auto* icon = entry->getInChildren<Common::CatalogIcon::AutoHandler>()) {
            icon->setup(texMngr);
            icon->load(*UserStatus::Instance()->characterList.at(chara));
        }
        entry->onClick.add([this, onSubmit, chara] {
            ::Sound::Player::playSE("button_positive");
            if (onSubmit) onSubmit(chara);
            close(nullptr, false);
        });
    }
    closeBtn_->onClick.add([this] {
        Game::gcCollect();
        close();
    });
}

}
