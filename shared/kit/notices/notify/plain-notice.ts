/*
 * Shows a notice by the kit's own means: a console line, a box on the page, or both. The texts are
 * joined first, then logged, and only a page with a body gets a box, which the plain stack places,
 * times and removes. The id is returned on either path, so a caller can use it without knowing
 * whether something was drawn.
 */
import { pageWindow } from '../../pages/page-window'
import { textOf } from '../../values/unknown-value'
import { drawNoticeBox } from './notice-box'
import { addToPlainStack, removeFromPlainStack } from './plain-stack'
import { newNoticeId, notifyState } from './state'
import type { NoticeId, ToastLevel, ToastOptions } from './types'

const DEFAULT_MS = 4000
/** A failure takes longer to read than a "Saved". */
const FAILURE_MIN_MS = 6000

export function noticeDurationMs(level: ToastLevel, asked = DEFAULT_MS): number {
  // The minimum only lengthens: an error that asks for 1000 stays 6000, a success that asks for
  // 1000 keeps it, and an infinite duration stays infinite.
  return Math.max(asked, level === 'error' || level === 'warning' ? FAILURE_MIN_MS : 0)
}

const NO_HOST_WARNING =
  "[@quendal/kit/notify] No host registered a toast, so notices draw the kit's plain notice. Register one with registerToast(...) from @quendal/kit/notify (or through a package's host: configureChat({ notify }), configureRichContent({ toast }), configureFilesHost({ notify }))."

/** Draws a notice that no host took. Outside a page it is only a console line. */
export function showPlainNotice(level: ToastLevel, message: unknown, options?: ToastOptions): NoticeId {
  const state = notifyState()
  if (!state.announced) console.warn(NO_HOST_WARNING)
  // Kept in the shared state, so the warning comes once and not with each notice.
  state.announced = true

  const document = pageWindow()?.document
  const title = textOf(message)
  const detail = [options?.description, options?.remedy].filter(Boolean).map(textOf).join(' ')
  const line = `[quendal] ${title}${detail && ` — ${detail}`}`
  if (level === 'error') console.error(line)
  else if (level === 'warning') console.warn(line)
  else if (!document?.body) console.info(line)

  const id = options?.id ?? newNoticeId('notice')
  if (!document?.body) return id

  const content = { id, level, title, detail, action: options?.action, cancel: options?.cancel }
  const box = drawNoticeBox(document, content, () => removeFromPlainStack(id))
  const durationMs = noticeDurationMs(level, options?.duration)
  // Each "Undo" undoes something else, and each "Uploading" has an end of its own.
  const mayFold = !options?.action && !options?.cancel && durationMs !== Number.POSITIVE_INFINITY
  // JSON keeps the parts distinct; plainly joined, "ab" with "c" would equal "a" with "bc".
  addToPlainStack(document, { id, box, durationMs, foldsAs: mayFold ? JSON.stringify([level, title, detail]) : null })
  return id
}
