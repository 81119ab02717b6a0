/*
 * Checks the timing and closing of notifications, banners, the what's-new link and alerts. Fake
 * timers are installed before each test and removed after it, so the components' timers fire only
 * through advance and the limits can be checked to the millisecond.
 */
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { MultipleBanner, SingleBanner } from '../../corelib/messages/banner-boxes.tsx'
import { IncidentBanner, MaintenanceBanner, PostReleaseBanner } from '../../corelib/messages/banners.tsx'
import { Notification, NotificationType } from '../../corelib/messages/notification.tsx'
import { WhatsNewRedirectButton } from '../../corelib/dialogs/whats-new-redirect-button.tsx'
import { act, click, find, findAll, hover, looksOf, render } from '../../testing.tsx'
import { Alert, AlertV2 } from './alert.tsx'

// void drops the return value, as Vitest takes a function returned from beforeEach for a cleanup
// step.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * act makes React apply the updates that the timers cause before the next check reads the page.
 */
const advance = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
const closeIcon = () => find('button[title=Close]')

test('a notification disappears by itself, after ten seconds by default', () => {
  const { container } = render(
    <>
      <Notification type={NotificationType.success} message="usual" />
      <Notification type={NotificationType.success} message=" zero" timeOut={0} />
      <Notification type={NotificationType.success} message=" short" timeOut={3000} />
      <Notification
        type={NotificationType.error}
        message=" lasting"
        autoDismiss={false}
        showCloseIcon={false}
      />
    </>,
  )
  // Only the short bar is gone at 3000 ms. The one with a timeOut of 0 is still there, so zero
  // means the default and not at once.
  advance(3000)
  expect(container.textContent).toBe('usual zero lasting')
  // 3000 + 6999 = 9999 ms, one short of the default; the next millisecond removes both bars that
  // use it.
  advance(6999)
  expect(container.textContent).toBe('usual zero lasting')
  advance(1)
  expect(container.textContent).toBe(' lasting')
  expect(findAll('button')).toEqual([])
})

test('the owner is notified once, with the callback and timeout of the first render', () => {
  const [first, later] = [vi.fn(), vi.fn()]
  const bar = (onDismiss: () => void, timeOut: number) => (
    <Notification type={NotificationType.warning} message="" onDismiss={onDismiss} timeOut={timeOut} />
  )
  const { rerender, unmount } = render(bar(first, 5000))
  // Changes both callback and timeout while the timer runs. The checks below expect nothing at
  // 4999 ms and a call to first at 5000, so the new values do not restart it.
  rerender(bar(later, 1000))
  advance(4999)
  expect(first).not.toHaveBeenCalled()
  advance(1)
  expect(first).toHaveBeenCalledOnce()
  // The bar is still in the page after its timeout, as its owner has not removed it. The close
  // button calls the latest callback, unlike the timer.
  click(closeIcon())
  expect(later).toHaveBeenCalledOnce()
  unmount()

  const closed = vi.fn()
  const other = render(bar(closed, 5000))
  click(closeIcon())
  // Runs past the timeout after a click; a timer left running would make a second call here.
  advance(5000)
  expect(closed).toHaveBeenCalledOnce()
  other.unmount()

  const removed = vi.fn()
  render(bar(removed, 5000)).unmount()
  advance(5000)
  // Unmounting has to stop the timer too, or a bar that is gone would still report to its owner.
  expect(removed).not.toHaveBeenCalled()
})

// Below 60 the minutes are shown as they are. From 60 on only whole hours count, rounded down, so
// 90 gives 1.
test.each([
  [0, '0 minute(s)'],
  [59, '59 minute(s)'],
  [60, '1 hour(s)'],
  [90, '1 hour(s)'],
])('%i minutes of maintenance are shown as "%s"', (minutes, text) => {
  const { container } = render(<MaintenanceBanner date="14 Jan" minutes={minutes} />)
  expect(container.textContent).toContain(
    `maintenance on 14 Jan, with an expected downtime of up to ${text}.`,
  )
})

test('a banner has a button only when it has a link', () => {
  const onClickLink = vi.fn()
  const { rerender } = render(<PostReleaseBanner date="<1>today</1>" />)
  // The tag-like date must appear as typed and not be read as markup of the translated sentence.
  expect(find('.banner').textContent).toBe('New update for Kelvo is released on <1>today</1>.')
  expect(findAll('button')).toEqual([])
  rerender(<IncidentBanner onClickLink={onClickLink} />)
  click(find('button', 'Check status'))
  // No argument is allowed, so the click event must not reach the owner's callback.
  expect(onClickLink).toHaveBeenCalledExactlyOnceWith()
})

test('the host gets a ref to the banner while it is mounted', () => {
  const setCustomRef = vi.fn()
  const { unmount } = render(
    <SingleBanner bannerType="incident" onRemoveBanner={() => {}} setCustomRef={setCustomRef} />,
  )
  expect(setCustomRef).toHaveBeenLastCalledWith(find('.bannerBox.incident'))
  unmount()
  expect(setCustomRef).toHaveBeenLastCalledWith(null)
})

test('several banners take turns and are closed together', () => {
  const onRemoveBanner = vi.fn()
  render(
    <MultipleBanner onRemoveBanner={onRemoveBanner}>
      {['one', 'two', 'three'].map((text) => (
        <p key={text}>{text}</p>
      ))}
    </MultipleBanner>,
  )
  const shown = () => findAll('p').map(({ textContent }) => textContent)
  // The comma expression moves the time first and then reads the page, so each entry is the state
  // after ten more seconds.
  const afterTen = () => (advance(10_000), shown())
  // The fourth reading shows the turn from the last banner back to the first. Previous then wraps
  // the other way, from one to three.
  expect([shown(), afterTen(), afterTen(), afterTen()]).toEqual([['one'], ['two'], ['three'], ['one']])
  click(find('button[title=Previous]'))
  expect(shown()).toEqual(['three'])
  click(find('button[title="2 of 3"]'))
  expect(shown()).toEqual(['two'])
  click(closeIcon())
  expect(onRemoveBanner).toHaveBeenCalledOnce()
})

test("the what's-new link has a tooltip when its text is hidden", () => {
  const { container, rerender } = render(<WhatsNewRedirectButton />)
  hover(find('[data-for=whatsNewTooltip]'))
  // The same 400 ms bring up the tooltip further down, so its absence here is not just a delay.
  advance(400)
  expect(container.textContent).toBe("What's New")
  expect(findAll('[role=tooltip]')).toEqual([])
  rerender(<WhatsNewRedirectButton isShowText={false} />)
  expect(container.textContent).toBe('')
  // Moves the pointer off the link, so that the next hover enters it anew.
  hover(document.body)
  hover(find('[data-for=whatsNewTooltip]'))
  advance(400)
  expect(find('[role=tooltip]').textContent).toBe("What's New")
})

test('an alert is closed only by its owner, and is blue by default', () => {
  const onClose = vi.fn()
  const shown = (node: ReactNode) => render(node).container
  expect(shown(<Alert>text</Alert>).querySelector('button')).toBeNull()
  click(shown(<Alert onClose={onClose}>text</Alert>).querySelector('button')!)
  expect(onClose).toHaveBeenCalledOnce()
  // The look is on the alert's outermost element, which is the container's first child.
  expect(looksOf(shown(<AlertV2 message="" />).firstElementChild!)).toContain('blue')
  expect(looksOf(shown(<AlertV2 message="" type="error" />).firstElementChild!)).toContain('red')
})
