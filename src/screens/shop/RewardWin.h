#pragma once
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"
#include "ui/windows/Toast.h"

namespace UI {
class UIImageEx;
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}
namespace UserData {
class BaseWithLvData;
}
namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonRewardIdType;
class CommonRewardType;
class CommonTreasureType;
}
}
namespace engine {
class CanvasGroup;
class ParticleSystem;
}

// Where every way ends on which the player gets something: she sees what it was.
namespace Common::RewardWin {

// A row, and what marks it.
struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    struct DetailInfo {
        bool IsCleard = false, IsCurrent = false; // a current one lights up
        float PlayEffectTime = -1;                // seconds after the row came
        std::function<void()> OnPlayEffect = {};
    };
    ElemInfo(base::Hash catId, int64_t amount, std::optional<DetailInfo> detail = {})
        : Detail(std::move(detail)), uid_(catId), amount_(amount) {}
    ElemInfo(std::shared_ptr<UserData::BaseWithLvData> data, int64_t amount, std::optional<DetailInfo> detail = {});

    base::Hash CatId() const override { return uid_; }
    int64_t Amount() const { return amount_; }
    const UserData::Chara* CharaData4IconOV() const override;
    const UserData::Wep* WepData4IconOV() const override;
    const UserData::Equip* EquipData4IconOV() const override;
    const std::shared_ptr<UserData::BaseWithLvData>& Data() const { return data_; }
    std::optional<DetailInfo> Detail;

private:
    base::Hash uid_;
    int64_t amount_;
    std::shared_ptr<UserData::BaseWithLvData> data_; // the owned piece that it became; null: none
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    engine::Ref<::UI::UITextEx> name_; // may be missing
    engine::Ref<::UI::NumericText::CountUpFx> amount_;
    engine::Ref<::UI::UIImageEx> check_;
    engine::Ref<engine::ParticleSystem> particle_; // may be missing
    engine::Ref<engine::CanvasGroup> canvas_;
    float elapsedTime_ = 0;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem, PageLayout::BaseHolders::ElemTemplate> {
public:
    void setup(TexClusterForImage::ManagerRoot* texManager);
    void push(const Info& info) { pushBack(info); }
    static void openDetail(const ElemInfo& info);

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param,
                  PageLayout::BaseHolders::InnerElemData* elem) override;
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   PageLayout::BaseHolders::InnerElemData* elem) override;
};

// What the player got, from whatever tells it.
struct Rwd {
    struct Entry {
        base::Hash catalogId;
        int64_t amount = 0, uniqId = 0; // uniqId: of the very weapon or gear; 0: none
    };
    std::vector<Entry> entries;
    std::vector<std::string> notes; // what she had already, and what it became

    Rwd() = default;
    explicit Rwd(const WebApi::Records<WebApi::Decoder::CommonRewardType>& rewards);
    explicit Rwd(const WebApi::Records<WebApi::Decoder::CommonTreasureType>& treasures);
    explicit Rwd(const WebApi::Records<WebApi::Decoder::CommonRewardIdType>& rewardIds); // of actresses' titles
};

// A tap that was meant for what lies behind would close a window unread that comes a moment later.
engine::Stream<engine::Unit> withoutTapsBefore(const engine::Stream<engine::Unit>& windows);

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Rewards = WebApi::Records<WebApi::Decoder::CommonRewardType>;
    using Treasures = WebApi::Records<WebApi::Decoder::CommonTreasureType>;
    using Action = std::function<void()>;

    // `onClose` runs once, whichever way the player takes. Without a parent it opens over the present page.
    struct Options {
        Action onClose = {};
        engine::RectTransform* parent = nullptr;
        bool isRewardsUpdated = true; // the player's state has them already
        Toast::Mode toastMode = Toast::Mode::Normal;
        std::string desc = {};
        std::string prefabName = "RewardWindow";
    };
    static void create(const std::string& title, TexMngr* texMngr, const Rwd& rewards, const Options& options);

    static void createForScenario(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                                  engine::RectTransform* parent = nullptr);
    static void createForStageClear(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                                    engine::RectTransform* parent = nullptr);
    static void createForOtherReward(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                                     engine::RectTransform* parent = nullptr);
    static void createForShop(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                              engine::RectTransform* parent = nullptr);
    static void createForBingo(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                               engine::RectTransform* parent = nullptr);
    static void createForDropRwd(TexMngr* texMngr, const Treasures& treasures, Action onClose,
                                 engine::RectTransform* parent = nullptr);
    static void createForFrontierAccumuBonus(TexMngr* texMngr, const Rewards& rewards, Action onClose,
                                             engine::RectTransform* parent = nullptr);
    static void createForCountDown(TexMngr* texMngr, const Rwd& inboxes, const std::string& desc, Action onClose,
                                   engine::RectTransform* parent = nullptr);
    static void createForActressTitle(TexMngr* texMngr,
                                      const WebApi::Records<WebApi::Decoder::CommonRewardIdType>& rewardIds,
                                      Action onClose, engine::RectTransform* parent = nullptr,
                                      Toast::Mode toastMode = Toast::Mode::Normal);

    // Several at once: in a window, or in a message where she wants no windows.
    static void tellNotes(const std::vector<std::string>& notes, Action cb, engine::RectTransform* parent);

    // Tells what she had already, warns of gold or energy beyond what she can hold, then calls back.
    static void openOverFlowWindow(const Rwd& rewards, Action cb, engine::RectTransform* parent, bool isRewardsUpdated);

    using BodyBase::setup;
    void setup(TexMngr* texManager, const std::string& title, const Rwd& rewards, const Options& options);
    void fields(engine::Fields& f) override;

private:
    static void openWindow(const std::string& title, TexMngr* texMngr, const Rwd& rewards, const Options& options);
    void fitTo(int count);

    engine::Ref<::UI::UITextEx> titleText_, descText_; // the latter may be missing
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<ScrollHolder> holder_;
};

}
