#pragma once
#include "screens/catalog/CatalogElem.h"
#include "ui/controls/TabButton.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/marks/EpisodeRow.h"
#include "ui/pages/InPageBlockBase.h"

namespace WebApi::Decoder {
class CommonScenarioType;
}

// Lists of a character's episodes.
namespace Pages::Frame::ArmamentTop::SubPages::ScenarioList {

enum class Status {
    Lock = 0,
    New = 1,
    AlreadyRead = 2,
    RewardDone = 3,
    ProgressShortage = 4,
    ShortScenario = 10, // the one before is still to be read
    ShortQuest = 20,
    ShortUnit = 30,
    ShortUnitLevel = 40,
    ShortActressPoint = 50
};

struct ComuScenario {
    explicit ComuScenario(const WebApi::Decoder::CommonScenarioType& data);
    base::Hash scenarioUId;
    ScenarioList::Status status;
    int type;
};

// As the server told them when the page opened, and has changed them since.
struct Episodes {
    std::vector<ComuScenario> allScenario;
    std::vector<std::string> notProgress; // sections of the story that some of them wait for
};

namespace Holder {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    using Status = ScenarioList::Status;
    ElemInfo(const ComuScenario& info, base::Hash actId, const std::vector<std::string>& notProgress);
    static bool checkActressId(const std::string& key, int rarity); // whether a card's name ends as one of that rarity

    std::string SpriteName() const override { return btnImage; }
    std::string SpriteABName() const override { return btnImage; }
    bool IsNew() const { return status == Status::New; }
    bool IsOpen() const { return status >= Status::New && status <= Status::RewardDone; }
    std::string lockReasons() const; // a line for each

    base::Hash id;
    float sortPriority;
    bool isActressScenario; // else it stands on the second tab
    std::string title;
    int64_t requiredFanNumber, requiredTrust;
    std::string requiredSections;
    std::vector<base::Hash> requiredUnit; // one of them is enough
    int requiredUnitLevel = 0;
    std::string scenarioScriptName;
    Status status;
    std::string btnImage;
    base::Hash actId;
    bool waitsForSection; // that one isn't cleared
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    Common::PageLayout::EpisodeRow row_;
};

class ScrollHolder
    : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem, Common::PageLayout::BaseHolders::ElementPrefab> {
public:
    void setup(Common::PageLayout::BaseHolders::TexManager* texManager, std::function<void(const Info&)> onTapped);
    void push(const Info& info); // by their priority
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    float ElemHeight() const override;
};

}

// One of the two lists, which slides in and out.
class ScenarioHolder : public Common::PageLayout::InPageBlockBase {
public:
    using Info = std::shared_ptr<Holder::ElemInfo>;
    Holder::ScrollHolder* List() const { return scenarioHolder_; }
    void show(bool isImmediate, bool fadeDirSign) { showCore(isImmediate, fadeDirSign, 0); }
    float findNewPos() const; // where the first new one comes into view
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Holder::ScrollHolder> scenarioHolder_;
};

class Tab : public Common::UI::TabButton::Root {
public:
    void tabChange(int dst);
    int Index() const { return selectedIndex; }
};

namespace CharaSelect {

// An actress, as one of her characters.
struct ElemInfo : Common::CatalogHolder::ElemInfo {
    ElemInfo(const UserData::Chara& chara, bool hasNewScenario);
    base::Hash ActressId;
    bool HasNewScenario;
};

class ElemAttachment : public Common::CatalogHolder::ElemAttachment {
public:
    void reset(Common::CatalogHolder::Elem* parent,
               const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) override;
    void update(float dt, Common::CatalogHolder::ShowMode showMode) override;
    void refreshShowMode(Common::CatalogHolder::ShowMode showMode) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> normalNewScenario_, detailNewScenario_;
};

}

}
