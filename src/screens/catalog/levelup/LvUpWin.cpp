/*
 * Lets the player pick a target level for a character or a piece of gear, pays for it through the
 * server and shows the outcome. tgtOf wraps the data in a TgtData, which supplies the resource,
 * the cost of each level and the call. While the player chooses, eachUpdate redraws the window
 * from nextLv_. A press runs submit, then raised for the effect, then finish for the result
 * window. isSubmitted_ is set at the press and from then on holds back further submits, closing by
 * hand and redrawing.
 */
#include "screens/catalog/levelup/LvUpWin.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/records/Armament.h"
#include "net/webapi/records/Unit.h"
#include "screens/catalog/levelup/LvUpResultWin.h"
#include "screens/catalog/levelup/ParamView.h"
#include "sound/Player.h"
#include "tables/characters/Chara_ExpTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_CostTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_CostTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/CountUpButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Common::LvUpUpgWindow {

COMPONENT(LvUpWin)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
using UserData::BaseWithLvData;

// --- what is raised

Hash LvUpWin::TgtData::Id() const { return data->Id(); }
const UserData::LvData& LvUpWin::TgtData::Level() const { return data->LvData(); }
int LvUpWin::TgtData::Lv() const { return Level().Lv(); }
int LvUpWin::TgtData::MaxLv() const { return Level().MaxLv(); }

// Adds the cost of each step from the present level up to dstLv, less the exp already gathered. At
// Lv 3 with 20 exp and steps costing 100 and 120, reaching Lv 5 takes 100 + 120 - 20 = 200. The
// cost of dstLv itself is not included.
int64_t LvUpWin::TgtData::getTotalReqRes(int dstLv) const {
    int64_t total = -Level().Exp();
    for (int lv = Lv(); lv < dstLv; lv++) total += getLvUpCost(lv);
    return total;
}

// Writes the new level into the shared data object, so whoever holds it sees the change. The
// passive skills come from the server's answer once there is one and otherwise stay as they are;
// upgrade count and quality are kept.
void LvUpWin::TgtData::forceSetData(int lv, int64_t exp) {
    const auto now = Level().PsvSkills();
    const UserData::IdList skills(resultPsvSkills_ ? std::span<const Hash>(*resultPsvSkills_) : now);
    data->setBaseParamFromLevel(Id(), lv, Level().UpgCnt(), exp, skills, Level().Quality());
}

namespace {

// The server reckons in the same way, with the same rounding.
template <class Base, class Cost>
int64_t costOf(Hash id, int lv) {
    const float scale = Singleton<Base>::Instance()->getEnhanceCostScale(id);
    // Multiplies in float and rounds down: scale 1.5 on a cost of 25 gives 37. Another precision
    // or rounding could ask for a different amount than the server does.
    return int64_t(
        std::floor(scale * float(Singleton<Cost>::Instance()->getCost(CatalogTableAccessor::rarityOf(id), lv))));
}

class CharaTarget : public LvUpWin::TgtData {
public:
    using TgtData::TgtData;
    int64_t ResAmount() const override { return UserStatus::Instance()->resource.Energy(); }
    int64_t ResLimit() const override { return UserStatus::Instance()->resource.EnergyMax(); }
    int64_t getLvUpCost(int lv) const override {
        return Singleton<Chara_ExpTableAccessor>::Instance()->getExp(CatalogTableAccessor::rarityOf(Id()), lv);
    }
    int SubmitIconIdx() const override { return 0; }
    Answer callWebAPI(int lv, int64_t exp) override {
        using Enhance = WebApi::Decoder::Api::Unit::Enhance;
        const engine::Subject<std::shared_ptr<BaseWithLvData>> raised;
        const std::string key = Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(Id());
        // The amount is reckoned from the level before the raise, so data must stay unchanged
        // until the request is built. exp is what goes in beyond reaching lv; submit passes 0.
        // self keeps the target alive until the answer, even if the window goes.
        WebApi::Caller::api_unit_enhance({{"unit_id", key}, {"energy", getTotalReqRes(lv) + exp}},
                                         [self = shared_from_this(), this, raised](const Enhance& enhanced) {
                                             const auto answer = enhanced.Result();
                                             UserStatus::Instance()->updateUserParams(answer.Inventory(),
                                                                                      answer.After().Resource(), {});
                                             // Stored before raised tells, because the subscriber
                                             // in submit calls forceSetData, which reads it.
                                             resultPsvSkills_ = StrId::cnv(answer.After().Unit().PassiveSkills());
                                             raised.next(data);
                                         });
        return raised.stream();
    }
};

class ArmaTarget : public LvUpWin::TgtData {
public:
    using TgtData::TgtData;
    int64_t ResAmount() const override { return UserStatus::Instance()->resource.Gold(); }
    int64_t ResLimit() const override { return UserStatus::Instance()->resource.GoldMax(); }
    int64_t getLvUpCost(int lv) const override {
        return isWeapon() ? costOf<Weapon_BaseTableAccessor, Weapon_CostTableAccessor>(Id(), lv)
                          : costOf<Equipment_BaseTableAccessor, Equipment_CostTableAccessor>(Id(), lv);
    }
    int SubmitIconIdx() const override { return 1; }
    Answer callWebAPI(int lv, int64_t exp) override {
        using Enhance = WebApi::Decoder::Api::Armament::Enhance;
        const engine::Subject<std::shared_ptr<BaseWithLvData>> raised;
        // Gear is named by the number of the single piece, a character by the key of its id. The
        // reference cast throws if data is not a UserData::Arma.
        const int64_t number = dynamic_cast<const UserData::Arma&>(*data).UniqueId();
        WebApi::Caller::api_armament_enhance(
            {{isWeapon() ? "weapon_number" : "equipment_number", number}, {"gold", getTotalReqRes(lv) + exp}},
            [self = shared_from_this(), this, raised](const Enhance& enhanced) {
                const auto answer = enhanced.Result();
                const auto after = answer.After();
                UserStatus::Instance()->updateUserParams(answer.Inventory2(), after.Resource(), {});
                resultPsvSkills_ =
                    StrId::cnv(isWeapon() ? after.Weapon().PassiveSkills() : after.Equipment().PassiveSkills());
                raised.next(data);
            });
        return raised.stream();
    }

private:
    bool isWeapon() const { return dynamic_cast<const UserData::Wep*>(data.get()); }
};

}

