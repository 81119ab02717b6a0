declare const styles: Readonly<
  Record<
    'summary' | 'deploys' | 'success' | 'failed' | 'targets' | 'online' | 'isOnline' | 'count' | 'right',
    string
  >
>
export default styles
