/*
 * Shows the places of a room as rows: a member, a member whose data is still on its way, or an
 * invitation. The ElemInfo factories make a snapshot for each kind, ScrollHolder keeps the
 * snapshots in slot order, and Elem draws the one it is given. What stays fixed for a member is
 * drawn in reset, while her status, weakness marks and long presses are followed frame by frame in
 * update. Elem reaches the outside through its parent list, whose callbacks come from setup, so
 * setup has to run before the rows take input.
 */
#include "screens/room/RoomPlayerList.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "battle/sync/SyncStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/quest/briefing/Supporter.h"
#include "screens/room/BattleRoomController.h"
#include "screens/room/ConnectionStatus.h"
#include "sound/Player.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::BattleRoom::PlayerList {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using namespace Common::PageLayout::BaseHolders;

// --- a place

std::shared_ptr<ElemInfo> ElemInfo::user(int index, const std::string& id, int slotId, const UserData::User& user,
                                         std::shared_ptr<UserData::Unit> unit) {
    // Begins as a connecting row to get number and slot, then changes the type. The unit may be
    // null, so whoever reads it has to test it.
    auto info = connect(index, slotId);
    info->type = Type::User;
    info->id = id;
    info->userId = user.UserId();
    // Decided by user id, not by slot. It gives the row its change button and belt, and keeps taps
    // on the row from being passed on.
    info->isSelf = user.UserId() == UserStatus::Instance()->userData.UserId();
    info->playerName = user.Name().value_or("");
    info->unit = std::move(unit);
    info->playerLv = user.Level();
    info->playerMultiLv = user.MultiLevel();
    info->titleId = user.Title();
    return info;
}

// The index is the number people read, the slot is the place on the network. With members in slots
// 1 and 3, the second has index 2 and slotId 3.
std::shared_ptr<ElemInfo> ElemInfo::connect(int index, int slotId) {
    auto info = std::make_shared<ElemInfo>();
    info->type = Type::Connect;
    info->index = index;
    info->slotId = slotId;
    return info;
}

// Sets nothing, so the defaults of ElemInfo must describe an invitation. Its default slotId also
// decides where push puts the row.
std::shared_ptr<ElemInfo> ElemInfo::invite() { return std::make_shared<ElemInfo>(); }

// --- how it looks

void Elem::Marker::fields(engine::Fields& f) {
    f("status", status);
    f("object", object);
}

void Elem::Part::fields(engine::Fields& f) {
    f("icon", icon);
    f("add", add);
    f("detailBtnPIC", detailBtnPIC);
}

void Elem::fields(engine::Fields& f) {
    // The base class has fields of its own, which would be left out without this call.
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("userBase_", userBase_);
    f("inviteBase_", inviteBase_);
    f("connectBase_", connectBase_);
    f("memberNumber_", memberNumber_);
    f("playerName_", playerName_);
    f("playerLv_", playerLv_);
    f("playerRank_", playerRank_);
    f("spSkillName_", spSkillName_);
    f("changeBtn_", changeBtn_);
    f("titleIcon_", titleIcon_);
    f("spSkillIcon_", spSkillIcon_);
    f("chara_", chara_);
    f("shotGear_", shotGear_);
    f("closGear_", closGear_);
    f("topsGear_", topsGear_);
    f("btmsGear_", btmsGear_);
    f("hostMark_", hostMark_);
    f("selfBelt_", selfBelt_);
    f("lobbyStatus_", lobbyStatus_);
    f("chatStatus_", chatStatus_);
    f("connection_", connection_);
}

void Elem::firstInitialize(SlidableDirectionType slidableDirection, TexClusterForImage::ManagerRoot* texMngr) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    titleIcon_->setup(texMngr);
    spSkillIcon_->setup(texMngr);
    for (const Part* part : {&chara_, &shotGear_, &closGear_, &topsGear_, &btmsGear_}) part->icon->setup(texMngr);
    // Added here and not in reset, because reset runs again for another entry and would add a
    // second handler, so that one click would count twice. The list is looked up at the click,
    // when its tap state matters.
    changeBtn_->onClick.add([this] {
        auto* list = static_cast<ScrollHolder*>(Parent());
        if (list && list->IsTapEnabled()) list->Act().onChangeChara();
    });
}

