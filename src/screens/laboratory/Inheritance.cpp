/*
 * Runs the screen on which a base piece takes experience and quality from spare pieces. A tap
 * picks base_ while isBaseFixed_ is false and materials for selected_ once it is true; setMode
 * switches between the two. refreshItems sums up what the choice is worth, and update moves the
 * level bar towards it. Submitting passes through submit, askLast, request and taught in turn: the
 * questions, the server call with the swap of the owned piece, then an effect, the result window
 * and a return to an empty choice.
 */
#include "screens/laboratory/Inheritance.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/records/Armament.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/levelup/Effect.h"
#include "screens/catalog/levelup/LvUpResultWin.h"
#include "screens/laboratory/FinalWin.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_CostTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_CostTableAccessor.h"
#include "ui/controls/SliderEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::Laboratory::SubPages::Inheritance {

COMPONENT(ElemAttachment)
COMPONENT(Main)

using Sub::UI::SimpleWindow::SimpleDialog;
using ArmaPtr = std::shared_ptr<UserData::Arma>;
namespace Gear = Common::Gear;

void ElemAttachment::fields(engine::Fields& f) { f("baseSelector_", baseSelector_); }

// Reads the flag on every update, so a base chosen later is marked without a new entry. A missing
// entry, or one of another type, shows no mark.
void ElemAttachment::update(float, Common::CatalogHolder::ShowMode) {
    const auto* piece = dynamic_cast<const ElemInfo*>(info_.get());
    baseSelector_->setActive(piece && piece->isBase);
}

void Main::fields(engine::Fields& f) {
    GivingPage::fields(f);
    f("baseIcon_", baseIcon_);
    f("baseName_", baseName_);
    f("level_", level_);
    f("upLevel_", upLevel_);
    f("nextLv_", nextLv_);
    f("nextLvPts_", nextLvPts_);
    f("totalQualityPts_", totalQualityPts_);
    f("materialListNum_", materialListNum_);
    f("baseChangeBtn_", baseChangeBtn_);
    f("submitBaseBtn_", submitBaseBtn_);
    f("submitBtn_", submitBtn_);
    f("effectTemplate_", effectTemplate_);
}

void Main::setup(TexManager* texManager, engine::Graphic* blur, std::function<void()> showOtherPage) {
    showOtherPage_ = std::move(showOtherPage);
    baseIcon_->setup(texManager);
    setupWork(texManager, blur, "P_LAB_MSG_SELECT_BASE");
    setupItems();
    submitBaseBtn_->onClick.add([this] { setMode(true); });
    baseChangeBtn_->onClick.add([this] {
        // setMode itself leaves base_ and selected_ alone, so going back does not by itself undo
        // the choice.
        SimpleDialog::onYes(*this, {Configs::getMessageStr("P_LAB_MSG_BASE_CHANGE")}, [this] { setMode(false); });
    });
    submitBtn_->onClick.add([this] { submit(); });
    // chooseBase and setMode refresh the list and the chosen items, so they come last, after the
    // setup calls above.
    chooseBase(nullptr);
    setMode(false);
}

// --- choosing

void Main::prepare(ElemInfo& elem) {
    GivingPage::prepare(elem);
    elem.isBase = base_ && base_->isSame(elem);
    // Overrides the parent's answer while a base is being chosen, when pieces are not yet judged
    // as materials, and later for the base itself, which would otherwise go dark in the list.
    if (!isBaseFixed_ || elem.isBase) elem.isValid = true;
}

void Main::setMode(bool isBaseFixed) {
    // Without a base there is nothing to fix, so the page stays in its first step even when true
    // is passed.
    isBaseFixed_ = isBaseFixed && base_;
    setMessage(isBaseFixed_ ? "P_LAB_MSG_SELECT_MATERIAL" : "P_LAB_MSG_SELECT_BASE");
    submitBaseBtn_->object()->setActive(!isBaseFixed_);
    submitBtn_->object()->setActive(isBaseFixed_);
    baseChangeBtn_->object()->setActive(isBaseFixed_);
    refreshItems();
    refill();
}

