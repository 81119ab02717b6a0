/** The dialogs, menus and tabs over the pages of channels by keyboard alone. */
import { furtherScreens } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

describeByKeyboard({ 'Ada Brandt': furtherScreens.filter(([address]) => address.includes('/channels/')) })
