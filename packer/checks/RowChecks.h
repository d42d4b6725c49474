#pragma once
#include "packer/checks/KnownRows.h"

// Mistakes that only several cells together tell.
namespace packer {

// Whether stages have all that their areas need, and their groups what they wait for.
void checkStages(const std::filesystem::path& content, const KnownRows& rows);
void checkQuests(const std::filesystem::path& content,
                 const KnownRows& rows); // sections that no list would show, and missions that can't be had
void checkFrontiers(const std::filesystem::path& content,
                    const KnownRows& rows); // maps that nobody can walk to their end, and events without a map
void checkShots(const KnownRows& rows);     // bullets that don't leave, effects without a size, blows that don't come
void checkGear(const std::filesystem::path& content, const KnownRows& rows); // pieces that are worth nothing
void checkCatalog(const std::filesystem::path& content,
                  const KnownRows& rows); // things without a row of their own, and those that the server names
void checkNeedsOfLessons(const std::filesystem::path& content, const KnownRows& rows); // nobody could end them
void checkSkills(const KnownRows& rows); // those that never work, or are used up for nothing
void checkGachas(const std::filesystem::path& content, const KnownRows& rows); // machines without rows or prizes
void checkJobs(const std::filesystem::path& content, const KnownRows& rows);   // side jobs that bring nothing
void checkBingo(const std::filesystem::path& content, const KnownRows& rows);  // cells that nobody counts
void checkPrices(const std::filesystem::path& content,
                 const KnownRows& rows);    // things that have no picture beside them
void checkSortLists(const KnownRows& rows); // orders and filters that there aren't
void checkPromises(const KnownRows& rows);  // offers, talks, episodes and missions that nobody ever gets
void checkQuizzes(const KnownRows& rows);   // those that would ask nothing
void checkFestas(const std::filesystem::path& content,
                 const KnownRows& rows); // buildings and streets that aren't there

}
