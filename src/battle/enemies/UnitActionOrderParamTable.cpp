#include "battle/enemies/UnitActionOrderParamTable.h"
#include "battle/enemies/EnemyBaseTypes.h"
#include "battle/enemies/LockTargetYAdjustType.h"

// clang-format off
const std::vector<UnitActionOrderParamTable::ActionInfo>& UnitActionOrderParamTable::actionInfos_g() {
    using K = UnitActionOrderParamKey;
    static constexpr bool detail = true;
    static const std::vector<ActionInfo> infos{
        /* Undef */ {"未定義", {}},
        /* RoundIsolation */ {"ラウンド制限", {
            {K::MinRound, "1", "最小ラウンド"},
            {K::MaxRound, "0", "最大ラウンド"}}},
        /* SetDefaultShot */ {"デフォルトショットを決める", {
            {K::ShotIndex, "0", "ショット"}}},
        /* SetShotIndexFallback */ {"ShotIndexのフォールバック", {
            {K::EnableFlag, "True", "有効"}}},
        /* SetReferenceNodeType */ {"ノード参照モードを変更する", {
            {K::NodeType, "None", "タイプ"},
            {K::Interpolation, "0", "補間秒数"}}},
        /* SetTargetTraceNode */ {"指定ノードのターゲット追従設定", {
            {K::EnableFlag, "True", "有効"},
            {K::NodeName, "", "ノードか任意管理ID"},
            {K::Speed, "0", "速度"}}},
        /* LockOnSame */ {"プレイヤーと同じ相手をロックオンする", {}},
        /* LockOnSet */ {"ロック対象を選択する", {
            {K::LockonInterestName, "", "誰狙いにするか. 空白だと前の設定を引き継ぐ", detail},
            {K::RepeatSeconds, "0", "リピート秒数(0以下は無効)", detail}}},
        /* LockOnPropagation */ {"ロックターゲットを部位や部下へ与える", {
            {K::ChildType, "Part", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"}}},
        /* SetLockYAdjustNeed */ {"自身をロックする者への高度調整要求(継続)", {
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::EnableFlag, "False", "[廃止]_有効"},
            {K::LockYAdjustType, "Undef", "調整方法"}}},
        /* DisableRelock */ {"再ロックオンの抑止（一時）", {
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"}}},
        /* SetLockAlias */ {"ロックエイリアス変更", {
            {K::ParentDepth, "0", "親階層(0: 自分, 1: 親, 2: 親の親)"},
            {K::TargetIndex, "-1", "ターゲット番号(-1でエイリアス無し)"}}},
        /* TargetAuto */ {"ロック対象をターゲットにする", {
            {K::TargetType, "Both", "ターゲットタイプ"},
            {K::RepeatSeconds, "0.1", "リピート秒数", detail},
            {K::UpdateFlag, "False", "ロック対象を更新する", detail}}},
        /* TargetSpawn */ {"出現位置をターゲットにする", {
            {K::TargetType, "Both", "ターゲットタイプ"}}},
        /* TargetOwner */ {"オーナーをターゲットにする", {
            {K::TargetType, "Both", "ターゲットタイプ"},
            {K::RepeatSeconds, "0.1", "リピート秒数", detail}}},
        /* TargetParent */ {"親をターゲットにする", {
            {K::TargetType, "Both", "ターゲットタイプ"},
            {K::RepeatSeconds, "0.1", "リピート秒数", detail}}},
        /* TargetManual */ {"入力座標をターゲットにする", {
            {K::TargetType, "Both", "ターゲットタイプ"},
            {K::Position, "0,0,0", "座標"}}},
        /* MoveParallel */ {"主観移動（係数なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Position, "0,0,0", "ベクトル"},
            {K::Interpolation, "0", "補間"},
            {K::SubjectiveFlag, "False", "完全主観", detail},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::LocalTransFlag, "False", "ローカル"}}},
        /* MoveRelative */ {"相対移動（往復なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Position, "0,0,0", "オフセット"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::VectorReferType, "Self", "角度基準", detail},
            {K::SubjectiveFlag, "False", "完全主観", detail},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::FirstVectorFlag, "False", "最初の相対位置を使う", detail},
            {K::HorizontalFlag, "True", "[廃止.「有効な軸」に移行]水平移動を有効にする", detail},
            {K::AxisType, "Undef", "有効な軸"}}},
        /* MoveSymmetry */ {"(未実装)対称移動（往復なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::RatioMoveDistance, "0", "相対距離での移動比率"},
            {K::RatioMoveRotation, "0", "相対距離での回転角度"},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::FirstVectorFlag, "False", "最初の相対位置を使う", detail}}},
        /* MovePosition */ {"座標移動（往復なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Position, "0,0,0", "座標"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::LocalTransFlag, "False", "ローカル"},
            {K::NodeName, "", "ノード"},
            {K::AxisType, "XYZ", "有効な軸"}}},
        /* MoveTracking */ {"追跡移動回転（速度・往復なし）", {
            {K::Position, "0,0,0", "オフセット"},
            {K::NodeName, "", "ノード"},
            {K::InterpolateType, "Coeff", "補間方法"},
            {K::Interpolation, "0.2", "補間"},
            {K::CrueChainFlag, "True", "追尾 or 同期"},
            {K::TargetType, "Both", "制御対象"},
            {K::InitializeFlag, "False", "最初に初期化"}}},
        /* MoveClampSafeArea */ {"制限エリア内に位置補正", {
            {K::InterpolateType, "Lerp", "補間方法"},
            {K::Position, "0,-3,-3", "オフセット(YZのみ使用)"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::ReverceSineFlag, "False", "Ease逆転", detail}}},
        /* TurnTarget */ {"ターゲットへ回転（往復なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::VectorReferType, "Self", "角度基準", detail},
            {K::Angles, "0,0,0", "オフセット", detail},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::LimitAngle, "0", "限界角度(0以上有効)", detail},
            {K::YawRate, "0", "Y->Z回転への反映率", detail},
            {K::HorizontalFlag, "False", "[廃止 - 回転可能軸に移行]水平に回転", detail},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::LocalTransFlag, "False", "ローカル"},
            {K::NodeName, "", "ノード"},
            {K::AxisType, "Undef", "回転可能軸"}}},
        /* TurnAngles */ {"主観角度で回転（係数なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Angles, "0,0,0", "角度"},
            {K::LimitAngle, "0", "(機能してない)限界角度(0以上有効)"},
            {K::Interpolation, "0", "補間"},
            {K::YawRate, "0", "Y->Z回転への反映率", detail},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::LocalTransFlag, "False", "ローカル"},
            {K::NodeName, "", "ノード"}}},
        /* TurnVector */ {"移動方向へ回転（往復なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Angles, "0,0,0", "オフセット", detail},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::YawRate, "0", "Y->Z回転への反映率", detail},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::LocalTransFlag, "False", "ローカル"}}},
        /* TurnDirect */ {"指定角度へ回転（往復なし）", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Angles, "0,0,0", "角度"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::ReverceSineFlag, "False", "Ease逆転", detail},
            {K::LocalTransFlag, "False", "ローカル"},
            {K::NodeName, "", "ノード"}}},
        /* LevelOff */ {"水平姿勢に回転", {
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::ReverceSineFlag, "False", "Ease逆転", detail}}},
        /* SetLimitAngle */ {"指定ノードの制限角度設定", {
            {K::NodeName, "", "ノードか任意管理ID"},
            {K::LimitAngles, "0,0,0", "制限角度"},
            {K::Angles, "0,0,0", "オフセット角度"}}},
        /* ScaleChange */ {"スケール変更", {
            {K::NodeName, "", "ノードか任意管理ID"},
            {K::Scale, "1,1,1", "スケール"},
            {K::InterpolateType, "Speed", "補間方法"},
            {K::Speed, "0", "速度"},
            {K::Interpolation, "0", "補間"},
            {K::ReverceSineFlag, "False", "Ease逆転", detail}}},
        /* Motion */ {"モーション再生", {
            {K::MotionType, "NormalCommon", "カテゴリ"},
            {K::MotionIndex, "0", "モーション(0で自動化)"},
            {K::ChildType, "Self", "子供の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::Speed, "1", "速度", detail},
            {K::ForcePlayFlag, "False", "強制再生", detail}}},
        /* Action */ {"アクション再生", {
            {K::ChildType, "Self", "子供の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::ModelName, "", "対象の名前(絞り込み)"},
            {K::ActionIndex, "0", "アクション番号"},
            {K::ActionName, "", "アクション名(アクション番号と排他)"},
            {K::DelaySeconds, "0", "ディレイ", detail},
            {K::ExcludeSameFlag, "False", "重複再生しない", detail},
            {K::ForcePlayFlag, "False", "死亡時でも再生する", detail},
            {K::HitPoint, "0", "最低体力条件", detail}}},
        /* Shoot */ {"射撃", {
            {K::CommandIndex, "-1", "ショットタイプ"},
            {K::ShotIndex, "0", "コマンドタイプ"},
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::RepeatSeconds, "0", "連射間隔", detail},
            {K::LimitAngle, "360", "限界角度", detail},
            {K::DeviationFlag, "False", "偏差射撃", detail},
            {K::InSightFlag, "False", "画面内のみ", detail},
            {K::UndeletableBulletFlag, "False", "打ち返し弾"},
            {K::LockOnOwnerType, "Sender", "ロックオンタイプ"}}},
        /* Attack */ {"打撃", {
            {K::CommandIndex, "-1", "ショットタイプ"},
            {K::ShotIndex, "0", "コマンドタイプ"},
            {K::RepeatSeconds, "0", "連射間隔", detail},
            {K::Position, "0", "オフセット座標", detail},
            {K::Angles, "0", "オフセット角度", detail},
            {K::IgnitionScale, "1", "エフェクトスケール", detail},
            {K::InSightFlag, "False", "画面内のみ", detail}}},
        /* Charge */ {"チャージ", {}},
        /* Skill */ {"スキル", {
            {K::CommandIndex, "0", "スキルタイプ"}}},
        /* Spawn */ {"エネミー召喚", {
            {K::ChildIndex, "0", "子インデックス"},
            {K::SpawnCount, "1", "出現数"},
            {K::SpawnAngle, "0", "角範囲"},
            {K::DelaySeconds, "0", "ディレイ"},
            {K::NodeName, "", "出現ノード（任意）", detail},
            {K::FormName, nullptr, "フォーメーション", detail},
            {K::ActionIndex, "0", "実行アクション番号", detail},
            {K::LeaveActionIndex, "-1", "終了アクション番号", detail},
            {K::Position, "0, 0, 0", "座標", detail},
            {K::Angles, "0, 0, 0", "角度", detail},
            {K::SubjectiveFlag, "False", "完全主観", detail},
            {K::CrueChainFlag, "False", "数珠繋ぎ", detail},
            {K::PlayEffectFlag, "True", "フェード", detail},
            {K::PlayEffectSeconds, "2.5", "フェード秒数", detail}}},
        /* Effect */ {"通常エフェクト（速度・往復なし）", {
            {K::EffectName, "", "エフェクトID"},
            {K::ChildType, "Self", "子供の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::NodeName, "", "ノードか任意管理ID"},
            {K::IgnitionScale, "1", "発生スケール", detail},
            {K::InterpolateScale, "1", "補間スケール", detail},
            {K::InterpolateType, "Coeff", "補間タイプ", detail},
            {K::Interpolation, "0", "補間係数", detail},
            {K::Position, "0,0,0", "オフセット座標", detail},
            {K::Angles, "0,0,0", "オフセット角度", detail},
            {K::RandomPosition, "0,0,0", "ランダム座標", detail},
            {K::RandomAngles, "0,0,0", "ランダム角度", detail},
            {K::AttachFlag, "False", "アタッチする", detail},
            {K::ResidueFlag, "False", "残留させる", detail},
            {K::Sound3DFlag, "False", "廃止_3Dサウンド", detail},
            {K::AttributeFlag, "False", "属性対応"}}},
        /* EffectRepeat */ {"連発エフェクト（速度・補間・往復なし）", {
            {K::EffectName, "", "エフェクトID"},
            {K::NodeName, "", "ノードか任意管理ID"},
            {K::IgnitionScale, "1", "発生スケール", detail},
            {K::Position, "0,0,0", "オフセット座標", detail},
            {K::Angles, "0,0,0", "オフセット角度", detail},
            {K::RandomPosition, "0,0,0", "ランダム座標", detail},
            {K::RandomAngles, "0,0,0", "ランダム角度", detail},
            {K::RandomSeconds, "0", "ランダム秒数", detail},
            {K::RepeatSeconds, "0", "初期リピート間隔", detail},
            {K::InterpolateScale, "1", "末期リピート間隔", detail},
            {K::InterpolateType, "Coeff", "リピート補間タイプ", detail},
            {K::Interpolation, "0", "リピート補間秒数", detail},
            {K::AttachFlag, "False", "アタッチする", detail},
            {K::Sound3DFlag, "False", "廃止_3Dサウンド", detail},
            {K::AttributeFlag, "False", "属性対応"}}},
        /* EffectWeaken */ {"弱体エフェクト", {
            {K::EffectName, "", "エフェクトID"},
            {K::NodeName, "", "ノードID"},
            {K::Ratio, "0", "体力割合条件（0~1）"},
            {K::RepeatSeconds, "0", "リピート秒数"},
            {K::RandomSeconds, "0", "ランダム秒数", detail},
            {K::IgnitionScale, "1", "発生スケール", detail},
            {K::Position, "0,0,0", "オフセット座標", detail},
            {K::RandomPosition, "0,0,0", "ランダム座標", detail},
            {K::AttachFlag, "False", "アタッチする", detail},
            {K::InitializeFlag, "False", "クリアする（エディット用）", detail}}},
        /* EffectTrailSetup */ {"トレイル設定", {
            {K::TrailIndex, "0", "トレイル定義番号"},
            {K::Distance, "1", "長さ"},
            {K::ReleaseSeconds, "0.5", "フェードアウト秒数"},
            {K::IgnitionScale, "1", "最大幅"},
            {K::InterpolateCurve, "", "幅比率"},
            {K::NormalColor, "FFFFFFFF", "色"},
            {K::NormalGradient, "", "グラデーション"}}},
        /* EffectTrail */ {"トレイルエフェクト", {
            {K::TrailIndex, "0", "トレイル定義番号"},
            {K::ChildType, "Self", "子供の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::NodeName, "", "ノードか任意管理ID"}}},
        /* DisableUnlockEffect */ {"ジャミングエフェクト無効(一時)", {
            {K::ChildType, "Self", "子供の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::NodeName, "", "ノードか任意管理ID"}}},
        /* Recover */ {"体力変化", {
            {K::HitPoint, "1", "体力"},
            {K::RatioFlag, "True", "割合 or 実数"},
            {K::AdditiveFlag, "False", "加算 or 代入"}}},
        /* RecoverStatus */ {"状態回復", {
            {K::StatusName, "", "状態名(なしで全て)"}}},
        /* Unbreakable */ {"死亡許可変更（継続）", {
            {K::EnableFlag, "False", "死亡可能か？"},
            {K::ActionIndex, "-1", "瀕死アクション"}}},
        /* Extermination */ {"エネミー破壊", {
            {K::ExterminationType, "Self", "破壊対象の種類"},
            {K::EnemyDestroyType, "Normal", "破壊方法"},
            {K::ChildIndex, "-1", "部位番号"},
            {K::IncludeSelfFlag, "False", "自分を含む", detail},
            {K::PlayEffectFlag, "False", "必ずエフェクト再生", detail}}},
        /* EnableLockOn */ {"ロック許可変更（継続）", {
            {K::EnableFlag, "False", "ロック可能か？"},
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"}}},
        /* DisableLockOn */ {"ロック無効（一時）", {
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"}}},
        /* EnableCollider */ {"コリジョン無効化（一時）", {
            {K::NodeName, "col_01", "ノード(空で全て）"},
            {K::IgnorePushColliderFlag, "False", "プッシュを除外"}}},
        /* ToggleCollider */ {"コリジョン有無変更（継続）", {
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::NodeName, "col_01", "ノード(空で全て）"},
            {K::EnableFlag, "False", "コリジョンが有効か"},
            {K::IgnorePushColliderFlag, "False", "プッシュを除外"}}},
        /* DisableMotion */ {"モーション無効化（一時）", {}},
        /* Invinsible */ {"ダメージ無効（一時）", {
            {K::InvincibleEffectType, "Undef", "エフェクト"},
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"}}},
        /* ToggleInvinsible */ {"ダメージ無効（継続）", {
            {K::InvincibleEffectType, "Enable", "エフェクト"},
            {K::ChildType, "Self", "対象の種類"},
            {K::ChildIndex, "-1", "対象の番号(-1で全員)"},
            {K::EnableFlag, "False", "ダメージ無効が有効か"}}},
        /* Appepar */ {"出現・消滅効果", {
            {K::Ratio, "0.5", "出現率(0~0.5)"},
            {K::DelaySeconds, "0", "ディレイ"},
            {K::PlayEffectFlag, "True", "エフェクト再生"},
            {K::RecursiveFlag, "True", "部位も伝搬する"},
            {K::EffectName, "", "エフェクトID"}}},
        /* Dissolve */ {"ボス破壊効果", {
            {K::FinishScale, "1,1,1", "消滅スケール"}}},
        /* Breakdown */ {"部位破壊効果", {
            {K::Ratio, "0.5", "出現率(0.5~1)"}}},
        /* InvisibleFlash */ {"無敵発光演出", {
            {K::Ratio, "1", "発光率(0~1)"},
            {K::DelaySeconds, "0.5", "フェードイン秒数"},
            {K::ReleaseSeconds, "0.5", "フェードアウト秒数"}}},
        /* EraseBullets */ {"自分のバレットを消滅させる", {
            {K::ForceVanishFlag, "False", "弾イベ強制終了"}}},
        /* WeakTarget */ {"弱点カーソル表示", {
            {K::EnableFlag, "True", "表示するか？"},
            {K::ResidueFlag, "True", "終了後も継続"},
            {K::PartsIndex, "-1", "ターゲットノードインデックス"}}},
        /* ChanceGauge */ {"チャンスゲージ表示", {
            {K::TargetIndex, "-1", "ターゲットノードインデックス"}}},
        /* LimitGauge */ {"必殺技耐久ゲージ", {
            {K::TargetIndex, "0", "ターゲットノードインデックス"}}},
        /* Demo */ {"デモ再生", {
            {K::DemoType, "BossAppearInfoBegin", "タイプ"}}},
        /* SendActionEvent */ {"スクリプトイベント発行", {
            {K::ActionEventName, "None", "イベント"}}},
        /* AnySignal */ {"汎用命令", {
            {K::AnySignalType, "Undef", "種類"}}},
    };
    return infos;
}
// clang-format on

const UnitActionOrderParamTable::ValueInfo*
UnitActionOrderParamTable::ActionInfo::getValueInfo(UnitActionOrderParamKey key) const {
    for (const ValueInfo& value : values)
        if (value.key == key) return &value;
    return nullptr;
}

std::span<const base::EnumName> UnitActionOrderParamTable::ValueInfo::members() const {
    using K = UnitActionOrderParamKey;
    switch (key) {
    case K::InterpolateType: return base::enumNames<UnitActionInterpolateType>();
    case K::TargetType: return base::enumNames<UnitActionTargetType>();
    case K::MotionType: return base::enumNames<EnemyMotionCategoryType>();
    case K::VectorReferType: return base::enumNames<UnitActionReferType>();
    case K::ExterminationType: return base::enumNames<UnitActionExterminateType>();
    case K::EnemyDestroyType: return base::enumNames<EnemyDestroyMode>();
    case K::ChildType: return base::enumNames<UnitActionPartType>();
    case K::DemoType: return base::enumNames<UnitActionDemoType>();
    case K::LockOnOwnerType: return base::enumNames<UnitActionLockOnOwnerType>();
    case K::InvincibleEffectType: return base::enumNames<UnitActionInvincibleEffectType>();
    case K::AxisType: return base::enumNames<UnitActionAxisType>();
    case K::NodeType: return base::enumNames<EnemyNodeType>();
    case K::LockYAdjustType: return base::enumNames<LockTargetYAdjustType>();
    case K::AnySignalType: return base::enumNames<UnitActionAnySignalType>();
    default: return {};
    }
}
