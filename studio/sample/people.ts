/** The members of the sample studio. Tests and tools use the first six by name. */
import { introduce } from '../services/sign-in-page.ts'
import type { Role } from '../world/roles.ts'
import type { Group, Member } from '../world/rows.ts'
import type { World } from '../world/world.ts'

export interface Team {
  ada: Member
  jonas: Member
  mina: Member
  luis: Member
  playtesters: Group
}

/** A small team with one member of each role. */
export function fillTeam(world: World): Team {
  const ada = world.member('Ada Brandt', 'admin')
  const jonas = world.member('Jonas Weller', 'developer')
  const mina = world.member('Mina Okafor', 'qa')
  const luis = world.member('Luis Ferreira', 'user')
  const petra = world.member('Petra Novak', 'guest')
  introduce(world, ada, 'Sees and may do everything; also works for Lantern Works')
  introduce(world, jonas, 'Uploads builds and keeps the channels')
  introduce(world, mina, 'Follows the nightly builds and their crashes')
  introduce(world, luis, 'Plays what is shared with him')
  introduce(world, petra, 'Only looks')
  world.group('Quality assurance', [mina, jonas])
  return { ada, jonas, mina, luis, playtesters: world.group('Playtesters', [luis, mina]) }
}

const crowd: Partial<Record<Role, string>> = {
  admin: 'Henrike Voss',
  developer:
    'Tomasz Wilk, Ines Carvalho, Ravi Menon, Freya Dahl, Oskar Lindqvist, Chloe Marchand, Emeka Obi, Yuki Tanabe',
  qa: 'Bruna Teixeira, Callum Reid, Noor Haddad, Stefan Kral, Amira Benali, Piotr Zielinski',
  user: `Aino Korhonen, Dario Conti, Elif Aydin, Finn Gallagher, Greta Holm, Hugo Laurent, Isla Munro, Jakub Hora,
    Katya Orlova, Leo Santoro, Maren Vik, Nils Ekberg, Olga Petrova, Pablo Rivas, Ronja Berg, Samir Nasser,
    Thea Winther, Viktor Nagy, Wanda Kruk, Zoe Papadakis`,
  guest: 'Marta Sousa, Daan Visser',
}

/** All other members, so that lists of people have a second page. */
export function fillCrowd(world: World): Member[] {
  const members = Object.entries(crowd).flatMap(([role, names]) =>
    names.split(',').map((name) => world.member(name.trim(), role as Role)),
  )
  const named = (...names: string[]) => members.filter(({ displayName }) => names.includes(displayName))
  world.group(
    'Art department',
    named('Chloe Marchand', 'Greta Holm', 'Ronja Berg', 'Dario Conti', 'Yuki Tanabe'),
  )
  world.group('Console partners', named('Daan Visser', 'Marta Sousa', 'Stefan Kral'))
  world.group('Translators', named('Katya Orlova', 'Pablo Rivas', 'Elif Aydin', 'Hugo Laurent'))
  // She still has the password from the invitation, and must first choose a new one.
  const sofia = world.member('Sofia Lund', 'qa', { defaultPassword: true })
  introduce(world, sofia, 'Signs in for the first time and needs a new password')
  return members
}
