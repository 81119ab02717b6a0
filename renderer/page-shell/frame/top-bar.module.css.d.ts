declare const styles: Readonly<
  Record<'topBar' | 'belowTour' | 'name' | 'tools' | 'actionBar' | 'tool' | 'pressed', string>
>
export default styles
