declare const styles: Readonly<Record<'link' | 'fill' | 'running' | 'strong' | 'muted' | 'sign', string>>
export default styles
