/*
 * Builds the window that asks before a draw. create() opens it and hands the question to setup(),
 * which loads the banner, wires both buttons and writes the text from textOf(). A yes leads on to
 * the question's own callbacks; nothing is drawn here.
 */
#include "screens/gacha/GachaPlayWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::GachaTop::GachaPlayWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow;
using CostType = GachaManager::CostType;

void Body::fields(engine::Fields& f) {
    f("yesBtn_", yesBtn_);
    f("noBtn_", noBtn_);
    f("sizeRoot_", sizeRoot_);
    f("marginH_", marginH_);
    f("bannerImg_", bannerImg_);
    f("descLbl_", descLbl_);
}

void Body::create(Question question) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "GachaPlayWindow",
                               {.size = engine::Vector2{690, 719},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [question](Body* body) { body->setup(Game::TexManager(), question); });
}

static std::string textOf(const Body::Question& question) {
    // Current has to be a gacha here: for an exchange CurGacha() gives null. Without a lot the
    // price reads 0.
    const auto gacha = question.gachaMngr->CurGacha();
    const GachaManager::LotInfo* lot = gacha->getLotInfo(question.isBulk, question.costType);
    const std::string format = Configs::getMessageStr(question.msgFormatId);
    switch (question.costType) {
    case CostType::Gem: return base::format(format, gacha->Name(), lot ? lot->gemCost : 0);
    case CostType::Ticket:
        return base::format(format, gacha->Name(), lot ? CatalogTableAccessor::nameOf(lot->tktId) : "",
                            lot ? lot->tktCost : 0);
    // A promo ticket draw takes its ticket from the gacha and names one of them, whatever the lot
    // says.
    default: return base::format(format, gacha->Name(), CatalogTableAccessor::nameOf(gacha->promoTktId), 1);
    }
}

void Body::setup(TexClusterForImage::ManagerRoot* texManager, const Question& question) {
    const std::string banner =
        Singleton<Gacha_GroupTableAccessor>::Instance()->getBanner(question.gachaMngr->Current->id);
    bannerImg_->setup(texManager);
    bannerImg_->load(banner, banner);
    noBtn_->onClick.add([this] { close(nullptr, false); });
    // The question is copied, as the reference may be gone by the time of the click. The window is
    // closed first, and onSubmit runs only if checkExpireAt agrees.
    yesBtn_->onClick.add([this, question] {
        close(nullptr, false);
        if (question.checkExpireAt()) question.onSubmit();
    });
    descLbl_->setText(textOf(question));
    // Measured after the text is set: a text 220 high with a marginH_ of 100 makes 320. The width
    // stays.
    sizeRoot_->setSize({sizeRoot_->size().x, descLbl_->calcPreferredSize().y + marginH_});
}

}
