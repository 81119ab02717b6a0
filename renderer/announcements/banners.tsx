import { atom, useAtom } from 'jotai'
import { useEffect } from 'react'

import { list, text } from '../../shared/core/codec.ts'
import { COMMON_FORMAT_DATE_TIME_WITH_TIMEZONE, formatDate } from '../foundation/dates/dates.ts'
import { openOutside } from '../foundation/helpers/helpers.ts'
import { keptHere } from '../foundation/hooks/hooks.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import {
  IncidentBanner,
  InformationBanner,
  MaintenanceBanner,
  MultipleBanner,
  PostReleaseBanner,
  PreReleaseBanner,
  SingleBanner,
} from '../widgets/screen/screen.ts'
import type { BannerType } from '../widgets/screen/screen.ts'
import { chooseBanners } from './choose-banners.ts'
import type { Banner } from './choose-banners.ts'

const closedBanners = keptHere('multiPurposeBannerRemoved', list(text), [])

const bannersAtom = atom<readonly Banner[] | null>(null)

/** The banners stay visible while the member switches games, until the events of the next game have loaded. */
function useBanners() {
  const { releaseBanner } = useSubscribedEvent()
  const [banners, setBanners] = useAtom(bannersAtom)
  const history = releaseBanner?.messageHistories?.data
  const newest = releaseBanner?.messages
  useEffect(() => {
    if (!history && !newest) return
    const payloads = (events: typeof newest = []) => events.map(({ payload }) => payload)
    setBanners((current) =>
      chooseBanners(history ? payloads(history) : (current ?? []), payloads(newest), closedBanners.get()),
    )
  }, [history, newest, setBanners])

  function close() {
    const ids = banners?.map(({ banner_id }) => banner_id) ?? []
    closedBanners.set([...closedBanners.get(), ...ids])
    setBanners(null)
  }
  return { banners: banners ?? [], close }
}

export function MultiPurposeBanner() {
  const { banners, close } = useBanners()
  const [first, ...others] = banners
  if (!first) return null
  if (others.length === 0) {
    return (
      <SingleBanner bannerType={first.message_type as BannerType} onRemoveBanner={close}>
        <OneBanner banner={first} />
      </SingleBanner>
    )
  }
  return (
    <MultipleBanner onRemoveBanner={close}>
      {banners.map((banner) => (
        <OneBanner key={banner.banner_id} banner={banner} />
      ))}
    </MultipleBanner>
  )
}

function OneBanner({ banner: { message_type, metadata } }: { banner: Banner }) {
  const link = metadata?.external_link
  const common = {
    date: metadata?.date ? formatDate(metadata.date, COMMON_FORMAT_DATE_TIME_WITH_TIMEZONE) : '',
    ...(link && { onClickLink: () => openOutside(link) }),
  }
  switch (message_type as BannerType) {
    case 'post-release':
      return <PostReleaseBanner {...common} />
    case 'pre-release':
      return <PreReleaseBanner {...common} />
    case 'maintenance':
      return <MaintenanceBanner {...common} minutes={metadata?.estimated_downtime_minutes ?? 0} />
    case 'incident':
      return <IncidentBanner {...common} />
    case 'info':
      return <InformationBanner {...common} message={metadata?.banner_text ?? ''} />
  }
}
