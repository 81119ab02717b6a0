/**
 * Types the class names for the meter's layout and its four strengths.
 */
declare const styles: Readonly<
  Record<
    | 'passwordMeter'
    | 'passwordMeterText'
    | 'passwordMeterBar'
    | 'passwordMeterItem'
    | 'passwordMeterWeak'
    | 'passwordMeterAverage'
    | 'passwordMeterGood'
    | 'passwordMeterStrong',
    string
  >
>
export default styles
