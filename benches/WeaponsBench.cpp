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
    bench::print("weapons-order", player.play({"tap \"標準\"", "wait \"並べ替え・絞り込み\"", "pause 0.5",
                                               "tap \"レア度\"", "pause 0.5", "tap \"決定\"", "pause 1"}));
    bench::print("weapons-filter", player.play({"tap \"レア度\"", "wait \"並べ替え・絞り込み\"", "pause 0.5",
                                                "tap \"★1\"", "pause 0.5", "tap \"決定\"", "pause 1"}));
    bench::print("weapons-blades", player.play({"tap \"近接\"", "pause 1"}));
}

BENCH(pages_weapons_hangar) {
    GamePlayer player{"weapons 3000"};
    player.play({"until PartyMember tap btn_tm_party", "pause 1", "tap \"キャラ一覧\"", "wait ArmamentSubPageCharaList",
                 "pause 1", "tap \"格納庫\"", "wait Pages_Frame_Hanger_MainPage", "pause 3"});
    bench::print("weapons-hangar", player.play({"tap btnArma", "pause 1.5"}));
}
