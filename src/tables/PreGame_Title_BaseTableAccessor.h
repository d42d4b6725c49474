/*
 * Gives names to the columns of one JSON table, so that callers need not spell them; the base does
 * the reading.
 */
#pragma once
#include "tables/JsonTableAccessorBase.h"

// Which title is shown when, with its models and sounds.
class PreGame_Title_BaseTableAccessor : public JsonTableAccessorBase {
public:
    PreGame_Title_BaseTableAccessor() : JsonTableAccessorBase("pregame_title_base", true) {}

    // Each getter is a template over its key, whose type goes on to the base unchanged.
    std::string getStartAt(const auto& key) const { return getCell<std::string>(key, "startAt"); }
    std::string getEndAt(const auto& key) const { return getCell<std::string>(key, "endAt"); }
    auto getModelNames(const auto& key) const { return getArray<std::string>(key, "modelNames"); }
    auto getSeIds(const auto& key) const { return getArray<std::string>(key, "seIds"); }
};
