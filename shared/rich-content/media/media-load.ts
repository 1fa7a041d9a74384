/*
 * Brings one medium to the page and keeps a view of how far it has come. The constructor asks the
 * client for an address; `start` reads the bytes if the view is blob-backed and looks for a better
 * address; `onLoadError` leads to a new load, a healed address or a final failure. Later changes
 * of state go through `#set`, which makes the view anew and tells the subscribers. `tell` has to
 * come before `start`, or the report of a refusal met in the constructor is lost. Late answers are
 * known by `#run` and `#reads`, counters that rise when earlier work no longer matters.
 */
import { formatDuration } from '@quendal/kit/format-time'
import { createListeners } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'
import type { HealAttempt, MediaBytes, MediaClient, MediaRef, MediaResolution, RecoveryAnswer } from './media-client'
import type { MediaFailure } from './media-host-ports'
import { isWebMediaUrl, mediaRefLabel } from './media-refs'

const BYTES_LIMIT_MS = 20_000
/**
 * Goes into both the report and the error that is shown; 20_000 ms reads `20s`.
 */
const LIMIT = formatDuration(BYTES_LIMIT_MS, { style: 'compact' })

/** What the element that shows the media needs. */
export interface MediaSrcState {
  readonly src: string | null
  readonly loading: boolean
  readonly failed: boolean
  /** Such as `deleted` or `not_found`; `blob` when no bytes came, `element-load` when the element gave up. */
  readonly failureReason: string | null
  readonly error: string | null
  /** Another number has the element load anew. */
  readonly retryKey: number
  /** The address stands for bytes that were read through the client. */
  readonly blobBacked: boolean
  readonly resolution: MediaResolution | null
}

interface State {
  readonly resolution: MediaResolution | null
  /** Why the media can't be had. */
  readonly refusal?: string
  readonly bytes?: MediaBytes
  /**
   * True from the constructor on, so blob-backed media show as loading even before `start`. It
   * stays true past the time limit, as the bytes may yet come.
   */
  readonly isReading: boolean
  readonly readFailure?: { readonly reason: string; readonly message: string }
  /** What the client gave in place of an address that had failed. */
  readonly healed?: string
  readonly hasFailed: boolean
  readonly reloads: number
  readonly retries: number
}

interface MediaLoadListener {
  report(failure: MediaFailure): void
  /** The failure is final. */
  onTerminal?(event: unknown): void
}

const UNAVAILABLE: Readonly<Record<string, string>> = {
  FileNotFoundError: 'not_found',
  FileDeletedError: 'deleted',
  FileAccessDeniedError: 'access_denied',
  FileNotPreviewableError: 'not_previewable',
}

/**
 * Name and code have to agree: `FileDeletedError` with code `deleted` gives `deleted`. With
 * another code it gives nothing, and the failure is reported as an ordinary `blob` one.
 */
function unavailabilityOf(error: unknown): string | undefined {
  const reason = UNAVAILABLE[String(fieldOf(error, 'name'))]
  return reason && fieldOf(error, 'code') === reason ? reason : undefined
}

function statusOf(error: unknown): number | undefined {
  return [fieldOf(error, 'status'), fieldOf(error, 'statusCode')].find(isFiniteNumber)
}

/**
 * One medium on its way to the page: asks the client where it lies, reads it, and when the element can't load it, has the
 * client mend that before a failure shows. Whatever answers too late is dropped.
 */
export class MediaLoad {
  #state: State
  #view: MediaSrcState
  readonly #listeners = createListeners('[rich-content] a view of a medium threw')
  /** Answers to an earlier run count no more. */
  #run = 0
  /**
   * Rises whenever bytes are dropped, so a read can be outdated within the same run, as after a
   * re-read that the client approved.
   */
  #reads = 0
  #attempts = 0
  /**
   * While true, further errors from the element start no second mending.
   */
  #isMending = false
  #bytesTimer?: ReturnType<typeof setTimeout>
  /**
   * Kept for the report in `#begin`, since no listener has been told yet when the constructor
   * resolves.
   */
  #refusalMessage = ''
  #listener: MediaLoadListener = { report() {} }

  constructor(
    private readonly client: MediaClient,
    private readonly ref: MediaRef | null,
    private readonly crossOrigin: boolean,
  ) {
    this.#state = { ...this.#resolve(), isReading: true, hasFailed: false, reloads: 0, retries: 0 }
    this.#view = this.#viewNow()
  }

