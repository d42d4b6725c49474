#pragma once
#include "core/ComponentEx.h"
#include "engine/Stream.h"
#include "net/webapi/records/CommonQuest.h"
#include "screens/quest/QuestType.h"
#include "ui/controls/SelectBtnBase.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}

namespace WebApi::Decoder::Api::Quest {
class GetSections;
}

namespace Pages::Frame::QuestTop {

class StgMsnView;

// The sections of a chapter, as all lists show them: battles, stories and small games, of the story, of events and for
// rooms. What differs lies in their templates and in the pages around them.
namespace SubPages::SectionList {

enum class VisMode { Normal, Reward, Mission }; // what the lines of battles tell

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    enum class PlayStatus { New, Played, Clear, Complete, PriorNotice };
    enum class SectionType { Battle, Scenario, SubGame };
    using Section = WebApi::Decoder::CommonQuestSectionType;

    ElemInfo(const Section& section, Difficulty difficulty);
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }
    SectionType SecType() const;
    bool IsNotStart() const; // by the server's clock now; who has played it once isn't held back
    bool IsGotClearReward() const { return playStatus == PlayStatus::Clear || playStatus == PlayStatus::Complete; }

    Section rawData;
    base::Hash id;
    const QuestType* questType; // null: the game doesn't know it
    std::string title, desc, titleStr;
    int recomLv = 0; // 0: none
    float sortPriority = 0;
    PlayStatus playStatus = PlayStatus::New;
    int64_t startAt, expireAt; // 0: none
    base::Hash scenarioId;     // of its level; 0: a battle
    Difficulty difficulty;
    std::vector<base::Hash> rewardCatIds; // of the first time
    bool isRewardDetailEnable = true;
    bool isPlayable = true;     // by this version of the game
    bool isAfterNormal = false; // a hard battle that opens when she has won it on normal

private:
    std::string spriteName_;
};

// Asks the server for the sections of a chapter.
engine::Stream<WebApi::Decoder::Api::Quest::GetSections> load(const QuestType& type, base::Hash part,
                                                              base::Hash chapter);

// Whether the tables tell one thing to play, a story or a battle. What they lack is warned of.
bool isWhole(const QuestType& questType, base::Hash sectionId);

struct ToggleVisObj {
    std::vector<engine::Ref<engine::Object>> obj;
    void setVis(bool vis) const;
    void fields(engine::Fields& f);
};
void showOnly(const std::vector<ToggleVisObj>& groups, int index);
void showOnly(const std::vector<engine::Ref<engine::Object>>& objects, int index);

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;
    float calcWidth() override { return elemWidth_; }

private:
    struct RewardIcon {
        engine::Ref<Common::CatalogIcon::AutoHandler> image;
        engine::Ref<engine::Object> emptyMark, checkMark;
        void fields(engine::Fields& f);
    };
    void showRewards(const ElemInfo& info);
    void openRewards();

    std::vector<engine::Ref<::UI::UITextEx>> title_, ttlIndexLbl_;
    std::vector<engine::Ref<engine::Object>> playStatusRoot_; // by status
    engine::Ref<engine::Object> notStart_, lockMask_;         // the latter may be missing
    engine::Ref<::UI::UITextEx> startAt_;
    engine::Ref<engine::Object> battleRoot_, scenarioRoot_, subgameRoot_;
    std::vector<engine::Ref<engine::Object>> battlePages_; // by VisMode
    std::vector<ToggleVisObj> onlyDfcObj_;                 // by difficulty
    std::vector<RewardIcon> rewardIcons_;
    engine::Ref<::UI::UIButtonEx> rewardDetailBtn_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> rewardDetailBtnPIC_;
    std::vector<engine::Ref<StgMsnView>> stgMsnView_;
    engine::Ref<::UI::NumericText::CountUpFx> recomLvLbl_;
    engine::Ref<engine::Object> recomLvNoneMark_;
    float elemWidthL_ = -1, elemWidthS_ = -1, elemWidth_ = -1;
    bool lastHolded_ = false;
};

class ScrollHolder
    : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem, Common::PageLayout::BaseHolders::ElementPrefab> {
public:
    VisMode visMode = VisMode::Normal;

    void setup(TexClusterForImage::ManagerRoot* texManager, std::function<void(const Info& info)> onTapped);
    // All sections that the tables know. The view keeps its place, or goes to another one.
    void refresh(const std::vector<ElemInfo::Section>& sections, Difficulty difficulty, float viewPos);
    const std::string& StartMessage() const { return startMessage_; }
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void fields(engine::Fields& f) override;

private:
    std::string startMessage_; // a text with month, day, hour and minute
};

// Switches, whose choice is the index of their lamp.
class SwitchBtn : public Common::UI::SelectBtnBase {
public:
    void setup(int index, std::function<void(int index)> onChanged) { setupCore(index, std::move(onChanged)); }
    void select(int index); // tells nobody
    void refreshVis() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> modeObj_; // by index
};

}

}
