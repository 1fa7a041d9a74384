import { createStore } from '@quendal/kit/listeners'
import { useSyncExternalStore } from 'react'

const printing = createStore(false, '[MermaidRenderer] a diagram could not be told that the page prints')
let holds = 0

function changeHolds(by: 1 | -1): void {
  holds += by
  printing.set(holds > 0)
}

/** While it is held, every diagram of the page is drawn, near view or not. Answers what releases it. */
function holdPrinting(): () => void {
  changeHolds(1)
  let isHeld = true
  return () => {
    if (isHeld) changeHolds(-1)
    isHeld = false
  }
}

/** Whether the page prints. */
export const usePrintHold = (): boolean => useSyncExternalStore(printing.subscribe, printing.get, () => false)

if (typeof window !== 'undefined') {
  let release: (() => void) | undefined
  window.addEventListener('beforeprint', () => {
    release ??= holdPrinting()
  })
  window.addEventListener('afterprint', () => {
    release?.()
    release = undefined
  })
}
