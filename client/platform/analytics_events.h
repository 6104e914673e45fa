// The names of the events that the client sends through `AnalyticsService`, with their properties. Numbers are written
// in decimals, fractions with a point and three digits, and "-1" stands for none.
#pragma once

#include <string_view>

namespace game::AnalyticsEvents {

/// loading_time, in seconds. The second is sent only once on each device.
inline constexpr std::string_view APP_LOADED = "app_loaded";
inline constexpr std::string_view APP_LOADED_FIRST = "app_loaded_first";
/// device_model, and the key of every setting.
inline constexpr std::string_view SETTINGS_CHANGED = "settings_changed";
/// context, used_memory, and what the sender adds.
inline constexpr std::string_view MEMORY_REPORT = "memory_report";

/// notification_type, deeplink.
inline constexpr std::string_view NOTIFICATION_OPENED = "notification_opened";
inline constexpr std::string_view NOTIFICATIONS_REGISTER_DIALOG_SHOWN = "notifications_register_dialog_shown";

/// campaign_id, campaign_difficulty, campaign_level, campaign_id_level_difficulty.
inline constexpr std::string_view ZOZIZ_QUIT = "zoziz_quit";
inline constexpr std::string_view ZOZIZ_RESTART = "zoziz_restart";

// These four also say which siege is played: zoziz, zoziz_type, and its place in the campaign, event or arena.

inline constexpr std::string_view ZOZIZ_STARTED = "zoziz_started";
inline constexpr std::string_view ZOZIZ_TIP_OPENED = "zoziz_tip_opened";
/// deploy_type, entity_id, entity_name, entity_level, paired, deploy_index, deploy_time, position_x, position_y.
inline constexpr std::string_view ENTITY_DEPLOYED = "entity_deployed";
/// entity_id, entity_name, entity_level, source_x, source_y, target_x, target_y.
inline constexpr std::string_view ZOZIZ_ENGINE_AIMED = "zoziz_engine_aimed";

/// The default of senders whose event is named in a template.
inline constexpr std::string_view TUTORIAL_DRAG_COMPLETED = "tutorial_drag_completed";
/// chapter_id, campaign_id, campaign_level. A step adds step_id and step_index.
inline constexpr std::string_view TUTORIAL_STEP_COMPLETED = "tutorial_step_completed";
inline constexpr std::string_view TUTORIAL_CHAPTER_COMPLETED = "tutorial_chapter_completed";

}  // namespace game::AnalyticsEvents
