type Environment = Record<string, string | undefined>

/** Windows ignores capitals in the names of variables, but a copy of the environment does not. */
export function readVariable(env: Environment, name: string): string | undefined {
  const found = Object.keys(env).find((key) => key.toLowerCase() === name.toLowerCase())
  return found && env[found]
}
