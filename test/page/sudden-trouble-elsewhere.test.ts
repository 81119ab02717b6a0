/** All pages but those of channels, while the network, the session and the room on the disk go. */
import { screens } from './screens.ts'
import { describeSuddenTrouble } from './sudden-trouble.ts'

describeSuddenTrouble(screens.filter(([address]) => address !== '/games' && !address.includes('/channels/')))
