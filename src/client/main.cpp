#include "avatar/HeadsOnScreen.h"
#include "base/Crash.h"
#include "base/Deployment.h"
#include "base/File.h"
#include "base/Log.h"
#include "battle/Battle.h"
#include "core/ServiceLocator.h"
#include "debug/BattleButtons.h"
#include "debug/SkilledPlayer.h"
#include "debug/SmallGamePlayer.h"
#include "engine/Pace.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/Picture.h"
#include "engine/files/Bundle.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "engine/machine/Likeness.h"
#include "engine/machine/Screen.h"
#include "engine/machine/Walk.h"
#include "engine/machine/Window.h"
#include "engine/media/KnownLeaks.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundOutput.h"
#include "engine/widgets/Selectable.h"
#include "net/webapi/Client.h"
#include "net/webapi/Request.h"
#include "screens/catalog/detail/SkillDetailWin.h"
#include "screens/party/PartyEditManager.h"
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

// client --world FOLDER --data FOLDER --server FOLDER [--headless] [--picture FILE] [--walk NUMBER] [--scene NAME]
//
// The world is what the packer has made, the server's folder tells its ports, and NUMBER is an open file over which the
// walk player sends its steps. ./run puts all of it together.

namespace {

using namespace engine;

struct Options {
    std::string world, data, server, picture, scene = "login";
    bool headless = false;
    int walk = -1;
};

Options read(int argc, char** argv) {
    Options o;
    for (int i = 1; i < argc; i++) {
        std::string name = argv[i];
        auto value = [&]() -> std::string {
            if (i + 1 == argc) throw std::runtime_error(name + " needs a value");
            return argv[++i];
        };
        if (name == "--world")
            o.world = value();
        else if (name == "--data")
            o.data = value();
        else if (name == "--server")
            o.server = value();
        else if (name == "--picture")
            o.picture = value();
        else if (name == "--scene")
            o.scene = value();
        else if (name == "--walk")
            o.walk = std::stoi(value());
        else if (name == "--headless")
            o.headless = true;
        else
            throw std::runtime_error("what is " + name + "?");
    }
    if (o.world.empty() || o.data.empty()) throw std::runtime_error("start the game with ./run");
    return o;
}

std::unique_ptr<Walk> startWalk(const Options& options) {
    if (options.walk < 0) return nullptr;
    auto look = [] {
        std::vector<Walk::Sight> sights;
        for (Screen::Sight& sight : Screen::look()) sights.push_back({sight.text, sight.isName, sight.middle, false});
        for (Object* root : World::Instance().roots()) // what has no place on the screen can be waited for, too
            root->visit(false, [&](Object& object) {
                sights.push_back({object.name(), true, {}, object.get<Selectable>() != nullptr});
                return false;
            });
        return sights;
    };
    auto picture = [folder = options.data](const std::string& file) {
        Debug::BattleButtons::hiddenMeanwhile([&] { Screen::savePicture(folder + "/" + file); });
    };
    auto compare = [folder = options.data](const std::string& file, const std::string& copy, const std::string& next) {
        Picture now;
        Debug::BattleButtons::hiddenMeanwhile([&] { now = quarter(Screen::picture()); });
        return compareWithCopy(now, copy, next, folder + "/compared-" + file);
    };
    const auto games = std::make_shared<SmallGamePlayer>();
    const auto advise = [games, player = std::make_shared<SkilledPlayer>()] {
        const std::string move = games->next();
        return move.empty() ? player->next() : move;
    };
    const auto steer = [games] { return games->steer(); };
    auto heads = [](int least) { return Common::Avatar::troubleWithHeads(size_t(least)); };
    return std::make_unique<Walk>(options.walk, Walk::Game{look, picture, advise, steer, heads, compare});
}

// The local server's pages come without TLS, on a port of their own: no browser trusts its root.
std::string whereBrowsersFind(const std::string& address, const std::string& server) {
    const std::string& api = base::Deployment::get().api;
    std::istringstream ports(Files::readText(server + "/ports").value_or(""));
    for (std::string name, port; address.starts_with(api + "/") && ports >> name >> port;)
        if (name == "http") return "http://127.0.0.1:" + port + address.substr(api.size());
    return address;
}

// Some pages tell the server of a change when one leaves them. Ending the game is leaving, too; who can't reach the
// server doesn't wait for long.
void leavePages(World& world) {
    const Ref<WebApi::Client> client = ServiceLocator<WebApi::Client>::InstanceOrNull();
    if (!client) return;
    Pages::Frame::PartyTop::PartyEditManager::Instance()->refresh();
    for (Component* skills : Object::findComponents(typeid(Common::DetailWin::Skill::Body)))
        engine::destroyNow(skills->object());
    const double latest = Time::realtime() + 2;
    do world.frame();
    while (client && client->IsRunning() && Time::realtime() < latest);
}

volatile std::sig_atomic_t isAskedToEnd = 0;

// One game at a time has the data: two would make two accounts, and each would store over the other. The lock goes with
// the process, however that ends.
void take(const std::string& data) {
    umask(077);
    std::filesystem::create_directories(data);
    std::filesystem::permissions(data, std::filesystem::perms::owner_all);
    const int file = open((data + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) throw std::runtime_error("can't write into " + data);
    if (flock(file, LOCK_EX | LOCK_NB) != 0)
        throw std::runtime_error("The game is already running with the data in " + data +
                                 ".\nFor a second player: ./run --data data/second --server data/server");
}

// What the terminal shows, for who has closed it, and that of the game before. Walks keep theirs by themselves.
std::unique_ptr<base::LogListener> keepLog(const std::string& file) {
    std::error_code isFirst;
    std::filesystem::rename(file, file + ".old", isFirst);
    return std::make_unique<base::LogListener>(
        [out = std::make_shared<std::ofstream>(file)](const base::LogLine& line) {
            constexpr int most = 16 << 20; // an error of each frame would fill the disk over night
            if (out->tellp() < most) *out << line.toText() << std::flush;
        });
}

void play(const Options& options) {
    take(options.data);
    base::tellCrashes(options.data + "/crash.txt");
    const auto log = options.walk < 0 ? keepLog(options.data + "/client.log") : nullptr;
    SoundMixer::prepare();
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isAskedToEnd = 1; }); // as a normal end
    base::Deployment::load(options.world + "/deployment.json");
    Files::setFolders(options.data, options.world);
    WebApi::Request::setup(options.server);
    device().openLink = [open = device().openLink, server = options.server,
                         headless = options.headless](const std::string& address) {
        const std::string found = whereBrowsersFind(address, server);
        if (!headless) return open(found);
        // Nobody looks at it, and its server may soon be gone. What stands behind it may be private.
        base::log("a browser would open " + found.substr(0, found.find('?')));
    };