void Main::onTapped(const ElemPtr& elem) {
    if (!isBaseFixed_) {
        // A piece already ticked as material cannot become the base, or it would be given up to
        // itself.
        if (isSelected(*elem)) return;
        ::Sound::Player::playSE("button_positive");
        return chooseBase(elem);
    }
    // setMode turns isBaseFixed_ on only with a base, so base_ can be used here without a check.
    // The base itself cannot be picked as material.
    if (base_->isSame(*elem) || !mayGive(*elem)) return;
    ::Sound::Player::playSE("button_positive");
    selectItem(elem);
}

void Main::chooseBase(const ElemPtr& elem) {
    base_ = elem;
    baseName_->setText(elem ? elem->name : "");
    if (elem)
        baseIcon_->load(elem->data.get());
    else
        baseIcon_->release();
    block().refreshMarks();
    // Puts the bar straight where it belongs for the new base. Both ends are equal, so although
    // refreshItems starts time_ again at 0, there is no distance left to move.
    time_ = 1;
    fromExp_ = toExp_ = float(calcTotalExp());
    refreshItems();
}

// --- what it will be

int64_t Main::calcTotalExp() const {
    // Weapons and equipment can be mixed among the materials, so the table is picked anew for each
    // piece.
    int64_t total = 0;
    for (const ElemPtr& elem : selected_)
        total += worthOf(*elem) + (Gear::isWeapon(elem->category)
                                       ? Singleton<Weapon_BaseTableAccessor>::Instance()->getMaterialExp(elem->id)
                                       : Singleton<Equipment_BaseTableAccessor>::Instance()->getMaterialExp(elem->id));
    return total;
}

// What the piece has learned since its last level counts, too.
Main::Reached Main::reach(const ElemInfo& base, float exp) {
    // Pays for levels one by one from the points at hand. A base at level 3 with 50 points that
    // gets 300 starts with 350; if the next levels cost 100, 200 and 400, it pays twice and
    // returns {5, 50, 400}. When MaxLv is reached the loop runs out instead, and exp is the
    // surplus.
    const bool isWeapon = Gear::isWeapon(base.category);
    const UserData::LvData& level = base.data->LvData();
    const float scale = isWeapon ? Singleton<Weapon_BaseTableAccessor>::Instance()->getEnhanceCostScale(base.id)
                                 : Singleton<Equipment_BaseTableAccessor>::Instance()->getEnhanceCostScale(base.id);
    Reached at{level.Lv(), exp + float(level.Exp()), 0};
    for (; at.lv < level.MaxLv(); at.lv++) {
        const auto cost = isWeapon ? Singleton<Weapon_CostTableAccessor>::Instance()->getCost(base.rarity, at.lv)
                                   : Singleton<Equipment_CostTableAccessor>::Instance()->getCost(base.rarity, at.lv);
        // The scaled cost is rounded first, and the same whole number is then compared, paid and
        // shown: a scale of 1.1 and a cost of 48 make 52.8, so 53.
        at.next = std::nearbyint(scale * float(cost));
        if (at.exp < at.next) return at;
        at.exp -= at.next;
    }
    return {at.lv, at.exp, 0};
}

void Main::refreshItems() {
    GivingPage::refreshItems();
    const int most = Singleton<DefinesTableAccessor>::Instance()->qualityMax;
    // A base counts as finished when both level and quality are at their limits; at the last level
    // alone it can still take quality.
    const bool isWhole =
        base_ && base_->data->LvData().Lv() >= base_->data->LvData().MaxLv() && base_->data->LvData().Quality() >= most;
    submitBaseBtn_->setInteractable(base_ && !isWhole);
    submitBtn_->setInteractable(!selected_.empty());
    materialListNum_->setValue(double(selected_.size()));
    int quality = base_ ? base_->data->LvData().Quality() : 0;
    for (const ElemPtr& elem : selected_) quality += elem->data->LvData().Quality();
    // Base and materials add up to the limit at most: with a limit of 10, qualities 4, 5 and 3
    // show 10. A sum of zero is passed on as no value, like a missing base.
    quality = std::min(quality, most);
    totalQualityPts_->setValue(base_ && quality ? std::optional<double>(quality) : std::nullopt);
    // Starts from where the bar stands now: a move from 0 to 100 caught at time_ 0.3 goes on from
    // 30. This needs toExp_ and time_ of the old move, so it has to come before both are set anew.
    fromExp_ = fromExp_ + (toExp_ - fromExp_) * std::min(time_, 1.f);
    toExp_ = float(calcTotalExp());
    time_ = 0;
    showLevel(fromExp_);
}