// Fills the row for its new entry. Just one of the three bases is visible, and the rest is drawn
// for a member alone, since the other kinds carry no user data.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& entry) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const ElemInfo& info = *Info();
    userBase_->setActive(info.type == ElemInfo::Type::User);
    inviteBase_->setActive(info.type == ElemInfo::Type::Invite);
    connectBase_->setActive(info.type == ElemInfo::Type::Connect);
    if (info.type != ElemInfo::Type::User) return;
    memberNumber_->setText(std::to_string(info.index));
    changeBtn_->object()->setActive(info.isSelf);
    selfBelt_->setActive(info.isSelf);
    hostMark_->setActive(info.slotId == BattleRoomController::ROOM_CREATE_CLIENT_ID);
    connection_->setup(info.slotId);
    playerName_->setText(info.playerName);
    const auto level = [](const char* key, int level) { return base::format(Configs::getMessageStr(key), level); };
    playerLv_->setText(level("P_QUESTTOP_MSG_MULTI_ROOM_PLAYERLV", info.playerLv));
    playerRank_->setText(level("P_QUESTTOP_MSG_MULTI_ROOM_PLAYERMULTILV", info.playerMultiLv));
    const std::string title =
        info.titleId == base::Hash() ? "" : Singleton<Title_BaseTableAccessor>::Instance()->getImage(info.titleId);
    // The icon is hidden when there is no image, or the title of the row's former member would
    // remain.
    titleIcon_->object()->setActive(!title.empty());
    if (!title.empty()) titleIcon_->load(title, title);
    // Clears the former member's markers until the next update reads this one's status.
    showStatus(0, 0);
    showUnit();
}

// Whoever was shown here before had others.
void Elem::showUnit() {
    const auto chara = Info()->unit ? Info()->unit->Character() : nullptr;
    // Everything is emptied before the test for a character, so a member without one shows blanks
    // and not somebody else's gear.
    for (const Part* part : {&chara_, &shotGear_, &closGear_, &topsGear_, &btmsGear_}) part->icon->release();
    spSkillName_->setText("");
    spSkillIcon_->forceRelease();
    if (!chara) return;
    chara_.icon->load(*chara);
    // The character's picture was loaded from the character itself. Just the four gear parts go
    // through pieceOf, and an empty place keeps its released icon.
    for (const Part* part : {&shotGear_, &closGear_, &topsGear_, &btmsGear_})
        if (const auto piece = pieceOf(*part)) part->icon->load(piece.get());
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    if (chara->SpSklId() == base::Hash()) return;
    const std::string icon = skills->getIcon(chara->SpSklId());
    if (!icon.empty()) spSkillIcon_->load(icon, icon);
    spSkillName_->setText(Configs::getMessageStr(skills->getName(chara->SpSklId())));
}

// Compares addresses, so the part must be this element's own field: a copy would match nothing and
// give null. The character's part gives null too, as it holds no piece of gear.
std::shared_ptr<UserData::Arma> Elem::pieceOf(const Part& part) const {
    const auto chara = Info()->unit ? Info()->unit->Character() : nullptr;
    if (!chara) return nullptr;
    if (&part == &shotGear_) return chara->WepLong();
    if (&part == &closGear_) return chara->WepShort();
    if (&part == &topsGear_) return chara->ArmEquip();
    if (&part == &btmsGear_) return chara->LegEquip();
    return nullptr;
}

// --- what she does

void Elem::showStatus(int mainStatus, int chatStatus) {
    for (const Marker& marker : lobbyStatus_) marker.object->setActive(marker.status == mainStatus);
    // Chat markers give way to the lobby status. With main status 0 and chat status 2 the chat
    // marker for 2 shows; with main status 3 it is hidden, whatever the chat says.
    for (const Marker& marker : chatStatus_) marker.object->setActive(mainStatus == 0 && marker.status == chatStatus);
}

void Elem::followStatus() {
    const Synchronizer2* players = Synchronizer2::Instance();
    if (!players || Info()->type != ElemInfo::Type::User) return;
    // A battle in progress outranks the status the member last sent, and hides her chat marker as
    // well. Members are looked up by their room id, not by user id.
    if (players->isPlayingBattle(Info()->id))
        return showStatus(int(BattleRoomController::SyncStatus::BattlePlaying), 0);
    const auto* status = players->getMainStatus(Info()->id);
    // A member who hasn't sent a status counts as 0 for both.
    showStatus(status ? status->mainStatus : 0, status ? status->chatStatus : 0);
}

