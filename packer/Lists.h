#pragma once
#include <string>

namespace packer {

std::string orderList();    // docs/orders.md: what enemies' actions and logics are made of
std::string numberList();   // docs/numbers.md: what numbers in tables stand for
std::string functionList(); // a line for each function of scripts: its name, and with how many arguments it is called

}
