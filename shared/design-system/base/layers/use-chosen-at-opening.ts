import { useState } from 'react'

/** The value as it was when `open` last turned true: an overlay that changed its form would lose what was typed. */
export function useChosenAtOpening<Value>(open: boolean, current: Value): Value {
  const [chosen, setChosen] = useState({ open, value: current })
  if (chosen.open === open) return chosen.value
  const next = { open, value: open ? current : chosen.value }
  setChosen(next)
  return next.value
}
