#pragma once
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}
namespace UserData {
class Chara;
}

namespace Common::CharaDetailWin::Resume {

// What a character wrote about herself.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    static void create(TexClusterForImage::ManagerRoot* texMngr, CharaPtr chara);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, const UserData::Chara& chara);
    // Month and day, which any of the splitter's characters parts. Without one there is no day.
    static std::pair<std::string, std::string> splitBirthday(const std::string& birthday, const std::string& splitter);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<::UI::UITextEx> createAt_, ruby_, name_, birthmonth_, birthday_, age_, hight_, blood_, job_, hobby_,
        goal_, reason_, appeal_, cv_;
    engine::Ref<::UI::UIButtonEx> close_;
};

}
