/*
 * Shows the characters on a tiled floor and tries out how they load, move, fade and speak. A press
 * on a button changes the view, plays a motion or starts a routine; the routines wait over frames,
 * measure something and tell it as a line of text. The loading ones fill builders_, where middle_
 * picks the girl that her() returns, and each update aims the camera and lists what is drawn of
 * her. Routines that need her end at once when her() gives null, so a girl must have been loaded
 * before them.
 */
#include "debug/FiguresPage.h"
#include "avatar/AvatarAssetsCache.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/HipGuard.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/WeaponPartsSyncAnimController.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "debug/Thing.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"
#include <cmath>
#include <set>

COMPONENT(Debug::FiguresPage)

namespace Debug {

using namespace engine;
using base::format;
using Common::Avatar::AvatarBuilder, Common::Avatar::AvatarSetting, Common::Avatar::AvatarAssetsCache;
using Common::Avatar::MirelAvatarProvider;

// showAll pairs these by index with the first four keys of the character table, so a costume added
// here needs a fifth key there. loadOften uses the first three only.
static constexpr const char* costumes[] = {"chr1_005_01_001", "chr1_006_01_001", "chr1_007_01_001", "chr1_004_01_001"};

void FiguresPage::fields(Fields& f) {
    f("state_", state_);
    f("notes_", notes_);
    f("camera_", camera_);
}

const std::vector<FiguresPage::Button>& FiguresPage::buttons() {
    using P = FiguresPage&;
    // Built once, at the first call. The lambdas capture nothing, so they convert to plain
    // function pointers. "Next girl" takes the remainder by at least 1, which avoids a division by
    // zero while builders_ is empty. "Near by" picks its angle from the last one: coming from 90
    // degrees it looks from 0, and a second press looks from 12.
    static const std::vector<Button> all{
        {"At home", [](P p) { p.start(p.showAll(Mode::Home)); }},
        {"In battle", [](P p) { p.start(p.showUnit(Mode::Battle)); }},
        {"In hangar", [](P p) { p.start(p.showUnit(Mode::Organization)); }},
        {"Lives here", [](P p) { p.start(p.showUnit(Mode::Home)); }},
        {"Next girl", [](P p) { p.middle_ = (p.middle_ + 1) % std::max(p.builders_.size(), size_t(1)); }},
        {"Ahead", [](P p) { p.look(0, 0.62f, 6.1f); }},
        {"Aside", [](P p) { p.look(90, 0.62f, 6.1f); }},
        {"Behind", [](P p) { p.look(180, 0.62f, 6.1f); }},
        {"Slant", [](P p) { p.look(35, 0.62f, 6.1f); }},
        {"Near by", [](P p) { p.look(p.turn_ < 30 ? 12 : 0, 1.28f, 1.25f); }},
        {"Stands", [](P p) { p.play("n01"); }},
        {"Waves", [](P p) { p.play("n02"); }},
        {"Thinks", [](P p) { p.play("n03"); }},
        {"Walks", [](P p) { p.play("homeMove"); }},
        {"Next face", [](P p) { p.nextFace(); }},
        {"Builds", [](P p) { p.start(p.compareBuilds()); }},
        {"Loads", [](P p) { p.start(p.loadOften()); }},
        {"Ends", [](P p) { p.start(p.countEnds()); }},
        {"Speech", [](P p) { p.start(p.speak()); }},
        {"Blinking", [](P p) { p.start(p.blink()); }},
        {"Ball", [](P p) { p.start(p.followBall()); }},
        {"Special", [](P p) { p.start(p.special()); }},
        {"Fades", [](P p) { p.start(p.fades()); }},
        {"From below", [](P p) { p.tellWhatIsSeen(); }},
        {"Refused", [](P p) { p.start(p.refuse()); }},
    };
    return all;
}

void FiguresPage::started() {
    UserStatus::Instance()->weaponList.clear(); // leaves what everybody can fall back on
    UserStatus::Instance()->equipmentList.clear();
    Transform* floor = Object::create("Floor")->transform();
    // Nine by nine tiles, 0.8 apart. Their centres lie half a thickness below zero, which brings
    // the tops to height 0, where the girls stand.
    for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z) {
            // For negative odd sums the remainder is -1, which still counts as true, so the
            // chequered pattern goes on across zero.
            const float shade = (x + z) % 2 ? 0.70f : 0.74f;
            thing("Tile", Mesh::cube(), floor, {float(x) * 0.8f, -0.05f, float(z) * 0.8f}, {0.8f, 0.1f, 0.8f},
                  {shade * 0.92f, shade * 0.95f, shade * 1.05f, 1});
        }
    start(showAll(Mode::Home));
}

