import { renderToStaticMarkup } from 'react-dom/server'
import { describe, expect, test, vi } from 'vitest'

import { Keygen, LoadingBase, Lockable, memoize, ProviderStack, withImperativeLoading } from './hooks.ts'

test('each generator has its own id and counts up from zero', () => {
  const [first, second] = [Keygen(), Keygen()]
  expect([first.next().value, first.next().value].map((key) => key.slice(36))).toEqual(['-0', '-1'])
  expect(first.next().value.slice(0, 36)).not.toBe(second.next().value.slice(0, 36))
})

describe('withImperativeLoading', () => {
  test('refuses a second run until the first has settled, even when that one fails', async () => {
    const loading = LoadingBase.make()
    const onChange = vi.fn()
    const { promise, reject } = Promise.withResolvers<void>()
    const run = withImperativeLoading(loading, () => promise, onChange)
    expect(withImperativeLoading(loading, () => 'second')).toBeNull()
    reject(new Error('offline'))
    await expect(run).rejects.toThrow('offline')
    expect([loading.isLoading, onChange.mock.calls.length]).toEqual([false, 2])
  })

  test('allows the next run after a synchronous task returns or throws', () => {
    const loading = LoadingBase.make()
    expect(withImperativeLoading(loading, () => 7)).toBe(7)
    const fail = () => {
      throw new Error('broken')
    }
    expect(() => withImperativeLoading(loading, fail)).toThrow('broken')
    expect(loading.isLoading).toBe(false)
  })
})

test('the newest of overlapping tasks holds the lock, and only its end releases it', async () => {
  const lock = Lockable.make()
  const [old, recent] = [Promise.withResolvers<string>(), Promise.withResolvers<string>()]
  const validity: (() => boolean)[] = []
  const start = (task: Promise<string>) =>
    Lockable.withOptimisticLock(lock, ({ isValid }) => {
      validity.push(isValid)
      return task
    })
  const runs = [start(old.promise), start(recent.promise)]
  expect(validity.map((isValid) => isValid())).toEqual([false, true])
  old.resolve('old')
  expect(await runs[0]).toBe('old')
  expect(Lockable.isLocked(lock)).toBe(true)
  recent.resolve('recent')
  await runs[1]
  expect(Lockable.isLocked(lock)).toBe(false)
})

test('undefined results are computed again, all others are cached', () => {
  const compute = vi.fn(({ value }: { value?: number }) => value)
  const remembered = memoize(compute)
  const [empty, zero] = [{}, { value: 0 }]
  for (const argument of [empty, empty, zero, zero]) remembered(argument)
  expect(compute).toHaveBeenCalledTimes(3)
})

test('the first provider is the outermost', () => {
  const providers = ['main', 'section'].map(
    (Tag) =>
      ({ children }: { children: React.ReactNode }) =>
        Tag === 'main' ? <main>{children}</main> : <section>{children}</section>,
  )
  const draw = (list: typeof providers) =>
    renderToStaticMarkup(<ProviderStack providers={list}>text</ProviderStack>)
  expect([draw(providers), draw([])]).toEqual(['<main><section>text</section></main>', 'text'])
})