  readonly getView = (): MediaSrcState => this.#view

  readonly subscribe = this.#listeners.subscribe

  tell(listener: MediaLoadListener): void {
    this.#listener = listener
  }

  /** Answers what ends it. */
  start(): () => void {
    this.#begin()
    return () => {
      this.#run++
      this.#dropBytes()
    }
  }

  readonly retry = (): void => {
    this.#run++
    this.#isMending = false
    this.#attempts = 0
    // The client's `resolve` is asked again only after a refusal. Otherwise the answer in hand
    // stays, and only a healed address is given up.
    const resolved = this.#state.refusal === undefined ? {} : this.#resolve()
    this.#set({ ...resolved, healed: undefined, hasFailed: false, retries: this.#state.retries + 1 })
    this.#begin()
  }

  readonly onLoadError = (event?: unknown): void => {
    // Whoever has just pressed "Retry" is told at once, while the client still tries.
    if (this.#state.retries > 0) this.#set({ hasFailed: true })
    if (this.#isMending) return
    void (this.#view.blobBacked ? this.#mendBytes(event) : this.#mendAddress(event))
  }

  #resolve(): Pick<State, 'resolution' | 'refusal'> {
    try {
      return { resolution: this.ref === null ? null : (this.client.resolve(this.ref) ?? null), refusal: undefined }
    } catch (error) {
      this.#refusalMessage = messageOf(error) || 'resolve() failed'
      return { resolution: null, refusal: this.client.classifyError(error) || 'unknown' }
    }
  }

  #begin(): void {
    const { refusal } = this.#state
    // A medium that is gone shows its failure without a report; other refusals, such as `unknown`,
    // are reported.
    if (refusal !== undefined && refusal !== 'deleted' && refusal !== 'not_found') {
      this.#report({
        phase: 'resolve',
        terminal: true,
        message: `resolve() refused (${refusal}): ${this.#refusalMessage}`,
      })
    }
    if (this.#view.blobBacked) void this.#readBytes()
    void this.#improve()
  }

