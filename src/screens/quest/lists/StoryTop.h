#pragma once
#include "net/webapi/records/CommonQuest.h"
#include "screens/quest/SubPageBase.h"
#include "ui/lists/PagingScrollHolder.h"

namespace UI {
class UIFlipButton;
class UITextEx;
}
namespace engine {
class Animator;
class CanvasGroup;
}

// The parts of the story, a page for each.
namespace Pages::Frame::QuestTop::SubPages::StoryTop {

namespace Holder {

struct ElemInfo : Sub::UI::PagingScrollHolder::ElementInfoBase {
    enum class PlayStatus { New, Played, Clear, Complete };
    explicit ElemInfo(const WebApi::Decoder::CommonQuestPartInfoType& part);
    std::string SpriteName() const override { return iconName_; }
    std::string SpriteABName() const override { return iconName_; }

    base::Hash id;
    std::string title, desc;
    float sortPriority = 0;
    PlayStatus playStatus = PlayStatus::New;
    int titleIndex = 0;

private:
    std::string iconName_;
};

class Elem : public Sub::UI::PagingScrollHolder::ElementBase<ElemInfo> {
public:
    void setVisibleImage(bool visible) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void update(float dt) override;
    void setPotisionVisRate(float rate) override;

private:
    static constexpr float HOLDED_SCALE = 0.91f, HOLD_FADE_HL = 0.05f;

    engine::Ref<::UI::UITextEx> title_, ttlIndexLbl_, desc_;
    std::vector<engine::Ref<engine::Object>> playStatusRoot_; // by status
    engine::Ref<engine::RectTransform> animRoot_;
    engine::Ref<engine::CanvasGroup> canvasGroup_;
    float showImgVisRateMin_ = 0.32f; // what is hardly in view has no picture
    float pvrRate_ = 1, animScale_ = 1, visRate_ = 0;
};

class ScrollHolder : public Sub::UI::PagingScrollHolder::HolderBase<ElemInfo> {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, Told onTapped,
               std::function<void(base::Hash id)> onFocusChange);
    void push(const Info& info); // the highest priority first
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    void fields(engine::Fields& f) override;

protected:
    void onFocusChanged(Sub::UI::FastScrollHolder::InnerElemData& from,
                        Sub::UI::FastScrollHolder::InnerElemData& to) override;

private:
    engine::Ref<Elem> elementPrefab_;
    std::function<void(base::Hash)> onFocusChange_;
};

}

struct BackableData {
    std::optional<std::vector<WebApi::Decoder::CommonQuestPartInfoType>> partDataList; // none: not asked for yet
    base::Hash eventPartId, newPartId;
};

class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageStoryTop"; }
        std::string BgmName() const override { return "bgm_quest_page"; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const engine::Unit&) override;
    };
    using OnPart = std::function<void(base::Hash partId)>;

    void setup(OnPart onChangePart, OnPart onSelected, OnPart onEvent, OnPart onFrontier);
    static void setNewPartOpen(base::Hash newPartId) { backableData_g.newPartId = newPartId; } // when it opens next
    COPView::Info COPVInfo() const override { return {{}, COPView::Info::State::Ignore}; }
    void fields(engine::Fields& f) override;

private:
    void resetupList(base::Hash id);
    int findPageFromId(base::Hash id) const; // 0 where it isn't there
    void checkPageChangeBtn();
    void setupWays(OnPart onEvent, OnPart onFrontier);
    void guide(OnPart onSelected);
    static engine::Routine guideToFrontier(engine::Ref<::UI::UIFlipButton> button);

    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<::UI::UIFlipButton> toNextButton_, toPrevButton_, toFrontierButton_, toEventButton_;
    engine::Ref<engine::Animator> newOpenAnim_;
    int pageIndex_ = 0;
    static inline BackableData backableData_g;
};

}
