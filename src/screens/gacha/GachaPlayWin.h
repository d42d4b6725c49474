#pragma once
#include "screens/gacha/GachaManager.h"
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

namespace Pages::Frame::GachaTop::GachaPlayWin {

// Asks whether the player really wants to draw, and says what it costs.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Question {
        std::shared_ptr<GachaManager> gachaMngr;
        GachaManager::CostType costType;
        bool isBulk;
        std::string msgFormatId;
        std::function<bool()> checkExpireAt; // tells the player itself where it is too late
        std::function<void()> onSubmit;
    };
    static void create(Question question);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texManager, const Question& question);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> yesBtn_, noBtn_;
    engine::Ref<engine::RectTransform> sizeRoot_;
    float marginH_ = 100; // above and below the text
    engine::Ref<TexClusterForImage::ImageWithTexCluster> bannerImg_;
    engine::Ref<::UI::UITextEx> descLbl_;
};

}
