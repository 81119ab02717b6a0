import { expect, test } from 'vitest'

import type { SolstenProfile } from '../../../shared/api/solsten/records.ts'
import { hasPersona, listPersonas } from './personas.ts'

const profileOf = (name: string | null) => ({ persona: name && { name } }) as Pick<SolstenProfile, 'persona'>

const [explorer, builder, nobody] = [profileOf('Explorer'), profileOf('Quiet Builder'), profileOf(null)]

test('each persona is offered once, and so is "undefined" for players without one', () => {
  expect(listPersonas([explorer, nobody, explorer, builder, nobody])).toEqual([
    'Explorer',
    'undefined',
    'Quiet Builder',
  ])
  expect(listPersonas([])).toEqual(['undefined'])
})

test.each([
  ['', [explorer, builder, nobody, null]],
  ['explor', [explorer]],
  ['UNDEFINED', [nobody, null]],
  ['nobody has it', []],
])('the persona filter %j finds the right players', (persona, expected) => {
  expect([explorer, builder, nobody, null].filter((profile) => hasPersona(profile, persona))).toEqual(
    expected,
  )
})
