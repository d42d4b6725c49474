#pragma once
#include "core/ComponentEx.h"

namespace Common::MiniAlertMark {
class Handler;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
}

// Leads to the festa while one is open, and tells how much is new there.
namespace Pages::Frame::QuestTop::FestaBtn {

class Body : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, int unreadCnt);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> btn_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> image_;
    engine::Ref<Common::MiniAlertMark::Handler> alertMark_;
};

// Its place in a page.
class Handle : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, int unreadCnt);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> bodyPrefab_, body_;
};

}
