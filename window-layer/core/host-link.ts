import type { ProcessEnd } from '../port'
import { type FromHost, type Handlers, type Host, Peer, type ToHost } from '../wire'

/** A running host, at the level of lines. */
export interface HostProcess {
  write(line: string): void
  /** Called once, at the turn in which it was started or handed over. */
  listen(listener: { line(text: string): void; ended(end: ProcessEnd): void }): void
  /** Closes the pipe, at which the host ends by itself. */
  stop(): void
}

export interface HostLinkOptions {
  launch(): HostProcess
  report(problem: string): void
}

/** The way to whichever host is running now. Between two hosts, tells are dropped and asks reject. */
export class HostLink implements Host {
  readonly #options: HostLinkOptions
  #running: { readonly process: HostProcess; readonly peer: Peer<ToHost, FromHost> } | null = null

  constructor(options: HostLinkOptions) {
    this.#options = options
  }

  get pendingAsks(): number {
    return this.#running?.peer.pendingAsks ?? 0
  }

  start(handlers: Handlers<FromHost>, died: (end: ProcessEnd) => void): void {
    const process = this.#options.launch()
    const peer = new Peer<ToHost, FromHost>((line) => process.write(line), handlers, this.#options.report)
    this.#running = { process, peer }
    process.listen({
      line: (text) => peer.receive(text),
      ended: (end) => {
        if (this.#running?.peer !== peer) return
        this.#running = null
        peer.end(new Error('the window process ended'))
        died(end)
      },
    })
  }

  /** What was asked stays unanswered, as it does in a process that has ended. */
  stop(): void {
    this.#running?.process.stop()
    this.#running = null
  }

  readonly tell: Host['tell'] = (name, content) => this.#running?.peer.tell(name, content)

  readonly ask: Host['ask'] = (name, content) =>
    this.#running?.peer.ask(name, content) ?? Promise.reject(new Error('no window process is running'))
}
