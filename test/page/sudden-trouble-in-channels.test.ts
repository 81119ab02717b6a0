/** The list of games and the pages of channels, while the network, the session and the disk fail. */
import { screens } from './screens.ts'
import { describeSuddenTrouble } from './sudden-trouble.ts'

describeSuddenTrouble(screens.filter(([address]) => address === '/games' || address.includes('/channels/')))
