/*
 * Plays the game through GamePlayer and measures its battles: frames of a crowded fight against
 * BareBattle drawing the same scene, the longest frames of a whole battle, and the time and memory
 * that starts take. Crowd builds the fight and keeps shots flying; seenThings and viewNow copy
 * what its camera sees for the bare program. Most times are the best of many rounds, as
 * disturbances can only add to them. The scripted steps wait for texts and pages of the game, so
 * their order follows the course of a stage.
 */
#include "app/GraphicsSettingRegister.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/BulletParams.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "benches/BareBattle.h"
#include "benches/Bench.h"
#include "benches/GamePlayer.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Memory.h"
#include "engine/machine/Screen.h"
#include "ui/OffScreenRenderer.h"
#include "ui/pages/Way.h"
#include <GLES3/gl3.h>
#include <chrono>
#include <cmath>
#include <fstream>
#include <malloc.h>
#include <unistd.h>

using namespace engine;

namespace {

double now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Opens the first way of that name. An unknown name does nothing and isn't reported here.
void startStage(const std::string& name) {
    for (const auto& [way, open] : Pages::Way::all())
        if (way == name) return open();
}

// --- the giant among twelve embers

class Crowd {
public:
    // Beats the first area and goes on to the second before adding enemies of its own, so that the
    // stage's progress doesn't interfere with them.
    explicit Crowd(GamePlayer& player) : player_(player) {
        startStage("Giant");
        player.play({"wait \"敵を全滅させろ！\"", "gone \"敵を全滅させろ！\"", "until \"NEXT AREA\" tap \"Beat all\"",
                     "wait \"敵を全滅させろ！\"", "gone \"敵を全滅させろ！\"", "pause 5"});
        // A static switch that outlives this object; the constructor sets it and nothing in Crowd
        // takes it back.
        UnitManager::enemyAttackDisable_g = true;
        for (int i = 0; i < embers; ++i) {
            GenerateEnemyInfo info;
            info.enemyId = std::array{"enemy_001", "enemy_002", "enemy_003", "enemy_004"}[size_t(i % 4)];
            info.groupId = "200";
            info.index = i;
            // Two rows of six: x goes from -10 to 10 in steps of 4, z is 4 or 9. For i = 7 that
            // makes (-6, 0, 9).
            info.position = {float(i % 6) * 4 - 10, 0, float(i / 6) * 5 + 4};
            info.playSpawnFadeSeconds = 1;
            units().generateEnemy(info, [](UnitBase* unit) { unit->transform()->setAngles({0, 180, 0}); });
        }
        // The pool is requested before the first shot, and the pause below lets frames pass, so
        // that this work doesn't fall into the measured ones.
        bullets().requestCreatePoolEnemy(*bullets().getBulletParams(shot, 0), shots);
        bullets().setNeedFixRequestCreatePool();
        player.play({"pause 3"});
    }

    void frame() {
        constexpr int newOnes = 2; // the oldest come back for them
        // With 150 shots in the pool, two a frame go once round it in 75 frames.
        for (int i = 0; i < newOnes; ++i) fire();
        player_.frame();
    }

    // The other three of a room, beside her.
    void addFriends() {
        const auto& party = Battle::Instance()->Setting()->playerSettings;
        UnitManager::GeneratePlayerInfo info;
        info.playerSetting = party[1];
        info.isLocal = false;
        info.objId = ObjId::generateId(ObjId::ManagedType::Player, 3);
        units().generatePlayer(info, [](UnitBase* made) { made->object()->setActive(true); });
        player_.play({"pause 1"});
        UnitBase* self = units().getCurrentPlayer();
        for (const Ref<UnitBase>& each : units().getPlayerList()) {
            if (each == self) continue;
            each->AvatarCtrl()->setActiveAvatarObj(true);
            // Indexed by the player's slot, so slots must stay below 4. The offsets count from the
            // local player, who is skipped above and stays where she is.
            static constexpr Vector3 places[] = {{}, {-2.5f, 0, 1.5f}, {2.5f, 0, 1.5f}, {0, 2.5f, 3}};
            each->transform()->setPosition(self->transform()->position() + places[each->objId.PlayerSlot()]);
        }
        player_.play({"pause 0.5"});
    }

    std::vector<Vector3> places() const {
        std::vector<Vector3> all;
        for (const BulletBase* bullet : Object::findAll<BulletBase>()) all.push_back(bullet->getPosition());
        return all;
    }

private:
    static constexpr int embers = 12, shots = 150;
    static constexpr const char* shot = "ebullet_ball";
    static UnitManager& units() { return *UnitManager::Instance(); }
    static BulletManager& bullets() { return *BulletManager::Instance(); }

    // High enough to hit nobody.
    void fire() {
        auto* bullet = bullets().allocBullet(shot, 0)->get<BulletBase>();
        bullet->play(false);
        bullet->setUndeletable(true);
        // The counter times 37, taken as radians, scatters the shots over a circle of radius 10
        // around z = 5, at heights from 4 to 8. It is the same sequence on each run, so runs can
        // be compared.
        const float angle = float(++fired_ * 37);
        bullet->setPosition({10 * std::sin(angle), 4 + float(fired_ % 5), 10 * std::cos(angle) + 5});
        bullet->setDirection({std::sin(angle * 3), 0, std::cos(angle * 3)});
        bullet->setupFinish();
    }

