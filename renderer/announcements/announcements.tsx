/** Messages from the maker to all members: banners about releases, maintenance and outages, and the news of the hub. */
import { useOnboardingTourStep } from '../foundation/tour/tour.ts'
import { AnnouncementBanners } from '../page-shell/frame/places.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { MultiPurposeBanner } from './banners.tsx'
import { WhatsNewTrigger } from './whats-new.tsx'

function Announcements() {
  const { currentTourNumber } = useOnboardingTourStep()
  // Banners would cover what the tour points at.
  if (currentTourNumber > 0) return null
  return (
    <>
      <MultiPurposeBanner />
      <WhatsNewTrigger />
    </>
  )
}

export const announcements: PageFeature = { parts: [fill(AnnouncementBanners, Announcements)] }
