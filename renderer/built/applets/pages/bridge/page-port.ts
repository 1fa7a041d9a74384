// Serves one document of a framed page. What arrives here was written by a stranger.
import { type AppletReport, toAppletError } from '@quendal/applets/contract'
import type { StaleWriteFacts } from '@quendal/data/results/refusals'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { FrameRenderBlocks } from '@quendal/rich-content/html/sandbox/html-frame/frame-render-blocks'
import type { InboundHoleMessage, OutboundHoleMessage } from '@quendal/rich-content/html/sandbox/render-blocks/messages'
import { isWritable } from '@quendal/rich-content/html/sandbox/render-blocks/requests'
import { handlePageCall, notJson, tokenRefused, unknownCall } from '../calls/handle-page-call'
import { leadCall } from '../calls/lead'
import { refuse } from '../calls/refuse'
import { retryStaleUpdate } from '../calls/writes'
import type { AppletPageData, PageSurroundings } from '../page'
import { PageVisit } from '../visit'
import { isTokenKey } from './find-secrets'
import { holeMessageForPage } from './hole-messages'
import { inTurns } from './in-turns'
import {
  callName,
  changedFieldsIn,
  isPageCall,
  isRefusal,
  type PageCallAnswer,
  type PageCallError,
  PREFIX,
} from './messages'
import { type PageError, PageErrorLog, readPageError } from './page-errors'
import { textsAsWritten } from './texts-as-written'
import { wholeNames } from './whole-names'

export interface CallFailure {
  readonly code: string
  readonly message: string
  readonly refused: boolean
  /** What the call was given, where that can be written down. */
  readonly args?: unknown
}

export interface FailureExtras {
  /** The fields that somebody else has changed. */
  readonly fields?: readonly string[]
  /** Does the same once more, over what the person has been told of. */
  readonly retry?: () => Promise<PageCallAnswer>
}

export interface PagePortOptions {
  /** Absent for a page that belongs to no applet. */
  readonly data?: AppletPageData
  readonly surroundings?: PageSurroundings
  readonly renderBlocks?: FrameRenderBlocks
  /** Whether a person is using the frame at this moment. */
  readonly isInUse: () => boolean
  /** Whether a press in the frame pays for one act. */
  readonly takePress: () => Promise<boolean>
  /** When the person last pressed something in the frame. */
  readonly lastPress: () => number
  readonly onPageError?: (error: PageError) => void
  readonly onCallFailed?: (method: string, failure: CallFailure, extras?: FailureExtras) => void
}

const HOLE_TYPES: readonly InboundHoleMessage['type'][] = [
  'render-block-open',
  'render-block-view',
  'render-block-close',
  'render-block-focus',
]
const CALL_KEYS = ['type', 'id', 'method', 'args']
const MOST_REPORTS = 20
/** Whoever asked for one of these believes that it was done, so its failure is told even when the page has gone. */
const CHANGES = ['create', 'update', 'archive', 'restore', 'attachFiles', 'action', 'lead']
/** What a page tries of this before anybody has used it is nobody's wish, so nobody is told that it was refused. */
const NEEDING_PRESSES = ['permission_denied', 'caller_not_allowed']

const NO_BLOCKS = "This page can't show blocks here yet."
const NO_TABLES = refuse('no_tables', 'This page has no tables of its own.')

/** An applet that shows itself would never stop. */
function openProblem({ record }: AppletPageData, block: unknown): string | undefined {
  const isItself = fieldOf(block, 'type') === 'applet' && fieldOf(block, 'id') === record.id
  return isItself ? 'This Applet is already open around this place.' : undefined
}

/** What the page has made of the texts that it was told. */
const asWritten = (sent: unknown) => (isWritable(sent) ? textsAsWritten(sent) : sent)

/** What others write after the last refusal is refused anew: the person may press long after they were told. */
function retryOf(data: AppletPageData, args: readonly unknown[], refusal: StaleWriteFacts | null) {
  let theirs = refusal
  return async () => {
    const result = await retryStaleUpdate(data, args, theirs)
    if (!result.ok) theirs = result.error.theirs ?? theirs
    return result
  }
}