void FiguresPage::immediateGui() {
    constexpr int columns = 5;
    for (size_t i = 0; i < buttons().size(); ++i) {
        // Button 7 stands in column 7 % 5 = 2 and row 7 / 5 = 1, at 292, 1042. The 25 buttons fill
        // five rows, and the last row ends at 1264.
        const Rect place{10 + float(i % columns) * 141, 985 + float(i / columns) * 57, 135, 51};
        if (Gui::button(place, buttons()[i].name)) buttons()[i].press(*this);
    }
}

void FiguresPage::note(const std::string& line) {
    lines_.push_back(line);
    // Seven lines stay; the eighth pushes out the oldest.
    if (lines_.size() > 7) lines_.erase(lines_.begin());
    std::string text;
    for (const std::string& each : lines_) text += each + "\n";
    notes_->setText(text);
}

// --- who is seen, and from where

MirelAvatarProvider* FiguresPage::her() const {
    // The index is checked because builders_ may be empty, as after clear. A provider without a
    // body animator counts as nobody, so callers may use the animator of what they get.
    MirelAvatarProvider* provider = middle_ < builders_.size() ? builders_[middle_]->AvatarProvider() : nullptr;
    return provider && provider->BodyAnimator() ? provider : nullptr;
}

void FiguresPage::clear() {
    // The list is emptied before the first Dispose, so whatever runs during the disposal finds no
    // builder that is half gone.
    for (const auto& builder : std::exchange(builders_, {})) builder->Dispose();
    middle_ = 0;
}
void FiguresPage::destroyed() { clear(); }

// Loads the four one after another, each load being awaited before the next begins. Until the last
// one stands, middle_ is 0, and so the camera and the list follow the first girl.
Routine FiguresPage::showAll(Mode mode) {
    clear();
    mode_ = mode;
    const auto& charas = *Singleton<Chara_BaseTableAccessor>::Instance();
    for (size_t i = 0; i < std::size(costumes); ++i) {
        const auto builder = std::make_shared<AvatarBuilder>();
        // Listed before it is loaded, so that clear can dispose of it even while the load is under
        // way.
        builders_.push_back(builder);
        const AvatarBuilder::PartIds ids{charas.HashKeys().at(i), costumes[i], {}, {}, {}};
        const auto root = co_await builder->load(ids, mode, {"n01", "n02", "n03", "homeMove"});
        // Centred on zero: the four stand at -0.93, -0.31, 0.31 and 0.93.
        root->transform()->setPosition({(float(i) - 1.5f) * 0.62f, 0, 0});
        builder->AvatarProvider()->setAvatarAlpha(1);
        builder->AvatarProvider()->playAnimation("n01", {}, 0);
    }
    middle_ = 1;
    note(format("{0} girls at home", builders_.size()));
}

// Replaces everybody with a single girl, made from the first key of the character table. special
// awaits this to have her in battle before it goes on.
Routine FiguresPage::showUnit(Mode mode) {
    clear();
    mode_ = mode;
    const auto builder = std::make_shared<AvatarBuilder>();
    builders_.push_back(builder);
    const auto unit = plainUnit(Singleton<Chara_BaseTableAccessor>::Instance()->HashKeys().at(0));
    // Battle takes the whole unit; the other modes take her character alone, together with the
    // motion that is played below.
    if (mode == Mode::Battle)
        co_await builder->load(unit, AvatarSetting::create(mode), {}, nullptr);
    else
        co_await builder->load(unit->Character(), AvatarSetting::create(mode), {"n01"});
    MirelAvatarProvider* provider = builder->AvatarProvider();
    provider->setAvatarAlpha(1);
    for (const auto& sword : provider->getShortWeapon()) sword->setActive(false); // she has her gun in hand
    // At home she plays "n01" as an ordinary motion. In battle and in the hangar "a01" goes
    // through the synchronised call instead.
    mode == Mode::Home ? provider->playAnimation("n01", {}, 0) : provider->playSyncAnimation("a01", 0, 0);
    note(std::string("she is ") + (mode == Mode::Battle         ? "in battle"
                                   : mode == Mode::Organization ? "in the hangar"
                                                                : "at home"));
}

