import * as icons from './app-icons.ts'

function PasswordShowHideIcon() {
  return (
    <>
      <icons.PasswordInputHideIcon />
      <icons.PasswordInputShowIcon />
    </>
  )
}

/** The app kit's icons with their default look, by the names that the kit exports. */
export const iconCatalogue = {
  title: 'Components/Icons',
  entries: {
    ActionIcon: icons.ActionIcon,
    ActivityIcon: icons.ActivityIcon,
    AddIconBlue: icons.AddIconBlue,
    ArrowIcon: icons.ArrowIcon,
    ArrowIconUp: icons.CaretIconUp,
    ArrowIconDown: icons.CaretIconDown,
    NimbrelIcon: icons.NimbrelIcon,
    CheckIcon: icons.CheckIcon,
    CheckIconCircle: icons.CheckCircleIcon,
    CloseIcon: icons.CloseIcon,
    ConsoleManagerIconColor: icons.ConsoleManagerIconColor,
    ConsoleManagerIconMono: icons.ConsoleManagerIconMono,
    CopyIcon: icons.CopyIcon,
    DashboardIcon: icons.DashboardIcon,
    DashboardIconColor: icons.ColoredDashboardMenuIcon,
    DownloadIcon: icons.DownloadIcon,
    EmptyDataIcon: icons.EmptyDataIcon,
    ErrorStrokeIcon: icons.ErrorStrokeIcon,
    GameIcon: icons.GameIcon,
    GameIconMenuColor: icons.ColoredGameMenuIcon,
    GameIconPlay: icons.GamePlayIcon,
    InfoIcon: icons.InfoIcon,
    LightBulbIcon: icons.LightBulbIcon,
    LogoutIcon: icons.LogoutIcon,
    NotificationErrorIcon: icons.NotificationErrorIcon,
    NotificationNormalIcon: icons.NotificationNormalIcon,
    NotificationSuccessIcon: icons.NotificationSuccessIcon,
    PasswordShowHideIcon,
    PlaystationIcon: icons.PlaystationIcon,
    RefreshIcon: icons.RefreshIcon,
    SearchIcon: icons.SearchIcon,
    SettingIcon: icons.SettingIcon,
    UpdateCircleIcon: icons.UpdateCircleIcon,
    UpdateIcon: icons.UpdateIcon,
    UploadSingleBuildIcon: icons.UploadSingleBuildIcon,
    UserIcon: icons.UserIcon,
    WarningIcon: icons.WarningIcon,
    WindowsIcon: icons.WindowsIcon,
    XboxIcon: icons.XboxIcon,
    XboxSXIcon: icons.XboxSXIcon,
  },
}
