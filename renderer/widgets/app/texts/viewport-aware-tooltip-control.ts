import { useEffect, useState } from 'react'

import { BaseAppEvent } from '../../../../shared/core/events.ts'

export interface ViewportAwareTooltipControl {
  events: BaseAppEvent<{ recalculate: null }>
  /** Positions the bubble again, for example after its content has changed. */
  recalculate(): void
  id: symbol
  /** A new symbol after every call. */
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

/** One control for the component's lifetime. After every call, the component renders again with a new copy. */
function useAsOwned(): ViewportAwareTooltipControl {
  const [control] = useState(make)
  const [shown, setShown] = useState(control)
  useEffect(() => control.events.subscribe('recalculate', () => setShown({ ...control })), [control])
  return shown
}

export const ViewportAwareTooltipControl = { make, useAsOwned }