// Only stores the view. placeCamera reads it at the next update, so the view also holds when
// another girl comes to the middle.
void FiguresPage::look(float turn, float height, float distance) {
    turn_ = turn;
    height_ = height;
    distance_ = distance;
}

// Aims at a point on the girl in the middle, or at the origin if there is none, and sets the
// camera on a circle around that point. A turn of 0 puts it on the positive z side, 90 on the
// positive x side.
void FiguresPage::placeCamera() {
    const Object* root = middle_ < builders_.size() ? builders_[middle_]->AvatarRoot() : nullptr;
    Vector3 at = root ? root->transform()->position() : Vector3();
    // The camera stays where it was until she is put in her place. compareBuilds relies on the
    // same limit of 1000.
    if (at.x > 1000) return; // she is being put together
    // A height above 1 means a close view, which follows the head. The height cancels out: at.y is
    // the head minus 1.28 plus 0.1, and the aim adds 1.28 - 0.07, which ends 0.03 above the head
    // node. Without such a node the aim is 1.21 above her root.
    if (height_ > 1 && root)
        if (const Object* head = root->findDeep("Body_5_head")) at.y = head->transform()->position().y - height_ + 0.1f;
    // From afar several girls are seen as a group: the aim moves to x = 0 and the distance grows
    // from 6.1 to 8.54. At 1.25 the view stays with the one in the middle.
    const bool isGroup = builders_.size() > 1 && distance_ > 2;
    if (isGroup) at.x = 0;
    const float turn = turn_ * float(M_PI) / 180;
    const Vector3 aim = at + Vector3(0, height_ > 1 ? height_ - 0.07f : height_, 0);
    // The 0.04 is scaled with the distance, so the camera looks down at the same slight angle from
    // near and far.
    camera_->transform()->setPosition(aim + Vector3(std::sin(turn), 0.04f, std::cos(turn)) * distance_ *
                                                (isGroup ? 1.4f : 1));
    camera_->transform()->lookAt(aim);
}

// Gathers the enabled renderers of the girl in the middle anew in each update, so that a change of
// mode, weapon or visibility shows at once.
void FiguresPage::eachUpdate() {
    placeCamera();
    const MirelAvatarProvider* provider = her();
    if (!provider) return state_->setText("…");
    // Sets drop duplicates and sort the names, which keeps the text steady from frame to frame.
    std::set<std::string> meshes, shaders, accents; // accents of gear, which are hers
    const_cast<MirelAvatarProvider*>(provider)->object()->visit(false, [&](Object& node) {
        const auto* renderer = node.get<Renderer>();
        if (!renderer || !renderer->isEnabled()) return false;
        meshes.insert(node.name());
        for (const Material* material : renderer->sharedMaterials())
            if (material && material->shader()) {
                const std::string& name = material->shader()->name();
                // Keeps what follows the last underscore: "Mirel/Mirel_Toon_Line_01_Home" becomes
                // "Home". Without an underscore npos + 1 wraps to 0, and the whole name stays.
                shaders.insert(name.substr(name.rfind('_') + 1));
                const Colour32 colour(material->colour());
                // Other materials are left out, as are accents whose "_Hers" is zero. A colour of
                // 255, 138, 61 is listed as FF8A3D.
                if (material->name().starts_with("accent") && material->number("_Hers") > 0)
                    accents.insert(format("{0:X2}{1:X2}{2:X2}", int(colour.r), int(colour.g), int(colour.b)));
            }
        return false;
    });
    std::string text = "meshes:";
    for (const std::string& mesh : meshes) text += " " + mesh;
    text += "\nshaders:";
    for (const std::string& shader : shaders) text += " " + shader;
    if (!accents.empty()) text += "\naccents:";
    for (const std::string& accent : accents) text += " " + accent;
    state_->setText(text);
}

// --- what she does

