#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI::BtmCatHolder::Holder {
struct ElemInfo;
class SkillHolder;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UserData {
class Chara;
}

namespace Common::SkillSelectWin {

// Chooses one of the special skills that an actress's characters bring. It changes nothing itself.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    using OnSubmit = std::function<void(base::Hash skill)>;
    static void create(engine::RectTransform* parent, CharaPtr chara, OnSubmit onSubmit);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, const CharaPtr& chara, OnSubmit onSubmit);
    static std::vector<base::Hash>
    skillsFor(const UserData::Chara& chara); // of all her characters, the first ones first
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::BtmCatHolder::Holder::SkillHolder> holder_;
    engine::Ref<::UI::UIButtonEx> submitBtn_;
    std::shared_ptr<UI::BtmCatHolder::Holder::ElemInfo> lastSelInfo_;
};

}
