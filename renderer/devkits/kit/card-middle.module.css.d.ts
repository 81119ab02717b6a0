declare const styles: Readonly<
  Record<'link' | 'beside' | 'fill' | 'running' | 'strong' | 'muted' | 'sign', string>
>
export default styles