void Main::showLevel(float exp) {
    const Reached at = base_ ? reach(*base_, exp) : Reached();
    const int gained = base_ ? at.lv - base_->data->LvData().Lv() : 0;
    level_->setText(base_ ? base::format(Configs::getMessageStr("P_LAB_MSG_LV"), base_->data->LvData().Lv()) : "");
    upLevel_->setText(gained ? base::format(Configs::getMessageStr("P_LAB_MSG_UP_LV"), gained) : "");
    // 50 points of 400 put the bar at 0.125, with 350 to go in the line below. At the last level
    // next is 0, so the bar is set full and nothing is divided by it.
    nextLv_->setValue(!base_ ? 0 : at.next > 0 ? at.exp / at.next : 1);
    nextLvPts_->setValue(at.next > 0 ? std::optional<double>(at.next - at.exp) : std::nullopt);
}

bool Main::update(float dt) {
    if (!GivingPage::update(dt)) return false;
    if (time_ >= 1) return true;
    time_ += dt;
    // The last step may take time_ past 1, say from 0.99 to 1.02; the cut to 1 keeps the bar from
    // running beyond toExp_.
    showLevel(fromExp_ + (toExp_ - fromExp_) * std::min(time_, 1.f));
    return true;
}

// --- the lesson

void Main::submit() {
    if (!base_ || selected_.empty()) return;
    // At the last level the experience would be lost and quality is what can still rise, hence one
    // more question first.
    if (base_->data->LvData().Lv() < base_->data->LvData().MaxLv()) return askLast();
    SimpleDialog::onYes(*this, {Configs::getMessageStr("P_LAB_MSG_INHERITANCE_WARN_LVMAX")}, [this] { askLast(); });
}

void Main::askLast() {
    // The 3 has to match leastRarity below, so that the wording for rare pieces appears together
    // with their names.
    const bool isRare = std::ranges::any_of(selected_, [](const ElemPtr& elem) { return elem->rarity >= 3; });
    const char* message =
        isRare ? "P_LAB_MSG_INHERITANCE_FINAL_MSG_FORMAT" : "P_LAB_MSG_INHERITANCE_FINAL_MSG_NORARE_FORMAT";
    const Reached at = reach(*base_, float(calcTotalExp()));
    // Tells of surplus points when this lesson itself reaches the last level. A base that was
    // there already has been asked about in submit.
    const bool isTooMuch = at.next == 0 && at.exp > 0 && at.lv > base_->data->LvData().Lv();
    FinalWin::create({.texManager = texManager_,
                      .pieces = selected_,
                      .leastRarity = 3,
                      .message = (isTooMuch ? Configs::getMessageStr("P_LAB_MSG_INHERITANCE_TOO_MUCH") : "") +
                                 base::format(Configs::getMessageStr(message), base_->name),
                      .onSubmit = engine::whileAlive(*this, [this](FinalWin* window) { request(window); })});
}

// What the answer tells is in place also where nobody waits any more.
static ArmaPtr replace(const ElemInfo& base, const WebApi::Decoder::Api::Armament::Inheritance& inherited) {
    const auto after = inherited.Result().After();
    const auto status = UserStatus::Instance();
    // Serves both lists. The answer becomes a new object in place of the old one, so characters
    // who wear the piece have to be given the new object, or they would still hold the old one
    // with its former level.
    const auto put = [&](auto& owned, const auto& piece) -> ArmaPtr {
        owned.remove(base.UniId());
        owned.add(piece);
        for (const auto& [id, chara] : status->characterList) {
            const auto worn = Gear::pieceIn(*chara, base.category);
            if (worn && worn->UniqueId() == base.UniId()) Gear::wear(*chara, base.category, piece, false);
        }
        return piece;
    };
    if (Gear::isWeapon(base.category)) return put(status->weaponList, std::make_shared<UserData::Wep>(after.Weapon()));
    return put(status->equipmentList, std::make_shared<UserData::Equip>(after.Equipment()));
}

