import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { ToastNotificationSuite } from './toast-suite.tsx'
import type { ToastRequest } from './toast-manager.ts'
import { ToastNotification } from './toast.tsx'

const { Type } = ToastNotificationSuite
const long = { enableCloseIcon: true, timeOut: 60_000 }

export const toasts: ToastRequest[] = [
  { ...long, type: Type.positive, content: 'Successfully left “Translation partners”' },
  { ...long, type: Type.normal, content: 'Copied', enableCloseIcon: false },
  {
    ...long,
    type: Type.negative,
    content: 'Cannot deploy to 10.0.4.21',
    contentDetails: {
      game: 'Ferrow Isle',
      errorCode: '0x8002',
      errorText: 'The devkit stopped answering during the copy.',
    },
  },
]

export default function ToastPage() {
  return (
    <ToastNotificationSuite.Provide>
      <Section title="Toasts" note="At most three at a time, the newest lowest.">
        <Row>
          {toasts.map((toast, index) => (
            <Example key={index} name={toast.type}>
              <div style={{ width: 360 }}>
                <ToastNotification
                  dataToastNotification={{ id: String(index), ...toast }}
                  onRemoveNotification={() => {}}
                />
              </div>
            </Example>
          ))}
        </Row>
        <Buttons />
      </Section>
    </ToastNotificationSuite.Provide>
  )
}

function Buttons() {
  const manager = ToastNotificationSuite.use()
  return (
    <Row>
      {toasts.map((toast) => (
        <button key={toast.type} type="button" onClick={() => manager?.add({ ...toast, timeOut: 4000 })}>
          Show one
        </button>
      ))}
    </Row>
  )
}
