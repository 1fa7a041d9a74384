import type { Bounds, DesktopWindow } from '../port'
import type { FakeHost } from './host'
import type { HostedWindow } from './host/windows'

/** Acts on a window as a person does. Each act ends once the layer is quiet again. */
export class WindowControls {
  readonly #id: number
  readonly #host: FakeHost

  constructor(window: DesktopWindow, host: FakeHost) {
    this.#id = window.id
    this.#host = host
  }

  /** What the host knows of the window, as of the last `quiet()`; nothing once it is gone. */
  get seen(): Readonly<HostedWindow> | undefined {
    return this.#host.windows.live.get(this.#id)
  }

  focus(): Promise<void> {
    return this.#act((window) => this.#host.windows.giveFocus(window))
  }

  /** Moves it, resizes it, or both. */
  drag(bounds: Partial<Bounds>): Promise<void> {
    return this.#act((window) => this.#host.windows.place(window, { ...window.bounds, ...bounds }))
  }

  minimize(): Promise<void> {
    return this.#act((window) => this.#host.windows.command(window, 'minimize'))
  }

  /** Presses the close button of its title bar. */
  close(): Promise<void> {
    return this.#act(() => this.#host.world.desktop.tell('window.close-asked', { window: this.#id }))
  }

  async #act(act: (window: HostedWindow) => void): Promise<void> {
    const { quiet } = this.#host.world.activity
    await quiet()
    const window = this.#host.windows.live.get(this.#id)
    if (!window) throw new Error('the window is gone')
    act(window)
    await quiet()
  }
}
