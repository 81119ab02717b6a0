import { crashClickData } from './click-data-crashes.ts'

/** The controls of the hub's own screens. */
export const CLICK_DATA_EVENTS = {
  GENERAL_NOTIFICATION: 'general/notification',
  GENERAL_NOTIFICATION_ACTIVITY_TAB: 'general/notification/activity_tab',
  GENERAL_NOTIFICATION_INVITATION_TAB: 'general/notification/invitation_tab',
  GENERAL_HELP_AND_SUPPORT: 'general/help_and_support',
  GENERAL_PROFILE: 'general/profile',

  GAME_MENU: 'game',
  GAME_LAUNCH_ARGUMENTS: 'game/launch_arguments',
  GAME_SHOW_ALL_GAMES: 'game/show_all_games',
  GAME_SETUP_NEW_GAME: 'game/setup_new_game',
  GAME_APPLICATION_SETTINGS: 'game/application_settings',
  ...crashClickData,

  CHANNELS_MENU: 'channels',
  CHANNELS_DISCOVER: 'channels/discover',
  CHANNELS_DISCOVER_CHANNEL_FILTER: 'channels/discover/channel_filter',
  CHANNELS_DISCOVER_PLAYTEST_STATUS_FILTER: 'channels/discover/playtest_status_filter',
  CHANNELS_DISCOVER_SORT_BY: 'channels/discover/sort_by',
  CHANNELS_DISCOVER_SEARCH: 'channels/discover/search',
  CHANNELS_DISCOVER_SHOW_SUBSCRIBED_CHANNELS_TOGGLE: 'channels/discover/show_subscribed_channels_toggle',
  CHANNELS_DISTRIBUTION: 'channels/distribution',
  CHANNELS_DISTRIBUTION_TRACKS_TAB: 'channels/distribution/tracks_tab',
  CHANNELS_DISTRIBUTION_STATISTICS_TAB: 'channels/distribution/statistics_tab',
  CHANNELS_DISTRIBUTION_ADD_DISTRIBUTION_CHANNEL: 'channels/distribution/add_distribution_channel',
  CHANNELS_DISTRIBUTION_ADD_TRACK_BUTTON: 'channels/distribution/add_track_button',
  CHANNELS_DISTRIBUTION_CREATE_PLAYTEST_BUTTON: 'channels/distribution/create_playtest_button',
  CHANNELS_DISTRIBUTION_CREATE_PLAYTEST_BUTTON_QUICK_PLAYTEST:
    'channels/distribution/create_playtest_button/quick_playtest',
  CHANNELS_DISTRIBUTION_CREATE_PLAYTEST_BUTTON_SCHEDULED_PLAYTEST:
    'channels/distribution/create_playtest_button/scheduled_playtest',
  CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON: 'channels/distribution/channel_settings_button',
  CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_ABOUT_TAB:
    'channels/distribution/channel_settings_button/about_tab',
  CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_ACCESS_TAB:
    'channels/distribution/channel_settings_button/access_tab',
  CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_SETTINGS_TAB:
    'channels/distribution/channel_settings_button/settings_tab',
  CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_SETTINGS_TAB_DISABLE_AUTO_DELETE:
    'channels/distribution/channel_settings_button/settings_tab/disable_auto_delete',
  CHANNELS_DISTRIBUTION_SHARE_CHANNEL_BUTTON: 'channels/distribution/share_channel_button',
  CHANNELS_DISTRIBUTION_CHANNEL_MEMBER_BUTTON: 'channels/distribution/channel_member_button',
  CHANNELS_DISTRIBUTION_REFRESH_BUTTON: 'channels/distribution/refresh_button',
  CHANNELS_DISTRIBUTION_TRACK_THREE_DOTS: 'channels/distribution/track_three_dots',
  CHANNELS_DISTRIBUTION_TRACK_MENU_RENAME_TRACK:
    'channels/distribution/track_three_dots/track_menu/rename_track',
  CHANNELS_DISTRIBUTION_TRACK_MENU_CHANGE_HEAD_OF_TRACK:
    'channels/distribution/track_three_dots/track_menu/change_head_of_track',
  CHANNELS_DISTRIBUTION_TRACK_MENU_SET_LAUNCH_ARGUMENTS:
    'channels/distribution/track_three_dots/track_menu/set_launch_arguments',
  CHANNELS_DISTRIBUTION_TRACK_MENU_TRACK_HISTORY:
    'channels/distribution/track_three_dots/track_menu/track_history',
  CHANNELS_DISTRIBUTION_TRACK_MENU_MOVE_TRACK: 'channels/distribution/track_three_dots/track_menu/move_track',
  CHANNELS_DISTRIBUTION_TRACK_MENU_SHARE_THIS_TRACK:
    'channels/distribution/track_three_dots/track_menu/share_this_track',
  CHANNELS_DISTRIBUTION_TRACK_MENU_COPY_BUILD_TO_TRACK:
    'channels/distribution/track_three_dots/track_menu/copy_build_to_track',
  CHANNELS_DISTRIBUTION_TRACK_MENU_DELETE_TRACK:
    'channels/distribution/track_three_dots/track_menu/delete_track',
  CHANNELS_DISTRIBUTION_TRACK_MENU_CONFIGURE_AUTO_UPDATE:
    'channels/distribution/track_three_dots/track_menu/configure_auto_update',
  CHANNELS_DISTRIBUTION_BUILD_MENU_CHANGE_STATUSES:
    'channels/distribution/track_three_dots/build_menu/change_statuses',
  CHANNELS_DISTRIBUTION_BUILD_MENU_OPEN_FOLDER:
    'channels/distribution/track_three_dots/build_menu/open_folder',
  CHANNELS_DISTRIBUTION_BUILD_MENU_RENAME_FOLDER:
    'channels/distribution/track_three_dots/build_menu/rename_folder',
  CHANNELS_DISTRIBUTION_BUILD_MENU_VERIFY: 'channels/distribution/track_three_dots/build_menu/verify',
  CHANNELS_DISTRIBUTION_BUILD_MENU_UNINSTALL: 'channels/distribution/track_three_dots/build_menu/uninstall',
  CHANNELS_PLAYTEST: 'channels/playtest',
  CHANNELS_PLAYTEST_PLAYTESTERS_TAB: 'channels/playtest/playtesters_tab',
  CHANNELS_PLAYTEST_FEEDBACK_TAB: 'channels/playtest/feedback_tab',
  CHANNELS_PLAYTEST_ERRORS_TAB: 'channels/playtest/errors_tab',
  CHANNELS_PLAYTEST_CHANNEL_SETTINGS_BUTTON: 'channels/playtest/channel_settings_button',
  CHANNELS_PLAYTEST_CHANNEL_SETTINGS_BUTTON_ABOUT_TAB: 'channels/playtest/channel_settings_button/about_tab',
  CHANNELS_PLAYTEST_CHANNEL_SETTINGS_BUTTON_SETTINGS_TAB:
    'channels/playtest/channel_settings_button/settings_tab',
  CHANNELS_PLAYTEST_SHARE_CHANNEL_BUTTON: 'channels/playtest/share_channel_button',
  CHANNELS_PLAYTEST_CHANNEL_MEMBER_BUTTON: 'channels/playtest/channel_member_button',
  CHANNELS_PLAYTEST_REFRESH_BUTTON: 'channels/playtest/refresh_button',
  CHANNELS_PLAYTEST_SEARCH_PLAYER_NAME: 'channels/playtest/search_player_name',
  CHANNELS_PLAYTEST_START_PLAYTEST_BUTTON: 'channels/playtest/start_playtest_button',
  CHANNELS_PLAYTEST_ARCHIVE_BUTTON: 'channels/playtest/archive_button',
  CHANNELS_PLAYTEST_TRACK_THREE_DOTS: 'channels/playtest/track_three_dots',
  CHANNELS_PLAYTEST_TRACK_BUILD_MENU_CHANGE_STATUSES:
    'channels/playtest/track_three_dots/build_menu/change_statuses',
  CHANNELS_PLAYTEST_ARCHIVED_UNARCHIVE_BUTTON: 'channels/playtest_archived/unarchive_button',
  CHANNELS_PLAYTEST_ARCHIVED_DELETE_BUTTON: 'channels/playtest_archived/delete_button',
  CHANNELS_PLAYTEST_ARCHIVED_REFRESH_BUTTON: 'channels/playtest_archived/refresh_button',
  CHANNELS_PLAYTEST_ARCHIVED_PLAYTESTERS_TAB: 'channels/playtest_archived/playtesters_tab',
  CHANNELS_PLAYTEST_ARCHIVED_FEEDBACK_TAB: 'channels/playtest_archived/feedback_tab',
  CHANNELS_PLAYTEST_ARCHIVED_ERRORS_TAB: 'channels/playtest_archived/errors_tab',
  CHANNELS_DISTRIBUTION_ARCHIVED_UNARCHIVE_BUTTON: 'channels/distribution_archived/unarchive_button',
  CHANNELS_DISTRIBUTION_ARCHIVED_DELETE_BUTTON: 'channels/distribution_archived/delete_button',
  CHANNELS_DISTRIBUTION_ARCHIVED_CHANNEL_SETTINGS_BUTTON:
    'channels/distribution_archived/channel_settings_button',
  CHANNELS_DISTRIBUTION_ARCHIVED_REFRESH_BUTTON: 'channels/distribution_archived/refresh_button',

  ACCESS_MENU: 'access',
  ACCESS_CHANNEL_FILTER: 'access/channel_filter',
  ACCESS_SORT_BY: 'access/sort_by',
  ACCESS_SEARCH_CHANNEL_NAME_BOX: 'access/search_channel_name_box',
  ACCESS_EDIT_ACCESS_BUTTON: 'access/edit_access_button',

  VERSIONS_VERSION_LIST: 'versions/version_list',
  VERSIONS_DATE_FILTER: 'versions/date_filter',
  VERSIONS_PLATFORM_FILTER: 'versions/platform_filter',
  VERSIONS_SORT_BY: 'versions/sort_by',
  VERSIONS_SEARCH_VERSION_NAME_BOX: 'versions/search_version_name_box',
  VERSIONS_VERSION_DETAIL: 'versions/version_detail',
  VERSIONS_VERSION_DETAIL_DASHBOARD: 'versions/version_detail/dashboard',
  VERSIONS_VERSION_DETAIL_BUILD_THREE_DOTS: 'versions/version_detail/dashboard/build_three_dots',
  VERSIONS_VERSION_DETAIL_BUILD_CHANGE_STATUSES:
    'versions/version_detail/dashboard/build_three_dots/change_statuses',
  VERSIONS_VERSION_DETAIL_BUILD_SHARE_THIS_BUILD:
    'versions/version_detail/dashboard/build_three_dots/share_this_build',
  VERSIONS_VERSION_DETAIL_BUILD_DELETE: 'versions/version_detail/dashboard/build_three_dots/delete',
  VERSIONS_VERSION_DETAIL_BUILD_OPEN_FOLDER: 'versions/version_detail/dashboard/build_three_dots/open_folder',
  VERSIONS_VERSION_DETAIL_BUILD_RENAME_FOLDER:
    'versions/version_detail/dashboard/build_three_dots/rename_folder',
  VERSIONS_VERSION_DETAIL_BUILD_VERIFY: 'versions/version_detail/dashboard/build_three_dots/verify',
  VERSIONS_VERSION_DETAIL_BUILD_UNINSTALL: 'versions/version_detail/dashboard/build_three_dots/uninstall',
  VERSIONS_VERSION_DETAIL_CLICK_FILE_UPLOAD: 'versions/version_detail/dashboard/click_file_upload',
  VERSIONS_VERSION_DETAIL_MANAGE: 'versions/version_detail/manage',

  MY_BUILDS_MENU: 'my_builds',
  MY_BUILDS_PLATFORM_FILTER: 'my_builds/platform_filter',
  MY_BUILDS_SORT_BY: 'my_builds/sort_by',
  MY_BUILDS_PLAY_WITH_NEW_INSTANCE: 'my_builds/play_with_new_instance_option',
  MY_BUILDS_PLAY_WITH_MY_LAUNCH_ARGUMENTS: 'my_builds/play_with_my_launch_arguments',
  MY_BUILDS_BUILD_THREE_DOTS: 'my_builds/build_three_dots',
  MY_BUILDS_BUILD_CHANGE_STATUSES: 'my_builds/build_three_dots/change_statuses',
  MY_BUILDS_BUILD_OPEN_FOLDER: 'my_builds/build_three_dots/open_folder',
  MY_BUILDS_BUILD_RENAME_FOLDER: 'my_builds/build_three_dots/rename_folder',
  MY_BUILDS_BUILD_VERIFY: 'my_builds/build_three_dots/verify',
  MY_BUILDS_BUILD_UNINSTALL: 'my_builds/build_three_dots/uninstall',

  DEVICES_MENU: 'devices',
  DEVICES_XBOX_TAB: 'devices/xbox',
  DEVICES_PLAYSTATION_5_TAB: 'devices/playstation_5',
  DEVICES_PLAYSTATION_4_TAB: 'devices/playstation_4',
  DEVICES_ANDROID_TAB: 'devices/android',
  DEVICES_NINTENDO_SWITCH_TAB: 'devices/nintendo_switch',

  AI_MENU: 'ai',
} as const
