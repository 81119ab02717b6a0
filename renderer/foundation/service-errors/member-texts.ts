export type ErrorTexts = readonly (readonly [codes: readonly number[], text: string])[]

/** Texts for members, by the error codes of the backend. */
export const memberTexts: ErrorTexts = [
  [[10130], 'Sorry, we are unable to process this request'],
  [[10133], 'Sorry, you must enter a new email address'],
  [[10136], 'Sorry, the code you entered is already used. Please resquest a new one.'],
  [[10137], 'Sorry, the code you entered is expired. Please request a new one.'],
  [[10138], 'Sorry, the code you entered is invalid. Please try again.'],
  [
    [10139, 20017],
    "Oops, it seems you haven't play the game yet. Please play the game before proceed with this action",
  ],
  [[10140], 'User is already verified'],
  [[10142], 'Sorry, your new password cannot be the same as the old one'],
  [[10143], 'The password that you enter does not match. Please make sure you input the correct password'],
  [
    [10148, 10149, 10152, 20000, 20019, 20022],
    'Something went wrong. For more information please contact our support at {{ supportEmail }}',
  ],
  [[10153], 'User already exists'],
  [[10154], 'Country does not exist'],
  [[10170], 'Oops, you are already linked your email address to your account.'],
  [[10171], 'This email address is not registered'],
  [[10172], 'Sorry, your account is already linked.'],
  [[10173], 'Sorry, platform account has already linked with another user account.'],
  [[10174], 'Oops, the platform you are trying to connect does not exist. Please try another platform.'],
  [[11132], "You've reached the maximum upload limit."],
  [
    [11233],
    'Error: Country group does not exist. If you see this error, please contact our support at {{ supportEmail }} for immediate assistance',
  ],
  [
    [11337, 11440],
    'Error: User profile does not exist. If you see this error, please contact our support at {{ supportEmail }} for immediate assistance',
  ],
  [
    [11441],
    'Error: User profile is already exist. If you see this error, please contact our support at {{ supportEmail }} for immediate assistance',
  ],
  [[20001], 'Sorry, the page you want to access is publicly unavailable.'],
  [[20002], 'Please correct the errors in the form to proceed'],
  [[20007], 'You have requested too many codes. Please try again later.'],
  [
    [20008],
    'Error: User does not exist. If you see this error, please contact our support at {{ supportEmail }} for immediate assistance',
  ],
  [[20013], 'Sorry, you have no permission to do this action or access this page'],
  [[38171], 'Sorry, you already own this item'],
]
