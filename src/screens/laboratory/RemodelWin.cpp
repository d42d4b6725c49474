/*
 * Turns a piece of gear into another one by a recipe and shows beforehand what would come of it.
 * RemodelInfo offers the targets with a preview piece for each, and reports the selected index to
 * Body, which shows the materials and decides whether the button works. Submitting sends the
 * request, exchanges the old piece for the new one in the user's lists, plays the effect and ends
 * with the result window. The index of a recipe is shared by recipes, previews, nodes and areas,
 * so their order must stay the same.
 */
#include "screens/laboratory/RemodelWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/records/Armament.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/levelup/Effect.h"
#include "screens/catalog/levelup/LvUpResultWin.h"
#include "screens/shop/CatalogDetail.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_SkillsTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_SkillsTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Laboratory::SubPages::StrengthenRemodel::RemodelWin {

COMPONENT(Material)
COMPONENT(RemodelInfo)
COMPONENT(Body)

using base::Hash;
using Common::DetailWin::EvoNode;
using Common::DetailWin::evoPhaseOf;
using Sub::UI::SimpleWindow::SimpleWindow;
namespace Effect = Common::LvUpUpgWindow::Effect;
namespace Gear = Common::Gear;

// --- a finger

void Area::update() { finger.update(checker_ && checker_->IsPointerInside()); }
// This and isHeld() only read what the last update() left in finger, so update() has to come first
// in each round.
bool Area::isTapped() const { return finger.IsLastTapped && finger.LastTappedParam.isShortTap; }
bool Area::isHeld() const { return finger.IsLastDragged && finger.LastDraggedParam.isCompHoldFirst; }

// --- what is used up

void Material::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("needNum_", needNum_);
    f("value_", value_);
    f("btn_", btn_);
}

// A tap arrives through the button, a long hold through area_, which watches the same button. Both
// lead to showDetail().
void Material::setup(TexManager* texMngr) {
    texMngr_ = texMngr;
    icon_->setup(texMngr);
    area_.checker_ = btn_->get<::UI::UIGraphicPointerInsideChecker>();
    btn_->onClick.add([this] {
        ::Sound::Player::playSE("button_positive");
        showDetail();
    });
}

void Material::showDetail() const {
    Common::ItemWin::MaterialDetailWindow::create(Common::CatalogDetail::topOfWindows(), texMngr_, uid_, nullptr);
}

void Material::eachUpdate() {
    area_.update();
    // uid_ is empty until the first show(), and then there is nothing to open.
    if (uid_ == Hash() || !area_.isHeld()) return;
    btn_->pressReset(); // or letting go would open it again
    showDetail();
}

// The shown amount is capped at MAX, but the colour compares the true amount. With 3 needed and 2
// owned, the 2 is shown in red; with 3 owned it is white.
void Material::show(Hash id, int needed, int64_t owned) {
    uid_ = id;
    icon_->load(id);
    needNum_->setText(base::format(Configs::getMessageStr("P_LAB_MSG_REMODEL_NEEDS_NUM"), needed));
    value_->setText(std::to_string(std::min(owned, MAX)));
    value_->setColour(owned >= needed ? engine::Colour::white() : engine::Colour{1, 0.36f, 0.4f, 1});
}

// --- before and after

void RemodelInfo::Level::fields(engine::Fields& f) {
    f("name_", name_);
    f("lv_", lv_);
    f("cost_", cost_);
}

void RemodelInfo::fields(engine::Fields& f) {
    f("baseIcon_", baseIcon_);
    f("base_", base_);
    f("target_", target_);
    f("baseType_", baseType_);
    f("basePhase_", basePhase_);
    f("desc_", desc_);
    f("nodes_", nodes_, 3);
    f("arrows_", arrows_, 3);
    values_.fields(f);
}

