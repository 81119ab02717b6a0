import type { Channel } from '../../../shared/api/channels/records.ts'
import { GlobeIcon, LockIcon } from '../../icons/core/core-icons.ts'
import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import { t } from '../../texts/texts.ts'
import { SelectInput, TwoLines } from '../../widgets/screen/screen.ts'
import styles from './track-menu.module.css'

interface ChannelSelectProps {
  label: string
  placeholder: string
  value: Channel | null
  onChange(channel: Channel | null): void
  /** The id of a channel to leave out. */
  except?: string
}

/** Chooses one of the distribution channels to which the member has subscribed. */
export function ChannelSelect({ label, placeholder, value, onChange, except }: ChannelSelectProps) {
  const { data, isLoading } = useSubscribedChannels()
  const toOption = (channel: Channel) => ({ value: channel.id, label: channel.name, channel })
  return (
    <SelectInput
      label={label}
      required
      isClearable
      isLoading={isLoading}
      placeholder={placeholder}
      options={data.distribution.filter(({ id }) => id !== except).map(toOption)}
      value={value && toOption(value)}
      onChange={(option) => onChange(option && 'channel' in option ? option.channel : null)}
      formatOptionLabel={({ channel }, { context }) => (
        <span className={styles.option}>
          {channel.public ? <GlobeIcon size={16} /> : <LockIcon size={16} />}
          <TwoLines second={context === 'menu' && nameVisibility(channel)}>{channel.name}</TwoLines>
        </span>
      )}
    />
  )
}

const nameVisibility = ({ public: isPublic }: Channel) =>
  isPublic ? t('AppComponent.moveToChannel.public') : t('AppComponent.moveToChannel.private')