void FiguresPage::play(const std::string& state) {
    // The motion goes to everybody who is ready, not just to the girl in the middle. Those still
    // loading are skipped and won't catch up later.
    for (const auto& builder : builders_)
        if (MirelAvatarProvider* provider = builder->AvatarProvider(); provider && provider->BodyAnimator()) {
            provider->playAnimationCrossFade(state, 0.2f, {}, 0);
            // Walking also needs a speed, given along z at the greatest that the provider states
            // for home.
            if (state == "homeMove") provider->playMove({0, 0, provider->HomeMoveMaxSpd()});
        }
}

void FiguresPage::nextFace() {
    // Runs from 1 to 15 and round again: 0 gives 1, 14 gives 15, 15 gives 1. Face 7 is asked for
    // as "face_007".
    face_ = face_ % 15 + 1;
    for (const auto& builder : builders_)
        if (builder->AvatarProvider()) builder->AvatarProvider()->playAnimFace(format("face_{0:D3}", face_), 0);
    note(format("face {0}", face_));
}

// Writes a hierarchy as text, a line for each node: indented by depth, with " off" if inactive and
// with the names of its shaders. Two hierarchies can then be compared as strings, and the line
// breaks give the number of nodes.
static std::string treeOf(const Object& root) {
    std::string tree;
    root.visit(true, [&](Object& node) {
        int depth = 0;
        // Climbs from the node to the root, which itself has depth 0. The loop ends because each
        // visited node lies below that root.
        for (const Transform* t = node.transform(); t != root.transform(); t = t->parent()) ++depth;
        tree += std::string(size_t(depth), ' ') + node.name() + (node.isActive() ? "" : " off");
        if (const auto* renderer = node.get<Renderer>())
            for (const Material* material : renderer->sharedMaterials())
                if (material && material->shader()) tree += " " + material->shader()->name();
        tree += "\n";
        return false;
    });
    return tree;
}

// Builds the same parts twice, first in one go and then spread over frames, and compares the
// results as text. The builders never enter builders_, so the camera doesn't follow them, and each
// must be disposed of here.
Routine FiguresPage::compareBuilds() {
    clear();
    const auto& charas = *Singleton<Chara_BaseTableAccessor>::Instance();
    std::string trees[2];
    // The flag also serves as the index into trees: 0 for the build in one go, 1 for the one over
    // frames.
    for (bool isLater : {false, true}) {
        const auto builder = std::make_shared<AvatarBuilder>();
        const AvatarBuilder::PartIds ids{
            charas.HashKeys().at(0), costumes[0], "eqp_arm", "eqp_leg", {"att_sword_001", "spSkill_0101"}};
        const auto container = co_await builder->loadOnly(ids, AvatarSetting::create(Mode::Organization), {"n01"});
        if (isLater) {
            auto built = container->buildAsync().run();
            bool isSeen = false;
            while (!built.isDone()) {
                // While being put together she is kept beyond x = 1000. The check runs only as
                // long as the build isn't done, so her move to her final place at the end doesn't
                // count as being seen.
                isSeen |= builder->AvatarRoot()->transform()->position().x < 1000;
                co_await nextFrame();
            }
            note(isSeen ? "she was seen half-built" : "nothing of her was seen before she was complete");
        } else {
            container->build();
        }
        co_await endOfFrame(); // what was taken apart is gone
        trees[isLater] = treeOf(*builder->AvatarRoot());
        builder->Dispose();
    }
    note(trees[0] == trees[1]
             ? format("both builds give the same {0} nodes", std::count(trees[0].begin(), trees[0].end(), '\n'))
             : "the builds differ: " + trees[0] + "\n---\n" + trees[1]);
}

// Both parameters are taken by value, because a routine goes on after the call and references
// could outlive what they refer to. A fault ends up in loadFault_; success leaves that untouched,
// so the caller has to set it beforehand.
Routine FiguresPage::loadInto(std::shared_ptr<Builder> builder, std::string costume) {
    try {
        co_await builder->load({base::Hash(), costume, {}, {}, {}}, Mode::Home, {"n01"});
    } catch (const std::exception& error) {
        loadFault_ = error.what();
    }
}

