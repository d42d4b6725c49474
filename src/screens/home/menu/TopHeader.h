#pragma once
#include "screens/home/menu/BannerList.h"
#include "ui/marks/MiniAlertMark.h"

namespace Common::ResourceBar {
class Root;
}
namespace Common::UI {
class SimpleFadable;
}
namespace WebApi::Decoder {
class CommonLobbyType;
}

// Above the characters: banners, resources, and buttons for what happens at home.
namespace Pages::Frame::HomeTop::Menu::TopHeader {

using TexMngr = TexClusterForImage::ManagerRoot;
using Festa = WebApi::Decoder::CommonFestaType;
using Refresh = std::function<void(int amount)>; // of the mark on a button

class DefBtn : public ComponentEx {
public:
    using Mark = Common::MiniAlertMark::Body;

    virtual void setup(std::function<void()> onTapped, bool vis, Mark::Mode alertMode, int alertNum);
    virtual void update(float dt, bool vis);
    void setAlertNum(int amount);
    ::UI::UIButtonEx* Body() const { return button_; }
    void fields(engine::Fields& f) override;

protected:
    void setupCore(std::function<void()> onTapped, bool vis, Mark::Mode alertMode, int alertNum);

private:
    engine::Ref<Common::UI::SimpleFadable> fadable_;
    engine::Ref<::UI::UIButtonEx> button_;
    engine::Ref<Common::MiniAlertMark::Handler> alertMark_;
    bool isInit_ = false;
};

// To the festa: with its picture, and until when.
class FestaBtn : public DefBtn {
public:
    struct VisObj {
        bool caseOpen = false;
        engine::Ref<engine::Object> obj;
        void fields(engine::Fields& f);
    };
    void setup(std::function<void()>, bool, Mark::Mode, int) override; // needs a festa
    void setup(TexMngr* texMngr, const Festa& fesData);
    void update(float dt, bool vis) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> image_;
    engine::Ref<::UI::UITextEx> periodLbl_;
    std::vector<VisObj> visObj_;
    Festa fesData_;
};

// To the rooms that the player is invited to, while there are any.
class InviteBtn : public DefBtn {
public:
    using Join = std::function<void(const WebApi::Decoder::CommonLobbyType& lobby)>;
    void setup(std::function<void()>, bool, Mark::Mode, int) override; // needs to know where they lead
    void setup(TexMngr* texMngr, int inviteNum, Join onInviteBtn);
    void update(float dt, bool vis) override;

private:
    static constexpr float AskSec = 10;
    void ask();

    int inviteNum_ = 0;
    float sinceAsked_ = 0;
};

class Root : public ComponentEx {
public:
    struct ScenaAlertInfo {
        base::Hash charaId; // 0: nobody whom the player has
        int alertNum = 0;
    };
    struct SetupInfo {
        TexMngr* texMngr = nullptr;
        std::function<void()> onDressBtn;
        int inviteNum = 0;
        InviteBtn::Join onInviteBtn;
        int missionNum = 0;
        std::function<void(Refresh)> onMissionBtn;
        int bingoNum = 0;
        std::function<void(Refresh)> onBingoBtn;
        BannerList::Records bannerList;
        std::function<void(base::Hash)> onBannerChange;
        std::vector<base::Hash> unreadScenarioActress;
        Festa festaData;
    };

    void setup(const SetupInfo& info);
    void update(float dt, bool vis);
    void setScenaAlertInfo(ScenaAlertInfo info) { scenaAlInfo_ = info; }
    void setBingoVisible(bool b) { isBingoVisible_ = b; }
    void setMissionNum(int amount) const { missionBtn_->setAlertNum(amount); }
    void refreshBtnTuto();
    void fields(engine::Fields& f) override;

private:
    void setupBanners(const SetupInfo& info);
    void turnPage(float dt, bool vis);

    engine::Ref<Common::UI::SimpleFadable> fadable_;
    engine::Ref<DefBtn> scenarioBtn_, missionBtn_, bingoBtn_;
    engine::Ref<::UI::UIButtonEx> toDressBtn_;
    std::array<float, 2> msnBtnPosY_{-100, -200}; // without banners, and below them
    engine::Ref<engine::RectTransform> msnRct_;
    engine::Ref<InviteBtn> inviteBtn_;
    engine::Ref<FestaBtn> festaBtn_;
    engine::Ref<BannerList::Holder> bannerList_;
    float bannerAutoNextSec_ = 0; // 0: banners don't turn by themselves
    engine::Ref<Common::ResourceBar::Root> resourceBar_;
    std::optional<ScenaAlertInfo> scenaAlInfo_;
    float bannerNextCount_ = 0;
    bool isBingoVisible_ = false;
};

}
