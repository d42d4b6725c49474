#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIFlipButton;
}

namespace Pages::Frame::HomeTop::SelectActressWin {

// Whose new scenarios? One character for each actress who has some.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnSubmit = std::function<void(base::Hash charaId)>;
    static void create(TexClusterForImage::ManagerRoot* texMngr, std::vector<base::Hash> aids, OnSubmit onSubmit);
    static base::Hash bestOf(base::Hash actressId); // of the highest rarity; 0: the player has none

    void fields(engine::Fields& f) override;

private:
    void showCharas(TexClusterForImage::ManagerRoot* texMngr, const std::vector<base::Hash>& aids,
                    const OnSubmit& onSubmit);

    engine::Ref<engine::RectTransform> charaRoot_;
    engine::Ref<::UI::UIButtonEx> charaPrefab_; // with a place for her icon
    engine::Ref<::UI::UIFlipButton> closeBtn_;
};

}
