// What an area needs before it begins, and where its players stand.
#include "app/RegularGarbageCollector.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleScore.h"
#include "battle/BattleScoreV2.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/TemplatePoolManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/areas/SPSkillSpawnManager.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/areas/WavePlacement.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/cameras/WindTrailDischarger.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/enemies/RadarManager.h"
#include "battle/skills/BuffDistributor.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "gfx/backgrounds/VColony.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/battle/MapTableAccessor.h"
#include "tables/battle/Wave_DataTableAccessor.h"

#include <cmath>

using engine::nextFrame, engine::Quaternion, engine::Routine, engine::Vector3;

// Both are loaded for each area, whatever its table names. calcStartParams falls back on the start
// one when its row gives no formation.
static constexpr const char* defaultStartFormationName_g = "form_start_default";
static constexpr const char* defaultEnemyFormationName_g = "form_enemy_default";

// Tables write "none" for no music, which counts the same as an empty cell. calcStartParams relies
// on this too when it resets bgmId_ to "none".
static bool isSet(const std::string& word) { return !word.empty() && word != "none"; }

// --- loading

Routine WaveManager::loadDataFiles() {
    // The old lists have to go first: loadForm skips a name that is already listed, so a leftover
    // entry would keep its object from the area before.
    clearDataFiles();
    // Areas count from 1, the list from 0.
    const auto& area = Battle::Instance()->NowStageDataLine()->areas.at(size_t(nowArea_ - 1));
    mapBgmId_ = area.bgmId.value_or("");
    if (mapBgmId_.empty()) mapBgmId_ = Singleton<MapTableAccessor>::Instance()->getDefaultBgm(area.map);
    std::vector<std::string> music = Battle::Instance()->charaMusicList, enemyIds;
    if (!mapBgmId_.empty()) music.insert(music.begin(), mapBgmId_);
    std::map<std::string, int> humanoids; // rows of each

    // Keeps each word once, in the order of first appearance. The lists are short, so a linear
    // search will do.
    const auto addNew = [](std::vector<std::string>& list, const std::string& word) {
        if (std::find(list.begin(), list.end(), word) == list.end()) list.push_back(word);
    };
    auto* units = UnitManager::Instance();
    loadForm(&WaveManager::formationList_, defaultStartFormationName_g);
    loadForm(&WaveManager::formationList_, defaultEnemyFormationName_g);
    for (base::Hash row : rows()) {
        const std::string condition = waveTable_->getCondition(row);
        // Such a row describes the scenery of the map, not a group, so nothing else is read from
        // it.
        if (condition == "setStartMapFx") {
            setupVMedium(row);
            continue;
        }
        if (const std::string bgm = waveTable_->getBgmName(row); isSet(bgm)) addNew(music, bgm);
        loadForm(&WaveManager::splineList_, waveTable_->getSpline(row));
        loadForm(&WaveManager::formationList_, waveTable_->getFormation(row));
        const std::string enemy = waveTable_->getEnemy(row);
        // The form and the path of a random boss are loaded above like those of any other row, but
        // its enemy is left out of the models to preload.
        if (condition == "setRandomBoss" || enemy.empty()) continue;
        addNew(enemyIds, enemy);
        const auto params = units->getEnemyParams(enemy);
        // Counts rows, while enemyIds holds the enemy once: a humanoid named by three rows has 3
        // here. preloadModels takes this number in place of its own estimate.
        if (params && params->type == EnemyParams::Type::Humanoid) ++humanoids[enemy];
    }
    auto* radars = RadarManager::Instance();
    if (radars && !radars->IsReady())
        radars->prewarmAsObservable(int(Battle::Instance()->Defines()->getValue("radarFirstPoolSize"))).subscribe();
    preloadModels(std::move(enemyIds), humanoids);
    co_await start(BattleSoundPlayer::Instance()->loadBGM(music));

    const auto* camera = Battle::Instance()->FollowupCam();
    // Without a camera the condition holds at once.
    co_await engine::until([&] { return !camera || camera->IsReady(); });
    const auto isLoading = [](const Forms& forms) {
        return std::any_of(forms.begin(), forms.end(), [](auto& form) { return !form.second.isFinished; });
    };
    // An entry counts as loading from the moment loadForm adds it. One whose scene is missing is
    // erased there, which is what lets this wait end.
    co_await engine::until([&] { return !isLoading(splineList_) && !isLoading(formationList_); });

    // Starts out true when there is no seed manager to wait for. The flag is shared with the
    // callback, so it stays valid whichever of the two lives longer.
    const auto areSeedsReady = std::make_shared<bool>(!spSkillSpawnMan_);
    if (spSkillSpawnMan_) spSkillSpawnMan_->setup([areSeedsReady] { *areSeedsReady = true; });
    const auto pool = ServiceLocator<Common::TemplatePoolManager>::Instance();
    // These loaders are polled once a frame until all of them are ready in the same frame. Radars
    // count only where there is a manager for them.
    while (!*areSeedsReady || !BulletManager::Instance()->isLoadRequestComplete() ||
           !EffectManager::Instance()->isLoadRequestComplete() || (radars && !radars->IsReady()) || !pool->IsReady() ||
           units->isLoadingLogicOrAction())
        co_await nextFrame();
    // Has to come after the wait for the formations, since it counts the members of a group by the
    // children of its loaded form.
    waveAnalyze();
    co_await RegularGarbageCollector::unloadResources().run();
}

