const FIRST = { capture: true }

/** Taken from the prototype: a field named "matches" hides that of the form around it. */
const isWritable = (target: EventTarget): boolean =>
  target instanceof Element && Element.prototype.matches.call(target, ':read-write')

/**
 * A press of the middle button puts what is selected into a field. The engine tells the page of a paste wherever the button is
 * pressed, also on a link, and nobody means to tell it anything there. So only a field that was pressed hears of it: it gets the
 * words anyway, and has to keep the cells of a spreadsheet apart.
 */
export function hideMiddlePastes(): void {
  let pressed: EventTarget | undefined
  // Where a button is disabled, the engine tells of no "mouseup". The paste comes before anything else can.
  addEventListener(
    'pointerup',
    (event) => {
      if (event.button !== 1 || !event.isTrusted) return
      const [target] = event.composedPath()
      pressed = target
      setTimeout(() => {
        pressed = undefined
      })
    },
    FIRST,
  )
  const hearPaste = (event: ClipboardEvent) => {
    const isForField = pressed && isWritable(pressed) && event.composedPath().includes(pressed)
    if (pressed && !isForField) event.stopImmediatePropagation()
  }
  addEventListener('paste', hearPaste, FIRST)
}
