declare const styles: Readonly<
  Record<'topBar' | 'belowTour' | 'name' | 'wordmark' | 'tools' | 'actionBar' | 'tool' | 'pressed', string>
>
export default styles
