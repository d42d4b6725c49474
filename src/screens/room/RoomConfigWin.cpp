#include "screens/room/RoomConfigWin.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"

namespace Pages::Frame::BattleRoom {

COMPONENT(SelectBtnLst)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;

static engine::RectTransform* over(engine::RectTransform* parent) {
    return parent ? parent : FramePageController::WindowRoot();
}

// --- one of several

void SelectBtnLst::fields(engine::Fields& f) { f("buttons_", buttons_); }

void SelectBtnLst::setup(int index) {
    choose(index);
    for (size_t i = 0; i < buttons_.size(); i++) buttons_[i]->onClick.add([this, i] { choose(int(i)); });
}

void SelectBtnLst::choose(int index) {
    index_ = index;
    for (size_t i = 0; i < buttons_.size(); i++) buttons_[i]->setInteractable(int(i) != index);
}

// --- the conditions of a room

namespace RoomConfigWin {

COMPONENT(SwitchBtn)
COMPONENT(Body)

void SwitchBtn::fields(engine::Fields& f) {
    f("body_", body_);
    f("activeVis_", activeVis_);
    f("inactiveVis_", inactiveVis_);
}

void SwitchBtn::setup(bool value) {
    change(value);
    body_->onClick.add([this] { change(!value_); });
}

void SwitchBtn::change(bool value) {
    value_ = value;
    for (const auto& each : activeVis_) each->setActive(value);
    for (const auto& each : inactiveVis_) each->setActive(!value);
}

void ConfigStatus::openErrorWin(std::optional<int64_t> status, engine::RectTransform* parent) {
    if (isSucress(status)) return;
    const bool isWord = State(int32_t(*status)) == State::CommentInNgWord;
    SimpleDialog::tell({Configs::getMessageStr(isWord ? "SYSTEM_MSG_ROOMLIST_WIN_ERROR_NGWORD"
                                                      : "SYSTEM_MSG_ROOMLIST_WIN_ERROR_INVALID"),
                        Configs::getMessageStr("SYSTEM_MSG_ROOMLIST_WIN_ERROR_TITLE"), over(parent)});
}

base::Value::Map Body::Setting::toRequest() const {
    return {{"multi_level_range", multiLvRange},
            {"level_range", playerLvRange},
            {"access_level", entryLvRange},
            {"comment", comment},
            {"tags", base::Value::map({{"rank", tagRank}, {"round", tagRound}})}};
}

void Body::fields(engine::Fields& f) {
    f("playerLvBtn_", playerLvBtn_);
    f("multiLvBtn_", multiLvBtn_);
    f("entryLvBtn_", entryLvBtn_);
    f("receptionClassBtn_", receptionClassBtn_);
    f("receptionLepsBtn_", receptionLepsBtn_);
    f("messageEntry_", messageEntry_);
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("createModeObj_", createModeObj_);
    f("changeModeObj_", changeModeObj_);
}

// A list, where its value stands, and under which name the device keeps it.
struct Body::Choice {
    SelectBtnLst* list;
    int Setting::* value;
    const char* key;
};

std::vector<Body::Choice> Body::choices() {
    return {{playerLvBtn_, &Setting::playerLvRange, "MRCW_playerLvRange"},
            {multiLvBtn_, &Setting::multiLvRange, "MRCW_multiLvRange"},
            {entryLvBtn_, &Setting::entryLvRange, "MRCW_entryLvRange"},
            {receptionClassBtn_, &Setting::tagRank, "MRCW_reception_class"},
            {receptionLepsBtn_, &Setting::tagRound, "MRCW_reception_leps"}};
}

void Body::create(bool isCreateMode, Submit onSubmit, std::function<void()> onClose,
                  std::optional<Setting> defaultSetting, engine::RectTransform* parent) {
    SimpleWindow::create<Body>(over(parent), "BtlRoom_RoomConfigWin",
                               {.size = engine::Vector2{680, 1200},
                                .backButtonCallback = SimpleWindow::closing(onClose),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(isCreateMode, defaultSetting, onSubmit, onClose); });
}

void Body::setup(bool isCreateMode, const std::optional<Setting>& defaultSetting, const Submit& onSubmit,
                 const std::function<void()>& onClose) {
    for (const Choice& choice : choices())
        choice.list->setup(defaultSetting ? *defaultSetting.*choice.value : AppInfo::loadInteger(choice.key, 0));
    messageEntry_->CharacterLimit(Singleton<DefinesTableAccessor>::Instance()->roomCommentMaxLength);
    messageEntry_->setText(defaultSetting ? defaultSetting->comment : "");
    closeBtn_->onClick.add([=, this] {
        if (onClose) onClose();
        close();
    });
    confirmBy(submitBtn_);
    submitBtn_->onClick.add([=, this] {
        Setting setting;
        for (const Choice& choice : choices()) {
            setting.*choice.value = choice.list->Index();
            AppInfo::saveInteger(choice.key, choice.list->Index());
        }
        setting.comment = messageEntry_->Text();
        onSubmit(setting);
        close();
    });
    for (const auto& each : createModeObj_) each->setActive(isCreateMode);
    for (const auto& each : changeModeObj_) each->setActive(!isCreateMode);
}

}

// --- for which rooms the player looks

namespace RoomRefineWin {

COMPONENT(Body)

constexpr const char *classKey = "MRRW_reception_class", *lepsKey = "MRRW_reception_leps";

base::Value Body::Setting::tags() const { return base::Value::map({{"rank", tagRank}, {"round", tagRound}}); }

void Body::fields(engine::Fields& f) {
    f("receptionClassBtn_", receptionClassBtn_);
    f("receptionLepsBtn_", receptionLepsBtn_);
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
}

void Body::create(Submit onSubmit, std::optional<Setting> defaultSetting, engine::RectTransform* parent) {
    SimpleWindow::create<Body>(over(parent), "BtlRoom_RoomRefineWin",
                               {.size = engine::Vector2{640, 600},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(defaultSetting, onSubmit); });
}

void Body::setup(const std::optional<Setting>& defaultSetting, const Submit& onSubmit) {
    receptionClassBtn_->setup(defaultSetting ? defaultSetting->tagRank : AppInfo::loadInteger(classKey, 0));
    receptionLepsBtn_->setup(defaultSetting ? defaultSetting->tagRound : AppInfo::loadInteger(lepsKey, 0));
    closeBtn_->onClick.add([this] { close(); });
    confirmBy(submitBtn_);
    submitBtn_->onClick.add([=, this] {
        const Setting setting{receptionClassBtn_->Index(), receptionLepsBtn_->Index()};
        AppInfo::saveInteger(classKey, setting.tagRank);
        AppInfo::saveInteger(lepsKey, setting.tagRound);
        onSubmit(setting);
        close();
    });
}

}

}
