#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class AutoLineFeedForUITextEx;
class GaugeBar;
class UIButtonEx;
class UITextEx;
namespace NumericText {
class CountUpFx;
class Root;
}
}
namespace Pages::Frame::HomeTop {
class MainPage;
}

namespace Pages::Frame::HomeTop::CfgMenu {

// A number that counts up, and how far it is on its way, as a bar. Either may be missing.
class Gauge : public ComponentEx {
public:
    using OnMax = std::function<void()>;
    void setup(int64_t srcValue, int64_t desValue, OnMax onGaugeMax = nullptr);
    void update(float dt, int64_t value, std::optional<int64_t> maxValue);
    void setValue(float value);
    void fields(engine::Fields& f) override;

private:
    static constexpr float GAUGE_EASING_HL = 0.2f; // seconds for half of the way
    engine::Ref<::UI::NumericText::CountUpFx> label_;
    engine::Ref<::UI::GaugeBar> gauge_;
    OnMax onGaugeMax_;
};

// Who the player is, as others see her, and how she changes it.
class Header : public ComponentEx {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    void setup(const MainPage& page, TexMngr* texMngr);
    void loadTitleIcon(base::Hash title);
    void fields(engine::Fields& f) override;

private:
    void setupLevels();
    void changeName(const std::string& name);
    void changeComment(const std::string& comment);
    void changeTitle(base::Hash title);
    void changeRental(TexMngr* texMngr);
    void showRental();
    void changeBirthday();
    void showBirthday();
    void tell(const char* message) const;
    engine::RectTransform* dialogRoot() const;

    engine::Ref<::UI::NumericText::Root> pidLbl_;
    engine::Ref<Common::CatalogIcon::AutoHandler> plIcon_;
    engine::Ref<::UI::UITextEx> nameLbl_, commenLbl_;
    engine::Ref<::UI::AutoLineFeedForUITextEx> comLine_;
    engine::Ref<::UI::NumericText::CountUpFx> playerLvLbl_, multiLvLbl_;
    engine::Ref<Gauge> playerExpLbl_, multiExpLbl_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> plTitleImg_;
    engine::Ref<::UI::UIButtonEx> cngCharaBtn_, plNameBtn_, plCmntBtn_, plTitleBtn_, idCopyBtn_, birthdayBtn_;
    engine::Ref<::UI::UITextEx> totalLoginCnt_;
};

}
