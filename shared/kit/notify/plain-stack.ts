import { globalSlot } from '../global-slot'
import type { PageDocument, PageElement } from '../page'
import { topLayerHostSlot } from '../top-layer-host'
import { styledElement } from './styled-element'
import type { NoticeId } from './types'

/** The longest delay that a timer takes; a longer one would fire at once. */
const TIMER_MAX_MS = 2_147_483_647

interface StackedNotice {
  readonly box: PageElement
  timer?: ReturnType<typeof setTimeout>
}

const stack = () =>
  globalSlot<{ container?: PageElement; readonly notices: Map<string, StackedNotice> }>(
    'quendal.kit.plain-stack',
    () => ({
      notices: new Map(),
    }),
  )

function createContainer(document: PageDocument): PageElement {
  const container = styledElement(document, 'div', {
    position: 'fixed',
    right: '16px',
    bottom: '16px',
    'z-index': '2147483647',
    display: 'flex',
    'flex-direction': 'column',
    gap: '8px',
    // Not as wide as its content: a wider notice would move the buttons of the others.
    width: 'min(360px, 100vw - 32px)',
    font: '14px/1.4 var(--font-sans, system-ui, sans-serif)',
    'pointer-events': 'none',
  })
  container.setAttribute('data-quendal-notices', '')
  // A modal dialog hides all else from screen readers; this keeps the notices heard.
  container.setAttribute('data-radix-aria-hidden-exclude', '')
  topLayerHostSlot().listeners.add(() => place(document, container))
  return container
}

/** No z-index reaches above the browser's top layer, so the stack moves into whatever stands there. */
function place(document: PageDocument, container: PageElement): void {
  const parent = topLayerHostSlot().box ?? document.body
  if (container.parentNode !== parent) parent?.append(container)
}

/** Puts the box lowest, in place of an earlier one of this id, until its time is up. */
export function addToPlainStack(document: PageDocument, id: NoticeId, box: PageElement, durationMs: number): void {
  const state = stack()
  state.container ??= createContainer(document)
  place(document, state.container)
  removeFromPlainStack(id)

  const notice: StackedNotice = { box }
  state.notices.set(String(id), notice)
  state.container.append(box)

  const wait = (ms: number) => {
    const step = Math.min(ms, TIMER_MAX_MS)
    notice.timer = setTimeout(() => (ms > step ? wait(ms - step) : removeFromPlainStack(id)), step)
  }
  if (durationMs !== Number.POSITIVE_INFINITY) wait(durationMs)
}

export function removeFromPlainStack(id: NoticeId): void {
  const { notices } = stack()
  const notice = notices.get(String(id))
  if (!notice) return
  notices.delete(String(id))
  clearTimeout(notice.timer)
  notice.box.remove()
}

export function clearPlainStack(): void {
  for (const id of stack().notices.keys()) removeFromPlainStack(id)
}