// Loads a hundred times with one builder, and every third load isn't awaited before the next
// begins. At the end it tells what the cache still holds.
Routine FiguresPage::loadOften() {
    clear();
    auto& cache = *Singleton<AvatarAssetsCache>::Instance();
    const auto builder = std::make_shared<AvatarBuilder>();
    int built = 0;
    for (int i = 0; i < 100; ++i) {
        // The costume changes with each load, so no two loads in a row ask for the same one.
        const AvatarBuilder::PartIds ids{{}, costumes[i % 3], {}, {}, {"acs_ribbon_001"}};
        auto load = builder->load(ids, Mode::Home, {"n01"}).run();
        if (i % 25 == 24) note(format("{0} loads", i + 1));
        if (i % 3 == 2) { // the next one takes its place
            // The wait differs, so that loads are overtaken at different stages: i % 12 is 2, 5, 8
            // or 11 here.
            for (int frame = 0; frame < i % 12; ++frame) co_await nextFrame();
            continue;
        }
        co_await load;
        // Only awaited loads get here: 100 less the 33 that are overtaken, hence the 67 below. A
        // girl counts if her face mesh is found.
        built += builder->AvatarRoot()->findDeep("mesh_face_hom") != nullptr;
    }
    note(format("{0} of 67 stood there", built));
    builder->Dispose();
    // Objects go at the end of the frame, so the cache is released and listed only after that.
    co_await endOfFrame();
    cache.release2ndCache();
    note(cache.dump());
}

// Counts how often a motion reports its end: once the wave has played, and while she stands for
// nine seconds.
Routine FiguresPage::countEnds() {
    const Ref<MirelAvatarProvider> provider = her();
    if (!provider) co_return;
    // Shared with the callbacks, since the provider may keep one for longer than this routine
    // runs.
    auto ends = std::make_shared<int>(0);
    provider->playAnimation("n02", [ends] { ++*ends; }, 0);
    const float length = provider->PlayingAnimName().length;
    // Stops just short of the end: with a wave of 2 s the count is read at 1.9 s, so an end
    // reported by then is early. The second after that leaves time for the proper one.
    co_await seconds(length - 0.1);
    const int early = *ends;
    co_await seconds(1);
    note(format("a wave of {0:0.0} s ended {1} times, {2} of them early", length, *ends, early));
    *ends = 0;
    provider->playAnimation("n01", [ends] { ++*ends; }, 0);
    co_await seconds(9);
    note(format("standing ended {0} times", *ends));
    provider->playAnimation("nowhere", [ends] { ++*ends; }, 0);
    note(format("an unknown motion ended {0} times", *ends));
}

// The weight of a blend shape on her face, or -1 if the face, its mesh or the shape is missing. A
// missing shape therefore never looks like one at rest, which is 0.
static float shape(MirelAvatarProvider& provider, const char* name) {
    const Object* face = provider.object()->findDeep("mesh_face_hom");
    const auto* skin = face ? face->get<SkinnedMeshRenderer>() : nullptr;
    const int index = skin && skin->sharedMesh() ? skin->sharedMesh()->blendShape(name) : -1;
    return index < 0 ? -1 : skin->blendShapeWeight(index);
}
static float openMouth(MirelAvatarProvider& provider) {
    // Either shape opens the mouth, so the larger weight counts.
    return std::max(shape(provider, "mouth_paku1"), shape(provider, "mouth_paku2"));
}

// Lets her speak a line and samples the mouth in each frame until the speech is done: how far it
// opens at most, and whether it rests in the pause.
Routine FiguresPage::speak() {
    const Ref<MirelAvatarProvider> provider = her();
    if (!provider) co_return;
    auto speech = provider->playLipSyncProgress("おはよう。きょうも", 0.1f).run();
    const double began = Time::time();
    float most = 0, pause = 100;
    while (!speech.isDone()) {
        // Samples are taken at the end of the frame, after the animation of that frame has had its
        // turn.
        co_await endOfFrame();
        const double now = Time::time() - began;
        most = std::max(most, openMouth(*provider));
        // The full stop is the fifth of the nine characters, which at 0.1 s a character falls
        // between 0.4 and 0.5 s. If no frame hits this window, pause keeps its 100.
        if (now > 0.4 && now < 0.55) pause = std::min(pause, openMouth(*provider));
    }
    note(format("spoke {0:0.0} s, mouth open to {1:0}, at rest {2:0}, then {3:0}", Time::time() - began, most, pause,
                openMouth(*provider)));
}

