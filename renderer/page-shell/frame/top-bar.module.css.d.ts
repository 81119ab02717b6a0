declare const styles: Readonly<
  Record<'topBar' | 'belowTour' | 'logo' | 'tools' | 'actionBar' | 'tool' | 'pressed', string>
>
export default styles
