import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'

export const ONBOARDING_TOUR_STEPS = Enum(
  'STUDIO_SIDEBAR',
  'GAME_SWITCHER',
  'MAIN_MENU',
  'DISCOVER',
  'SUBSCRIBED_CHANNELS',
  'TRACKS',
  'INDIVIDUAL_TRACK',
  'ACCESS',
  'VERSION',
  'MY_BUILDS',
  'DEVICES',
  'HELP_MENU',
)
export type TourStepName = NameOf<typeof ONBOARDING_TOUR_STEPS>
