import type { othersChanges } from '@quendal/kit/others-changes'
import type { addOnce } from '@quendal/kit/presses/add-once'
import type { keepTabOrder } from '@quendal/kit/presses/tab-order'
import type { faceRules } from '@quendal/kit/run-button/faces'
import type { failureWords } from '@quendal/kit/run-button/failure-words'
import type { spendingRules } from '@quendal/kit/run-button/spending'
import type { wordsBefore } from '@quendal/kit/words-before'
import type { renderBlockTracker } from '@quendal/rich-content/html/sandbox/render-blocks/tracker'
import type { WrittenHandler } from '../bridge/written-handlers'
import type { actingMarkup } from './acting-markup'
import type { connectToHost } from './connect-to-host'
import type { dropCutAddresses } from './cut-addresses'
import type { dayFormats } from './day-formats'
import type { embedBlocks } from './embed-blocks'
import type { handOnAsWritten } from './handed-on-texts'
import type { inertTexts } from './inert-texts'
import type { keepToOwnScripts } from './keep-to-own-scripts'
import type { keepTypedFields } from './kept-fields'
import type { holdMovedPlaces } from './moved-places'
import type { ownChanges } from './own-changes'
import type { plainStyles } from './plain-styles'
import type { reportPageErrors } from './report-page-errors'
import type { keepRowLooks } from './row-looks'
import type { runButtons } from './run-buttons'
import type { runWrittenHandlers } from './run-handlers'
import type { runModel } from './run-model'
import type { followTypedRow } from './typed-rows'
import type { TypedWord, typedWords } from './typed-words'
import type { keepWordsInPlace } from './words-over-others'

interface PageApiSettings {
  readonly nonce: string
  readonly prefix: string
  readonly members: readonly string[]
  readonly version: number
  readonly joiners: string
  /** Whether it may have elements of its own. */
  readonly makesElements: boolean
  readonly handlers: readonly WrittenHandler[]
  /** Whether the page says so of frames of its own. */
  readonly framesRunScripts: boolean
}

/** The functions that make up the API. They are handed in, since all of it travels as text and can import nothing. */
interface PageApiParts {
  readonly actingMarkup: typeof actingMarkup
  readonly plainStyles: typeof plainStyles
  readonly inertTexts: typeof inertTexts
  readonly connectToHost: typeof connectToHost
  readonly reportPageErrors: typeof reportPageErrors
  readonly dropCutAddresses: typeof dropCutAddresses
  readonly embedBlocks: typeof embedBlocks
  readonly dayFormats: typeof dayFormats
  readonly runButtons: typeof runButtons
  readonly runModel: typeof runModel
  readonly typedWords: typeof typedWords
  readonly holdMovedPlaces: typeof holdMovedPlaces
  readonly keepTabOrder: typeof keepTabOrder
  readonly addOnce: typeof addOnce
  readonly othersChanges: typeof othersChanges
  readonly ownChanges: typeof ownChanges
  readonly keepTypedFields: typeof keepTypedFields
  readonly followTypedRow: typeof followTypedRow
  readonly handOnAsWritten: typeof handOnAsWritten
  readonly keepRowLooks: typeof keepRowLooks
  readonly keepToOwnScripts: typeof keepToOwnScripts
  readonly runWrittenHandlers: typeof runWrittenHandlers
  readonly keepWordsInPlace: typeof keepWordsInPlace
  readonly wordsBefore: typeof wordsBefore
  readonly failureWords: typeof failureWords
  readonly faceRules: typeof faceRules
  readonly spendingRules: typeof spendingRules
  readonly renderBlockTracker: typeof renderBlockTracker
}

type Listener = (message: never) => void

