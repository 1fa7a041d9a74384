import { isAbort } from '../../failures/is-abort'
import { isQuietAnswer } from '../../failures/quiet-answer'
import { sideBySide } from '../../texts/text-direction'
import { countErrorNotice, errorNoticeCount } from '../error-notice-count'
import { plainNoticeText } from '../notice-text'
import { hostMethod, someHostHas } from './hosts'
import { showPlainNotice } from './plain-notice'
import { clearPlainStack, removeFromPlainStack } from './plain-stack'
import { type NoticeKind, newNoticeId } from './state'
import type {
  NoticeId,
  ToastButton,
  ToastLevel,
  ToastOptions,
  ToastPeek,
  ToastPromiseMessages,
  ToastRecord,
} from './types'

const QUIET_ID = 'quendal-quiet'
const PEEK_ITEMS_NAMED = 5

const cleaned = (value: unknown) => (typeof value === 'string' ? plainNoticeText(value, { links: 'name' }) : value)

function cleanedOptions(options: ToastOptions): ToastOptions {
  const { description, remedy } = options
  return {
    ...options,
    ...(typeof description === 'string' && { description: cleaned(description) }),
    ...(typeof remedy === 'string' && { remedy: cleaned(remedy) }),
  }
}

const isQuiet = (message: unknown, options?: ToastOptions) =>
  isQuietAnswer(message) || isQuietAnswer(options?.description)

/** Lets a host show a notice. A plain one of the same id, drawn before there was a host, is replaced by it. */
function throughHost(kind: NoticeKind, id: ToastOptions['id'], show: () => unknown): NoticeId {
  if (id != null) removeFromPlainStack(id)
  const answer = show()
  return typeof answer === 'string' || typeof answer === 'number' ? answer : (id ?? newNoticeId(kind))
}

/** Tells the person that what they asked for has failed. Answers the number of the notice, when one was shown. */
export async function tellFailure(error: unknown): Promise<number | undefined> {
  if (isQuietAnswer(error)) return undefined
  const description = await import('../../failures/error-sentences').then(
    ({ errorSentenceOf }) => errorSentenceOf(error),
    // The sentences could not load. The title says enough.
    () => null,
  )
  const noticesBefore = errorNoticeCount()
  toast.error("That didn't go through", description ? { description } : undefined)
  return errorNoticeCount() > noticesBefore ? errorNoticeCount() : undefined
}

/** The notice has gone by the time that its "Undo" may fail, so another one tells. */
async function runButton(button: ToastButton): Promise<void> {
  const noticesBefore = errorNoticeCount()
  try {
    await button.onClick()
  } catch (error) {
    console.error(`[quendal] "${button.label}" failed`, error)
    if (!isAbort(error) && errorNoticeCount() === noticesBefore) await tellFailure(error)
  }
}

function showOwnNotice(level: ToastLevel, message: unknown, options: ToastOptions = {}): NoticeId {
  const toldButton = (button: ToastButton | undefined) =>
    typeof button?.onClick === 'function' ? { ...button, onClick: () => runButton(button) } : button
  const buttons = { action: toldButton(options.action), cancel: toldButton(options.cancel) }
  return showPlainNotice(level, message, { ...options, ...buttons })
}

function notice(level: ToastLevel, rawMessage: unknown, rawOptions?: ToastOptions): NoticeId {
  const message = cleaned(rawMessage)
  const options = rawOptions && cleanedOptions(rawOptions)
  if (isQuiet(message, options)) return options?.id ?? QUIET_ID
  if (level === 'error') countErrorNotice()

  const show = hostMethod(level) ?? (level === 'message' ? hostMethod('info') : undefined)
  if (show) return throughHost('notice', options?.id, () => show(message, options))
  return showOwnNotice(level, message, options)
}

const noticeAt = (level: ToastLevel) => (message: unknown, options?: ToastOptions) => notice(level, message, options)

