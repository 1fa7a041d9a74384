import type { PageDocument, PageElement } from '../../pages/page-window'
import { topLayerHostSlot } from '../../pages/top-layer-host'
import { globalSlot } from '../../values/global-slot'
import { followKeyboardInto, removeNoticeBox } from './keyboard-return'
import type { NoticeBox } from './notice-box'
import { drawStackBox, type StackBox } from './stack-box'
import type { NoticeId } from './types'

/** The longest delay that a timer takes; a longer one would fire at once. */
const TIMER_MAX_MS = 2_147_483_647
/** As many as notice cards and the shell's banners show. */
const MOST_SHOWN = 3

interface StackedNotice {
  readonly box: NoticeBox
  /** The ids of all notices that have folded into this one. */
  readonly ids: Set<string>
  readonly foldsAs: string | null
  timer?: ReturnType<typeof setTimeout>
}

interface Stack {
  drawn?: StackBox
  /** Oldest first. */
  notices: readonly StackedNotice[]
  /** Whether the person has asked for all of them. */
  expanded: boolean
}

const stack = () => globalSlot<Stack>('quendal.kit.plain-stack', () => ({ notices: [], expanded: false }))

function startStack(document: PageDocument): StackBox {
  const drawn = drawStackBox(document)
  const { container, more } = drawn
  followKeyboardInto(container)
  more.addEventListener('click', () => {
    stack().expanded = !stack().expanded
    foldOldest()
    container.scrollTop = 0
  })
  topLayerHostSlot().listeners.add(() => place(document, container))
  return drawn
}

/** No z-index reaches above the browser's top layer, so the stack moves into whatever stands there. */
function place(document: PageDocument, container: PageElement): void {
  const parent = topLayerHostSlot().box ?? document.body
  if (container.parentNode !== parent) parent?.append(container)
}

/** Leaves the newest on the screen, and of the others a button that says how many they are. */
function foldOldest(): void {
  const state = stack()
  if (!state.drawn) return
  const { container, more } = state.drawn
  const older = state.notices.slice(0, -MOST_SHOWN)
  if (older.length === 0) state.expanded = false
  // One that has the keyboard stays.
  const { activeElement } = container.ownerDocument
  const folded = state.expanded ? [] : older.filter(({ box }) => !box.element.contains(activeElement))
  for (const notice of state.notices) {
    notice.box.element.style.setProperty('display', folded.includes(notice) ? 'none' : '')
  }

  more.textContent = state.expanded ? 'Show fewer' : `${folded.length} more`
  more.setAttribute('aria-expanded', String(state.expanded))
  if (!state.expanded && folded.length === 0) removeNoticeBox(more)
  else if (!more.isConnected) container.prepend(more)
}

interface PlainNotice {
  readonly id: NoticeId
  readonly box: NoticeBox
  readonly durationMs: number
  /** Equal for notices that may share one box; null for one that stays alone. */
  readonly foldsAs: string | null
}

/** Puts the notice lowest, in place of an earlier one of its id, until its time is up. */
export function addToPlainStack(document: PageDocument, { id, box, durationMs, foldsAs }: PlainNotice): void {
  const state = stack()
  state.drawn ??= startStack(document)
  const { container } = state.drawn
  place(document, container)
  removeFromPlainStack(id)

  const twin = state.notices.find((each) => foldsAs !== null && each.foldsAs === foldsAs)
  const notice: StackedNotice = { box, foldsAs, ids: new Set([...(twin?.ids ?? []), String(id)]) }
  if (twin) takeAway(twin)
  box.showCount(notice.ids.size)
  state.notices = [...state.notices, notice]
  container.append(box.element)
  // Without a control inside, the keyboard could not scroll it.
  if (box.text.scrollHeight > box.text.clientHeight) box.text.setAttribute('tabindex', '0')
  foldOldest()
  container.scrollTop = container.scrollHeight

  const wait = (ms: number) => {
    const step = Math.min(ms, TIMER_MAX_MS)
    notice.timer = setTimeout(() => (ms > step ? wait(ms - step) : takeAway(notice)), step)
  }
  if (durationMs !== Number.POSITIVE_INFINITY) wait(durationMs)
}

function takeAway(notice: StackedNotice): void {
  const state = stack()
  state.notices = state.notices.filter((each) => each !== notice)
  clearTimeout(notice.timer)
  removeNoticeBox(notice.box.element)
  foldOldest()
}

export function removeFromPlainStack(id: NoticeId): void {
  const notice = stack().notices.find(({ ids }) => ids.has(String(id)))
  notice?.ids.delete(String(id))
  if (notice?.ids.size === 0) takeAway(notice)
  else notice?.box.showCount(notice.ids.size)
}

export function clearPlainStack(): void {
  for (const notice of stack().notices) takeAway(notice)
}
