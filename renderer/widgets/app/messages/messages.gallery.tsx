/*
 * Draws a gallery page of banners, alerts, notification bars and the what's-new controls with
 * fixed sample texts. The page composes the sections and reuses Banners and Bars, which are
 * exported and can be drawn alone. The sample callbacks do nothing, so closing an alert leaves it
 * in place; the one piece of state kept here opens the release notes.
 */
import { useState } from 'react'

import { Row, Section } from '../../../gallery/sheet.tsx'
import { MultipleBanner, SingleBanner } from '../../corelib/messages/banner-boxes.tsx'
import {
  IncidentBanner,
  InformationBanner,
  MaintenanceBanner,
  PostReleaseBanner,
  PreReleaseBanner,
} from '../../corelib/messages/banners.tsx'
import { Button } from '../../corelib/button.tsx'
import { CrashLimitNotification } from '../../corelib/messages/crash-limit-notification.tsx'
import { Notification, NotificationType, NotificationWrapper } from '../../corelib/messages/notification.tsx'
import { WhatsNewDialog } from '../../corelib/dialogs/whats-new-dialog.tsx'
import { WhatsNewRedirectButton } from '../../corelib/dialogs/whats-new-redirect-button.tsx'
import { Stage } from '../../stage.tsx'
import { Alert, AlertStyles, AlertText, AlertV2, CustomAlert } from './alert.tsx'

/**
 * An alert has a close button, and a banner its link button, only when it gets a callback. Passing
 * this one shows the button without any effect.
 */
const nothing = () => {}
/**
 * Three equal columns. Aligning to the start lets a short box keep its own height and not stretch
 * to the tallest one in its row.
 */
const thirds = {
  display: 'grid',
  gridTemplateColumns: 'repeat(3, 1fr)',
  alignItems: 'start',
  gap: 16,
} as const

/**
 * The bannerType of each box is set by hand to match the banner inside, so a new sample has to set
 * both. The 120 minutes take the form in hours, while the 45 in the page's MultipleBanner take the
 * form in minutes.
 */
export const Banners = () => (
  <>
    <SingleBanner bannerType="post-release" onRemoveBanner={nothing}>
      <PostReleaseBanner date="11 Jan 2027" onClickLink={nothing} />
    </SingleBanner>
    <SingleBanner bannerType="pre-release" onRemoveBanner={nothing}>
      <PreReleaseBanner date="18 Jan 2027" onClickLink={nothing} />
    </SingleBanner>
    <SingleBanner bannerType="maintenance" onRemoveBanner={nothing}>
      <MaintenanceBanner date="14 Jan 2027" minutes={120} />
    </SingleBanner>
    <SingleBanner bannerType="incident" onRemoveBanner={nothing}>
      <IncidentBanner onClickLink={nothing} />
    </SingleBanner>
  </>
)

/**
 * With autoDismiss left on, these samples would vanish ten seconds after the page opens.
 */
export const Bars = () => (
  <>
    <Notification type={NotificationType.success} message="Ticket created" autoDismiss={false} />
    <Notification type={NotificationType.warning} message="Two fields are empty" autoDismiss={false} />
    <Notification type={NotificationType.error} message="Can’t create a ticket" autoDismiss={false} />
  </>
)

/**
 * MultipleBanner shows one of its three children at a time, so the others appear only as it turns;
 * the last has no onClickLink and shows the form without a button. The two plain Alerts take one
 * class each from AlertStyles, as colour and padding are separate choices. The bars are drawn
 * twice: in a NotificationWrapper on a Stage of fixed height, and in a plain grid.
 */
export default function MessagesPage() {
  return (
    <>
      <Section title="Banners" note="Banners span the frame; one that is too long runs.">
        <div style={{ display: 'grid', gap: 8 }}>
          <Banners />
          <SingleBanner bannerType="info" onRemoveBanner={nothing}>
            <InformationBanner message="The build servers in Tokyo answer slowly today." />
          </SingleBanner>
          <MultipleBanner onRemoveBanner={nothing}>
            <MaintenanceBanner date="14 Jan 2027" minutes={45} />
            <IncidentBanner onClickLink={nothing} />
            <PostReleaseBanner date="11 Jan 2027" />
          </MultipleBanner>
        </div>
      </Section>
      <Section title="Alerts" note="They stand in the page.">
        <div style={thirds}>
          <AlertV2 message="You are currently not subscribed to this channel." />
          <AlertV2 type="warning" message="Insufficient disk space. Free up space or change the location." />
          <AlertV2 type="error" message="No devkit console available." />
          <CustomAlert.GreenAlert onClose={nothing}>Launch arguments updated.</CustomAlert.GreenAlert>
          <CustomAlert.YellowAlert onClose={nothing}>
            <AlertText title="Two tracks use this build">Both will point to the new one.</AlertText>
          </CustomAlert.YellowAlert>
          <CustomAlert.RedAlert onClose={nothing}>The script has ended with code 3.</CustomAlert.RedAlert>
          <Alert className={AlertStyles.blue}>Without an icon</Alert>
          <Alert className={AlertStyles.smallPad}>Without a colour, with less room</Alert>
        </div>
        <CrashLimitNotification />
      </Section>
      <Section
        title="Notification bars"
        note="They lie over the top of a panel, and leave after ten seconds."
      >
        <Stage height={120}>
          {() => (
            <>
              <NotificationWrapper>
                <Notification type={NotificationType.success} message="Ticket created" autoDismiss={false} />
                <Notification
                  type={NotificationType.warning}
                  message="Two fields are empty"
                  autoDismiss={false}
                  showCloseIcon={false}
                />
              </NotificationWrapper>
            </>
          )}
        </Stage>
        <div style={thirds}>
          <Bars />
        </div>
      </Section>
      <Section title="What’s new">
        <Row>
          <WhatsNewRedirectButton />
          <WhatsNewRedirectButton isShowText={false} />
          <ReleaseNotes />
        </Row>
      </Section>
    </>
  )
}

/**
 * Mounts the dialog only while it is open, so closing it discards its component state. Keeping
 * isOpen here means that a toggle does not render the whole gallery page again.
 */
function ReleaseNotes() {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Button buttonVariant="secondary" onClick={() => setIsOpen(true)}>
        Open the dialog
      </Button>
      {isOpen && <WhatsNewDialog onClose={() => setIsOpen(false)} />}
    </>
  )
}
