/** Turns an error into a plain record, since an `Error` loses everything on its way to the page. */
export function describeThrown(thrown: unknown): unknown {
  if (!(thrown instanceof Error)) return thrown ?? null
  const { name, message, cause } = thrown
  const { code } = thrown as NodeJS.ErrnoException
  return {
    name,
    message,
    ...(code && { code }),
    ...(cause !== undefined && { cause: describeThrown(cause) }),
  }
}