// First watches her blink by herself for 14 s, then checks that a face with shut eyes isn't
// disturbed by blinking.
Routine FiguresPage::blink() {
    const Ref<MirelAvatarProvider> provider = her();
    if (!provider) co_return;
    provider->stopAnimFace();
    provider->playAnimation("n01", {}, 0);
    double shut = 0, longest = 0;
    int blinks = 0;
    for (const double end = Time::time() + 14; Time::time() < end;) {
        co_await endOfFrame();
        if (shape(*provider, "eyes_pati") > 0) {
            // A blink is counted in its first frame only, when shut is still zero; the following
            // frames just add to its length. Three frames of 0.03 s make one blink of 0.09 s.
            blinks += shut == 0;
            shut += Time::delta();
        } else {
            shut = 0;
        }
        longest = std::max(longest, shut);
    }
    note(format("blinked {0} times, {1:0.00} s at most", blinks, longest));
    provider->playAnimFace("face_003", 0);
    co_await seconds(1);
    float least = 100;
    // The lowest weight of 120 frames is kept, so a single frame in which the eyes open shows in
    // the result.
    for (int frame = 0; frame < 120; ++frame) {
        co_await endOfFrame();
        least = std::min(least, shape(*provider, "eyes_pati"));
    }
    provider->stopAnimFace();
    co_await seconds(0.1);
    note(format("eyes that are shut stay at {0:0}, then they are at {1:0}", least, shape(*provider, "eyes_pati")));
}

Routine FiguresPage::followBall() {
    const Ref<MirelAvatarProvider> provider = her();
    if (!provider) co_return;
    const Transform* head = provider->object()->findDeep("Body_5_head")->transform();
    // Brings the angle into -180 to 180: 350 becomes -10. Without this a small turn across zero
    // would read as almost a full circle.
    const auto yaw = [&] { return std::remainder(head->angles().y, 360.f); };
    const Ref<Object> ball = thing("Ball", Mesh::sphere(), nullptr, head->position() + Vector3(0.9f, 0.15f, 1),
                                   Vector3::one() * 0.12f, {1, 0.45f, 0.3f, 1});
    // Taken before she is told to look, as all later angles are told relative to it.
    const float before = yaw();
    provider->setLookAt(true, ball);
    provider->Avatar()->setWeightHead(0.8f);
    provider->setLookAtWeight(1, 0.3f);
    co_await seconds(1);
    note(format("her head turned by {0:0} degrees", yaw() - before));
    for (int frame = 0; frame < 90; ++frame) {
        // Ninety steps of -0.02 carry the ball from 0.9 on one side of her to 0.9 on the other.
        ball->transform()->translate({-0.02f, 0, 0}, false);
        co_await nextFrame();
    }
    note(format("and to the other side by {0:0}", yaw() - before));
    // The weight goes down first and the target is taken away half a second later, so that the
    // head has time to sink back.
    provider->setLookAtWeight(0, 0.3f);
    co_await seconds(0.5);
    provider->setLookAt(false, nullptr);
    // Five degrees are allowed, since her head needn't come back to exactly the angle it had.
    note(std::abs(yaw() - before) < 5 ? "and sank back" : "and stayed there");
    destroy(ball);
}

// Whether pictures may be taken from here.
void FiguresPage::tellWhatIsSeen() {
    MirelAvatarProvider* provider = her();
    if (!provider) return;
    Common::Avatar::HipGuard guard(*provider);
    const Vector3 hip = guard.HipWPos;
    // Moves the page's own camera to the given offset, turns it to the hip and asks the guard. The
    // order in which the three calls below are evaluated is open in C++, which does no harm, as
    // each sets place and direction afresh.
    const auto isSeenFrom = [&](Vector3 way) {
        camera_->transform()->setPosition(hip + way);
        camera_->transform()->lookAt(hip);
        return guard.isHipVisible(*camera_);
    };
    note(format("from ahead {0}, from below {1}, from below and behind {2}", isSeenFrom({0, 0, 1}),
                isSeenFrom({0, -0.6f, 0.6f}), isSeenFrom({0, -0.6f, -0.6f})));
    // Puts the camera back within the same call, so none of the trial views stays.
    placeCamera();
}

