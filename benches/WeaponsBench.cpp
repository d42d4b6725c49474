#include "benches/Bench.h"
#include "benches/GamePlayer.h"

// The longest frame while a player with 3,000 weapons opens, orders and filters her lists. More than 16 ms is a frame
// that she misses.
BENCH(pages_weapons) {
    GamePlayer player{"weapons 3000"};
    player.play({"until PartyMember tap btn_tm_party", "pause 1"});
    bench::print("weapons-laboratory", player.play({"tap ToLab", "wait \"改造\"", "pause 2"}));
    bench::print("weapons-sale",
                 player.play({"tap \"いらない装備を手放す\"", "wait \"売る装備を選んでください\"", "pause 1"}));
}