void WaveManager::addFormationData(const std::string& name) { loadForm(&WaveManager::formationList_, name); }

// A missing one is reported, and the area goes on without it.
void WaveManager::loadForm(Forms WaveManager::* list, const std::string& name) {
    // The entry is added before the load begins. It marks the name as asked for, so a second row
    // with the same formation doesn't load it again.
    if (name.empty() || !(this->*list).add(name, {})) return;
    LoadTemplate::fromScene(this, name, [this, list, name](engine::Object* source) {
        // Looked up again by name instead of keeping a pointer, because clearDataFiles may have
        // emptied the list while the scene was loading.
        FormationData* form = (this->*list).find(name);
        if (!form) return; // the area is over
        if (!source) {
            (this->*list).erase(name);
            return;
        }
        // The copy hangs under the manager and stays inactive: it is a pattern to read or to copy
        // from. Splines get no FormCtrl.
        engine::Object* object = engine::instantiate(source, transform());
        if (list == &WaveManager::formationList_) object->getOrAdd<FormCtrl>();
        object->setActive(false);
        form->go = object;
        form->isFinished = true;
    });
}

// While the scene is still loading this gives an entry whose go is null, so callers have to check
// both the pointer and go. After a failed load it is null again.
const FormationData* WaveManager::getFormationData(const std::string& name) const { return formationList_.find(name); }
const SplineData* WaveManager::getSplineData(const std::string& name) const { return splineList_.find(name); }
// Null for an unknown path as well as for one that hasn't come yet.
engine::Object* WaveManager::getBezierSpline(const std::string& name) const {
    const SplineData* spline = getSplineData(name);
    return spline ? spline->go.get() : nullptr;
}

// The decide columns of the row are read in their own way here: the function says whether it runs
// by itself, the first argument names the template, and an optional second one gives the scale
// along z.
void WaveManager::setupVMedium(base::Hash row) {
    const std::string kind = waveTable_->getDecideFunc(row);
    const auto args = waveTable_->getDecideArg(row);
    // The comparison is exact, and the two words differ in the case of their "c". Any other word,
    // or a row without arguments, leaves vmedium_ as it was.
    if ((kind != "manualVcolony" && kind != "autoVColony") || args.Count() == 0) return;
    vmedium_->clear();
    vmedium_->isAuto = kind == "autoVColony";
    // A second argument that isn't a number is passed over, and zScale keeps the value it has
    // after clear().
    if (args.Count() > 1)
        if (const auto scale = base::tryParse<float>(args[1])) vmedium_->zScale = *scale;
    const auto position = waveTable_->getPosition(row);
    vmedium_->pos = {position[0], position[1], position[2]};
    // The serial is captured by value. If another area or a retry has begun by the time the
    // template comes, the numbers differ and the object isn't made.
    LoadTemplate::fromScene(this, args[0], [this, area = areaSerial_](engine::Object* source) {
        if (!source || area != areaSerial_) return;
        engine::Object* core = engine::instantiate(source, transform());
        core->transform()->setPosition(vmedium_->pos);
        vmedium_->anim = core->getInChildren<engine::Animator>(true);
        vmedium_->root = core->getInChildren<Common::Fx::VColony::Root>(true);
        // The scale was read before there was an object, so it is handed over again once anim and
        // root are set.
        vmedium_->setZScale(vmedium_->zScale);
    });
}

