import { Fragment, useId, useState } from 'react'

import { t } from '../../texts/texts.ts'
import {
  BareCheckbox,
  Button,
  ButtonVariant,
  Input,
  InputLabel,
  Radio,
  RadioGroup,
} from '../../widgets/screen/screen.ts'
import { ArgumentText } from '../argument-text.tsx'
import { LaunchArgsOptions } from '../own-arguments.ts'
import styles from './custom-play.module.css'
import { joinLaunchParts } from './launch-text.ts'
import type { LaunchParts } from './launch-text.ts'
import { PresetSelector } from './preset-selector.tsx'
import type { OwnArgumentsState } from './use-own-arguments.ts'

interface ArgumentsSectionProps {
  namespace: string
  gameId: string
  platformId: number
  own: OwnArgumentsState
}

const options = [
  [LaunchArgsOptions.replace, t('GameInstallation.launcharguments.options.replaceTrack')],
  [
    LaunchArgsOptions.runAfterTrackBuildsLA,
    t('GameInstallation.launcharguments.options.appendLaunchArgument'),
  ],
  [
    LaunchArgsOptions.runBeforeTrackBuildsLA,
    t('GameInstallation.launcharguments.options.prependLaunchArgument'),
  ],
] as const

/** The member's own launch arguments, and how to combine them with those of the track or build. */
export function ArgumentsSection({ own, ...presets }: ArgumentsSectionProps) {
  const [isSelecting, setIsSelecting] = useState(false)
  const text = own.text ?? ''
  return (
    <>
      <Input
        inputLabel={
          <InputLabel label={t('GameInstallation.CustomPlayDialog.LaunchArgsMenuItem.Radio.TrackBuild')} />
        }
        inputProps={{ value: own.ofTrack, readOnly: true, placeholder: '-', className: styles.readOnly }}
      />
      <div className={styles.own}>
        <Input
          inputLabel={
            <InputLabel
              label={t('GameInstallation.CustomPlayDialog.LaunchArgsMenuItem.Radio.MyLaunchArgs')}
            />
          }
          inputProps={{
            value: text,
            autoFocus: true,
            className: styles.code,
            onChange: ({ target }) => own.write(target.value),
          }}
        />
        <Button
          buttonVariant={ButtonVariant.link}
          className={styles.presets}
          onClick={() => setIsSelecting(true)}
        >
          {t('GameInstallation.CustomPlayDialog.LaunchArgsMenuItem.Radio.UserPredefined')}
        </Button>
      </div>
      <RadioGroup name="Which launch arguments" className={styles.rows}>
        {options.map(([option, label]) => (
          <div key={option} onClick={() => text !== '' && own.setOption(option)}>
            <Radio checked={own.option === option} disabled={text === ''} label={label} />
          </div>
        ))}
      </RadioGroup>
      <Result parts={own.parts ?? { before: own.toLaunch, own: '', after: '' }} />
      <KeepRow isOff={own.text === null} isKept={own.isKept} onChange={own.setIsKept} />
      <PresetSelector
        {...presets}
        isOpen={isSelecting}
        onSelect={({ argument }) => own.write(argument)}
        onClose={() => setIsSelecting(false)}
      />
    </>
  )
}

/** Also shown without any arguments, so that the rows below don't move. */
const Result = ({ parts }: { parts: LaunchParts }) => (
  <div className={styles.result}>
    <InputLabel label={t('GameInstallation.launcharguments.result')} />
    <p>
      {joinLaunchParts(parts).trim() === '' ? (
        '-'
      ) : (
        <>
          {t('GameInstallation.launcharguments.run')}
          <Marked {...parts} />
        </>
      )}
    </p>
  </div>
)

const Marked = (parts: LaunchParts) =>
  (['before', 'own', 'after'] as const)
    .filter((part) => parts[part].trim() !== '')
    .map((part) => (
      <Fragment key={part}>
        {' '}
        <mark className={part === 'own' ? styles.isOwn : undefined}>
          <ArgumentText>{parts[part].trim()}</ArgumentText>
        </mark>
      </Fragment>
    ))

interface KeepRowProps {
  isOff: boolean
  isKept: boolean
  onChange(isKept: boolean): void
}

function KeepRow({ isOff, isKept, onChange }: KeepRowProps) {
  const id = useId()
  return (
    <div className={styles.keep} aria-disabled={isOff} onClick={() => !isOff && onChange(!isKept)}>
      <BareCheckbox value={isKept} disabled={isOff} aria-labelledby={id} />
      <span id={id}>{t('GameInstallation.CustomPlayDialog.LaunchArgsMenuItem.Keep')}</span>
    </div>
  )
}
