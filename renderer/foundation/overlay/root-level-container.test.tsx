import { StrictMode } from 'react'
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'

import { render } from '../testing/render.tsx'
import { generateRootLevelContainer } from './root-level-container.tsx'

const Outer = generateRootLevelContainer({ IDENTIFIER: 'OUTER', className: 'outer-look' })
const Middle = generateRootLevelContainer({ IDENTIFIER: 'MIDDLE', className: 'middle-look' })
const Inner = generateRootLevelContainer({ IDENTIFIER: 'INNER', className: 'inner-look' })

const kindsInBody = () =>
  [...document.body.children].map(({ classList }) => classList[0]).filter((name) => name !== undefined)

const Drawn = ({ kind, text }: { kind: typeof Outer; text: string }) => kind.renderOnTopOf(<p>{text}</p>)

function Nested({ children }: { children?: ReactNode }) {
  return (
    <Outer.ProvideFromNewElement>
      <Middle.ProvideFromNewElement>
        <Inner.ProvideFromNewElement>{children}</Inner.ProvideFromNewElement>
      </Middle.ProvideFromNewElement>
    </Outer.ProvideFromNewElement>
  )
}

test.each([
  ['once', <Nested key="once" />],
  [
    'twice, as in development',
    <StrictMode key="twice">
      <Nested />
    </StrictMode>,
  ],
])('containers are in the body in the order of their providers when effects run %s', (_, page) => {
  const { rerender, unmount } = render(page)
  expect(kindsInBody()).toEqual(['OUTER', 'MIDDLE', 'INNER'])
  expect([...(document.querySelector('.OUTER')?.classList ?? [])].slice(0, 2)).toEqual([
    'OUTER',
    'outer-look',
  ])
  rerender(page)
  expect(kindsInBody()).toHaveLength(3)
  unmount()
  expect(kindsInBody()).toEqual([])
})

test('an overlay is rendered into the container of its own kind, or into the body without one', () => {
  render(
    <Outer.ProvideFromNewElement>
      <Middle.ProvideFromNewElement>
        <Drawn kind={Outer} text="outer" />
        <Drawn kind={Inner} text="nowhere" />
      </Middle.ProvideFromNewElement>
    </Outer.ProvideFromNewElement>,
  )
  expect(document.querySelector('.OUTER')?.textContent).toBe('outer')
  expect(document.querySelector('.MIDDLE')?.textContent).toBe('')
  expect(document.querySelector('body > p')?.textContent).toBe('nowhere')
})
