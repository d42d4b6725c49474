#include "screens/home/profile/Header.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "core/StringUtil.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/Unit.h"
#include "net/webapi/records/User.h"
#include "platform/Native.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/home/MainPage.h"
#include "screens/home/profile/CaptainBirthday.h"
#include "screens/home/profile/SelectTitleWin.h"
#include "screens/home/profile/TextEntry.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/home/User_LevelTableAccessor.h"
#include "tables/home/User_Multi_LevelTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/GaugeBar.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/AutoLineFeedForUITextEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::HomeTop::CfgMenu {

COMPONENT(Gauge)
COMPONENT(Header)

using base::Hash;
using namespace WebApi::Decoder::Api;

// --- a level

void Gauge::fields(engine::Fields& f) {
    f("label_", label_);
    f("gauge_", gauge_);
}

static float rateOf(int64_t value, int64_t most) {
    return std::clamp(float(value) / float(std::max<int64_t>(most, 1)), 0.f, 1.f);
}

void Gauge::setup(int64_t srcValue, int64_t desValue, OnMax onGaugeMax) {
    onGaugeMax_ = std::move(onGaugeMax);
    if (label_) label_->setTargetValue(srcValue);
    if (gauge_) gauge_->setValue(rateOf(srcValue, desValue));
}

void Gauge::update(float dt, int64_t value, std::optional<int64_t> maxValue) {
    if (label_) label_->setTargetValue(value);
    if (!gauge_ || !maxValue) return;
    const float goal = rateOf(value, *maxValue);
    gauge_->setValue(goal + (gauge_->Value() - goal) * std::pow(0.5f, dt / GAUGE_EASING_HL));
    if (gauge_->Value() >= 1 && onGaugeMax_) onGaugeMax_();
}

void Gauge::setValue(float value) {
    if (gauge_) gauge_->setValue(value);
}

// --- who she is

void Header::fields(engine::Fields& f) {
    f("pidLbl_", pidLbl_);
    f("plIcon_", plIcon_);
    f("nameLbl_", nameLbl_);
    f("commenLbl_", commenLbl_);
    f("comLine_", comLine_);
    f("playerLvLbl_", playerLvLbl_);
    f("playerExpLbl_", playerExpLbl_);
    f("multiLvLbl_", multiLvLbl_);
    f("multiExpLbl_", multiExpLbl_);
    f("plTitleImg_", plTitleImg_);
    f("cngCharaBtn_", cngCharaBtn_);
    f("plNameBtn_", plNameBtn_);
    f("plCmntBtn_", plCmntBtn_);
    f("plTitleBtn_", plTitleBtn_);
    f("idCopyBtn_", idCopyBtn_);
    f("birthdayBtn_", birthdayBtn_);
    f("totalLoginCnt_", totalLoginCnt_);
}

static UserData::User& user() { return UserStatus::Instance()->userData; }
static std::string orHint(const std::optional<std::string>& written, const char* hint) {
    return written && !written->empty() ? *written : Configs::getMessageStr(hint);
}

void Header::setup(const MainPage& page, TexMngr* texMngr) {
    using Entry = TextEntry::Body;
    idCopyBtn_->onClick.add([] {
        Native::CopyToClipboard(base::format("{0:D10}", user().UserCode()));
        Common::Toast::tell("TOAST_MSG_CLIPBOAD_COPY");
    });
    setupLevels();
    pidLbl_->setValue(double(user().UserCode()), true);

    nameLbl_->setText(orHint(user().Name(), "P_CFG_MSG_MENU_NO_NAME"));
    plNameBtn_->onClick.add([this] {
        Entry::create(Entry::Mode::Name, user().Name().value_or(""),
                      engine::whileAlive(*this, [this](const std::string& name) { changeName(name); }));
    });
    comLine_->forceSetFormatedText(orHint(user().Comment(), "P_CFG_MSG_MENU_NO_COMMENT"));
    plCmntBtn_->onClick.add([this] {
        Entry::create(Entry::Mode::Comment, user().Comment().value_or(""),
                      engine::whileAlive(*this, [this](const std::string& comment) { changeComment(comment); }));
    });

    plIcon_->setup(texMngr);
    showRental();
    cngCharaBtn_->onClick.add([this, texMngr] { changeRental(texMngr); });

    plTitleImg_->setup(texMngr);
    loadTitleIcon(user().Title());
    plTitleBtn_->onClick.add([this, texMngr] {
        const engine::Ref<Header> self(this);
        SelectTitleWin::Body::create(
            texMngr,
            [self](Hash title) {
                if (self) self->changeTitle(title);
            },
            [self](Hash title) {
                if (self) self->loadTitleIcon(title);
            });
    });

    const auto days = page.HomeInfo() ? page.HomeInfo().TotalLoginDays() : std::nullopt;
    totalLoginCnt_->setText(
        base::format(Configs::getMessageStr("P_CFG_MSG_MENU_TOTAL_LOGIN_CNT"), days ? std::to_string(*days) : ""));
    showBirthday();
    birthdayBtn_->onClick.add([this] { changeBirthday(); });
}