export function servePagePort(port: MessagePort, options: PagePortOptions): () => void {
  const { data, surroundings = {}, renderBlocks, onPageError, onCallFailed } = options
  const errors = new PageErrorLog()
  const reported = new Set<string>()
  const visit = data && new PageVisit(data.channel, options.isInUse, options.takePress, options.lastPress)
  let isOpen = true

  const post = (message: Readonly<Record<string, unknown>>) => {
    if (isOpen) port.postMessage(message)
  }
  const tellHole = (message: OutboundHoleMessage) => post(holeMessageForPage(message))

  function report(error: AppletReport): void {
    try {
      data?.channel.reportError(error)
    } catch {
      // The person sees the error in any case.
    }
  }

  function takePageError(message: unknown): void {
    const error = readPageError(message)
    const added = error && errors.add(error)
    if (!added) return
    const { kind, message: text, where } = added.error
    onPageError?.(added.error)
    if (!added.isNew) return
    report({ code: `page_${kind}`, message: text, retryable: false, where: `page:${kind}${where && ` ${where}`}` })
  }

  function takeHoleMessage(type: InboundHoleMessage['type'], payload: Readonly<Record<string, unknown>>): void {
    const { holeId, block } = payload
    const isOpening = type === 'render-block-open' && typeof holeId === 'string'
    if (!renderBlocks) {
      if (isOpening) tellHole({ type: 'render-block-state', holeId, state: 'unsupported', sentence: NO_BLOCKS })
      return
    }
    const sentence = isOpening && data && openProblem(data, block)
    if (sentence) tellHole({ type: 'render-block-state', holeId, state: 'refused', sentence })
    else renderBlocks.receive(type, isOpening ? { ...payload, block: asWritten(block) } : payload)
  }

  function answerTo(message: Readonly<Record<string, unknown>>): PageCallAnswer | Promise<PageCallAnswer> {
    const { method, args } = message
    const odd = Object.keys(message).find((key) => !CALL_KEYS.includes(key))
    if (odd !== undefined) {
      return isTokenKey(odd)
        ? tokenRefused(method, odd)
        : refuse('unknown_field', `A page call carries only its method and arguments; "${odd}" was refused.`)
    }
    // A small value whose parts are shared can take billions of steps to write out.
    if (!isWritable(args)) return notJson(method)
    if (method === 'lead') return leadCall(surroundings, Array.isArray(args) ? args : [])
    if (data && visit) return handlePageCall({ data, surroundings, visit }, method, args)
    return isPageCall(method) ? NO_TABLES : unknownCall(method)
  }

  function tellFailure(method: string, args: unknown, error: PageCallError): void {
    const { code, message, theirs } = error
    if (NEEDING_PRESSES.includes(code) && visit?.hasBeenUsed === false) return
    const refused = isRefusal(error)
    // What the page has only tried changes nothing, and what it wants by itself is nobody's wish.
    const canRetry = theirs !== undefined && visit?.hasBeenUsed && Array.isArray(args)
    if (!(refused && method === 'open')) {
      onCallFailed?.(
        method,
        { code, message, refused, ...(isWritable(args) && { args }) },
        data && canRetry ? { fields: changedFieldsIn(error), retry: retryOf(data, args, theirs) } : undefined,
      )
    }
    const key = JSON.stringify([method, code, message])
    if (refused || reported.has(key) || reported.size >= MOST_REPORTS) return
    reported.add(key)
    report({ code, message, retryable: false, where: `page:call orvek.${method}` })
  }

  async function takeCall(message: Readonly<Record<string, unknown>>): Promise<void> {
    const { id, method } = message
    const args = asWritten(message.args)
    let result = await answerTo({ ...message, args })
    if (result.ok) {
      try {
        post({ type: `${PREFIX}answer`, id, ok: true, data: result.data })
        return
      } catch (thrown) {
        // It holds something that cannot travel.
        result = { ok: false, error: toAppletError(thrown) }
      }
    }
    const called = callName(method)
    if (!isOpen && !CHANGES.includes(called)) return
    const { code, message: words } = result.error
    tellFailure(called, args, result.error)
    post({ type: `${PREFIX}answer`, id, ok: false, error: { code, message: words } })
  }

  function take(message: Readonly<Record<string, unknown>>): void {
    const { type, ...payload } = message
    if (type === `${PREFIX}error`) {
      if (isWritable(payload)) takePageError(payload)
      return
    }
    const hole = HOLE_TYPES.find((one) => PREFIX + one === type)
    if (hole) takeHoleMessage(hole, payload)
    else if (type === `${PREFIX}call` && typeof message.id === 'number') void takeCall(message)
  }

  const turns = inTurns(take)
  port.onmessage = ({ data: message }) => {
    if (isRecord(message)) turns.add(message)
  }
  const detachBlocks = renderBlocks?.attach(tellHole)
  const toldOf = wholeNames()
  const stopEvents = data?.channel.receive(({ subscriptionId, payload }) => {
    if (!visit?.hears(subscriptionId)) return
    for (const told of toldOf(subscriptionId, payload)) {
      post({ type: `${PREFIX}event`, subscriptionId, payload: told })
    }
  })

  return () => {
    isOpen = false
    turns.stop()
    detachBlocks?.()
    stopEvents?.()
    visit?.end()
    port.onmessage = null
    port.close()
  }
}
