/** The dialogs, menus and tabs of all pages by keyboard alone. */
import { furtherScreens } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

describeByKeyboard({ 'Ada Brandt': furtherScreens })
