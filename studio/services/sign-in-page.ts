/** The page on which a developer chooses the member to sign in as. */
import { roleIds } from '../world/roles.ts'
import type { Member } from '../world/rows.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

const notesOf = perWorld(() => new Map<string, string>())

/**
 * Adds a note to the member on the page, about what can be seen with this account. Members with a note are listed
 * first.
 */
export function introduce(world: World, member: Member, note: string): void {
  notesOf(world).set(member.userId, note)
}

/**
 * The link keeps the parameters of the hub's request. Scripts can also write it themselves:
 * `/login/as/ada.brandt@…?…`.
 */
const linkTo = ({ emailAddress }: Member, request: URLSearchParams) =>
  `/login/as/${encodeURIComponent(emailAddress)}?${request.toString()}`

export function signInPage(world: World, request: URLSearchParams): string {
  const notes = notesOf(world)
  const row = (member: Member) => `<li>
      <a href="${escapeHtml(linkTo(member, request))}">${escapeHtml(member.displayName)}</a>
      <span class="role">${roleOf(member)}</span>
      <span class="note">${escapeHtml(notes.get(member.userId) ?? '')}</span>
    </li>`
  const listOf = (members: readonly Member[]) => `<ul>${members.map(row).join('')}</ul>`

  const studios = world.organizations.map(({ name, namespace }) => {
    const members = world.members.filter((member) => member.namespace === namespace && member.enabled)
    const known = members.filter(({ userId }) => notes.has(userId))
    const others = members.filter((member) => !known.includes(member))
    if (members.length === 0) return ''
    const isLong = known.length > 0 && others.length > 0
    return `<section>
    <h2>${escapeHtml(name)}</h2>
    ${listOf(isLong ? known : members)}
    ${isLong ? `<details><summary>${others.length} more</summary>${listOf(others)}</details>` : ''}
  </section>`
  })
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Sample studio</title>
<style>${style}</style>
<main>
  <h1>Who is signing in?</h1>
  <p>${request.has('code_challenge') ? 'One click leads back to the hub.' : 'Press “Log in” in the hub: only its own request can be answered here.'}</p>
  ${studios.join('')}
</main>
</html>
`
}

const roleOf = ({ roles }: Member): string =>
  Object.entries(roleIds).find(([, id]) => roles.includes(id))?.[0] ?? ''

const escapeHtml = (text: string) =>
  text.replaceAll(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`)

const style = `
  body { margin: 0; background: #16191d; color: #e6e7e9; font: 15px/1.5 "IBM Plex Sans", system-ui, sans-serif }
  main { max-width: 52rem; margin: 8vh auto; padding: 0 1.5rem }
  h1 { margin: 0; font-size: 1.75rem; font-weight: 500 }
  h2 { margin: 2rem 0 .5rem; font-size: .8rem; font-weight: 600; letter-spacing: .04em; text-transform: uppercase; color: #a5a9b0 }
  p { margin: .25rem 0 0; color: #a5a9b0 }
  ul { margin: 0; padding: 0; list-style: none }
  li { position: relative; display: grid; grid-template-columns: 11rem 6rem 1fr; gap: 0 1rem; align-items: baseline;
       margin-bottom: 4px; padding: .55rem 1rem; border-radius: 4px; background: #252932 }
  li:hover { background: #323742 }
  a { color: inherit; font-weight: 600; text-decoration: none }
  a::after { content: ""; position: absolute; inset: 0; border-radius: 4px }
  a:focus-visible { outline: none }
  a:focus-visible::after { outline: 2px solid #7aa7ea }
  .role { color: #7aa7ea }
  .note { color: #a5a9b0 }
  summary { margin: .5rem 0; padding: .25rem 1rem; color: #a5a9b0; cursor: pointer }
  @media (max-width: 34rem) { li { grid-template-columns: 1fr auto } .note { grid-column: 1 / -1 } .note:empty { display: none } }
`