void RemodelInfo::Level::show(const UserData::Arma& arma) const {
    const UserData::LvData& level = arma.LvData();
    // The level is written in red while a piece is below its highest level, because it cannot be
    // remodelled yet. Previews have no unique id and are left out of this, or their level 1 would
    // look like a fault.
    const bool isMost = level.Lv() >= level.MaxLv() || arma.UniqueId() == 0;
    name_->setText(CatalogTableAccessor::nameOf(arma.Id()));
    lv_->setText(base::format(Configs::getMessageStr("P_LAB_MSG_REMODEL_LV_FORMAT"), level.Lv(), level.MaxLv(),
                              isMost ? "ffFFff" : "ff0000"));
    cost_->setText(base::format(Configs::getMessageStr("P_LAB_MSG_REMODEL_COST_FORMAT"), level.Cost()));
}

void RemodelInfo::Level::clear() const {
    for (const auto& label : {name_, lv_, cost_}) label->setText("");
}

// The skills that it has from the first level on.
template <class Base, class Skills>
static std::vector<Hash> firstSkillsOf(Hash armament) {
    const auto keys = Singleton<Base>::Instance()->getPassiveSkills(armament);
    const auto levels = Singleton<Base>::Instance()->getPassiveSkillsOpenLevel(armament);
    std::vector<Hash> skills;
    // Without a list of keys the result is empty. A skill whose opening level is missing from the
    // second list counts as open from the start.
    for (int i = 0; keys && i < keys.Count(); i++) {
        const Hash key = StrId::cnv(keys[i]);
        // With opening levels of 1 and 20 for two keys, only the first one is kept, since the
        // piece starts at level 1.
        if (key == Hash() || (levels && i < levels.Count() && levels[i] > 1)) continue;
        const auto all = Singleton<Skills>::Instance()->getCatalogIds(key);
        // One key can stand for several catalog ids, and all of them are taken, so the result may
        // be longer than the list of keys.
        for (int k = 0; all && k < all.Count(); k++) skills.push_back(StrId::cnv(all[k]));
    }
    return skills;
}

// Builds the piece as it would be right after the change: the target at level 1 with its first
// skills, but with the upgrade count, quality, cards and favourite mark of the old one. It is for
// display only and is not put into the user's lists.
ArmaPtr RemodelInfo::previewOf(const UserData::Arma& arma, Hash target) {
    std::vector<Hash> cards;
    for (int slot = 0; slot < arma.MemocaSlotNum(); slot++) cards.push_back(arma.getMemoca(slot));
    const bool isWeapon = dynamic_cast<const UserData::Wep*>(&arma);
    const int places = isWeapon ? Singleton<Weapon_BaseTableAccessor>::Instance()->getMemocaSlotCount(target)
                                : Singleton<Equipment_BaseTableAccessor>::Instance()->getMemocaSlotCount(target);
    // Grows to the slots of the target but never drops a card: one card and two places give a
    // second, empty entry, while two cards and one place stay two.
    cards.resize(std::max(cards.size(), size_t(places)));
    // The type_identity argument only carries the type, so weapons and equipment share one list of
    // constructor arguments and differ just in class and skills.
    const auto make = [&]<class Piece>(std::type_identity<Piece>, const std::vector<Hash>& skills) -> ArmaPtr {
        return std::make_shared<Piece>(target, 1, arma.LvData().UpgCnt(), 0, UserData::IdList{std::span(skills)},
                                       arma.LvData().Quality(), UserData::IdList{std::span<const Hash>(cards)}, 0,
                                       arma.IsFav());
    };
    if (isWeapon)
        return make(std::type_identity<UserData::Wep>(),
                    firstSkillsOf<Weapon_BaseTableAccessor, Weapon_SkillsTableAccessor>(target));
    return make(std::type_identity<UserData::Equip>(),
                firstSkillsOf<Equipment_BaseTableAccessor, Equipment_SkillsTableAccessor>(target));
}

