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
class UITextEx;
}

// Small windows that tell what an item is.
namespace Common::ItemWin {

// What they have in common: icon, name and description, and one more line.
class DetailBase : public Sub::UI::SimpleWindow::BodyBase {
public:
    void fields(engine::Fields& f) override;

protected:
    void show(TexClusterForImage::ManagerRoot* texMngr, base::Hash catId, std::function<void()> onClose);

    engine::Ref<::UI::UIButtonEx> closeButton_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> name_, detail_;
};

// With how many the player has.
class ItemDetailWindow : public DetailBase {
public:
    using OnClose = std::function<void(ItemDetailWindow*)>;
    static void create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, base::Hash catId,
                       OnClose onClose);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> title_, amount_;
};

// With where it can be found.
class MaterialDetailWindow : public DetailBase {
public:
    using OnClose = std::function<void(MaterialDetailWindow*)>;
    static void create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, base::Hash catId,
                       OnClose onClose);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> placeList_;
};

// With how many there are to be had.
class RewardItemDetailWindow : public DetailBase {
public:
    using OnClose = std::function<void(RewardItemDetailWindow*)>;
    static Sub::UI::SimpleWindow::SimpleWindow* create(engine::RectTransform* parent, base::Hash catId,
                                                       const std::string& titleKey, int amount, OnClose onClose);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> title_, amount_;
};

}
