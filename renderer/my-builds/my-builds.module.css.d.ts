declare const styles: Readonly<
  Record<'selection' | 'actions' | 'work' | 'workText' | 'disks' | 'diskTabs' | 'disk' | 'chosen', string>
>
export default styles
