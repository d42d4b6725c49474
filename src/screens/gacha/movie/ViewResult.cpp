/*
 * Lists all prizes of a draw, presents the tapped one on the stage and asks how to go on. show
 * fills the list with the prize at resultIdx selected; a tap goes through onTapped, which covers
 * the stage and loads, and then present, which uncovers it and starts the main part, name plate,
 * sound and voice. The ways out run through leave, which works once. List items and the ticket
 * counter point into results_ by address, so that list must stay unchanged while they are in use.
 */
#include "screens/gacha/movie/ViewResult.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "screens/catalog/CatalogName.h"
#include "screens/gacha/movie/MovieStage.h"
#include "screens/gacha/movie/TktCounter.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/CountUpFx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop::SubPages::Movie {

COMPONENT(ViewResult)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Sub::UI::SimpleWindow::SimpleDialog;

// --- the list

namespace RewardHolder {

COMPONENT(ElemAttachment)
COMPONENT(ScrollHolder)

std::shared_ptr<ElemInfo> ElemInfo::create(const ResultInfo& result) {
    const GachaManager::CatData& item = result.prizeInfo.mainCat;
    std::shared_ptr<ElemInfo> info;
    // A character gets a record made just for the list, with a level of at least 1: a prize with
    // level 0 is listed with 1.
    if (item.cate == Category::Character)
        info.reset(new ElemInfo(std::make_shared<UserData::Chara>(item.cId, std::max(item.lv, 1), 0, 0, 0, Hash(),
                                                                  std::vector<Hash>(), nullptr, nullptr, nullptr,
                                                                  nullptr, Hash())));
    else
        info.reset(new ElemInfo(item.cId, item.amt <= 1 ? -1 : item.amt)); // 0: drawn here
    // A bare pointer, so the results must outlive the item; refreshView also needs this very
    // address for isCounted.
    info->ResInfo = &result;
    return info;
}

void ElemAttachment::fields(engine::Fields& f) {
    f("tktFlash_", tktFlash_);
    f("tfRootDefault_", tfRootDefault_);
    f("tfRootDetail_", tfRootDetail_);
    f("defNewMark_", def_.isNew);
    f("defGupMark_", def_.isUpgraded);
    f("defMaxMark_", def_.isMost);
    f("edrNewMark_", edr_.isNew);
    f("edrGupMark_", edr_.isUpgraded);
    f("edrMaxMark_", edr_.isMost);
}

void ElemAttachment::reset(Common::CatalogHolder::Elem* parent,
                           const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) {
    Common::CatalogHolder::ElemAttachment::reset(parent, info);
    // refreshView only reaches as many places as the new prize has extras, so lights beyond those
    // would stay on from the prize shown here before.
    tktFlash_->hideAll();
    refreshView(showMode_, true);
}

// Not immediate, so an extra that the counter has just ticked off lights up with its fade.
void ElemAttachment::update(float, ShowMode showMode) { refreshView(showMode, false); }
void ElemAttachment::refreshShowMode(ShowMode showMode) { refreshView(showMode, true); }

void ElemAttachment::refreshView(ShowMode showMode, bool isImmediate) {
    // Kept even when there is no info yet, because reset draws with the mode stored last.
    showMode_ = showMode;
    if (!info_) return;
    const bool isDetail = showMode == ShowMode::Detail;
    engine::RectTransform* place = isDetail ? tfRootDetail_ : tfRootDefault_;
    if (tktFlash_->transform()->parent() != place) tktFlash_->transform()->setParent(place, false);

    // The cast isn't checked: what this element is given must come from
    // RewardHolder::ElemInfo::create, as in ViewResult::show.
    const ResultInfo& result = *std::static_pointer_cast<ElemInfo>(info_)->ResInfo;
    const GachaManager::Result::Prize& prize = result.prizeInfo;
    // Characters take no index: when a character is followed by two tickets, the tickets are 0 and
    // 1.
    int flash = 0;
    for (const GachaManager::CatData& item : prize.subCats) {
        if (item.cate == Category::Character) continue;
        // An uncounted extra is put out only on an immediate refresh. Under one counter the
        // counted extras only grow in number, so the regular update never has to take a light
        // back.
        if (TktCounter::Body::isCounted(result, flash))
            tktFlash_->show(item.cId, flash, isImmediate);
        else if (isImmediate)
            tktFlash_->hide(flash);
        flash++;
    }
    const bool isCharacter = info_->category == Category::Character;
    // Runs for both sets, so that the marks of the mode not in use go out. At most one mark of a
    // set shows: a repeated character has isUpgraded with withUpg, isMost without.
    const auto show = [&](const Marks& marks, bool isShown) {
        marks.isNew->setActive(isShown && !prize.isDupCancel &&
                               (isCharacter || info_->category == Category::Accessory));
        marks.isUpgraded->setActive(isShown && prize.isDupCancel && prize.withUpg);
        marks.isMost->setActive(isShown && prize.isDupCancel && !prize.withUpg && isCharacter);
    };
    show(def_, !isDetail);
    show(edr_, isDetail);
}

}

