#pragma once
#include "net/webapi/records/CommonEvent.h"
#include "screens/quest/SubPageBase.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/marks/EpisodeRow.h"

namespace UI {
class UITextEx;
}

// The episodes of a festa. Each opens with enough points when the one before it has been read.
namespace Pages::Frame::QuestTop::SubPages::FestaScenaList {

namespace EpisodePlayer {

class ComuScenario {
public:
    enum class Status {
        Lock = 0,
        New = 1,
        AlreadyRead = 2,
        ShortScenario = 10, // the one before is still to be read
        ShortFestaPoint = 60,
        ShortReleaseAt = 70
    };
    explicit ComuScenario(const WebApi::Decoder::CommonFestaScenarioType& data);
    explicit ComuScenario(const std::string& prologueKey); // which the server doesn't know

    Status State() const { return status_; }
    bool IsProgressShortage() const { return int(status_) >= 10; }
    bool IsOpen() const { return status_ != Status::Lock && !IsProgressShortage(); }
    bool IsRead() const { return IsOpen() && int(status_) >= 2; }
    bool IsNew() const { return IsOpen() && !IsRead(); }
    void readDone() {
        if (status_ == Status::New) status_ = Status::AlreadyRead;
    }
    void forceOpen() {
        if (!IsOpen()) status_ = Status::New;
    }

    base::Hash scenarioUId;
    int requiredPoint = 0;
    int64_t releaseAt = 0; // 0: at once
    bool isProlog = false;

private:
    Status status_;
};

}
using EpisodePlayer::ComuScenario;

namespace Holder {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(std::shared_ptr<ComuScenario> scenario);
    std::string SpriteName() const override { return btnImage; }
    std::string SpriteABName() const override { return btnImage; }
    std::string name() const; // its title, or its number as long as it is closed

    std::shared_ptr<ComuScenario> scena; // the page's
    ComuScenario::Status status;         // as the server told it
    int index;                           // within its festa
    std::string title, btnImage;
};

class ScrollHolder;

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void refresh(ScrollHolder& list, const std::shared_ptr<ElemInfo>& info);
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& entry) override;

private:
    Common::PageLayout::EpisodeRow row_;
};

class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(Common::PageLayout::BaseHolders::TexManager* texManager, int64_t festaPoint,
               std::function<void(const Info&)> onTapped);
    void push(const Info& info); // by its number
    void pushFront(const Info&) = delete;
    float findNewPos() const;                   // where the first new one comes into view
    Info findIndexInfo(int index) const;        // null: there is none
    Elem* findIndexElem(int index) const;       // null: it isn't shown
    std::string conditionsOf(const Info& info); // what is missing. Opens it where nothing is
    float ElemHeight() const override;

private:
    int64_t festaPoint_ = 0;
};

}

struct PreLoadingPrm {
    base::Hash fesId; // 0: the festa that was shown last
};

struct BackableData {
    base::Hash fesId;
    std::vector<std::shared_ptr<ComuScenario>> scenarios;
    WebApi::Decoder::CommonUserFestaType userFesta;
};

class Main : public SubPageBaseT<Main, PreLoadingPrm> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "QuestSubPageFestaScenaList"; }
        std::string Title() const override { return ""; }
        engine::Stream<engine::Unit> preLoadingProcess(const PreLoadingPrm& wanted) override;
    };

    void setup();
    void fields(engine::Fields& f) override;

private:
    using Info = std::shared_ptr<Holder::ElemInfo>;
    void onTapped(const Info& info);
    void play(const Info& info);
    static engine::Routine playCore(engine::Ref<Main> self, Info info);
    static engine::Routine playSteps(engine::Ref<Main> self, Info info);
    void refreshFrom(const Info& read); // it, and what it may have opened

    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Serial playing_;
    static inline BackableData backableData_g;
};

}