std::shared_ptr<LvUpWin::TgtData> LvUpWin::tgtOf(std::shared_ptr<BaseWithLvData> data) {
    // Whatever is not a Chara is taken for gear, so other data has to be a UserData::Arma for
    // callWebAPI to work.
    if (dynamic_cast<UserData::Chara*>(data.get())) return std::make_shared<CharaTarget>(std::move(data));
    return std::make_shared<ArmaTarget>(std::move(data));
}

// --- the window

void LvUpWin::fields(engine::Fields& f) {
    f("prmViewTmpl_", prmViewTmpl_);
    f("prmViewRoot_", prmViewRoot_);
    f("nextLvUBtn_", nextLvUBtn_);
    f("nextLvDBtn_", nextLvDBtn_);
    f("nextLvLbl_", nextLvLbl_);
    f("reqResLbl_", reqResLbl_);
    f("haveResLbl_", haveResLbl_);
    f("resColNormal_", resColNormal_);
    f("resColInvalid_", resColInvalid_);
    f("resIcon_", resIcon_);
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("submitIcon_", submitIcon_, 2);
    f("maxLvRoot_", maxLvRoot_);
    f("nonMaxLvRoot_", nonMaxLvRoot_);
    f("lvUpTmpl_", lvUpTmpl_);
}

void LvUpWin::create(TexManager* texMngr, std::shared_ptr<BaseWithLvData> data, Options options) {
    create(texMngr, tgtOf(std::move(data)), std::move(options));
}

void LvUpWin::create(TexManager* texMngr, std::shared_ptr<TgtData> tgtData, Options options) {
    // Once it is paid for, the window waits for the effect.
    const auto goBack = [](SimpleWindow* window) {
        const auto* body = dynamic_cast<LvUpWin*>(window->Body());
        if (!body || !body->isSubmitted_) window->close();
    };
    SimpleWindow::create<LvUpWin>(options.parent ? options.parent : Pages::FramePageController::WindowRoot(),
                                  "LvUpWindow",
                                  {.size = engine::Vector2{678.3f, 981.6f},
                                   .backButtonCallback = goBack,
                                   .showCloseButton = false,
                                   .showBodyFrame = false},
                                  [=](LvUpWin* body) { body->setup(texMngr, tgtData, options); });
}

void LvUpWin::setup(TexManager* texMngr, std::shared_ptr<TgtData> tgtData, const Options& options) {
    texMngr_ = texMngr;
    tgt_ = std::move(tgtData);
    options_ = options;
    parent_ = options.parent;
    // The choice starts one above the present level. At the top level that is one past MaxLv, but
    // eachUpdate returns there before it uses nextLv_.
    nextLv_ = tgt_->Lv() + 1;
    prmView_ = engine::instantiate(prmViewTmpl_.get(), prmViewRoot_.get());
    prmView_->object()->setActive(true);
    prmView_->setup(texMngr, ParamView::ViewType::Delta, false);

    nextLvDBtn_->onProcess = [this] { nextLv_--; };
    // The two conditions keep nextLv_ between Lv + 1 and MaxLv, as the steps themselves do not
    // check. At Lv 10 of 12, minus is open at 12, and plus is open at 11 if the resource covers
    // the whole way to 12.
    nextLvDBtn_->updateIntera = [this] { return tgt_->Lv() + 1 < nextLv_; };
    nextLvUBtn_->onProcess = [this] { nextLv_++; };
    nextLvUBtn_->updateIntera = [this] {
        return nextLv_ < tgt_->MaxLv() && tgt_->ResAmount() >= tgt_->getTotalReqRes(nextLv_ + 1);
    };
    nextLvLbl_->setup(tgt_->MaxLv());
    const bool isChara = dynamic_cast<UserData::Chara*>(tgt_->data.get());
    resIcon_->reset(isChara ? ResourceIcon::Handler::Mode::Energy : ResourceIcon::Handler::Mode::Gold);
    closeBtn_->onClick.add([this] {
        if (!isSubmitted_) close(nullptr, false);
    });
    for (size_t i = 0; i < submitIcon_.size(); i++) submitIcon_[i]->setActive(int(i) == tgt_->SubmitIconIdx());
    submitBtn_->onClick.add([this] { submit(); });
}

