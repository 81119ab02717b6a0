import { useEffect, useState } from 'react'

import { BaseAppEvent } from '../../../../shared/core/events.ts'

export interface ViewportAwareTooltipControl {
  events: BaseAppEvent<{ recalculate: null }>
  /** Places the bubble again, for instance because its content has changed. */
  recalculate(): void
  id: symbol
  /** Another one after every call. */
  flag: symbol
}

function make(): ViewportAwareTooltipControl {
  const events = new BaseAppEvent<{ recalculate: null }>()
  const control: ViewportAwareTooltipControl = {
    events,
    recalculate() {
      control.flag = Symbol('recalculated')
      events.emit('recalculate', null)
    },
    id: Symbol('ViewportAwareTooltipControl'),
    flag: Symbol('made'),
  }
  return control
}

/** One control for the component's life. It renders again, with a fresh copy, after every call. */
function useAsOwned(): ViewportAwareTooltipControl {
  const [control] = useState(make)
  const [shown, setShown] = useState(control)
  useEffect(() => control.events.subscribe('recalculate', () => setShown({ ...control })), [control])
  return shown
}

export const ViewportAwareTooltipControl = { make, useAsOwned }
