/*
 * Opens a window for one title and, after a yes in a confirming dialog, asks the server to make it
 * the player's title. create builds the window and passes its arguments to setup, which fills it
 * and wires the buttons; the decide button leads through the dialog to wear. The local user data
 * changes when the answer comes, and then the window closes and onDecide is told.
 */
#include "screens/catalog/detail/TitleDetailWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Common::DetailWin::Title {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("desc_", desc_);
    f("decideBtn_", decideBtn_);
    f("closeBtn_", closeBtn_);
}

void Body::create(engine::RectTransform* parent, Hash title, OnDecide onDecide) {
    create(Game::TexManager(), parent, title, std::move(onDecide));
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, Hash title,
                  OnDecide onDecide) {
    SimpleWindow::create<Body>(parent, "TitleDetailWindow",
                               {.size = engine::Vector2{690, 719},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=, place = engine::Ref<engine::RectTransform>(parent)](Body* body) {
                                   body->setup(texMngr, place.get(), title, onDecide);
                               });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, Hash title,
                 OnDecide onDecide) {
    const auto table = Singleton<Title_BaseTableAccessor>::Instance();
    const std::string image = table->getImage(title);
    icon_->setup(texMngr);
    icon_->load(image, image);
    desc_->setText(Configs::getMessageStr(table->getDesc(title)));
    // The title already worn cannot be chosen again.
    decideBtn_->setInteractable(UserStatus::Instance()->userData.Title() != title);
    closeBtn_->onClick.add([this] { close(nullptr, false); });
    // place is kept as a Ref because the press comes later than setup, when the raw parent pointer
    // may no longer be valid.
    decideBtn_->onClick.add([=, this, place = engine::Ref<engine::RectTransform>(parent)] {
        SimpleDialog::onYes(*this,
                            {Configs::getMessageStr("P_HOME_MSG_A_WIN_CONFIRM"),
                             Configs::getMessageStr("P_HOME_MSG_A_WIN_CONFIRMATION"), place.get()},
                            [=, this] { wear(title, onDecide); });
    });
}

void Body::wear(Hash title, const OnDecide& onDecide) {
    using Answer = WebApi::Decoder::Api::User::SetTitle;
    const std::string key = Singleton<Title_BaseTableAccessor>::Instance()->getKeyFromHash(title).value_or("");
    // self is a Ref, as the window may be gone when the answer arrives: the new title is still
    // stored, but nothing is closed and onDecide is not told. onDecide is captured as a copy, so
    // it does not depend on the caller's reference.
    WebApi::Caller::api_user_set_title({{"title_id", key}}, [=, self = engine::Ref<Body>(this)](const Answer&) {
        UserStatus::Instance()->userData.setTitle(title);
        if (!self) return;
        self->close(nullptr, false);
        if (onDecide) onDecide(title);
    });
}

}
