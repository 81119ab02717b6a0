import { expect, test } from 'vitest'

import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { AppVarsContext } from '../bridge/app-vars.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { act, render } from '../testing/render.tsx'
import { InspectElement } from './inspect-element.tsx'

const findMenu = () => document.querySelector<HTMLElement>('.inspectElement')

function rightClick(isDeveloping: boolean) {
  const asked: unknown[] = []
  installPageShell({ invoke: (_name, point) => Promise.resolve(void asked.push(point)) })
  render(
    <AppVarsContext value={{ vars: { DIRECTIVE_DEVELOPMENT_MODE: isDeveloping } } as AppVars}>
      <InspectElement />
    </AppVarsContext>,
  )
  const click = new MouseEvent('contextmenu', { clientX: 30, clientY: 40, bubbles: true, cancelable: true })
  act(() => void document.body.dispatchEvent(click))
  return asked
}

test('developers inspect what they click', () => {
  const asked = rightClick(true)
  act(() => findMenu()?.click())
  expect([asked, findMenu()]).toEqual([[{ x: 30, y: 40 }], null])
})

test('members are offered nothing', () => {
  rightClick(false)
  expect(findMenu()).toBeNull()
})
