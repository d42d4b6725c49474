/*
 * Declares the panel for choosing a supporter, together with the data and the rows behind it. Body
 * keeps the shared, constant SupportData and wraps those its filter lets through in ElemInfo
 * entries, which ScrollHolder shows through Elem rows. A tap goes the other way, from the
 * ScrollHolder to the OnChosen callback. The two free functions at the end work without the panel.
 */
#pragma once
#include "net/webapi/records/CommonPlayer.h"
#include "screens/quest/briefing/SidePanel.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "ui/lists/ScrollHolder.h"
#include "user/Party.h"
#include "user/User.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UIImageEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Unit;
}
// Who comes along as the fourth: another player's character, or one of the story. One entry can stand for nobody.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

class MascotPluginCtrl;

namespace Supporter {

using WeakAttr = EnemyparameterTableAccessor::WeakAttr;

class SupportData {
public:
    // The order matters, for the constructor casts the record's number straight to it: 2 becomes
    // Followed, 3 FollowEachOther.
    enum class FollowStatus { None, Follow, Followed, FollowEachOther };
    explicit SupportData(const WebApi::Decoder::CommonSupporterType& supporter);
    const std::shared_ptr<UserData::Unit>& Unit() const; // made when it is first asked for
    // Following each other counts here and in isFollowed() alike.
    bool isFollow() const {
        return followStatus == FollowStatus::Follow || followStatus == FollowStatus::FollowEachOther;
    }
    bool isFollowed() const {
        return followStatus == FollowStatus::Followed || followStatus == FollowStatus::FollowEachOther;
    }

    UserData::User playerInfo;
    // Set by the constructor; the rows read through it without a check.
    std::shared_ptr<UserData::Chara> characterSetting;
    bool isNpc;
    base::Hash rewardCatId; // for taking her along
    // 0 stands for no reward, and the row then shows no points.
    int rewardCatAmount = 0;
    FollowStatus followStatus;

private:
    mutable std::shared_ptr<UserData::Unit> unit_;
};
using SupportPtr = std::shared_ptr<const SupportData>; // null: nobody

namespace Holder {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    ElemInfo(int id, SupportPtr supporter) : id(id), supporter(std::move(supporter)) {}
    base::Hash CatId() const override;
    const UserData::Chara* CharaData4IconOV() const override;
    // Index in the supporters given to Body::setup(), or their number for the row that stands for
    // nobody.
    int id;
    SupportPtr supporter;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    engine::Ref<::UI::UITextEx> name_, desc_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> titleIcon_; // may be missing
    engine::Ref<::UI::NumericText::Root> lvLbl_, point_;
    // advnRoot_ is switched in update(), the others in reset().
    engine::Ref<engine::Object> lvRoot_, spSkillRoot_, isFollowedRoot_, pointRoot_, advnRoot_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> spSkillIcon;
    engine::Ref<::UI::UITextEx> spSkillName;
    engine::Ref<Common::ResourceIcon::Handler> pIcon_;
};

class ScrollHolder
    : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem, Common::PageLayout::BaseHolders::ElementPrefab> {
public:
    // While it is empty no weapon fits, so no row is marked.
    WeakAttr tgtWeakAttr{WeakAttr::createAsEmpty()};
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const Info&)> onTapped);

protected:
    void onTappedCore(Sub::UI::FastScrollHolder::InnerElemData* elem) override; // its rows keep their size when held

private:
    std::function<void(const Info&)> onTapped_;
};

}

class Body : public ComponentEx {
public:
    using OnChosen = std::function<void(const SupportPtr& supporter)>;
    using IsOffered = std::function<bool(const SupportPtr& supporter)>; // asked whenever the list is shown
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::vector<SupportPtr> supporters, IsOffered isOffered,
               OnChosen onChosen);
    void show(bool isAtOnce = false);
    void hide();
    // Needs no rebuilding: the rows read the value again on their next update.
    void setTgtWeakAttr(WeakAttr weakAttr) { holder_->tgtWeakAttr = weakAttr; }
    Holder::ScrollHolder* Holder() const { return holder_; }
    void fields(engine::Fields& f) override;

private:
    void resetupList(float viewPos);

    engine::Ref<Holder::ScrollHolder> holder_;
    SidePanel panel_;
    engine::Ref<MascotPluginCtrl> spCtrl_; // may be missing
    // The supporters before filtering; show() picks from them anew each time.
    std::vector<SupportPtr> datas_;
    // Called without a check for each supporter, so setup() has to give a callable one before
    // show().
    IsOffered isOffered_;
};

}

// Whether that girl fights in the party already.
bool isAmong(const UserData::Party::Slots& party, const UserData::Chara& girl);

// Whether a weapon has that attribute.
bool hasAttr(base::Hash weapon, Supporter::WeakAttr wanted);

}
