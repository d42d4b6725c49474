/*
 * Keeps what the server last told of other players and shows it in rows of a scrolling list. A
 * decoded user goes through ElemInfo::set() into UserInfoCache, which holds one shared element per
 * user id; rows read that element back through Info()->User(). A change made through one entry is
 * therefore already in the data of the others, but a visible row shows it only after refresh().
 * Entries without a user are dummies and take a separate drawing path. The list also holds the
 * mode that decides whether its rows show the profile or the parameters.
 */
#include "screens/room/FollowList.h"
#include "app/Configs.h"
#include "app/RestartSceneRoot.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/records/CommonPlayer.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/marks/Attributes.h"
#include "ui/text/OutlineEx.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"

namespace Common::FollowWin {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using PageLayout::BaseHolders::Entry, PageLayout::BaseHolders::SlidableDirectionType;

// --- what is known of a player

void UserInfoCacheElem::update(const OtherUser& user) {
    // Overwrites the element in place, so entries that already hold it see the new values without
    // being told.
    const auto profile = user.Profile();
    userId = profile.UserId();
    cId = StrId::cnv(user.Unit().UnitId());
    charaData = std::make_shared<UserData::Chara>(user.Unit(), user.Weapons(), user.Equipments());
    // Calculated from the object made one line above, so the two have to be replaced together and
    // in this order.
    calcedCharaData = std::make_shared<Helper::CalcCharacterParameter>(charaData);
    level = int(profile.Level());
    name = profile.Name().value_or("");
    comment = profile.Comment().value_or("");
    const std::string title = profile.TitleId().value_or("");
    // An absent title comes as no value, as an empty string or as the word "none"; all three end
    // in an empty titleImgId, which the row takes as "show no title".
    const bool hasTitle = !title.empty() && title != "none";
    titleImgId = hasTitle ? Singleton<Title_BaseTableAccessor>::Instance()->getImage(title) : "";
    // Only the two lowest bits are kept, so the result is one of the four FollowState values
    // whatever else the status carries.
    followState = FollowState(profile.FollowStatus() & 3);
    updateLastAccess(profile.IsOnline(), profile.LastAccessAt());
    // An answer that doesn't mention messages leaves the mark as it was instead of clearing it.
    isMsgUnread = user.HasUnread().value_or(isMsgUnread);
}

// Picks the largest unit that fits and rounds down: 7300 seconds ago gives 2 hours, 90000 gives 1
// day, and less than 60 gives 0 minutes. The text is made here once and doesn't age until the next
// update().
void UserInfoCacheElem::updateLastAccess(bool isOnline, int64_t at) {
    constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
    lastAccessAt = at;
    // A time ahead of the server clock counts as just now, so no negative count gets into the
    // text.
    const int64_t since = std::max<int64_t>(0, Timer::ServerClock::CurrentUTS() - at);
    const auto show = [&](OnlineState state, const char* key, int64_t count) {
        onlineState = state;
        lastAccessStr = base::format(Configs::getMessageStr(key), count);
    };
    // Being online wins over the time of the last access, however old that is.
    if (isOnline) return show(OnlineState::Online, "FOLLOW_WINDOW_MSG_PLAYER_STATUS_ONLINE", 0);
    if (since >= Day) return show(OnlineState::LastAtDays, "FOLLOW_WINDOW_MSG_PLAYER_STATUS_OFFLINE_DAYS", since / Day);
    if (since >= Hour)
        return show(OnlineState::LastAtHours, "FOLLOW_WINDOW_MSG_PLAYER_STATUS_OFFLINE_HOURS", since / Hour);
    show(OnlineState::LastAtMinutes, "FOLLOW_WINDOW_MSG_PLAYER_STATUS_OFFLINE_MINUTES", since / Minute);
}

std::unordered_map<int64_t, UserInfoCache::ElemPtr>& UserInfoCache::data() {
    // Created at first use, so it doesn't depend on the order in which other statics are
    // initialised.
    static std::unordered_map<int64_t, ElemPtr> data_g;
    return data_g;
}

UserInfoCache::ElemPtr UserInfoCache::addOrUpdate(const OtherUser& user) {
    // Must be asked before the next line, as operator[] there inserts an entry and the map is no
    // longer empty.
    if (data().empty()) Restart::SceneRoot::addStaticResetProcess(clear); // the next player has other friends
    ElemPtr& elem = data()[user.Profile().UserId()];
    // A new id gets a null pointer from operator[]; a known one keeps its element, which other
    // entries may be sharing.
    if (!elem) elem = std::make_shared<UserInfoCacheElem>();
    elem->update(user);
    return elem;
}

UserInfoCache::ElemPtr UserInfoCache::getCache(int64_t userId) {
    const auto found = data().find(userId);
    return found == data().end() ? nullptr : found->second;
}

// Counts a waiting message only if both follow each other, the same condition under which a row
// shows its message icon.
int UserInfoCache::getNewMsgCount() {
    return int(std::ranges::count_if(data(), [](const auto& each) {
        return each.second->followState == FollowState::EachOther && each.second->isMsgUnread;
    }));
}

// Drops only the share of the map. An ElemInfo that holds an element keeps it alive, but a later
// addOrUpdate() for the same id makes a new one, and the two are no longer linked.
void UserInfoCache::clear() { data().clear(); }

// --- a place in a list

static const UserInfoCache::ElemPtr& nobody() {
    // Stands in for the missing player in each default-made entry, so User() can return a
    // reference without a null check. Its charaData and calcedCharaData are null.
    static const auto nobody_g = std::make_shared<UserInfoCacheElem>();
    return nobody_g;
}

ElemInfo::ElemInfo() : cache_(nobody()) {}
ElemInfo::ElemInfo(const OtherUser& user) { set(user); }

// Turns a dummy into a known entry, or points a known one at another player; the former element is
// released, not altered.
void ElemInfo::set(const OtherUser& user) {
    isDummy_ = false;
    cache_ = UserInfoCache::addOrUpdate(user);
}

// Changes only the local state, by its bits: Follow on Followed (2) gives EachOther (3), Unfollow
// on EachOther gives Followed (2), and Block on EachOther gives ToFollow (1). Repeating an action
// changes nothing more.
void ElemInfo::changeFollow(FollowAction action) {
    const int state = int(cache_->followState);
    const int changed = action == FollowAction::Follow     ? state | 1
                        : action == FollowAction::Unfollow ? state & 2
                                                           : state & 1;
    cache_->followState = FollowState(changed);
}

base::Hash ElemInfo::CatId() const { return isDummy_ ? base::Hash() : cache_->cId; }
// The element stays the owner, and update() puts a new object in its place, so the pointer should
// be fetched anew rather than kept.
const UserData::Chara* ElemInfo::CharaData4IconOV() const { return isDummy_ ? nullptr : cache_->charaData.get(); }

// --- the list

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const Info&)> onTapped) {
    mode_ = Mode::Profile;
    // The list runs up and down with one entry per line, so the extent of an element along it is
    // the height of the row prefab.
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .defaultElementWidth = row_->rectTransform()->size().y,
               .maxLineCount = 1,
               .minLineCount = 1,
               .slidableDirection = SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

void ScrollHolder::setDataBack(const OtherUsers& users) {
    for (const OtherUser& user : users) pushBack(std::make_shared<ElemInfo>(user));
}

// Only rows in use are switched here. The others take up the mode when they are next filled, since
// refresh() ends with refreshMode().
void ScrollHolder::changeMode() {
    mode_ = mode_ == Mode::Profile ? Mode::Parameter : Mode::Profile;
    for (auto* row : AllActiveElemObj()) static_cast<Elem*>(row)->refreshMode();
}

void ScrollHolder::refresh() {
    for (auto* row : AllActiveElemObj()) static_cast<Elem*>(row)->refresh();
}

// --- a row

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("followIcon_", followIcon_);
    f("followStateSprites_", followStateSprites_);
    f("title_", title_);
    f("lastAccessLbl_", lastAccessLbl_);
    f("lastAccessOutline_", lastAccessOutline_);
    f("onlineColor_", onlineColor_);
    f("offlineColor_", offlineColor_);
    f("msgIcon_", msgIcon_);
    f("lvLbl_", lvLbl_);
    f("nameLbl_", nameLbl_);
    f("commentLbl_", commentLbl_);
    f("hpLbl_", hpLbl_);
    f("lAtkLbl_", lAtkLbl_);
    f("lAtkAttrLbl_", lAtkAttrLbl_);
    f("sAtkLbl_", sAtkLbl_);
    f("sAtkAttrLbl_", sAtkAttrLbl_);
    f("defLbl_", defLbl_);
    f("spdLbl_", spdLbl_);
    f("lAtkAttrIcon_", lAtkAttrIcon_);
    f("sAtkAttrIcon_", sAtkAttrIcon_);
    f("param_", param_);
    f("profileParent_", profileParent_);
    f("paramParent_", paramParent_);
    f("selectIcon_", selectIcon_);
}

