/*
 * Plays the host process in memory: lines written to it reach a peer, whose handlers change the
 * fake windows, pages, profiles and services, and whose answers and events go back to the listener
 * as lines. Both directions pass through `#later`, which keeps their order and drops what is still
 * waiting once the listener is gone. The handlers share one world, which carries the computer, the
 * profiles and the way to the desktop side.
 */
import type { HostProcess } from '../../core/host-link'
import type { Clock, Picture, ProcessEnd } from '../../port'
import { type FromHost, type HandlersOf, Peer, type ToHost } from '../../wire'
import { HostedPage } from './page'
import { FakeProfiles } from './profiles'
import { serviceHandlers } from './services'
import { FakeWindows } from './windows'
import type { FakeHostOptions, FakeWorld } from './world'

type Listener = Parameters<HostProcess['listen']>[0]

/** A host in memory. Like the real one it gets lines of JSON, and never within the call that sent them. */
export class FakeHost implements HostProcess {
  readonly world: FakeWorld
  readonly windows: FakeWindows
  readonly pages = new Map<number, HostedPage>()
  readonly drawings = new Map<number, Picture | null>()
  /** Closed ones too: a test may still want to read what they were sent. */
  readonly everyPage = new Map<number, HostedPage>()

  readonly #peer: Peer<FromHost, ToHost>
  #listener: Listener | null = null

  readonly #clock: Clock

  constructor(options: FakeHostOptions, clock: Clock) {
    this.#clock = clock
    const { computer } = options
    this.world = {
      ...options,
      profiles: new FakeProfiles(clock),
      desktop: {
        // Both look up the peer when called, because the world has to exist before the peer whose
        // handlers use it.
        tell: (name, content) => this.#peer.tell(name, content),
        ask: (name, content) => this.#peer.ask(name, content),
      },
    }
    this.windows = new FakeWindows(this.world, (page) => this.pages.get(page)?.lastPress.forget())
    this.#peer = new Peer<FromHost, ToHost>(
      (line) => this.sendLine(line),
      {
        start: () => this.#peer.tell('ready', computer.system),
        ...this.windows.handlers(),
        ...this.world.profiles.handlers(computer),
        ...serviceHandlers(this.world, this.drawings),
        ...this.#pageHandlers(),
      },
      (problem) => computer.problems.push(problem),
    )
  }

  notePress(page: HostedPage): void {
    // Stamped by the same clock that `page.take-press` reads, so a press ages with the test's
    // time.
    page.lastPress.note(this.#clock.now())
  }

  write(line: string): void {
    this.#later(() => this.#peer.receive(line))
  }

  listen(listener: Listener): void {
    this.#listener = listener
  }

  /** What is already on the pipe is still read. */
  stop(): void {
    this.#later(() => this.#end())
  }

  sendLine(line: string): void {
    this.#later(() => this.#listener?.line(line))
  }

  die(end: ProcessEnd): void {
    // Held here because `#end` clears the field. The end comes at once, so lines still waiting in
    // `#later` are lost, unlike with `stop`, which queues behind them and calls no `ended`.
    const listener = this.#listener
    this.#end()
    listener?.ended(end)
  }

  #end(): void {
    // Cleared before the pages close, so that nothing sent from here on is delivered.
    this.#listener = null
    for (const page of this.pages.values()) page.close()
  }

  #later(deliver: () => void): void {
    // The listener is checked when the step runs, not when it is queued: a line that comes due
    // without one is dropped.
    void this.world.activity.track(Promise.resolve().then(() => this.#listener && deliver()))
  }

  #pageHandlers(): HandlersOf<ToHost, 'page'> {
    const { pages, windows, world } = this
    // Wraps a handler that needs an open page. A message for an id that is not in `pages`, such as
    // a page just closed, is ignored, and what `act` returns is not passed on as an answer.
    const onPage =
      <Content extends { page: number }>(act: (page: HostedPage, content: Content) => unknown) =>
      (content: Content) => {
        const page = pages.get(content.page)
        if (page) act(page, content)
      }
    return {
      'page.create': (making) => {
        const page = new HostedPage(making, world)
        pages.set(page.id, page)
        this.everyPage.set(page.id, page)
      },
      'page.place': onPage((page, { bounds }) => Object.assign(page, { bounds })),
      'page.background': onPage((page, { color }) => Object.assign(page, { background: color })),
      'page.zoom': onPage((page, { factor }) => Object.assign(page, { zoom: factor })),
      'page.load': onPage((page, { address, load }) => {
        // Brings a resting jar back into use before the page needs its cookies.
        world.profiles.open(page.making.profile)
        const window = windows.holding(page.id)
        // A page of kind `own` gets the keyboard on loading, but does not take it from another:
        // the window must exist and its `keyboard` be null.
        if (window?.keyboard === null && page.making.kind === 'own') windows.giveKeyboard(window, page.id)
        void page.navigate(address, 'desktop', load)
      }),
      'page.show-error': onPage((page, { address }) => page.showError(address)),
      'page.stop': onPage((page) => page.stop()),
      'page.reload': onPage((page, { pastCache }) => page.reload(pastCache)),
      'page.deliver': onPage((page, { message }) => page.deliver(message)),
      'page.edit': onPage((page, { command }) => page.edits.push(command)),
      'page.developer-tools': () => {},
      'page.focus': onPage(({ id }) => {
        const window = windows.holding(id)
        if (window) windows.giveKeyboard(window, id)
      }),
      'page.close': onPage((page) => {
        page.close()
        pages.delete(page.id)
      }),
      'page.begin-anew': onPage((page, { profile }) => page.beginAnew(profile)),
      'page.follow': onPage((page, { address }) => void page.navigate(address, 'page')),
      'page.take-press': ({ page }) => pages.get(page)?.lastPress.take(this.#clock.now()) ?? false,
      'page.may-close': ({ page, mayLose }) => {
        const asked = world.pageOf(page)
        return !asked || mayLose || world.computer.onLeave(asked)
      },
      'page.evaluate': async ({ page, expression }) => {
        // Looked up before the script runs, which may take its time. For an unknown page no script
        // runs and the value is undefined.
        const evaluatedIn = world.pageOf(page)
        pages.get(page)?.evaluated.push(expression)
        return { value: evaluatedIn && (await world.computer.onEvaluate(expression, evaluatedIn)) }
      },
    }
  }
}
