/**
 * `StatusDot` looks up its state as a key, so each state needs its name here.
 */
declare const styles: Readonly<
  Record<'counter' | 'status' | 'dot' | 'ok' | 'wait' | 'failed' | 'off' | 'none', string>
>
export default styles
