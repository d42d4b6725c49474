/*
 * Plays a film in a UI image, of which instance_g holds the current one. The stages are load(),
 * which gives the player its file, preload(), which waits until it is ready and leaves the film's
 * size in movieInfo_, and play(), which uses up that size, lays out the image and follows the film
 * to its end. Each is a Done, so loadAndPlay() can chain them. The functions of Player reach the
 * shared image for callers that don't hold it.
 */
#include "scenario/stage/Movie.h"
#include "engine/RectTransform.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "engine/sound/MovieMaterial.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Layout.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Common::Movie {

COMPONENT(Image)

using engine::MoviePlayer;
using engine::nextFrame;
using engine::Routine;

static engine::Ref<Image> instance_g;

Image* Image::Instance() { return instance_g; }

void Image::created() {
    instance_g = this;
    auto need = [this]<class T>(engine::Ref<T>& part) {
        part = get<T>();
        if (!part) part = object()->template add<T>();
    };
    need(image_);
    need(movieMtl_);
    need(insideChecker_);
    need(aspectRatioFitter_);
    movieMtl_->material = engine::Material::named("Engine/Texture"); // it doesn't mind the image's black
    engine::Picture black(1, 1); // until the first picture comes, a frame after the image
    black.rgba = {0, 0, 0, 255};
    movieMtl_->material->setMainTexture(new engine::Texture2D(std::move(black), "black"));
    movieMtl_->playOnStart = movieMtl_->loop = false;
    movieMtl_->player().setLoop(false);
    image_->setMaterial(movieMtl_->material);
    image_->setColour({0, 0, 0, 1});
    image_->setEnabled(false);
    image_->setForceCutoffRaycast(true);
    // The old setting is kept for destroyed(), so the change lasts as long as the component and
    // not just while a film runs.
    lastSleepSetting_ = std::exchange(engine::device().sleepTimeout, -1);
}

void Image::destroyed() {
    // The ground is a sibling of the image and wouldn't go with its object; around_ is a child and
    // does.
    engine::destroy(ground_);
    engine::device().sleepTimeout = lastSleepSetting_;
    // Another Image may have taken the place in the meantime, and that one has to stay.
    if (instance_g.get() == this) instance_g = nullptr;
}

void Image::setFileName(const std::string& path) {
    localPath_ = path;
    movieMtl_->player().setFile(path);
}

void Image::stop() { movieMtl_->player().stop(); }
void Image::pause(bool sw) { movieMtl_->player().pause(sw); }
bool Image::IsPause() const { return movieMtl_->player().isPaused(); }

void Image::delete_() {
    stop();
    engine::destroy(ground_);
    engine::destroy(object());
}

// --- from the file to its end

Done Image::load(const std::string& name, Status status, Manifest manifest) {
    return IO::AsyncAssetLoader::installAssetAsync(name, std::move(status), false, std::move(manifest))
        .bindTo(*this)
        .map([this](const std::string& path) { setFileName(path); });
}

Done Image::preload() {
    return Done::fromRoutine([this](engine::Observer<engine::Unit> observer, auto) { return preparing(observer); })
        .bindTo(*this);
}

Routine Image::preparing(engine::Observer<engine::Unit> observer) {
    if (localPath_.empty()) {
        // Completes without a value, so in loadAndPlay() the step to play() has nothing to go on
        // and no film starts.
        observer.complete();
        co_return;
    }
    MoviePlayer& player = movieMtl_->player();
    player.prepare();
    while (!observer.isDisposed() && player.status() != MoviePlayer::Status::Ready) {
        if (player.status() == MoviePlayer::Status::Error) {
            observer.complete(); // there is nothing to play
            co_return;
        }
        co_await nextFrame();
    }
    movieInfo_ = engine::Vector2{static_cast<float>(player.width()), static_cast<float>(player.height())};
    observer.yield({});
}

// A film at least as wide as high is turned on an upright screen: 1920x1080 on 1080x1920 gets a
// size of 1920x1080 and an angle of -90. Otherwise it keeps the screen's size and stays upright.
Image::Layout Image::layoutOf(engine::Vector2 movie, engine::Vector2 screen, bool isAutoRotate) {
    if (isAutoRotate && screen.x < screen.y && movie.x >= movie.y) return {{screen.y, screen.x}, -90};
    return {screen, 0};
}

Done Image::play() {
    return Done::fromRoutine([this](engine::Observer<engine::Unit> observer, auto) { return playing(observer); })
        .bindTo(*this);
}

void Image::lay(engine::Vector2 movie, engine::Vector2 screen) {
    const Layout layout = layoutOf(movie, screen, isAutoRotate_);
    using Mode = engine::AspectFitter::Mode;
    // The parent isn't turned with the film, so fitting into it would measure the wrong sides. The
    // height is then the screen's short side and sets the width: 1080 at 16:9 gives 1920.
    aspectRatioFitter_->setMode(layout.angle != 0 ? Mode::HeightControlsWidth : Mode::FitInParent);
    aspectRatioFitter_->setRatio(movie.x / movie.y);
    engine::RectTransform* rect = image_->rectTransform();
    rect->setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect->setPivot({0.5f, 0.5f});
    rect->setAnchoredPosition({0, 0});
    rect->setSizeDelta(layout.size);
    rect->setLocalRotation(engine::Quaternion::euler({0, 0, layout.angle}));
    ground_->rect()->setSizeDelta(screen);
    // It is a child of the image and turns with it; a square of the longer side covers the screen
    // either way.
    around_->rect()->setSizeDelta({std::max(screen.x, screen.y), std::max(screen.x, screen.y)});
}

