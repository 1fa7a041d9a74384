const FIRST = { capture: true }

/**
 * Words that are dragged into another field stay in theirs, too. The engine tells the page of the other field only once the page
 * has heard that they left the first. Pages that then write all their fields anew, as those of most frameworks do, would have them
 * in neither, and so would a field that refuses them.
 */
export function keepDraggedWords(): void {
  let into: EventTarget | undefined
  const noteDrop = (event: DragEvent) => {
    into = event.composedPath()[0]
  }
  const keepWords = (event: InputEvent) => {
    const [from] = event.composedPath()
    const isElsewhere = from instanceof Node && into instanceof Node && !from.contains(into)
    if (event.inputType === 'deleteByDrag' && isElsewhere) event.preventDefault()
  }
  addEventListener('drop', noteDrop, FIRST)
  addEventListener('beforeinput', keepWords, FIRST)
}
