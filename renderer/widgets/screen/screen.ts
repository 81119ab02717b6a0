/**
 * All widgets that screens may import, each under one name. README.md says which one to use for what. If a widget is
 * missing here, add a line for it. If the other kit has one of the same name, export it under a new name.
 */

// A page and its parts
export { AlertV2 } from '../app/messages/alert.tsx'
export { Badge, BadgeSize, BadgeStyles, BadgeType } from '../app/records/badge.tsx'
export { CommonError } from '../app/messages/common-error.tsx'
export { EndOfList } from '../app/waiting/end-of-list.tsx'
export { ErrorContent, ErrorContentShell, ErrorNoDataPage } from '../app/messages/error-content.tsx'
export { FeatureFlagWrapper } from '../app/feature-flag-wrapper.tsx'
export { InitialAvatar } from '../app/records/initial-avatar.tsx'
export { LineDivider } from '../app/records/line-divider.tsx'
export { ListItem } from '../app/records/list-item.tsx'
export { Progress, ProgressFillClassNames } from '../app/waiting/progress.tsx'
export { Stepper } from '../app/navigation/stepper.tsx'
export { Tabs } from '../app/navigation/tabs.tsx'
export { Accordion } from '../app/navigation/accordion.tsx'
export {
  getCommonErrorTitle,
  getCommonFetchErrorMessage,
  getIAMErrorTranslation,
} from '../corelib/messages/common-error.tsx'
export { ExternalLink } from '../corelib/texts/external-link.tsx'
export { PageTitle } from '../corelib/navigation/page-title.tsx'
export { Spinner } from '../corelib/waiting/spinner.tsx'
export { filterLog } from '../corelib/reports/filter-log.ts'
export type { LogFilterKind } from '../corelib/reports/filter-log.ts'
export { HighlightMatchColor, highlightText, searchPattern } from '../corelib/search/highlight-text.tsx'
export { LogFilter } from '../corelib/reports/log-filter.tsx'
export { SubSidebarItem } from '../corelib/navigation/sub-sidebar.tsx'
export { Tag } from '../corelib/texts/tag.tsx'
export { Tab, TabHead, TabLink, TabPane } from '../corelib/navigation/tabs.tsx'
export { TextBox } from '../corelib/messages/text-box.tsx'
export { Text } from '../corelib/texts/text.tsx'
export { ThreeDotsLoading } from '../corelib/waiting/three-dots-loading.tsx'
export { TruncatedText } from '../corelib/texts/truncated-text.tsx'
export { useIsCut } from '../corelib/texts/use-is-cut.ts'
export { CopyButton, CopyLinkButton, useCopy } from './copy-button.tsx'
export { DiskBar } from './disk-bar.tsx'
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
export { PageButton, Pagination, PaginationNoTotalData } from '../corelib/tables/pagination.tsx'
export { ScrollTable, TableRowSize } from '../corelib/tables/scroll-table.tsx'
export { SortHead } from '../corelib/tables/sort-head.tsx'
export { TableCell, TableHeader } from '../corelib/tables/table-cells.tsx'
export { getPageFromUrl } from '../corelib/tables/page-query.ts'
export { TableControlHookContext, useTableControl } from '../corelib/tables/table-control.ts'
export { InfoTableHeader, TimeZoneTooltip } from '../corelib/tables/table-header-extras.tsx'
export { RowActions } from './row-actions.tsx'

// Buttons and menus
export { DropdownItem, DropdownMenu } from '../app/menus/dropdown-menu.tsx'
export { Button, ButtonSize, ButtonStyles, ButtonVariant } from '../corelib/button.tsx'
export {
  Dropdown,
  DropdownCheckboxItem,
  DropdownContent,
  DropdownLabel,
  /** For a `Dropdown` in which one entry is chosen. */
  DropdownItem as DropdownChoice,
} from '../corelib/menus/dropdown.tsx'
export { moveFocusInMenu } from '../corelib/menus/menu-keys.ts'
export { PressButton } from '../press-button.tsx'
export { RemoveButton } from './remove-button.tsx'
export { ChoiceMenu } from './choice-menu.tsx'
export type { Choice } from './choice-menu.tsx'
export { PlatformFilter } from './platform-filter.tsx'
export type { PlatformIds } from './platform-filter.tsx'