void RemodelInfo::setup(TexManager* texMngr, const ArmaPtr& arma, const std::vector<Recipe>& recipes,
                        OnSelected onSelected) {
    arma_ = arma;
    recipes_ = recipes;
    // Cut to what the window has room for, so that an index is valid in recipes, nodes and arrows
    // alike: four recipes with three nodes leave three. Body keeps the full list, but the cut is
    // at the end, so the indexes still agree.
    recipes_.resize(std::min({recipes.size(), nodes_.size(), arrows_.size()}));
    onSelected_ = std::move(onSelected);
    const Hash baseId = arma->Id();
    baseIcon_->setup(texMngr);
    baseIcon_->load(arma.get());
    base_.show(*arma);
    baseType_->setText(Common::DetailWin::evoTypeOf(baseId));
    Common::DetailWin::showEvoPhase(*basePhase_, baseId);
    baseArea_.checker_ = baseIcon_->get<::UI::UIGraphicPointerInsideChecker>();

    const size_t count = recipes_.size();
    const bool isMost = arma->LvData().Lv() >= arma->LvData().MaxLv();
    Common::DetailWin::placeSideBySide(nodes_, count);
    areas_.resize(count);
    for (size_t i = 0; i < count; i++) {
        // A recipe without materials counts as covered, because all_of is true for an empty list.
        const bool isCovered = std::ranges::all_of(recipes_[i].materials, [](const auto& material) {
            return UserStatus::Instance()->itemList.getAmount(material.first) >= material.second;
        });
        // Appended, not assigned: setup() must run only once, or previews_[i] would still be the
        // piece from the earlier call.
        previews_.push_back(previewOf(*arma, recipes_[i].remodelId));
        EvoNode& node = nodes_[i];
        node.setup(texMngr);
        node.show(recipes_[i].remodelId);
        node.icon_->load(previews_[i].get());
        // The mark needs both the materials and the highest level, the same two conditions that
        // Body sets for the submit button.
        node.icon_->Body->isValid = isCovered && isMost;
        node.select(false);
        node.btn_->onClick.add([this, i] { tap(int(i)); });
        areas_[i].checker_ = node.btn_->get<::UI::UIGraphicPointerInsideChecker>();
    }
    // Each entry of arrows_ is drawn for one number of targets: with two recipes only arrows_[1]
    // is active, and with none all are off.
    for (size_t i = 0; i < arrows_.size(); i++) arrows_[i].obj_->setActive(i + 1 == count);
    // Nothing is selected yet, hence -1. The test for zero matters because count is unsigned and
    // count - 1 would wrap round.
    if (count) arrows_[count - 1].select(-1);
    target_.clear();
    values_.show({}, {});
    // A single target needs no choice and is selected at once. Either way onSelected_ is called
    // before setup() returns, so the receiver must be ready by then.
    if (count == 1) return select(0);
    desc_->setText(count ? Configs::getMessageStr("EVO_MSG_SELECT_ITEM") : "");
    onSelected_(-1);
}

void RemodelInfo::tap(int recipe) {
    ::Sound::Player::playSE("button_positive");
    // With one target the node is already selected, so a tap opens its details instead. Among
    // several, a tap on the one already selected changes nothing.
    if (recipes_.size() == 1) return showDetail(previews_.front());
    if (recipe != selectRecipe_) select(recipe);
}

// Expects a valid index into recipes_, not -1. It brings nodes, arrows, names, text and values
// into line first and tells Body last.
void RemodelInfo::select(int recipe) {
    selectRecipe_ = recipe;
    const auto index = size_t(recipe);
    for (size_t i = 0; i < recipes_.size(); i++) nodes_[i].select(i == index);
    arrows_[recipes_.size() - 1].select(recipe);
    target_.show(*previews_[index]);
    const std::string description = Common::DetailWin::descriptionOf(recipes_[index]);
    // Only a warning: the remodelling goes on with an empty description.
    if (description.empty()) Diagnostics::Error::warn("進化説明文が見つからないのはおかしい");
    desc_->setText(description);
    values_.show(recipes_[index].remodelId, arma_->Id());
    onSelected_(recipe);
}

