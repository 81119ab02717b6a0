/** Announcements of the maker, at the top of the window. */
import './banners.css'
import clsx from 'clsx'
import { useRef } from 'react'
import type { ReactNode } from 'react'

import { CheckCircleIcon } from '../../../icons/app/app-icons.ts'
import { BoltIcon, CalendarIcon, ClockCircleIcon, InfoCircleIcon } from '../../../icons/core/core-icons.ts'
import { RichText, t } from '../../../texts/texts.ts'
import type { BannerType } from './banner-boxes.tsx'
import { Button } from '../button.tsx'
import { Marquee } from './marquee.tsx'
import { useTextOverflow } from './use-text-overflow.ts'

interface BannerProps {
  /** Replaces the banner's own icon. */
  image?: ReactNode
}

/**
 * `date` is a finished text, not a timestamp; the banners put it into their translated sentence
 * and do no formatting.
 */
interface DatedBannerProps extends BannerProps {
  /** Shown unchanged. */
  date: string
}

interface WithLink {
  /** Without it, there is no button. */
  onClickLink?(): void
}

/**
 * The spread comes after the defaults, so that a caller's `image` replaces the icon. An `image`
 * passed explicitly as undefined also overrides it and leaves the image span empty. `date` is
 * taken out first because only the text needs it.
 */
export const PostReleaseBanner = ({ date, ...props }: DatedBannerProps & WithLink) => (
  <Banner
    kind="post-release"
    imageName="sparkle"
    image={<CheckCircleIcon size={16} />}
    buttonText={t('multipurposeBanner.releaseBanner.button')}
    {...props}
  >
    <RichText i18nKey="multipurposeBanner.releaseBanner.title" values={{ date }} />
  </Banner>
)

/**
 * Works like the post-release banner, with its own texts and icon. The button text is set in any
 * case, but shows only if the caller passes `onClickLink`.
 */
export const PreReleaseBanner = ({ date, ...props }: DatedBannerProps & WithLink) => (
  <Banner
    kind="pre-release"
    imageName="rocket"
    image={<CalendarIcon size={16} />}
    buttonText={t('multipurposeBanner.comingSoon.button')}
    {...props}
  >
    <RichText i18nKey="multipurposeBanner.comingSoon.title" values={{ date }} />
  </Banner>
)

interface MaintenanceBannerProps extends DatedBannerProps {
  /** Length of the downtime. From one hour on, only full hours are shown. */
  minutes: number
}

/**
 * Accepts no `onClickLink` and sets no button text, so this banner has no button.
 */
export function MaintenanceBanner({ date, minutes, ...props }: MaintenanceBannerProps) {
  // Picks the text: 90 minutes give 1, so the hour text shows 1 and the other 30 minutes are
  // dropped; 45 minutes give 0, so the minute text shows 45.
  const hour = Math.floor(minutes / 60)
  return (
    <Banner
      kind="maintenance"
      imageName="maintenance"
      image={<ClockCircleIcon size={16} />}
      isScrolling
      {...props}
    >
      {hour > 0 ? (
        <RichText i18nKey="multipurposeBanner.maintenance.title.hour" values={{ date, hour }} />
      ) : (
        <RichText
          i18nKey="multipurposeBanner.maintenance.title.minute"
          values={{ date, remainingMinutes: minutes % 60 }}
        />
      )}
    </Banner>
  )
}

/**
 * Has a fixed text without values. `isScrolling` keeps its default of false, so a text that is too
 * long wraps instead of moving.
 */
export const IncidentBanner = (props: BannerProps & WithLink) => (
  <Banner
    kind="incident"
    imageName="highVoltage"
    image={<BoltIcon size={16} />}
    buttonText={t('multipurposeBanner.incident.button')}
    {...props}
  >
    {t('multipurposeBanner.incident.title')}
  </Banner>
)

/**
 * `message` is shown as given, without a lookup in the translations. Its length is up to the
 * caller, so scrolling is switched on for texts that need a second line.
 */
export const InformationBanner = ({ message, ...props }: BannerProps & WithLink & { message: string }) => (
  <Banner
    kind="info"
    imageName="warning"
    image={<InfoCircleIcon size={16} />}
    buttonText={t('multipurposeBanner.information.button')}
    isScrolling
    {...props}
  >
    {message}
  </Banner>
)

interface AnyBannerProps extends BannerProps, WithLink {
  kind: BannerType
  /**
   * Read out by screen readers as the label of the image. It does not select the picture, which
   * comes from `image`.
   */
  imageName: string
  buttonText?: string
  /** Makes a text that needs a second line scroll along the first one instead. */
  isScrolling?: boolean
  children: ReactNode
}

/**
 * Common layout of the banners above. The wrappers choose the kind, icon and texts; this component
 * decides whether the text moves and whether there is a button.
 */
function Banner(props: AnyBannerProps) {
  const { kind, image, imageName, buttonText, onClickLink, isScrolling = false, children } = props
  const whole = useRef<HTMLDivElement>(null)
  const { isOverflowing } = useTextOverflow({ contentRef: whole })
  // Both are needed: the banner must allow scrolling, and the measured text must need a second
  // line. A text that fits stands still even in a scrolling banner.
  const isRunning = isScrolling && isOverflowing
  // Built once and used for both the measured copy and the moving one, so that the two cannot
  // differ. `Marquee` is hidden from screen readers, which therefore meet the text once, in the
  // measured copy.
  const content = (
    <>
      <span role="img" aria-label={imageName} className="bannerImage">
        {image}
      </span>
      <span>{children}</span>
    </>
  )
  return (
    <div className={clsx('banner', kind)}>
      <div className={clsx('bannerText', isRunning && 'isRunning')}>
        {/* Also rendered while its copy is moving, to measure whether the text fits again. */}
        <div ref={whole} className="bannerContent">
          {content}
        </div>
        {isRunning && <Marquee className="bannerMarquee">{content}</Marquee>}
      </div>
      {onClickLink && (
        <Button
          buttonVariant="secondary"
          buttonSize="small"
          className="bannerButton"
          onClick={() => onClickLink()}
        >
          {buttonText}
        </Button>
      )}
    </div>
  )
}
