import { expect, test } from 'vitest'

import { loadPasswordEstimator } from '../../../foundation/validation/validation.ts'
import { startScreenTest } from '../../testing/screen-test.tsx'
import { judgeNewPassword } from './judge-password.ts'

const NOT_BY_GUIDELINES = 'New password needs to follow the guidelines.'

test.each([
  ['', 'New password is required.'],
  ['Coral-8-tallships', null],
  // The guidelines on the screen name a maximum of 32 characters, but the rule allows 64.
  ['Coral-8-tallships-under-9-lanterns-Sails', null],
  ['Coral-8-talllships', NOT_BY_GUIDELINES],
  ['Coral-tallships', NOT_BY_GUIDELINES],
  ['Coräl-8-tallships', 'Invalid special characters, please use the characters from the guideline.'],
])('the message for the new password %j is: %s', async (password, message) => {
  await loadPasswordEstimator()
  expect(judgeNewPassword(password)).toBe(message)
})

test('a member with a default password gets into the hub after changing it', async () => {
  const { studio, open } = await startScreenTest()
  const sofia = studio.world.member('Sofia Lund', 'qa', { defaultPassword: true })
  const page = await open(<p>The hub</p>, { as: sofia })
  const enter = async (password: string) => {
    await page.types('*Password', password)
    await page.types('*Re-type Password', `${password}\n`)
  }
  await page.sees('Create a new password')
  await page.seesNot('The hub')

  await enter('Password-8-tallships')
  await page.press('Change Password')
  await enter('Coral-8-tallships')
  await page.sees('The hub')
  expect(sofia.defaultPassword).toBe(false)
})