// Positive means that the target is in a lower phase: from 2 to 1 gives 1, from 1 to 2 gives -1. A
// negative phase counts as 0, so it does not look like a step down from 0.
int RemodelInfo::diffPhase(int recipe) const {
    const auto phase = [](Hash id) { return std::max(0, evoPhaseOf(id)); };
    return phase(arma_->Id()) - phase(recipes_[size_t(recipe)].remodelId);
}

// Compares only the one value that matters for the slot: one of the two attacks for a weapon,
// defence for the rest. The text gets the present strength, the strength right after the change,
// the highest level and the strength there, such as 500, 200, 50 and 900.
std::string RemodelInfo::changeOf(int recipe) const {
    const Gear::Category slot = CatalogTableAccessor::categoryOf(arma_->Id());
    const auto strength = [slot](const UserData::LvData& data) {
        return slot == Gear::Category::WeaponL   ? data.LAtk()
               : slot == Gear::Category::WeaponS ? data.SAtk()
                                                 : data.Def();
    };
    const auto& made = previews_[size_t(recipe)];
    const UserData::LvData& first = made->LvData();
    // Worked out for the highest level with the upgrade count and quality of the preview, so both
    // numbers for the new piece rest on the same terms. Where nothing is found, 0 is shown.
    const auto last =
        made->getBaseParamFromLevelCore(made->Id(), first.MaxLv(), first.UpgCnt(), 0, {}, first.Quality());
    const char* name = slot == Gear::Category::WeaponL   ? "DETAILWIN_MSG_LBL_LATK"
                       : slot == Gear::Category::WeaponS ? "DETAILWIN_MSG_LBL_SATK"
                                                         : "DETAILWIN_MSG_LBL_DEF";
    return base::format(Configs::getMessageStr("P_LAB_MSG_REMODEL_CHANGE"), Configs::getMessageStr(name),
                        strength(arma_->LvData()), strength(first), first.MaxLv(), last ? strength(*last) : 0);
}

void RemodelInfo::showDetail(const ArmaPtr& arma) {
    Common::DetailWin::Armament::Body::create(Common::CatalogDetail::topOfWindows(), arma, nullptr);
}

void RemodelInfo::eachUpdate() {
    values_.step(Timer::Statics::fixedDeltaT(2, false));
    baseArea_.update();
    // The base icon has no click handler here, so its tap is noticed by polling and the sound is
    // played by hand. A hold opens the same details without the sound.
    if (baseArea_.isTapped()) ::Sound::Player::playSE("button_positive");
    if (baseArea_.isTapped() || baseArea_.isHeld()) showDetail(arma_);
    for (size_t i = 0; i < areas_.size(); i++) {
        areas_[i].update();
        if (!areas_[i].isHeld()) continue;
        // Ends the press, or letting go would also count as a tap on the node and might select it.
        nodes_[i].btn_->pressReset();
        showDetail(previews_[i]);
    }
}

// --- the window

void Body::fields(engine::Fields& f) {
    f("remodelInfo_", remodelInfo_);
    f("materials_", materials_);
    f("submitButton_", submitButton_);
    f("closeButton_", closeButton_);
    f("disableReason_", disableReason_);
    f("effectRemodelTemplate_", effectRemodelTemplate_);
}

void Body::create(TexManager* texMngr, engine::RectTransform* parent, ArmaPtr arma, OnSubmit onSubmit) {
    if (!parent) parent = FramePageController::WindowRoot();
    // Once the request is sent the back button does nothing, because the window has to stay until
    // the answer and the effect are through.
    const auto goBack = [](SimpleWindow* window) {
        const auto* body = dynamic_cast<Body*>(window->Body());
        if (!body || !body->isSubmitted_) window->close();
    };
    SimpleWindow::create<Body>(parent, "RemodelWindow",
                               {.size = engine::Vector2{612, 854},
                                .backButtonCallback = goBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, parent, arma, onSubmit); });
}

