/*
 * Steps a page through its navigations, reports them to the desktop side and records what the page
 * was told to do. A navigation is first `#asked`, then `#running` once its address is allowed;
 * `travel` makes the journey and `#arrive` turns its end into messages. There is at most one
 * navigation in either state, and a newer one aborts the older in the same state. Messages of the
 * page's scripts go through `post`, `ask` and `deliver`, where an ask's number leads the answer
 * back.
 */
import { type Bounds, LOAD_STOPPED } from '../../port'
import {
  type EditCommand,
  isWithinDocument,
  LastPress,
  type NavigationQuestion,
  type PageMaking,
  type ProfilePlace,
  type ToBridge,
} from '../../wire'
import { type Arrival, type Fetched, type PageLoad, travel } from './travel'
import type { FakeWorld } from './world'

interface Navigation {
  /**
   * Null for a navigation that the desktop side gave no number, such as a form or a reload.
   */
  readonly load: number | null
  readonly address: string
  readonly sendsForm: boolean
  readonly abort: AbortController
}

/** A page of the fake host. It has no document: it goes through the engine's steps, and keeps a record. */
export class HostedPage {
  making: PageMaking
  readonly loads: PageLoad[] = []
  readonly sent: { readonly channel: string; readonly payload: unknown }[] = []
  readonly evaluated: string[] = []
  readonly edits: EditCommand[] = []
  readonly reloads: { readonly pastCache: boolean }[] = []
  readonly lastPress = new LastPress()
  /** The engine's address. */
  address = ''
  fetched: Fetched | undefined
  bounds: Bounds | undefined
  background: string | undefined
  zoom: number

  readonly #world: FakeWorld
  readonly #asks = new Map<string, PromiseWithResolvers<unknown>>()
  /**
   * Ends the journeys of frames, which are in neither `#asked` nor `#running`.
   */
  readonly #closed = new AbortController()
  #lastAsk = 0
  /** Waiting for its verdict. */
  #asked: Navigation | null = null
  /** Allowed, and on its way. */
  #running: Navigation | null = null

  constructor(making: PageMaking, world: FakeWorld) {
    this.making = making
    this.zoom = making.zoom
    this.#world = world
  }

  get id(): number {
    return this.making.page
  }

  /** Returns whether the navigation was allowed; the load goes on from there by itself. */
  navigate(address: string, cause: NavigationQuestion['cause'], load: number | null = null): Promise<boolean> {
    if (!isWithinDocument(this.address, address)) {
      return this.#load(address, cause, load)
    }
    // Within the same document nothing is asked or requested. An unchanged address sends no
    // message, yet a numbered load still gets its `page.loaded`.
    this.changeAddress(address)
    if (load !== null) this.#world.desktop.tell('page.loaded', { page: this.id, load, sameDocument: true })
    return Promise.resolve(true)
  }

  sendForm(address: string): Promise<boolean> {
    // Goes past the same-document check in `navigate`: a form makes a request even if its address
    // lies within the present document.
    return this.#load(address, 'page', null, true)
  }

  reload(pastCache: boolean): void {
    this.reloads.push({ pastCache })
    void this.#load(this.address, 'desktop', null)
  }

  /**
   * Leaves the page's own address and navigations alone. Of the ways to end, a failure is the one
   * that is told; a refused, hanging or aborted journey sends no message.
   */
  async navigateFrame(address: string, showing: string): Promise<Arrival | null> {
    const question = { address, showing, topFrame: false, cause: 'page' } as const
    const arrival = await this.#travel(question, this.#closed.signal, () => {})
    if (arrival?.at === 'failure') this.#world.desktop.tell('page.frame-failed', { page: this.id, ...arrival })
    return arrival
  }

  changeAddress(address: string): void {
    if (address === this.address) return
    this.address = address
    this.#world.desktop.tell('page.address-changed', { page: this.id, address })
  }

  showError(address: string): void {
    this.address = address
    this.#world.desktop.tell('page.document-ready', { page: this.id })
  }