    GamePlayer& player_;
    int fired_ = 0;
};

// --- what the bare program draws

// The meshes that the battle's camera sees, as they stand now.
std::vector<BareBattle::Thing> seenThings() {
    std::vector<BareBattle::Thing> things;
    for (Renderer* renderer : Renderer::all()) {
        if (!renderer->isVisible() || !renderer->isActiveAndEnabled()) continue;
        Ref<Mesh> mesh;
        const auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(renderer);
        if (skinned) {
            // Bakes the present pose into a mesh of its own. The bare program therefore draws a
            // still figure and has no skinning to pay for.
            mesh = new Mesh;
            skinned->bake(*mesh);
        } else if (dynamic_cast<MeshRenderer*>(renderer)) {
            mesh = renderer->get<MeshFilter>()->sharedMesh();
        }
        // A corner needs a place and a normal, so meshes without a normal for each position are
        // left out.
        if (!mesh || mesh == Mesh::ball() || mesh->normals().size() != mesh->positions().size()) continue;
        BareBattle::Thing thing;
        thing.matrix = renderer->transform()->toWorld();
        thing.isOutlined = skinned;
        for (size_t i = 0; i < mesh->positions().size(); ++i)
            thing.corners.push_back({mesh->positions()[i], mesh->normals()[i], 0});
        const auto& materials = renderer->sharedMaterials();
        // Parts beyond the last material are left out.
        for (int part = 0; part < mesh->partCount() && size_t(part) < materials.size(); ++part) {
            Material* material = materials[size_t(part)];
            if (!material || material->queue() > 2500) continue; // lights on the ground
            // The glow travels in the alpha, where the bare shader takes it as the share of unlit
            // colour.
            const uint32_t colour = Colour32(material->colour().withAlpha(material->number("_Glow"))).packed();
            for (const int corner : mesh->indices(part)) {
                // The colour belongs to the corner and not to the part: if two parts share a
                // corner, the later one decides.
                thing.corners[size_t(corner)].colour = colour;
                thing.indices.push_back(uint32_t(corner));
            }
        }
        // A mesh whose parts were all passed over would be an empty draw call.
        if (!thing.indices.empty()) things.push_back(std::move(thing));
    }
    return things;
}

BareBattle::View viewNow() {
    const Camera& camera = *BattleCameraCtrl::Instance()->getCameraComponent();
    const Transform& eye = *camera.transform();
    // The factor is half of pi / 180, as the angle is in degrees and the view needs half the
    // height: 60 degrees give tan(30°) = 0.577.
    const float height = std::tan(camera.fieldOfView() * 0.00872664626f);
    return {camera.projection() * camera.view(),
            eye.position(),
            eye.right(),
            eye.up(),
            eye.forward(),
            height * camera.aspect(),
            height};
}

// In turns, a frame each: what disturbs one falls on the other as well.
void race(const std::string& name, Crowd& crowd) {
    constexpr int rounds = 150;
    Screen::setDrawn(true);
    // Lets the scene settle before it is copied. From then on the bare program repeats that one
    // moment, while the crowd moves on.
    for (int i = 0; i < 10; ++i) crowd.frame();
    BareBattle bare(seenThings(), crowd.places(), viewNow());
    double ours = 1e9, theirs = 1e9;
    for (int i = 0; i < rounds; ++i) {
        const double begin = now();
        crowd.frame();
        // Counts the drawing as part of the game's own time, and keeps its rest from falling into
        // the bare frame that follows. The bare frame ends with a glFinish of its own.
        glFinish();
        const double middle = now();
        bare.frame();
        ours = std::min(ours, middle - begin);
        theirs = std::min(theirs, now() - middle);
    }
    bench::print(name, ours, {{"bare", theirs}});
}

// With all options for graphics on that level.
double drawnWith(Crowd& crowd, Config::GraphicsSettingRegister::Quality level) {
    const auto graphics = Singleton<Config::GraphicsSettingRegister>::Instance();
    graphics->setQuality(level);
    graphics->apply(true, true);
    Core::Fx::OffScreenRenderer::resize(Core::Fx::OffScreenRenderer::Size(), false);
    // These frames aren't timed, so that what is set up once after the change of level doesn't
    // count.
    for (int i = 0; i < 10; ++i) crowd.frame();
    double best = 1e9;
    for (int i = 0; i < 100; ++i) {
        const double begin = now();
        crowd.frame();
        glFinish();
        best = std::min(best, now() - begin);
    }
    return best;
}

// --- the longest frames

// Of a whole battle.
void printFrames(GamePlayer& player, const std::string& name, bool isDrawn) {
    // Measures one stretch of the battle. Each part goes on where the one before it stopped, so
    // they can't be reordered or left out singly.
    const auto part = [&](const char* which, std::initializer_list<const char*> steps) {
        const GamePlayer::Frames frames = player.measure(isDrawn, steps);
        bench::printNoted(name + "-" + which, frames.longest, std::to_string(frames.slow) + " frames above 8 ms");
    };
    startStage("Giant");
    player.play({"wait cut_StageStart_001"});
    part("film", {"wait \"敵を全滅させろ！\""});
    part("fight", {"gone \"敵を全滅させろ！\"", "tap Auto-pilot", "pause 5", "until \"NEXT AREA\" tap \"Beat all\"",
                   "wait \"敵を全滅させろ！\"", "gone \"敵を全滅させろ！\"", "pause 5",
                   "until cut_StageEnd_002 tap \"Beat all\""});
    part("victory", {"gone cut_StageEnd_002"}); // behind the cover that comes then frames may be long
    // Leads back to the home page, outside the measuring, so that the next battle can start from
    // there.
    player.play({"wait Pages_Frame_StageResult_BootupPage",
                 "until Pages_Frame_HomeTop_MainPage tap \"次へ\" \"戻る\" OK Home", "pause 2"});
}

// --- start and memory

// What a few pictures and the way home leave behind: a device frees textures only as it draws.
void settle(GamePlayer& player) {
    // Drawing has to come first: textures are freed by it, and only then is there memory to give
    // back.
    player.measure(true, {"pause 3"});
    giveBackMemory();
}

double bytesInUse() {
    // Large blocks are mapped separately and missing from uordblks, so hblkhd is added.
    const struct mallinfo2 all = mallinfo2();
    return double(all.uordblks + all.hblkhd);
}

double residentBytes() {
    std::ifstream statm("/proc/self/statm");
    long all = 0, resident = 0;
    // The first two numbers are the whole size and the resident part, both in pages: 1000 pages of
    // 4096 bytes are about 4.1 MB.
    statm >> all >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE));
}

