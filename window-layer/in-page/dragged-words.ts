const FIRST = { capture: true }

interface Selected {
  readonly field: HTMLInputElement | HTMLTextAreaElement
  readonly start: number | null
  readonly end: number | null
}

function selectedIn(field: EventTarget | undefined): Selected | undefined {
  const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
  return isField ? { field, start: field.selectionStart, end: field.selectionEnd } : undefined
}

/**
 * Where the window isn't in front, as when something is dragged there from another one, the engine gives no field the keyboard at a
 * drop. The field would then show what was dropped, and never hear that the person has gone on, at which many take it in.
 */
function enterAtDrop(place: EventTarget | undefined): void {
  if (document.hasFocus() || !(place instanceof Element)) return
  place.closest<HTMLElement>('input, textarea, [contenteditable]')?.focus({ preventScroll: true })
}

/** Of the page itself, outside of its fields. */
function selectedInPage(): Range | undefined {
  const selection = getSelection()
  return selection?.rangeCount ? selection.getRangeAt(0) : undefined
}

const areSame = (one: Range | undefined, other: Range) =>
  one?.startContainer === other.startContainer &&
  one.startOffset === other.startOffset &&
  one.endContainer === other.endContainer &&
  one.endOffset === other.endOffset

/**
 * Words that are dragged to another place go there as a whole. The engine goes on selecting as the drag begins: it would leave some
 * of their letters behind, or select all the way to where they are dragged, and nothing can be dropped there.
 *
 * Words that are dragged into another field stay in theirs, too. Pages that write all their fields anew at each change, as those of
 * most frameworks do, would else have them in neither.
 */
export function keepDraggedWords(): void {
  let dragged: Selected | undefined
  let draggedOfPage: Range | undefined
  let into: EventTarget | undefined
  const noteDrag = (event: DragEvent) => {
    dragged = selectedIn(event.composedPath()[0])
    draggedOfPage = dragged ? undefined : selectedInPage()?.cloneRange()
  }
  const selectAgain = () => {
    if (draggedOfPage?.startContainer.isConnected && !areSame(selectedInPage(), draggedOfPage)) {
      getSelection()?.removeAllRanges()
      getSelection()?.addRange(draggedOfPage.cloneRange())
    }
    const now = selectedIn(dragged?.field)
    if (!dragged || (now?.start === dragged.start && now?.end === dragged.end)) return
    dragged.field.setSelectionRange(dragged.start, dragged.end)
  }
  const noteDrop = (event: DragEvent) => {
    into = event.composedPath()[0]
    enterAtDrop(into)
  }
  const noteEnd = () => {
    dragged = undefined
    draggedOfPage = undefined
  }
  const keepWords = (event: InputEvent) => {
    const [from] = event.composedPath()
    const isElsewhere = from instanceof Node && into instanceof Node && !from.contains(into)
    if (event.inputType === 'deleteByDrag' && isElsewhere) event.preventDefault()
  }
  addEventListener('dragstart', noteDrag, FIRST)
  addEventListener('dragover', selectAgain, FIRST)
  addEventListener('dragend', noteEnd, FIRST)
  addEventListener('drop', noteDrop, FIRST)
  addEventListener('beforeinput', keepWords, FIRST)
}
