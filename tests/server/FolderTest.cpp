/*
 * Starts real clients, launchers and servers on folders of their own and checks how they share
 * them, by exit codes, logs, locks and file contents. The clients are started first, then sent a
 * line to walk, and their answers are awaited last. Locks and settings are polled, because the
 * processes start and end in their own time. The certificate test spoils files while its server is
 * down and compares the server's certificate across restarts.
 */
#include "base/Deployment.h"
#include "base/File.h"
#include "launcher/LocalServer.h"
#include <fcntl.h>
#include <fstream>
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

std::string program(const char* name) { return LocalServer::world().parent_path() / "bin" / name; }

struct Folder {
    // mkdtemp fills in the X's inside the temporary string itself; that string lives until the end
    // of the statement, long enough for the result to be copied into path.
    Folder() { path = mkdtemp((fs::temp_directory_path() / "corvanthe-folder-XXXXXX").string().data()); }
    ~Folder() { fs::remove_all(path); }
    fs::path path;
};

// Tries the lock without waiting. A missing file counts as free, so a false answer also shows that
// the file exists. Closing the file gives up a lock just won, so asking doesn't keep it from
// others.
bool isFree(const fs::path& lock) {
    const int file = open(lock.c_str(), O_RDWR | O_CLOEXEC);
    const bool isFree = file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0;
    close(file);
    return isFree;
}

// What two impatient clicks do.
TEST(Folder, BelongsToOneGameAtATime) {
    Folder data;
    LocalServer server = LocalServer::beside();
    Process games[2];
    // Both games get the same player folder and log, and neither is waited for before the other
    // has started, so they really compete for it.
    for (Process& game : games) {
        game.start({program("client"), "--world", LocalServer::world(), "--data", data.path / "player", "--server",
                    server.folder(), "--headless", "--walk", "{line}"},
                   data.path / "log");
        game.send("until Install tap Agreement \"始める\" \"タッチしてスタート\"");
    }
    std::string answers[2];
    for (int i : {0, 1}) games[i].receive(answers[i], 120);
    // Either may win. If game 0 says "ok", second is 1 and game 1 must have ended; otherwise
    // second is 0 and game 1 must be the one that says "ok".
    const int second = answers[0] == "ok";
    EXPECT_EQ(answers[1 - second], "ok");
    EXPECT_EQ(answers[second], "it has ended");
    EXPECT_EQ(games[second].wait(), 1);
    EXPECT_NE(base::readFile(data.path / "log")->find("already running"), std::string::npos);
    server.command("accounts 1");
    // No file or folder of the player may give rights to the group or others: mode 0600 passes,
    // 0644 doesn't.
    for (const auto& entry : fs::recursive_directory_iterator(data.path / "player"))
        EXPECT_EQ(entry.status().permissions() & (fs::perms::group_all | fs::perms::others_all), fs::perms::none)
            << entry.path();
}

