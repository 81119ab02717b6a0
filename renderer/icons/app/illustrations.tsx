import clsx from 'clsx'
import { useId, type ReactNode } from 'react'

import type { AppIconProps } from './icon.tsx'
import { IconStyles } from './styles.ts'

type IllustrationProps = Omit<AppIconProps, 'size'>

interface FrameProps extends IllustrationProps {
  width: number
  height: number
  picture: ReactNode
}

function Illustration({ width, height, picture, className, ...others }: FrameProps) {
  return (
    <i {...others} className={clsx(IconStyles.icon, className)}>
      <svg width={width} height={height} viewBox={`0 0 ${width} ${height}`} fill="none" aria-hidden>
        {picture}
      </svg>
    </i>
  )
}

interface ResultLook {
  /** Path data of the sign that is cut out of the front disc. */
  mark: string
  colours: readonly [solid: string, clear: string]
  ground: string
}

const success: ResultLook = { mark: 'M38 83l16 16 30-32', colours: ['#00FF75', '#00FFFF'], ground: '#29363D' }
const failure: ResultLook = {
  mark: 'M45 68l30 30M75 68l-30 30',
  colours: ['#FF2727', '#FFA978'],
  ground: '#3D292D',
}

/** A disc of coloured glass. A dark disc behind it shines through, blurred. */
function ResultPicture({ mark, colours, ground }: ResultLook) {
  const id = useId()
  const front = <circle cx="60" cy="82" r="48" />
  const back = <circle cx="90" cy="50" r="44" fill={ground} />
  return (
    <>
      <mask id={`${id}glass`} stroke="black" strokeWidth="9" strokeLinecap="round" strokeLinejoin="round">
        <g fill="white" stroke="none">
          {front}
        </g>
        <path d={mark} />
      </mask>
      <mask id={`${id}beside`} stroke="white" strokeWidth="9" strokeLinecap="round" strokeLinejoin="round">
        <path d="M0 0h140v140H0z" fill="white" stroke="none" />
        <g fill="black" stroke="none">
          {front}
        </g>
        <path d={mark} />
      </mask>
      <filter id={`${id}blur`}>
        <feGaussianBlur stdDeviation="3" />
      </filter>
      <linearGradient id={`${id}paint`} x1="0.1" y1="0.9" x2="0.95" y2="0.1">
        <stop stopColor={colours[0]} />
        <stop offset="1" stopColor={colours[1]} stopOpacity="0" />
      </linearGradient>
      <g mask={`url(#${id}beside)`}>{back}</g>
      <g mask={`url(#${id}glass)`}>
        <g filter={`url(#${id}blur)`}>{back}</g>
        <g fill={`url(#${id}paint)`}>{front}</g>
      </g>
    </>
  )
}

export function IllustrationSuccessIcon(props: IllustrationProps) {
  return <Illustration {...props} width={140} height={140} picture={<ResultPicture {...success} />} />
}

export function IllustrationErrorIcon(props: IllustrationProps) {
  return <Illustration {...props} width={140} height={140} picture={<ResultPicture {...failure} />} />
}

/** Same as `IllustrationSuccessIcon`. Used after a report was sent. */
export function CheckIllustrationIcon(props: IllustrationProps) {
  return <IllustrationSuccessIcon {...props} />
}

/** A window with a cross, on a field of dots. */
function GeneralErrorPicture() {
  const id = useId()
  return (
    <>
      <pattern id={`${id}dots`} width="10" height="10" patternUnits="userSpaceOnUse">
        <circle cx="5" cy="5" r="1.5" fill="white" />
      </pattern>
      <radialGradient id={`${id}fade`}>
        <stop offset="0.4" stopColor="white" />
        <stop offset="1" stopColor="black" />
      </radialGradient>
      <mask id={`${id}field`}>
        <path d="M0 0h320v271H0z" fill={`url(#${id}dots)`} />
      </mask>
      <mask id={`${id}edge`}>
        <path d="M0 0h320v271H0z" fill={`url(#${id}fade)`} />
      </mask>
      <linearGradient id={`${id}tint`} x1="0" y1="0" x2="1" y2="1">
        <stop stopColor="#FF3DCB" />
        <stop offset="1" stopColor="#FFD43D" />
      </linearGradient>
      <filter id={`${id}blur`} x="-20%" y="-20%" width="140%" height="140%">
        <feGaussianBlur stdDeviation="6" />
      </filter>
      <g mask={`url(#${id}edge)`}>
        <path d="M0 0h320v271H0z" fill={`url(#${id}tint)`} mask={`url(#${id}field)`} />
      </g>
      <path d="M84 70h152v131H84z" fill="#15181D" filter={`url(#${id}blur)`} opacity="0.9" />
      <g stroke="#FF5A52" strokeWidth="3" strokeLinecap="round" strokeLinejoin="round">
        <path d="M96 82h128v107H96zM96 106h128" />
        <path d="M145 133l30 30M175 133l-30 30" strokeWidth="6" />
      </g>
      <g fill="#FF5A52">
        <circle cx="108" cy="94" r="3" />
        <circle cx="119" cy="94" r="3" />
      </g>
    </>
  )
}

export function ErrorGeneralIcon(props: IllustrationProps) {
  return <Illustration {...props} width={320} height={271} picture={<GeneralErrorPicture />} />
}

/** Three empty blocks, for lists without data. */
export function EmptyDataIcon(props: IllustrationProps) {
  const blocks = [0.5, 32.5, 64.5].map((x) => <rect key={x} x={x} y="0.5" width="27" height="13" rx="2" />)
  return (
    <Illustration {...props} width={92} height={14} picture={<g stroke="var(--line-strong)">{blocks}</g>} />
  )
}
