/*
 * Declares the model, the row and the scrolling list for the people in a room. An ElemInfo made by
 * one of three factories says whether a row stands for a user, an invitation or a connection still
 * being made, and Elem has a base object for each of these. ScrollHolder keeps the callbacks, the
 * tap switch and the target's weak attribute in one place, with public access to each, so they
 * needn't be stored in every row.
 */
#pragma once
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "ui/input/FingerInput.h"
#include "ui/lists/ScrollHolder.h"

namespace Common {
namespace CatalogIcon {
// Declared by name only, since the rows hold these classes through Ref or shared_ptr. Code that
// uses their members has to include their headers.
class AutoHandler;
}
namespace ConnectionStatus {
class Handler;
}
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace UserData {
class Arma;
class Unit;
class User;
}

// Who is in the room, in the order of their slots. The host of one that isn't full has a place to invite from, too.
namespace Pages::Frame::BattleRoom::PlayerList {

// The defaults already describe an invitation: type Invite, index 4, slot 5 and no user. The other
// two factories take the index and slot from their caller instead.
struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    enum class Type { User, Invite, Connect };
    static std::shared_ptr<ElemInfo> user(int index, const std::string& id, int slotId, const UserData::User& user,
                                          std::shared_ptr<UserData::Unit> unit);
    static std::shared_ptr<ElemInfo> connect(int index, int slotId); // nothing is known of her yet
    static std::shared_ptr<ElemInfo> invite();

    Type type = Type::Invite;
    std::string id;
    int index = 4, slotId = 5;
    int64_t userId = 0;
    bool isSelf = false;
    std::string playerName;
    // Null by default, and neither connect nor invite takes a unit, so check it before use. Being
    // shared, it lives at least as long as this info.
    std::shared_ptr<UserData::Unit> unit;
    int playerLv = 0, playerMultiLv = 0;
    base::Hash titleId;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexClusterForImage::ManagerRoot* texMngr) override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    // Shown while a member does that.
    struct Marker {
        int status = 0;
        engine::Ref<engine::Object> object;
        void fields(engine::Fields& f);
    };
    struct Part { // that is held for its details
        engine::Ref<Common::CatalogIcon::AutoHandler> icon;
        engine::Ref<engine::Object> add; // fits what the target is weak against; may be missing
        engine::Ref<::UI::UIGraphicPointerInsideChecker> detailBtnPIC;
        // Held by value, so each part follows the fingers with a state of its own.
        InputSystem::FingerInput input{true};
        void fields(engine::Fields& f);
    };
    void showUnit();
    void showStatus(int mainStatus, int chatStatus);
    void followStatus();
    void followFingers();
    void markWeakAttr();
    std::shared_ptr<UserData::Arma> pieceOf(const Part& part) const;

    engine::Ref<engine::Object> userBase_, inviteBase_, connectBase_;
    engine::Ref<::UI::UITextEx> memberNumber_, playerName_, playerLv_, playerRank_, spSkillName_;
    engine::Ref<::UI::UIButtonEx> changeBtn_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> titleIcon_, spSkillIcon_;
    Part chara_, shotGear_, closGear_, topsGear_, btmsGear_;
    engine::Ref<engine::Object> hostMark_, selfBelt_;
    std::vector<Marker> lobbyStatus_, chatStatus_;
    engine::Ref<Common::ConnectionStatus::Handler> connection_;
};

class ScrollHolder
    : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem, Common::PageLayout::BaseHolders::ElementPrefab> {
public:
    using WeakAttr = EnemyparameterTableAccessor::WeakAttr;
    struct Actions {
        // Calling an empty std::function throws, so test each of these or be sure it was filled.
        // For details there are two: one gets the whole row, the other a single piece.
        std::function<void(const Info&)> onTapped;
        std::function<void()> onChangeChara;
        std::function<void(const Info&)> onDetailChara;
        std::function<void(std::shared_ptr<UserData::Arma>)> onDetailArma;
    };
    // A plain member: assigning it notifies no row, so a change shows only when the value is next
    // read.
    WeakAttr tgtWeakAttr{WeakAttr::createAsEmpty()};

    void setup(TexClusterForImage::ManagerRoot* texMngr, Actions actions);
    void push(const Info& info);
    // Deleted here, so that adding at either end through this type doesn't compile and push
    // remains the way in.
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void setTapEnabled(bool canTap) { canTapAction_ = canTap; }
    bool IsTapEnabled() const { return canTapAction_; }
    // Refers to the list's own member, so the reference must not be kept longer than the list.
    const Actions& Act() const { return actions_; }
    bool LinkSel2CatIcon() const override { return false; }

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param,
                  Common::PageLayout::BaseHolders::InnerElemData* elem) override;

private:
    Actions actions_;
    bool canTapAction_ = true;
};

}