  /** Takes over what the client learns about the media after its first answer. */
  async #improve(): Promise<void> {
    const { ref } = this
    const run = this.#run
    const before = this.#state.resolution
    if (!ref || !before || before.isCdn || !this.client.resolveWhenKnown) return
    // Without a better answer the first one holds.
    const better = await this.client.resolveWhenKnown(ref).catch(() => null)
    if (!better || run !== this.#run) return
    if (better.src === before.src && better.transport === before.transport && better.isCdn === before.isCdn) return
    // Has to be read before `#set`, which makes a new view. With `crossOrigin`, a better answer
    // with `isCdn` can end the need for bytes; if both answers are blob-backed, the bytes or the
    // read under way are kept.
    const wasBlobBacked = this.#view.blobBacked
    this.#isMending = false
    this.#attempts = 0
    this.#set({ resolution: better, healed: undefined, hasFailed: false })
    if (this.#view.blobBacked && !wasBlobBacked) void this.#readBytes()
    if (!this.#view.blobBacked && wasBlobBacked) this.#dropBytes()
  }

  async #readBytes(): Promise<void> {
    const { ref } = this
    if (!ref) return
    this.#dropBytes()
    // Taken after `#dropBytes` has counted up. Taken before, this read would count as outdated and
    // release its own bytes.
    const read = this.#reads
    this.#set({ isReading: true, readFailure: undefined })
    this.#bytesTimer = setTimeout(() => {
      this.#report({
        phase: 'blob',
        terminal: true,
        message: `getBlob() unanswered after ${LIMIT}: the bytes never arrived`,
      })
      // If the bytes come later, they are still shown.
      this.#set({ readFailure: { reason: 'blob', message: `The file did not arrive within ${LIMIT}` } })
    }, BYTES_LIMIT_MS)
    try {
      const bytes = await this.client.getBlob(ref)
      // An outdated read has no other owner for its bytes, so they are released here. It leaves
      // the timer alone, which by now is cleared or belongs to a newer read.
      if (read !== this.#reads) return bytes.release()
      this.#set({ bytes, isReading: false, readFailure: undefined })
    } catch (error) {
      if (read !== this.#reads) return
      const message = messageOf(error) || 'Failed to load file'
      const reason = unavailabilityOf(error)
      this.#set({ isReading: false, readFailure: { reason: reason ?? 'blob', message } })
      if (reason) console.warn('[media] useMediaBlob: the file is unavailable:', mediaRefLabel(ref), message)
      else
        this.#report({
          phase: 'blob',
          terminal: true,
          message: `getBlob() failed: ${message}`,
          status: statusOf(error),
        })
    }
    clearTimeout(this.#bytesTimer)
  }

  #dropBytes(): void {
    this.#reads++
    clearTimeout(this.#bytesTimer)
    const { bytes } = this.#state
    if (!bytes) return
    // The state lets go of the bytes first, so subscribers are told that the URL is gone before it
    // is released.
    this.#set({ bytes: undefined })
    bytes.release()
  }

  async #mendBytes(event: unknown): Promise<void> {
    const { ref, client } = this
    const run = this.#run
    const end = (message: string) => {
      const retryOutcome = this.#attempts > 1 ? 'retried' : 'not-attempted'
      this.#fail(event, { phase: 'element-load', retryOutcome, message })
    }
    if (!ref || !client.recoverBlobLoadError) {
      return end('blob-backed media element failed to load and the client exposes no object-URL recovery policy')
    }
    this.#isMending = true
    const attempt = ++this.#attempts
    try {
      const verdict = await client.recoverBlobLoadError(ref, attempt)
      if (run !== this.#run) return
      this.#isMending = false
      if (verdict === 'retry') {
        this.#set({ hasFailed: false })
        void this.#readBytes()
      } else if (attempt > 1) end('blob-backed media element failed after the client-approved re-read')
      else end('blob-backed media recovery was declined on the first attempt')
    } catch (error) {
      if (run === this.#run) end(`blob-backed media recovery failed: ${messageOf(error) || 'unknown error'}`)
    }
  }

  async #mendAddress(event: unknown): Promise<void> {
    const { client } = this
    const run = this.#run
    const { resolution, healed } = this.#state
    const address = resolution?.src
    // A healed address is not healed again, so a row of failing addresses can't keep the mending
    // going.
    if (healed) {
      const message = 'media element failed to load the address that had been healed'
      return this.#fail(event, { phase: 'heal', healed: false, retryOutcome: 'retried', message })
    }
    if (!address || resolution.recoverable === false) {
      const message =
        'media element failed to load and the source is unrecoverable (foreign/object URL — a session refresh cannot fix it)'
      // A web address that can't be recovered fails without a report, while a `data:` or `blob:`
      // one is reported. Having no address at all is not reported either.
      const isToTell = address && !isWebMediaUrl(address)
      return this.#fail(event, isToTell ? { phase: 'element-load', retryOutcome: 'not-attempted', message } : undefined)
    }
    this.#isMending = true
    // The client is given 1, then 2 and so on. No limit is set here: the element loads again as
    // long as the answer is `retry`, so the client has to decline at some point.
    const attempt = ++this.#attempts
    let answer: RecoveryAnswer
    try {
      const given = await client.recoverLoadError(address, attempt)
      answer = typeof given === 'string' ? { verdict: given } : given
    } catch (error) {
      const message = `session recovery failed: ${messageOf(error) || 'unknown error'}`
      if (run === this.#run) this.#fail(event, { phase: 'session', retryOutcome: 'recovery-failed', message })
      return
    }
    // Comes before the check of the run, because it concerns the server and holds even when this
    // medium has moved on.
    if (answer.secretSource === 'ephemeral') {
      this.#listener.report({
        phase: 'session',
        mediaRef: 'server:files-session-secret',
        terminal: false,
        message:
          'server cookie secret is ephemeral — private renders will break across restarts/instances (set a persistent files-session secret on the server)',
      })
    }
    if (run !== this.#run) return
    this.#isMending = false
    if (answer.verdict === 'retry') this.#set({ hasFailed: false, reloads: this.#state.reloads + 1 })
    else await this.#heal(event, address, attempt, answer.status)
  }

  async #heal(event: unknown, address: string, attempt: number, status: number | undefined): Promise<void> {
    const { client, ref } = this
    const run = this.#run
    // A decline on attempt 1 means that nothing was loaded again; from attempt 2 on, the element
    // has already failed on a reload. Phase, outcome and texts follow from this.
    const hasRetried = attempt > 1
    if (!ref || !client.healLoadError) {
      const what = hasRetried
        ? 'media element failed to load after the session-refresh retry'
        : 'media load recovery declined on the first attempt (session refresh did not produce a usable session)'
      return this.#fail(event, {
        phase: hasRetried ? 'element-load' : 'recovery',
        retryOutcome: hasRetried ? 'retried' : 'not-attempted',
        message: `${what} — no heal ladder on this client (healLoadError not implemented)`,
        status,
      })
    }
    // Tells the client which lane is already used up. It also stands for the whole list when the
    // answer brings no `attempts`, which gives `DEAD after 1 lane(s)`.
    const first: HealAttempt = {
      lane: 'session-refresh-retry',
      outcome: hasRetried ? 'http-error' : 'unavailable',
      ms: 0,
      status,
      detail: hasRetried
        ? 'cookie re-minted, same durable URL retried in the element, element errored again'
        : 'recovery declined on the first attempt (no usable session)',
    }
    this.#isMending = true
    try {
      const answer = await client.healLoadError(ref, { src: address, attempts: [first] })
      if (run !== this.#run) return
      const { src, healedBy, attempts = [first], diagnosis, summary = '' } = answer
      const told = { phase: 'heal', retryOutcome: 'retried', attempts, diagnosis, status } as const
      this.#isMending = false
      if (src) {
        // The view prefers `healed` to the resolved address. The resolution itself stays, so
        // `retry` can go back to it.
        this.#set({ healed: src, hasFailed: false, reloads: 0 })
        const message = `HEALED (${healedBy || 'unknown lane'}): ${summary}`
        this.#report({ ...told, terminal: false, healed: true, healedBy, message })
      } else if (diagnosis === 'access-denied' || diagnosis === 'file-missing') {
        // Known to be closed or missing: the failure is shown and passed to `onTerminal`, but
        // logged as a warning instead of reported.
        console.warn('[media] the file is unavailable:', mediaRefLabel(ref, address), summary)
        this.#fail(event)
      } else {
        this.#fail(event, { ...told, healed: false, message: `DEAD after ${attempts.length} lane(s): ${summary}` })
      }
    } catch (error) {
      if (run !== this.#run) return
      this.#fail(event, {
        phase: 'heal',
        healed: false,
        attempts: [first],
        diagnosis: 'unknown',
        retryOutcome: 'recovery-failed',
        message: `heal ladder threw: ${messageOf(error) || 'unknown error'}`,
      })
    }
  }

  /**
   * The view changes before the report and `onTerminal`, so both find `failed` set. Without
   * `failure` the report is left out.
   */
  #fail(event: unknown, failure?: Omit<MediaFailure, 'mediaRef' | 'terminal'>): void {
    this.#isMending = false
    this.#set({ hasFailed: true })
    if (failure) this.#report({ ...failure, terminal: true })
    this.#listener.onTerminal?.(event)
  }

  #report(failure: Omit<MediaFailure, 'mediaRef'>): void {
    this.#listener.report({ ...failure, mediaRef: mediaRefLabel(this.ref, this.#state.resolution?.src) })
  }

  #set(change: Partial<State>): void {
    this.#state = { ...this.#state, ...change }
    this.#view = this.#viewNow()
    this.#listeners.tell()
  }

  #viewNow(): MediaSrcState {
    const { resolution, refusal, bytes, isReading, readFailure, healed, hasFailed, reloads, retries } = this.#state
    // With `crossOrigin`, an address goes straight to the element only if `isCdn` is true;
    // otherwise its bytes are read through the client. `transport: 'blob'` asks for bytes in any
    // case.
    const blobBacked =
      resolution !== null && (resolution.transport === 'blob' || (this.crossOrigin && resolution.isCdn !== true))
    const read = blobBacked ? readFailure : undefined
    // A refusal outranks a failed read, which outranks a failure of the element.
    const failureReason = refusal ?? read?.reason ?? (hasFailed ? 'element-load' : null)
    const src = healed ?? (blobBacked ? bytes?.url : resolution?.src) ?? null
    // In `retryKey` a retry counts 1000 and a reload 1: the first reload gives 1, and a retry with
    // no reloads gives 1000. The two can't meet while reloads stay below 1000.
    return {
      src,
      loading: src === null && blobBacked && isReading && !read,
      failed: failureReason !== null,
      failureReason,
      error: read?.message ?? null,
      retryKey: retries * 1000 + (blobBacked ? 0 : reloads),
      blobBacked,
      resolution,
    }
  }
}
