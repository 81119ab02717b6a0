declare const styles: Readonly<
  Record<
    | 'rootElement'
    | 'toastNotificationWrapper'
    | 'toastNotification'
    | 'toastNotificationDefault'
    | 'leftSection'
    | 'toastNotificationIcon'
    | 'toastNotificationMessage'
    | 'closeIcon'
    | 'toastNotificationDetails'
    | 'gameName'
    | 'errorCode'
    | 'value'
    | 'errorText'
    | 'toastNotificationPositive'
    | 'toastNotificationNegative'
    | 'toastNotificationNormal',
    string
  >
>
export default styles
