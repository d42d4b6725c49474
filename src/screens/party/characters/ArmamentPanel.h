#pragma once
#include "screens/catalog/Gear.h"
#include "ui/controls/SelectBtnBase.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}

namespace Pages::Frame::ArmamentTop::SubPages::CharaList {

// What the selected character wears. A tap on a piece opens the window that changes it.
class ArmamentPanel : public ComponentEx {
public:
    using CharaPtr = Common::Gear::CharaPtr;
    using Category = Common::Gear::Category;
    using UpdateParam = std::function<void(const CharaPtr& chara, Category category, bool isLevelUp)>;

    void setup(TexClusterForImage::ManagerRoot* texMngr, UpdateParam updateParam); // once
    void setCharacter(const CharaPtr& chara);
    void fields(engine::Fields& f) override;

private:
    struct IconBtn {
        engine::Ref<::UI::UIButtonEx> button;
        engine::Ref<::UI::UIImageEx> empty; // may be missing
        engine::Ref<Common::CatalogIcon::AutoHandler> icon;
        void fields(engine::Fields& f);
    };
    struct Worn { // as it was when the window opened
        int64_t uniqueId = 0;
        int lv = 0, maxLv = 0;
    };
    std::array<IconBtn*, 4> buttons() { return {&weapLBtn_, &weapSBtn_, &equipABtn_, &equipLBtn_}; } // Gear::Slots
    std::array<Worn, 4> worn() const;
    void openSel(Category category);
    void resetIcons();

    IconBtn equipABtn_, equipLBtn_, weapSBtn_, weapLBtn_;
    CharaPtr chara_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    UpdateParam updateParam_;
};

// Goes from one option to the next, and shows what belongs to it.
class ChangeBtn : public Common::UI::SelectBtnBase {
public:
    void setup(int mode, std::function<void(int index)> onChanged) { setupCore(mode, std::move(onChanged)); }
    void refreshVis() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> obj_;
};

}
