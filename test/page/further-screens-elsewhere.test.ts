/** Dialogs, menus and tabs of all pages except those of channels, with only the keyboard. */
import { furtherScreens } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

describeByKeyboard({ 'Ada Brandt': furtherScreens.filter(([address]) => !address.includes('/channels/')) })
