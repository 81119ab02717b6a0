/** Repeatable random numbers: the same seed gives the same numbers. */
export interface Random {
  /** From 0 up to, but not including, 1. */
  next(): number
  /** An integer, including both limits. */
  between(least: number, most: number): number
  /** True with this probability. */
  chance(percent: number): boolean
  pick<Choice>(choices: readonly Choice[]): Choice
}

export function makeRandom(seed: number): Random {
  // Otherwise adjacent seeds would start with similar numbers.
  let state = ((seed + 1) * 2_654_435_761) % 0x7fffffff || 1
  const next = () => {
    state = (state * 48_271) % 0x7fffffff
    return (state - 1) / 0x7ffffffe
  }
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1))
  return {
    next,
    between,
    chance: (percent) => next() * 100 < percent,
    pick: (choices) => choices[between(0, choices.length - 1)]!,
  }
}
