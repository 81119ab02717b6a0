/** Which characters passwords may contain, must contain and must not repeat. */

/** ! ~ < > , ; : _ = ? * + # . " & § % ° ( ) | [ ] - $ ^ @ / */
export const REGEX_SPECIAL_CHARACTER = /[!~<>,;:_=?*+#."&§%°()|[\]\-$^@/]/
export const REGEX_VALID_SPECIAL_CHAR_WITH_LETTERS_AND_NUMBERS =
  /^[A-Za-z0-9!~<>,;:_=?*+#."&§%°()|[\]\-$^@/]*$/

export const hasUppercase = (text: string): boolean => /[A-Z]/.test(text)
export const hasLowercase = (text: string): boolean => /[a-z]/.test(text)
export const hasDigit = (text: string): boolean => /\d/.test(text)
export const hasSpecialCharacter = (text: string): boolean => REGEX_SPECIAL_CHARACTER.test(text)

export const hasOnlyAllowedCharacters = (text: string): boolean =>
  REGEX_VALID_SPECIAL_CHAR_WITH_LETTERS_AND_NUMBERS.test(text)

export const hasThreeInARow = (text: string): boolean => /(.)\1\1/su.test(text)
