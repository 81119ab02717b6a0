/*
 * Checks how failures reach the member: the texts both kits derive from an error, the explanations
 * for bad test-result files, the error boundary and the redirect for disabled features. Components
 * are rendered for real and judged by their text and roles, so a change of wording fails here.
 */
import { isValidElement } from 'react'
import type { ReactNode } from 'react'
import { MemoryRouter, useLocation } from 'react-router'
import { expect, test, vi } from 'vitest'

import {
  EmptyBodyTestResultError,
  ParseFooterTestResultError,
  ParseHeaderTestResultError,
  TestResultEmptyError,
} from '../../../../shared/api/test-results/errors.ts'
import {
  FetchErrorDecode,
  FetchErrorNetwork,
  FetchErrorWithResponse,
} from '../../../../shared/request/failures.ts'
import { installPageShell } from '../../../foundation/testing/page-shell.ts'
import { CommonError as CoreError, getIAMErrorTranslation } from '../../corelib/messages/common-error.tsx'
import {
  getParseErrorMessageTooltip,
  getParseFileErrorMessage,
} from '../../corelib/messages/parse-file-error.tsx'
import { click, find, findAll, hover, render } from '../../testing.tsx'
import { CommonError } from './common-error.tsx'
import { ErrorBoundary } from './error-boundary.tsx'
import { ErrorContent } from './error-content.tsx'
import { FeatureFlagWrapper } from '../feature-flag-wrapper.tsx'

/**
 * A failure that carries a reply. The code decides which texts are expected, and detail holds a
 * string that the sign-in test fills with JSON.
 */
const refusal = (code: number, detail?: string) => FetchErrorWithResponse.make({ code, url: '/x', detail })
const unknown = ['Unknown Error', 'Something went wrong. Please contact administrator.'] as const

// 599 and 600 mark the upper edge of the server errors. The 404 row expects the label's tags as
// literal text: the app kit puts the label in front unchanged and strips tags only from the
// translated sentence.
test.each<[error: unknown, title: string, message: string | RegExp]>([
  [FetchErrorNetwork.make({}), 'Network error', 'No internet connection. Check your network and try again.'],
  [refusal(400), 'Invalid request', 'Invalid request'],
  [refusal(401), ...unknown],
  [refusal(403), 'Access Denied', 'Oops... Forbidden access'],
  [refusal(404), 'Not found', '<b>Log</b> data not found'],
  [refusal(502), 'Server error', /^There is some technical issues/],
  [refusal(599), 'Server error', /^There is some technical issues/],
  [refusal(600), ...unknown],
  [new Error('boom'), ...unknown],
  [null, ...unknown],
])('both kits show a title and message for failure %#', (error, title, message) => {
  render([
    <CoreError key="core" error={error} label="<b>Log</b>" />,
    <CommonError key="app" error={error} label="<b>Log</b>" />,
  ])
  const panels = findAll('[role=alert]')
  // Without this check, the loop would pass when no panel is found at all.
  expect(panels).toHaveLength(2)
  for (const panel of panels) {
    // The title is looked up in the panel's first div and the message in its first p, so the tags
    // matter here as well as the texts.
    expect(panel.querySelector('div')?.textContent).toBe(title)
    expect(panel.querySelector('p')?.textContent).toEqual(
      typeof message === 'string' ? message : expect.stringMatching(message),
    )
  }
})

test('a reply that cannot be decoded has a message only in the core kit', () => {
  const error = FetchErrorDecode.make({})
  render([<CoreError key="core" error={error} />, <CommonError key="app" error={error} />])
  // The core kit's message reads the same as its title, hence the doubled text. The app kit's
  // message is empty, which leaves the title alone.
  expect(findAll('[role=alert]').map(({ textContent }) => textContent)).toEqual([
    'Failed to decode responseFailed to decode response',
    'Failed to decode response',
  ])
  const { container } = render(<CommonError onlyMessage error={error} />)
  expect(container.textContent).toBe('Failed to decode response')
})

test('the one-line form has neither icon nor title', () => {
  const { container } = render(
    <CommonError error={refusal(403)} onlyMessage handler={<a href="#r">Retry</a>} />,
  )
  expect(container.textContent).toBe('Oops... Forbidden accessRetry')
  expect(findAll('[role=img]')).toEqual([])
})

test("sign-in failures have a text for the backend's error code", () => {
  // Both failures have status 400; only the errorCode inside the JSON detail tells them apart.
  const known = refusal(400, JSON.stringify({ errorCode: 10130, errorMessage: '' }))
  const other = refusal(400, JSON.stringify({ errorCode: 1, errorMessage: '' }))
  expect(getIAMErrorTranslation(known)).toBeTruthy()
  expect(getIAMErrorTranslation(known)).not.toBe(getIAMErrorTranslation(other))
  expect(getIAMErrorTranslation(other)).toBe('Failed to complete the request')
  // With no detail there is no code to look up, so the result is undefined and not the general
  // text that an unlisted code gets.
  expect(getIAMErrorTranslation(refusal(400))).toBeUndefined()
})

