/*
 * Builds a row of digit images from a template and fills it from the left as number buttons are
 * pressed. inputNums_ holds the digits and inputNumImages_ their pictures, index for index, with
 * currentInputNumIndex_ at the next free place. setup() does its work once, either from create()
 * or from started(), and the keys act only after it. getInputNumber() reads the row back as one
 * number.
 */
#include "ui/controls/NumPad.h"
#include "assets/SceneResources.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
#include "ui/controls/UIButtonEx.h"
#include <algorithm>

namespace Sub::UI {

COMPONENT(NumPad)

using engine::Vector2;

void NumPad::fields(engine::Fields& f) {
    f("size_", size_);
    f("bg_", bg_);
    f("display_", display_);
    f("numButtons_", numButtons_);
    f("clearButton_", clearButton_);
    f("inputNumTemplate_", inputNumTemplate_);
    f("spriteContainerName_", spriteContainerName_);
    f("defaultInputImage_", defaultInputImage_);
    f("inputNumImagePrefix_", inputNumImagePrefix_);
    f("digitNum_", digitNum_);
}

NumPad* NumPad::create(engine::Transform* parent, Vector2 size, int digitNum) {
    const auto original = SceneResources::load<engine::Object>("numPad");
    auto* pad = engine::instantiate(original->get<NumPad>(), parent);
    pad->setup(size, digitNum);
    return pad;
}

void NumPad::started() {
    // A pad that nobody has set up by now takes the size and digit count from its own fields.
    if (!isInitialized_) setup(size_, digitNum_);
}

void NumPad::setup(Vector2 size, int digitNum) {
    if (isInitialized_) return;
    if (digitNum < 0) digitNum = digitNum_;
    const Vector2 natural = bg_->object()->rect()->size();
    // The size asked for comes first, then size_, then that of the background as it stands.
    if (size == Vector2()) size = size_;
    if (size == Vector2()) size = natural;
    // Has to be loaded before clear(), which takes the picture of an empty place from it.
    container_ = SceneResources::load<Container::AssetHolderSprite>(spriteContainerName_);
    for (int i = 0; i < digitNum; i++) {
        engine::Object* digit = engine::instantiate(inputNumTemplate_.get(), display_->transform());
        digit->setActive(true);
        inputNumImages_.emplace_back(digit->get<engine::Image>());
    }
    inputNums_.resize(inputNumImages_.size());
    clear();
    // A button's place in numButtons_ is the digit it enters.
    for (size_t i = 0; i < numButtons_.size(); i++) numButtons_[i]->onClick.add([this, i] { inputNumber(int(i)); });
    clearButton_->onClick.add([this] { clear(); });
    isInitialized_ = true;
    layOut();
    if (size != natural) setSize(size);
}

void NumPad::setSize(Vector2 newSize) {
    // Parts grow by the ratio of new to present background size, so repeated calls build on one
    // another.
    const Vector2 ratio = newSize / bg_->object()->rect()->size();
    const auto scale = [ratio](const auto& part) {
        engine::RectTransform& rect = *part->object()->rect();
        rect.setSize(rect.size() * ratio);
    };
    size_ = newSize;
    for (const auto& button : numButtons_) scale(button);
    scale(clearButton_);
    scale(display_);
    bg_->object()->rect()->setSize(newSize);
    for (const auto& digit : inputNumImages_) scale(digit);
    layOut();
}

void NumPad::layOut() {
    for (size_t i = 0; i < inputNumImages_.size(); i++) {
        engine::RectTransform& rect = *inputNumImages_[i]->object()->rect();
        // Centres the row: four digits 30 wide stand at -45, -15, 15 and 45.
        rect.setLocalPosition({(float(i) - float(inputNumImages_.size() - 1) / 2) * rect.size().x, 0, 0});
    }
}

void NumPad::show(size_t digit, const std::string& sprite) { inputNumImages_[digit]->setSprite((*container_)[sprite]); }

void NumPad::clear() {
    currentInputNumIndex_ = 0;
    std::ranges::fill(inputNums_, -1);
    for (size_t i = 0; i < inputNumImages_.size(); i++) show(i, defaultInputImage_);
}

void NumPad::inputNumber(int num) {
    // A full row ignores further keys until it is cleared.
    if (currentInputNumIndex_ >= inputNums_.size()) return;
    inputNums_[currentInputNumIndex_] = num;
    show(currentInputNumIndex_++, inputNumImagePrefix_ + std::to_string(num));
}

int NumPad::getInputNumber() const {
    int number = 0;
    for (const int digit : inputNums_) {
        if (digit < 0) return -1;
        // Digits 0, 4, 2 give 0, then 4, then 42, so leading zeros vanish.
        number = number * 10 + digit;
    }
    return number;
}

}
