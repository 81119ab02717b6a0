/** The platforms with devkits, in the order of their tabs. */
import { android } from './android/android.ts'
import { ios } from './ios/ios.ts'
import { nintendoSwitch } from './nintendo-switch/nintendo-switch.ts'
import type { DevkitPlatform } from './platform.ts'
import { ps4 } from './ps4/ps4.ts'
import { ps5 } from './ps5/ps5.ts'
import { xbox } from './xbox/xbox.ts'

export const platforms: readonly DevkitPlatform[] = [xbox, ps5, ps4, android, nintendoSwitch, ios]
