type Environment = Record<string, string | undefined>

/** A copy of the environment has lost Windows' indifference to capitals. */
export function readVariable(env: Environment, name: string): string | undefined {
  const found = Object.keys(env).find((key) => key.toLowerCase() === name.toLowerCase())
  return found && env[found]
}
