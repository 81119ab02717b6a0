/**
 * The one door to the widgets: whatever screens are made of, each thing once and under one name. README.md tells which
 * to take. What a screen needs and does not find here gets a line, and a name of its own where it has a twin.
 */

// A page and its parts
export { AlertV2 } from '../app/alert.tsx'
export { Badge, BadgeSize, BadgeStyles, BadgeType } from '../app/badge.tsx'
export { CommonError } from '../app/common-error.tsx'
export { EndOfList } from '../app/end-of-list.tsx'
export { ErrorContent, ErrorContentShell, ErrorNoDataPage } from '../app/error-content.tsx'
export { FeatureFlagWrapper } from '../app/feature-flag-wrapper.tsx'
export { InitialAvatar } from '../app/initial-avatar.tsx'
export { LineDivider } from '../app/line-divider.tsx'
export { ListItem } from '../app/list-item.tsx'
export { Progress, ProgressFillClassNames } from '../app/progress.tsx'
export { Stepper } from '../app/stepper.tsx'
export { Tabs } from '../app/tabs.tsx'
export { Accordion } from '../app/accordion.tsx'
export {
  getCommonErrorTitle,
  getCommonFetchErrorMessage,
  getIAMErrorTranslation,
} from '../corelib/common-error.tsx'
export { ExternalLink } from '../corelib/external-link.tsx'
export { PageTitle } from '../corelib/page-title.tsx'
export { Spinner } from '../corelib/spinner.tsx'
export { filterLog } from '../corelib/filter-log.ts'
export type { LogFilterKind } from '../corelib/filter-log.ts'
export { HighlightMatchColor, highlightText, searchPattern } from '../corelib/highlight-text.tsx'
export { LogFilter } from '../corelib/log-filter.tsx'
export { SubSidebarItem } from '../corelib/sub-sidebar.tsx'
export { Tag } from '../corelib/tag.tsx'
export { Tab, TabHead, TabLink, TabPane } from '../corelib/tabs.tsx'
export { TextBox } from '../corelib/text-box.tsx'
export { Text } from '../corelib/text.tsx'
export { ThreeDotsLoading } from '../corelib/three-dots-loading.tsx'
export { TruncatedText } from '../corelib/truncated-text.tsx'
export { useIsCut } from '../corelib/use-is-cut.ts'
export { CopyButton, CopyLinkButton, useCopy } from './copy-button.tsx'
export { DiskBar } from './disk-bar.tsx'
export type { DiskPart } from './disk-bar.tsx'
export { FilterBar, SectionHead } from './heads.tsx'
export { ItemList } from './item-list.tsx'
export { Counter, StatusDot } from './marks.tsx'
export { Note } from './note.tsx'
export { PageBody, PageFoot } from './page-body.tsx'
export { Property, PropertyList } from './property-list.tsx'
export { ReadText } from './read-text.tsx'
export { SettingLine, SettingRow } from './setting-row.tsx'
export { StateBand } from './state-band.tsx'
export { EmptyState, FailedState, LoadingState } from './surface-states.tsx'
export { TwoLines } from './two-lines.tsx'
export { WindowedList } from './windowed-list.tsx'
export type { WindowedListHandle } from './windowed-list.tsx'

// Tables
export { PageButton, Pagination, PaginationNoTotalData } from '../corelib/pagination.tsx'
export { ScrollTable, TableRowSize } from '../corelib/scroll-table.tsx'
export { SortHead } from '../corelib/sort-head.tsx'
export { TableCell, TableHeader } from '../corelib/table-cells.tsx'
export { getPageFromUrl } from '../corelib/page-query.ts'
export { TableControlHookContext, useTableControl } from '../corelib/table-control.ts'
export { InfoTableHeader, TimeZoneTooltip } from '../corelib/table-header-extras.tsx'
export { RowActions } from './row-actions.tsx'

// Buttons and menus
export { DropdownItem, DropdownMenu } from '../app/dropdown-menu.tsx'
export { Button, ButtonSize, ButtonStyles, ButtonVariant } from '../corelib/button.tsx'
export {
  Dropdown,
  DropdownCheckboxItem,
  DropdownContent,
  DropdownLabel,
  /** In the content of a `Dropdown`, where one entry is chosen. */
  DropdownItem as DropdownChoice,
} from '../corelib/dropdown.tsx'
export { moveFocusInMenu } from '../corelib/menu-keys.ts'
export { PressButton } from '../press-button.tsx'
export { RemoveButton } from './remove-button.tsx'
export { ChoiceMenu } from './choice-menu.tsx'
export type { Choice } from './choice-menu.tsx'
export { PlatformFilter } from './platform-filter.tsx'
export type { PlatformIds } from './platform-filter.tsx'

