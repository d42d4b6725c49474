/*
 * Simulates the particles of one system, and the points of a trail. A step first ages, moves and
 * removes the living particles and only then emits, so that new ones don't get the same time
 * twice. Each new particle is given the age it has at the end of the step, which spreads births
 * evenly however long the frame was.
 */
#include "engine/drawing/Particles.h"
#include <cfloat>
#include <cmath>

namespace engine {

void ParticleSettings::Burst::fields(Fields& f) {
    f("time", time);
    f("count", count);
}

void ParticleSettings::Range::fields(Fields& f) {
    f("min", min);
    f("max", max);
}

void ParticleSettings::fields(Fields& f) {
    f("duration", duration);
    f("loop", loop);
    f("startDelay", startDelay);
    f("rate", rate);
    f("bursts", bursts, 0);
    f("most", most);
    f("shape", shape);
    f("radius", radius);
    f("angle", angle);
    f("box", box);
    f("lifetime", lifetime);
    f("speed", speed);
    f("size", size);
    f("rotation", rotation);
    f("spin", spin);
    f("colour", colour);
    f("gravity", gravity);
    f("sizeOverLife", sizeOverLife);
    f("colourOverLife", colourOverLife);
    f("world", world);
}

void Particles::play() {
    // Only the flag changes, so cycle, delay and owed particles go on where they were. After a
    // stop and a pause, this call just lets the remaining particles move; it takes another to emit
    // again.
    if (paused_) {
        paused_ = false;
        return;
    }
    if (emitting_) return;
    emitting_ = true;
    time_ = owed_ = 0;
    delay_ = settings.startDelay;
}

// With nothing alive there is no pause, or the next play would only lift it and not begin.
void Particles::pause() { paused_ = isAlive(); }

void Particles::stop() { emitting_ = paused_ = false; }

void Particles::clear() { living_.clear(); }

// The state must not be 0, which would stay 0 for ever. The 24 bits kept fit a float exactly, so
// the result stays below 1: seed 1 leads to state 270369 and gives 1056 / 2^24.
float Particles::draw() {
    random_ ^= random_ << 13;
    random_ ^= random_ >> 17;
    random_ ^= random_ << 5;
    return float(random_ >> 8) / float(1 << 24);
}

float Particles::draw(ParticleSettings::Range range) { return range.min + (range.max - range.min) * draw(); }

void Particles::emit(double age, const Matrix4& place) {
    if (int(living_.size()) >= settings.most) return;
    using Shape = ParticleSettings::Shape;
    Particle particle;
    Vector3 way = Vector3::forward();
    const float turn = 2 * float(M_PI) * draw(), part = draw();
    if (settings.shape == Shape::Sphere) {
        // An even z gives even directions over the sphere. Rounding could make the root's argument
        // negative, hence the max.
        const float z = 2 * part - 1, flat = std::sqrt(std::max(0.f, 1 - z * z));
        way = {flat * std::cos(turn), flat * std::sin(turn), z};
        // The cube root fills the volume evenly: a draw of 0.125 lands at half the radius, within
        // which an eighth of the volume lies.
        particle.position = way * (settings.radius * std::cbrt(draw()));
    } else if (settings.shape == Shape::Cone) {
        // From a disc, and the further from its middle the more to the side.
        const float off = std::sqrt(part), tilt = off * settings.angle * float(M_PI) / 180;
        // The square root does the same for the disc's area: part 0.25 gives off 0.5, and with an
        // angle of 25 a tilt of 12.5 degrees.
        const Vector3 side{std::cos(turn), std::sin(turn), 0};
        particle.position = side * (settings.radius * off);
        way = side * std::sin(tilt) + Vector3::forward() * std::cos(tilt);
    } else if (settings.shape == Shape::Box) {
        const float x = draw(), y = draw(), z = draw();
        particle.position = Vector3{x - 0.5f, y - 0.5f, z - 0.5f} * settings.box;
    }
    particle.velocity = way * draw(settings.speed);
    particle.lifetime = draw(settings.lifetime);
    particle.size = draw(settings.size);
    particle.rotation = draw(settings.rotation);
    particle.spin = draw(settings.spin);
    // Otherwise the particle stays in the system's own space, where gravity then acts too, and the
    // renderer places it.
    if (settings.world) {
        particle.position = place.point(particle.position);
        particle.velocity = place.direction(particle.velocity);
    }
    particle.position += particle.velocity * float(age);
    particle.age = float(age);
    if (particle.age < particle.lifetime) living_.push_back(particle);
}

void Particles::step(double seconds, const Matrix4& place) {
    // Written this way round, the test also turns away NaN.
    if (paused_ || !(seconds > 0)) return;
    const float passed = float(seconds);
    for (Particle& particle : living_) {
        particle.age += passed;
        particle.velocity += settings.gravity * passed;
        particle.position += particle.velocity * passed;
        particle.rotation += particle.spin * passed;
    }
    std::erase_if(living_, [](const Particle& particle) { return particle.age >= particle.lifetime; });

    const double waited = std::min(seconds, delay_);
    delay_ -= waited;
    double left = seconds - waited;
    // The lower limit keeps the loop below moving, as a cycle of 0 would never use up the time.
    // Cutting a long time keeps its place in the cycle: with 5 seconds, 1002 become 502.
    const double cycle = std::max(settings.duration, 0.01f);
    // Nothing that long ago is still seen.
    if (settings.loop && left > cycle * 100) left = std::fmod(left, cycle) + cycle * 100;
    while (emitting_ && left > 0) {
        const double part = std::min(left, cycle - time_), end = time_ + part;
        // At rate 10, a step of 0.25 from 0 owes 2.5: two are emitted with ages 0.15 and 0.05, and
        // 0.5 is carried over.
        owed_ += std::max(settings.rate, 0.f) * part;
        if (owed_ > settings.most + 1.0) owed_ = settings.most + 1.0;
        // The tolerance keeps rounding from delaying a particle that is due. With a rate of 0
        // nothing is added to a rest below 1, so the division is not reached.
        for (; owed_ >= 1 - 1e-9; owed_ -= 1) emit(left - part + std::min((owed_ - 1) / settings.rate, part), place);
        owed_ = std::max(owed_, 0.0);
        // The start of the span counts and its end doesn't, so a burst on the border of two steps
        // goes off once. With time_ 1, 0.5 left and a burst at 1.2, its particles are 0.3 old.
        for (const auto& burst : settings.bursts)
            if (burst.time >= time_ && burst.time < end)
                for (int i = 0; i < std::min(burst.count, settings.most); ++i) emit(left - (burst.time - time_), place);
        left -= part;
        time_ = end;
        // A tiny rest counts as the end of the cycle. Without loop, emission ends here and the
        // remaining time goes unused.
        if (cycle - time_ > 1e-6) continue;
        time_ = 0;
        emitting_ = settings.loop;
    }
}

float Particles::size(const Particle& particle) const {
    return particle.size * settings.sizeOverLife.evaluate(particle.age / particle.lifetime);
}

Colour Particles::colour(const Particle& particle) const {
    return settings.colour * settings.colourOverLife.evaluate(particle.age / particle.lifetime);
}

void TrailPoints::step(double seconds, float lifetime, Vector3 at, float spacing, bool emits) {
    if (lifetime < FLT_MAX) {
        for (Point& point : points_) point.age += seconds;
        std::erase_if(points_, [&](const Point& point) { return point.age >= lifetime; });
    }
    if (!emits) return;
    // The last point is the present place, until it is far enough from the one before it to stay.
    const size_t count = points_.size();
    // With spacing 1, steps at 0, 0.4, 0.8 and 1.2 leave points at 0, 0.8 and 1.2: 0.8 replaced
    // 0.4, and 1.2 was far enough from 0 for 0.8 to stay.
    if (count >= 2 && distance(points_[count - 2].position, at) < spacing)
        points_.back() = {at, 0};
    else
        points_.push_back({at, 0});
}

}
