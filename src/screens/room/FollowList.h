/*
 * Declares the data of other players and the list that shows it. UserInfoCacheElem holds the
 * values, UserInfoCache shares one such element per user id, and ElemInfo is a list entry that
 * points to it or is a dummy. ScrollHolder keeps the entries and the view mode, and Elem draws one
 * entry, asking its list for the mode.
 */
#pragma once
#include "engine/drawing/Texture.h"
#include "ui/lists/ScrollHolder.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace AttrTextColor {
class Handler;
}
namespace Helper {
class CalcCharacterParameter;
}
}
namespace Core::UI {
class OutlineEx;
}
namespace UI {
class UIImageEx;
class UITextEx;
}
namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonOtherUserType;
}
}

// Other players, in lists and windows.
namespace Common::FollowWin {

using OtherUser = WebApi::Decoder::CommonOtherUserType;
using OtherUsers = WebApi::Records<OtherUser>;

// The numbers matter: the server's status is masked into them, changeFollow() works on their bits,
// and they index followStateSprites_. EachOther is 3 because it is 1 and 2 together.
enum class FollowState { None, ToFollow, Followed, EachOther }; // bit 0: the player follows her; bit 1: she the player

// Another player as the server has told of her last.
struct UserInfoCacheElem {
    // Tells which unit lastAccessStr was written in; rows only ask whether it is Online.
    enum class OnlineState { Online, LastAtMinutes, LastAtHours, LastAtDays };

    int64_t userId = 0;
    base::Hash cId; // of the character whom she lends
    // Null until the first update(), as is calcedCharaData, which is calculated from it.
    std::shared_ptr<UserData::Chara> charaData;
    std::shared_ptr<Helper::CalcCharacterParameter> calcedCharaData;
    int level = 0;
    std::string name, comment, titleImgId;
    FollowState followState = FollowState::None;
    OnlineState onlineState = OnlineState::LastAtDays;
    // In seconds, on the same scale as ServerClock::CurrentUTS().
    int64_t lastAccessAt = 0;
    // Already formatted for display, relative to the moment of the last update().
    std::string lastAccessStr;
    // Kept over updates that don't mention it; readedMsg() clears it.
    bool isMsgUnread = false;

    void update(const OtherUser& user);
    std::string lvStr() const { return "lv" + std::to_string(level); }

private:
    void updateLastAccess(bool isOnline, int64_t at);
};

// All entries of a player share one element, so what changes in one window shows in the others.
class UserInfoCache {
public:
    using ElemPtr = std::shared_ptr<UserInfoCacheElem>;
    // Returns the element of that user id, filled with the new values; it is made if there was
    // none.
    static ElemPtr addOrUpdate(const OtherUser& user);
    static ElemPtr getCache(int64_t userId); // null: nobody has told of her
    static int getNewMsgCount();             // players whose message waits
    // Runs when the follow window is destroyed and as a static reset process.
    static void clear();

private:
    static std::unordered_map<int64_t, ElemPtr>& data();
};

// A player's place in a list, which may not be known yet.
class ElemInfo : public PageLayout::BaseHolders::ElemInfo {
public:
    // Block takes away the other player's following and leaves the player's own bit alone.
    enum class FollowAction { Follow, Unfollow, Block };

    // Starts as a dummy on a shared blank element.
    ElemInfo();
    explicit ElemInfo(const OtherUser& user);
    void set(const OtherUser& user);
    // Only raises the flag; the element stays attached until set() replaces it.
    void setDummy() { isDummy_ = true; }
    bool isDummy() const { return isDummy_; }
    // For a dummy this may be blank or out of date, so ask isDummy() first.
    const UserInfoCacheElem& User() const { return *cache_; }
    void changeFollow(FollowAction action);
    void readedMsg() { cache_->isMsgUnread = false; }

    base::Hash CatId() const override;
    const UserData::Chara* CharaData4IconOV() const override;

private:
    bool isDummy_ = true;
    // Not null after either constructor, which User() relies on.
    UserInfoCache::ElemPtr cache_;
};

// Holds the mode for all its rows, so that a row scrolled into view later shows the same side as
// the rest.
class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, PageLayout::BaseHolders::ElemCore,
                                                             PageLayout::BaseHolders::ElemPrefab> {
public:
    enum class Mode { Profile, Parameter };
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const Info&)> onTapped);
    // Appends in the order given and keeps the entries already there.
    void setDataBack(const OtherUsers& users);
    void changeMode();
    void refresh(); // of what can be seen
    Mode CurrentMode() const { return mode_; }
    bool LinkSel2CatIcon() const override { return false; }

private:
    Mode mode_ = Mode::Profile;
};

// Draws one entry at a time and is filled again through reset() when it gets another. It stores no
// player data of its own.
class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void refresh();
    void refreshMode();
    void fields(engine::Fields& f) override;

protected:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexClusterForImage::ManagerRoot* texMngr) override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    void applyDummy();
    void applyData();
    void showParameters();
    void showAttack(::UI::UITextEx& label, AttrIcon::Handler& icon, int index, int value);

    engine::Ref<::UI::UIImageEx> followIcon_;
    std::vector<engine::Ref<engine::Sprite>> followStateSprites_; // by FollowState
    engine::Ref<TexClusterForImage::ImageWithTexCluster> title_;
    engine::Ref<::UI::UITextEx> lastAccessLbl_;
    engine::Ref<Core::UI::OutlineEx> lastAccessOutline_;
    // Colours of the last access text, chosen by whether the player is online.
    engine::Colour onlineColor_ = engine::Colour::white(), offlineColor_{0.796f, 0.847f, 0.886f, 1};
    engine::Ref<engine::Object> msgIcon_;
    engine::Ref<::UI::UITextEx> lvLbl_, nameLbl_, commentLbl_;
    engine::Ref<::UI::UITextEx> hpLbl_, lAtkLbl_, lAtkAttrLbl_, sAtkLbl_, sAtkAttrLbl_, defLbl_, spdLbl_;
    engine::Ref<AttrIcon::Handler> lAtkAttrIcon_, sAtkAttrIcon_;
    engine::Ref<AttrTextColor::Handler> param_;
    engine::Ref<engine::Object> profileParent_, paramParent_;
    engine::Ref<engine::Object> selectIcon_; // may be missing
};

}