void WaveManager::clearDataFiles() {
    // Goes before clear(), while the object can still be reached through anim.
    if (hasVMedium()) engine::destroy(vmedium_->anim->object());
    vmedium_->clear();
    for (Forms* list : {&splineList_, &formationList_}) {
        // Objects are destroyed before their list is emptied, as the list is what leads to them.
        // Entries without go are still loading or have none; they just disappear.
        for (auto& [name, form] : *list)
            if (form.go) engine::destroy(form.go);
        *list = {};
    }
    activeGroups_.clear();
    // The battle or its discharger may be missing here, so both are checked.
    if (auto* battle = Battle::Instance(); battle && battle->WindTrailDischarger())
        battle->WindTrailDischarger()->stopAll();
}

// --- models

static constexpr int defaultCacheLimitCount_g = 30, defaultCacheCount_g = 4;
// For those that pass isZako: 20 when the table names them, and at least 10 when they come as free
// children.
static constexpr int defaultZakoCacheCount_g = 20, defaultChildZakoCacheCount_g = 10;

// An enemy without parameters isn't one.
static bool isZako(const std::string& enemyId) {
    const auto params = UnitManager::Instance()->getEnemyParams(enemyId);
    return params && params->category == EnemyParams::Category::Enemy && params->isZako();
}

using Counts = base::OrderedMap<std::string, int>;

// Adds up the descendants of `count` enemies. The first childIds, as many as there are childNodes,
// are parts fixed to a node; the rest are free. With childIds a, a, b and two nodes, one parent
// gives two a as parts and one b as free. If each a has a fixed c, two c follow. The depth limit
// of 16 ends the search where ids lead back to themselves.
static void searchChildren(const std::string& enemyId, int count, Counts& parts, Counts& free, int depth) {
    const auto params = enemyId.empty() || depth >= 16 ? nullptr : UnitManager::Instance()->getEnemyParams(enemyId);
    if (!params) return;
    // Gathered per parent first, so a child listed twice is searched once with the number 2
    // instead of twice with 1.
    Counts ownParts, ownFree;
    for (size_t i = 0; i < params->childIds.size(); i++)
        (i < params->childNodes.size() ? ownParts : ownFree)[params->childIds[i]] += count;
    for (auto [own, all] : {std::pair(&ownParts, &parts), std::pair(&ownFree, &free)}) {
        for (const auto& [child, number] : *own) searchChildren(child, number, parts, free, depth + 1);
        for (const auto& [child, number] : *own) (*all)[child] += number;
    }
}

// How many of each enemy the area is likely to need at once.
Counts WaveManager::SearchEnemyChildIds(const std::vector<std::string>& enemyIds) {
    Counts counts, parts, free;
    for (const std::string& id : enemyIds) {
        // Children are counted for one parent even where the parent itself gets 20 copies.
        searchChildren(id, 1, parts, free, 0);
        counts[id] += isZako(id) ? defaultZakoCacheCount_g : 1;
    }
    // Parts are added as counted, while free ones are raised to a minimum. A boss with two fixed
    // guns adds 2, but a single free child adds 4, or 10 if it is zako. A zako that the table
    // names and that is also such a child comes to 20 + 10 = 30.
    for (const auto& [id, count] : parts) counts[id] += count;
    for (const auto& [id, count] : free)
        counts[id] += std::max(count, isZako(id) ? defaultChildZakoCacheCount_g : defaultCacheCount_g);
    return counts;
}

// Turns enemies into models to pool. Enemies may share a model, so the numbers are summed by model
// first and each model is requested once. enemyIds is a copy of its own, which grows by the
// children found.
void WaveManager::preloadModels(std::vector<std::string> enemyIds, const std::map<std::string, int>& humanoids) {
    auto* units = UnitManager::Instance();
    base::OrderedMap<std::string, int> models; // how many of each
    for (const auto& [id, count] : SearchEnemyChildIds(enemyIds)) {
        if (const auto params = units->getEnemyParams(id); params && !params->model.empty())
            models[params->model] += count;
        if (std::find(enemyIds.begin(), enemyIds.end(), id) == enemyIds.end()) enemyIds.push_back(id);
    }
    std::vector<Common::TemplatePoolManager::PreloadTemplateInfo> list;
    for (const std::string& id : enemyIds) {
        const auto params = units->getEnemyParams(id);
        // Its entry is erased below as soon as one enemy has requested the model, so later enemies
        // with the same model end here.
        if (!params || !models.contains(params->model)) continue; // it has been taken
        const auto humanoid = humanoids.find(id);
        // A humanoid needs about one copy a row: 2 rows give 2, 6 rows give 4. Others use the sum
        // for the model, so two zako sharing one come to 40, which the next line cuts to 30.
        const int count =
            humanoid != humanoids.end() ? std::min(humanoid->second, defaultCacheCount_g) : models.at(params->model);
        list.push_back({params->model, std::min(count, defaultCacheLimitCount_g)});
        models.erase(params->model);
        for (const std::string& effect : EnemyBase::getCommonEffects(*params))
            EffectManager::Instance()->getEnemyEffect(effect);
    }
    ServiceLocator<Common::TemplatePoolManager>::Instance()->requestPreloadTemplate(std::move(list));
    // Goes through all ids, including those whose model was requested by another. The callback is
    // empty because loadDataFiles polls isLoadingLogicOrAction instead.
    for (const std::string& id : enemyIds) units->readyEnemyBase(id, [](const std::string&) {}, false);
}

