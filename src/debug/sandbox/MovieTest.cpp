// A film out of the client's own folder. It begins paused.
#include "scenario/stage/Movie.h"
#include "app/Configs.h"
#include "assets/Loader.h"
#include "base/Convert.h"
#include "core/ComponentEx.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

class MovieTest : public ComponentEx {
public:
    static constexpr const char* FILE_NAME = "Video30秒（仮）.usm";

    // Follows the progress of the load for the label and starts the chain of load, preload and
    // play. Each step begins when the one before has given its value.
    void started() override {
        using Common::Movie::Player;
        const auto status = std::make_shared<IO::Loader::DownLoadStatus>();
        status->OnUpdateAsObservable().bindTo(*this).subscribe([this](float progress) { progress_ = progress; });
        // The player is static, so the pause can be set before there is a film; play() at the end
        // of the chain then finds it paused.
        Player::pause(true);
        dispose_ = Player::load(Configs::LocalHostDownloadBase() + "/" + FILE_NAME, transform(), status)
                       .flatMap([](engine::Unit) { return Player::preload(); })
                       .flatMap([](engine::Unit) { return Player::play(); })
                       .subscribe();
    }
    // The player does not belong to this component and would otherwise outlive it.
    void destroyed() override { Common::Movie::Player::delete_(); }

    void immediateGui() override {
        using engine::Gui, Common::Movie::Player;
        Gui::beginArea({4, 0, 256, 640});
        Gui::label("接続先 : " + base::toText(progress_));
        // Lets go of the whole chain, at whichever step it is; stop below speaks to the player and
        // leaves the chain alone.
        if (Gui::button("cancel", {Gui::minHeight(40)})) dispose_ = nullptr;
        // Turns the present state round, so the first press lets the film run.
        if (Gui::button("pause", {Gui::minHeight(40)})) Player::pause(!Player::IsPause());
        if (Gui::button("stop", {Gui::minHeight(40)})) Player::stop();
        Gui::endArea();
    }

private:
    float progress_ = 0;
    engine::Serial dispose_; // the load, and the film after it
};

}

COMPONENT(Sandbox::MovieTest)