void Elem::firstInitialize(SlidableDirectionType slidableDirection, TexClusterForImage::ManagerRoot* texMngr) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    // The title needs the texture manager before applyData() can ask it to load an image.
    title_->setup(texMngr);
}

// The base goes first because refresh() reads the entry through Info().
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    refresh();
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    // Asked anew at each update, so a change of isSelected needs no call to the row.
    if (selectIcon_) selectIcon_->setActive(Info() && Info()->isSelected);
}

void Elem::refresh() {
    if (!Info()) return;
    setVisibleImage(true);
    Info()->isDummy() ? applyDummy() : applyData();
    refreshMode();
}

void Elem::refreshMode() {
    const auto* list = static_cast<ScrollHolder*>(Parent());
    // A row without a parent list falls back to the profile view.
    const bool isProfile = !list || list->CurrentMode() == ScrollHolder::Mode::Profile;
    profileParent_->setActive(isProfile);
    paramParent_->setActive(!isProfile);
}

// Reads nothing from the element, whose calculated parameters may be null for a dummy. Each part
// that applyData() fills has to be reset or hidden here too, as rows are used again for other
// entries.
void Elem::applyDummy() {
    title_->forceRelease();
    title_->object()->setActive(false);
    followIcon_->object()->setActive(false);
    msgIcon_->setActive(false);
    lvLbl_->setText("lv.---");
    nameLbl_->setText("--------");
    commentLbl_->setText("");
    lastAccessLbl_->setText("");
    for (const auto& label : {hpLbl_, lAtkLbl_, lAtkAttrLbl_, sAtkLbl_, sAtkAttrLbl_, defLbl_, spdLbl_})
        label->setText("---");
    lAtkAttrIcon_->setIdx(-1);
    sAtkAttrIcon_->setIdx(-1);
}

