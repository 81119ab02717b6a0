import clsx from 'clsx'
import { useEffect, useId, useRef } from 'react'

import { Floating } from '../../foundation/overlay/overlay.ts'
import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import type { TourStepName as Step } from '../../foundation/tour/tour.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button } from '../../widgets/screen/screen.ts'
import styles from './onboarding-tour-step.module.css'
import { listTourTexts } from './tour-texts.tsx'
import { useTourCourse } from './use-tour-course.ts'

/** On which side of the explained element the bubble is shown. */
const places: Partial<Record<Step, string>> = {
  STUDIO_SIDEBAR: styles.besideRail,
  GAME_SWITCHER: styles.below,
  SUBSCRIBED_CHANNELS: styles.besideList,
  TRACKS: styles.before,
  INDIVIDUAL_TRACK: styles.besideCard,
  HELP_MENU: styles.beforeMenu,
}

/** Explains one element and darkens the rest of the page, which stays usable. */
export function OnboardingTourStep() {
  const { currentTourStep, highlightedTourElement: element } = useOnboardingTourStep()
  if (!currentTourStep) return null
  return (
    <>
      <Floating anchor={element} className={styles.spotlight} />
      {/* The key makes each step a new dialog, which takes the focus and is read out. */}
      <Bubble key={currentTourStep} step={currentTourStep} element={element} />
    </>
  )
}

function Bubble({ step, element }: { step: Step; element: HTMLElement | null }) {
  const { currentTourNumber, totalTourStep } = useOnboardingTourStep()
  const { goBack, goOn, finish, isFinishing } = useTourCourse()
  const id = useId()
  const buttons = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // In an effect, since a menu that opens for its step takes the focus first.
    const forward = buttons.current?.lastElementChild
    if (forward instanceof HTMLElement) forward.focus({ preventScroll: true })
  }, [])

  const { title, details } = listTourTexts()[step]
  const isLast = currentTourNumber === totalTourStep
  return (
    <Floating
      anchor={element}
      role="dialog"
      aria-labelledby={`${id}title`}
      aria-describedby={`${id}details`}
      className={clsx(styles.bubble, element ? (places[step] ?? styles.beside) : styles.alone)}
    >
      <h2 id={`${id}title`}>{title}</h2>
      <div id={`${id}details`}>
        {details.map((paragraph, at) => paragraph && <p key={at}>{paragraph}</p>)}
      </div>
      <footer>
        <span className={styles.count}>
          <RichText
            i18nKey="AppComponent.onboarding.steps.count"
            components={{ 0: <b /> }}
            values={{ currentTourNumber, totalTourStep }}
          />
        </span>
        <div ref={buttons} className={styles.buttons}>
          {currentTourNumber > 1 && (
            <Button buttonVariant="secondary" disabled={isFinishing} onClick={goBack}>
              Previous
            </Button>
          )}
          <Button isLoading={isFinishing} onClick={isLast ? finish : goOn}>
            {isLast ? t('common.finish') : t('common.next')}
          </Button>
        </div>
      </footer>
    </Floating>
  )
}
