import type { Unsubscribe } from '../../../shared/core/events.ts'

const ID = 'hidden-input'

/** Test automation has no browser to click in: it reads the address of the sign-in page here, and answers here. */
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
