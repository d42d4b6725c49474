/*
 * Declares the window that fits a memory card into a slot of a piece and the window that asks
 * which card has to give way. They do not call each other; callers join them through the callbacks
 * given to create().
 */
#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace UserData {
class Arma;
}

namespace Pages::Frame::ArmamentTop::SubPages::ArmamentList::MemocaWindow {

// A memory card, before it is put into its place in a piece.
class DetailWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    using ArmaPtr = std::shared_ptr<UserData::Arma>;
    static void create(TexManager* texMngr, base::Hash mcId, ArmaPtr armaData, int slotIndex,
                       std::function<void()> onSubmit, engine::RectTransform* parent); // null: over the page
    using BodyBase::setup;
    // armaData is shared, not copied: submitting changes this very piece. slotIndex must be one of
    // its slots, and onSubmit runs after the change.
    void setup(TexManager* texMngr, base::Hash mcId, const ArmaPtr& armaData, int slotIndex,
               const std::function<void()>& onSubmit);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_, cautionLbl_;
    engine::Ref<::UI::UIButtonEx> cancelBtn_, submitBtn_;
};

}

namespace Pages::Frame::Laboratory::SubPages::Memoca::MemocaWin {

// Which of the two cards of a piece is to go.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnSubmit = std::function<void(int slot, Body* window)>; // the window stays open
    // ids holds the present cards in slot order, because the position of the pressed one is passed
    // to onSubmit as the slot.
    static void create(TexClusterForImage::ManagerRoot* texManager, std::vector<base::Hash> ids, OnSubmit onSubmit);
    void fields(engine::Fields& f) override;

private:
    // This list and the next two belong together by index: button, icon and name of one card. The
    // fill loop is bounded by the icons, so the other two must not be shorter.
    std::vector<engine::Ref<::UI::UIButtonEx>> memocaBtn_;
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> memocaIcon_;
    std::vector<engine::Ref<::UI::UITextEx>> memocaName_;
    engine::Ref<::UI::UIButtonEx> closeButton_;
};

}
