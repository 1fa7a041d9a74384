import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Clock } from '@quendal/window-layer/port'
import { PAGE_HEADERS } from './loopback-pages'
import { isFromOtherAccount } from './other-account'

/** A browser that has not come by then may never reach this computer, as where it sends everything through a proxy. */
const COMES_WITHIN_MS = 30_000
/**
 * To find out who asks takes so long that somebody who went on asking could freeze the application. A browser that gives up
 * a load and begins it anew is refused too, once or twice.
 */
const MOST_REFUSALS = 20

/**
 * Any account on the computer can read a browser's command line. With a sign-in's address from there, somebody could sign
 * in as themselves, and lead the person's browser back with the code of that: the person would go on in a stranger's
 * account. So the browser is given an address on this computer, which leads on to the real one for nobody else.
 */
export class HiddenAddresses {
  readonly #clock: Pick<Clock, 'now'>
  #awaitedSince: number | null = null

  constructor(clock: Pick<Clock, 'now'>) {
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
    let refusals = 0
    // It listens until the application ends. On a port that is free again, somebody else could wait for the browser.
    const server = createServer((request, response) => {
      if (request.url !== path) {
        response.writeHead(404, { 'content-type': 'text/plain' }).end('not found')
        return
      }
      this.#awaitedSince = null
      if (refusals < MOST_REFUSALS && !isFromOtherAccount(request.socket)) {
        response.writeHead(302, { location: address, 'cache-control': 'no-store' }).end()
      } else {
        refusals++
        response.writeHead(400, PAGE_HEADERS).end(failedPage)
      }
    })
    await once(server.listen(0, '127.0.0.1'), 'listening')
    this.#awaitedSince ??= this.#clock.now()
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`
  }
}