void LvUpWin::eachUpdate() {
    // After the press the redraw stops, so the window keeps the old figures while the data is
    // raised beneath it.
    if (!tgt_ || isSubmitted_) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    const int lv = tgt_->Lv(), upgCnt = tgt_->Level().UpgCnt(), quality = tgt_->Level().Quality();
    const bool isMost = lv >= tgt_->MaxLv();
    haveResLbl_->setValue(double(tgt_->ResAmount()));
    maxLvRoot_->setActive(isMost);
    nonMaxLvRoot_->setActive(!isMost);
    // At the top there is no next level: the price is 0, the button is dead and the view gets one
    // state instead of two.
    if (isMost) {
        reqResLbl_->setValue(0);
        submitBtn_->setInteractable(false);
        return prmView_->refresh(tgt_->data, {lv, upgCnt, quality});
    }
    nextLvLbl_->update(dt, nextLv_);
    prmView_->refresh(tgt_->data, {lv, upgCnt, quality}, {nextLv_, upgCnt, quality});
    const int64_t total = tgt_->getTotalReqRes(nextLv_);
    const bool isCovered = tgt_->ResAmount() >= total;
    reqResLbl_->setValue(double(total));
    for (const auto& label : {reqResLbl_, haveResLbl_}) label->setColour(isCovered ? resColNormal_ : resColInvalid_);
    submitBtn_->setInteractable(isCovered);
}

// --- after the press

engine::RectTransform* LvUpWin::place() const {
    return parent_ ? parent_.get() : Pages::FramePageController::WindowRoot();
}

void LvUpWin::submit() {
    // Checked again here, since the button shows the state of the last eachUpdate, and the
    // resource or nextLv_ may have changed since.
    if (isSubmitted_ || tgt_->ResAmount() == 0 || tgt_->ResAmount() < tgt_->getTotalReqRes(nextLv_)) return;
    // Set before the call, so that a second press cannot pay twice.
    isSubmitted_ = true;
    const int srcLv = tgt_->Lv(), dstLv = nextLv_; // a finger may still hold "+"
    const int64_t srcRes = tgt_->ResAmount();
    const auto skills = tgt_->Level().PsvSkills();
    // The old amount and a copy of the old skills are taken now, because the answer updates the
    // resource and forceSetData replaces the skills.
    const std::vector<Hash> srcPsvSkills(skills.begin(), skills.end());
    const auto connecting = Common::showLoading(LoadingEffect::Type::Connecting);
    running_ = tgt_->callWebAPI(dstLv, 0).subscribe([=, this](const std::shared_ptr<BaseWithLvData>&) {
        connecting->end();
        // Done after the answer and before raised, so that the effect and the result window read
        // the new level. The exp is 0 because exactly the cost up to dstLv was paid.
        tgt_->forceSetData(dstLv, 0);
        raised(srcLv, srcRes, srcPsvSkills);
    });
}

void LvUpWin::raised(int srcLv, int64_t srcRes, const std::vector<Hash>& srcPsvSkills) {
    // Without an effect template the result follows at once.
    if (!lvUpTmpl_) return finish(srcLv, srcRes, srcPsvSkills);
    effect_ = engine::instantiate(lvUpTmpl_.get(), place());
    effect_->object()->setActive(true);
    const bool isChara = dynamic_cast<UserData::Chara*>(tgt_->data.get());
    ::Sound::Player::playSE(isChara ? "chr_growup_viewing_icons" : "gear_growup_viewing_icons");
    // take(1) matters: the effect can emit on several frames, and finish must run once.
    running_ = effect_->create(texMngr_, tgt_->data).take(1).subscribe([=, this](const Effect::Data&) {
        finish(srcLv, srcRes, srcPsvSkills);
    });
}

void LvUpWin::finish(int srcLv, int64_t srcRes, const std::vector<Hash>& srcPsvSkills) {
    if (effect_) engine::destroy(effect_->object());
    // onSubmit may destroy this window; then its members must not be touched any more, and no
    // result window opens.
    const engine::Ref<LvUpWin> self(this);
    if (const auto told = options_.onSubmit) told();
    if (!self) return;
    close();
    // The raise leaves the quality alone, so the present one also serves as the old one; level,
    // resource and skills were taken before it.
    LvUpResultWin::create(texMngr_, place(),
                          {.data = tgt_->data,
                           .srcRes = srcRes,
                           .srcLv = srcLv,
                           .srcQual = tgt_->Level().Quality(),
                           .srcPsvSkills = srcPsvSkills,
                           .title = "LVUPUPG_WIN_MSG_LVUPWIN_RSLT_TTL",
                           .isToRemodel = options_.isToRemodel,
                           .toRemodel = options_.toRemodel});
}

}