void Elem::markWeakAttr() {
    // An empty place never fits. The attribute is read from the list on each call, so a new target
    // shows on the rows without a reset.
    const auto fits = [&](const Part& part) {
        const auto piece = pieceOf(part);
        return piece && QuestTop::SubPages::StoryBriefing::hasAttr(piece->Id(),
                                                                   static_cast<ScrollHolder*>(Parent())->tgtWeakAttr);
    };
    const bool isNear = fits(closGear_), isFar = fits(shotGear_);
    const auto mark = [](const Part& part, bool isMarked) {
        if (part.add) part.add->setActive(isMarked);
    };
    mark(closGear_, isNear);
    mark(shotGear_, isFar);
    // The character is marked when either weapon fits: with just the close one fitting, that
    // weapon and the character light up and the far one doesn't.
    mark(chara_, isNear || isFar);
}

// The first part that is held long enough opens its details, once.
void Elem::followFingers() {
    auto* list = static_cast<ScrollHolder*>(Parent());
    // Who presses a part of the row doesn't press the row.
    const bool isPressed =
        std::ranges::any_of(std::initializer_list<Part*>{&chara_, &closGear_, &shotGear_, &topsGear_, &btmsGear_},
                            [](const Part* part) { return part->detailBtnPIC->IsPointerInside(); });
    if (IsHolded() && isPressed) list->haltControl();
    for (Part* part : {&chara_, &closGear_, &shotGear_, &topsGear_, &btmsGear_}) {
        // Updated whether or not a finger is inside, so that the input also learns when the finger
        // has gone.
        part->input.update(part->detailBtnPIC->IsPointerInside());
        const auto& drag = part->input.LastDraggedParam;
        if (!part->input.IsLastDragged || !drag.isCompHoldFirst || !part->detailBtnPIC->IsPointerInside()) continue;
        // Without the reset the same hold would still be there in the next frame and open the
        // details again.
        part->input.reset();
        ::Sound::Player::playSE("button_positive");
        // Returning ends the loop, so one frame opens one window even if two parts qualify. The
        // order of the list above decides which.
        if (part == &chara_) return list->Act().onDetailChara(Info());
        if (const auto piece = pieceOf(*part)) return list->Act().onDetailArma(piece);
    }
}

void Elem::update(float dt) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    // An element may have no entry or no list at the moment, and everything below reads both.
    if (!Info() || !Parent()) return;
    followStatus();
    const bool isUser = Info()->type == ElemInfo::Type::User;
    const bool isInput = isUser && static_cast<ScrollHolder*>(Parent())->IsTapEnabled();
    // Stops the row itself for the player's own entry, for rows that aren't members and while taps
    // are disabled.
    if (!isInput || Info()->isSelf) halt(); // it doesn't give way to a finger
    if (!isUser || !Info()->unit) return;
    markWeakAttr();
    // The weakness marks above stay current even while taps are disabled; just the long presses
    // depend on input.
    if (isInput) followFingers();
}

// --- the list

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, Actions actions) {
    // Moved before setupCore, which must read onTapped from actions_: the parameter has been
    // emptied by then.
    actions_ = std::move(actions);
    canTapAction_ = true;
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .maxLineCount = 1,
               .minLineCount = 1,
               .slidableDirection = SlidableDirectionType::BothUpDown,
               .onShortTapped = actions_.onTapped});
}

// Inserts after the last row whose slot isn't greater, so the order of the calls doesn't matter.
// With slots 1, 2 and 4 present, 3 goes behind 2, and an equal slot goes behind its twin. When the
// first row is already greater, or there is none, before stays null. The loop stops at the first
// greater slot and so relies on the list being sorted.
void ScrollHolder::push(const Info& info) {
    InnerElemData* before = nullptr;
    for (auto* each = firstElemData(); each && infoOf(each)->slotId <= info->slotId; each = each->NextElem())
        before = each;
    pushAfter(before, info);
}

void ScrollHolder::onTapped(const InputSystem::FingerInput::TappedParam& param, InnerElemData* elem) {
    // A tap on the player's own row is dropped. One that hit no element is still passed to the
    // base class, hence the null test before infoOf.
    if (canTapAction_ && !(elem && infoOf(elem)->isSelf)) ScrollHolderSingle::onTapped(param, elem);
}

}
