declare const styles: Readonly<
  Record<'link' | 'beside' | 'whole' | 'fill' | 'running' | 'strong' | 'muted' | 'sign', string>
>
export default styles
