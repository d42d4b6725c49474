#pragma once
#include "screens/result/PrizeList.h"

namespace engine {
class Animator;
}
namespace UI {
class UITextEx;
}

// The cubes of a battle, which are analysed later. Those that can be seen open one after another from the end; then the
// list runs back to its start.
namespace Pages::Frame::StageResult::SubPages::Reward::CubeHolder {

using namespace Common::PageLayout;

struct ElemInfo : BaseHolders::ElemInfo {
    ElemInfo(const std::string& idText, int amount, int type);
    base::Hash CatId() const override { return id; }

    base::Hash id;
    float sortPriority = 0;
    int amount, type;
    float time = 0;        // after which it opens
    bool isPlayed = false; // it has
};

// Where picture and number lie in a cube of one rarity.
class Pattern : public ComponentEx {
public:
    void fields(engine::Fields& f) override;
    engine::Ref<engine::Transform> imgRoot_, amtRoot_;
};

class Elem : public BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    void play();

    engine::Ref<::UI::UITextEx> amount_;
    std::vector<engine::Ref<Pattern>> patterns_; // from the least rare on
    engine::Ref<engine::Animator> anim_;
    float elapsedTime_ = 0; // a used one opens its next cube at once
    engine::Ref<Pattern> current_;
    std::string trigger_;
    bool isPlay_ = false;
};

class ScrollHolder : public PrizeList<ElemInfo> {
public:
    static constexpr float INTERVAL_OPEN_TIME = 0.3f, SCROLL_TIME = 0.5f, WAIT = 0.6f;

    void setup(BaseHolders::TexManager* texManager);
    void push(const Info& info); // where it belongs
    void setPlayTime();          // after all were pushed, with the view at its end
    void forceFinish();
    bool IsFinish() const { return finishTime_ <= 0; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elementTemplate_;
    bool isForceFinish_ = false;
    float finishTime_ = 0, scrollTime_ = 0, scrollBaseTime_ = 0;
    bool isPlayedSE_ = false;
};

}
