#pragma once
#include "screens/result/Gauge.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI {
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}
namespace UserData {
class Unit;
class User;
}
namespace engine {
class Animator;
class RawImage;
}

// Who else was in the battle.
namespace Pages::Frame::StageResult::SubPages::Multi::PlayerList {

using namespace Common::PageLayout;

struct ElemInfo : BaseHolders::ElemInfo {
    ElemInfo(int memberNum, std::shared_ptr<UserData::User> user, std::shared_ptr<UserData::Unit> unit, int score)
        : MemberNum(memberNum), User(std::move(user)), Unit(std::move(unit)), Score(score) {}
    int MemberNum; // the slot, from 0
    std::shared_ptr<UserData::User> User;
    std::shared_ptr<UserData::Unit> Unit;
    int Score;
};

// What a row shows.
class BaseInfo : public ComponentEx {
public:
    virtual void setup(const ElemInfo& elemInfo);
    void setActive(bool active);
    void setupIcon(BaseHolders::TexManager* texManager);
    engine::Subscription setupTitle(base::Hash titleId);
    void fields(engine::Fields& f) override;

protected:
    using Number = engine::Ref<::UI::NumericText::CountUpFx>;
    engine::Ref<engine::Object> obj_;
    Number memberId_; // may be missing, as the other numbers
    engine::Ref<::UI::UITextEx> name_;
    engine::Ref<Common::CatalogIcon::AutoHandler> charaIcon_;
    engine::Ref<engine::RawImage> title_;
    Number playerMLvlValue_, score_;
    engine::Vector2 scoreScales_{1, 1}; // of up to five digits, and of more: they would reach the name
    engine::Serial titleDisp_;
};

// A row of the player's own: her character's level and the points of the actress behind her rise in it.
class SelfInfo : public BaseInfo {
public:
    static constexpr float WAIT_SEC = 1;
    void setup(const ElemInfo& elemInfo) override;
    void update(float dt); // each frame
    void fields(engine::Fields& f) override;

private:
    void showLevel();
    void raiseLevel();

    engine::Ref<Gauge> actressPoint_, charaExp_;
    Number charaLvlValue_;
    engine::Ref<engine::Animator> mlvlAnim_, clvlAnim_; // may be missing
    float sec_ = 0, charaDT_ = 0;
    int64_t aAp_ = 0, cExp_ = 0, cExpMax_ = 1;
    int cRarity_ = 1, cLvl_ = 1;
    int lastLvl_ = 1; // where they end
    int64_t lastExp_ = 0;
};

class Elem : public BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(BaseHolders::SlidableDirectionType slidableDirection,
                         BaseHolders::TexManager* texClusterManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& info) override;

private:
    engine::Ref<BaseInfo> other_;
};

class ScrollHolder : public BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(BaseHolders::TexManager* texManager);
    void push(const Info& info); // in the order of the slots
};

}
