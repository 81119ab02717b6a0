import { useState } from 'react'

import { useMainValue } from '../../foundation/bridge/use-main-value.ts'
import { fullDiskProxy } from '../../foundation/proxies/proxies.ts'
import { InformationBanner, SingleBanner } from '../../widgets/screen/screen.ts'

/** Shows one notice, however many files can't be saved. It disappears once there is room. */
export function FullDiskNotice() {
  const [isFull] = useMainValue(fullDiskProxy.isFull, fullDiskProxy.onChange)
  return isFull && <Notice />
}

function Notice() {
  const [isClosed, setIsClosed] = useState(false)
  if (isClosed) return null
  return (
    <SingleBanner bannerType="info" onRemoveBanner={() => setIsClosed(true)}>
      <InformationBanner message="Your drive is full. Kelvo Hub cannot save your changes until there is room again." />
    </SingleBanner>
  )
}
