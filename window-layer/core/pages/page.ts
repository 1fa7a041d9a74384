import { pathToFileURL } from 'node:url'
import { Emitter } from '../../emitter'
import { LOAD_STOPPED, LoadError, type LoadFailure, type Page, type PageEvents, type ProcessEnd } from '../../port'
import {
  describeLoadError,
  type Host,
  isLocalAddress,
  isOwnAddress,
  LOAD_ERRORS,
  type NavigationQuestion,
  type NavigationVerdict,
  type ToBridge,
  toEngineAddress,
  toPortAddress,
} from '../../wire'
import type { CoreProfile } from '../profiles/profile'
import { errorPage } from './error-page'
import type { Patience } from './patience'

const LOADABLE = /^(https?:|data:|about:blank|file:\/\/\/)/

/** A `load` that has not ended yet. */
interface AwaitedLoad {
  readonly id: number
  readonly address: string
  readonly end: PromiseWithResolvers<void>
  readonly respondsWithinMs: number | undefined
  started: boolean
}

interface PageWorld {
  readonly profile: CoreProfile
  readonly isPlain: boolean
  readonly host: Host
  readonly patience: Patience
  readonly forget: () => void
}

const failureOf = (code: number, address: string, topFrame = true): LoadFailure => ({
  code,
  description: describeLoadError(code),
  address,
  topFrame,
})

/** A page as the desktop process knows it. The methods beyond `Page` take in what the host reports. */
export class CorePage extends Emitter<PageEvents> implements Page {
  readonly id: number
  readonly profile: CoreProfile
  /** One of the application's own, such as a strip. */
  readonly isPlain: boolean

  readonly #host: Host
  readonly #patience: Patience
  readonly #forget: () => void
  readonly #evaluations = new Set<(error: Error) => void>()
  #address = ''
  #answersForm = false
  /** Counts the documents shown, so that nothing meant for one reaches the next. */
  #document = 0
  #lastLoad = 0
  #awaited: AwaitedLoad | null = null
  #loading = false
  #focused = false
  #destroyed = false

  constructor(id: number, { profile, isPlain, host, patience, forget }: PageWorld) {
    super()
    this.id = id
    this.profile = profile
    this.isPlain = isPlain
    this.#host = host
    this.#patience = patience
    this.#forget = forget
  }

