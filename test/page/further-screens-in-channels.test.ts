/** Dialogs, menus and tabs of the pages of channels, with only the keyboard. */
import { furtherScreens } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

describeByKeyboard({ 'Ada Brandt': furtherScreens.filter(([address]) => address.includes('/channels/')) })
