declare const styles: Readonly<
  Record<
    'selection' | 'actions' | 'question' | 'work' | 'workText' | 'disks' | 'diskTabs' | 'disk' | 'chosen',
    string
  >
>
export default styles
