/*
 * Holds the drawings of persons and groups, put together from shared heads and shoulders. The
 * single user is centred, while several others start from a person moved to the left, which leaves
 * space for a second person or a sign.
 */
import { box, circle } from '../paths.ts'
import type { Drawing } from '../picture.tsx'

const head = circle(12, 7.5, 3.75)
/**
 * Centred at x = 9 and ending at 12.75, so the plus of `addUser` from 15.75 on doesn't touch it.
 */
const leftHead = circle(9, 8.25, 3.75)
/**
 * An open curve from 2.75 to 15.25, centred under the head at x = 9. `editUser` repeats only its
 * left half, to leave space for the pencil, so a change here must be made there too.
 */
const leftShoulders = 'M2.75 19.5c0-3.5 2.6-4.9 6.25-4.9s6.25 1.4 6.25 4.9'

export const people = {
  user: head + 'M4.5 20.25c0-3.75 3-5.25 7.5-5.25s7.5 1.5 7.5 5.25',
  userRing: circle(12, 12, 8.25) + circle(12, 9.75, 2.6) + 'M6.6 18.1c.8-2.2 2.7-3.1 5.4-3.1s4.6.9 5.4 3.1',
  users: leftHead + leftShoulders + 'M15.75 4.7a3.75 3.75 0 0 1 0 7.1M18.2 14.9c2 .7 3.05 2.2 3.05 4.6',
  team:
    circle(12, 8.25, 3) +
    'M6.75 18.75c0-3 2-4.5 5.25-4.5s5.25 1.5 5.25 4.5M6.4 11.6a2.4 2.4 0 0 1 .35-4.75M2.75 17.25c0-1.9.8-3 2.4-3.5M17.6 11.6a2.4 2.4 0 0 0-.35-4.75M21.25 17.25c0-1.9-.8-3-2.4-3.5',
  addUser: leftHead + leftShoulders + 'M18.75 7.5v6M15.75 10.5h6',
  editUser: leftHead + 'M2.75 19.5c0-3.5 2.6-4.9 6.25-4.9M12.75 20.25h2.25l6-6-2.25-2.25-6 6z',
  avatar: [
    { fill: box(0, 0, 24, 24, 6), paint: '#373F4E' },
    { fill: circle(12, 8.6, 3.4) + 'M5.6 18.4c0-3.3 2.6-4.9 6.4-4.9s6.4 1.6 6.4 4.9z', paint: 'white' },
  ],
} satisfies Record<string, Drawing>
