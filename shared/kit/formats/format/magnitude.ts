const MOST_DECIMALS = 20

interface Magnitude {
  readonly amount: number
  /** How often the value was divided. */
  readonly steps: number
}

/** Divides the value by the base until it is below it, at most `mostSteps` times. */
export function scaledDown(value: number, base: number, mostSteps: number): Magnitude {
  let amount = value
  let steps = 0
  for (; amount >= base && steps < mostSteps; steps++) amount /= base
  return { amount, steps }
}

/** One decimal while the amount is below the limit, from there on none. */
export function roundedShort(amount: number, decimalsBelow: number): number {
  return amount >= decimalsBelow ? Math.round(amount) : Math.round(amount * 10) / 10
}

/** The value in thousands, millions and so on, rounded short. Rounding may carry on: 999,999 is 1M, not 1000k. */
export function inThousands(value: number, mostSteps: number, decimalsBelow: number): Magnitude {
  const { amount, steps } = scaledDown(value, 1000, mostSteps)
  const rounded = roundedShort(amount, decimalsBelow)
  if (rounded < 1000 || steps === mostSteps) return { amount: rounded, steps }
  return { amount: roundedShort(amount / 1000, decimalsBelow), steps: steps + 1 }
}

/** A number of decimals that the platform's formatters accept. */
export function usableDecimals(decimals: number): number {
  return decimals > 0 ? Math.min(Math.floor(decimals), MOST_DECIMALS) : 0
}