/** Defines `orvek`, by which a framed page reaches its applet. */
export function pageApi(settings: PageApiSettings, parts: PageApiParts): void {
  parts.keepToOwnScripts(document, settings.framesRunScripts)
  parts.runWrittenHandlers(document, settings.handlers)
  parts.dropCutAddresses()
  const phrases = new Set<string>()
  parts.keepWordsInPlace(document, settings.joiners, phrases)
  const beforeNews = [
    parts.holdMovedPlaces(document),
    parts.keepTabOrder(document),
    parts.keepRowLooks(document, settings.joiners),
  ]
  const host = parts.connectToHost(
    settings,
    () => {
      for (const note of beforeNews) note()
    },
    parts.inertTexts(
      settings.joiners,
      parts.actingMarkup(document, settings.joiners, settings.makesElements, parts.plainStyles(document)),
      phrases,
    ),
  )
  parts.reportPageErrors(host)
  const ownUpdates = parts.ownChanges()
  const { calendarDay, formatDay } = parts.dayFormats()
  type Row = Readonly<Record<string, unknown>> & { readonly _id: string; readonly _version: number }
  const followOthers = parts.othersChanges<Row>(document, formatDay)
  const others = followOthers()
  const typedFields = parts.keepTypedFields(document, parts.wordsBefore, ownUpdates, followOthers.handOn)
  parts.followTypedRow(document, parts.wordsBefore, ownUpdates.namesRow, typedFields)
  parts.handOnAsWritten(document, settings.joiners)
  const typed = parts.typedWords(document, (words) => host.tell('typed', { words }), parts.wordsBefore)
  host.on('typed', (message: { words: readonly TypedWord[] }) => typed.bringBack(message.words))
  const words = parts.failureWords()
  const layoutListeners: Listener[] = []
  let shownLayout: unknown = null
  host.on('layout', ({ type: _, ...layout }: { type: string }) => {
    shownLayout = layout
    for (const listener of layoutListeners) listener(layout as never)
  })

  /** What was asked for since the first half of the latest press, which may be a double one. */
  const asked = new Map<string, Promise<unknown>>()
  let isSecondHalf = false
  const notePress = (isSecond: boolean) => {
    isSecondHalf = isSecond
    if (!isSecondHalf) asked.clear()
    // By then the page has heard of the click, and of the form that it sends.
    setTimeout(() => {
      isSecondHalf = false
    })
  }
  const notTypedInto = /^(button|checkbox|color|file|image|radio|range|reset|submit)$/
  let lastKey = { key: '', at: 0 }
  let isSecondKey = false
  const noteKey = (press: KeyboardEvent) => {
    const { key, repeat } = press
    // A component's field is within it.
    const [target] = press.composedPath()
    // The engine dates some presses with 0.
    const at = press.timeStamp || performance.now()
    const isSoon = key === lastKey.key && at - lastKey.at <= 400
    const isPressKey = key === 'Enter' || key === ' '
    isSecondKey = isPressKey && (repeat || isSoon)
    // A barcode scanner types within milliseconds. Its blanks and its Enter are meant for fields, and for no button.
    const isField = target instanceof HTMLInputElement && !notTypedInto.test(target.type)
    const isScanned = isPressKey && lastKey.key?.length === 1 && at - lastKey.at <= 25 && !isField
    lastKey = { key, at }
    notePress(isSecondKey)
    // The engine presses a button, or sends a form, for every repeat of a held Enter.
    const takesLines = target instanceof HTMLElement && (target.localName === 'textarea' || target.isContentEditable)
    if ((isScanned || (key === 'Enter' && repeat)) && !takesLines) press.preventDefault()
  }
  addEventListener('keydown', noteKey, true)
  // A space presses as it comes up.
  addEventListener('keyup', () => isSecondKey && notePress(true), true)
  // The click of a key has no count.
  addEventListener('click', ({ detail }) => detail > 0 && notePress(detail > 1), true)
  /** A double press wants once what costs something, also where the answer comes between its halves. */
  function callOnce(method: string, args: readonly unknown[]): Promise<unknown> {
    if (takesTyped(args[1])) typedFields.forget()
    let text = ''
    try {
      text = JSON.stringify([method, args])
    } catch {
      // The call says what is wrong with it.
    }
    const answer = (isSecondHalf && asked.get(text)) || host.call(method, args)
    asked.set(text, answer)
    return answer
  }

  for (const type of ['pointerdown', 'click', 'keydown', 'change']) addEventListener(type, ownUpdates.drawNumbers, true)
  /** The page may change the rows that it is given, and draws them first. */
  const noteRows = (rows: readonly Row[]) => {
    const read = rows.map((row) => ({ ...row }))
    for (const row of rows) ownUpdates.noteRow(row)
    setTimeout(() => others.noteRows(read))
  }
  /** Whoever only pauses goes on typing. A page may also take a code as soon as it is whole, and counts what it stands for. */
  function takesTyped(given: unknown): boolean {
    const { type = '', target } = window.event ?? {}
    if (type !== 'input') return /^(change|submit|blur|focusout|keydown|click)$/.test(type)
    const text = String((target as HTMLInputElement).value).trim()
    const isIt = (value: unknown) => String(value).trim() === text || value === Number(text.replace(',', '.'))
    return !Object.values(given ?? {}).some(isIt)
  }
  async function update(alias: unknown, row: unknown, given: Row, ...more: unknown[]): Promise<unknown> {
    const id = typeof row === 'string' ? row : (row as Row | undefined)?._id
    if (id === undefined) return host.call('update', [alias, row, given, ...more])
    const [read, ...options] = typeof row === 'string' ? more : [(row as Row)._version, ...more]
    // Pages also keep it in their markup.
    const version = typeof read === 'string' && /^\d+$/.test(read) ? Number(read) : read
    const { patch, typedOn } = others.meantValues(id, given, typeof version === 'number' ? version : undefined)
    if (takesTyped(given)) typedFields.forget(window.event?.target)
    if (given && patch !== given && Object.keys(patch).length === 0) return host.call('row', [alias, id])
    // Pages go on with the row that they have read first. Neither their own changes of it nor others' elsewhere are in the way.
    const isPlain = given && options.length === 0 && typeof version === 'number'
    async function send(): Promise<unknown> {
      const base = typedOn ?? (isPlain ? others.presentRow(id as string, version, patch) : undefined)
      const saved = await host.call(
        'update',
        base ? [alias, base, patch, ...options] : [alias, id, patch, version, ...options],
      )
      if ((saved as Row | null)?._id === id) others.noteSaved({ ...(saved as Row) }, patch)
      return saved
    }
    try {
      return await (options.length > 0 ? send() : ownUpdates.save(row as Row, patch, send))
    } catch (refusal) {
      others.noteRefused(id, patch)
      throw refusal
    }
  }

  const add = parts.addOnce()((...args: unknown[]) => host.call('create', args))
  const added = new WeakSet<Promise<unknown>>()
  /** What goes on after it would show the row once more, so it does so for the first press alone. */
  function create(...args: unknown[]): Promise<unknown> {
    if (takesTyped(args[1])) typedFields.forget()
    const adding = add(...args)
    if (added.has(adding)) return new Promise(() => {})
    added.add(adding)
    return adding
  }

  const own: Readonly<Record<string, unknown>> = {
    __bridge: settings.version,
    calendarDay,
    formatDay,
    embed: parts.embedBlocks(host, parts.renderBlockTracker),
    runButton: parts.runButtons(host, parts.runModel(), parts.faceRules(words), parts.spendingRules(words)),
    /** How the page is shown. A listener hears of each change. */
    layout(listener?: Listener) {
      if (listener) layoutListeners.push(listener)
      return shownLayout
    },
    /** Resolves with what ends the subscription. */
    async subscribe(alias: string, listener: Listener) {
      const { subscriptionId } = (await host.call('subscribe', [alias])) as { subscriptionId: string }
      const stop = host.follow(subscriptionId, (news) => {
        typedFields.noteNews()
        listener(news)
      })
      return () => {
        stop()
        return host.call('unsubscribe', [subscriptionId])
      }
    },
    async rows(...args: unknown[]) {
      typedFields.noteAsked()
      const told = (await host.call('rows', args)) as { readonly rows: readonly Row[] }
      noteRows(told.rows)
      return told
    },
    async row(...args: unknown[]) {
      typedFields.noteAsked()
      const told = (await host.call('row', args)) as Row | null
      if (told) noteRows([told])
      return told
    },
    update,
    create,
    action: (...args: unknown[]) => callOnce('action', args),
    async job(...args: unknown[]) {
      const run = (await callOnce('job', args)) as { ref: unknown; subscriptionId: string; into: unknown }
      return {
        ...run,
        /** Hears what happens in the run, from its beginning. */
        on: (listener: Listener) => host.follow(run.subscriptionId, listener),
        /** What came of it, once it has ended. With a value, that is what is saved. */
        result: (...value: unknown[]) => host.call('jobResult', [run.ref, value.length > 0 ? { value: value[0] } : {}]),
        answer: (answers: unknown) => host.call('jobAnswer', [run.ref, answers]),
      }
    },
  }
  const members = settings.members.map((name): [string, unknown] => [
    name,
    own[name] ?? ((...args: unknown[]) => host.call(name, args)),
  ])
  Object.assign(window, { orvek: Object.fromEntries(members) })
}
