import { Component, StrictMode, useEffect } from 'react'
import { expect, test, vi } from 'vitest'

import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { render, renderHook } from '../testing/render.tsx'
import { APIAsyncParamAdapter, APIAsyncParamContext, useAPIAsyncParamContext } from './api-async-param.tsx'

const provided = APIAsyncParam.provideBaseUrlAndSession({
  urls: {
    baseUrl: 'http://x',
    cdnBaseURL: '',
    desktopReleaseURL: '',
    sdkReleaseURL: '',
    desktopRedirectURL: '',
  },
  session: null,
})

test("unmounting cancels a component's calls, also where effects are mounted twice", () => {
  const signals: (AbortSignal | undefined)[] = []
  function Caller() {
    const param = useAPIAsyncParamContext()
    useEffect(() => void signals.push(param.getAbortControllerSignal()), [param])
    return null
  }
  const { unmount } = render(
    <StrictMode>
      <APIAsyncParamContext value={provided}>
        <Caller />
      </APIAsyncParamContext>
    </StrictMode>,
  )
  expect(signals.at(-1)?.aborted).toBe(false)
  unmount()
  expect(signals.map((signal) => signal?.aborted)).not.toContain(false)
})

test('without its provider, the parameter fails with an error that names it', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(() => renderHook(useAPIAsyncParamContext, undefined)).toThrow('please provide a APIAsyncParam')
  vi.restoreAllMocks()
})

test('a wrapped class component gets the parameter, and refs reach the component itself', () => {
  class Old extends Component<{ apiAsyncParam: APIAsyncParam; name: string }> {
    override render() {
      return this.props.name
    }
  }
  const Wrapped = APIAsyncParamAdapter.withAPIAsyncParamRef(Old)
  const reference = vi.fn()
  const { container } = render(
    <APIAsyncParamContext value={provided}>
      <Wrapped name="old" ref={reference} />
    </APIAsyncParamContext>,
  )
  expect(container.textContent).toBe('old')
  expect((reference.mock.calls[0]![0] as Old).props.apiAsyncParam).toBe(provided)
})
