const STEP_MS = 8
const STEPS = 6

/** Drags with the mouse, whose events tell the times of a person's hand, however slow the machine is. */
export function dragMouse(element: Element, dx: number) {
  const { left, top, width } = element.getBoundingClientRect()
  let at = 0
  let timeStamp = performance.now()
  const send = (type: string, buttons: number) => {
    const event = new PointerEvent(type, {
      bubbles: true,
      cancelable: true,
      pointerType: 'mouse',
      clientX: left + width / 2 + at,
      clientY: top + 30,
      // Not the real mouse's: the engine reports that one too, whenever something else comes to lie under it.
      pointerId: 7,
      isPrimary: true,
      buttons,
    })
    element.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }))
  }
  const drag = {
    moveTo(x: number) {
      const from = at
      for (let step = 1; step <= STEPS; step++) {
        at = from + ((x - from) * step) / STEPS
        timeStamp += STEP_MS
        send('pointermove', 1)
      }
    },
    /** Holds still, with the button down. */
    rest(ms: number) {
      timeStamp += ms
    },
    release: () => send('pointerup', 0),
  }
  send('pointerdown', 1)
  drag.moveTo(dx)
  return drag
}
