#pragma once
#include "tables/TableColumns.h"

// Every table file of the game with the columns of its rows.
struct TableEntry {
    std::string file; // a name that ends in "/" is a folder: its files have the same columns and names of their own
    std::unique_ptr<TableColumns> (*columns)(); // bound to no file
};

const std::vector<TableEntry>& allTables();
