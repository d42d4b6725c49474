#pragma once
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include <gtest/gtest.h>

// A battlefield without a battle: the registry, and units made of the game's own templates and tables.
class Field : public testing::Test {
protected:
    Field();
    ~Field() override;

    UnitBase* addPlayer(int slot, engine::Vector3 at = {});
    UnitBase* addEnemy(engine::Vector3 at = {}, float hitPoint = 100); // with one point that can be aimed at
    // Rows that stand in for those of the sample world. Before anybody reads that table.
    void setTable(const std::string& file, const std::string& rows);
    void frames(float seconds) { world.frames(int(seconds * 60 + 0.5f)); }

    engine::Object* instantiate(const char* templateName);
    engine::Ref<engine::Object> findTemplate(const std::string& name); // of the sample world; null: it has none
    std::optional<base::Bytes> table(const std::string& name);         // of the sample world

    engine::World world;
    UnitManager* units = nullptr;

private:
    UnitBase* make(const char* name, engine::Vector3 at);
    engine::Ref<engine::Bundle> tables_, templates_;
    std::map<std::string, engine::Ref<engine::Bundle>> effects_;
    std::map<std::string, base::Bytes> ownTables_;
    int enemies_ = 0;
};
