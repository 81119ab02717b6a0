import type { ReactNode } from 'react'

import { CheckCircleIcon, WarningOutlineIcon } from '../icons/app/app-icons.ts'
import { CrashIcon, IconTypes } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { Badge, BadgeStyles } from '../widgets/screen/screen.ts'
import type { SessionStatus } from './rules.ts'

interface Look {
  colour: string
  icon: ReactNode
  say(hitchCount: number): string
}

const looks: Record<SessionStatus, Look> = {
  clean: {
    colour: BadgeStyles.green,
    icon: <CheckCircleIcon size={14} />,
    say: () => t('hitchReporter.status.clean'),
  },
  hasHitches: {
    colour: BadgeStyles.yellow,
    icon: <WarningOutlineIcon size={14} />,
    say: (count) => t('hitchReporter.status.hasHitches', { count }),
  },
  crashed: {
    colour: BadgeStyles.red,
    icon: <CrashIcon type={IconTypes.stroke} size={14} />,
    say: () => t('hitchReporter.status.crashed'),
  },
}

export function SessionStatusBadge({ status, hitchCount }: { status: SessionStatus; hitchCount: number }) {
  const { colour, icon, say } = looks[status]
  return (
    <Badge className={`${colour} ${BadgeStyles.normalCase}`}>
      {icon}
      {say(hitchCount)}
    </Badge>
  )
}
