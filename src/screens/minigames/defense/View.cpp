#include "screens/minigames/defense/View.h"
#include "base/Format.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include "screens/minigames/defense/Ground.h"
#include "ui/UIImageEx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(Defense::ExitBtn)
COMPONENT(Defense::ChangeBtn)
COMPONENT(Defense::ScoreManager)
COMPONENT(Defense::Combo)
COMPONENT(Defense::WaveClear)
COMPONENT(Defense::Result)
COMPONENT(Defense::GameUI)
COMPONENT(Defense::TitleUI)
COMPONENT(Defense::Effect)
COMPONENT(Defense::EffectManager)
COMPONENT(Defense::BackGround)
COMPONENT(Defense::MissileLine)
COMPONENT(Defense::MissileLineRenderer)

namespace Defense {

using engine::Vector2, engine::Vector3;

void ChangeBtn::fields(engine::Fields& f) { f("imageEx_", imageEx_); }
void ChangeBtn::paint() {
    if (!imageEx_) return;
    engine::Colour next = Defense::Instance()->nextBaseColor();
    next.a = 0.5f;
    imageEx_->setColour(next);
}

// --- scores

void ScoreManager::fields(engine::Fields& f) {
    f("uiScore_", uiScore_);
    f("uiHighScore_", uiHighScore_);
}
int ScoreManager::of(const std::vector<int>& scores) {
    const auto game = Defense::Instance();
    const size_t mode = game ? size_t(game->nowMode) : 0;
    return mode < scores.size() ? scores[mode] : 0;
}
void ScoreManager::setup(int modes) {
    highScore_.assign(size_t(modes), 10000);
    score_.resize(size_t(modes));
    init();
}
void ScoreManager::init() {
    std::ranges::fill(score_, 0);
    isUpdateHighScore = false;
    updateScore();
}
void ScoreManager::addScore(int points) {
    const size_t mode = size_t(Defense::Instance()->nowMode);
    if (mode >= score_.size()) return;
    score_[mode] += points;
    if (highScore_[mode] < score_[mode]) {
        highScore_[mode] = score_[mode];
        isUpdateHighScore = true;
    }
    updateScore();
}
void ScoreManager::updateScore() {
    if (uiScore_) uiScore_->setValue(Score());
    if (uiHighScore_) uiHighScore_->setValue(HighScore());
}

void Combo::fields(engine::Fields& f) {
    f("baseTime_", baseTime_);
    f("text_", text_);
}
void Combo::setup(int step, int score) {
    text_->setText(base::format("+{0}", score));
    const float scale = step > 3 ? 2 : step < 2 ? 1 : float(step - 2);
    transform()->setLocalScale({scale, scale, scale});
}
void Combo::eachUpdate() {
    aliveTime_ += Defense::DeltaTime();
    if (aliveTime_ >= baseTime_) engine::destroy(object());
}

// --- the end of a wave, and of a game

void WaveClear::fields(engine::Fields& f) {
    f("title_", title_);
    f("rate_", rate_);
    f("message_", message_);
    f("point", point);
    f("waitTime_", waitTime_);
}
void WaveClear::requestStartDisp() {
    const GameManager& game = *GameManager::Instance();
    const int cities = game.BulletMan().geCitiesCount();
    cityBounus_ = cities * game.getCityBounus();
    title_->setText(base::format("WAVE {0} CLEAR", game.EnemySpawn().WaveIndex() + 1));
    rate_->setText(base::format("X{0}", cities));
    message_->setText(game.getNowWaveClearMessage());
    point->setValue(cityBounus_);
    stateTime_ = waitTime_;
    isRunning_ = true;
}
void WaveClear::eachUpdate() {
    if (!isRunning_ || (stateTime_ -= Defense::DeltaTime()) > 0) return;
    GameManager::Instance()->addScore(cityBounus_);
    isRunning_ = false;
}

void Result::fields(engine::Fields& f) {
    f("uiScore_", uiScore_);
    f("uiHighScore_", uiHighScore_);
    f("message_", message_);
}
void Result::setup() {
    const ScoreManager& scores = *Defense::Instance()->ScoreMan();
    uiScore_->setValue(scores.Score());
    uiHighScore_->setValue(scores.HighScore());
    message_->object()->setActive(scores.isUpdateHighScore);
}

// --- all of it

void GameUI::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("canvasRect_", canvasRect_);
    f("comboRoot_", comboRoot_);
    f("gameover_", gameover_);
    f("waveStart_", waveStart_);
    f("waveClear_", waveClear_);
    f("result_", result_);
    f("quitBtn_", quitBtn_);
}

