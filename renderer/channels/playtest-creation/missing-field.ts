import { t } from '../../texts/texts.ts'

export const formLabel = {
  channelName: t('AppComponent.channel.input.channelName'),
  startDate: t('AppComponent.channel.input.startDate'),
  endDate: t('AppComponent.channel.input.endDate'),
  startTime: t('AppComponent.channel.input.startTime'),
  endTime: t('AppComponent.channel.input.endTime'),
  repetition: t('AppComponent.channel.input.repetition'),
  channelCreatedTime: t('AppComponent.channel.input.channelSnapshotTime'),
}

export const describeMissing = (field: keyof typeof formLabel): string =>
  t('AppComponent.playtest.scheduledPlaytest.requiredFieldError', { fieldName: formLabel[field] })
