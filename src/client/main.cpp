#include "base/Deployment.h"
#include "base/Log.h"
#include "engine/Bundle.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/Time.h"
#include "engine/Walk.h"
#include "engine/World.h"
#include "net/webapi/Request.h"

// client --world FOLDER --data FOLDER --server FOLDER [--headless] [--picture FILE] [--walk NUMBER] [--scene NAME]
//
// The world is what the packer has made, the server's folder tells its ports, and NUMBER is an open file over which the
// walk player sends its steps. ./run puts all of it together.
namespace {

using namespace engine;

struct Options {
    std::string world, data, server, picture, scene = "game";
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
        for (Object* root : World::Instance().roots())
            root->visit(false, [&](Object& object) {
                sights.push_back({object.name(), true, {}});
                return false;
            });
        return sights;
    };
    auto picture = [](const std::string&) { throw std::runtime_error("nothing is drawn yet"); };
    return std::make_unique<Walk>(options.walk, Walk::Game{look, picture});
}

void play(const Options& options) {
    base::Deployment::load(options.world + "/deployment.json");
    Files::setFolders(options.data, options.world);
    WebApi::Request::setup(options.server);

    Time::setVirtual(true); // there is no window yet that would set the pace
    World world;
    Resources::open(options.world + "/packaged.bundle");
    World::loadScene(options.scene);

    std::unique_ptr<Walk> walk = startWalk(options);
    base::LogListener listener([&](const base::LogLine& line) {
        if (walk && line.type >= base::LogType::Error) walk->report(line.text);
    });
    while (!world.isQuitting()) {
        if (walk && !walk->update(Time::unscaledTime())) break;
        world.frame();
    }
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
