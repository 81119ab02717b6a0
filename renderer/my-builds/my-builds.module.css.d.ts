declare const styles: Readonly<
  Record<'selection' | 'question' | 'work' | 'workText' | 'disks' | 'diskTabs' | 'disk' | 'chosen', string>
>
export default styles