// Fields and choices
export {
  /** A checkbox without a label, for table cells and for rows with their own label. */
  Checkbox as BareCheckbox,
  CheckboxIndeterminate,
} from '../app/choices/checkbox.tsx'
export { DateFilter, dateFilterHelper } from '../app/dates/date-filter.tsx'
export { DatePickerInput } from '../app/dates/date-picker-input.tsx'
export { FormGroup } from '../app/fields/form-group.tsx'
export { InputGroup, InputGroupStyles } from '../app/fields/input-group.tsx'
export { Radio, RadioGroup } from '../app/choices/radio.tsx'
export { SearchBar } from '../app/fields/search-bar.tsx'
export { SelectInputWithSearch } from '../app/selects/select-input-with-search.tsx'
export { Select, SelectionStyles } from '../app/selects/select.tsx'
export { Switch } from '../app/choices/switch.tsx'
export { TextArea } from '../app/fields/text-area.tsx'
export { SortableList } from '../app/records/sortable-list.tsx'
export { TimeInput } from '../app/dates/time-input.tsx'
export { TimePickerInput } from '../app/dates/time-picker-input.tsx'
export { Checkbox } from '../corelib/choices/checkbox.tsx'
export {
  /** For crash and hitch reports, whose date ranges end now instead of at midnight. */
  DateFilter as ReportDateFilter,
  dateFilterHelper as reportDateFilterHelper,
} from '../corelib/dates/date-filter.tsx'
export {
  /** For screens with their own date format. */
  DatePickerInput as FormatDatePickerInput,
} from '../corelib/dates/date-picker-input.tsx'
export { DateRangePicker, getStringDateRange } from '../corelib/dates/date-picker.tsx'
export type { DateRange } from '../corelib/dates/date-picker.tsx'
export { ErrorMessage, Input, InputContainer, InputLabel, InputStyles } from '../corelib/fields/field.tsx'
export {
  /** Has its own label, error message, units and step buttons. */
  Input as FormInput,
} from '../corelib/fields/form-input.tsx'
export { RadioButton } from '../corelib/choices/radio-button.tsx'
export { SearchInput } from '../corelib/search/search-input.tsx'
export { SearchInputNavigator } from '../corelib/search/search-input-navigator.tsx'
export { SearchableDropdown } from '../corelib/menus/searchable-dropdown.tsx'
export { SelectInput } from '../corelib/selects/select-input.tsx'
export { useSearchInputNavigator } from '../corelib/search/use-search-input-navigator.ts'
export { ChoiceTile, ChoiceTiles } from './choice-tile.tsx'
export { FileInput } from './file-input.tsx'
export { NameInput } from './name-input.tsx'

// Dialogs and everything else that opens above the page
export {
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogStyles,
  DialogText,
} from '../app/dialogs/dialog.tsx'
export { InformationDialog } from '../app/dialogs/information-dialog.tsx'
export { Popup } from '../corelib/dialogs/popup.tsx'
export { CorelibTooltip, InfoTooltipIcon, TooltipPosition } from '../corelib/texts/tooltip.tsx'
export { FormDialog } from './form-dialog.tsx'
export { WaitingDialog } from './waiting-dialog.tsx'

// Used by one screen each
export { RoleBadge } from '../app/channel-group/people.tsx'
export { PwnedPasswordErrorDialog } from '../app/dialogs/pwned-password-error-dialog.tsx'
export { MultipleBanner, SingleBanner } from '../corelib/messages/banner-boxes.tsx'
export type { BannerType } from '../corelib/messages/banner-boxes.tsx'
export {
  IncidentBanner,
  InformationBanner,
  MaintenanceBanner,
  PostReleaseBanner,
  PreReleaseBanner,
} from '../corelib/messages/banners.tsx'
export { AffectedUserLink } from '../corelib/reports/affected-user-link.tsx'
export { CrashLimitNotification } from '../corelib/messages/crash-limit-notification.tsx'
export { BarChart } from '../corelib/reports/bar-chart.tsx'
export { PasswordTooltip } from '../corelib/fields/password-tooltip.tsx'
export { WhatsNewDialog } from '../corelib/dialogs/whats-new-dialog.tsx'
export { WhatsNewRedirectButton } from '../corelib/dialogs/whats-new-redirect-button.tsx'

// The window around all pages
export { ActionBar } from '../app/frame/action-bar.tsx'
export { DialogRootElement } from '../app/dialogs/dialog.tsx'
export { ErrorBoundary } from '../app/messages/error-boundary.tsx'
export { FramelessTitleBar, FrameWithTitleBar, PreviewSign } from '../app/frame/frame.tsx'
export { default as squareLogo } from '../app/frame/kelvo-logo-square.svg'
export { EnvironmentTag, KelvoLogoWithTag } from '../app/frame/kelvo-logo-with-tag.tsx'
export { PopTextRootElement } from '../app/texts/pop-text.tsx'
export { ThemeSwitchProvider } from '../app/frame/theme-switch.tsx'
export { ViewportAwareTooltipRootElement } from '../app/texts/viewport-aware-tooltip.tsx'
export { TruncatedTextTooltip } from '../corelib/texts/text.tsx'