void Header::setupLevels() {
    playerLvLbl_->setTargetValue(user().Level(), true);
    const auto levels = Singleton<User_LevelTableAccessor>::Instance();
    const auto* level = levels->get(std::min(int(user().Level()), levels->getMaxLevel()));
    playerExpLbl_->setup(user().Exp(), level ? level->nextExp : 0);
    multiLvLbl_->setTargetValue(user().MultiLevel(), true);
    const auto multiLevels = Singleton<User_Multi_LevelTableAccessor>::Instance();
    const auto* multi = multiLevels->get(std::min(int(user().MultiLevel()), multiLevels->getMaxMultiLevel()));
    multiExpLbl_->setup(user().MultiExp(), multi ? multi->nextExp : 0);
}

engine::RectTransform* Header::dialogRoot() const { return transform()->parent()->parent()->object()->rect(); }

void Header::tell(const char* message) const {
    Sub::UI::SimpleWindow::SimpleDialog::tell({Configs::getMessageStr(message), "", dialogRoot()});
}

// --- name and comment

void Header::changeName(const std::string& name) {
    Game::gcCollect();
    if (TextEntry::Body::isBlank(name)) return tell("SYSTEM_MSG_EMPTY_CHANGE_NAME");
    WebApi::Caller::api_user_set_name({{"new_name", name}})
        .bindTo(*this)
        .subscribe(Common::connecting([this](const User::SetName& answer) {
            const auto result = answer.Result();
            if (result.Status() != 0) return tell("SYSTEM_MSG_ERROR_CHANGE_NAME");
            if (!result.Profile()) return;
            user().setName(result.Profile().Name().value_or(""));
            nameLbl_->setText(orHint(user().Name(), "P_CFG_MSG_MENU_NO_NAME"));
        }));
}

void Header::changeComment(const std::string& comment) {
    WebApi::Caller::api_user_set_comment({{"new_comment", StringUtil::removeLineBreak(comment)}})
        .bindTo(*this)
        .subscribe(Common::connecting([this](const User::SetComment& answer) {
            const auto result = answer.Result();
            if (result.Status() != 0) return tell("SYSTEM_MSG_ERROR_CHANGE_COMMENT");
            if (!result.Profile()) return;
            user().setComment(result.Profile().Comment().value_or(""));
            comLine_->forceSetFormatedText(orHint(user().Comment(), "P_CFG_MSG_MENU_NO_COMMENT"));
        }));
}

// --- her title

void Header::loadTitleIcon(Hash title) {
    const std::string image = Singleton<Title_BaseTableAccessor>::Instance()->getImage(title);
    plTitleImg_->load(image, image);
}

void Header::changeTitle(Hash title) {
    Game::gcCollect();
    if (title == user().Title()) return;
    const std::string key = Singleton<Title_BaseTableAccessor>::Instance()->getKeyFromHash(title).value_or("");
    WebApi::Caller::api_user_set_title({{"title_id", key}})
        .bindTo(*this)
        .subscribe(Common::connecting([this, title](const User::SetTitle&) {
            user().setTitle(title);
            loadTitleIcon(title);
        }));
}

// --- whom other players borrow

static std::shared_ptr<UserData::Unit> rental() {
    const auto party = UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Rental, 0);
    return party ? party->getPlayerSetting(0) : nullptr;
}

void Header::showRental() {
    const auto unit = rental();
    if (unit && unit->Character()) plIcon_->load(*unit->Character());
}

void Header::changeRental(TexMngr* texMngr) {
    const auto unit = rental();
    const std::shared_ptr<UserData::Chara> before = unit ? unit->Character() : nullptr;
    const engine::Ref<Header> self(this);
    const auto submit = [self](Hash id) {
        const auto* chara = UserStatus::Instance()->characterList.find(id);
        const auto slot = rental();
        if (!chara || !slot) return;
        const std::string key = Singleton<Chara_BaseTableAccessor>::Instance()->getKeyFromHash(id).value_or("");
        WebApi::Caller::api_party_modify({{"party_type", "rental"},
                                          {"party_number", 0},
                                          {"slots", base::Value::list({base::Value::map({{"unit_id", key}})})}})
            .subscribe();
        slot->reset(*chara, false);
        if (self) self->showRental();
    };
    const auto onClose = [self, before, level = before ? before->LvData().Lv() : 0] {
        Game::gcCollect();
        const auto slot = rental();
        const auto now = slot ? slot->Character() : nullptr;
        if (self && now && before && now->Id() == before->Id() && now->LvData().Lv() != level) self->showRental();
    };
    Common::SelectCatWin::Body::show(texMngr, {.onSubmit = submit, .onClose = onClose, .data = before});
}

// --- her birthday at home

void Header::showBirthday() {
    const base::DateTime day = user().getFreeBirthday();
    birthdayBtn_->setLabel(base::format(Configs::getMessageStr("P_CFG_MSG_MENU_BIRTHDAY"), day.month(), day.day()));
}

void Header::changeBirthday() {
    namespace Birthday = BirthdayInputWin;
    const engine::Ref<Header> self(this);
    const auto stored = [self](bool isOk, int month, int day) {
        if (!self || !isOk) return;
        user().setFreeBirthday(2020, month, day); // a leap year
        self->showBirthday();
        Common::Toast::tell("P_CFG_MSG_MENU_BIRTH_INPUT_WIN_SUBMIT_TOAST");
    };
    Birthday::CaptainBirthdayConfirmWindow::Body::create(dialogRoot(), [self, stored] {
        if (!self) return;
        const base::DateTime now = user().getFreeBirthday();
        Birthday::CaptainBirthdayInputWindow::Body::create(now.month(), now.day(), stored, self->dialogRoot());
    });
}

}
