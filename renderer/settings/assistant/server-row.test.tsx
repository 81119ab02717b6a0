import { expect, test } from 'vitest'

import { render } from '../../widgets/testing.tsx'
import { ServerRow } from './server-row.tsx'

test.each([
  ['http://ada:secret@assets.example/mcp', 'http://ada:...@assets.example/mcp'],
  ['http://secret@assets.example/mcp', 'http://...@assets.example/mcp'],
  ['http://assets.example/mcp?of=comet', 'http://assets.example/mcp?of=comet'],
])('the details of a server hide the password in its address: %s', (serverUrl, shown) => {
  const nothing = () => {}
  const { container } = render(
    <ServerRow
      server={{ id: '1', name: 'Assets', transportType: 'http', isEnabled: true, serverUrl }}
      state={{ status: 'ERROR' }}
      isSaving={false}
      onToggle={nothing}
      onEdit={nothing}
      onRestart={nothing}
      onDelete={nothing}
    />,
  )
  expect(container.textContent).toContain(shown)
  expect(container.textContent).not.toContain('secret')
})