void Main::request(FinalWin* window) {
    // Comes before the call is sent, so that a second tap on submit cannot send it again.
    window->setBusy();
    std::vector<base::Value> weapons, equipments;
    for (const ElemPtr& elem : selected_)
        (Gear::isWeapon(elem->category) ? weapons : equipments).emplace_back(elem->UniId());
    // The base's number goes into the field of its kind, and the other field gets 0. Materials are
    // split into two lists in the same way.
    const bool isWeapon = Gear::isWeapon(base_->category);
    // Kept aside before the answer comes, since the effect and the result window need the old
    // values beside the new piece.
    const int srcLv = base_->data->LvData().Lv(), srcQual = base_->data->LvData().Quality();
    const auto connecting = Common::showLoading(Common::LoadingEffect::Type::Connecting);
    const engine::Subject<ArmaPtr> done;
    // Subscribed before the call goes out, so the answer finds a listener.
    running_ = done.stream().subscribe([=, this, window = engine::Ref<FinalWin>(window)](const ArmaPtr& piece) {
        taught(window.get(), piece, srcLv, srcQual);
    });
    WebApi::Caller::api_armament_inheritance(
        {{"base_weapon_number", isWeapon ? base_->UniId() : int64_t(0)},
         {"base_equipment_number", isWeapon ? int64_t(0) : base_->UniId()},
         {"weapon_numbers", weapons},
         {"equipment_numbers", equipments}},
        [=, base = base_, given = selected_](const WebApi::Decoder::Api::Armament::Inheritance& answer) {
            connecting->end();
            // The user's data is brought up to date before next leads to taught: materials go,
            // then the base is replaced. base and given are copies, so the pieces handled here are
            // those that were chosen when the call was sent.
            removeOwned(given);
            done.next(replace(*base, answer));
        });
}

void Main::taught(FinalWin* window, const ArmaPtr& piece, int srcLv, int srcQual) {
    const engine::Ref<FinalWin> asked(window);
    effect_ = engine::instantiate(effectTemplate_.get(), FramePageController::WindowRoot());
    effect_->object()->setActive(true);
    const UserData::LvData& level = piece->LvData();
    const auto finish = [=, this](const Common::LvUpUpgWindow::Effect::Data&) {
        if (effect_) engine::destroy(effect_->object());
        // The window stayed open and busy during the effect; it is closed here, before the result
        // window opens.
        if (asked) asked->close(nullptr, false);
        ::Sound::Player::playSE("jgl_lv_up");
        const auto skills = piece->LvData().PsvSkills();
        Common::LvUpUpgWindow::LvUpResultWin::create(
            texManager_, FramePageController::WindowRoot(),
            {.data = piece,
             .srcLv = srcLv,
             .srcQual = srcQual,
             .srcPsvSkills = {skills.begin(), skills.end()},
             .title = "P_LAB_MSG_INHERITANCE_DONE",
             .isToRemodel = true,
             .toRemodel = engine::whileAlive(*this, [this] { showOtherPage_(); })});
        // Cleared before chooseBase, which takes the worth of selected_ as the bar's position;
        // with nothing selected that is 0. setMode(false) then leads back to choosing a base.
        selected_.clear();
        chooseBase(nullptr);
        setMode(false);
        refreshCapacityText();
    };
    // take(1) lets finish run once. The two comparisons tell the effect what rose: level 3 to 5
    // gives true, quality 4 to 4 gives false.
    running_ =
        effect_->create(texManager_, piece, srcLv < level.Lv(), srcQual < level.Quality()).take(1).subscribe(finish);
}

}
