import { readFileSync } from 'node:fs'
import { parseShortcut } from '../core/menus/shortcut'
import type { InputKind, Page, ProcessEnd } from '../port'
import { type ContentOf, type FromHost, LOAD_ERRORS, toEngineAddress } from '../wire'
import type { FakeHost } from './host'
import type { HostedPage } from './host/page'

/** What presses a control that has the keyboard. */
const PRESSING_KEYS = ['Enter', ' ']
const POINTER_PRESSES: readonly InputKind[] = ['mouseDown', 'touchStart']

interface FrameResult {
  readonly allowed: boolean
  /** What `cancelAndShow` put into the frame. */
  readonly markup?: string
}

type OwnFileResult =
  | { readonly status: number; readonly text: string; readonly headers: Readonly<Record<string, string>> }
  /** The request failed with this load error: -6 no such file, -10 not in an allowed folder. */
  | { readonly error: number }

/**
 * Acts as a page, or as the person in front of it. Addresses are the port's (`file:` for our own pages) and may be
 * relative to the page's. Each act ends once the layer is quiet again.
 */
export class PageControls {
  readonly #page: Page
  readonly #host: FakeHost
  readonly #system: NodeJS.Platform

  constructor(page: Page, host: FakeHost, system: NodeJS.Platform) {
    this.#page = page
    this.#host = host
    this.#system = system
  }

  /** What the host knows of the page, as of the last `quiet()`. */
  get seen(): Readonly<
    Pick<
      HostedPage,
      'making' | 'loads' | 'sent' | 'evaluated' | 'edits' | 'reloads' | 'fetched' | 'background' | 'zoom'
    >
  > {
    return this.#known()
  }

  /** The page leads its top frame elsewhere. Returns whether it was let go. */
  navigate(address: string): Promise<boolean> {
    return this.#act((page) => page.navigate(this.#resolve(address), 'page'))
  }

  /** Leads its top frame to what a server answers to a form. */
  sendForm(address: string): Promise<boolean> {
    return this.#act((page) => page.sendForm(this.#resolve(address)))
  }

  /** One of its frames loads an address. It does not end while that load hangs. */
  async navigateFrame(address: string, showing = ''): Promise<FrameResult> {
    const arrival = await this.#act((page) => page.navigateFrame(this.#resolve(address), toEngineAddress(showing)))
    if (arrival?.at !== 'refusal') return { allowed: arrival !== null }
    return { allowed: false, ...(arrival.markup !== undefined && { markup: arrival.markup }) }
  }

  /** As `history.pushState`. */
  pushAddress(address: string): Promise<void> {
    return this.#act((page) => page.changeAddress(this.#resolve(address)))
  }

  /** All that it shows has come, long after the page itself. */
  endLoad(): Promise<void> {
    return this.#tell('page.loaded', { load: null })
  }

  /** `atPress`: as the press itself does, and not a script some time later. */
  openWindow(address: string, atPress = true): Promise<void> {
    return this.#tell('page.new-window', { address: this.#resolve(address), atPress })
  }

  /** Asks on a channel, whatever its bridge offers. As in a real page, it never ends if the document goes first. */
  ask(channel: string, ...args: readonly unknown[]): Promise<unknown> {
    return this.#act((page) => page.ask(channel, args))
  }

  tell(channel: string, ...args: readonly unknown[]): Promise<void> {
    return this.#act((page) => page.post(channel, args))
  }

  /** Asks for one of our own files, as a script or a picture does. It ends when the file has come, however late. */
  async requestFile(address: string): Promise<OwnFileResult> {
    const { desktop } = this.#host.world
    const verdict = await this.#act(({ id }) =>
      desktop.ask('own-file.request', { address: this.#resolve(address), page: id }),
    )
    if ('error' in verdict) return { error: LOAD_ERRORS[verdict.error] }
    if ('status' in verdict) return { ...verdict, headers: {} }
    return { status: 200, text: readFileSync(verdict.file, 'utf8'), headers: verdict.headers }
  }

  /**
   * Presses keys such as "Ctrl+J", "Escape" or "a" in it. Returns whether the page got them, past listeners and menu.
   */
  press(keys: string): Promise<boolean> {
    const { desktop } = this.#host.world
    const { key: small, ...held } = parseShortcut(keys, this.#system)
    const written = keys.slice(-small.length)
    const key = small.length > 1 ? written : held.shift ? small.toUpperCase() : small
    return this.#act(async (pressed) => {
      const { id: page } = pressed
      const window = this.#host.windows.holding(page)?.making.window ?? 0
      const isTaken = (type: 'keyDown' | 'keyUp', unused = false) =>
        desktop.ask('window.key', { window, page, press: { type, repeated: false, key, ...held }, unused })
      const taken = await isTaken('keyDown')
      if (!taken) {
        if (PRESSING_KEYS.includes(key)) this.#host.notePress(pressed)
        desktop.tell('page.input', { page, kind: 'keyDown' })
        await isTaken('keyDown', true)
      }
      await isTaken('keyUp')
      return !taken
    })
  }

  /** A mouse press: its window comes forward, it gets the keyboard, and the input is told. */
  async click(): Promise<void> {
    const { windows, world } = this.#host
    await this.#act((page) => {
      const { id } = page
      const window = windows.holding(id)
      if (window) windows.giveFocus(window)
      this.#host.notePress(page)
      world.desktop.tell('page.input', { page: id, kind: 'mouseDown' })
      if (window) windows.giveKeyboard(window, id)
    })
  }

  /** Input alone, without any change of focus. */
  async input(kind: InputKind): Promise<void> {
    if (POINTER_PRESSES.includes(kind)) this.#host.notePress(this.#known())
    await this.#tell('page.input', { kind })
  }

  async crash(end: ProcessEnd = { reason: 'crashed', exitCode: 1 }): Promise<void> {
    await this.#act((page) => page.dropLoads())
    await this.#tell('page.process-ended', { end })
  }

  /** As `window.close()`. */
  closeItself(): Promise<void> {
    return this.#tell('page.close-asked', {})
  }

  #known(): HostedPage {
    const page = this.#host.everyPage.get(this.#page.id)
    if (!page) throw new Error('the host has not heard of this page yet: await quiet() first')
    return page
  }

  #resolve(address: string): string {
    return toEngineAddress(URL.parse(address, this.#page.address() || undefined)?.href ?? address)
  }

  #tell<Name extends keyof FromHost>(name: Name, content: Omit<ContentOf<FromHost[Name]>, 'page'>): Promise<void> {
    return this.#act(({ id }) => this.#host.world.desktop.tell(name, { ...content, page: id } as never))
  }

  async #act<Result>(act: (page: HostedPage) => Result | Promise<Result>): Promise<Result> {
    const { quiet } = this.#host.world.activity
    // Lets the lines through that are already on their way, such as the one that makes this page.
    await Promise.resolve()
    try {
      return await act(this.#known())
    } finally {
      await quiet()
    }
  }
}