// --- what the waves hold, for rules, scores and buffs

void WaveManager::waveAnalyze() {
    if (formationList_.empty()) return;
    const auto enemies = Singleton<EnemyparameterTableAccessor>::Instance();
    std::set<base::Hash> waves, enemySet, randomBosses;
    base::OrderedMap<base::Hash, int> counts;
    int waveNum = 0, total = 0;
    float hitPoints = 0;
    fewestChosen_ = 0;
    for (base::Hash row : rows()) {
        const std::string id = waveTable_->getEnemy(row);
        const auto group = std::ranges::find(groups_, row, &Group::hash);
        const bool isThere = group != groups_.end();
        if (id.empty() || (isThere && group->isRandomBoss && !randomBosses_.empty())) continue; // the drawn one comes
        // An enemy may be a variant of a base one. Level, category and, failing its own, the score
        // come from the base; hit points and the counts use the id itself.
        const std::string base = enemies->getBaseId(id), &kindOf = base.empty() ? id : base;
        const int level = levelOf(kindOf);
        if (int(enemies->getCategory(kindOf)) != int(EnemyParams::Category::Enemy) || !isWithinLevel(row, level))
            continue;
        const FormationData* form = getFormationData(waveTable_->getFormation(row));
        // Each child of the form is a place for one enemy. No form, or one without children, means
        // a single enemy.
        const int count = form && form->go ? std::max(1, form->go->transform()->childCount()) : 1;
        int score = enemies->getSmashScore(id);
        if (score == 0) score = enemies->getSmashScore(kindOf);
        if (auto* scores = BattleScore::Instance()) scores->addDefeatMaxScore(score, count);
        hitPoints += float(count) * calcEnemyHp(id, level, 0);

        const base::Hash enemy = base::hashName(id);
        waves.insert(row);
        enemySet.insert(enemy);
        counts[enemy] += count;
        ++waveNum;
        if (isThere) group->members = count;
        if (waveTable_->getCondition(row) == "setRandomBoss") {
            // Has to be tested before the insert below, as an empty set marks the first candidate.
            // Candidates with 3, 1 and 4 members leave 3, 1 and 1, so the total rises by 1 and not
            // by 8.
            fewestChosen_ = randomBosses.empty() ? count : std::min(fewestChosen_, count);
            randomBosses.insert(enemy);
        } else {
            total += count;
        }
    }
    total += fewestChosen_; // one of them comes, who may bring more
    AreaFinishCondition& rules = Battle::Instance()->AreaMan()->FinishCondition();
    rules.setWaveData(waves, enemySet, waveNum, total);
    rules.setRandomBossIds(randomBosses);
    buffDistributor_->makeBuffData(counts);
    if (auto* score = BattleScoreV2::Instance())
        score->setTotalEnemyHitPoint(hitPoints, std::max(bossLevel_, zakoLevel_));
}

// With those of its children.
float WaveManager::calcEnemyHp(const std::string& enemyId, int level, int depth) const {
    // The depth limit ends chains of children that lead back to themselves. A linked enemy adds
    // nothing, and neither do its children.
    if (depth > 5 || enemyId.empty()) return 0;
    const auto params = UnitManager::Instance()->getEnemyParams(enemyId);
    if (!params || params->link != EnemyLinkType{}) return 0;
    float hitPoints = 0;
    // Without target nodes it has no hit points of its own to add, but its children below still
    // count, at the same level. The rise is reckoned from level 1, so level 1 passes 0.
    if (!params->targetNodes.empty() && params->param)
        hitPoints =
            UnitBattleParam::calcEnemyHitPoint(params->param->maxHitPoint, params->param->risingHitPoint, level - 1);
    for (const std::string& child : params->childIds) hitPoints += calcEnemyHp(child, level, depth + 1);
    return hitPoints;
}

