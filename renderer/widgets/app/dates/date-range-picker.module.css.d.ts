/**
 * Types the class name that the calendar wrapper uses.
 */
declare const styles: Readonly<Record<'dateRangePickerComponent', string>>
export default styles
