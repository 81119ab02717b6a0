import { expect, test } from 'vitest'

import {
  ServiceErrorTranslator,
  translateServiceError,
  translateServiceErrorForAdmin,
} from './service-errors.ts'

const unknown = 'Failed to complete the request'
const support =
  'Something went wrong. For more information please contact our support at support@kelvo.example'

test.each([
  [
    20002,
    'Please correct the errors in the form to proceed',
    'Please correct the errors in the form to proceed',
  ],
  [20000, support, 'Something went wrong. Please contact Administrator.'],
  [10130, 'Sorry, we are unable to process this request', 'Age does not meet the age restriction'],
  [38171, 'Sorry, you already own this item', unknown],
  ['20000', unknown, unknown],
  [1, unknown, unknown],
  [null, unknown, unknown],
])('the code %j is shown as %j, and to administrators as %j', (code, forMember, forAdministrator) => {
  expect([translateServiceError(code), translateServiceErrorForAdmin(code)]).toEqual([
    forMember,
    forAdministrator,
  ])
  expect(ServiceErrorTranslator({ errorCode: code })).toBe(forMember === unknown ? undefined : forMember)
})
