/*
 * Checks the text and number validators, and the form that stores their errors. Tables pair a
 * validator's name with sample texts, and the tests look the function up by that name, so a
 * renamed export must be renamed in the tables too. Formats, speed and length limits are tested
 * apart, because a wrong format hides a wrong length. The form test at the end counts how often a
 * listener is called.
 */
import { describe, expect, test, vi } from 'vitest'

import * as library from './validation.ts'

const validators = { ...library }

const letters = (count: number) => 'a'.repeat(count)

/** For each validator: valid texts, and texts with a wrong format. */
const formats = {
  validateSecretKey: { valid: ['aB3§'], invalid: ['a b', 'a*b'] },
  validateAlpha: { valid: ['abC'], invalid: ['ab1', 'é'] },
  validateAlphanumeric: { valid: ['ab1'], invalid: ['a-1'] },
  validateCpuSize: { valid: ['100m'], invalid: ['m', '100'] },
  validateMemorySize: { valid: ['128Mi'], invalid: ['128mi'] },
  validateDockerImage: { valid: ['a/b.c_d:1.2-3'], invalid: ['a//b', 'a:', 'A'] },
  validateChannelName: { valid: ['my-1-channel'], invalid: ['-a', 'a--b', `${letters(300)}B`] },
  validateEmail: {
    valid: ['a.b+c@x-y.example.com'],
    invalid: ['.a@b.com', 'a..b@c.com', 'a@b', 'a@b.abcdefgh', 'a@@b.com'],
  },
  validatePath: { valid: ['/a/B1'], invalid: ['a', '/a/', '/a-b'] },
  validatePermissionResource: { valid: ['A:{x}:*:b1'], invalid: ['a', 'A:', 'A:{1}'] },
  validatePersonName: { valid: ["Ann-Lee O'Hara"], invalid: ['Ann ', 'Ann  Lee', 'Ann1'] },
  validateTag: { valid: ['a_b:c-d'], invalid: ['a1', 'a__b'] },
  validateStatisticTag: { valid: ['a1_b'], invalid: ['a-b'] },
  validateSku: { valid: ['a1:b-2'], invalid: ['a.b'] },
  validateTemplateSlug: { valid: ['a-B'], invalid: ['a-1'] },
  validateTopic: { valid: ['A_B'], invalid: ['A_b', '_A'] },
  validateUrl: {
    valid: ['https://a.test/%2F?q=1', 'mailto:a@b.c', 'news:x. '],
    invalid: ['https:a', 'file://a', 'http://a b', 'http://%zz'],
  },
  validateKubelessHandler: { valid: ['!a'], invalid: ['a!'] },
  validateKubelessName: {
    valid: ['a', 'ab', 'aa1', 'ab--c'],
    invalid: ['a1', '1a', 'a-b', 'ab-', 'ab-c-de-'],
  },
  validateDisplayName: { valid: ["J_0 O'Neil"], invalid: ['a  b', 'é', ' a'] },
} as const

describe.each(Object.entries(formats))('%s', (name, { valid, invalid }) => {
  // Object.entries gives the names as plain strings, so the cast restores the known keys.
  const validate = validators[name as keyof typeof formats]
  test('accepts only its format', () => {
    expect(valid.map((text) => validate(text))).toEqual(valid.map(() => null))
    // The channel name with 300 letters and a capital is over the limit of 64 as well. It must
    // still give invalidFormat, because the format is checked first.
    expect(invalid.map((text) => validate(text))).toEqual(invalid.map(() => 'invalidFormat'))
    // A text is required unless the options say otherwise.
    expect([validate(''), validate('', { isRequired: false })]).toEqual(['empty', null])
  })

  test('checks a long text quickly', () => {
    const startedMs = performance.now()
    // The newline at the end fits none of the patterns. A match therefore fails after a long run
    // that fitted, which is where a badly nested pattern would try endless ways to split the run.
    const runs = ['a', 'A', '1', '/a', 'a-', 'a.', '%2', '-'].map((part) => `${part.repeat(20_000)}\n`)
    for (const text of runs) validate(text)
    // The limit covers all eight texts together, not each one.
    expect(performance.now() - startedMs).toBeLessThan(500)
  })
})

const emailOf = (length: number) => `${letters(length - 6)}@b.com`

