/** Every page of the hub by keyboard alone. */
import { screens, screensOfOthers } from './screens.ts'
import { describeByKeyboard } from './try-by-keyboard.ts'

describeByKeyboard({ 'Ada Brandt': screens, ...screensOfOthers })
