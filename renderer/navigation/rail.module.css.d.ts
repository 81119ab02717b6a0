declare const styles: Readonly<
  Record<
    | 'rail'
    | 'logo'
    | 'rule'
    | 'studios'
    | 'foot'
    | 'button'
    | 'avatar'
    | 'active'
    | 'disabled'
    | 'hasMenu'
    | 'hollow'
    | 'pip'
    | 'studioMenu'
    | 'external',
    string
  >
>
export default styles
