#pragma once
#include "ui/lists/ScrollHolder.h"
#include <array>

namespace Common::OptionWin {

class DetailCompenent;

// The rows of the option window. Each has a record, and is shown by a widget of the record's kind.
namespace ScrollHolder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    enum class Type {
        Label,
        Folder,
        Blank,
        Slider,
        SliderAndSwitch,
        Switch,
        PushButton,
        SelectButton,
        SelectNumber,
        BattleUiCustom,
        InstallButton,
        AcountButton,
        TitleButton,
        RestoreButton
    };
    // Of a choice. Which of them is the present value's is found by reading `id` twice, as a place and as a value, so
    // their order must be its own inverse: 2 1 0, or 0 2 1.
    struct ButtonSetting {
        int id = 0;
        std::string label;
    };
    using Reply = std::function<void(int value)>; // with what counts from now on; may be missing

    explicit ElemInfo(Type type, std::string label = "") : type(type), label(std::move(label)) {}

    Type type;
    std::string label, detail;
    int id = 0; // the present value
    float slider = 0;
    std::vector<int> limit; // of a number the least and the most; of a folder which ones are open
    std::vector<ButtonSetting> setting;
    std::function<void(int value, const Reply& reply)> onChange; // shown only when the reply comes
    std::function<void(float value)> onSlider;
    std::function<void(int id)> onId;
    std::function<void()> onAction;
    int inFolderId = inFolderId_g; // 0: it stands alone

    // All records that are made in between lie in the folder.
    static void beginFolder(int id) { inFolderId_g = id; }
    static void endFolder() { inFolderId_g = 0; }

private:
    static inline int inFolderId_g = 0;
};
using Row = std::shared_ptr<ElemInfo>;

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType, TexClusterForImage::ManagerRoot*) override {}
    void destroyed() override { dropWidget(); }
    void fields(engine::Fields& f) override;

protected:
    using Base = PageLayout::BaseHolders::Elem<ElemInfo>;
    void onHoldingBegin() override;
    void onHolding(const InputSystem::FingerInput::DraggedParam& param) override;
    void onHoldingEnd() override;
    void onFreed() override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    void dropWidget();

    std::array<engine::Ref<DetailCompenent>, 14> prefabs_; // by type
    float indent_ = 20;                                    // of what lies in a folder
    engine::Ref<DetailCompenent> component_;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void push(const Row& row) { pushBack(row); }
    float distance() const { return ViewPos() * length(); } // of the view from the list's top
    void setDistance(float distance) { resetViewPos(length() > 0 ? std::min(distance / length(), 1.f) : 0); }

private:
    float length() const { return rangeMovable_->Range().RangeTop() - rangeMovable_->Range().RangeBottom(); }
};

}

}
