/** Results are plain records, so they can be sent to another process and written as JSON. */
export type Left<E> = { readonly _tag: 'Left'; readonly left: E }
export type Right<A> = { readonly _tag: 'Right'; readonly right: A }
export type Result<E, A> = Left<E> | Right<A>

export const left = <E>(error: E): Left<E> => ({ _tag: 'Left', left: error })
export const right = <A>(value: A): Right<A> => ({ _tag: 'Right', right: value })

export const isLeft = <E, A>(result: Result<E, A>): result is Left<E> => result._tag === 'Left'
export const isRight = <E, A>(result: Result<E, A>): result is Right<A> => result._tag === 'Right'

export function mapRight<E, A, B>(result: Result<E, A>, change: (value: A) => B): Result<E, B> {
  return isLeft(result) ? result : right(change(result.right))
}

export function mapLeft<E, F, A>(result: Result<E, A>, change: (error: E) => F): Result<F, A> {
  return isLeft(result) ? left(change(result.left)) : result
}

/** For callers that handle all errors alike. */
export function rightOrNull<A>(result: Result<unknown, A>): A | null {
  return isLeft(result) ? null : result.right
}

/** Runs the work and returns what it throws as a `Left`. */
export async function tryCatchAsync<E, A>(
  work: () => Promise<A>,
  onError: (thrown: unknown) => E | Promise<E>,
): Promise<Result<E, A>> {
  try {
    return right(await work())
  } catch (thrown) {
    return left(await onError(thrown))
  }
}
