#include "base/Deployment.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/media/KnownLeaks.h"
#include "packer/GameServer.h"
#include "packer/Lists.h"
#include "packer/Models.h"
#include "packer/Note.h"
#include "packer/Proof.h"
#include "packer/RewardPages.h"
#include "packer/Server.h"
#include "packer/Stubs.h"
#include "packer/ViewerSheets.h"
#include "packer/checks/Check.h"
#include "packer/checks/References.h"
#include "packer/checks/Rows.h"
#include "packer/checks/Wardrobe.h"
#include "tables/TableContent.h"
#include <fcntl.h>
#include <iostream>
#include <sys/file.h>

// packer --print CLASS: writes the template that a component gets as long as nobody draws it; from the root of the
// project. packer --orders, --numbers, --functions: what enemies' actions are made of, what numbers of tables mean, and
// what scripts can call, as docs/orders.md, docs/numbers.md and docs/functions.md have it. packer CONTENT WORLD: makes
// what client and server read from what people write. Files that would stay the same aren't touched.
//
//     deployment.json        settings of client and server
//     theme                  colours, sizes and pictures that all screens share
//     packaged/              what the client has before any download
//     bundles/NAME/          an asset bundle each
//     pictures/              pictures that are loaded by name: a bundle of that name for each
//     tables/                master data, for the bundle of tables; what belongs to a feature lies in its folder
//     files/                 plain files that the client fetches: music, movies
//     pages/                 pages for the browser
//     server/                what only the game server knows, such as newcomer.json: what an account begins with
namespace {

namespace fs = std::filesystem;
using packer::Asset;
using packer::attempt;

constexpr const char* BodyController = "allStatesAnimationController";

// Who begins while another one packs the same world waits for it: two players may start at one moment.
void waitForOthers(const fs::path& world) {
    fs::create_directories(world);
    const int file = open((world / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666); // closed as this ends
    if (file >= 0) flock(file, LOCK_EX);
}

void pack(const fs::path& content, const fs::path& world) {
    waitForOthers(world);
    const packer::Note note(content, world);
    if (note.isStillSo()) return;
    bool isWarned = false;
    const base::LogListener listener([&](const base::LogLine&) { isWarned = true; });
    note.keepBundles();

    base::Deployment::load(content / "deployment.json");
    packer::readTheme(content / "theme");

    const fs::path cache = world / "cache";
    const fs::file_time_type begin = fs::file_time_type::clock::now();
    packer::drawAhead(content, cache);
    packer::Server server(world);
    for (const fs::path& file : base::filesBelow(content / "tables")) attempt([&] { packer::jsonIn(file); });
    attempt([&] {
        std::vector<Asset> tables;
        auto packed = TableContent::packAll(content / "tables");
        packer::checkDefines(content, packed.at("defines.json"));
        for (auto& [name, bytes] : packed) tables.push_back({name + ".bytes", "text", std::move(bytes)});
        server.addBundle("binaryTableAssets", tables);
    });
    attempt([&] { packer::checkNewcomer(content); });

    attempt([&] { packer::readMotionTables(content / "tables"); });
    std::vector<Asset> motions; // they join the controller that all bodies share
    for (const fs::path& folder : base::entriesIn(content / "bundles"))
        if (std::vector<Asset> assets = packer::makeAssets(folder, cache); folder.filename() == BodyController)
            motions = std::move(assets);
        else
            server.addBundle(folder.filename(), assets);
    motions.push_back(packer::bodyController(motions));
    server.addBundle(BodyController, motions);
    if (fs::exists(content / "pictures"))
        for (Asset& picture : packer::makeAssets(content / "pictures", cache)) {
            picture.path = fs::path(picture.path).filename();
            attempt([&] { server.addBundle(fs::path(picture.path).stem(), {picture}); });
        }
    // The client names these; who has nothing to put into them needs no folder.
    for (const char* name : {"tableAssets", "scriptAssets", "battleAssets", "pageAssets", "gameSceneAssets"})
        if (!fs::exists(content / "bundles" / name)) server.addBundle(name, {});
    for (const fs::path& file : base::entriesIn(content / "files"))
        attempt([&] {
            if (file.extension() == ".cpk" && fs::is_directory(file))
                server.addFile(file.filename(), packer::soundArchive(file));
            else
                server.addFile(file.filename(), base::bytesOf(packer::textIn(file)));
        });
    attempt([&] { packer::checkPackagedTables(content, server.names()); });
    std::vector<Asset> packaged = packer::makeAssets(content / "packaged", cache);
    for (const char* name : {"login", "title", "install", "game", "game2", "restart"})
        if (fs::path scene = content / "packaged/scenes" / (std::string(name) + ".scene"); !fs::exists(scene))
            attempt([&] { throw packer::ContentError(scene, "is missing: the game goes through this scene"); });
    packaged.push_back(server.internalBundles());
    // Pages that walks begin in. Nothing in the game leads there.
    if (fs::path scenes = content.parent_path() / "tests/scenes"; fs::exists(scenes))
        for (Asset& scene : packer::makeAssets(scenes, cache)) {
            scene.path = "scenes/" + scene.path;
            packaged.push_back(std::move(scene));
        }
    attempt([&] { packer::checkInclusions(content); });
    packer::endIfWrong();

    // The game finds nothing of this before all of it is right.
    const base::Bytes packagedBytes = packer::bundleOf("packaged", packaged);
    const fs::path unchecked = world / "packaged.unchecked";
    packer::write(unchecked, packagedBytes);
    auto bundles = server.bundles();
    bundles.emplace_back("packaged", unchecked);
    packer::checkTemplates(content, bundles);
    const packer::KnownRows rows(content, server.names());
    attempt([&] { packer::checkSounds(content, rows); });
    attempt([&] { packer::checkEnemies(content, rows); });
    attempt([&] { packer::checkReferences(content, rows); });
    attempt([&] { packer::checkRows(content, rows); });
    attempt([&] { packer::checkWardrobe(rows); });
    attempt([&] { packer::checkScripts(content, rows); });
    fs::remove(unchecked);
    packer::endIfWrong();

    packer::write(world / "packaged.bundle", packagedBytes);
    packer::write(world / "deployment.json", base::bytesOf(packer::textIn(content / "deployment.json")));
    packer::writeForGameServer(content, world);
    server.writeLists(); // at once: who sees the old prices mustn't pay the new ones
    for (const fs::path& page : base::filesBelow(content / "pages"))
        packer::write(world / "pages" / fs::relative(page, content / "pages"), base::bytesOf(packer::textIn(page)));
    packer::writeRewardPages(content, world);
    packer::writeViewerSheets(content, world);
    if (fs::path film = content.parent_path() / "tests/scenes/redblue.bytes"; fs::exists(film)) // for sandbox/MovieTest
        packer::write(world / "Video30秒（仮）.usm", base::bytesOf(packer::textIn(film)));
    packer::removeUnwritten(world / "pages");
    packer::removeUnwritten(world / "assets", std::chrono::hours(24));
    packer::forgetOlder(cache, begin);
    note.write(isWarned);
}

}

int main(int argc, char** argv) {
    try {
        if (argc == 2 && argv[1] == std::string("--orders")) return std::cout << packer::orderList(), 0;
        if (argc == 2 && argv[1] == std::string("--numbers")) return std::cout << packer::numberList(), 0;
        if (argc == 2 && argv[1] == std::string("--functions")) return std::cout << packer::functionList(), 0;
        if (argc != 3) {
            std::cerr << "packer CONTENT WORLD\npacker --print CLASS\npacker --orders\npacker --numbers\npacker "
                         "--functions\n";
            return 2;
        }
        if (std::string(argv[1]) == "--print") {
            packer::readTheme("content/theme");
            std::cout << packer::printedStub(argv[2]);
            return 0;
        }
        pack(argv[1], argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
