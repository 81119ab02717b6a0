/*
 * Puts the foundations, controls, messages and records of the kit on a single page, in reading
 * order. It holds no state: each part is a component that brings its own sample data, and several
 * are borrowed from other gallery pages, so a change to those pages shows here too.
 */
import { MemoryRouter } from 'react-router'

import { NimbrelIcon } from '../icons/app/app-icons.ts'
import { ChoiceTileExamples, Disk, Properties, StateBands } from '../widgets/screen/screen.gallery.tsx'
import { ButtonForms, ButtonStates } from '../widgets/corelib/button.gallery.tsx'
import { ChoiceExamples, Fields, Menus } from './kit/controls.tsx'
import { Colours, Icons } from './kit/foundations.tsx'
import { Dialogs, Messages } from './kit/messages.tsx'
import { BadgesAndTags, Tables, Waiting, WaysAround } from './kit/records.tsx'
import { Section } from './sheet.tsx'
import TypePage from './type.gallery.tsx'

/** Both kits on one page, to check that they look alike. The states of each widget are on its own page. */
export default function KitPage() {
  // The router keeps its location in memory, so navigation inside the examples leaves the
  // gallery's own `?page=` address alone. Parts that read the location find `sortBy=events:desc`
  // in the query from the first render.
  return (
    <MemoryRouter initialEntries={['/?sortBy=events:desc']}>
      <header className="kitHead">
        <NimbrelIcon size={40} />
        <h1>Kelvo Hub, the kit</h1>
        <p>
          What is on your machine is solid, what is not is hollow, and a build on its way fills up. White is
          the next thing to press. Blue says where you are and what is moving.
        </p>
      </header>
      <Colours />
      <TypePage />
      <Icons />
      <Section
        title="Buttons"
        note="One white button in an area. On a hollow card it is hollow until reached for."
      >
        <ButtonStates />
        <ButtonForms />
      </Section>
      <ChoiceExamples />
      <Fields />
      <Menus />
      <WaysAround />
      <BadgesAndTags />
      <Waiting />
      <Tables />
      <Section title="Across a page" note="Each is one part of screen.ts.">
        <StateBands />
        <ChoiceTileExamples />
        <Properties />
        <Disk />
      </Section>
      <Messages />
      <Dialogs />
    </MemoryRouter>
  )
}
