/** Every page of the hub, with only the keyboard. */
import { screens, screensOfOthers } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

describeByKeyboard({ 'Ada Brandt': screens, ...screensOfOthers })
