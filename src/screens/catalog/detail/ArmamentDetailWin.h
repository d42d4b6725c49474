#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::DetailWin::ScrollHolder {
class ScrollHolder;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}
namespace UserData {
class Arma;
}

namespace Common::DetailWin::Armament {

using ArmaPtr = std::shared_ptr<UserData::Arma>;

// All about a weapon or a piece of equipment, and what it can become.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, ArmaPtr piece, std::function<void()> onClose);
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, ArmaPtr piece,
                       std::function<void()> onClose);
    // One that nobody owns: new, with all its skills and these memory cards. A memory card opens a window of its own.
    static void create(engine::RectTransform* parent, base::Hash id, const std::vector<base::Hash>& memocas,
                       std::function<void()> onClose);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, ArmaPtr piece, std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    void addPassiveSkills(const UserData::Arma& piece);
    void addMemocas(const UserData::Arma& piece);
    void addEvolution(const ArmaPtr& piece);

    engine::Ref<::UI::UITextEx> devName_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> devIcon_;
    engine::Ref<::UI::UITextEx> name_;
    engine::Ref<ScrollHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}