void Body::setup(TexManager* texMngr, engine::RectTransform* parent, const ArmaPtr& arma, const OnSubmit& onSubmit) {
    texMngr_ = texMngr;
    place_ = parent;
    arma_ = arma;
    onSubmit_ = onSubmit;
    recipes_ = Common::DetailWin::recipesOf(arma->Id());
    // An empty list is no reason to stop: no target is offered, and showMaterial(-1) hides the
    // submit button.
    if (recipes_.empty()) Diagnostics::Error::warn("進化レシピが見つからないのはおかしい");
    for (const auto& material : materials_) material->setup(texMngr);
    closeButton_->onClick.add([this] {
        if (!isSubmitted_) close(nullptr, false);
    });
    submitButton_->onClick.add([this] { submit(); });
    // Comes last because it calls showMaterial() before it returns, and that needs arma_, recipes_
    // and the materials to be set up.
    remodelInfo_->setup(texMngr, arma, recipes_, [this](int recipe) { showMaterial(recipe); });
}

// Called with -1 while no target is chosen: all materials and the button are hidden and the text
// is empty.
void Body::showMaterial(int recipe) {
    // Both branches give a temporary list, which the reference keeps alive to the end of the
    // method.
    const auto& needed = recipe < 0 ? std::vector<std::pair<Hash, int>>() : recipes_[size_t(recipe)].materials;
    bool isCovered = recipe >= 0;
    // Each material must be there in full: with 5 of 5 and 1 of 2 the recipe is not covered.
    for (const auto& [id, amount] : needed) isCovered &= UserStatus::Instance()->itemList.getAmount(id) >= amount;
    for (size_t i = 0; i < materials_.size(); i++) {
        materials_[i]->object()->setActive(i < needed.size());
        if (i < needed.size())
            materials_[i]->show(needed[i].first, needed[i].second,
                                UserStatus::Instance()->itemList.getAmount(needed[i].first));
    }
    const bool isMost = arma_->LvData().Lv() >= arma_->LvData().MaxLv();
    submitButton_->setInteractable(isCovered && isMost);
    // The label has two uses. It names what is missing, the level before the materials, and where
    // nothing is missing it tells how the strength will change.
    disableReason_->setText(recipe < 0   ? ""
                            : !isMost    ? Configs::getMessageStr("P_LAB_MSG_REMODEL_REASON_LV")
                            : !isCovered ? Configs::getMessageStr("P_LAB_MSG_REMODEL_REASON_MAT")
                                         : remodelInfo_->changeOf(recipe));
    submitButton_->object()->setActive(recipe >= 0); // until a target is chosen it would say nothing
    if (recipe < 0) return;
    const int down = remodelInfo_->diffPhase(recipe);
    submitButton_->setLabel(Configs::getMessageStr(down > 0   ? "P_LAB_MSG_REMODELWIN_SUBMIT_DOWN"
                                                   : down < 0 ? "P_LAB_MSG_REMODELWIN_SUBMIT_UP"
                                                              : "P_LAB_MSG_REMODELWIN_SUBMIT_ARRANGE"));
}

// --- the change

// What the answer tells is in place also where nobody waits any more.
static ArmaPtr replace(const UserData::Arma& old, const WebApi::Decoder::Api::Armament::Remodel& remodelled) {
    const auto answer = remodelled.Result();
    const auto status = UserStatus::Instance();
    // The old piece is removed by its unique id before the new one is added. The result is looked
    // up in the list again, so the caller gets the piece that the list holds.
    const auto swap = [&](auto& list, auto made) -> ArmaPtr {
        list.remove(old.UniqueId());
        list.add(made);
        status->updateUserParams(answer.Inventory(), {}, {});
        return list.getUnique(made->UniqueId(), true);
    };
    if (dynamic_cast<const UserData::Wep*>(&old))
        return swap(status->weaponList, std::make_shared<UserData::Wep>(answer.After().Weapon()));
    return swap(status->equipmentList, std::make_shared<UserData::Equip>(answer.After().Equipment()));
}

