#pragma once
#include "core/ComponentEx.h"
#include "core/containers/AssetHolderSprite.h"
#include "engine/Math.h"

namespace UI {
class UIButtonEx;
}
namespace engine {
class Image;
}

namespace Sub::UI {

// Keys for a number of so many digits, which stand in a row above them.
class NumPad : public ComponentEx {
public:
    // Size (0, 0) and -1 digits: what the template says.
    static NumPad* create(engine::Transform* parent, engine::Vector2 size = {}, int digitNum = -1);
    static NumPad* create(engine::Transform* parent, int digitNum) { return create(parent, {}, digitNum); }
    void setup(engine::Vector2 size = {}, int digitNum = -1);
    void setSize(engine::Vector2 newSize);
    void inputNumber(int num);
    int getInputNumber() const; // -1 while a digit is missing

    void started() override;
    void fields(engine::Fields& f) override;

private:
    void show(size_t digit, const std::string& sprite);
    void clear();
    void layOut();

    engine::Vector2 size_;
    engine::Ref<engine::Image> bg_, display_;
    std::vector<engine::Ref<::UI::UIButtonEx>> numButtons_; // of 0, 1 …
    engine::Ref<::UI::UIButtonEx> clearButton_;
    engine::Ref<engine::Object> inputNumTemplate_;
    std::string spriteContainerName_, defaultInputImage_, inputNumImagePrefix_;
    int digitNum_ = 4;

    engine::Ref<Container::AssetHolderSprite> container_;
    std::vector<engine::Ref<engine::Image>> inputNumImages_;
    std::vector<int> inputNums_; // -1: empty
    size_t currentInputNumIndex_ = 0;
    bool isInitialized_ = false;
};

}