    std::unique_ptr<Window> window;
    if (!options.headless) {
        window.reset(Window::open("Corvanthe"));
        if (!window)
            throw std::runtime_error("there is no display to open a window on; ./run --headless plays without");
        if (const auto icon = base::readFile(options.world + "/pages/icon.png"))
            window->setIcon(readPicture({reinterpret_cast<const uint8_t*>(icon->data()), icon->size()}));
        if (options.walk < 0) device().pictures = desktopPictures();
    }
    std::optional<SoundOutput> sound;
    if (window) sound.emplace();
    Time::setVirtual(!window); // without a window a frame is 1/60 s, however long it really takes
    World world;
    Resources::open(options.world + "/packaged.bundle");
    World::loadScene(options.scene);

    std::unique_ptr<Walk> walk = startWalk(options);
    base::LogListener listener([&](const base::LogLine& line) {
        if (walk && line.type >= base::LogType::Error) walk->report(line.text);
    });
    double before = Time::realtime();
    while (!world.isQuitting() && !isAskedToEnd) {
        if (window && !window->update()) break;
        if (walk && !walk->update(Time::unscaledTime())) break;
        if (!window) {
            world.frame();
            continue;
        }
        double now = Time::realtime();
        // A battle waits for who looks at something else, voices and music with it.
        const bool isStill = window->isAway() && Battle::Instance() && !Pace::isHurried();
        sound->update(isStill);
        if (isStill) {
            usleep(50'000);
            before = Time::realtime();
            continue;
        }
        // Who fights alone on a slow computer can answer what comes in a long frame. Sounds and films go on in full.
        constexpr double Longest = 0.25;
        Time::setLongestStep(Battle::isFighting() && !Battle::isOnline() ? 0.05 : Longest);
        Screen::setDrawn(Pace::isPictureDue() && !window->isHidden());
        world.frame(std::min(now - before, Longest));
        before = now;
        if (Screen::isDrawn()) window->show();
        // A hidden window has no display to wait for, and one without vertical sync waits for the wanted rate: that of
        // the display where none is wanted.
        const bool waitsForDisplay = Screen::verticalSync() && !window->isHidden();
        float rate = window->isAway() ? 20 : waitsForDisplay ? 0 : float(Time::targetFrameRate());
        if (rate < 0) rate = device().refreshRate > 0 ? device().refreshRate : 60;
        if (double rest = rate > 0 ? 1 / double(rate) - (Time::realtime() - now) : 0; rest > 0 && !Pace::isHurried())
            usleep(useconds_t(rest * 1e6));
    }
    if (!options.picture.empty()) Screen::savePicture(options.picture);
    guarded("leaving the pages", [&] { leavePages(world); });
    Screen::finishPictures();
}

}

int main(int argc, char** argv) {
    try {
        play(read(argc, argv));
        Preferences::save();
        return 0;
    } catch (const std::exception& error) {
        fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
