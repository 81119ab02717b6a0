/**
 * Types the class names that Stepper combines for steps, markers and lines.
 */
declare const styles: Readonly<
  Record<'stepper' | 'step' | 'marker' | 'line' | 'done' | 'active' | 'later', string>
>
export default styles