/** A refusal that tells the person what to do. What is no sentence cannot guide, and is an error. */
function guidance(message: unknown, options?: ToastOptions): NoticeId {
  if (typeof message !== 'string' || typeof (options?.description ?? '') !== 'string') {
    return notice('error', message, options)
  }
  return notice(someHostHas('guidance') ? 'guidance' : 'warning', message, options)
}

/** A notice that stays until one with its id replaces it, or it is dismissed. */
function loading(message: unknown, options?: ToastOptions): NoticeId {
  if (isQuiet(message, options)) return options?.id ?? QUIET_ID
  const show = hostMethod('loading')
  if (show) return throughHost('loading', options?.id, () => show(message, options))

  const id = options?.id ?? newNoticeId('loading')
  const staying = { ...options, id, duration: options?.duration ?? Number.POSITIVE_INFINITY }
  const showInfo = hostMethod('info')
  if (showInfo) throughHost('loading', id, () => showInfo(message, staying))
  else showOwnNotice('info', message, staying)
  return id
}

/** Tells of work while it runs and of how it ended. The caller gets its own promise back, rejection and all. */
function promise<Value>(work: Promise<Value>, messages: ToastPromiseMessages<Value>): Promise<Value> {
  const show = hostMethod('promise')
  if (show) {
    show(work, messages)
    return work
  }
  const id = loading(messages.loading)
  const tell = <Result>(level: ToastLevel, words: string | ((result: Result) => string), result: Result) => {
    // Where no notice replaces the loading one, it would stay for good.
    try {
      const message = typeof words === 'function' ? words(result) : words
      if (isQuietAnswer(message)) dismiss(id)
      else notice(level, message, { id })
    } catch (error) {
      dismiss(id)
      console.error('[@quendal/kit/notify] the end of a promise could not be told', error)
    }
  }
  work.then(
    (value) => tell('success', messages.success, value),
    (reason: unknown) => tell('error', messages.error, reason),
  )
  return work
}

/** A notice about one record; a later one about the same record replaces it. */
function record(level: ToastLevel, subject: ToastRecord, message: unknown, options?: ToastOptions): void {
  const id = options?.id ?? `record:${subject.type}:${subject.id}`
  const show = hostMethod('record')
  if (show) throughHost('notice', id, () => show(level, subject, message, options))
  else toast[level](message, { ...options, id })
}

function peekDescription({ subtitle, items = [] }: ToastPeek): string {
  const named = items
    .slice(0, PEEK_ITEMS_NAMED)
    .map(({ text }) => text)
    .filter(Boolean)
  const more = items.length > PEEK_ITEMS_NAMED ? ` +${items.length - PEEK_ITEMS_NAMED} more` : ''
  return [subtitle, sideBySide(named, ', ') + more].filter(Boolean).join(' · ')
}

/** A notice with a short list of what it is about. */
function peek(content: ToastPeek): NoticeId {
  const { title, level, id, duration } = content
  if (isQuietAnswer(title)) return id ?? QUIET_ID
  const show = hostMethod('peek')
  if (show) return throughHost('peek', id, () => show(content))

  const description = peekDescription(content)
  return toast[level](title, {
    ...(description && { description }),
    ...(id !== undefined && { id }),
    ...(duration !== undefined && { duration }),
  })
}

/** Takes a notice away; without an id, all of them. */
function dismiss(id?: NoticeId | null): void {
  // Also with a host: it may have come after the notice, or lack the method of its level.
  if (id == null) clearPlainStack()
  else removeFromPlainStack(id)
  hostMethod('dismiss')?.(id)
}

/** The one way to tell the person something. The newest registered host draws it, else the plain stack. */
export const toast = {
  message: noticeAt('message'),
  success: noticeAt('success'),
  info: noticeAt('info'),
  warning: noticeAt('warning'),
  error: noticeAt('error'),
  guidance,
  loading,
  promise,
  record,
  peek,
  dismiss,
}
