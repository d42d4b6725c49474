#include "screens/gacha/list/Menu.h"
#include "screens/gacha/list/MenuHolder.h"
#include "sound/Player.h"
#include "ui/pages/VexilHeader.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::Menu {

COMPONENT(Main)

void Main::fields(engine::Fields& f) { f("holder_", holder_); }

engine::Stream<LoadParam> Main::StaticParameters::preLoadingProcess(const LoadParam& prm) {
    gachaMngr_g = prm.gachaMngr;
    if (prm.gachaMngr->Current && !forceReload_) return engine::Stream<LoadParam>::value(prm);
    forceReload_ = false;
    engine::OneShotSubject<LoadParam> loaded;
    prm.gachaMngr->setup([loaded, prm] {
        loaded.next(prm);
        loaded.complete();
    });
    return loaded.stream();
}

void Main::setup(std::function<void(const GachaManager::EntryInfo& entry)> onSelected) {
    holder_->setup(
        texManager_,
        [onSelected](const Holder::ScrollHolder::Banner& banner, bool) {
            Sound::Player::playSE("button_positive");
            onSelected(*banner->RepInfo());
        },
        gachaMngr_g);
    holder_->autoBuild();
    holder_->resetViewPos(viewPosCache_g);
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = true;
}

void Main::destroyed() {
    const auto* step = UserStatus::Instance()->tutorialData.CurMainProg();
    viewPosCache_g = step && step->Next() ? 0 : holder_->ViewPos();
}

}
