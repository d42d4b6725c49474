/*
 * Declares a window body that shows one title and lets the player wear it, with the static create
 * calls as the way in and setup run on the built body.
 */
#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

namespace Common::DetailWin::Title {

// A title, which the player can wear from here.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnDecide = std::function<void(base::Hash title)>;
    // Takes the game's own texture manager and goes on to the overload below.
    static void create(engine::RectTransform* parent, base::Hash title, OnDecide onDecide);
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, base::Hash title,
                       OnDecide onDecide);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, base::Hash title,
               OnDecide onDecide);
    void fields(engine::Fields& f) override;

private:
    // Runs after the player's yes; onDecide may be empty.
    void wear(base::Hash title, const OnDecide& onDecide);

    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<::UI::UITextEx> desc_;
    engine::Ref<::UI::UIButtonEx> decideBtn_, closeBtn_;
};

}
