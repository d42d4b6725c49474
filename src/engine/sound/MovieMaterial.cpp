/*
 * Feeds the pictures of movies into materials. Enabled components stand in one shared list; once a
 * frame the system moves each one's player on, and a new picture goes into a texture that is made
 * once and then refilled.
 */
#include "engine/sound/MovieMaterial.h"
#include "engine/Time.h"
#include "engine/World.h"

namespace engine {

COMPONENT(MovieMaterial)

static const World::System movies{Phase::Input, [] { MovieMaterial::frame(Time::unscaledDelta()); }};

static std::vector<MovieMaterial*> running;

void MovieMaterial::fields(Fields& f) {
    f("material", material);
    f("playOnStart", playOnStart);
    f("loop", loop);
}

void MovieMaterial::enabled() { running.push_back(this); }
void MovieMaterial::disabled() { std::erase(running, this); }

void MovieMaterial::started() {
    if (loop) player_.setLoop(true);
    if (playOnStart) player_.start();
}

void MovieMaterial::frame(float unscaledDelta) {
    for (MovieMaterial* movie : running) {
        const std::vector<uint8_t>* rgba = movie->player_.frame(unscaledDelta);
        // Without a material the player's clock still goes on, and its picture is dropped.
        if (!rgba || !movie->material) continue;
        Picture picture(movie->player_.width(), movie->player_.height());
        picture.rgba = *rgba;
        if (movie->texture_)
            movie->texture_->setPicture(std::move(picture));
        else
            movie->texture_ = new Texture2D(std::move(picture), "movie");
        movie->material->setMainTexture(movie->texture_);
    }
}

}
