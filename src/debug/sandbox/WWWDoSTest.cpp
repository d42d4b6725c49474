// Loads the queue of server calls, switches the Wi-Fi, and keeps the last warnings and errors in sight.
#include "app/AppInfo.h"
#include "base/Convert.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "core/ServiceLocator.h"
#include "engine/machine/Device.h"
#include "engine/machine/LogLines.h"
#include "engine/widgets/Gui.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include <algorithm>

namespace Sandbox {

using engine::Gui;

class WWWDoSTest : public ComponentEx {
public:
    void started() override;
    void immediateGui() override;

    void send();
    void play();
    void stop();
    void swithWifi(bool on);
    std::string addApiLog(const std::string& line) { return apiLog_.add(line); }

private:
    // The newest lines, the newest first.
    struct Ring {
        static constexpr size_t Most = 20;
        std::vector<std::string> lines = {};
        size_t count = 0; // since it was cleared

        std::string add(const std::string& line) {
            if (lines.size() < Most)
                lines.push_back(line);
            else
                lines[count % Most] = line;
            std::string all;
            for (size_t i = 0; i < lines.size(); ++i) all += lines[(count - i) % lines.size()] + "\n";
            ++count;
            return all;
        }
    };

    static RpcQueue& queue() { return *ServiceLocator<RpcQueue>::Instance(); }
    void showSending();
    void showNetwork();
    static void showText(engine::Vector2& position, const std::string& text);

    int32_t sendCounter_ = -1, apiDelayTime_ = 0;
    engine::Vector2 scrollPositionApi_, scrollPositionWifi_;
    std::string msgApi_, intervalStrApi_ = "1", apiDelayStrTime_ = "0", msgLog_;
    Ring apiLog_, log_;
    engine::Serial handleApi_;
    bool isWifi_ = false;
};

void WWWDoSTest::started() {
    queue().predicable([](WebApi::Client&) {});
    engine::logLines().bindTo(*this).subscribe([this](const base::LogLine& line) {
        if (line.type == base::LogType::Error || line.type == base::LogType::Warning) msgLog_ = log_.add(line.text);
    });
    send(); // the controls appear once it has run
}

void WWWDoSTest::send() {
    queue().sequential(engine::whileAlive(*this, [this](WebApi::Client&) { ++sendCounter_; }));
}

void WWWDoSTest::play() {
    stop();
    msgApi_.clear();
    apiLog_ = {};
    const auto interval = base::tryParse<float>(intervalStrApi_);
    const float seconds = interval ? std::max(0.01f, *interval) : 0; // also for NaN
    intervalStrApi_ = base::toText(seconds);
    apiDelayTime_ = std::max(base::tryParse<int32_t>(apiDelayStrTime_).value_or(0), 0);
    apiDelayStrTime_ = base::toText(apiDelayTime_);
    handleApi_ = engine::interval(0, seconds).subscribe([this](int64_t) { send(); });
}

void WWWDoSTest::stop() {
    handleApi_ = nullptr;
    queue().dropAllRequests();
}

void WWWDoSTest::swithWifi(bool on) {
    isWifi_ = on;
    AppInfo::IsWifiConnection(on);
}

void WWWDoSTest::immediateGui() {
    Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
    if (sendCounter_ < 0) return;
    Gui::beginArea({4, 0, 256, 512});
    showSending();
    Gui::endArea();
    Gui::beginArea({260, 0, 460, 512});
    showNetwork();
    Gui::endArea();
}

void WWWDoSTest::showText(engine::Vector2& position, const std::string& text) {
    position = Gui::beginScrollView(position, {Gui::maxHeight(290), Gui::expandHeight(false)});
    Gui::textArea(text, {Gui::expandHeight(true)}); // what is typed there is forgotten
    Gui::endScrollView();
}

void WWWDoSTest::showSending() {
    Gui::label("webapi:左:通信間隔 右:サーバー遅延");
    showText(scrollPositionApi_, msgApi_);
    intervalStrApi_ = Gui::textField(intervalStrApi_, {Gui::minHeight(48)});
    if (Gui::button("start", {Gui::minHeight(48)})) play();
    if (Gui::button("stop", {Gui::minHeight(48)})) stop();
}

void WWWDoSTest::showNetwork() {
    static constexpr const char* states[] = {"通信できない", "3G/4G接続", "wifi接続"};
    Gui::label(std::string("wifi : ") + states[int(engine::device().reachability())]);
    showText(scrollPositionWifi_, msgLog_);
    apiDelayStrTime_ = Gui::textField(apiDelayStrTime_, {Gui::minHeight(48)});
    if (Gui::button("log clear", {Gui::minHeight(48)})) {
        msgLog_.clear();
        log_ = {};
    }
    if (Gui::button(isWifi_ ? "wifi:on" : "wifi:off", {Gui::minHeight(48)})) swithWifi(!isWifi_);
}

}

COMPONENT(Sandbox::WWWDoSTest)
