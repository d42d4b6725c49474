/*
 * Fills the head of a chapter page from the chapter's table and wires its buttons to the shop and
 * the bingo window. A widget that the page's template lacks is skipped, but the quest type and its
 * chapter table have to exist.
 */
#include "screens/quest/lists/ChapterHead.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/home/bingo/BingoWin.h"
#include "screens/quest/FestaBtn.h"
#include "screens/shop/exchange/ItemShop.h"
#include "screens/tutorial/TipsWin.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/TimeG.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages {

void ChapterHead::fields(engine::Fields& f) {
    f("title_", title_);
    f("banner_", banner_);
    f("durationRoot_", durationRoot_);
    f("durationLbl_", durationLbl_);
    f("shopBtn_", shopBtn_);
    f("bingoBtn_", bingoBtn_);
    f("festaHndl_", festaHndl_);
}

std::string ChapterHead::bgmOf(const QuestType& questType, base::Hash chapter) {
    const std::string bgm = questType.ChapTbl()->getBgm(chapter);
    return bgm.empty() ? "bgm_quest_page" : bgm;
}

void ChapterHead::setup(TexClusterForImage::ManagerRoot* texManager, const Chapter& chapter) {
    const auto chapters = chapter.questType->ChapTbl();
    if (title_) title_->setText(Configs::getMessageStr(chapters->getName(chapter.id)));
    if (banner_) {
        const std::string picture = chapters->getTopBanner(chapter.id);
        // The manager has to be set before the picture is loaded.
        banner_->setup(texManager);
        banner_->load(picture, picture);
    }
    // The label is taken to exist wherever its root does.
    if (durationRoot_) {
        const std::string left = Common::TimeG::ExpireChecker::getRemDuraStr(chapter.expireAt);
        // An expireAt of 0 means no end, so the root stays hidden whatever text comes back.
        durationRoot_->setActive(chapter.expireAt != 0 && !left.empty());
        durationLbl_->setText(left);
    }
    if (shopBtn_) {
        shopBtn_->object()->setActive(chapters->getShowShopBtn(chapter.id));
        shopBtn_->onClick.add([] { Common::ItemShop::Body::show(Game::TexManager(), nullptr); });
    }
    if (bingoBtn_) {
        bingoBtn_->object()->setActive(UserStatus::Instance()->IsBingoOpen());
        // Captures the button's Ref and not this, so the answer doesn't depend on the head still
        // being there when the window closes; the Ref is checked before use.
        bingoBtn_->onClick.add([button = bingoBtn_] {
            HomeTop::BingoWin::Body::create(Game::TexManager(), [button](auto*, bool isBingoClose) {
                // Kept in the user's status too, so a later setup() shows or hides the button
                // accordingly.
                UserStatus::Instance()->setBingoOpen(!isBingoClose);
                if (button) button->object()->setActive(!isBingoClose);
            });
        });
    }
    if (festaHndl_) festaHndl_->setup(texManager, chapter.festaUnreadCnt);
    if (const base::Hash tips = chapters->getTutoTipsId(chapter.id); tips != base::Hash())
        Common::TutorialTipsWin::Handler::tryOpen(tips, nullptr);
}

}
