/*
 * Plays one staged scene at several frame rates and checks that the same events happen in the same
 * order. run() awaits round() for each rate; round() has build() make the stage, moves the ball by
 * frame number and records events through note() and noteOnce(). The events of the first round, at
 * 60 frames a second, are the measure for 20 and 144. A last, shorter round stays on screen under
 * the report. Capture rate, sound sheet and bus analyser are global, so destroyed() undoes them.
 */
#include "debug/MotionPage.h"
#include "base/Log.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/files/Bundle.h"
#include "engine/files/Files.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/sound/MovieMaterial.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundOutput.h"
#include "engine/sound/SoundSource.h"
#include "engine/widgets/Text.h"
#include <cmath>

COMPONENT(Debug::MotionPage)

namespace Debug {

using namespace engine;

namespace {

constexpr Vector3 FIGURE{-1.2f, -0.6f, 0}, GATE{1.2f, 0.4f, 0};

// Looks where the ball is.
struct Looker : Component, LooksAt {
    Ref<Transform> at;
    void animatorLookAt(int) override {
        auto* animator = get<Animator>();
        animator->setLookAtWeight(1, 0, 1, 0, 0.5f);
        animator->setLookAtPosition(at->position());
    }
};

Renderer* thing(const char* name, Mesh* mesh, Vector3 at, float size, Colour colour, Transform* parent) {
    Object* object = Object::create(name, parent);
    object->transform()->setLocalPosition(at);
    object->transform()->setLocalScale(Vector3::one() * size);
    object->add<MeshFilter>()->setSharedMesh(mesh);
    auto* renderer = object->add<MeshRenderer>();
    renderer->setSharedMaterial(Material::named("Engine/Texture"));
    renderer->sharedMaterial()->setColour(colour);
    return renderer;
}

}

// What round() needs to reach again after build(). The struct is made once, and each build()
// overwrites its references.
struct MotionPage::Stage {
    Ref<Object> root;
    Ref<SphereCollider> ball;
    Ref<Animator> figure;
    Ref<Transform> spine, head;
    Ref<ParticleSystem> sparks;
    Ref<SoundSource> sound;
    Ref<MovieMaterial> movie;
};

void MotionPage::fields(Fields& f) {
    f("report_", report_);
    f.operation<&MotionPage::panelShown>("panelShown", this);
    f.operation<&MotionPage::panelHidden>("panelHidden", this);
}

void MotionPage::created() {
    panel_ = get<Animator>(); // its clips call this component
    stage_ = std::make_unique<Stage>();
    auto* camera = Object::create("Eye")->add<Camera>();
    camera->transform()->setPosition({0, 0, -6});
    camera->setClearMode(ClearMode::Colour);
    camera->setBackgroundColour({0.05f, 0.08f, 0.14f, 1});
    if (const auto sheet = Resources::load<TextAsset>("Sound/title.acb"))
        engine::Sound::addSheet("page", sheet->bytes());
    // The movie player is given a file path, so the bytes are written out here for build() to
    // name.
    if (const auto movie = Resources::load<TextAsset>("scenes/redblue"))
        Files::write(Files::temporaryPath() + "/redblue.webm", movie->bytes());
}

void MotionPage::destroyed() {
    // run() leaves the capture rate very high at its end, and whatever comes after this page would
    // inherit it without the reset.
    Time::setCaptureRate(0);
    engine::Sound::setBusAnalyser(false);
    engine::Sound::removeSheet("page");
}

void MotionPage::started() { start(run()); }

void MotionPage::build() {
    Stage& stage = *stage_;
    stage.root = Object::create("Stage");
    Transform* root = stage.root->transform();

    // A ball that flies through a gate, with a tail and the sparks that it leaves behind.
    thing("Gate", Mesh::cube(), GATE, 0.6f, {0.14f, 0.32f, 0.56f, 1}, root)->object()->add<RigidBody>();
    auto* gate = Object::create("Touch", root)->add<SphereCollider>();
    gate->transform()->setPosition(GATE);
    gate->object()->add<RigidBody>();
    // As triggers, gate and ball report their meeting without pushing each other.
    gate->isTrigger = true;
    gate->onTriggerBegins().subscribe([this](Collider* other) { note("the gate meets the " + other->name()); });
    Renderer* ball = thing("ball", Mesh::sphere(), {-2, 0.4f, 0}, 0.3f, {1, 0.54f, 0.24f, 1}, root);
    // The ray in round() searches this layer alone, so the ball must be on it to be found.
    ball->object()->setLayer(Layers::named("CommonBullet"));
    stage.ball = ball->object()->add<SphereCollider>();
    stage.ball->isTrigger = true;
    auto* trail = ball->object()->add<TrailRenderer>();
    trail->lifetime = 0.4f;
    trail->width = 0.2f;
    trail->widthCurve = Curve::linear(0, 1, 1, 0);
    trail->colours = Gradient({{{1, 0.8f, 0.3f, 1}, 0}}, {{1, 0}, {0, 1}});

    Object* sparks = Object::create("Sparks", root);
    sparks->transform()->setPosition({1.2f, -1.2f, 0});
    sparks->transform()->setAngles({-90, 0, 0});
    stage.sparks = sparks->add<ParticleSystem>();
    ParticleSettings& settings = stage.sparks->particles.settings;
    settings.duration = 1;
    // One burst of a second, with particles that live at most one second more, so the sparks end
    // after about two seconds, inside the 2.9 of a full round.
    settings.loop = false;
    settings.rate = 60;
    settings.lifetime = {0.5f, 1};
    settings.speed = {1, 1.5f};
    settings.size = {0.04f, 0.1f};
    settings.radius = 0.1f;
    settings.gravity = {0, 0, -1};
    settings.colourOverLife = Gradient({{{1, 0.9f, 0.4f, 1}, 0}, {{1, 0.2f, 0.1f, 1}, 1}}, {{1, 0.5f}, {0, 1}});

    buildFigure();

    stage.sound = Object::create("Sound", root)->add<SoundSource>();
    stage.sound->cueSheet = "page";
    stage.sound->category = "voice";
    stage.sound->release = 300;
    stage.sound->loop = true;

    Renderer* screen = thing("Movie", Mesh::quad(), {0, 1.6f, 0}, 1, Colour::white(), root);
    screen->transform()->setLocalScale({1.6f, 0.9f, 1});
    stage.movie = screen->object()->add<MovieMaterial>();
    stage.movie->material = screen->sharedMaterial();
    stage.movie->player().setFile(Files::temporaryPath() + "/redblue.webm");
}

// A skin over two bones, which leans by "DirectionX" and looks at the ball.
void MotionPage::buildFigure() {
    Stage& stage = *stage_;
    Object* figure = Object::create("Figure", stage.root->transform());
    figure->transform()->setPosition(FIGURE);
    figure->transform()->setAngles({0, 180, 0});
    std::map<std::string, std::string> bones;
    for (const Skeleton::Bone& bone : Skeleton::humanBones()) {
        if (!bone.required) continue;
        // Head hangs under Spine, so that a lean carries it along. This needs humanBones() to name
        // Spine before Head, as stage.spine isn't set for this stage until then.
        Object* node =
            Object::create(bone.name, bone.name == std::string("Head") ? stage.spine.get() : figure->transform());
        bones[bone.name] = bone.name;
        if (bone.name == std::string("Spine")) stage.spine = node->transform();
        if (bone.name == std::string("Head")) stage.head = node->transform();
    }
    stage.head->setLocalPosition({0, 1, 0});

    Ref<Mesh> mesh = new Mesh("Figure");
    const Mesh::Piece pieces[] = {{Mesh::cube(), 0, Matrix4::placed({0, 0.45f, 0}, {}, {0.5f, 0.9f, 0.3f})},
                                  {Mesh::cube(), 0, Matrix4::placed({0, 1.25f, 0}, {}, {0.4f, 0.4f, 0.4f})},
                                  {Mesh::cube(), 0, Matrix4::placed({0, 1.2f, 0.25f}, {}, {0.1f, 0.1f, 0.2f})}};
    mesh->combine(pieces);
    // Each vertex follows one bone fully. With unit cubes the body reaches up to 0.9 and the head
    // pieces begin at 1.05, so a height over 1 picks bone 1, the head.
    for (const Vector3 at : mesh->positions()) mesh->boneWeights.push_back({{at.y > 1 ? 1 : 0}, {1}});
    const Matrix4 own = figure->transform()->toWorld();
    // Bind poses take a vertex from the mesh to its bone at rest, so the bones must already be in
    // place. Their order must match the weights and setBones: spine 0, head 1.
    mesh->bindPoses = {stage.spine->toLocal() * own, stage.head->toLocal() * own};
    auto* skin = figure->add<SkinnedMeshRenderer>();
    skin->setSharedMesh(mesh);
    skin->setBones({stage.spine, stage.head});
    skin->setSharedMaterial(Material::named("Engine/Texture"));
    skin->sharedMaterial()->setColour({0.5f, 0.8f, 0.6f, 1});

    auto data = std::make_shared<ControllerData>();
    data->parameters = {{"DirectionX", ControllerData::Parameter::Kind::Float}};
    ControllerData::State move{.name = "move", .motion = {{}, 0, -1}};
    // The clips for -1, 0 and 1 hold the spine at -30, 0 and 30 degrees. A DirectionX of 0.5
    // blends the last two into 15, the angle that round() checks.
    for (const float way : {-1.f, 0.f, 1.f}) {
        const Quaternion lean = Quaternion::euler(0, 0, way * 30);
        ClipData clip{.name = "lean", .length = 1, .loop = true};
        clip.tracks = {{.path = "Spine",
                        .field = "rotation",
                        .parts = {Curve::constant(lean.x), Curve::constant(lean.y), Curve::constant(lean.z),
                                  Curve::constant(lean.w)}}};
        move.motion.children.push_back({data->addClip(std::move(clip)), way, 0});
    }
    data->layers = {{.name = "Base Layer", .states = {move}, .lookAt = true}};
    stage.figure = figure->add<Animator>();
    stage.figure->setController(new AnimatorController(data));
    stage.figure->setSkeleton(new Skeleton(*figure, bones));
    figure->add<Looker>()->at = stage.ball->transform();
}

void MotionPage::note(const std::string& what) {
    // Events hold only the text, as frame numbers differ between rates; the line for the report
    // gets the number.
    events_.push_back(what);
    lines_ += std::to_string(frame_) + " " + what + "\n";
}

void MotionPage::noteOnce(bool happened, const std::string& what) {
    // A condition that stays true for many frames is noted the first time only, until round()
    // clears the events.
    if (happened && std::find(events_.begin(), events_.end(), what) == events_.end()) note(what);
}

Routine MotionPage::round(int rate, bool last) {
    events_.clear();
    lines_.clear();
    // Ties time to the frame count, so that frame_ / rate is the second reached, however fast the
    // frames are drawn.
    Time::setCaptureRate(rate);
    engine::Sound::setBusAnalyser(true);
    build();
    co_await nextFrame();
    Stage& stage = *stage_;
    const auto loudness = [] {
        const auto levels = engine::Sound::busLevels(1);
        return levels.empty() ? 0.f : levels[0].rms;
    };
    const double length = last ? 0.85 : 2.9; // the last one stops where there is most to see
    for (frame_ = 0; frame_ < length * rate; ++frame_) {
        // True on one frame for each moment, rounded to the nearest: 1.4 seconds is frame 28 at 20
        // and frame 202 at 144.
        const auto at = [&](double seconds) { return frame_ == std::lround(seconds * rate); };
        if (at(0)) {
            panel_->setFlag("Visible", true);
            stage.figure->setFloat("DirectionX", 0.5f);
            stage.sound->play("titlecall");
        }
        // The position comes from the frame number and not from added steps, so no error builds up
        // that would depend on the rate. At 0.5 seconds x is 0, in the path of the ray below.
        stage.ball->transform()->setPosition({-2 + 4.f * frame_ / rate, 0.4f, 0});
        if (at(0.5)) {
            RayHit hit;
            const bool found = Contacts::nearest({0, 0.4f, -6}, {0, 0, 1}, 100, Layers::mask({"CommonBullet"}), hit);
            noteOnce(found, found ? "a ray finds the " + hit.collider->name() : "");
            const Vector3 look = stage.head->forward(),
                          wanted = stage.ball->transform()->position() - stage.head->position();
            noteOnce(std::abs(stage.spine->localAngles().z - 15) < 0.1f && angle(look, wanted) < 15,
                     "the figure leans and looks at the ball");
        }
        if (at(1)) {
            noteOnce(loudness() > 0.001f, "a voice is heard");
            stage.sound->stop();
            noteOnce(stage.sound->status() == SoundSource::Status::Stopped, "its source reads stopped");
        }
        // The voice was stopped at 1 second, so the release set in build() must still sound 0.2
        // seconds later and be silent after 0.4.
        if (at(1.2)) noteOnce(loudness() > 1e-4f, "the voice still fades");
        if (at(1.4)) noteOnce(loudness() < 1e-4f, "the voice is gone");
        if (at(last ? 0.2 : 1.5)) stage.movie->player().start();
        if (at(1.6)) panel_->setFlag("Visible", false);
        // Not asked during the first second, while the sparks are still being emitted.
        if (frame_ > rate) noteOnce(!stage.sparks->isPlaying(), "the last spark is gone");
        noteOnce(stage.movie->player().status() == MoviePlayer::Status::PlayEnd, "the movie is over");
        co_await nextFrame();
    }
    if (last) co_return;
    // Removes the stage at once, so that the next build() doesn't put a second one beside it. The
    // last round returns before this and keeps its stage.
    destroyNow(stage.root);
}

Routine MotionPage::run() {
    co_await round(60, false);
    // Copied, because the next round clears events_ and lines_.
    const std::vector<std::string> wanted = events_;
    const std::string lines = lines_;
    bool same = true;
    for (const int rate : {20, 144}) {
        co_await round(rate, false);
        // Vector equality compares order too, so the same events in another order count as a
        // difference.
        same &= events_ == wanted;
        if (events_ != wanted) base::log("At " + std::to_string(rate) + " frames a second:\n" + lines_);
    }
    co_await round(60, true);
    Time::setCaptureRate(1000000); // so that the picture stands still
    report_->setText(lines + (same ? "the same at 20 and 144 frames a second" : "other things at another rate"));
}

}