// --- where players stand

void WaveManager::calcStartParams() {
    // These two defaults stand if the area has no such row: players then take the built-in places,
    // and StartBgmId gives the music of the map.
    isExistPlayerPos_ = false;
    bgmId_ = "none";
    const auto rows = this->rows();
    const auto row = std::find_if(rows.begin(), rows.end(), [this](base::Hash each) {
        return waveTable_->getCondition(each) == "setStartParam";
    });
    if (row == rows.end()) return;
    // Taken before the form is looked up, so the music holds even where the formation is missing.
    bgmId_ = waveTable_->getBgmName(*row);
    const std::string name = waveTable_->getFormation(*row);
    const FormationData* form = getFormationData(name.empty() ? defaultStartFormationName_g : name);
    if (!form || !form->go) return;

    // A copy is placed, because the loaded form is shared: moving that one would shift whatever
    // uses it next.
    engine::Object* places = engine::instantiate(form->go.get(), transform());
    const auto position = waveTable_->getPosition(*row), angle = waveTable_->getAngle(*row);
    UnitManager::Instance()->transformPlacement(places->transform(), {position[0], position[1], position[2]},
                                                {angle[0], angle[1], 0},
                                                WavePlacement(int(waveTable_->getPlacement(*row))));
    // Takes itself as an argument, since a lambda can't call itself by name. Nodes named "1" to
    // "4" give the places 0 to 3; others are passed over, though their children are still
    // searched.
    const auto read = [this](auto&& self, engine::Transform* place) -> void {
        const std::optional<int> number = base::tryParse<int>(place->name());
        if (number && *number >= 1 && *number <= PLAYER_MAX) {
            playerPosOffset_[size_t(*number - 1)] = place->position();
            playerRotOffset_[size_t(*number - 1)] = place->rotation();
        }
        for (int i = 0; i < place->childCount(); i++) self(self, place->child(i));
    };
    read(read, places->transform());
    isExistPlayerPos_ = true;
    // The places were read out as values, so the copy is no longer needed.
    engine::destroy(places);
}

Vector3 WaveManager::getPlayerPos(int index) const {
    static constexpr Vector3 startOffset_g[PLAYER_MAX] = {{0, 0, 0}, {-1, 0, -1}, {1, 0, -1}, {-2, 0, -2}};
    // An index out of range takes the nearest place: 7 becomes 3, and -1 becomes 0.
    const size_t place = size_t(std::clamp(index, 0, PLAYER_MAX - 1));
    return isExistPlayerPos_ ? playerPosOffset_[place] : startOffset_g[place];
}

Quaternion WaveManager::getPlayerRot(int index) const {
    return isExistPlayerPos_ ? playerRotOffset_[size_t(std::clamp(index, 0, PLAYER_MAX - 1))] : Quaternion();
}

void WaveManager::setPlayerStartParam() {
    for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerList()) {
        if (!unit) continue;
        const int index = unit->objId.GroupId();
        // A player without a move control stays where it is. resetMove comes after the new place
        // is set, so that it starts from there.
        if (UnitMoveCtrl* move = unit->MoveCtrl()) {
            unit->transform()->setPosition(getPlayerPos(index));
            unit->transform()->setLocalRotation(getPlayerRot(index));
            move->resetMove();
        }
        if (UnitLookAtCtrl* look = unit->LookAtCtrl()) look->setLookAt(Vector3(0, 0, 1));
    }
    if (auto* camera = BattleCameraCtrl::Instance()) camera->resetCamera({});
}