// Brings a girl in battle, starts her special attack and looks three times: half a second in, a
// frame after its end is asked for, and 1.5 s later.
Routine FiguresPage::special() {
    co_await showUnit(Mode::Battle);
    const Ref<MirelAvatarProvider> provider = her();
    if (!provider) co_return;
    for (const auto& gun : provider->getLongWeapon()) gun->setActive(false);
    // The callback holds a share of this text, so it may still add to it when the routine is over.
    auto events = std::make_shared<std::string>();
    provider->startSpSkill(
        7, {.event = [events](SpAttackEvent::EventType type) { *events += " " + std::to_string(int(type)); },
            .sound = {},
            .effect = {}});
    const Object* ring = provider->object()->findDeep("Ring");
    // Names the states that her body and the model around the ring are in, so that one can see
    // whether the two keep step. The model's animator sits on the parent of the ring.
    const auto names = [&] {
        const auto* model = ring->transform()->parent()->get<Animator>();
        std::string text;
        for (const char* state : {"e22", "e23", "e22_e24"})
            if (provider->BodyAnimator()->current(0).is(state)) text += state;
        for (const char* state : {"h22", "h23"})
            if (const_cast<Animator*>(model)->current(0).is(state)) text += std::string(" ") + state;
        return text;
    };
    co_await seconds(0.5);
    note("special attack: " + names() + (ring->isActiveInHierarchy() ? ", its model is there" : ", without its model"));
    provider->endSpSkill();
    co_await nextFrame();
    note("its end: " + names());
    co_await seconds(1.5);
    note("events" + *events + (ring->isActiveInHierarchy() ? ", the model stays" : ", the model is gone"));
}

// Goes through cheeks, transparency, stealth and ambient colour, with pauses to look at each.
// Cheeks, alpha, stealth and colour are each set back before the end.
Routine FiguresPage::fades() {
    const Ref<MirelAvatarProvider> provider = her();
    if (!provider) co_return;
    provider->setsCheekColor(0.55f);
    co_await seconds(0.5);
    note("cheeks");
    co_await seconds(1);
    provider->setsCheekColor(0);
    provider->setAvatarAlpha(0.5f);
    note("half there");
    co_await seconds(1);
    provider->setAvatarAlpha(1);
    provider->beginStealthFade(true, 1);
    co_await seconds(0.5);
    // Read half a second into the fade, from the first material only, so she must have at least
    // one.
    note(format("stealth {0:0.000}", provider->AllMaterials()[0]->number("_StColOfs")));
    co_await seconds(1);
    bool isSeen = false;
    // A single enabled renderer is enough for "still seen". The list may hold empty entries, hence
    // the check.
    for (const Renderer* renderer : provider->AllRenderers()) isSeen |= renderer && renderer->isEnabled();
    note(isSeen ? "still seen" : "hidden");
    provider->beginStealthFade(false, 1);
    co_await seconds(0.6f);
    // Read on the way back, 0.6 s in, where a "_Cutoff" above zero is taken as a sign that the
    // fade is running.
    note(provider->AllMaterials()[0]->number("_Cutoff") > 0 ? "she comes" : "nothing of her comes");
    co_await seconds(1);
    provider->setPresetAmbientColor("evening");
    note("evening");
    co_await seconds(1);
    provider->setPresetAmbientColor("day");
    note("back again");
}

// Gives the builder two costumes that it has to refuse and then a good one, to see that a failed
// load doesn't spoil the next. All three go through the same builder.
Routine FiguresPage::refuse() {
    clear();
    const auto builder = std::make_shared<AvatarBuilder>();
    builders_.push_back(builder);
    for (const char* costume : {"chr1_099_01_001", ""}) {
        // Stays if no fault comes, so a costume that is wrongly accepted is told as "refused:
        // nothing".
        loadFault_ = "nothing";
        co_await loadInto(builder, costume);
        note("refused: " + loadFault_);
    }
    try {
        // The result is of no interest, only the exception. If none comes, no line is written.
        AvatarBuilder::getCostumeId("actress_005", 1);
    } catch (const std::exception& error) {
        note(std::string("refused: ") + error.what());
    }
    // Must be empty before the last load, because any text left in it would read as a failure
    // below.
    loadFault_.clear();
    co_await loadInto(builder, costumes[0]);
    builder->AvatarProvider()->setAvatarAlpha(1);
    note(loadFault_.empty() && her() ? "the next one came" : "the next one failed: " + loadFault_);
}

}
