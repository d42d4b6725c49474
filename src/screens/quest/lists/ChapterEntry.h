#pragma once
#include "screens/quest/QuestType.h"
#include "ui/lists/ScrollHolder.h"

namespace UI {
class UITextEx;
}
namespace WebApi::Decoder {
class CommonFrontierType;
class CommonQuestChapterType;
}

// What lists of chapters show, whatever kind of chapters they are.
namespace Pages::Frame::QuestTop::SubPages::FestaChapList::Holder {

// A chapter, or a map of the frontier.
struct ElemInfoBase : Common::PageLayout::BaseHolders::ElemInfo {
    enum class PlayStatus { Lock = -1, New, Played, Clear, Complete, PriorNotice };

    explicit ElemInfoBase(const WebApi::Decoder::CommonQuestChapterType& chapter);
    explicit ElemInfoBase(const WebApi::Decoder::CommonFrontierType& frontier);
    ElemInfoBase(bool isFrontire, bool isMulti) : isFrontire(isFrontire), isMulti(isMulti) {}
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }
    bool IsNotStart() const;                           // by the server's clock now
    std::string startsAt(const char* messageId) const; // a text with the month, the day, the hour and the minute

    const QuestType* questType = nullptr;
    base::Hash partId, id, mapId; // id: the chapter's or the frontier's; mapId: of a frontier only
    bool isFrontire = false, isMulti = false;
    float sortPriority = 0;
    PlayStatus playStatus = PlayStatus::New;
    int64_t expireAt = 0, startAt = 0; // 0: none
    std::string bannerLabel;           // what it is called until it begins

protected:
    std::string spriteName_;
};

class ElemBody : public ComponentEx {
public:
    void firstInitialize(TexClusterForImage::ManagerRoot* texMngr);
    void reset(std::shared_ptr<ElemInfoBase> info);
    void setVisibleImage(bool visible);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_;
    std::vector<engine::Ref<engine::Object>> playStatusRoot_; // by status
    engine::Ref<::UI::UITextEx> duration_;
    engine::Ref<engine::Object> durationBg_, notStart_;
    engine::Ref<::UI::UITextEx> title_, startAt_;
    engine::Ref<engine::Object> statusNotStartIcon_, statusLockedIcon_;
    std::shared_ptr<ElemInfoBase> elemInfo_;
};

}
