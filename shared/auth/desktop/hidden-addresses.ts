import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import type { Clock } from '@quendal/window-layer/port'
import { PAGE_HEADERS } from './loopback-pages'
import { fromOtherAccounts } from './other-account'

/** A browser that has not come by then may never reach this computer, as where it sends everything through a proxy. */
const COMES_WITHIN_MS = 30_000
/** To find out who asks holds the application up. Whoever goes on asking gets one part in this of its time. */
const LOOKS_TAKE_ONE_IN = 10

/**
 * Any account on the computer can read a browser's command line. With a sign-in's address from there, somebody could sign
 * in as themselves, and lead the person's browser back with the code of that: the person would go on in a stranger's
 * account. So the browser is given an address on this computer, which leads on to the real one for nobody else.
 */
export class HiddenAddresses {
  readonly #clock: Pick<Clock, 'now' | 'after'>
  #awaitedSince: number | null = null
  /** Who has asked since the last look. */
  readonly #asking: { readonly socket: Socket; readonly answer: (isLedOn: boolean) => void }[] = []
  #isPausing = false

  constructor(clock: Pick<Clock, 'now' | 'after'>) {
    this.#clock = clock
  }

  /**
   * What to open in place of the address. That is the address itself when the last one that was hidden never opened. Whoever
   * is not led on is shown `failedPage`.
   */
  async hide(address: string, failedPage: string): Promise<string> {
    if (this.#awaitedSince !== null && this.#clock.now() - this.#awaitedSince >= COMES_WITHIN_MS) {
      this.#awaitedSince = null
      return address
    }

    const path = `/${randomBytes(32).toString('base64url')}`
    // It listens until the application ends. On a port that is free again, somebody else could wait for the browser.
    const server = createServer((request, response) => {
      if (request.url !== path) {
        response.writeHead(404, { 'content-type': 'text/plain' }).end('not found')
        return
      }
      this.#awaitedSince = null
      const answer = (isLedOn: boolean) => {
        if (isLedOn) response.writeHead(302, { location: address, 'cache-control': 'no-store' }).end()
        else response.writeHead(400, PAGE_HEADERS).end(failedPage)
      }
      this.#asking.push({ socket: request.socket, answer })
      this.#look()
    })
    await once(server.listen(0, '127.0.0.1'), 'listening')
    this.#awaitedSince ??= this.#clock.now()
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`
  }

  /** At all who have asked meanwhile at once, and then not for a while. */
  #look(): void {
    if (this.#isPausing || this.#asking.length === 0) return
    const asking = this.#asking.splice(0)
    const begunAt = performance.now()
    const others = new Set(fromOtherAccounts(asking.map(({ socket }) => socket)))
    for (const { socket, answer } of asking) answer(!others.has(socket))
    this.#isPausing = true
    this.#clock.after((performance.now() - begunAt) * (LOOKS_TAKE_ONE_IN - 1), () => {
      this.#isPausing = false
      this.#look()
    })
  }
}