void Elem::applyData() {
    const UserInfoCacheElem& user = Info()->User();
    lvLbl_->setText(user.lvStr());
    nameLbl_->setText(user.name);
    commentLbl_->setText(user.comment);
    // Without a title it would keep that of the player whom it showed before.
    title_->object()->setActive(!user.titleImgId.empty());
    user.titleImgId.empty() ? title_->forceRelease() : title_->load(user.titleImgId, user.titleImgId);
    const size_t state = size_t(user.followState);
    // None (0) has no icon, and a state beyond the sprites set up is hidden rather than read out
    // of range.
    followIcon_->object()->setActive(state > 0 && state < followStateSprites_.size());
    if (state < followStateSprites_.size()) followIcon_->setSprite(followStateSprites_[state]);
    const bool isOnline = user.onlineState == UserInfoCacheElem::OnlineState::Online;
    lastAccessLbl_->setText(user.lastAccessStr);
    lastAccessLbl_->setColour(isOnline ? onlineColor_ : offlineColor_);
    // The outline is optional, and marks online players only.
    if (lastAccessOutline_) lastAccessOutline_->setEnabled(isOnline);
    msgIcon_->setActive(user.followState == FollowState::EachOther && user.isMsgUnread);
    showParameters();
}

// Needs an element that has been through update(), because calcedCharaData is dereferenced
// unchecked; refresh() sends dummies to applyDummy() instead.
void Elem::showParameters() {
    const Helper::CalcCharacterParameter& values = *Info()->User().calcedCharaData;
    const auto show = [](::UI::UITextEx& label, const auto& value) { label.setText(std::to_string(value.Total())); };
    show(*hpLbl_, values.Hp());
    show(*lAtkLbl_, values.LAtk());
    show(*sAtkLbl_, values.SAtk());
    show(*defLbl_, values.Def());
    show(*spdLbl_, values.Spd());
    showAttack(*lAtkAttrLbl_, *lAtkAttrIcon_, values.Attr().infoL.index, values.Attr().infoL.value);
    showAttack(*sAtkAttrLbl_, *sAtkAttrIcon_, values.Attr().infoS.index, values.Attr().infoS.value);
}

// A value of 0 means there is nothing to show: dashes in white and no icon, and the index isn't
// used. Otherwise the index picks both the text colour and the icon. The colour is set in both
// cases so that none stays from the entry before.
void Elem::showAttack(::UI::UITextEx& label, AttrIcon::Handler& icon, int index, int value) {
    label.setText(value ? std::to_string(value) : "---");
    label.setColour(value ? param_->getColor(index) : engine::Colour::white());
    icon.setIdx(value ? index : -1);
}

}