// --- a character who came again

namespace UpgFx {

COMPONENT(Body)
COMPONENT(Handler)

void Body::fields(engine::Fields& f) { f("mainAnim_", mainAnim_, "Panel; IsUpgMax:; Begin0 > Idle; Begin1 > Idle"); }
void Body::show(bool isUpgMax) {
    mainAnim_->setFlag("Visible", true);
    mainAnim_->setFlag("IsUpgMax", isUpgMax);
    // Played from its start, so a second repeated character in a row sets it off again even though
    // the flag is already up.
    mainAnim_->play(isUpgMax ? "Begin1" : "Begin0", 0, 0);
}
void Body::hide(bool isImmediate) {
    mainAnim_->setFlag("Visible", false);
    if (isImmediate) mainAnim_->play("Hidden");
}

void Handler::fields(engine::Fields& f) { f("template_", template_); }
Body* Handler::body() {
    // Made on first use and then kept for later prizes.
    if (!body_) {
        body_ = engine::instantiate(template_.get(), transform());
        body_->object()->setActive(true);
    }
    return body_;
}

}

// --- the view

void ViewResult::NameLbl::fields(engine::Fields& f) {
    f("anim", anim, "Panel");
    f("rarityStars", rarityStars, 4);
    f("nameLbl", nameLbl);
    f("isNewRoot", isNewRoot);
    f("lvLbl", lvLbl);
}
void ViewResult::MultiPanel::fields(engine::Fields& f) {
    f("anim", anim, "FadeIn > Idle");
    f("root", root);
    f("holder", holder);
}
void ViewResult::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Multi*; WhiteVisible:");
    f("backBtn_", backBtn_);
    f("retryBtn_", retryBtn_);
    f("submitBtn_", submitBtn_);
    f("nameLbl_", nameLbl_);
    f("multiPanel_", multiPanel_);
    f("stageAvtHOfs_", stageAvtHOfs_);
    f("tktCounter_", tktCounter_);
}

void ViewResult::show(Main* parent, TexClusterForImage::ManagerRoot* texMngr, Stage* stage, ResultInfos results,
                      const Show& show) {
    showCore(parent, texMngr, stage, std::move(results));
    show_ = show;
    gachaName_ = parent->GachaMngr()->GachaResult->srcEntry->Name();

    backBtn_->onClick.add([this] { leave(show_.onBack); });
    // In the tutorial a retry needs no confirmation, while askSubmit still asks, with a text of
    // its own.
    retryBtn_->onClick.add([this] { show_.isTutorial ? leave(show_.onRetry) : askRetry(); });
    submitBtn_->onClick.add([this] { askSubmit(); });
    // onRetry decides which buttons there are: with it retry and submit, without it only back.
    backBtn_->object()->setActive(!show_.onRetry);
    retryBtn_->object()->setActive(bool(show_.onRetry));
    submitBtn_->object()->setActive(bool(show_.onRetry));

    mainAnim_->play("Multi", 0, 0);
    multiPanel_.root->setActive(true);
    multiPanel_.anim->play("FadeIn", 0, 0);
    const ResultInfo& shown = (*results_)[size_t(show_.resultIdx)];
    nameLbl_.nameLbl->setup(texMngr);
    showNamePlate(shown);
    // Clears the counted extras, so it has to come before the list is filled: an element asks
    // isCounted when it is reset and could otherwise go by an earlier counter.
    tktCounter_->setup(*results_);
    checkUpgrade(shown.prizeInfo);
    multiPanel_.holder->setup(texMngr, [this](const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) {
        onTapped(std::static_pointer_cast<RewardHolder::ElemInfo>(info));
    });
    for (const ResultInfo& result : *results_) {
        auto item = RewardHolder::ElemInfo::create(result);
        // Told by address, so that of several equal prizes in one draw just the shown one is
        // selected.
        if (&result == &shown) {
            item->isSelected = true;
            lastSel_ = item;
        }
        multiPanel_.holder->push(item);
    }
    Sound::Player::playSE("p_gacha_result_open");
    stage_->forceAvtHOfs = stageAvtHOfs_;
}

void ViewResult::checkUpgrade(const GachaManager::Result::Prize& prize) {
    // A repeat without an upgrade is shown as the maximum, hence the negation.
    if (prize.mainCat.cate == Category::Character && prize.isDupCancel)
        parent_->UpgFx()->show(!prize.withUpg);
    else
        parent_->UpgFx()->hide(false);
}

// --- the ways out

void ViewResult::leave(const std::function<void()>& way) {
    // Reads and sets the flag in one go, so after the first way out a further tap or a late answer
    // to a dialog does nothing.
    if (std::exchange(isEnded_, true)) return;
    way();
}