// Fields and choices
export {
  /** The box without words, for the cells of a table and for rows that have their own. */
  Checkbox as BareCheckbox,
  CheckboxIndeterminate,
} from '../app/checkbox.tsx'
export { DateFilter, dateFilterHelper } from '../app/date-filter.tsx'
export { DatePickerInput } from '../app/date-picker-input.tsx'
export { FormGroup } from '../app/form-group.tsx'
export { InputGroup, InputGroupStyles } from '../app/input-group.tsx'
export { Radio, RadioGroup } from '../app/radio.tsx'
export { SearchBar } from '../app/search-bar.tsx'
export { SelectInputWithSearch } from '../app/select-input-with-search.tsx'
export { Select, SelectionStyles } from '../app/select.tsx'
export { Switch } from '../app/switch.tsx'
export { TextArea } from '../app/text-area.tsx'
export { SortableList } from '../app/sortable-list.tsx'
export { TimeInput } from '../app/time-input.tsx'
export { TimePickerInput } from '../app/time-picker-input.tsx'
export { Checkbox } from '../corelib/checkbox.tsx'
export {
  /** Of the crash and hitch reports, whose days end now and not at midnight. */
  DateFilter as ReportDateFilter,
  dateFilterHelper as reportDateFilterHelper,
} from '../corelib/date-filter.tsx'
export {
  /** Writes and tells the day in a form of the screen's own. */
  DatePickerInput as FormatDatePickerInput,
} from '../corelib/date-picker-input.tsx'
export { DateRangePicker, getStringDateRange } from '../corelib/date-picker.tsx'
export type { DateRange } from '../corelib/date-picker.tsx'
export { ErrorMessage, Input, InputContainer, InputLabel, InputStyles } from '../corelib/field.tsx'
export {
  /** Brings its own label, error, units and steps. */
  Input as FormInput,
} from '../corelib/form-input.tsx'
export { RadioButton } from '../corelib/radio-button.tsx'
export { SearchInput } from '../corelib/search-input.tsx'
export { SearchInputNavigator } from '../corelib/search-input-navigator.tsx'
export { SearchableDropdown } from '../corelib/searchable-dropdown.tsx'
export { SelectInput } from '../corelib/select-input.tsx'
export { useSearchInputNavigator } from '../corelib/use-search-input-navigator.ts'
export { ChoiceTile, ChoiceTiles } from './choice-tile.tsx'
export { FileInput } from './file-input.tsx'
export { NameInput } from './name-input.tsx'

// What opens over the page
export { Dialog, DialogBody, DialogFooter, DialogHeader, DialogStyles, DialogText } from '../app/dialog.tsx'
export { InformationDialog } from '../app/information-dialog.tsx'
export { Popup } from '../corelib/popup.tsx'
export { CorelibTooltip, InfoTooltipIcon, TooltipPosition } from '../corelib/tooltip.tsx'
export { FormDialog } from './form-dialog.tsx'
export { WaitingDialog } from './waiting-dialog.tsx'

// For one screen each
export { RoleBadge } from '../app/channel-group/people.tsx'
export { PwnedPasswordErrorDialog } from '../app/pwned-password-error-dialog.tsx'
export { MultipleBanner, SingleBanner } from '../corelib/banner-boxes.tsx'
export type { BannerType } from '../corelib/banner-boxes.tsx'
export {
  IncidentBanner,
  InformationBanner,
  MaintenanceBanner,
  PostReleaseBanner,
  PreReleaseBanner,
} from '../corelib/banners.tsx'
export { AffectedUserLink } from '../corelib/affected-user-link.tsx'
export { CrashLimitNotification } from '../corelib/crash-limit-notification.tsx'
export { BarChart } from '../corelib/bar-chart.tsx'
export { PasswordTooltip } from '../corelib/password-tooltip.tsx'
export { WhatsNewDialog } from '../corelib/whats-new-dialog.tsx'
export { WhatsNewRedirectButton } from '../corelib/whats-new-redirect-button.tsx'

// The window around all pages
export { ActionBar } from '../app/action-bar.tsx'
export { DialogRootElement } from '../app/dialog.tsx'
export { ErrorBoundary } from '../app/error-boundary.tsx'
export { FramelessTitleBar, FrameWithTitleBar, PreviewSign } from '../app/frame.tsx'
export { default as squareLogo } from '../app/kelvo-logo-square.svg'
export { EnvironmentTag, KelvoLogoWithTag } from '../app/kelvo-logo-with-tag.tsx'
export { PopTextRootElement } from '../app/pop-text.tsx'
export { ThemeSwitchProvider } from '../app/theme-switch.tsx'
export { ViewportAwareTooltipRootElement } from '../app/viewport-aware-tooltip.tsx'
export { TruncatedTextTooltip } from '../corelib/text.tsx'
