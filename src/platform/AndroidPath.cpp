/*
 * Gives the persistent data path for every kind of folder, without looking at the kind.
 */
#include "platform/AndroidPath.h"
#include "app/Configs.h"

std::string AndroidPath::getDir(Dir) { return Configs::PersistentDataPath(); }