// Turns the node by `angles` and moves it by `offset`, from where it stands. In the AnglePosition
// kinds the offset turns with the node; in the PositionAngle kinds it doesn't follow `angles`.
// With angles (0, 90, 0) and offset (0, 0, 10), an unturned node at the centre goes to (10, 0, 0)
// in the first plain kind and to (0, 0, 10) in the second.
void WaveManager::transformPlacement(engine::Transform* node, Vector3 offset, Vector3 angles, WavePlacement placement,
                                     engine::Transform* player, engine::Transform* camera) {
    using P = WavePlacement;
    const bool needsCamera = placement == P::PlayerAnglePosition || placement == P::PlayerPositionAngle ||
                             placement == P::CenterAnglePositionPLA || placement == P::CenterPositionAnglePLA ||
                             placement == P::PlayerAnglePositionFix || placement == P::PlayerPositionAngleFix;
    const bool needsNobody = placement == P::CenterAnglePosition || placement == P::CenterPositionAngle;
    // Where the player or camera that the kind depends on is missing, the node is left untouched.
    // The P2C kinds need the player but no camera.
    if ((!needsNobody && !player) || (needsCamera && !camera)) return;

    const Vector3 from = node->position(), there = player ? player->position() : Vector3();
    const float look = camera ? camera->angles().y : 0;
    // A player at (10, 0, 0) gives -90 degrees, one at (0, 0, -5) gives 0.
    const float home = player ? std::atan2(-there.x, -there.z) * 180 / 3.1415927f : 0; // from the player to the centre
    // Adds the angles axis by axis instead of multiplying rotations, and leaves the node alone,
    // unlike turn.
    const auto turned = [&](Quaternion rotation, float yaw) {
        return Quaternion::euler(rotation.euler() + angles + Vector3(0, yaw, 0));
    };
    // Changes the node at once. The cases below call it before they read node->rotation(), so that
    // the offset follows the new direction.
    const auto turn = [&](float yaw) { node->setLocalAngles(node->localAngles() + angles + Vector3(0, yaw, 0)); };
    const auto upright = [](float yaw) { return Quaternion::euler(0, yaw, 0); };

    switch (placement) {
    case P::CenterAnglePosition:
        turn(0);
        node->setPosition(from + node->rotation() * offset);
        break;
    case P::CenterPositionAngle:
        turn(0);
        node->setPosition(from + offset);
        break;
    case P::CenterAnglePositionP2C:
    case P::PlayerAnglePositionP2C:
        turn(home);
        node->setPosition(from + node->rotation() * offset +
                          (placement == P::PlayerAnglePositionP2C ? there : Vector3()));
        break;
    case P::CenterPositionAngleP2C:
    case P::PlayerPositionAngleP2C:
        turn(home);
        // Only the yaw towards the centre turns the offset. With the player at (10, 0, 0), an
        // offset of (0, 0, 3) becomes (-3, 0, 0), and the node stands at (7, 0, 0), between player
        // and centre.
        node->setPosition(from + upright(home) * offset + (placement == P::PlayerPositionAngleP2C ? there : Vector3()));
        break;
    case P::CenterAnglePositionPLA:
        turn(look);
        node->setPosition(from + node->rotation() * offset);
        break;
    case P::CenterPositionAnglePLA:
        turn(look);
        node->setPosition(from + upright(look) * offset);
        break;
    case P::PlayerAnglePosition:
    case P::PlayerPositionAngle:
    case P::PlayerAnglePositionFix:
    case P::PlayerPositionAngleFix: {
        const bool isAngleFirst = placement == P::PlayerAnglePosition || placement == P::PlayerAnglePositionFix;
        const bool isFix = placement == P::PlayerAnglePositionFix || placement == P::PlayerPositionAngleFix;
        // Kept in a variable instead of applied, because the fallback below has to start from an
        // unmoved node.
        const Quaternion rotation =
            turned(placement == P::PlayerAnglePositionFix ? node->localRotation() : node->rotation(), look);
        const Vector3 position = from + (isAngleFirst ? rotation : upright(look)) * offset + there;
        constexpr float edge = 50; // beyond it nobody would see them
        // Too far out, the group is placed towards the centre instead of along the view. With the
        // player at (45, 0, 0), a camera yaw of 90 and an offset of (0, 0, 10), the result is (55,
        // 0, 0); the fallback gives (35, 0, 0). The P2C kinds don't come back here, so it recurses
        // once. The Fix kinds keep their place at any distance.
        if (!isFix && position.length() >= edge) {
            transformPlacement(node, offset, angles,
                               isAngleFirst ? P::PlayerAnglePositionP2C : P::PlayerPositionAngleP2C, player, camera);
            break;
        }
        node->setPosition(position);
        node->setRotation(rotation);
        break;
    }
    }
}

// --- music

const std::string& WaveManager::StartBgmId() const { return isSet(bgmId_) ? bgmId_ : mapBgmId_; }

bool WaveManager::requestStartBgm(const std::string& bgmId) {
    // Resolved now, so a later reRequestBgm repeats this same piece.
    requestStartBgmId_ = bgmId.empty() ? StartBgmId() : bgmId;
    // Nothing is played here: the request is just noted. The assignment yields true, so that is
    // what each call returns.
    return requestStartBgm_ = true;
}
