import { useState } from 'react'
import type { CSSProperties } from 'react'

import { PopupTooltip } from '../../foundation/overlay/overlay.ts'
import { Button } from '../corelib/button.tsx'
import { Dropdown, DropdownContent, DropdownItem as CoreItem } from '../corelib/menus/dropdown.tsx'
import { DatePickerInput } from './dates/date-picker-input.tsx'
import { DropdownItem, DropdownMenu } from './menus/dropdown-menu.tsx'
import { OneLineText, PopText } from './texts/pop-text.tsx'
import {
  ViewportAwareTooltip,
  ViewportAwareTooltipControl,
  ViewportAwareTooltipForcePosition,
} from './texts/viewport-aware-tooltip.tsx'

const corners: Record<string, CSSProperties> = {
  'top left': { top: 60, left: 20 },
  'top right': { top: 60, right: 20 },
  'bottom left': { bottom: 60, left: 20 },
  'bottom right': { bottom: 60, right: 20 },
}

const builds = ['harbour-4821', 'harbour-4795', 'harbour-4760', 'shipping-4836']

/** Everything that opens here must stay inside the window. */
export default function EdgesPage() {
  return (
    <>
      <PopupTooltip id="build" place="left">
        The newest of the track
      </PopupTooltip>
      {Object.entries(corners).map(([corner, style]) => (
        <div key={corner} style={{ position: 'fixed', ...style }}>
          <Corner name={corner} />
        </div>
      ))}
      <div style={{ position: 'fixed', top: 260, left: 400, display: 'grid', gap: 16 }}>
        <Copy />
        <PopText
          className="narrow"
          style={{ width: 160 }}
          content={<OneLineText text="-lang=en -log -windowed -resx=1280" />}
        />
        <Button disabled tooltip="Subscribe first">
          Download
        </Button>
      </div>
    </>
  )
}

function Corner({ name }: { name: string }) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div style={{ display: 'grid', gap: 8, width: 180 }}>
      <span ref={setAnchor} data-anchor={name}>
        {name}
      </span>
      <ViewportAwareTooltip anchorElement={anchor} className={`tip ${name}`}>
        Grows towards the middle of the page
      </ViewportAwareTooltip>
      <Dropdown
        isPortal
        withBorder
        dropdownContentWidth={260}
        isOpen={isOpen}
        toggle={() => setIsOpen(!isOpen)}
        dropdownToggle={<span data-for="build">Build, {name}</span>}
        dropdownContent={
          <DropdownContent>
            {builds.map((build) => (
              <CoreItem key={build}>{build}</CoreItem>
            ))}
          </DropdownContent>
        }
      />
      <DropdownMenu
        items={builds.map((build) => (
          <DropdownItem key={build}>{build}</DropdownItem>
        ))}
      />
      <DatePickerInput onChange={() => {}} />
    </div>
  )
}

function Copy() {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [isCopied, setIsCopied] = useState(false)
  const control = ViewportAwareTooltipControl.useAsOwned()
  function copy() {
    setIsCopied(true)
    control.recalculate()
  }
  return (
    <div>
      <button ref={setAnchor} type="button" onClick={copy}>
        Copy
      </button>
      <ViewportAwareTooltip
        anchorElement={anchor}
        control={control}
        className="forced"
        override={{ forcePosition: ViewportAwareTooltipForcePosition.left }}
      >
        {isCopied ? 'Copied to the clipboard' : 'Copy'}
      </ViewportAwareTooltip>
    </div>
  )
}
