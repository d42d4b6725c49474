/*
 * Plays the game from lines of text: take() sends them to a Walk through a socket pair and calls a
 * frame function until each step is answered. play, measure and the second watch share that loop
 * and differ in the frame function and in what they time. play and measure run on virtual time and
 * count processor time, while both forms of watch switch to the real clock and turn virtual time
 * on again at the end.
 */
#include "benches/GamePlayer.h"
#include "base/Deployment.h"
#include "engine/Pace.h"
#include "engine/Time.h"
#include "engine/drawing/Gpu.h"
#include "engine/files/Bundle.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "net/webapi/Request.h"
#include <GLES3/gl3.h>
#include <chrono>
#include <ctime>
#include <sys/socket.h>
#include <unistd.h>

using namespace engine;

GamePlayer::GamePlayer(std::initializer_list<const char*> server) : GamePlayer(LocalServer::beside()) {
    // The login scene is loaded by now, but these commands reach the server before play() goes
    // through the login.
    for (const char* command : server) server_.command(command);
    play({R"(until Pages_Frame_HomeTop_MainPage tap OK "いいえ" Agreement "始める" "タッチしてスタート")"});
}

GamePlayer::GamePlayer(LocalServer server) : server_(std::move(server)) {
    base::Deployment::load(LocalServer::world() / "deployment.json");
    Files::setFolders(server_.folder() + "/player", LocalServer::world());
    WebApi::Request::setup(server_.folder());
    device().graphics = gpu::deviceName(); // as a window tells it
    Time::setVirtual(true);
    // An optional lets the world start here, after the folders and the virtual clock are set, and
    // not in the initializer list.
    world_.emplace();
    Resources::open(LocalServer::world() / "packaged.bundle");
    World::loadScene("login");
}

static double ownTime() { // other programs don't count
    timespec time;
    // This clock runs only while the calling thread is on a processor, so sleeping and the work of
    // other threads aren't counted either.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

void GamePlayer::take(std::initializer_list<const char*> steps, const std::function<void(int number)>& frame) {
    int line[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, line) != 0) throw std::runtime_error("no line to the game");
    Walk walk(line[1], Walk::Game{look, {}});
    std::string text, answers;
    for (const char* step : steps) text += std::string(step) + "\n";
    text += "pause 1000000\n"; // else it waits for more
    if (write(line[0], text.data(), text.size()) < 0) throw std::runtime_error("the line is closed");
    for (const char* step : steps) {
        // One read can bring several answers: after "ok\nok\n" the first step ends, the erase
        // leaves "ok\n", and the second step ends without a frame. Any other text is thrown
        // together with its step.
        for (int i = 0; !answers.starts_with("ok\n"); ++i) {
            if (!answers.empty()) throw std::runtime_error(std::string(step) + ": " + answers);
            walk.update(Time::unscaledTime());
            frame(i);
            char answer[4096];
            // A waiting recv would block the thread that also runs walk.update, so the answer
            // could never be written.
            const ssize_t size = recv(line[0], answer, sizeof answer, MSG_DONTWAIT);
            if (size > 0) answers.append(answer, size_t(size));
        }
        answers.erase(0, 3);
    }
    close(line[0]);
}

double GamePlayer::play(std::initializer_list<const char*> steps) {
    double longest = 0;
    take(steps, [&](int number) {
        // number starts again at 0 with each step, so its frames 0, 30, 60 and so on are drawn and
        // left out of the longest time.
        Screen::setDrawn(number % 30 == 0);
        const double begin = ownTime();
        world_->frame();
        if (!Screen::isDrawn()) longest = std::max(longest, ownTime() - begin);
    });
    return longest;
}

GamePlayer::Frames GamePlayer::measure(bool isDrawn, std::initializer_list<const char*> steps) {
    Frames frames;
    take(steps, [&](int) {
        Screen::setDrawn(isDrawn);
        const double begin = ownTime();
        world_->frame();
        if (isDrawn) glFinish();
        const double taken = ownTime() - begin;
        frames.longest = std::max(frames.longest, taken);
        frames.slow += taken > Frames::Slow;
    });
    return frames;
}

static double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// On a display that shows 60 pictures a second.
void GamePlayer::showFrame(double& before) {
    const double time = now();
    Screen::setDrawn(Pace::isPictureDue());
    // The exchange stores this frame's start and gives the previous one. After a pause of 0.4
    // seconds the game still advances by only 0.25.
    world_->frame(std::min(time - std::exchange(before, time), 0.25));
    glFinish();
    // With 5 ms of work about 11.7 ms are left to sleep. The test for more than zero also keeps a
    // negative rest out of the unsigned useconds_t.
    if (const double rest = time + 1 / 60.0 - now(); rest > 0 && !Pace::isHurried()) usleep(useconds_t(rest * 1e6));
}

double GamePlayer::watch(const std::function<bool()>& isSo) {
    const double begin = now();
    Time::setVirtual(false);
    for (double before = begin; !isSo();) {
        showFrame(before);
        if (now() - begin > 60) throw std::runtime_error("that never comes");
    }
    Time::setVirtual(true);
    return now() - begin;
}

double GamePlayer::watch(std::initializer_list<const char*> steps) {
    const double begin = now();
    Time::setVirtual(false);
    // The lambda is mutable because before has to carry the last start from one frame to the next.
    take(steps, [this, before = begin](int) mutable { showFrame(before); });
    Time::setVirtual(true);
    return now() - begin;
}

std::vector<Walk::Sight> GamePlayer::look() {
    std::vector<Walk::Sight> sights;
    for (Screen::Sight& sight : Screen::look()) sights.push_back({sight.text, sight.isName, sight.middle});
    for (Object* root : World::Instance().roots())
        root->visit(false, [&](Object& object) {
            sights.push_back({object.name(), true, {}});
            return false;
        });
    return sights;
}
