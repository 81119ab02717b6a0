import { useState } from 'react'

import { t } from '../../texts/texts.ts'
import { EmptyState, FormDialog } from '../../widgets/screen/screen.ts'
import { PresetChoice } from '../preset-choice.tsx'
import { usePresets } from '../presets.ts'
import type { Preset } from '../presets.ts'

interface PresetSelectorProps {
  namespace: string
  gameId: string
  /** Only presets of this platform are offered. */
  platformId: number
  isOpen: boolean
  onSelect(preset: Preset): void
  onClose(): void
}

/** Stays mounted while it is closed, so that it remembers the selected preset. */
export function PresetSelector(props: PresetSelectorProps) {
  const { namespace, gameId, platformId, isOpen, onSelect, onClose } = props
  const { presets, isLoading } = usePresets({ namespace, gameId })
  const [marked, setMarked] = useState<Preset | null>(null)
  const offered = presets.filter((preset) => preset.platformId === platformId)
  if (!isOpen) return null

  function select(preset: Preset) {
    onSelect(preset)
    onClose()
  }

  return (
    <FormDialog
      title={t('game.installation.customPlay.launchArgs.title')}
      action={t('common.select')}
      onAction={marked && offered.length > 0 ? () => select(marked) : undefined}
      onClose={onClose}
    >
      {!isLoading && offered.length === 0 ? (
        <EmptyState title={t('GameInstallation.launcharguments.options.noPredefinedLaunchArgument')} />
      ) : (
        <PresetChoice presets={offered} isLoading={isLoading} chosen={marked} onChoose={setMarked} />
      )}
    </FormDialog>
  )
}
