/** The platforms whose devkits the hub supports, one line for each. They start in parallel. */
import type { Feature } from '../frame/hub.ts'
import { androidFeature } from './android/android.ts'
import { iosFeature } from './ios/ios.ts'
import { nintendoSwitchFeature } from './nintendo-switch/nintendo-switch.ts'
import { ps4Feature } from './ps4/ps4.ts'
import { ps5Feature } from './ps5/ps5.ts'
import { xboxFeature } from './xbox/xbox.ts'

export const devkitFeatures: readonly Feature[] = [
  xboxFeature,
  ps5Feature,
  ps4Feature,
  androidFeature,
  nintendoSwitchFeature,
  iosFeature,
]
