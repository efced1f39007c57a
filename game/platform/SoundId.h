#pragma once

#include "engine/base/Enum.h"

// Effects and music, named as in content/sounds.json and content/music.json.
ENUM(SoundId, NONE, EFFECT_block_drop, EFFECT_block_move, EFFECT_button, EFFECT_car_door, EFFECT_car_move,
     EFFECT_car_stop, EFFECT_clear_light, EFFECT_clear_wind, EFFECT_clear_wind_middle, EFFECT_clear_wind_small,
     EFFECT_deco_01_break, EFFECT_deco_02_break, EFFECT_down_large, EFFECT_down_medium, EFFECT_down_small,
     EFFECT_footprint, EFFECT_help, EFFECT_reward, EFFECT_coin_get, EFFECT_coin_use, EFFECT_jewel_get, EFFECT_jewel_use,
     EFFECT_energy_get, EFFECT_exp_get, EFFECT_merge_01, EFFECT_merge_02, EFFECT_merge_03, EFFECT_merge_04,
     EFFECT_merge_05, EFFECT_merge_06, EFFECT_merge_07, EFFECT_merge_08, EFFECT_merge_09, EFFECT_merge_10,
     EFFECT_mission_clear, EFFECT_quest_clear, EFFECT_popup_close, EFFECT_popup_open, EFFECT_popup_explore_open,
     EFFECT_popup_explore_close, EFFECT_dialog, EFFECT_page_next, EFFECT_object_pop, EFFECT_combitem_fill,
     EFFECT_snowflake_clear, EFFECT_line_clear, EFFECT_weekend_nextround, EFFECT_weekend_clear, EFFECT_attendance_fill,
     EFFECT_attendance_last, EFFECT_last_box_prepare, EFFECT_use_infinite_item, EFFECT_catpass_start,
     EFFECT_catpass_ready, EFFECT_pass_gauge, EFFECT_pass_mouse_in, EFFECT_coin_bg_pop, EFFECT_training_block,
     EFFECT_training_check, EFFECT_training_roundclear, EFFECT_pick_roll, EFFECT_acorn_point, EFFECT_gauge_reward,
     EFFECT_season_adspop, EFFECT_wind_loop, EFFECT_LeatherBag, EFFECT_album_appear, EFFECT_infinite_energy,
     EFFECT_Flower_Grow, EFFECT_Flower_Grow2, EFFECT_Dig, EFFECT_Sprout, EFFECT_Big_Flower, EFFECT_Flower_Fx,
     EFFECT_Coin_Report_1, EFFECT_Coin_Report_2, EFFECT_Coin_Report_3, EFFECT_Get_CoinBlock, EFFECT_Coin_Board_Refresh,
     EFFECT_Anniversary_Reward, EFFECT_EarthQuake, EFFECT_paper_draw, EFFECT_polarbear_get, EFFECT_item_wildcard,
     EFFECT_item_scissors, EFFECT_item_time, EFFECT_item_repair, EFFECT_gift_appear, EFFECT_gift_open, EFFECT_goat,
     EFFECT_big_goat, EFFECT_goose, EFFECT_cow, EFFECT_snore, EFFECT_train, EFFECT_throw, EFFECT_block_touch)

ENUM(BgmId, BGM_area, BGM_puzzle, BGM_night, BGM_timeline, BGM_season_halloween, BGM_fun_dialog, BGM_precrisis,
     BGM_precrisis_dialog, BGM_crisis_dialog, BGM_puzzle2, BGM_season_christmas, BGM_season_valentine, BGM_season_1st,
     BGM_sadness1, BGM_sadness2, BGM_dark, BGM_season_summer, BGM_season_acorn, BGM_feast, BGM_summer)
