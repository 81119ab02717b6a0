/** The platforms whose devkits the hub serves, one line for each. They start side by side. */
import type { Feature } from '../frame/hub.ts'
import { androidFeature } from './android/android.ts'
import { iosFeature } from './ios/ios.ts'
import { nintendoSwitchFeature } from './nintendo-switch/nintendo-switch.ts'

export const devkitFeatures: readonly Feature[] = [androidFeature, nintendoSwitchFeature, iosFeature]
