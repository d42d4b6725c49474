#pragma once
#include <string>

// A test fails on every error that reaches the log, unless it says here, before or after, that one with this text
// belongs to it. It also fails when that error never comes.
void expectError(const std::string& part);
