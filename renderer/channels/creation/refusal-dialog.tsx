import type { NameOf } from '../../../shared/core/enum.ts'
import { useChannelRefusal } from '../../page-shell/shared-state/channel-limits.ts'
import type { UnableToMoveChannelEnum } from '../../page-shell/shared-state/channel-limits.ts'
import { t } from '../../texts/texts.ts'
import { InformationDialog } from '../../widgets/screen/screen.ts'

interface Words {
  title: string
  body: string
}

type Refused = NameOf<typeof UnableToMoveChannelEnum>

const wordings: Record<Refused, () => Words> = {
  join: () => ({
    title: t('AppComponent.channel.abortDialog.unableToSubscribe'),
    body: t('AppComponent.channel.abortDialog.unableToSubscribe.body'),
  }),
  create: () => ({
    title: t('AppComponent.channel.abortDialog.unableToCreate'),
    body: t('AppComponent.channel.abortDialog.unableToCreate.body'),
  }),
  playtest: () => ({
    title: t('AppComponent.channel.abortDialog.unableToPlaytest'),
    body: t('AppComponent.channel.abortDialog.unableToPlaytest.body'),
  }),
  archive: () => ({
    title: t('AppComponent.channel.abortDialog.unableToArchive'),
    body: t('AppComponent.channel.abortDialog.unableToArchive.body'),
  }),
  unarchive: () => ({
    title: t('AppComponent.channel.abortDialog.unableToUnarchive'),
    body: t('AppComponent.channel.abortDialog.unableToUnarchive.body'),
  }),
}

const unknownRefusal = (): Words => ({
  title: t('AppComponent.channel.abortDialog.unableToJoin'),
  body: t('AppComponent.channel.abortDialog.unableToJoin.body'),
})

/** Shown when the member's list of channels is full. */
export function UnableToMoveChannelDialog() {
  const [{ isShow, type }, setRefusal] = useChannelRefusal()
  if (!isShow) return null
  const { title, body } = (type ? wordings[type] : unknownRefusal)()
  return (
    <InformationDialog titleDialog={title} bodyDialog={body} onClose={() => setRefusal({ isShow: false })} />
  )
}
