#include "ui/controls/FavBtn.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/records/Armament.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/windows/Toast.h"
#include "user/Arma.h"

namespace Common::UI {

COMPONENT(FavBtn)

void FavBtn::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("favOn_", favOn_);
    f("favOff_", favOff_);
}

void FavBtn::setup(std::function<void()> onChanged) {
    btn_->onClick.add([this, onChanged = std::move(onChanged)] {
        if (tgt_) toggle(onChanged);
    });
}

void FavBtn::setTgt(std::shared_ptr<UserData::Arma> arma) {
    tgt_ = std::move(arma);
    btn_->object()->setActive(tgt_ != nullptr);
    if (tgt_) refreshVis();
}

void FavBtn::refreshVis() {
    favOn_->setActive(tgt_->IsFav());
    favOff_->setActive(!tgt_->IsFav());
}

void FavBtn::toggle(const std::function<void()>& onChanged) {
    const std::shared_ptr<UserData::Arma> arma = tgt_; // the owner may show another one when it is told
    const bool isFavorite = !arma->IsFav();
    arma->setFav(isFavorite);
    refreshVis();
    btn_->setInteractable(false);
    const char* message = isFavorite ? "P_ARMATOP_MSG_ARMALIST_FAV" : "P_ARMATOP_MSG_ARMALIST_UNFAV";
    Toast::tell(message);
    const engine::Ref<FavBtn> self(this);
    if (onChanged) onChanged();

    // Bound to nothing: a page that closes now must not keep the server from hearing of it.
    const char* number = dynamic_cast<UserData::Wep*>(arma.get()) ? "weapon_number" : "equipment_number";
    WebApi::Caller::api_armament_set_favorite({{number, arma->UniqueId()}, {"is_favorite", isFavorite}})
        .delay(FAV_WAIT_TIME)
        .subscribe([self](const auto&) {
            if (self) self->btn_->setInteractable(true);
        });
}

}