// Black, beside a film of another shape than the screen's. A tap there is one on the film.
void Image::layGround() {
    engine::destroy(ground_); // that of the film before
    ground_ = engine::Object::createRect("ground", transform()->parent());
    ground_->setLayer(object()->layer());
    ground_->add<::UI::UIImageEx>()->setColour({0, 0, 0, 1});
    // Taking the image's own index moves the image up by one, so the ground is drawn behind it.
    ground_->transform()->setSiblingIndex(transform()->siblingIndex());
    engine::destroy(around_);
    around_ = engine::Object::createRect("around", transform());
    around_->setLayer(object()->layer());
    around_->add<::UI::UIGraphicHiddenCollider>();
}

Routine Image::playing(engine::Observer<engine::Unit> observer) {
    if (!movieInfo_) {
        observer.complete();
        co_return;
    }
    // Emptied here, so each play() needs a preload() of its own; a second one without it completes
    // at once.
    const engine::Vector2 movie = *std::exchange(movieInfo_, std::nullopt);
    // Has to come before follow(), because lay() sets the sizes of ground_ and around_.
    layGround();
    engine::Vector2 screen;
    const auto follow = [&] { // it may be turned meanwhile
        const engine::Canvas* canvas = image_->canvas();
        const engine::Vector2 now = canvas ? canvas->get<engine::RectTransform>()->size() : engine::Screen::size();
        if (now != std::exchange(screen, now)) lay(movie, now);
    };
    follow();

    // Lives in the coroutine's frame, so its destructor also runs when the frame is dropped
    // halfway. It puts back the earlier setting, so music that was off stays off.
    struct Silence { // also when nobody waits any more
        bool before = Sound::Player::IsBgmEnable();
        Silence() { Sound::Player::setBgmEnable(false); }
        ~Silence() { Sound::Player::setBgmEnable(before); }
    } silence;
    image_->setEnabled(true);
    image_->setForceCutoffRaycast(false);
    MoviePlayer& player = movieMtl_->player();
    player.start();
    using Status = MoviePlayer::Status;
    // The status is first looked at a frame after start(), so one left from before isn't taken for
    // the end at once.
    do {
        follow();
        co_await nextFrame();
    } while (!isDestroyed() && !observer.isDisposed() && player.status() != Status::Error &&
             player.status() != Status::Stop && player.status() != Status::StopProcessing &&
             player.status() != Status::PlayEnd);
    // After destruction the player must not be touched, and nobody is told of an end.
    if (isDestroyed()) co_return;
    player.stop();
    // An error during the film counts as its end too, so whoever waits goes on. Image and ground
    // are left standing; delete_() takes them away.
    observer.yield({});
}

Done Image::loadAndPlay(const std::string& name, Status status, Manifest manifest) {
    return load(name, std::move(status), std::move(manifest))
        .flatMap([this](engine::Unit) { return preload(); })
        .flatMap([this](engine::Unit) { return play(); });
}

// --- for everybody

Image* Player::getImage() {
    // imageIn() uses the result unchecked, so this relies on created() setting the instance within
    // add().
    if (!Image::Instance()) engine::Object::create("movie")->add<Image>();
    return Image::Instance();
}

// There is one image for all: a call with another parent moves it there, even if it is in use.
static Image* imageIn(engine::Transform* parent) {
    Image* image = Player::getImage();
    image->transform()->setParent(parent, false);
    if (parent) image->object()->setLayer(parent->object()->layer()); // or its camera wouldn't show it
    return image;
}

Done Player::loadAndPlay(const std::string& name, engine::Transform* parent, Image::Status status,
                         Image::Manifest manifest) {
    return imageIn(parent)->loadAndPlay(name, std::move(status), std::move(manifest));
}

Done Player::load(const std::string& name, engine::Transform* parent, Image::Status status, Image::Manifest manifest) {
    return imageIn(parent)->load(name, std::move(status), std::move(manifest));
}

// Without an image this counts as done, so that a chain of steps isn't held up; unlike load() it
// doesn't create one.
Done Player::preload() { return Image::Instance() ? Image::Instance()->preload() : Done::value({}); }
Done Player::play() { return Image::Instance() ? Image::Instance()->play() : Done::value({}); }
bool Player::IsPause() { return Image::Instance() && Image::Instance()->IsPause(); }

void Player::delete_() {
    if (Image* image = Image::Instance()) image->delete_();
}

UI::UIGraphicPointerInsideChecker* Player::getInsideChecker() {
    return Image::Instance() ? Image::Instance()->InsideChecker() : nullptr;
}

}
