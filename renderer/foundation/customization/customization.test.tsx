import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

import {
  DEFAULT_NIMBREL_TERM,
  UICustomizationContext,
  UICustomizationHelper,
  useUICustomization,
} from './customization.tsx'

const {
  getGameBrandingHelper,
  getNimbrelTerm,
  getProductLabel,
  renderProductIcon,
  renderProductIconInNavigationBar,
} = UICustomizationHelper

function Brand() {
  const customization = useUICustomization()
  const terms = { ...DEFAULT_NIMBREL_TERM, ...getNimbrelTerm(customization) }
  const [Version, Total] = [terms['term.version'], terms['label.versionListPage.totalVersionLabel']]
  return (
    <p>
      {getProductLabel(customization)}, <Version />, <Total />
    </p>
  )
}

test('without customization, the hub shows its own name and terms', () => {
  expect(renderToStaticMarkup(<Brand />)).toBe('<p>Kelvo Hub, Version, Total versions</p>')
})

test('another brand replaces only what it names', () => {
  const customization = { overrideProductLabel: '', termLabelOverride: { 'term.version': () => 'Release' } }
  const page = (
    <UICustomizationContext value={customization}>
      <Brand />
    </UICustomizationContext>
  )
  expect(renderToStaticMarkup(page)).toBe('<p>Kelvo Hub, Release, Total versions</p>')
  expect(getProductLabel({ overrideProductLabel: 'Studio Box' })).toBe('Studio Box')
})

test('getNimbrelTerm returns a copy', () => {
  const customization = { termLabelOverride: {} }
  Object.assign(getNimbrelTerm(customization), { 'term.version': () => 'Release' })
  expect(customization.termLabelOverride).toEqual({})
})

test('icons take the class name they are given', () => {
  expect(renderToStaticMarkup(renderProductIcon({}, { className: 'prompt' }))).toContain('prompt')
  expect(renderToStaticMarkup(renderProductIconInNavigationBar({}, { className: 'bar' }))).toMatch(
    /nimbrelIcon.*bar/,
  )
  const Icon = ({ className }: { className?: string }) => <i className={className}>B</i>
  expect(renderToStaticMarkup(renderProductIcon({ overrideProductIcon: Icon }))).toBe('<i>B</i>')
})

test('games without a brand share one default', () => {
  const { getBrandingConfig } = getGameBrandingHelper({})
  expect(getBrandingConfig('a')).toBe(getBrandingConfig('b'))
  expect(getBrandingConfig('a').brandImage).not.toBe('')
})