void Body::submit() {
    const int recipe = remodelInfo_->SelectRecipe();
    if (isSubmitted_ || recipe < 0) return;
    const Gear::Category slot = CatalogTableAccessor::categoryOf(arma_->Id());
    const bool isWeapon = Gear::isWeapon(slot);
    if (!isWeapon && !Gear::isEquip(slot)) return Diagnostics::Error::stop("ベースがおかしいです");
    const Gear::InUse inUse;
    // Looked up before the request, while the old piece still has its place in the lists;
    // afterwards its number is gone. finish() needs the wearer to see whether the new piece is
    // still worn.
    const auto& wearers = inUse.wearersOf(slot, arma_->UniqueId());
    const auto wearer = wearers.empty() ? nullptr : wearers.front();

    // From here on a second press, the close button and the back button have no effect.
    isSubmitted_ = true;
    const auto connecting = Common::showLoading(Common::LoadingEffect::Type::Connecting);
    // Parts the work in two. The handler of the answer uses only its own copies and updates the
    // user's lists in any case, while the step that needs this window hangs on running_.
    const engine::Subject<ArmaPtr> changed;
    running_ = changed.stream().subscribe([=, this](const ArmaPtr& piece) { made(piece, wearer); });
    // Exactly one of the two numbers is set and the other is 0: weapon 7 is sent as 7 and 0,
    // equipment 7 as 0 and 7.
    WebApi::Caller::api_armament_remodel({{"base_weapon_number", isWeapon ? arma_->UniqueId() : int64_t(0)},
                                          {"base_equipment_number", isWeapon ? int64_t(0) : arma_->UniqueId()},
                                          {"recipe_id", recipes_[size_t(recipe)].id}},
                                         [=, old = arma_](const WebApi::Decoder::Api::Armament::Remodel& answer) {
                                             connecting->end();
                                             changed.next(replace(*old, answer));
                                         });
}

void Body::made(const ArmaPtr& piece, const std::shared_ptr<UserData::Chara>& wearer) {
    ::Sound::Player::playSE(CatalogTableAccessor::rarityOf(piece->Id()) >= 3 ? "p_get_equipment_rarity"
                                                                             : "p_get_equipment");
    // Placed beside the window under the same parent, not inside it, so finish() has to destroy it
    // separately.
    effect_ = engine::instantiate(effectRemodelTemplate_.get(), place_.get());
    effect_->object()->setActive(true);
    // Takes the place of the subscription that led here. take(1) lets finish() run once, even if
    // the effect should report more often.
    running_ = effect_->create(texMngr_, piece, arma_).take(1).subscribe([=, this](const Effect::Data&) {
        finish(piece, wearer);
    });
}

void Body::finish(const ArmaPtr& piece, const std::shared_ptr<UserData::Chara>& wearer) {
    if (effect_) engine::destroy(effect_->object());
    close(nullptr, false);
    // Asks what the wearer has in this slot now. Nothing, or a piece with the unique id 0, means
    // that the slot is empty and the remodelled piece was taken off, which the result window then
    // mentions.
    const ArmaPtr worn = wearer ? Gear::pieceIn(*wearer, CatalogTableAccessor::categoryOf(piece->Id())) : nullptr;
    const bool isTakenOff = wearer && (!worn || worn->UniqueId() == 0);
    const auto skills = piece->LvData().PsvSkills();
    Common::LvUpUpgWindow::LvUpResultWin::create(texMngr_, place_.get(),
                                                 {.data = piece,
                                                  .srcQual = arma_->LvData().Quality(),
                                                  .srcPsvSkills = {skills.begin(), skills.end()},
                                                  .title = "P_LAB_MSG_REMODEL_DONE",
                                                  .cautionStr = isTakenOff ? "P_LAB_MSG_REMODEL_DETACHED" : ""});
    // Called through a local copy, which lives on even if the callback leads to the end of this
    // body. An empty callback is skipped.
    if (const auto told = onSubmit_) told(piece);
}

}
