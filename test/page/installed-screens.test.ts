/** Everything that members can do with installed builds, with only the keyboard. */
import { packageFiles } from '../../studio/sample/package-files.ts'
import { memberNamed } from '../../studio/world/world.ts'
import type { HubWithDevkits } from '../harness/sample-hub.ts'
import { tellOfDeploys } from '../harness/tell-news.ts'
import { canGo } from '../harness/use-screen.ts'
import { button, topDialog } from '../journeys/sample-desk.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { installedScreens } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

/** One build each, with the buttons that download it, and the button that its card shows afterwards. */
const channels = [
  {
    name: 'Bench',
    build: { platform: 'windows', playable: true },
    presses: ['Download', 'Download anyway'],
    offer: 'Play',
  },
  {
    name: 'Devkits',
    build: { platform: 'ps5', files: { 'Comet.pkg': 100_000 } },
    presses: ['Download'],
    offer: 'Deploy',
  },
  {
    name: 'Xboxes',
    build: { platform: 'xsx', files: packageFiles('Comet.xvc', 100_000, '1.0.0') },
    presses: ['Download'],
    offer: 'Select Default Devkit',
  },
  {
    name: 'Old consoles',
    build: { platform: 'ps4', files: { 'Comet.pkg': 100_000 } },
    presses: ['Download'],
    offer: 'Deploy',
  },
  {
    name: 'Switches',
    build: { platform: 'nintendo-switch', files: { 'Comet.nsp': 100_000 } },
    presses: ['Download'],
    offer: 'Deploy',
  },
  {
    name: 'Phones',
    build: { platform: 'android', files: { 'Comet.apk': 100_000 } },
    presses: ['Download'],
    offer: 'Deploy',
  },
]

async function installBuilds({ studio, room, running, page, open }: HubWithDevkits): Promise<void> {
  tellOfDeploys(running.hub, studio.world)
  await placeDiffer(room.hub.libsDir)
  const ada = memberNamed(studio.world, 'Ada Brandt')
  const comet = studio.world.game('Comet')
  for (const { name, build, presses, offer } of channels) {
    const channel = comet.channel(name).subscribe(ada)
    channel.track(name, comet.build({ ...build, name }))
    await open(`/games/${comet.id}/channels/distribution/${channel.id}`)
    for (const press of presses) await button(page, press).click()
    await page.getByText('Build size').waitFor()
    await button(topDialog(page), 'Download').click()
    await button(page, offer).waitFor()
  }
}

/** Adds an account of the linked game platform. */
async function addTestAccount({ page, open }: HubWithDevkits): Promise<void> {
  await open('/games/{Comet}/channels/distribution/{Bench}')
  await button(page, 'More ways to play').click()
  await page.getByRole('menuitem', { name: 'Tarvex account' }).click()
  await page.getByRole('radio', { name: 'Use PWX account', exact: true }).click()
  await button(topDialog(page), '+ Add New').click()
  await page.getByLabel('Email').fill('tester@vantor.example')
  await page.getByLabel('Password').fill('test')
  await button(topDialog(page), 'Validate').click()
  await button(topDialog(page), 'Save').click()
  await button(page, 'Edit').waitFor()
  // The account would be lost on a reload, because secrets cannot be stored safely here.
  await page.evaluate(canGo)
}

describeByKeyboard({ 'Ada Brandt': installedScreens }, async (desk) => {
  await installBuilds(desk)
  await addTestAccount(desk)
})