TEST(Folder, KeepsItsServerAsLongAsAnybodyPlays) {
    Folder data;
    const fs::path server = data.path / "server";
    // Starts a launcher with its own player folder but the common server folder, then waits up to
    // 60 seconds (600 times 0.1) for its settings to appear. It returns after that time even if
    // they don't.
    auto play = [&](const char* player) {
        Process game;
        game.start({program("launcher"), "--bin", program(""), "--world", LocalServer::world(), "--data",
                    data.path / player, "--server", server, "--headless"},
                   data.path / "log");
        for (int i = 0; i < 600 && !fs::exists(data.path / player / "settings"); i++) usleep(100'000);
        return game;
    };
    Process first = play("first"), second = play("second");
    EXPECT_FALSE(isFree(server / "lock"));
    first.terminate();
    first.wait();
    // A server that wrongly ends with its first player needs a moment to do so; checking at once
    // could miss it.
    sleep(2);
    EXPECT_FALSE(isFree(server / "lock")) << "the second still plays on it";
    second.kill(); // at whatever moment
    // Nobody is left now, so the lock has up to 10 seconds to come free.
    for (int i = 0; i < 100 && !isFree(server / "lock"); i++) usleep(100'000);
    EXPECT_TRUE(isFree(server / "lock"));
}

// Who builds a newer one while it is open: its data need that one.
TEST(Folder, AsksForTheNewerGameThatLiesInIt) {
    Folder data;
    const fs::path game = data.path / "bin/libgame.so";
    fs::create_directory(game.parent_path());
    fs::create_symlink(program("libgame.so"), game);
    LocalServer server = LocalServer::beside();
    server.command("delay 5 on server/status");
    // The client inherits this variable, so its loader looks for libgame.so through the link in
    // this folder. It is unset right after the start so that later processes don't inherit it.
    setenv("LD_LIBRARY_PATH", game.parent_path().c_str(), 1);
    Process client;
    client.start({program("client"), "--world", LocalServer::world(), "--data", data.path / "player", "--server",
                  server.folder(), "--headless", "--walk", "{line}"},
                 data.path / "log");
    unsetenv("LD_LIBRARY_PATH");
    for (int i = 0; i < 600 && !fs::exists(data.path / "player/settings"); i++) usleep(100'000);
    // This removes just the link. Writing without removing it first would follow the link and
    // overwrite the real library.
    fs::remove(game);
    std::ofstream(game) << "a newer one";
    client.send("wait \"遊ぶには更新が必要です。\"");
    std::string answer;
    client.receive(answer, 120);
    EXPECT_EQ(answer, "ok");
}

// Clocks go wrong, and files are lost and copied about: the server makes new certificates instead of lasting trouble.
TEST(Folder, GetsCertificatesThatHold) {
    LocalServer server = LocalServer::beside();
    const auto settings = base::Deployment::read(LocalServer::world() / "deployment.json");
    const fs::path folder = server.folder(), root = folder / settings.root.value_or("root.crt"),
                   own = folder / settings.pins.front(), key = own.string() + ".key";
    // Moves the start of both certificates a day ahead and signs them anew with one fresh key. The
    // root also gets that key as its own, so the signatures still fit and the date is what is
    // wrong.
    auto bornTomorrow = [&] {
        std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> signer(EVP_EC_gen("P-256"), EVP_PKEY_free);
        for (const fs::path& file : {root, own}) {
            FILE* in = fopen(file.c_str(), "r");
            std::unique_ptr<X509, decltype(&X509_free)> one(PEM_read_X509(in, nullptr, nullptr, nullptr), X509_free);
            fclose(in);
            X509_gmtime_adj(X509_getm_notBefore(one.get()), 86400);
            if (file == root) X509_set_pubkey(one.get(), signer.get());
            // Signing has to come last, because the signature covers the date and the public key.
            X509_sign(one.get(), signer.get(), EVP_sha256());
            FILE* out = fopen(file.c_str(), "w");
            PEM_write_X509(out, one.get());
            fclose(out);
        }
    };
    // Copied before the root is lost and the server makes new files, so that it can later serve as
    // the key that doesn't fit.
    const std::string foreignKey = *base::readFile(key);
    server.down();
    fs::remove(root);
    server.up();
    const std::string good = *base::readFile(own);
    server.down();
    server.up();
    EXPECT_EQ(*base::readFile(own), good) << "nothing was wrong with it";

    const std::pair<const char*, std::function<void()>> troubles[] = {
        {"not valid yet", bornTomorrow},
        {"another key", [&] { std::ofstream(key) << foreignKey; }},
        {"no key", [&] { std::ofstream(key) << "-----BEGIN"; }},
        {"no certificate", [&] { std::ofstream(own) << ""; }},
    };
    for (const auto& [name, spoil] : troubles) {
        const std::string before = *base::readFile(own);
        server.down();
        spoil();
        server.up();
        EXPECT_NE(*base::readFile(own), before) << name;
        // A restart with nothing spoiled in between must keep the certificate, or the server would
        // make a new one at every start.
        server.down();
        const std::string after = *base::readFile(own);
        server.up();
        EXPECT_EQ(*base::readFile(own), after) << name << ": these hold";
    }
}

}
