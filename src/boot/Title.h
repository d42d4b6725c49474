#pragma once
#include "core/ComponentEx.h"

class PreGame_Title_BaseTableAccessor;

namespace Title {

class TitleUI;

// The root of the scene "title": background and call of the day, the terms for whoever has not agreed yet, and the
// login, which makes an account where there is none.
class Title : public ComponentEx {
public:
    static constexpr const char* DEFAULT_BG_TEMPLATE_NAME = "jp/title/gtl_0000";
    static constexpr const char* DEFAULT_TITLECALL_ID = "titlecall";

    void checkTerms();
    void transitionScene();
    static void getTitleResourceName(std::string& bgTemplateName, std::string& titlecallId);

    void created() override;
    void started() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine setupImple();
    engine::Routine loadBgTemplate(std::string name);
    void loggedIn(bool isSucceeded);
    void toInstallation();

    engine::Ref<TitleUI> ui_;
};

}
