#pragma once
#include "base/Hash.h"
#include <functional>
#include <memory>

namespace UserData {
class Chara;
}

// The lists at the bottom of the dress view: presents, costumes, characters. Nobody has built them yet: a window with
// their name opens, and closing it cancels.
namespace Pages::Frame::HomeTop::Menu::Strip {

using Cancel = std::function<void()>;

void showPresent(base::Hash charaId, std::function<void(base::Hash itemId, int amount)> onSubmit, Cancel onCancel);
// A pick is worn at once; what is cancelled is taken off before.
void showCostume(std::shared_ptr<UserData::Chara> chara, std::function<void(bool isChanged)> onSelect,
                 std::function<void(bool isChanged)> onSubmit, std::function<void(bool isChanged)> onCancel);
void showCharacter(base::Hash charaId, std::function<void(std::shared_ptr<UserData::Chara>)> onSubmit, Cancel onCancel);

}