void ViewResult::askRetry() {
    SimpleDialog::onYes(
        *this,
        {.text = base::format(Configs::getMessageStr("P_GCH_MSG_MOVIE_RETRY_DIAG_R"), gachaName_), .isFinal = true},
        [this] { leave(show_.onRetry); });
}

void ViewResult::askSubmit() {
    using Shape = SimpleDialog::ButtonInfo::ShapeType;
    auto close = [](SimpleDialog*) { return true; };
    auto* question = SimpleDialog::create(
        FramePageController::WindowRoot(), "",
        base::format(Configs::getMessageStr(show_.isTutorial ? "P_GCH_MSG_MOVIE_SUBMIT_DIAG_T"
                                                             : "P_GCH_MSG_MOVIE_SUBMIT_DIAG_R"),
                     gachaName_),
        SimpleDialog::Buttons{
            {Configs::getMessageStr("SYSTEM_MSG_DIALOG_NO"), close, Shape::Negative, true, "system_dialog_push_no"},
            {Configs::getMessageStr("SYSTEM_MSG_DIALOG_YES"),
             [self = engine::Ref<ViewResult>(this)](SimpleDialog*) {
                 // The dialog hangs under WindowRoot, not under this view, and may outlive it,
                 // hence the check. Submitting takes the same way out as the back button.
                 if (self) self->leave(self->show_.onBack);
                 return true;
             },
             show_.isTutorial ? Shape::Positive : Shape::Custom1, true, "button_confirm"}},
        close);
    question->wantClick();
}

// --- another prize

void ViewResult::onTapped(const Item& item) {
    // A second tap on the selected prize is ignored while it loads; once the stage is ready, the
    // tap loads and plays it again.
    if (item == lastSel_ && !stage_->IsLoaded()) return;
    if (lastSel_) lastSel_->isSelected = false;
    lastSel_ = item;
    item->isSelected = true;
    parent_->UpgFx()->hide(false);
    Sound::Player::playSE("button_positive");
    nameLbl_.anim->setFlag("Visible", false);
    mainAnim_->setFlag("WhiteVisible", true);
    parent_->playLdFadeOut(Main::Cover::Icon);
    const ResultInfo& result = *item->ResInfo;
    stage_->load(result.stageName, result.bgImgName, result.movieChara, engine::whileAlive(*this, [this, item] {
                     // The load may finish after a way out was taken but before the view is gone;
                     // then nothing more may be played.
                     if (!isEnded_) present(*item->ResInfo);
                 }));
}

void ViewResult::present(const ResultInfo& result) {
    mainAnim_->setFlag("WhiteVisible", false);
    parent_->playLdFadeIn();
    stage_->play(Stage::AnimType::MainOnly);
    stage_->setAvtMdlHImd();
    showNamePlate(result);
    Main::playCaptureSE(result.prizeInfo.mainCat.cId);
    parent_->playCaptureVoice(result.voiceInfo);
    checkUpgrade(result.prizeInfo);
}

void ViewResult::showNamePlate(const ResultInfo& result) {
    const GachaManager::Result::Prize& prize = result.prizeInfo;
    const GachaManager::CatData& item = prize.mainCat;
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(item.cId);
    const bool isCharacter = item.cate == Category::Character,
               isWorn = item.cate == Category::Costume || item.cate == Category::Accessory;
    nameLbl_.nameLbl->setScale(isCharacter ? 1 : isWorn ? 0.75f : 0.85f);
    if (isWorn) { // the two keys are crossed
        // A worn thing is named together with the actress of the character who shows it, so
        // movieChara must be set for costumes and accessories.
        const Hash actress = Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(result.movieChara->Id());
        nameLbl_.nameLbl->setDirect(
            base::format(Configs::getMessageStr(item.cate == Category::Costume ? "P_GCH_MSG_MOVIE_NAME_NAME_ACS"
                                                                               : "P_GCH_MSG_MOVIE_NAME_NAME_COS"),
                         line ? Configs::getMessageStr(line->getName()) : "",
                         Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(actress))));
    } else {
        nameLbl_.nameLbl->setName(item.cId);
    }
    // A rarity of 3 lights the first three stars; a prize that isn't a character, or has no table
    // line, lights none.
    for (size_t i = 0; i < nameLbl_.rarityStars.size(); i++)
        nameLbl_.rarityStars[i]->setActive(isCharacter && line && i < line->rarity);
    const bool isNew = (isCharacter || isWorn) && !prize.isDupCancel;
    nameLbl_.isNewRoot->setActive(isNew);
    nameLbl_.lvLbl->object()->setActive(isCharacter);
    if (isNew) {
        // Goes back to 0 first, so that the level counts up from there and not from the previous
        // prize's value.
        nameLbl_.lvLbl->setTargetValue(0, true);
        nameLbl_.lvLbl->setTargetValue(isCharacter ? item.lv : 0);
    }
    nameLbl_.anim->setFlag("Visible", true);
}

}