void GameUI::requestGameMode(GameMode mode) {
    waveStartDispTime_ = 0;
    waveStart_->object()->setActive(false);
    gameover_->object()->setActive(mode == GameMode::GameOver);
    result_->object()->setActive(mode == GameMode::Result);
    quitBtn_->setShown(mode == GameMode::Main);
    waveClear_->object()->setActive(mode == GameMode::WaveClear);
    if (mode == GameMode::Result) result_->setup();
}
void GameUI::requestDispWaveStart(int wave) {
    waveStart_->setText(base::format("WAVE {0} START", wave));
    waveStart_->object()->setActive(true);
    waveStartDispTime_ = 3;
}
void GameUI::eachUpdate() {
    if (waveStartDispTime_ <= 0) return;
    waveStartDispTime_ -= Defense::DeltaTime();
    if (waveStartDispTime_ <= 0) waveStart_->object()->setActive(false);
}

void GameUI::createCombo(Vector3 position, int step, int score) {
    auto* source = step >= 2 ? Defense::Instance()->assetData->getResource("combo") : nullptr;
    auto* combo = source ? engine::instantiate(source, comboRoot_->transform())->get<Combo>() : nullptr;
    if (!combo) return;
    Vector2 at;
    engine::screenToLocal(*canvasRect_, engine::worldToScreen(position, camera_), camera_, at);
    combo->transform()->setLocalPosition({at.x, at.y, 0});
    combo->setup(step, score);
}
void GameUI::eraseCombo() {
    for (engine::Transform* combo : std::vector(comboRoot_->transform()->children())) engine::destroy(combo->object());
}

void TitleUI::fields(engine::Fields& f) {
    f("message_", message_);
    f("MaxDispTime_", MaxDispTime_);
    f("EraseDispTime_", EraseDispTime_);
}
void TitleUI::init() {
    dispTimer_ = 0;
    message_->object()->setActive(true);
}
void TitleUI::updateDisp() {
    const auto game = Defense::Instance();
    for (int i = 0; i < int(game->titleOption.size()); ++i)
        if (engine::Object* shown = game->titleOption[size_t(i)]) shown->setActive(i == game->nowMode);
    dispTimer_ += Defense::DeltaTime();
    if (dispTimer_ >= MaxDispTime_) dispTimer_ = 0;
    message_->object()->setActive(dispTimer_ < EraseDispTime_);
}

// --- effects

void Effect::eachUpdate() {
    aliveTime_ += Defense::DeltaTime();
    if (aliveTime_ >= lifeTime_) engine::destroy(object());
}
Effect* EffectManager::createEffect(const std::string& id, Vector3 position, Vector3 angles) {
    auto* source = id.empty() ? nullptr : Defense::Instance()->assetData->getResource(id);
    if (!source) return nullptr;
    engine::Object* made = engine::instantiate(source, transform());
    made->transform()->setPosition(position);
    made->transform()->setLocalAngles(angles);
    auto* effect = made->get<Effect>();
    return effect ? effect : made->add<Effect>();
}

void BackGround::eachUpdate() {
    if (auto* renderer = get<engine::Renderer>())
        renderer->material()->setTextureOffset("_MainTex",
                                               {0, float(std::fmod(engine::Time::time() * double(speed), 1))});
}

// --- the ways

void MissileLine::created() {
    mesh_ = new engine::Mesh("lines");
    if (auto* filter = get<engine::MeshFilter>()) filter->setSharedMesh(mesh_.get());
}
void MissileLine::AddLine(Vector2 start, Vector2 end, engine::Colour colour) {
    const Vector2 way = end - start;
    const float length = way.length();
    if (length <= 0) return;
    const int width = std::min(engine::Screen::width(), engine::Screen::height() * 9 / 16); // of the upright field
    const Vector2 side = Vector2(way.y, -way.x) * (250.f / float(std::max(1, width)) / length);
    for (const Vector2 corner : {start - side, start + side, end + side, end - side}) {
        positions_.push_back({corner.x, corner.y, 0});
        colours_.push_back(colour);
    }
}
void MissileLine::eachLateUpdate() {
    std::vector<int> triangles;
    for (int at = 0; at < int(positions_.size()); at += 4)
        triangles.insert(triangles.end(), {at, at + 1, at + 2, at, at + 2, at + 3});
    mesh_->clear();
    mesh_->setPositions(positions_);
    mesh_->setColours(colours_);
    mesh_->setTriangles(triangles);
    positions_.clear();
    colours_.clear();
}

void MissileLineRenderer::eachUpdate() {
    const Vector3 at = transform()->localPosition();
    addPosition(positionList_, {at.x, at.y});
    for (size_t i = 1; i < positionList_.size(); ++i)
        GameManager::Instance()->MissileMan().AddLine(positionList_[i - 1], positionList_[i],
                                                      Defense::Instance()->nowBaseColor());
}
// A straight way keeps two points.
void MissileLineRenderer::addPosition(std::vector<Vector2>& positions, Vector2 at) {
    while (positions.size() < 2) positions.push_back(at);
    Vector2& last = positions.back();
    const Vector2 before = last - positions[positions.size() - 2], now = at - last;
    const float lengths = before.length() * now.length();
    if (before.lengthSquared() == 0 || (lengths > 0 && engine::dot(before, now) >= 0.999999f * lengths))
        last = at;
    else if (now.lengthSquared() > 0)
        positions.push_back(at);
}

}
