/*
 * Checks error messages, rule builders, the password checklist, strength scores and the bad word
 * filter through the module's public exports. The estimator is loaded once before the tests,
 * because scores stay 0 without it. The last test needs the opposite state, so it resets the
 * modules and works with a fresh copy that has not loaded anything yet.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest'

import { act, renderHook } from '../testing/render.tsx'
import {
  estimatePasswordStrength,
  getCommonValidationErrorMessage,
  getPasswordCreationValidationErrorMessage,
  loadPasswordEstimator,
  validateBadWords,
  validatePassword,
  Validator,
} from './validation.ts'

// Without this wait, even 'Blue-Otter-17-Lamp' would score 0 and break the strength rule.
beforeAll(loadPasswordEstimator)

// The name 'summary' comes out as 'Summary', because the finished message gets a capital first
// letter. The key containsBadWords has no entry in the message map and falls back to the default
// text.
test.each([
  ['empty', { fieldName: 'summary' }, 'Summary is required'],
  ['exceedLengthLimit', { fieldName: 'name', maxLength: 8 }, 'Use 8 characters or less for name'],
  ['containsBadWords', {}, 'Unable to validate input, please contact customer service'],
  [null, {}, null],
])('the error %s has a message', (error, values, message) => {
  expect(getCommonValidationErrorMessage(error, values)).toBe(message)
})

test('only a missing password has its own message', () => {
  const word = getPasswordCreationValidationErrorMessage
  // The empty string and null differ: the first belongs to an error without a text of its own, the
  // second means that there is no error.
  expect([word('isEmpty', { fieldName: 'password' }), word('isNotMatched'), word(null)]).toEqual([
    'Password is required.',
    '',
    null,
  ])
})

describe('rules', () => {
  const { CommonRules, PasswordCreationRules: Rules } = Validator
  const signsOf = (errors: { load: { sign: string } }[]) => errors.map(({ load }) => load.sign)

  test('report every failure in order, and adding a rule does not change the builder', () => {
    // Kept in a variable of its own, so that the last check can show that it still has no rules.
    const empty = Validator.makeBuilder()
    const builder = empty
      .addRule(Rules.StringIsNotEmpty)
      .addRule(Rules.StringLengthConstrained({ min: 10, max: 32 }))
      .addRule(Rules.StringIsIncludeUppercase)
      .addRule(Rules.StringIsIncludeSpecialCharacters)
      .addRule(Rules.StringIsNoMoreThan2SameCharacters)
      .addRule(Rules.StringIsStrongPassword)
    // The text is not empty, so isEmpty is missing. The other signs follow the order in which the
    // rules were added.
    expect(signsOf(builder.build().validate('aaa'))).toEqual([
      'lengthIsNotMatched',
      'isNotIncludeUppercase',
      'isNotIncludeSpecialCharacters',
      'isNoMoreThan2SameCharacters',
      'isNotStrongPassword',
    ])
    expect(builder.build().validate('Blue-Otter-17-Lamp')).toEqual([])
    // An empty text would fail StringIsNotEmpty if addRule had changed this builder.
    expect(empty.build().validate('')).toEqual([])
  })

  test.each([
    ['secret', 'isNotMatched'],
    [{ str: 'a', secondStr: 'b' }, 'isNotMatched'],
    [{ str: '', secondStr: '' }, 'isNotMatched'],
    [{ str: 'a', secondStr: 'a' }, undefined],
  ])('the repeated text %j gives %s', (value, sign) => {
    // A rule that passes returns null, which the optional chaining turns into undefined. That is
    // why the matching pair expects undefined.
    expect(Rules.StringIsMatched(value)?.load.sign).toBe(sign)
  })

  test('report the length limits that a text breaks', () => {
    // The record repeats the bounds as given. The default minimum of 0 is used for the comparison
    // and does not appear in the data.
    expect(CommonRules.StringLengthConstrained({ max: 2 })('abc')?.load).toEqual({
      sign: 'Nimbrel.Validation.CommonRules.StringLengthConstrained',
      data: { max: 2 },
    })
    // 'a.test' has no scheme, so it cannot be parsed as an absolute URL.
    expect([CommonRules.StringIsURL('a.test'), CommonRules.StringIsURL('https://a.test')]).toEqual([
      CommonRules.StringIsURLError.make(null),
      null,
    ])
  })
})

// The lengths sit at the limits: 'Abcdefg1!' has 9 characters, 'Abcdefgh1!' has 10, and 3 plus 15
// times 2 makes 33, one too many.
test.each([
  ['', { containValidLength: false, contain2SameCharacterInARow: true, passwordStrengthScore: 0 }],
  ['Abcdefg1!', { containValidLength: false, containSpecialCharacter: true }],
  ['Abcdefgh1!', { containValidLength: true, contain2SameCharacterInARow: false }],
  [`A1!${'bc'.repeat(15)}`, { containValidLength: false }],
  ['Ábcdefgh1!', { containSpecialCharacter: false, containUppercase: false }],
  ['Abbbdefg1!', { contain2SameCharacterInARow: true }],
])('the password %j gets the right checklist', (text, expected) => {
  // Compares just the properties that a row names.
  expect(validatePassword(text)).toMatchObject(expected)
})

test('every sign that the guidelines name counts as a special character, and no other', () => {
  // 'Abc1' has no special character, so the added sign alone decides the result.
  const isSpecial = (sign: string) => validatePassword(`Abc1${sign}`).containSpecialCharacter
  // The filter keeps the signs that were refused, so a failure shows which ones they are.
  expect('!~<>,;:_=?*+#."&§%°()|[]-$^@/'.split('').filter((sign) => !isSpecial(sign))).toEqual([])
  expect("'`{}\\ é€".split('').filter(isSpecial)).toEqual([])
})

// Each row gives the lowest and highest accepted score. 'Password1!' has the right length and
// kinds of characters, yet stays far below the 3 that counts as strong.
test.each([
  ['Password1!', 0, 1],
  ['P@ssw0rd2024', 0, 1],
  ['Qwertyuiop12', 0, 1],
  ['xK9#mQ2$vL', 3, 4],
  ['Blue-Otter-17-Lamp', 4, 4],
])('the password %s gets the right score', (password, least, most) => {
  const score = estimatePasswordStrength(password)
  expect(score).toBeGreaterThanOrEqual(least)
  expect(score).toBeLessThanOrEqual(most)
})

// By default a bad word is also found inside a longer word, while exact mode lets 'bullshitter'
// pass. Dots between letters do not hide a word even in exact mode. The code 'constructor' is a
// name that plain objects inherit, and must act like an unknown language.
test.each([
  ['Good morning', {}, null],
  ['What a BULLSHITTER', {}, 'containsBadWords'],
  ['What a bullshitter', { matchingMode: 'exact' }, null],
  ['b.u.l.l.s.h.i.t', { matchingMode: 'exact' }, 'containsBadWords'],
  ['basttarrd', {}, 'containsBadWords'],
  ['くそゲーム', {}, null],
  ['くそゲーム', { languageCode: ['xx', 'ja'] }, 'containsBadWords'],
  ['くそゲーム', { languageCode: '*' }, 'containsBadWords'],
  ['bullshit', { languageCode: 'constructor' }, null],
  ['', {}, 'empty'],
  ['', { isRequired: false }, null],
] as const)('the text %j with %j gives %s', (text, options, error) => {
  expect(validateBadWords(text, options)).toBe(error)
})

test('a password field updates its score once the estimator has loaded', async () => {
  // The estimator is already loaded in the modules imported above. The reset makes the next import
  // start with none.
  vi.resetModules()
  const page = await import('./validation.ts')
  const judge = () => {
    // Subscribes the component, which starts the loading and renders it again afterwards.
    page.usePasswordEstimator()
    return page.estimatePasswordStrength('Blue-Otter-17-Lamp')
  }
  const { result } = renderHook(judge, null)
  expect(result.current).toBe(0)
  // The hook has already started loading, and this call returns the same promise. Inside act, the
  // new render is done before the next check.
  await act(page.loadPasswordEstimator)
  expect(result.current).toBe(4)
})