/**
 * Gives the markup and not just the text, so the line break in the subtitle is checked too.
 */
const textOf = (node: ReactNode) => render(node).container.innerHTML

test('an invalid test-result file gets an error message', () => {
  const [title, subtitle] = getParseFileErrorMessage(EmptyBodyTestResultError.make(''))!
  expect(title).toBe('Invalid Body Content')
  expect(textOf(subtitle)).toBe(
    'There is no body content inside uploaded json<br>file. Please re-upload another .json file.',
  )
  // Some failures have no text here and give undefined, which is why the call above needs its
  // non-null assertion.
  expect(getParseFileErrorMessage(ParseFooterTestResultError.make(''))).toBeUndefined()
})

test('a warning icon explains what is wrong with a file', () => {
  expect(getParseErrorMessageTooltip(null)).toBeNull()
  // Destructuring takes make off its object, so it has to work without a receiver.
  const flags = [ParseHeaderTestResultError, TestResultEmptyError].map(({ make }) =>
    getParseErrorMessageTooltip(make('')),
  )
  expect(flags.every(isValidElement)).toBe(true)
  render(flags.map((flag, index) => <div key={index}>{flag}</div>))
  // Each bubble is read right after its own flag is hovered, so the texts come in the order of the
  // flags.
  const bubbles = findAll('[aria-label=Warning]').map((flag) => {
    hover(flag)
    return find('[role=tooltip]').textContent
  })
  expect(bubbles).toEqual([
    'Unmatched File',
    'There is no header inside uploaded json file. Please re-upload another json file',
  ])
})

test('an error content shows its button and message only when they are given', () => {
  const { container } = render(<ErrorContent errorTitle="Gone" />)
  expect(container.querySelector('button, p')).toBeNull()
})

/**
 * Throws while rendering, because a boundary does not catch errors from event handlers. Its name
 * must show up in the component stack checked below.
 */
const Broken = (): ReactNode => {
  throw new Error('cannot draw')
}

test('an error boundary logs the error and lets the member reload the page', () => {
  // React also reports a caught error on the console; the mock keeps that out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const invoke = vi.fn(() => Promise.resolve(null))
  const sent = installPageShell({ invoke })
  const onError = vi.fn()
  // Both renders put the boundary in the same place in the tree, so React keeps its state between
  // them.
  const page = (isLoading: boolean, child: ReactNode) => (
    <ErrorBoundary version="1.2.3" isLoading={isLoading} onError={onError}>
      {child}
    </ErrorBoundary>
  )
  const { container, rerender } = render(page(true, <Broken />))
  expect(container.textContent).toBe('Kelvo Hub v.1.2.3')
  expect(find('[aria-label=Loading]')).toBeTruthy()
  expect(onError).toHaveBeenCalledExactlyOnceWith({
    error: expect.objectContaining({ message: 'cannot draw' }),
    info: expect.objectContaining({ componentStack: expect.stringContaining('Broken') }),
  })
  // The sent records are searched as one JSON string, so the check does not depend on their exact
  // shape.
  expect(JSON.stringify(sent)).toMatch(/ErrorBoundary.*cannot draw/)

  // The new child does not throw, yet the failure panel is expected: hasError stays true, and the
  // change of isLoading only swaps the spinner for the panel.
  rerender(page(false, 'All is well again'))
  expect(container.textContent).toContain('Unknown ErrorSomething went wrong.')
  click(find('button', 'Refresh'))
  expect(invoke).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('/relaunch'), null)
  vi.restoreAllMocks()
})

test('a disabled feature redirects, and nothing is shown before the flags have loaded', () => {
  const Place = () => <output>{useLocation().pathname}</output>
  // The key changes with the props, so each case mounts a new router that starts at /hitches.
  // Without it, the path reached by one redirect would carry over to the next case.
  const page = (props: object) => (
    <MemoryRouter key={JSON.stringify(props)} initialEntries={['/hitches']}>
      <Place />
      <FeatureFlagWrapper {...props}>feature</FeatureFlagWrapper>
    </MemoryRouter>
  )
  // Loading wins over isEnabled: the flag is on, but only the path is shown.
  const { container, rerender } = render(page({ isLoadingFeatureFlag: true, isEnabled: true }))
  expect(container.textContent).toBe('/hitches')
  rerender(page({ isEnabled: true }))
  expect(container.textContent).toBe('/hitchesfeature')
  // Without isEnabled the feature counts as disabled, and without redirectTo the member lands on
  // the 404 page.
  rerender(page({}))
  expect(container.textContent).toBe('/error/404')
  rerender(page({ redirectTo: '/' }))
  expect(container.textContent).toBe('/')
})
