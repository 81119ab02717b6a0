declare const styles: Readonly<
  Record<
    | 'guide'
    | 'link'
    | 'loading'
    | 'command'
    | 'block'
    | 'line'
    | 'value'
    | 'gap'
    | 'accordion'
    | 'toggle'
    | 'arrow'
    | 'isOpen'
    | 'configurations',
    string
  >
>
export default styles
