import type { Unsubscribe } from '../../../shared/core/events.ts'

const ID = 'hidden-input'

/**
 * A hidden field for automated tests, which can't click in a browser. They read the address of the sign-in page from
 * it, and write the resulting link into it.
 */
export function addAutomationInput(onLink: (link: string) => void): Unsubscribe {
  const input = document.createElement('input')
  Object.assign(input, { type: 'hidden', id: ID, name: 'opened-login-url' })
  input.addEventListener('change', () => onLink(input.value))
  document.body.append(input)
  return () => input.remove()
}

export function showToAutomation(loginUrl: string): void {
  const input = document.getElementById(ID)
  if (input instanceof HTMLInputElement) input.value = loginUrl
}