  load(asked: string, { respondsWithinMs }: { readonly respondsWithinMs?: number } = {}): Promise<void> {
    const address = URL.parse(asked)?.href
    const refuse = (code: number) => Promise.reject(new LoadError(failureOf(code, asked)))
    if (this.#destroyed) return refuse(LOAD_STOPPED)
    if (address === undefined) return refuse(LOAD_ERRORS.ERR_INVALID_URL)
    if (!LOADABLE.test(address)) return refuse(LOAD_ERRORS.ERR_UNKNOWN_URL_SCHEME)
    this.#patience.end()
    this.#abandonLoad()
    const end = Promise.withResolvers<void>()
    this.#order({ address, end, respondsWithinMs })
    return end.promise
  }

  loadFile(file: string, query: Readonly<Record<string, string>> = {}): Promise<void> {
    const address = pathToFileURL(file)
    address.search = new URLSearchParams(query).toString()
    return this.load(address.href)
  }

  stop(): void {
    this.#patience.end()
    this.#abandonLoad()
    this.#host.tell('page.stop', { page: this.id })
  }

  reload({ pastCache = false }: { readonly pastCache?: boolean } = {}): void {
    if (this.#address === '') return
    this.#patience.end()
    this.#abandonLoad()
    this.#host.tell('page.reload', { page: this.id, pastCache })
  }

  follow(address: string, { byFrame = false }: { readonly byFrame?: boolean } = {}): void {
    this.#host.tell('page.follow', { page: this.id, address, byFrame })
  }

  /** A host that is gone has taken its presses with it. */
  async takePress(): Promise<boolean> {
    return !this.#destroyed && this.#host.ask('page.take-press', { page: this.id }).catch(() => false)
  }

  address(): string {
    return this.#address
  }

  answersForm(): boolean {
    return this.#answersForm
  }

  isLoading(): boolean {
    return this.#loading || this.#awaited !== null
  }

  evaluate(expression: string, where?: 'apart'): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (this.#destroyed) throw new Error('the page is gone')
      this.#evaluations.add(reject)
      this.#host
        .ask('page.evaluate', { page: this.id, expression, apart: where === 'apart' })
        .then(({ value }) => resolve(value), reject)
        .finally(() => this.#evaluations.delete(reject))
    })
  }

  send(channel: string, payload?: unknown): void {
    this.wayToThisDocument()({ channel, value: payload })
  }

  focus(): void {
    this.#host.tell('page.focus', { page: this.id })
  }

  isFocused(): boolean {
    return this.#focused
  }

  /** False when it is still saving, and the person would rather wait. */
  async mayClose(mayLose = false): Promise<boolean> {
    // A host that is gone has taken the page with it.
    return this.#destroyed || this.#host.ask('page.may-close', { page: this.id, mayLose }).catch(() => true)
  }

  close(): void {
    if (this.#destroyed) return
    this.#destroyed = true
    this.#focused = false
    this.#forget()
    this.#host.tell('page.close', { page: this.id })
    this.#loseProcess()
    this.emit('destroyed')
    this.forgetListeners()
  }

  /** To be called when its profile has been emptied. What it showed ends at once, also where it hangs or asks something. */
  beginAnew(): void {
    const awaited = this.#awaited
    this.#awaited = null
    this.#loseProcess()
    this.#address = ''
    this.#host.tell('page.begin-anew', { page: this.id, profile: this.profile.open() })
    if (awaited) this.#order(awaited)
    // Whoever empties a profile may load its pages at once.
    else queueMicrotask(() => this.#awaited || this.emit('emptied'))
  }

  closeByItself(): void {
    if (this.allows((cancel) => this.emit('closes-itself', { cancel }))) this.close()
  }

  isDestroyed(): boolean {
    return this.#destroyed
  }

  /** Delivers to the bridge of the document shown now, and to no later one. */
  wayToThisDocument(): (message: ToBridge) => void {
    const document = this.#document
    return (message) => {
      if (!this.#destroyed && document === this.#document) this.#host.tell('page.deliver', { page: this.id, message })
    }
  }

  judge({ topFrame, cause, showing = '', sendsForm = false, ...question }: NavigationQuestion): NavigationVerdict {
    // Such as a file dropped on the page. Listeners could not tell it from a link of our own pages.
    if (isLocalAddress(question.address) && !isOwnAddress(question.address)) return { allowed: false }
    const address = toPortAddress(question.address)
    const redirect = cause === 'redirect'
    if (redirect && topFrame && this.#loading) this.#awaitResponse()
    let markup: string | undefined
    const wanted =
      cause === 'desktop' ||
      this.allows((cancel) => {
        const { byFrame = false, from = '' } = question
        if (topFrame) return this.emit('will-navigate', { address, redirect, sendsForm, byFrame, from, cancel })
        const cancelAndShow = (shown: string) => {
          markup = shown
          cancel()
        }
        this.emit('frame-will-navigate', { address, redirect, showing: toPortAddress(showing), cancel, cancelAndShow })
      })
    const fromUs = cause === 'desktop' || (cause === 'page' && this.#address.startsWith('file:'))
    if (!wanted || (isOwnAddress(question.address) && !fromUs) || this.#destroyed) return { allowed: false, markup }
    const kind = topFrame ? 'top-page' : 'frame'
    return { allowed: true, headers: this.profile.pageLoadHeaders({ address, kind, pageId: this.id }) }
  }

  loadStarted(load: number | null, sendsForm: boolean): void {
    this.#loading = true
    this.#patience.setLimit(this.#awaited?.id === load ? this.#awaited.respondsWithinMs : undefined)
    if (sendsForm) this.#patience.end()
    else this.#awaitResponse()
    if (this.#awaited?.id === load) this.#awaited.started = true
    // The page has gone on by itself before it finished loading.
    else if (this.#awaited?.started) this.#abandonLoad()
  }

  navigated(address: string, answersForm: boolean): void {
    this.#patience.end()
    this.#leaveDocument()
    this.#answersForm = answersForm
    this.#address = toPortAddress(address)
    this.emit('navigated', this.#address)
  }

  loaded(load: number | null, sameDocument: boolean): void {
    this.#takeAwaited(load)?.end.resolve()
    if (sameDocument) return
    this.#loading = false
    this.emit('loaded')
  }

  loadFailed(load: number | null, reported: number, address: string): void {
    const code = this.#patience.end() && reported === LOAD_STOPPED ? LOAD_ERRORS.ERR_TIMED_OUT : reported
    const failure = failureOf(code, toPortAddress(address))
    this.#loading = false
    this.#takeAwaited(load)?.end.reject(new LoadError(failure))
    this.emit('load-failed', failure)
    if (code === LOAD_STOPPED || this.#awaited || this.#destroyed) return
    this.#leaveDocument()
    this.#address = failure.address
    this.#host.tell('page.show-error', { page: this.id, address, markup: errorPage(failure) })
  }

  frameFailed(code: number, address: string): void {
    this.emit('load-failed', failureOf(code, toPortAddress(address), false))
  }

  addressChanged(address: string): void {
    this.#address = toPortAddress(address)
    this.emit('address-changed', this.#address)
  }

  focusChanged(focused: boolean): void {
    if (focused === this.#focused) return
    this.#focused = focused
    this.emit(focused ? 'focus' : 'blur')
  }

  processEnded(end: ProcessEnd): void {
    this.#loseProcess()
    this.emit('process-ended', end)
  }

  /** Whether the listeners let the key through. */
  passesKey(press: Omit<PageEvents['key'][0], 'cancel'>): boolean {
    return this.allows((cancel) => this.emit('key', { ...press, cancel }))
  }

  #order(load: Pick<AwaitedLoad, 'address' | 'end' | 'respondsWithinMs'>): void {
    this.#awaited = { ...load, id: ++this.#lastLoad, started: false }
    this.#host.tell('page.load', { page: this.id, load: this.#lastLoad, address: toEngineAddress(load.address) })
  }

  #awaitResponse(): void {
    this.#patience.begin(() => this.#host.tell('page.stop', { page: this.id }))
  }

  #takeAwaited(load: number | null): AwaitedLoad | null {
    const awaited = this.#awaited
    if (awaited?.id !== load) return null
    this.#awaited = null
    return awaited
  }

  #abandonLoad(): void {
    this.#awaited?.end.reject(new LoadError(failureOf(LOAD_STOPPED, this.#awaited.address)))
    this.#awaited = null
  }

  #leaveDocument(): void {
    this.#document++
    this.#answersForm = false
    for (const reject of this.#evaluations) reject(new Error('the page is gone'))
    this.#evaluations.clear()
  }

  #loseProcess(): void {
    this.#patience.end()
    this.#loading = false
    this.#abandonLoad()
    this.#leaveDocument()
  }
}
