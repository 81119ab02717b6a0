import type { Platform } from '../../../shared/api/builds/records.ts'
import { PlatformSymbol } from '../../foundation/platforms/platforms.ts'
import { BuildIcon } from '../../icons/core/core-icons.ts'
import type { CreatedChannel } from '../creation/make-game.ts'
import styles from './setup-game-wizard-result.module.css'

interface CreatedChannelCardProps extends CreatedChannel {
  platformList: readonly Platform[]
}

/** Shows platform icons beside the channel or beside its tracks, depending on which of them stand for platforms. */
export function CreatedChannelCard({ channel, platform, tracks, platformList }: CreatedChannelCardProps) {
  const platformOf = (id: number) => platformList.find((other) => other.id === id)?.name
  return (
    <article className={styles.channel}>
      <header>
        <Symbol platform={platform} />
        <div>
          <b>{channel.name}</b>
          <code>{channel.id}</code>
        </div>
      </header>
      {tracks.map(({ id, name, platform_id }) => (
        <div key={id}>
          <Symbol platform={platform ? undefined : platformOf(platform_id)} />
          <div className={styles.track}>
            <span>{name}</span>
            <code>{id}</code>
          </div>
        </div>
      ))}
    </article>
  )
}

const Symbol = ({ platform }: { platform: string | undefined }) =>
  platform ? <PlatformSymbol platform={platform.toLowerCase()} size={16} /> : <BuildIcon size={16} />
