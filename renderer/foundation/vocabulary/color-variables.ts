/**
 * The dark theme's colours as red, green and blue, for use in `rgb()` or `rgba()`. In the slate and tx scales, higher
 * numbers are darker; in all others, they are lighter.
 */
export const colorVariables = {
  white: '255,255,255',

  slate150: '7,8,10',
  slate140: '21,24,29',
  slate130: '28,32,39',
  slate120: '35,40,49',
  slate115: '41,48,59',
  slate110: '55,63,78',
  slate100: '76,87,107',
  slate111: '41, 48, 59',
  slate90: '90,103,127',
  slate80: '104,119,146',
  slate70: '123,137,161',
  slate60: '144,155,176',
  slate50: '164,173,190',
  slate40: '184,191,205',
  slate30: '204,210,219',
  slate20: '225,228,233',
  slate10: '245,246,248',

  blue1: '6,16,35',
  blue2: '5,26,62',
  blue3: '8,38,84',
  blue4: '9,53,120',
  blue5: '10,73,169',
  blue6: '10,93,218',
  blue7: '47,126,231',
  blue8: '75,145,236',
  blue9: '88,160,243',
  blue10: '129,188,248',
  blue11: '170,213,250',

  tx150: '0,7,18',
  tx140: '0,21,53',
  tx130: '0,35,89',
  tx120: '0,49,124',
  tx110: '0,63,160',
  tx100: '0,78,195',
  tx90: '0,92,231',
  tx80: '11,108,255',
  tx70: '44,128,255',
  tx60: '76,147,255',
  tx50: '109,167,255',
  tx40: '141,186,255',
  tx30: '174,206,255',
  tx20: '206,226,255',
  tx10: '239,245,255',

  polarGreen1: '22,35,18',
  polarGreen3: '39,73,22',
  polarGreen5: '73,170,2',

  orange1: '43,29,17',
  orange3: '89,56,21',
  orange6: '216,122,22',

  gray6: '191, 191, 191',
} as const