bool isStageSeen() {
    // May be asked at any moment, also before a battle or its CutMan exists; then the answer is
    // no.
    const Battle* battle = Battle::Instance();
    return battle && battle->CutMan() && battle->CutMan()->IsAnimationPlayReady().value();
}

}

// What is drawn by Mesa at 720 × 1280. A bare program that draws the same may be faster by 1 / 0.7.
BENCH(battle) {
    GamePlayer player;
    Crowd crowd(player);
    // Just for the next measurement: race switches drawing on again.
    Screen::setDrawn(false);
    bench::compare("battle-undrawn", [&] { crowd.frame(); }, {});
    race("battle", crowd);
    crowd.addFriends();
    race("battle-four-girls", crowd);
    using Quality = Config::GraphicsSettingRegister::Quality;
    // Taken before the call below, so that high is measured first and the order of evaluating
    // arguments doesn't matter.
    const double high = drawnWith(crowd, Quality::Hi);
    bench::print("battle-low", drawnWith(crowd, Quality::Low), {{"high", high}});
}

BENCH(battle_start_frames) {
    GamePlayer player;
    printFrames(player, "battle-first", true); // shows much that is new
    printFrames(player, "battle-drawn", true);
    printFrames(player, "battle-undrawn", false);
}

BENCH(battle_start) {
    GamePlayer player;
    double start = 1e9, retry = 1e9, afterTwo = 0;
    for (int i = 1; i <= 10; ++i) {
        startStage("Giant");
        start = std::min(start, player.watch(isStageSeen));
        UnitManager::enemyAttackDisable_g = true; // on a busy machine she would lose meanwhile
        player.play({"wait \"敵を全滅させろ！\"", "gone \"敵を全滅させろ！\"", "pause 3"});
        Battle::Instance()->end(BattleOutcome::Retried, 10);
        // The old stage still counts as seen for a while. Without waiting for its end, the next
        // watch would be over at once and the retry would seem to take no time.
        player.watch([] { return !isStageSeen(); });
        retry = std::min(retry, player.watch(isStageSeen));
        player.play({"wait \"敵を全滅させろ！\"", "gone \"敵を全滅させろ！\"", "until \"NEXT AREA\" tap \"Beat all\"",
                     "wait \"敵を全滅させろ！\"", "gone \"敵を全滅させろ！\"", "pause 5",
                     "until Pages_Frame_StageResult_BootupPage tap \"Beat all\"",
                     "until Pages_Frame_HomeTop_MainPage tap \"次へ\" \"戻る\" OK Home", "pause 2"});
        // Both readings of the memory in use, after two battles and after ten, are taken in the
        // same settled state. Their difference is what eight more battles leave behind.
        if (i == 2 || i == 10) settle(player);
        if (i == 2) afterTwo = bytesInUse();
    }
    // The asked values are limits in place of a rival: a start of 1 s against 2 gives the ratio 2,
    // and a ratio below 1 means that the limit is missed.
    bench::print("battle-start", start, {{"asked", 2}});
    bench::print("battle-retry", retry, {{"asked", 1}});
    bench::printBytes("battle-memory", residentBytes(), {{"asked", 400e6}});
    bench::printBytes("battle-memory-in-use", bytesInUse(), {{"after-two", afterTwo}});
}
