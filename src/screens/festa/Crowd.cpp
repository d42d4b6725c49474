/*
 * Moves the visitors of a street and draws them. Each frame Manager::update first hands the places
 * of the animated performers to the Crowd, then lets it step, and last builds one mesh from those
 * who walk on their own. When the Crowd has room it picks somebody who is away; if that is a
 * performer, it asks through onSent, and Performer::play decides. Performer i is figure i, which
 * holds because the led figures come first. setup makes the Crowd, so it has to run before play
 * and update.
 */
#include "screens/festa/Crowd.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "math/Statics.h"
#include <cmath>
#include <random>

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies::Street::Mob {

COMPONENT(Performer)
COMPONENT(Manager)

using engine::Vector2, engine::Vector3;

constexpr float HalfLife = 0.1f, LongestPause = 3, LongestWay = 10, Beyond = 0.1f;

// --- what they do

Crowd::Crowd(int figures, int looks, const Area& area, uint32_t seed, int led)
    : figures_(size_t(figures)), looks_(looks), area_(area), random_(seed) {
    // Needs led <= figures. Manager keeps to this by adding led to the number of its walkers.
    for (int i = 0; i < led; i++) figures_[size_t(i)].isLed = true;
}

void Crowd::lead(size_t led, std::optional<Vector3> pos) {
    figures_[led].isOut = pos.has_value();
    if (pos) figures_[led].pos = *pos;
}

// One that the fewest wear.
int Crowd::nextLook() {
    std::vector<size_t> worn(size_t(looks_), 0);
    // A known look that is out weighs as much as all figures together. Strangers who share a look
    // are always fewer than that, so a known one isn't given twice as long as there are looks for
    // strangers.
    for (const Figure& figure : figures_)
        if (figure.isOut && !figure.isLed)
            worn[size_t(figure.look)] += figure.look < looks_ - known ? 1 : figures_.size();
    // Ties go to the first look from a random start. With counts {1, 0, 0, 2} and first = 3 the
    // rotated list is {2, 1, 0, 0}; its least is at 2, and (3 + 2) % 4 gives look 1.
    const int first = random_.range(0, looks_ - 1);
    std::ranges::rotate(worn, worn.begin() + first);
    return (first + int(std::ranges::min_element(worn) - worn.begin())) % looks_;
}

void Crowd::sendOne() {
    std::vector<Figure*> waiting;
    for (Figure& figure : figures_)
        if (!figure.isOut) waiting.push_back(&figure);
    if (waiting.empty()) return;
    Figure& figure = *waiting[size_t(random_.range(0, int(waiting.size()) - 1))];
    if (figure.isLed) {
        // A refusal leaves pause_ at or below zero, so the next step tries again at once, perhaps
        // with somebody else.
        if (!onSent || !onSent(size_t(&figure - figures_.data()))) return; // another one in the next frame
        figure.isOut = true;
        pause_ = random_.range(0.f, LongestPause);
        return;
    }
    const auto anywhere = [this] { return random_.range(area_.min.z, area_.max.z); };
    // Clears the life, speed and mood of her last visit. Only figures that aren't led get here, so
    // isLed stays false.
    figure = {};
    figure.look = nextLook();
    figure.isOut = true;
    figure.isMirrored = random_.range(0, 1) == 0;
    figure.mood = Figure::Mood::Coming;
    figure.pos = {random_.range(0, 1) ? area_.max.x : area_.min.x, 0, anywhere()};
    figure.target = {random_.range(area_.min.x, area_.max.x), 0, anywhere()};
    pause_ = random_.range(0.f, LongestPause);
}

void Crowd::think(Figure& figure, float dt) {
    using Mood = Figure::Mood;
    // While she comes, t counts up; in the other moods it counts down. She arrives within 0.25 of
    // her target, half of what she runs in a second, or gives up after LongestWay, in case others
    // keep her from it.
    if (figure.mood == Mood::Coming) {
        figure.t += dt;
        const Vector3 way = figure.target - figure.pos;
        const float left = way.length();
        if (left >= TopSpeed / 2 && figure.t <= LongestWay) {
            figure.wish = way / left;
            return;
        }
        // With t at zero the code below ends this mood in the same call, so she stands for a while
        // first and strolls after that.
        figure.mood = Mood::Strolling; // which is over
        figure.t = 0;
    }
    figure.t -= dt;
    if (figure.t >= 0) return;
    figure.t = random_.range(1.f, 3.f);
    figure.mood = figure.mood == Mood::Standing ? Mood::Strolling : Mood::Standing;
    const float angle = figure.mood == Mood::Strolling ? random_.range(0.f, 6.2831855f) : 0;
    // A stroll has half the top speed, 0.25, in any direction on the ground. Nobody is sent home:
    // she leaves when a stroll takes her past an end of the street.
    figure.wish = figure.mood == Mood::Strolling ? Vector3(std::cos(angle), 0, std::sin(angle)) * 0.5f : Vector3();
}

void Crowd::walk(Figure& figure, float dt) {
    figure.life += dt;
    think(figure, dt);
    // The old velocity is the far end of the lerp, so the rate is the share of it that is kept.
    figure.v = engine::lerp(figure.wish * TopSpeed, figure.v, PMath::Statics::calcRateByHalfLife(HalfLife, dt));
    figure.v.y = 0; // who hops has pushed her up or down, too
    figure.pos += figure.v * dt;
    figure.pos.z = std::clamp(figure.pos.z, area_.min.z, area_.max.z);
    // Only x lets her out; z has just been clamped. She comes in exactly on the border, and Beyond
    // keeps a small push from ending her visit there.
    figure.isOut = figure.pos.x >= area_.min.x - Beyond && figure.pos.x <= area_.max.x + Beyond;
}

// Both give way, the more the deeper they overlap.
void Crowd::touch(Figure& a, Figure& b, float dt) {
    const Vector3 between = b.pos - a.pos;
    const float distance = between.length(), overlap = 2 * TouchRadius - distance;
    if (!a.isOut || !b.isOut || overlap < 0) return;
    // Two at the same place have no direction between them, so they part along x.
    const Vector3 towards = distance > 0 ? between / distance : Vector3(1, 0, 0);
    // At a distance of 0.15 the overlap is 0.05 and the push 0.25; from 0.1 inwards it stays at
    // TopSpeed.
    const float push = std::min(overlap, TouchRadius) / TouchRadius * TopSpeed;
    const float rest = PMath::Statics::calcRateByHalfLife(HalfLife / 3, dt);
    const auto shove = [&](Figure& figure, Vector3 away) {
        const float speed = dot(figure.v, away);
        // Only what is lacking in speed is added, so nobody is slowed who already moves away fast
        // enough. Led figures push but aren't pushed, as their animation places them.
        if (!figure.isLed && push > speed) figure.v += away * ((push - speed) * (1 - rest));
    };
    shove(a, -towards);
    shove(b, towards);
}

void Crowd::step(float dt) {
    // The pause runs only while there is room, and a step sends one at most.
    if (countOut() < mostOut) {
        pause_ -= dt;
        if (pause_ <= 0) sendOne();
    }
    for (size_t i = 0; i < figures_.size(); ++i) {
        if (figures_[i].isOut && !figures_[i].isLed) walk(figures_[i], dt);
        // Only the figures up to two places from touching_ are compared with all others, for 7
        // those from 5 to 9. That is five rounds at most instead of one for each figure. Adding on
        // both sides keeps the unsigned numbers from going below zero.
        if (i + 3 <= touching_ || i >= touching_ + 3) continue;
        for (size_t other = 0; other < figures_.size(); ++other)
            if (other != i) touch(figures_[i], figures_[other], dt);
    }
    if (!figures_.empty()) touching_ = (touching_ + 1) % figures_.size();
}

// --- who performs

void Performer::fields(engine::Fields& f) {
    f("animRoot_", animRoot_);
    f("anim_", anim_);
    f("charaIcon_", charaIcon_);
    f("mobIcon_", mobIcon_);
    f("intervalSec_", intervalSec_);
}

bool Performer::play(int motion) {
    if (isPlaying_ || currentSec_ > 0) return false;
    static std::minstd_rand random{std::random_device()()};
    const bool isKnown = random() % 10 < 3;
    isPlaying_ = true;
    object()->setActive(true);
    charaIcon_->setActive(isKnown);
    mobIcon_->setActive(!isKnown);
    // Counted down only while she isn't playing, so the rest lasts the whole interval from the end
    // of a motion.
    currentSec_ = intervalSec_;
    anim_->update(0);
    anim_->setTrigger(engine::NameId("motion" + std::to_string(motion + 1)));
    // Updates by no time let the animator take the trigger without moving on, before update() next
    // asks for its state.
    anim_->update(0);
    return true;
}

bool Performer::update(float dt) {
    if (!isPlaying_) {
        currentSec_ -= dt;
        return false;
    }
    if (!anim_->current().is(engine::NameId("end"))) return true;
    isPlaying_ = false;
    object()->setActive(false);
    return false;
}

Vector3 Performer::pos() const { return animRoot_->localPosition(); }

// --- how they look

void Manager::ElemTemplate::fields(engine::Fields& f) {
    f("template", template_);
    f("duplicateNum", duplicateNum);
}

void Manager::fields(engine::Fields& f) {
    f("figures_", figures_);
    f("columns_", columns_);
    f("rows_", rows_);
    f("size_", size_);
    f("posAreaMargin_", posAreaMargin_);
    f("known_", known_);
    f("elemTemplates_", elemTemplates_);
    f("animStateCount_", animStateCount_);
}

void Manager::setup(int slots) {
    const Vector3& margin = posAreaMargin_;
    // The street runs towards negative x: 5 slots and a margin of 1.5 give x from -5.5 to 2.5.
    const Crowd::Area area{{1 - float(slots) - margin.x, 0, -margin.z}, {margin.x + 1, margin.y, margin.z}};
    for (const ElemTemplate& each : elemTemplates_)
        for (int i = 0; i < each.duplicateNum; i++) {
            performers_.emplace_back(engine::instantiate(each.template_.get(), transform()));
            performers_.back()->object()->setActive(false);
        }
    const int led = int(performers_.size());
    crowd_ = std::make_unique<Crowd>(figures_ + led, columns_ * rows_, area, std::random_device()(), led);
    crowd_->known = known_;
    crowd_->onSent = [this, random = std::minstd_rand(std::random_device()())](size_t performer) mutable {
        return performers_[performer]->play(int(random() % uint32_t(animStateCount_)));
    };
    mesh_ = new engine::Mesh("Crowd");
    object()->get<engine::MeshFilter>()->setSharedMesh(mesh_.get());
}

void Manager::update(float dt) {
    for (size_t i = 0; i < performers_.size(); i++)
        crowd_->lead(i, performers_[i]->update(dt) ? std::optional(performers_[i]->pos()) : std::nullopt);
    crowd_->step(dt);
    std::vector<const Crowd::Figure*> seen;
    for (const Crowd::Figure& figure : crowd_->figures())
        if (figure.isOut && !figure.isLed) seen.push_back(&figure);
    // The triangles follow this order, so nearer figures are drawn over farther ones.
    std::ranges::sort(seen, std::greater(), [](const Crowd::Figure* figure) { return figure->pos.z; });

    std::vector<Vector3> places;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    const Vector2 cell{1 / float(columns_), 1 / float(rows_)};
    for (const Crowd::Figure* figure : seen) {
        // Two hops a second, each a parabola with its top at step 0.5. At top speed that is 0.5 *
        // 0.3 * 0.25 = 0.0375; who stands doesn't hop.
        const float step = float(std::fmod(figure->life, 0.5)) * 2, hop = figure->v.length() * 0.3f * step * (1 - step);
        // Looks count from the top row, v from the bottom. With 6 columns and 4 rows look 8 is in
        // column 2 and at height 4 - 1 - 1 = 2, so low is (2/6, 2/4).
        const Vector2 low{cell.x * float(figure->look % columns_), cell.y * float(rows_ - 1 - figure->look / columns_)};
        const int first = int(places.size());
        for (const auto& [x, y] : {std::pair(0.f, 0.f), {1.f, 0.f}, {1.f, 1.f}, {0.f, 1.f}}) {
            places.push_back(figure->pos + Vector3((x - 0.5f) * size_.x, y * size_.y + hop, 0));
            uvs.push_back(low + Vector2((figure->isMirrored ? 1 - x : x) * cell.x, y * cell.y));
        }
        for (const int corner : {0, 3, 1, 3, 2, 1}) triangles.push_back(first + corner);
    }
    // The number of figures changes, and old triangles could point past the end of a shorter list
    // of places.
    mesh_->clear();
    mesh_->setPositions(places);
    mesh_->setUv(std::span<const Vector2>(uvs));
    mesh_->setTriangles(triangles);
}

}