  stop(): void {
    // A navigation without a verdict ends without a message, and its `navigate` gives false. A
    // running one is reported as failed with `LOAD_STOPPED`.
    this.#asked?.abort.abort()
    this.#stopRunning()
  }

  /** Ends the page's loads without a word, as when its process has died. */
  dropLoads(): void {
    this.#running?.abort.abort()
    // Cleared before `stop`, which would otherwise report the load as failed.
    this.#running = null
    this.stop()
  }

  beginAnew(profile: ProfilePlace): void {
    this.dropLoads()
    this.making = { ...this.making, profile }
    this.address = ''
  }

  close(): void {
    this.dropLoads()
    this.#closed.abort()
  }

  post(channel: string, values: readonly unknown[], ask?: string): void {
    const args = values.map((value) => ({ value }))
    this.#world.desktop.tell('page.message', { page: this.id, message: { channel, args, ask } })
  }

  ask(channel: string, args: readonly unknown[]): Promise<unknown> {
    const answer = Promise.withResolvers<unknown>()
    // Counts up from 1 without reuse, so a late answer cannot reach a newer ask.
    const ask = String(++this.#lastAsk)
    this.#asks.set(ask, answer)
    this.post(channel, args, ask)
    return answer.promise
  }

  deliver(message: ToBridge): void {
    if ('channel' in message) {
      this.sent.push({ channel: message.channel, payload: message.value })
      return
    }
    // An answer to an unknown ask, or a second answer to the same one, finds nothing here and is
    // ignored.
    const answer = this.#asks.get(message.answers)
    this.#asks.delete(message.answers)
    if (message.error === undefined) answer?.resolve(message.value)
    else answer?.reject(new Error(message.error))
  }

  /**
   * Gives true as soon as the first address is allowed, and false if the journey ends before that.
   */
  #load(address: string, cause: NavigationQuestion['cause'], load: number | null, sendsForm = false): Promise<boolean> {
    const allowed = Promise.withResolvers<boolean>()
    const navigation = { load, address, sendsForm, abort: new AbortController() }
    this.#asked?.abort.abort()
    this.#asked = navigation
    const begun = () => {
      // The old load is stopped only at this point, so a refused navigation leaves it running. Its
      // `page.load-failed` goes out before the new `page.load-started`.
      this.#stopRunning()
      this.#asked = null
      this.#running = navigation
      this.#world.desktop.tell('page.load-started', { page: this.id, load, sendsForm })
      allowed.resolve(true)
    }
    void this.#travel({ address, cause, topFrame: true, sendsForm }, navigation.abort.signal, begun).then((arrival) => {
      // Does nothing if `begun` has already resolved it with true.
      allowed.resolve(false)
      // A navigation that was replaced, or refused at its first address, is not the running one
      // and must not report an arrival.
      if (arrival && this.#running === navigation) this.#arrive(arrival, navigation)
    })
    return allowed.promise
  }

  #travel(question: Omit<NavigationQuestion, 'page'>, signal: AbortSignal, begun: () => void) {
    const requested = (load: PageLoad) => void this.loads.push(load)
    return travel(this.#world, { ...question, page: this.id, profile: this.making.profile, signal, begun, requested })
  }

  #arrive(arrival: Arrival, { load, sendsForm: answersForm }: Navigation): void {
    const { desktop } = this.#world
    const { address } = arrival
    const page = this.id
    this.#running = null
    // A refusal gets this far only after a redirect, when the load has already been announced. It
    // counts as a stopped load.
    if (arrival.at !== 'page') {
      const code = arrival.at === 'failure' ? arrival.code : LOAD_STOPPED
      desktop.tell('page.load-failed', { page, load, address, code })
      return
    }
    this.address = address
    this.fetched = arrival.fetched
    desktop.tell('page.navigated', { page, address, answersForm })
    desktop.tell('page.document-ready', { page })
    desktop.tell('page.loaded', { page, load })
  }

  #stopRunning(): void {
    if (!this.#running) return
    const { abort, load, address } = this.#running
    this.#running = null
    abort.abort()
    this.#world.desktop.tell('page.load-failed', { page: this.id, load, address, code: LOAD_STOPPED })
  }
}
