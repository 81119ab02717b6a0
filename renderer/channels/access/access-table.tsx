import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useResponsiveColumnWidths } from '../../foundation/page-utilities/page-utilities.tsx'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { ChannelVisibilityIcon } from '../../page-shell/channel-visibility.tsx'
import type { useAccessChannels } from '../../page-shell/data/channels.ts'
import { useUserById } from '../../page-shell/data/users.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogHeader,
  EmptyState,
  EndOfList,
  FailedState,
  ScrollTable,
  TableCell,
  TableHeader,
  ThreeDotsLoading,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import { countAccess } from '../count-access.ts'
import { AccessTab } from '../settings/access-tab.tsx'
import styles from './access.module.css'

const columns = [
  {
    title: t('AppComponent.accessPage.table.type'),
    width: '140px',
    prioritize: 0,
    content: ({ type }: ChannelDetail) => <span className={styles.type}>{type}</span>,
  },
  {
    title: t('AppComponent.accessPage.table.channelName'),
    width: '50%',
    prioritize: 0,
    content: (channel: ChannelDetail) => (
      <TwoLines second={channel.id}>
        <ChannelVisibilityIcon channel={channel} size={14} /> {channel.name}
      </TwoLines>
    ),
  },
  {
    title: t('AppComponent.accessPage.table.createdBy'),
    width: '200px',
    prioritize: 1,
    content: ({ created_by }: ChannelDetail) => (created_by ? <Creator userId={created_by} /> : '-'),
  },
  {
    title: t('AppComponent.accessPage.table.access'),
    className: 'isNumber',
    width: '140px',
    prioritize: 0,
    content: (channel: ChannelDetail) =>
      channel.public ? t('AppComponent.accessPage.table.public') : countAccess(channel),
  },
  {
    title: t('AppComponent.accessPage.table.description'),
    width: '50%',
    prioritize: 2,
    content: ({ description }: ChannelDetail) => description,
  },
]

function Creator({ userId }: { userId: string }) {
  const { namespace } = useMember()
  const { data, error } = useUserById({ namespace, userId })
  return data?.displayName ?? (error ? '-' : <ThreeDotsLoading />)
}

interface AccessTableProps {
  channels: ReturnType<typeof useAccessChannels>
  /** True with a filter or a search. */
  isNarrowed: boolean
}

export function AccessTable({ channels, isNarrowed }: AccessTableProps) {
  const { rows, error, isFetching, fetchNext } = channels
  const [editedId, setEditedId] = useState<string | null>(null)
  const looks = useResponsiveColumnWidths(columns)
  const shown = columns.flatMap((column, place) =>
    looks[place]!.isDisplay ? [{ ...column, width: looks[place]!.width }] : [],
  )
  const edited = rows.find(({ id }) => id === editedId)
  return (
    <>
      <ScrollTable
        rowSize="large"
        isLoading={rows.length === 0 && isFetching}
        isTableDataExist={rows.length > 0}
        errorMessage={
          rows.length === 0 &&
          (error ? (
            <FailedState error={error.error} label="Channel" onRefresh={fetchNext} />
          ) : isNarrowed ? (
            <EmptyState title={t('AppComponent.noResultsFound')} />
          ) : (
            <EmptyState
              title={t('AppComponent.access.noChannels')}
              message={t('AppComponent.access.noChannels.noChanneldescription')}
            />
          ))
        }
        tableHead={() => (
          <tr>
            {shown.map(({ title, width, className }) => (
              <TableHeader key={title} className={className} style={{ width }}>
                {title}
              </TableHeader>
            ))}
            <TableHeader style={{ width: 140 }} />
          </tr>
        )}
        tableContent={() => [
          ...rows.map((channel) => (
            <tr key={channel.id}>
              {shown.map(({ title, content, className }) => (
                <TableCell key={title} className={className}>
                  {content(channel)}
                </TableCell>
              ))}
              <TableCell>
                {!channel.public && !channel.is_default && (
                  <Button
                    buttonSize="small"
                    buttonVariant="secondary"
                    clickData={CLICK_DATA_EVENTS.ACCESS_EDIT_ACCESS_BUTTON}
                    onClick={() => setEditedId(channel.id)}
                  >
                    {t('AppComponent.accessPage.table.editAccess')}
                  </Button>
                )}
              </TableCell>
            </tr>
          )),
          channels.hasNext && (
            <tr key="next">
              <td colSpan={shown.length + 1}>
                <EndOfList list={channels} />
              </td>
            </tr>
          ),
        ]}
      />
      {edited && <AccessListDialog channel={edited} onClose={() => setEditedId(null)} />}
    </>
  )
}

const AccessListDialog = ({ channel, onClose }: { channel: ChannelDetail; onClose(): void }) => (
  <Dialog
    className={styles.dialog}
    dialogHeader={
      <DialogHeader
        title={t('AppComponent.access.channelListDialog.title', { channelName: channel.name })}
        onClose={onClose}
      />
    }
    dialogBody={
      <DialogBody className={styles.body}>
        <AccessTab channel={channel} />
      </DialogBody>
    }
  />
)
