// A framed page that somebody has once used may take the keyboard whenever it likes, says the engine. Whoever writes in
// the page around it would go on into the frame, perhaps with a password. So what a person writes in keeps the keyboard
// until they press into the frame or tab there.
import { FRAME_FOCUS_EVENT } from '../../shared/kit/presses/frame-focus-event'
import { activeIn } from './keyboard'
import { report } from './report'

const FIRST = { capture: true }

interface Later {
  (act: () => void): void
  /** To be called in a frame, which can't send the page around an event at once. */
  tellFocus(): void
}

/** Shared by the hidden worlds of all documents in the page. */
declare const endsOfScripts: WeakRef<Later>[]

/** In a document's own world this waits for the scripts of its site, and for no others. */
const atEndOfScript: Later = Object.assign((act: () => void) => queueMicrotask(act), {
  tellFocus() {
    if (window === window.top) document.dispatchEvent(new Event(FRAME_FOCUS_EVENT))
  },
})

/** To be called in each document, for the frames in it. */
export function keepKeyboard(): void {
  /** What has the keyboard, as far as the person and this page are concerned. */
  let focused: HTMLElement | undefined
  let isTaken = false
  // So it lasts as long as the document.
  Object.assign(globalThis, { atEndOfScript })
  const free = endsOfScripts.findIndex((end) => !end.deref())
  endsOfScripts[free < 0 ? endsOfScripts.length : free] = new WeakRef(atEndOfScript)
  const tellFocus = () => {
    for (const end of endsOfScripts) end.deref()?.tellFocus()
  }
  if (window !== window.top) addEventListener('focusin', tellFocus, FIRST)
  // A frame without scripts tells of nothing, and the scripts of the site around it can put the keyboard there.
  addEventListener('blur', ({ target }) => {
    if (target === window && activeIn(document) instanceof HTMLIFrameElement) tellFocus()
  })

  /** A frame of the page's own site can do whatever the page can. */
  const isInForeignFrame = () => {
    const element = activeIn(document)
    return element instanceof HTMLIFrameElement && element.contentDocument === null
  }

  let isLeavingPress = false
  const noteLeavingPress = ({ type, isTrusted }: Event) => {
    const isHeld = type === 'pointerdown' && (!document.hasFocus() || isInForeignFrame())
    if (!isTrusted || isHeld === isLeavingPress) return
    isLeavingPress = isHeld
    void report({ about: 'leaving-press', isHeld })
  }
  for (const type of ['pointerdown', 'pointerup', 'pointercancel', 'keydown']) {
    addEventListener(type, noteLeavingPress, FIRST)
  }

  function takeBack(): void {
    // While the pointer presses something in a frame, it is active. It has the focus itself where the page has led there.
    const isWanted = activeIn(document)?.matches(':active, :focus')
    if (isInForeignFrame() && !isWanted && focused?.isConnected) focused.focus({ preventScroll: true })
    void report({ about: 'keyboard', isTaken: false })
  }

  addEventListener(
    'focusin',
    (event) => {
      const [target] = event.composedPath()
      focused = target instanceof HTMLElement ? target : undefined
      isTaken = false
    },
    FIRST,
  )
  // The person or the page has left it, and not only its window. Where a frame takes the keyboard, the blur comes before this.
  const noteLeft = () => {
    if (!isTaken && focused !== activeIn(document)) focused = undefined
  }
  addEventListener('focusout', () => atEndOfScript(noteLeft), FIRST)
  addEventListener('blur', ({ target }) => {
    // From what only asks for a choice, the page may lead the person on into a frame.
    if (target !== window || !focused?.matches(':read-write') || !isInForeignFrame()) return
    isTaken = true
    // The next key would be on its way to the frame before the page can do anything, so the host holds it.
    void report({ about: 'keyboard', isTaken: true })
    // Focus can't be moved while it is moving.
    for (const end of endsOfScripts) end.deref()?.(takeBack)
  })
}