// Each text is one character over its limit. The cpu size has 9 where 8 are allowed, and the URL
// has 7 plus 1994, which is 2001 where 2000 are allowed.
test.each([
  ['validateChannelName', letters(65)],
  ['validateEmail', emailOf(255)],
  ['validateCpuSize', '12345678m'],
  ['validateMemorySize', '12345678Mi'],
  ['validateTag', letters(31)],
  ['validateStatisticTag', letters(37)],
  ['validateDisplayName', letters(49)],
  ['validateUrl', `http://${letters(1994)}`],
] as const)('%s limits the length', (name, text) => {
  expect(validators[name](text)).toBe('exceedLengthLimit')
  expect(validators[name](text.slice(1))).toBe(name === 'validateUrl' ? 'invalidFormat' : null)
})

test('options restrict what is valid, and throw when they contradict each other', () => {
  const { validateAlpha, validateDisplayName, validatePersonName, validateSecretKey } = validators
  expect(validateAlpha('Ab', { isUppercaseOnly: true })).toBe('invalidFormat')
  // The text is empty, yet the call throws: the options are checked before the text.
  expect(() => validateAlpha('', { isUppercaseOnly: true, isLowercaseOnly: true })).toThrow('invalidOption')
  expect(validateSecretKey('abc', { maxLength: 2 })).toBe('exceedLengthLimit')
  // A single letter fits the format, so the minimum of 2 is what refuses it.
  expect(validatePersonName('A')).toBe('lessThanLengthLimit')
  expect(validateDisplayName('Zoë Ünal', { allowUnicode: true })).toBeNull()
  // The space is refused because words may no longer be separated.
  expect(validateDisplayName('a b', { strictlyAllowSpecialCharacters: false })).toBe('invalidFormat')
})

// A number may start with its decimal point, but needs a digit after it: '-.5' passes and '1.'
// does not. Exponents are refused as well.
test.each([
  ['5', { min: 10 }, 'lessThanMinimumValue'],
  ['11', { max: 10 }, 'exceedMaximumValue'],
  ['-.5', {}, null],
  ['7', { excludedNumbers: [7] }, 'invalidValue'],
  ['1e3', {}, 'invalidValue'],
  ['1.', {}, 'invalidValue'],
  ['', {}, 'empty'],
])('the number %j with %j gives %s', (text, options, error) => {
  expect(validators.validateNumeric(text, options)).toBe(error)
})

test('a contradicting range throws even for an empty text', () => {
  expect(() => validators.validateNumeric('', { min: 2, max: 1 })).toThrow('invalidOption')
})

// The refused texts break one rule at a time: three equal letters in a row, a letter that is not
// allowed, too few kinds of characters, or 7 characters. 'abcdef§1' shows that a capital is not
// needed when there is a special character. The two ids differ in the 13th character, the version,
// which must be 4.
test.each([
  ['validateComplexPassword', 'Abcdefg1', 'Abcdddg1'],
  ['validateComplexPassword', 'abcdef§1', 'Abcdefé1'],
  ['validateComplexPassword', 'ABCdef12', 'abcdef12'],
  ['validateComplexPassword', 'Ab1'.repeat(3), 'Abcdef1'],
  ['validateOrderNumber', 'O1234567890123456', 'O123456789012345'],
  ['validateUuidV4WithoutHyphen', '0123456789ab4def8123456789abcdef', '0123456789ab3def8123456789abcdef'],
] as const)('%s accepts %s and refuses %s', (name, valid, invalid) => {
  expect([validators[name](valid), validators[name](invalid)]).toEqual([null, 'invalidFormat'])
})

test('a form stores the error of each field and notifies its listeners', () => {
  const form = new library.Validation()
  const listener = vi.fn()
  form.listen(listener)
  // Before any field is set, the form is valid and an unknown field reads as null.
  expect([form.isAllValid(), form.get('name')]).toEqual([true, null])
  form.set('name', 'empty')
  expect([form.isAllValid(), form.get('name')]).toEqual([false, 'empty'])
  form.set('name', null)
  expect(form.isAllValid()).toBe(true)
  form.set('name', 'empty')
  form.clear()
  // Three calls of set and one of clear make four notifications. Reading the form causes none.
  expect([form.isAllValid(), listener.mock.calls.length]).toEqual([true, 4])
  form.unlisten(listener)
  form.clear()
  // The second clear comes after unlisten, so the count stays at four.
  expect(listener).toHaveBeenCalledTimes(4)
})
