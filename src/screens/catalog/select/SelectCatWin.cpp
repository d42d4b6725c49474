/*
 * Runs a full window in which the user picks a character, a weapon, a piece of equipment or a
 * memoca from a sorted and filtered list, with the current one and the chosen one shown in two
 * views. After setup has prepared the parts, setCatHolder builds the entries; it must run before
 * showViews and showTotalCost, which read the calRes_ it renews. lastSelInfo_ is the marked entry,
 * firstSelInfo_ the current one, and isSelected_ tells whether the user has tapped an entry. A tap
 * only changes what is displayed; decide hands the choice over and closes the window.
 */
#include "screens/catalog/select/SelectCatWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/Outfits.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/catalog/select/InfoView.h"
#include "screens/catalog/select/SelectHolder.h"
#include "screens/laboratory/MemocaWindows.h"
#include "screens/laboratory/RemodelWin.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Advantage_CharaTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/Attributes.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::SelectCatWin {

COMPONENT(Body)

using base::Hash;
using FullscreenWindow::RootFrame;
using Holder::ElemInfo;
using Sub::UI::SimpleWindow::SimpleDialog;

// What differs from list to list.
struct Kind {
    // title is a message key, scene picks the filter and sort settings, and saved is the name
    // given to the saved data.
    const char *title, *scene, *saved;
};
// The numeric value of type picks the row, so the rows have to stay in the order of ListType, and
// a new type needs its row at the matching place.
static const Kind& kindOf(Body::ListType type) {
    static constexpr Kind kinds[] = {{"SYSTEM_MSG_SELWIN_TITLE_ACTRESS", "SORT_SELECT_CHARA", "SelectChara"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_SHORT_WEAPON", "SORT_SELECT_SWEAPON", "SelectSWeapon"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_LONG_WEAPON", "SORT_SELECT_LWEAPON", "SelectLWeapon"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_ARM_ARMAMENT", "SORT_SELECT_EQUIPA", "SelectEquipA"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_LEG_ARMAMENT", "SORT_SELECT_EQUIPL", "SelectEquipL"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_COSTUME", "SORT_SELECT_COSTUME", "SelectCostume"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_ACCESSORY", "SORT_SELECT_ACCESSORY", "SelectAccessory"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_ACCESSORY", "SORT_SELECT_ACCESSORY", "SelectAccessory"},
                                     {"SYSTEM_MSG_SELWIN_TITLE_MEMOCA", "SORT_SELECT_MEMOCA", "SelectMemoca"}};
    return kinds[size_t(type)];
}

// --- whose place it is

void Body::Header::fields(engine::Fields& f) {
    f("name_", name_);
    f("rareBase_", rareBase_);
    f("rare_", rare_, 5);
    f("icon_", icon_, 3);
    f("costObject_", costObject_);
    f("totalCost_", totalCost_);
    f("limitCost_", limitCost_);
    f("strongPoint_", strongPoint_);
    f("strongWeapon_", strongWeapon_);
    f("strongAttr_", strongAttr_);
}

// At most one icon is lit; an index that matches none hides them all.
void Body::Header::setupIcon(int index) {
    for (size_t i = 0; i < icon_.size(); i++) icon_[i]->setActive(int(i) == index);
}

// Without a line the stars go dark but name_ keeps its text, which lets setupForChar write a team
// name before it calls this. A rarity of 3 lights the indexes 0 to 2.
void Body::Header::showRarity(Hash id) {
    const auto* line = id == Hash() ? nullptr : CatalogTableAccessor::lineOf(id);
    rareBase_->setActive(line);
    for (size_t i = 0; i < rare_.size(); i++) rare_[i]->setActive(line && i < line->rarity);
    if (line) name_->setText(Configs::getMessageStr(line->getName()));
}

// partyId counts from 0 and is shown from 1, so 0 reads as team 1. A negative one means that there
// is no team, and the name stays empty.
void Body::Header::setupForChar(int partyId) {
    setupIcon(partyId < 0 ? ICON_NONE : ICON_ARMAMENT);
    name_->setText(partyId < 0 ? ""
                               : base::format(Configs::getMessageStr("SYSTEM_MSG_SELWIN_SUBTITLE_TEAM"), partyId + 1));
    showRarity({});
    costObject_->setActive(false);
    strongPoint_->setActive(false);
}

void Body::Header::setupForArm(Hash cbId, ListType type) {
    // Without a character the header keeps the neutral state that setup gave it.
    if (cbId == Hash()) return;
    setupIcon(ICON_ACTRESS);
    showRarity(cbId);
    // Measured only now, because showRarity has just put the name in.
    const int length = int(base::toUtf16(name_->engine::Text::text()).size());
    // Up to 10 units the name keeps its full size. Then 11 gives t = 1 and a scale of 0.75, 14
    // gives t = 0 and 0.615, and longer names go on down the same line, 17 to 0.48.
    const float t = float(14 - length) / 3, scale = length > 10 ? t * 0.75f + (1 - t) * 0.615f : 1;
    name_->transform()->setLocalScale({scale, scale, 1});
    costObject_->setActive(true);
    const bool isWeapon = type == ListType::WeaponS || type == ListType::WeaponL;
    strongPoint_->setActive(isWeapon);
    // The rest is about the preferred weapon and attribute, whose marks are shown only in weapon
    // lists.
    if (!isWeapon) return;
    const auto table = Singleton<Chara_BaseTableAccessor>::Instance();
    const int weapon = type == ListType::WeaponL ? table->getGoodLWeapon(cbId) : table->getGoodSWeapon(cbId);
    strongWeapon_->object()->setActive(weapon != 0);
    // Weapon types count from 1 and icons from 0, so type 1 takes icon 0. Type 0 means no
    // preference and has no icon.
    if (weapon) type == ListType::WeaponL ? strongWeapon_->setLIcon(weapon - 1) : strongWeapon_->setSIcon(weapon - 1);
    const int attribute = table->getGoodAttr(cbId);
    strongAttr_->setIdx(attribute ? attribute - 4 : -1);
    if (!attribute) Diagnostics::Error::stop("得意属性が無い？");
}

void Body::Header::setupForMemoca(Hash armId) {
    if (armId == Hash()) return;
    setupIcon(ICON_ARMAMENT);
    // The name and the stars are those of the piece that holds the card, not of the card.
    showRarity(armId);
    costObject_->setActive(false);
    strongPoint_->setActive(false);
}

// --- opening

void Body::fields(engine::Fields& f) {
    f("header_", header_);
    f("srcIView_", srcIView_);
    f("dstIView_", dstIView_);
    f("decideButton_", decideButton_);
    f("sortButton_", sortButton_);
    f("sortType_", sortType_);
    f("sortAscDsc_", sortAscDsc_);
    f("fesAdvButton_", fesAdvButton_);
    f("warnDiffGear_", warnDiffGear_);
    f("invReasonLbl_", invReasonLbl_);
    f("holder_", holder_);
    f("noItems_", noItems_);
    f("okColor_", okColor_);
    f("errorColor_", errorColor_);
}

// The lambdas keep copies of options and texMngr, so they do not depend on the parameters after
// show has returned.
RootFrame* Body::show(TexManager* texMngr, Options options) {
    return showCore(
        "SelectFullWindow", Configs::getMessageStr(kindOf(options.lType).title), {},
        [=](Body* body, const engine::Unit&) { body->setup(texMngr, options); },
        [onClose = options.onClose](Body*) {
            if (onClose) onClose();
        },
        true);
}

void Body::setup(TexManager* texMngr, const Options& options) {
    texMngr_ = texMngr;
    options_ = options;
    lType_ = options.lType;
    // options.data is one object whose meaning depends on the list: the current character, the
    // wearer, or the piece whose memoca is changed. The cast that does not fit gives null.
    charaData_ = std::dynamic_pointer_cast<UserData::Chara>(options.data);
    armData_ = std::dynamic_pointer_cast<UserData::Arma>(options.data);
    // A neutral state comes first, so a type that is turned away below leaves a window in which
    // nothing can be decided. With no entry marked yet, showWarning hides its label.
    header_.setupIcon(Header::ICON_OTHER);
    header_.costObject_->setActive(false);
    showWarning();
    warnDiffGear_->object()->setActive(false);
    noItems_->object()->setActive(false);
    decideButton_->setInteractable(false);
    // The frame's button makes room for the one that decides.
    if (engine::Object* close = Parent() ? Parent()->object()->findDeep("Close") : nullptr) {
        engine::RectTransform& place = *close->rect();
        place.setAnchoredPosition({-decideButton_->rectTransform()->anchoredPosition().x, place.anchoredPosition().y});
    }
    fesAdvButton_->object()->setActive(false);
    Holder::FestaAdvLine::modeVisible_g = false;
    // Depends on the order of ListType: of the types after EquipL, only Memoca has a list here.
    if (lType_ > ListType::EquipL && lType_ != ListType::Memoca)
        return Diagnostics::Error::warn("一覧表示するタイプが未指定");

    // What was hidden the last time is seen again; the order stays.
    const auto saved = saveData();
    if (saved->filterSetting) saved->filterSetting->resetSelection();
    // saveData builds a new object on each call, so the cleared filter has to be saved for the
    // later calls to find it.
    saved->save();

    const bool isChara = lType_ == ListType::Character, isMemoca = lType_ == ListType::Memoca;
    // These four read calRes_, charaData_ and lastSelInfo_ when they are clicked, not now, so they
    // follow later taps and rebuilds of the list.
    const auto raiseNow = [this] {
        raise(isArmamentMode() ? std::shared_ptr<UserData::BaseWithLvData>(calRes_.srcAS) : charaData_);
    };
    const auto raiseChosen = [this] {
        if (lastSelInfo_ && lastSelInfo_->data) raise(lastSelInfo_->data);
    };
    const auto remodelNow = [this] { remodel(calRes_.srcAS); };
    const auto remodelChosen = [this] {
        if (lastSelInfo_) remodel(std::dynamic_pointer_cast<UserData::Arma>(lastSelInfo_->data));
    };
    const std::function<void()> none;
    // Memoca lists get no callbacks at all, and character lists none for remodelling.
    srcIView_->setup(texMngr, isMemoca ? none : raiseNow, isArmamentMode() ? remodelNow : none);
    dstIView_->setup(texMngr, isMemoca ? none : raiseChosen, isArmamentMode() ? remodelChosen : none);

    if (isChara) header_.setupForChar(options.idx);
    if (isArmamentMode()) header_.setupForArm(charaData_ ? charaData_->Id() : Hash(), lType_);
    if (isMemoca) header_.setupForMemoca(armData_ ? armData_->Id() : Hash());

    holder_->setup(texMngr, [this](const auto& info) { onTapped(std::static_pointer_cast<ElemInfo>(info)); }, isChara);
    // The list comes first, because the views and the cost use the calRes_ it works out. It also
    // marks the current entry, but isSelected_ is still false, so the second view starts out
    // empty.
    setCatHolder();
    holder_->resetViewPos(0);
    showViews();
    showTotalCost();

    const bool hasMemocas = UserStatus::Instance()->memocaList.TotalAmout() > 0;
    if (isMemoca && !hasMemocas) {
        noItems_->object()->setActive(true);
        noItems_->setText(Configs::getMessageStr("P_LAB_MSG_NO_MEMOCA"));
    }
    // Without a single memoca there is nothing to sort, so the button is off.
    sortButton_->setInteractable(!isMemoca || hasMemocas);
    sortButton_->onClick.add([this] { openSort(); });
    decideButton_->onClick.add([this] { decide(); });
    showSortLabel();

    // The switch appears only in character lists, while the user's festa data asks for it and the
    // advantage table has rows.
    const bool hasFesta = isChara && UserStatus::Instance()->festa.needShowAdvCharaNow() &&
                          !Singleton<Advantage_CharaTableAccessor>::Instance()->map.empty();
    fesAdvButton_->object()->setActive(hasFesta);
    // The button starts in the off state, in step with modeVisible_g, which was cleared above.
    fesAdvButton_->setup(false, [](bool isOn) { Holder::FestaAdvLine::modeVisible_g = isOn; });
}

// --- order and filter

std::unique_ptr<SortFilterWin::SaveData> Body::saveData() const {
    // filterSetting may be null and is tested by the callers; sortSetting is used without a test.
    const Kind& kind = kindOf(lType_);
    return std::make_unique<SortFilterWin::SaveData>(kind.saved, sortList_.createFilterSetting(kind.scene),
                                                     sortList_.createSortSetting(kind.scene));
}

void Body::showSortLabel() {
    const auto saved = saveData();
    sortType_->setText(Configs::getMessageStr(sortList_.getOrderLabel(saved->sortSetting->currentOrder)));
    sortAscDsc_->setText(saved->sortSetting->directionLabel());
}

void Body::openSort() {
    // setCatHolder keeps the scroll position, so a new order needs the explicit jump back to the
    // top. whileAlive ties the callback to this window, since it captures this.
    const auto sorted = engine::whileAlive(*this, [this] {
        setCatHolder();
        holder_->resetViewPos(0);
        showSortLabel();
    });
    SortFilterWin::Body::create(RootFrame::FrameRoot(), texMngr_, *saveData(), sorted);
}

// --- the list

CatalogTableAccessor::Category Body::slot() const {
    using Category = CatalogTableAccessor::Category;
    // Asked only for armament lists, so whatever is not one of the first three is EquipL.
    switch (lType_) {
    case ListType::WeaponS: return Category::WeaponS;
    case ListType::WeaponL: return Category::WeaponL;
    case ListType::EquipA: return Category::EquipA;
    default: return Category::EquipL;
    }
}

// Makes new entries from the user's data, neither sorted nor filtered. For armaments it also
// renews calRes_, so a call changes more than its result.
std::vector<Body::Info> Body::makeEntries() {
    const auto status = UserStatus::Instance();
    const Gear::InUse inUse;
    std::vector<Info> entries;
    if (lType_ == ListType::Character) {
        // Without getStatus each character counts as valid.
        for (const auto& [id, chara] : status->characterList)
            entries.push_back(ElemInfo::createForChara(
                chara, options_.getStatus ? options_.getStatus(*chara) : CatStatus::Valid::inst_g, inUse));
    } else if (isArmamentMode()) {
        // The result holds the pieces for the slot, each with its status, and in srcAS the one
        // worn now.
        if (charaData_) calRes_ = CalcArmaList::calcArma(*charaData_, slot());
        for (const auto& [piece, mayWear] : calRes_.list)
            entries.push_back(ElemInfo::createForArma(piece, mayWear, inUse));
    } else {
        // The card that already sits in slot options_.idx gets a status of its own. Without a
        // piece there is no such card, and now stays empty.
        const Hash now = armData_ ? armData_->getMemoca(options_.idx) : Hash();
        for (const auto& card : status->memocaList)
            entries.push_back(ElemInfo::createForMemoca(
                card.id, card.amount, card.id == now ? CatStatus::SameMemocaInSlot::inst_g : CatStatus::Valid::inst_g));
    }
    return entries;
}

// Rebuilds the list from the present data and keeps the choice. The entries are new objects each
// time, so firstSelInfo_ and lastSelInfo_ are moved over to the new ones; decide compares them as
// pointers and would otherwise see a change where there is none.
void Body::setCatHolder() {
    const auto saved = saveData();
    // Has to be read before removeAll. An empty holder has no position worth keeping.
    const float viewPos = holder_->ElemNum() ? holder_->ViewPos() : 0;
    std::vector<Info> entries = makeEntries();

    // Pieces of the same number are default ones, which differ by their series.
    const auto isSame = [this](const ElemInfo& a, const UserData::BaseWithLvData* b) {
        // Outside armament lists the same object or the same id is enough. The test of b keeps a
        // null one from being read.
        if (!isArmamentMode()) return a.data.get() == b || (b && a.id == b->Id());
        const auto *mine = dynamic_cast<const UserData::Arma*>(a.data.get()),
                   *other = dynamic_cast<const UserData::Arma*>(b);
        // Two pieces with the number 57 are the same even if their ids differ; two with the number
        // 0 are the same only if their ids agree.
        return mine && other && mine->UniqueId() == other->UniqueId() &&
               (mine->UniqueId() != 0 || mine->Id() == other->Id());
    };
    // Taken after makeEntries, which has just renewed calRes_.
    const UserData::BaseWithLvData* now =
        isArmamentMode() ? static_cast<UserData::BaseWithLvData*>(calRes_.srcAS.get()) : charaData_.get();
    const Hash card = armData_ && lType_ == ListType::Memoca ? armData_->getMemoca(options_.idx) : Hash();
    // Set aside because the loop overwrites lastSelInfo_, while each entry has to be compared with
    // the old choice.
    const Info chosen = lastSelInfo_;
    // The detach row is the one with the empty id, and it counts only after a tap.
    const bool isNobody = isSelected_ && chosen && chosen->id == Hash();
    std::vector<std::shared_ptr<CatalogHolder::ElemInfo>> shown;
    for (const Info& entry : entries) {
        const bool isCard = lType_ == ListType::Memoca;
        if (isCard ? entry->id == card : now && isSame(*entry, now)) firstSelInfo_ = entry;
        // With the detach row chosen, no entry is marked. With nothing chosen yet, the current one
        // is, which works because firstSelInfo_ was set just before. Otherwise it is the entry
        // that stands for the same thing as the old choice.
        const bool isChosen = isNobody  ? false
                              : !chosen ? firstSelInfo_ == entry
                              : isCard  ? entry->id == chosen->id
                                        : isSame(*entry, chosen->data.get());
        if (isChosen) {
            entry->isSelected = true;
            lastSelInfo_ = entry;
        }
        // The filter comes after the marking, so a choice that is filtered out stays chosen
        // although it is not listed.
        if (!saved->filterSetting || saved->filterSetting->filterCore(*entry)) shown.push_back(entry);
    }
    sortList_.sort(shown, *saved->sortSetting);
    holder_->removeAll();
    holder_->pushAll(shown, saved->sortSetting->currentIsAsc,
                     sortList_.getSortFldFunc(saved->sortSetting->currentOrder));
    // The detach row is added after filtering and sorting, so neither is applied to it.
    if (lType_ == ListType::Character && options_.canDetach) {
        const Info nobody = ElemInfo::createForDetach();
        nobody->isSelected = isNobody;
        if (isNobody) lastSelInfo_ = nobody;
        holder_->push(nobody);
    }
    // Goes back to the former position; setup and openSort move to the top themselves afterwards.
    holder_->resetViewPos(viewPos);
}

void Body::onTapped(const Info& info) {
    ::Sound::Player::playSE("button_positive");
    isSelected_ = true;
    // The old entry is cleared before the new one is marked, so tapping the same entry twice
    // leaves it marked.
    if (lastSelInfo_) lastSelInfo_->isSelected = false;
    lastSelInfo_ = info;
    info->isSelected = true;
    // The three calls below read lastSelInfo_, and the first two isSelected_ as well, so both are
    // set by now.
    showViews();
    showTotalCost();
    showWarning();
    // Entries without an armament give null here and leave the series warning as it is.
    if (const auto* piece = dynamic_cast<const UserData::Arma*>(info->data.get())) warnOfSeries(*piece);
    // An entry that cannot be used may still be tapped and looked at, but not decided on.
    decideButton_->setInteractable(info->IsValidIcon());
}

// --- what is shown of it

void Body::showViews() {
    // Before the first tap lastSelInfo_ is already the current entry; without this test both views
    // would show the same thing.
    const Info chosen = isSelected_ ? lastSelInfo_ : nullptr;
    if (lType_ == ListType::Character) {
        // In character and armament lists the current one is shown without arrows, and the chosen
        // one is compared with it.
        srcIView_->reset(charaData_, nullptr);
        dstIView_->reset(chosen ? chosen->charaData : nullptr, charaData_);
    } else if (isArmamentMode()) {
        srcIView_->reset(calRes_.srcAS, nullptr, charaData_);
        dstIView_->reset(chosen ? std::dynamic_pointer_cast<UserData::Arma>(chosen->data) : nullptr, calRes_.srcAS,
                         charaData_);
    } else {
        srcIView_->reset(armData_ ? armData_->getMemoca(options_.idx) : Hash());
        dstIView_->reset(chosen ? chosen->id : Hash());
    }
}

// Shows the cost as it would be with the choice made. For a character that is the chosen one's own
// total and capacity. For a piece it is preCost plus the piece: 30 and 12 against a capacity of 40
// show 42 in errorColor_, while 40 of 40 is still in okColor_.
void Body::showTotalCost() {
    const UserData::Chara* owner = charaData_.get();
    int total = Gear::totalCostOf(owner);
    if (isSelected_ && lastSelInfo_) {
        if (lType_ == ListType::Character) {
            owner = lastSelInfo_->charaData.get();
            total = Gear::totalCostOf(owner);
        } else if (const auto* piece = dynamic_cast<UserData::Arma*>(lastSelInfo_->data.get())) {
            total = calRes_.preCost + Gear::costOf(piece);
        }
    }
    const int capacity = Gear::capacityOf(owner);
    header_.totalCost_->setValue(total);
    header_.limitCost_->setValue(capacity);
    header_.totalCost_->setColour(capacity < total ? errorColor_ : okColor_);
}

void Body::showWarning() {
    const std::string warning = lastSelInfo_ && lastSelInfo_->status ? lastSelInfo_->status->Warning() : "";
    invReasonLbl_->setText(warning);
    // The parent is switched and not the label alone, so what surrounds the text goes with it.
    invReasonLbl_->object()->parent()->setActive(!warning.empty());
}

void Body::warnOfSeries(const UserData::Arma& piece) {
    // With nothing worn in the slot there is no series to differ from, so the warning stays off.
    const bool isOther = calRes_.srcAS && calRes_.srcAS->Series() != piece.Series();
    warnDiffGear_->object()->setActive(isOther);
    if (!isOther) return;
    const bool isMirel = piece.Series() == Armament_SeriesTableAccessor::Series::Mirel;
    warnDiffGear_->setText(base::format(Configs::getMessageStr("SYSTEM_MSG_SELWIN_WARN_DIFF_FORMAT"),
                                        Configs::getMessageStr(isMirel ? "SYSTEM_MSG_SELWIN_WARN_DIFF_TO_MIRELGEAR"
                                                                       : "SYSTEM_MSG_SELWIN_WARN_DIFF_TO_OTHERGEAR")));
}

// --- levels

void Body::refreshArmaments() {
    // The list goes first: it renews calRes_ and moves lastSelInfo_ to a new entry, and the steps
    // below read both.
    setCatHolder();
    showViews();
    showTotalCost();
    if (!isSelected_) return;
    showWarning();
    // A tap sets isSelected_ and lastSelInfo_ together, so the entry exists here. Until then the
    // button stays off.
    decideButton_->setInteractable(lastSelInfo_->IsValidIcon());
}

void Body::raise(const std::shared_ptr<UserData::BaseWithLvData>& data) {
    // One of the views may be empty, and its button then has nothing to raise.
    if (!data) return;
    LvUpUpgWindow::LvUpWin::create(
        texMngr_, data,
        {.onSubmit = engine::whileAlive(*this, [this] { refreshArmaments(); }), .parent = RootFrame::FrameRoot()});
}

void Body::remodel(const Gear::ArmaPtr& piece) {
    using Pages::Frame::Laboratory::SubPages::StrengthenRemodel::RemodelWin::Body;
    if (!piece) return;
    Body::create(texMngr_, RootFrame::FrameRoot(), piece,
                 engine::whileAlive(*this, [this, piece](const Gear::ArmaPtr& made) {
                     // The list finds the chosen piece by its number, which may be a new one.
                     if (Info& chosen = lastSelInfo_; chosen && chosen->data == piece)
                         chosen = ElemInfo::createForArma(made, chosen->status, Gear::InUse());
                     // setCatHolder finds the new piece by the entry made above and puts the
                     // list's own entry in its place, so the status carried over from the old one
                     // is only a stopgap.
                     refreshArmaments();
                 }));
}

// --- the choice

void Body::decide() {
    // Choosing what is already in place closes the window without a callback. Armaments and
    // memocas return early, because they may need another answer first and close the window
    // themselves afterwards.
    if (lastSelInfo_ && lastSelInfo_ != firstSelInfo_) {
        if (isArmamentMode()) return askForArmament();
        if (lType_ == ListType::Memoca) return fitMemoca();
        // For the detach row the id handed over is empty.
        if (options_.onSubmit) options_.onSubmit(lastSelInfo_->id);
    }
    if (Parent()) Parent()->close();
}

void Body::fitMemoca() {
    using Pages::Frame::ArmamentTop::SubPages::ArmamentList::MemocaWindow::DetailWin;
    const Hash card = lastSelInfo_->id;
    // What the callback needs is captured by value, because the answer comes from another window.
    // self tells whether this one still exists, and the toast is shown either way.
    const auto fitted = [self = engine::Ref<Body>(this), told = options_.onSubmit, card, name = lastSelInfo_->name] {
        if (told) told(card);
        if (self && self->Parent()) self->Parent()->close();
        Toast::Root::show(Toast::Mode::Normal,
                          base::format(Configs::getMessageStr("P_ARMATOP_MSG_CUSTOMKIT_EQUIP_TOAST"), name), false);
    };
    DetailWin::create(texMngr_, card, armData_, options_.idx, fitted, RootFrame::FrameRoot());
}

void Body::askForArmament() {
    const auto* using_ = dynamic_cast<const CatStatus::ArmaAlreadyUsing*>(lastSelInfo_->status.get());
    // A piece that nobody else wears needs no question and is put on at once, with no one to take
    // it from.
    if (!using_) return submitArmament({});
    // A copy for the handler below, so the answer does not depend on the entry and its status
    // still being there.
    const auto wearers = using_->usingChara;
    // The question names the first wearer only, though the piece is taken from all of them; there
    // has to be at least one.
    const std::string name =
        Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(wearers.front()->ActressId()));
    SimpleDialog::onYes(*this,
                        {.text = base::format(Configs::getMessageStr("SYSTEM_MSG_SELWIN_CT_AAU"), name),
                         .parent = RootFrame::FrameRoot(),
                         .isOkCancel = true},
                        [this, wearers] { submitArmament(wearers); });
}

// charaData_ and lastSelInfo_ must be set; dupChara may be empty.
void Body::submitArmament(const CatStatus::ArmaAlreadyUsing::Charas& dupChara) {
    const auto piece = std::dynamic_pointer_cast<UserData::Arma>(lastSelInfo_->data);
    UserData::Chara& chara = *charaData_;
    // The other wearers give up the slot first, so the piece is not worn twice when chara gets it.
    // The change is sent only after both steps.
    for (const auto& other : dupChara) Gear::Outfits::takeOff(*other, slot(), false);
    Gear::Outfits(chara).put(chara, slot(), piece);
    Gear::sendModified(chara);
    // onSubmit runs the caller's code, which may end this window. self is therefore made before
    // the call and tested before Parent() is reached.
    const engine::Ref<Body> self(this);
    if (options_.onSubmit) options_.onSubmit(lastSelInfo_->id);
    if (self && Parent()) Parent()->close();
}

}
